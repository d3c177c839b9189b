/*
 * Runs one skill of a monster as a chain of stages, from the check that it may be cast to the
 * event that reports its end. BeginCast resets the state and plays the first stage through the
 * controller's Execute; OnUpdate then watches the animation and moves on to the next stage or
 * finishes. A stage may also walk the monster towards its goal and keep it facing there. The
 * current stage index, the follow point and the walking flag are shared by these steps, and the
 * body's turning speed and the agent's settings are put back at the end.
 */
#include "game/fight/moves/AI_CastSkill.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/SkillData.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using AIData::EAISkillAtkObjType;
REGISTER(AI_CastSkill)

constexpr float AheadMetres = 10; // the goal of a move without a target
constexpr float OnMeshMetres = 1;

// Null means that no stage is left, or that the skill has none. PlayStageAnim then casts once with
// the skill's default animation, and OnUpdate ends that cast at its next full pass.
const FSkillStageInfo* AI_CastSkill::Stage() const {
    return currentStage < std::ssize(skillStageInfo) ? &skillStageInfo[currentStage] : nullptr;
}

bool AI_CastSkill::BeginCast() {
    currentStage = 0;
    bSuccess = false;
    isComplete = false;
    bNowAttackMove = false;
    desiredDestination = {};
    followPoint = nullptr;
    // Saved before a stage changes it, so that FinishAction can restore it.
    preIsFaceTarget = controller()->isFaceTarget();
    if (DefersToServer() || !CheckLogic()) return false;

    if (const FSkillStageInfo* first = Stage(); first && first->bFirstLookTarget && Target())
        character()->LookAtRotation(Rotation::Along(Target()->Position() - Position()), first->bMomentLook);
    character()->rotateSpeedScale = rotateSpeedScale;
    Cast();
    OnLaterEnter();
    return true;
}

// EASA_FRONT skips cooldown and range alike. For other types IsInRange also sets the cached
// target, which happens only once the cooldown has passed.
bool AI_CastSkill::IsCanCasted() {
    if (atkObjType == EAISkillAtkObjType::EASA_FRONT) return true;

    SchoolAIController& monster = *controller();
    return monster.CheckSkillCD(skillID) && monster.IsInRange(skillID, atkObjType) && monster.isCanCastSkill;
}

void AI_CastSkill::Cast() {
    bSuccess = IsCanCasted();
    if (bSuccess)
        PlayStageAnim();
    else
        FinishAction();
}

void AI_CastSkill::PlayStageAnim() {
    SchoolAIController& monster = *controller();
    watch.Start();
    // The entry is added before the stage runs, because Execute casts at once when the skill has
    // no animation.
    if (atkObjType == EAISkillAtkObjType::EASA_PlayerAll && monster.HasDamageCom())
        monster.DamageCom()->KillingSkills.push_back({skillID, skillTimes, isRandom, minIntervalTime, maxIntervalTime});

    const FSkillStageInfo* stage = Stage();
    monster.bFirstLookTarget = !stage || stage->bFirstLookTarget;
    monster.SetFaceTarget(stage && stage->bLookTarget);
    if (stage)
        ExecuteStage(*stage);
    else
        monster.Execute("", skillID, desiredDestination, /*bUseDefaultTar=*/true);

    if (stage && stage->bCanMove) DealAttackMove(stage->bLookTarget);
    // Locks the facing for this stage: the SetFaceTarget(false) of the animation events has no
    // effect until OnSkillStageEnd lifts the lock.
    if (monster.isFaceTarget()) monster.IsCanChangeDirection = false;
}

void AI_CastSkill::ExecuteStage(const FSkillStageInfo& stage) {
    switch (stage.destination) {
    case ESkillTargetPosition::ERS_Default:
        // The empty position lets Execute fall back on the current target if none is cached.
        controller()->Execute(stage.animStateName, skillID, {}, /*bUseDefaultTar=*/true);
        break;
    case ESkillTargetPosition::ERS_PassPos:
        // Without a point name the target cached by IsInRange is followed. If nothing is found,
        // desiredDestination keeps its last value.
        followPoint = stage.targetPointName.empty() ? controller()->cachedTarget() : Scene::Find(stage.targetPointName);
        if (followPoint) desiredDestination = followPoint->Position();
        if (stage.bFirstLookTarget) character()->LookAtPawn(followPoint, stage.bMomentLook);
        controller()->Execute(stage.animStateName, skillID, desiredDestination, /*bUseDefaultTar=*/true);
        break;
    case ESkillTargetPosition::ERS_BUFF:
        controller()->AddSkillState(skillID, 1);
        break;
    }
}

void AI_CastSkill::OnUpdate() {
    if (!animator() || isComplete) return;

    const FSkillStageInfo* stage = Stage();
    // advancePer ends a stage early: with loops 1 and advancePer 0.2 the watch is asked for 0.8
    // loops.
    if (!stage || watch.IsOver(CurrentAnimation(), stage->animStateName, stage->loops - stage->advancePer))
        OnSkillStageEnd();

    if (nav() && bNowAttackMove) UpdateAttackMove();
    if (controller()->isFaceTarget()) KeepFacing();
}

// A default stage looks at the cached target. Other stages read the follow point anew on each
// call, or use the stored destination if there is none.
void AI_CastSkill::KeepFacing() const {
    const FSkillStageInfo* stage = Stage();
    const bool isAtOnce = stage && stage->bMomentLook;

    if (stage && stage->destination == ESkillTargetPosition::ERS_Default)
        character()->LookAtPawn(controller()->cachedTarget(), isAtOnce);
    else
        character()->LookAtPosition(followPoint ? followPoint->Position() : desiredDestination, isAtOnce);
}

void AI_CastSkill::OnSkillStageEnd() {
    ++currentStage;
    // The lock is lifted before the next stage starts, or its SetFaceTarget would be ignored.
    controller()->IsCanChangeDirection = true;
    // A walk carries over only into a stage that moves as well.
    if (IsSkillEnd() || !Stage()->bCanMove) StopAtackMove();

    if (IsSkillEnd())
        FinishAction();
    else
        PlayStageAnim();
}

void AI_CastSkill::FinishAction() {
    // Several paths lead here, and this keeps the cooldown and the event from being applied twice.
    if (!IsActive()) return;
    Finish();

    SchoolAIController& monster = *controller();
    character()->rotateSpeedScale = 1;
    monster.IsCanChangeDirection = true;
    monster.SetFaceTarget(preIsFaceTarget);
    // A cast that was refused costs no cooldown.
    if (bSuccess) monster.SkillCountdown(skillID, SkillData::GetSkillCD(skillID, monster.monLevel(), &monster));

    if (Online::FightConfig::IsOnlineClient()) StopAtackMove();
    // Success sends sureEvent and failure sends falseEvent, but if the fitting one is not set, the
    // other takes its place.
    if (!WaitsForServer()) Send((bSuccess && sureEvent) || !falseEvent ? sureEvent : falseEvent);
}

// Repeats part of FinishAction's cleanup, for an exit that did not pass through it.
void AI_CastSkill::Exit() {
    character()->rotateSpeedScale = 1;
    StopAtackMove();
}

// ---- The move of a stage

float AI_CastSkill::StageSpeedShare() const { return Stage() ? Stage()->moveSpeedPre : 1; }

// A stop distance of 0 is a real setting; only a negative one falls back to the attack range.
float AI_CastSkill::StopDistance() const {
    return Stage() && Stage()->moveStopDistance >= 0 ? Stage()->moveStopDistance : controller()->AtkRange;
}

// Without a target the goal is worked out from the present position at each call, so it keeps
// moving ahead of the monster.
Vec3 AI_CastSkill::MoveGoal() const {
    return Target() ? Target()->Position() : Position() + Object()->Forward() * AheadMetres;
}

void AI_CastSkill::BeginWalk(Vec3 goal, float stoppingDistance) {
    bNowAttackMove = true;
    character()->DisableNavObstacle();
    if (!nav()) return;

    nav()->SetEnabled(true);
    nav()->SetStoppingDistance(stoppingDistance);
    nav()->SetSpeed(StageSpeedShare() * controller()->MoveVelocity());
    nav()->SetStopped(true);
    SteerTo(goal);
}

void AI_CastSkill::SteerTo(Vec3 goal) const {
    // A new destination is set only while the agent is enabled and the navigation mesh lies within
    // a metre of the monster.
    if (HasEnabledAgent() && Navigation::Nearest(Position(), OnMeshMetres)) nav()->SetDestination(goal);
}

void AI_CastSkill::DealAttackMove(bool) {
    if (Target()) Object()->LookAt(Target()->Position());
    BeginWalk(MoveGoal(), StopDistance());
}

void AI_CastSkill::UpdateAttackMove() {
    // A locked monster does not wait for the animation: its stage ends at once.
    if (IsLocked()) {
        OnSkillStageEnd();
        return;
    }

    const FSkillStageInfo* stage = Stage();
    const bool followsPoint = stage && stage->destination == ESkillTargetPosition::ERS_PassPos && followPoint;
    const Vec3 goal = followsPoint ? followPoint->Position() : MoveGoal();

    nav()->SetStoppingDistance(StopDistance());
    // Stopping clears bNowAttackMove, so OnUpdate no longer comes here and the walk does not
    // resume within this stage, even if the goal moves away.
    if (stage && stage->bStopForMoveNear && Distance(Position(), goal) < StopDistance())
        StopAtackMove();
    else
        SteerTo(goal);
}

// May be called without a walk under way: the agent is halted only if this action set it going,
// while its speed and stopping distance are reset in either case.
void AI_CastSkill::StopAtackMove() {
    if (nav()) {
        if (bNowAttackMove) nav()->SetStopped(true); // or it would walk on, right into its goal
        nav()->SetStoppingDistance(0);
        nav()->SetSpeed(controller()->MoveVelocity());
    }
    bNowAttackMove = false;
    character()->DisableNavObstacle();
}
