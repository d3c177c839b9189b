// Actions with which a monster walks and fights at the same time.
#include "core/Logger.h"
#include "core/Random.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/FreePoint.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::GameMode;

// One stage of a skill that is cast on the move.
struct FCurveSkillStageInfo {
    std::string animStateName = "attack";
    float loops = 1;          // the share of the animation at which the stage is through
    float advancePer = 0.04f; // it ends this much earlier

    DESCRIBE(FCurveSkillStageInfo, (), animStateName, loops, advancePer)
};

// Walks to the points that a derived action chooses, and every `skillCD` battle steps rolls whether to start a skill
// at the current target. Neither range nor cool-down is checked.
class AI_BaseCastSkillAndMove : public AI_FixedUpdate {
  public:
    std::string blendString = "blendSpeed"; // these three as in AI_MoveBase
    std::string walkParameter = "bMove";
    float animStandSpeed = 1;
    std::vector<std::string> WalkAnims; // bools in place of walkParameter: the first walks, a random one is left set
    bool bLookTarget = false;
    bool Moment = false; // turns at once
    float rotateSpeedScale = 1;
    bool AttackStopMove = false;

    int skillID = 0;
    int skillCD = 100;    // battle steps between rolls; at least 10
    bool isGroup = false; // all such monsters roll in the same steps
    int CastRate = 100;   // per cent
    std::vector<FCurveSkillStageInfo> skillStageInfo;

    void OnFixedUpdate() override {
        ++curFrameIdx;
        if ((isGroup ? GameMode::FrameCount() : curFrameIdx) % std::max(skillCD, MinRollSteps) == 0) CheckCastSkill();

        curWalkTime += Time::StepLength();
        if (GameMode::FrameCount() % StuckTestSteps == 0) TestStuck();
    }

    void OnUpdate() override {
        AI_FixedUpdate::OnUpdate();
        if (IsActive()) UpdateMovement();
        if (IsActive()) UpdateSkillStatus();
    }

    void FinishAction() override {
        character()->rotateSpeedScale = 1;
        Finish();
    }

    void OnNewLife() override { curFrameIdx = 0; }

  protected:
    void Enter() override {
        AI_FixedUpdate::Enter();
        currentStage = NoStage;
        destination.reset();
        curWalkTime = 0;
        if (IsActive()) character()->rotateSpeedScale = rotateSpeedScale;
    }

    void Exit() override {
        character()->rotateSpeedScale = 1;
        character()->SetAnimtorSpeed(1);
        if (WalkAnims.size() < 2) return;

        const std::string& drawn =
            WalkAnims[Game::Utils::GetRandom(nullptr).Range(0, static_cast<int>(WalkAnims.size()))];
        for (const std::string& walk : WalkAnims) character()->SetBool(walk, walk == drawn);
    }

    void MoveTo(Vec3 dest) {
        const NavigationPoint ground = Navigation::Nearest(dest, MeshSearchMetres);
        destination = ground ? ground.point : dest;
        curWalkTime = 0;
        if (!nav()) return;

        nav()->SetStoppingDistance(abortDis);
        nav()->SetSpeed(controller()->MoveVelocity());
        SendAgentTo(*destination);
    }

    // Called when the monster has arrived or is stuck.
    virtual void OnMoveEnd() { FinishAction(); }

    virtual void BeginCastSkill() {
        if (Target()) GotoSkillStage(0);
    }

    virtual void CastSkillEnd() { currentStage = NoStage; }

    float abortDis = 0.25f;          // metres that count as arrival
    float checkWalkLimit = 2;        // seconds of a walk before it can count as stuck
    float checkWalkDistance = 0.35f; // metres that the monster must cover between two tests
    Vec3 lastPosition;               // at the last test

  private:
    static constexpr int NoStage = -1;
    static constexpr int MinRollSteps = 10;
    static constexpr int StuckTestSteps = 20;
    static constexpr float MeshSearchMetres = 2;

    void CheckCastSkill() {
        if (CastRate >= SharedRandom().Range(1, 100)) BeginCastSkill();
    }

    void TestStuck() {
        if (animator() && animator()->Speed() == 0) return; // frozen

        if (curWalkTime > checkWalkLimit && Distance(Position(), lastPosition) <= checkWalkDistance) OnMoveEnd();
        lastPosition = Position();
    }

    void UpdateMovement() {
        if (Target() && (bLookTarget || currentStage >= 1))
            character()->LookAtPosition(Target()->Position(), Moment);
        else if (destination)
            character()->LookAtPosition(*destination, Moment);
        if (!destination || (AttackStopMove && currentStage != NoStage)) return;

        AnimateWalk();
        if (HasEnabledAgent()) nav()->SetSpeed(controller()->MoveVelocity());
        if (nav()) character()->SetFloat(blendString, nav()->Velocity().Length());

        const float stepMetres = nav() ? nav()->Speed() * Time::Delta() : 0;
        if (GetDistance(*destination) <= std::max(abortDis, stepMetres) || HasAgentArrived()) {
            destination.reset();
            OnMoveEnd();
        }
    }

    void AnimateWalk() const {
        if (IsLocked()) {
            character()->SetAnimtorSpeed(1);
            return;
        }

        character()->DisableNavObstacle();
        character()->SetBool(WalkAnims.empty() ? walkParameter : WalkAnims.front(), true);
        character()->SetAnimtorSpeed(controller()->MoveVelocity() / (animStandSpeed > 0 ? animStandSpeed : 1));
    }

    void UpdateSkillStatus() {
        if (currentStage == NoStage) return;

        const FCurveSkillStageInfo& stage = skillStageInfo[currentStage];
        if (watch.IsOver(CurrentAnimation(), stage.animStateName, stage.loops - stage.advancePer))
            GotoSkillStage(currentStage + 1);
    }

    void GotoSkillStage(int stage) {
        if (stage >= std::ssize(skillStageInfo) || !Target()) {
            CastSkillEnd();
            return;
        }

        currentStage = stage;
        watch.Start();
        if (AttackStopMove && nav()) nav()->SetSpeed(0);
        controller()->Execute(skillStageInfo[stage].animStateName, skillID, Target()->Position(),
                              /*bUseDefaultTar=*/true);
    }

    int curFrameIdx = 0; // battle steps of this life in which the action has run
    int currentStage = NoStage;
    AnimationWatch watch;
    std::optional<Vec3> destination;
    float curWalkTime = 0;

    DESCRIBE(AI_BaseCastSkillAndMove, (AI_FixedUpdate), blendString, walkParameter, animStandSpeed, bLookTarget,
             rotateSpeedScale, AttackStopMove, Moment, skillID, skillCD, isGroup, CastRate, WalkAnims, skillStageInfo)
};

// Circles the target in hops of about a metre, through an angle drawn from a list, for at most 10 seconds.
class AI_HitAndRun final : public AI_BaseCastSkillAndMove {
  public:
    float minDisFromTheTarget = 0;   // the circle's radius in metres; at least 1
    float distanceRandom = 0.25f;    // metres by which each hop's point is scattered
    std::vector<float> randomRotate; // degrees, negative for the other way; empty means 45
    bool ExitAtSkillEnd = false;
    float SpeedRate = 1;

    AI_HitAndRun() {
        abortDis = 0.5f;
        checkWalkLimit = 1;
    }

    bool IsSync() const override { return true; }

    void OnUpdate() override {
        if (Target())
            AI_BaseCastSkillAndMove::OnUpdate();
        else
            FinishAction();
    }

    void OnFixedUpdate() override {
        AI_BaseCastSkillAndMove::OnFixedUpdate();
        curTime += Time::StepLength();
        if (curTime > maxTime) FinishAction();
    }

    void FinishAction() override {
        RestoreSpeedRate();
        WaitsForServer();
        AI_BaseCastSkillAndMove::FinishAction();
    }

  protected:
    void Enter() override {
        if (DefersToServer()) return;
        AI_BaseCastSkillAndMove::Enter();
        if (!IsActive()) return;
        if (!Target()) {
            FinishAction();
            return;
        }

        OnLaterEnter();
        PlanHops();
        curTime = 0;
        character()->DisableNavObstacle();
        oldSpeedRate = std::exchange(controller()->MoveSpeedRate, SpeedRate);
        Goto();
    }

    void Exit() override {
        AI_BaseCastSkillAndMove::Exit();
        RestoreSpeedRate();
    }

    void OnMoveEnd() override {
        if (hopsLeft-- > 0 && Target())
            Goto();
        else
            FinishAction();
    }

    void CastSkillEnd() override {
        AI_BaseCastSkillAndMove::CastSkillEnd();
        if (ExitAtSkillEnd) FinishAction();
    }

  private:
    static constexpr float maxTime = 10;    // seconds
    static constexpr float minDistance = 1; // metres: the least radius, and the length of a hop

    float Radius() const { return std::max(minDisFromTheTarget, minDistance); }

    void PlanHops() {
        if (randomRotate.empty()) randomRotate = {45};
        const float moveAngle = randomRotate[SharedRandom().Range(0, static_cast<int>(randomRotate.size()))];

        perAngle = Atan2(minDistance, Sqrt(Radius() * Radius() - minDistance * minDistance)) * DegreesPerRadian;
        if (moveAngle < 0) perAngle = -perAngle;
        hopsLeft = std::abs(Ceil(moveAngle / perAngle));
    }

    void Goto() {
        lastPosition = Position();
        const Vec3 centre = Target()->Position();
        const Vec3 outwards = (Position() - centre).Normalized();

        MoveTo(FindFreePoint(*character(), perAngle, [&](float degrees) {
            Vec3 point = centre + Headings::Turned(outwards, degrees).Normalized() * Radius();
            if (distanceRandom != 0) {
                point.x += SharedRandom().Range(-distanceRandom, distanceRandom);
                point.z += SharedRandom().Range(-distanceRandom, distanceRandom);
            }
            return point;
        }));
    }

    void RestoreSpeedRate() {
        if (oldSpeedRate) controller()->MoveSpeedRate = *oldSpeedRate;
        oldSpeedRate.reset();
    }

    float perAngle = 0; // degrees of one hop
    int hopsLeft = 0;   // after the current one
    float curTime = 0;
    std::optional<float> oldSpeedRate;

    DESCRIBE(AI_HitAndRun, (AI_BaseCastSkillAndMove), minDisFromTheTarget, distanceRandom, randomRotate, ExitAtSkillEnd,
             SpeedRate)
};

// Walks the path of the spawn point's CurveCreator, from wherever it left off. It chooses its target anew at every
// point and before every skill.
class AI_MoveByCurve final : public AI_BaseCastSkillAndMove {
  public:
    ECharacterCamp target = ECharacterCamp::ECP_Player;

    AI_MoveByCurve() { checkWalkDistance = 0.5f; }

  protected:
    void Enter() override {
        AI_BaseCastSkillAndMove::Enter();
        if (!IsActive()) return;

        if (controller()->CustomPath.size() < 2) {
            Game::Logger::Warn("在AI中指定了按照固定轨迹移动，但是在出生点中并有挂载CurveCreator组件，或者路径节点少于2"
                               "个. 异常prefab:{0}",
                               Object()->Name());
            FinishAction();
            return;
        }
        character()->DisableNavObstacle();
        GotoPointIdx(controller()->customPathIdx);
    }

    void OnMoveEnd() override { GotoPointIdx(controller()->customPathIdx + 1); }

    void BeginCastSkill() override {
        controller()->SelectBestTarget(target);
        AI_BaseCastSkillAndMove::BeginCastSkill();
    }

  private:
    void GotoPointIdx(int idx) {
        SchoolAIController& monster = *controller();
        monster.customPathIdx = idx;
        if (idx <= 0 || idx >= std::ssize(monster.CustomPath)) {
            FinishAction();
            return;
        }

        monster.SelectBestTarget(target);
        MoveTo(monster.CustomPath[idx]);
    }

    DESCRIBE(AI_MoveByCurve, (AI_BaseCastSkillAndMove), target)
};

REGISTER(FCurveSkillStageInfo, AI_BaseCastSkillAndMove, AI_HitAndRun, AI_MoveByCurve)
