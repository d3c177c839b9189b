#pragma once
#include "game/combat/skills/SkillRecords.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/monsters/AIData.h"

// Casts one skill as a list of stages. Each stage plays an animation state, whose events deal the damage, and may let
// the monster move meanwhile. Afterwards it starts the cool-down and says whether the skill was cast. The charge, the
// sweep and the jump in SkillMoves.cpp replace the move.
class AI_CastSkill : public AI_Base {
  public:
    Engine::MachineEvent sureEvent;  // with only one of the two set, that one is always sent
    Engine::MachineEvent falseEvent; // cooling down, out of range, or the game is paused
    int skillID = 0;
    AIData::EAISkillAtkObjType atkObjType = AIData::EAISkillAtkObjType::EASA_Player;
    float rotateSpeedScale = 1;
    std::vector<FSkillStageInfo> skillStageInfo; // without stages, the skill's row names the animation

    // For EASA_PlayerAll; see Game::KillingSkill.
    int skillTimes = 1;
    bool isRandom = false;
    float minIntervalTime = 0;
    float maxIntervalTime = 0;

    void OnUpdate() override;
    void FinishAction() override;

    bool IsSync() const override { return true; }

  protected:
    void Enter() override { BeginCast(); }

    void Exit() override;

    // The entry. Returns false, after finishing, if the monster may not act here and now.
    bool BeginCast();
    virtual void Cast();
    bool IsCanCasted();

    void PlayStageAnim();
    virtual void OnSkillStageEnd();
    // Returns the current stage, or null past the last one.
    const FSkillStageInfo* Stage() const;

    bool IsSkillEnd() const { return !Stage(); }

    // The move of a stage: its start, its frames and its end.
    virtual void DealAttackMove(bool lookTarget);
    virtual void UpdateAttackMove();
    virtual void StopAtackMove();
    // Returns the current stage's factor on the monster's speed.
    float StageSpeedShare() const;
    // Readies the agent for the current stage, and sends it to the goal.
    void BeginWalk(Engine::Vec3 goal, float stoppingDistance);
    void SteerTo(Engine::Vec3 goal) const;

    int currentStage = 0;
    bool bNowAttackMove = false;
    bool bSuccess = false;   // the skill was cast
    bool isComplete = false; // the stages are no longer followed

  private:
    void ExecuteStage(const FSkillStageInfo& stage);
    void KeepFacing() const;
    float StopDistance() const;
    Engine::Vec3 MoveGoal() const;

    AnimationWatch watch;
    Engine::Vec3 desiredDestination;              // the cast point of an ERS_PassPos stage
    Engine::Ref<Engine::SceneObject> followPoint; // the object at that point
    bool preIsFaceTarget = false;

    DESCRIBE(AI_CastSkill, (AI_Base), sureEvent, falseEvent, skillID, atkObjType, rotateSpeedScale, skillStageInfo,
             skillTimes, isRandom, minIntervalTime, maxIntervalTime)
};
