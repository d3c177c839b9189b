#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include "game/online/room/StageType.h"
#include <memory>

class SchoolPlayerController;

namespace Game {
class DamageCompent;
}

namespace Online {
class DamageStatus;
class RoomPlayer;

// On an online client, steers a girl towards where the room server has her, and places her there only when she is too
// far off. Monsters glide by their own record instead.
class DamageOnline {
  public:
    explicit DamageOnline(Game::DamageCompent& compent);

    // Runs once a frame. Does nothing for other units, or before a position has arrived.
    void OnUpdate();

    // Limits a factor on her speed.
    static float GetTeamAdditionSpeed(float speed);

  private:
    using Vec3 = Engine::Vec3;

    void FollowStageChange(Vec3 target);
    void CorrectDrift(Vec3 target);
    void Steer(const RoomPlayer& owner, Vec3 target, Vec3 dir);
    void CatchUpWhileSteered(Vec3 input, Vec3 target);
    void FollowDirection(Vec3 target, Vec3 dir);
    void WalkTo(Vec3 target);
    void Turn(bool isStanding);
    Vec3 Position() const;

    Engine::Ref<SchoolPlayerController> playerController;
    std::shared_ptr<DamageStatus> status;
    std::weak_ptr<RoomPlayer> player;

    Vec3 lastMoveDir;
    EStageType lastStage = EStageType::Ready;
    bool stageChanged = false;

    // These count a physics step's length in each frame.
    float continueMoveTime = 0;    // the server's direction has stayed the same
    float continueFarFromTime = 0; // a local girl has been too far off
    float NowRotateTime = 0;       // she has been turning to the server's rotation
};
} // namespace Online
