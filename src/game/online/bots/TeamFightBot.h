#pragma once
#include "game/online/bots/IFightBot.h"
#include <optional>

namespace Game {
// The bot of team fights. It only walks, to the nearest enemy or to the capture point; aiming and firing it leaves to
// the squad's automatic control. While the squad's player is online, it keeps that control off.
class TeamFightBot : public IFightBot {
  public:
    void OnFixedUpdate() override;
    void OnRevive() override;

    // Returns where the nearest living enemy leader stands.
    std::optional<Vec3> FindEnemy() const;
    // Returns where to go in a fight for capture points, or nothing to stand still.
    std::optional<Vec3> OccupyMoveLogic();
    // Returns a place to her right and to her left, in turn.
    Vec3 leftAndRight();

    DESCRIBE(TeamFightBot, (IFightBot), FindEnemy, OccupyMoveLogic, leftAndRight)

  private:
    void TakeControl(bool isInCharge);
    void UpdateMove();
    void WalkTo(Vec3 destination);
    std::optional<Vec3> FindAttacker() const;

    bool runleft = false; // the next strafe's side
};
} // namespace Game
