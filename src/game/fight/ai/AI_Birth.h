#pragma once
#include "game/fight/ai/AI_Base.h"
#include "game/fight/monsters/AIData.h"

namespace Game {
struct MonsterTemplateInfo;
}

// Plays a monster's entrance: the animation of its birth way, an elite's effects, and the movement of a jump or a
// climb. It finishes when the animator reaches "stand" or the time is up, unless the spawn keeps the AI off.
class AI_Birth : public AI_Base {
  public:
    float limitBirthTime = 10;   // seconds
    Engine::Vec3 groundPosition; // where a jump lands; found on entry

    // Ends a climb with the jump over the edge.
    void NotifyDoJump();
    // Returns the paths of the elite birth and death effects that monsters of this row show.
    static std::vector<std::string> GetBirthEff(const Game::MonsterTemplateInfo& row);

    void OnUpdate() override;
    void FinishAction() override;

  protected:
    void Enter() override;

  private:
    enum class Motion { None, Climbing, Jumping };

    void ShowEffects();
    void WatchAnimation();
    void JumpStep();
    void CheckGround();

    AIData::EEnemyBirthWay birthWay{};
    Motion motion = Motion::None;
    float vertVelocity = 0; // metres a second
    float elapseTime = 0;
    AnimationWatch watch;
    bool isStanding = false;

    DESCRIBE(AI_Birth, (AI_Base), limitBirthTime, groundPosition, NotifyDoJump, GetBirthEff)
};
