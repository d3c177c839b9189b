// Skill casts with a move of their own: the charge, the sweep, the jump, and the walk to a thrown object.
#include "engine/math/Curve.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/AI_CastSkill.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Layers.h"

using namespace Engine;
using Headings::Flat;

namespace {
// Lends a monster's body to a move that pushes its collider about: the collider is on, and on the layer that passes
// the girls.
class MoverLoan {
  public:
    void Take(const SchoolAICharacter& body) {
        const auto& mover = body.Controller()->characterController();
        if (!before) before = {body.Object()->Layer(), mover && mover->IsEnabled()};

        body.Object()->SetLayer(Game::Layers::PlayerCollider);
        if (mover) mover->SetEnabled(true);
    }

    void Return(const SchoolAICharacter& body) {
        if (!before) return;

        body.Object()->SetLayer(before->layer);
        if (const auto& mover = body.Controller()->characterController())
            mover->SetEnabled(before->wasEnabled && !body.isHadDead);
        before.reset();
    }

  private:
    struct Before {
        int layer;
        bool wasEnabled;
    };

    std::optional<Before> before;
};
} // namespace

// The charge: in its moving stages the monster runs straight on and casts the skill on every unit that it meets, until
// a wall, a hit or the time stops it.
class AICastSkill_Run final : public AI_CastSkill {
  public:
    DEFINE_NESTED_ENUM(Type, int, origin, spd)

    bool bCanThought = false;     // passes through the units that it hits
    float collisionLength = 1.5f; // metres of the hit rectangle ahead; negative for behind
    float collisionWeight = 1.5f; // its width
    bool bMoveBack = false;
    bool forceForward = false; // keeps facing the way it runs
    float delayMoveTime = 0;   // holds the run for its first frame, if that is shorter
    float needMoveTime = 0;    // seconds; 0 runs until the stage ends
    bool bIgnoreCol = false;   // other units don't block it
    Type type = Type::origin;  // `spd` takes the speed factor from bySpd, over the share of needMoveTime
    Curve bySpd{{{0, 0}, {1, 0}}};

    void OnUpdate() override {
        AI_CastSkill::OnUpdate();
        if (IsActive()) TestHits();
        if (IsActive()) TestWall();
    }

    void FinishAction() override {
        StopAtackMove();
        SwitchSquadObstacles(true);
        if (!WaitsForServer()) AI_CastSkill::FinishAction();
    }

  protected:
    void Exit() override {
        AI_CastSkill::Exit();
        SwitchSquadObstacles(true);
    }

    void Cast() override {
        checkTime = 0;
        AI_CastSkill::Cast();
        if (bSuccess && bCanThought) SwitchSquadObstacles(false);
    }

    void DealAttackMove(bool lookTarget) override {
        character()->DisableNavObstacle();
        if (Target() && (lookTarget || controller()->bFirstLookTarget))
            Object()->SetForward(Flat(Target()->Position() - Position()));

        loan.Take(*character());
        if (!characterController()) return;

        moveDir = Flat(Object()->Forward()).Normalized();
        moveTimeElapes = 0;
        checkTime = 0;
        bNowAttackMove = true;
        bCanRealyMove = false;
    }

    void UpdateAttackMove() override {
        if (!characterController()->IsEnabled()) return;
        if (IsLocked()) {
            FinishAction();
            return;
        }

        moveTimeElapes += Time::Delta();
        if (!bCanRealyMove && moveTimeElapes < delayMoveTime) {
            bCanRealyMove = true;
            moveTimeElapes = 0;
        } else if (needMoveTime > 0 && moveTimeElapes >= needMoveTime) {
            StopAtackMove();
        } else {
            Run();
        }
    }

    void StopAtackMove() override {
        bNowAttackMove = false;
        loan.Return(*character());
        character()->DisableNavObstacle();
        if (bIgnoreCol && !controller()->isIgnoreCol) controller()->IgnoreOtherUnits(false);
    }

  private:
    static constexpr float MeshSearchMetres = 1;
    static constexpr float WallTestSeconds = 0.1f;
    static constexpr float WallTestMetres = 0.5f; // both its height and its length

    void SwitchSquadObstacles(bool isOn) {
        if (std::exchange(areObstaclesOff, !isOn) == !isOn) return;
        Game::Fight::Ins->ForeachTeamMember([isOn](Game::TeamMember& member) {
            if (member.playerController && member.playerController->navObstacle)
                member.playerController->navObstacle->SetEnabled(isOn);
        });
    }

    void Run() {
        const float runShare = needMoveTime > 0 ? moveTimeElapes / needMoveTime : 0;
        const float speedShare = type == Type::spd ? bySpd.At(runShare) : StageSpeedShare();
        const Vec3 direction = bMoveBack ? -Object()->Forward() : moveDir;
        const Vec3 step = direction * controller()->MoveVelocity() * speedShare * Time::Delta();

        if (step != Vec3{}) {
            const Vec3 from = Position();
            if (forceForward && !bMoveBack) Object()->SetForward(step);
            if (characterController()->Move(step) == Touched::Side) StepUp(from, step);
        }
        if (const NavigationPoint ground = Navigation::Nearest(Position(), MeshSearchMetres))
            Object()->SetPosition(ground.point);
    }

    // Gets over a low edge that the collider has caught on.
    void StepUp(Vec3 from, Vec3 step) const {
        const NavigationPoint ground = Navigation::Nearest(from + step, MeshSearchMetres);
        if (ground && ground.point.y - from.y < characterController()->StepOffset())
            Object()->SetPosition(ground.point);
    }

    void TestHits() {
        if (bIgnoreCol) controller()->IgnoreOtherUnits(true);

        const FSkillStageInfo* stage = Stage();
        const auto self = controller()->DamageCom();
        if (!stage || !stage->bCanMove || !self) return;

        Game::ScratchComs hits;
        const Vec3 ahead = collisionLength < 0 ? -Object()->Forward() : Object()->Forward();
        Game::DamageCompentList::Instance().OverlapRect(*hits, Position(), ahead, std::abs(collisionLength),
                                                        collisionWeight);
        std::erase_if(*hits, [&](const auto& unit) { return !self->CheckRelation(skillID, unit.get()); });
        if (hits->empty()) return;

        for (const auto& unit : *hits) controller()->CastAt(skillID, unit->Controller);
        if (!bCanThought)
            FinishAction();
        else if (stage->EndWithCollision)
            StopAtackMove();
    }

    void TestWall() {
        checkTime += Time::Delta();
        if (checkTime <= WallTestSeconds) return;
        checkTime = 0;

        using Game::LayerMasks;
        const auto walls =
            ~static_cast<std::uint32_t>(LayerMasks::Monster | LayerMasks::Pawn | LayerMasks::BossColliderLayer);
        const Vec3 from = Position() + Vec3::Up * WallTestMetres;
        const Vec3 to = from + Object()->Forward() * (bMoveBack ? -WallTestMetres : WallTestMetres);
        if (Physics::Line(from, to, walls, Triggers::Skip)) FinishAction();
    }

    MoverLoan loan;
    Vec3 moveDir;
    float moveTimeElapes = 0;
    float checkTime = 0; // seconds since the last wall test
    bool bCanRealyMove = false;
    bool areObstaclesOff = false;

    DESCRIBE(AICastSkill_Run, (AI_CastSkill), bCanThought, collisionLength, collisionWeight, bMoveBack, forceForward,
             delayMoveTime, needMoveTime, bIgnoreCol, type, bySpd)
};

// The sweep: the monster turns to a start angle, then casts while it turns steadily on. Only the end of the sweep
// finishes the action.
class AI_CastSkill_Rotate final : public AI_CastSkill {
  public:
    float startAngle = 0;  // degrees from the target; from the right it sweeps left, otherwise right
    float rotateAngle = 0; // degrees
    float speed = 10;      // degrees a second

    void OnUpdate() override {
        if (isBegin) AI_CastSkill::OnUpdate();
        if (character()->bRotating) return;
        if (!std::exchange(isBegin, true)) AI_CastSkill::Cast();

        yaw = Headings::Towards(yaw, endYaw, speed * Time::Delta());
        TurnToYaw(yaw, /*isAtOnce=*/true);
        isSweeping = yaw != endYaw;
        if (!isSweeping) FinishAction();
    }

    void FinishAction() override {
        isComplete = true;
        if (!WaitsForServer() && !isSweeping) AI_CastSkill::FinishAction();
    }

  protected:
    void Enter() override {
        isBegin = false;
        isSweeping = false;
        if (!BeginCast()) return;

        const FSkillStageInfo* first = Stage();
        isSweeping = first && rotateAngle > 0;
        if (!isSweeping) {
            FinishAction();
            return;
        }

        const bool startsAtTarget = first->bFirstLookTarget && Target();
        const Rotation base =
            startsAtTarget ? Headings::Facing(Position(), Target()->Position()) : Object()->Rotation();
        yaw = base.Angles().y + startAngle;
        endYaw = startAngle > 0 ? yaw - rotateAngle : yaw + rotateAngle;
        TurnToYaw(yaw, first->bMomentLook);
        OnLaterEnter();
    }

    void Cast() override {} // the skill starts when the monster faces the start angle

  private:
    bool isBegin = false; // it has reached the start angle
    bool isSweeping = false;
    float yaw = 0;
    float endYaw = 0;

    DESCRIBE(AI_CastSkill_Rotate, (AI_CastSkill), startAngle, rotateAngle, speed)
};

// The jump: in its moving stages the monster leaps towards its target. It starts no cool-down, and so it leaves through
// `falseEvent` if that is set.
class AI_JumpSkill final : public AI_CastSkill {
  public:
    float jumpHeight = 1;    // metres
    float jumpTime = 1;      // seconds
    float jumpSpeed = 1;     // metres a second along the ground
    float delayJumpTime = 0; // seconds from the stage's start to the take-off

    void OnUpdate() override {
        AI_CastSkill::OnUpdate();

        if (waitedSeconds && IsActive()) {
            *waitedSeconds += Time::Delta();
            if (*waitedSeconds > delayJumpTime) TakeOff();
        }
        if (bNowAttackMove) {
            verticalSpeed -= jumpGravity * Time::Delta();
            if (Time::Now() - startMoveTime > jumpTime) StopAtackMove();
        }
    }

  protected:
    void Cast() override {
        waitedSeconds.reset();
        if (skillID < 1 || IsCanCasted())
            PlayStageAnim();
        else
            FinishAction();
    }

    void DealAttackMove(bool) override {
        if (delayJumpTime > 0)
            waitedSeconds = 0;
        else
            TakeOff();
    }

    void UpdateAttackMove() override {
        characterController()->Move((moveDir * jumpSpeed + Vec3::Up * verticalSpeed) * Time::Delta());
    }

    void StopAtackMove() override {
        bNowAttackMove = false;
        loan.Return(*character());
        character()->DisableNavObstacle();
    }

  private:
    void TakeOff() {
        waitedSeconds.reset();
        character()->DisableAllNav();
        if (Target()) Object()->SetForward(Flat(Target()->Position() - Position()));

        loan.Take(*character());
        if (!characterController()) return;

        moveDir = Flat(Object()->Forward()).Normalized();
        if (jumpTime > 0) jumpGravity = jumpHeight * 8 / (jumpTime * jumpTime);
        verticalSpeed = Sqrt(2 * jumpHeight * jumpGravity);
        startMoveTime = Time::Now();
        bNowAttackMove = true;
    }

    MoverLoan loan;
    std::optional<float> waitedSeconds; // while a take-off is pending
    Vec3 moveDir;
    float jumpGravity = 10;
    float verticalSpeed = 0;
    float startMoveTime = 0;

    DESCRIBE(AI_JumpSkill, (AI_CastSkill), jumpHeight, jumpTime, jumpSpeed, delayJumpTime)
};

// In its moving stages the monster walks to a bullet that its skill has put down, and later picks that up.
class AI_MoveToSkillPoint final : public AI_CastSkill {
  public:
    int pointSkillID = 0;      // the skill of that bullet, if the cast skill has none
    int pickupSkillState = 2;  // the stage at whose start the bullet is removed
    float stopDistance = 1.5f; // metres

  protected:
    void Enter() override {
        SkillPosition.reset();
        BeginCast();
    }

    void DealAttackMove(bool lookTarget) override {
        FindGoal();
        if (!SkillPosition) {
            SkipStage();
            return;
        }

        if (lookTarget) Object()->LookAt(*SkillPosition);
        BeginWalk(*SkillPosition, stopDistance);
    }

    void UpdateAttackMove() override {
        if (IsLocked() || !FindGoal() || (Stage() && Stage()->bStopForMoveNear && IsNearGoal()))
            SkipStage();
        else
            SteerTo(*SkillPosition);
    }

    void OnSkillStageEnd() override {
        const int nextStage = currentStage + 1;
        AI_CastSkill::OnSkillStageEnd();
        if (nextStage == pickupSkillState) Game::SchoolBulletBase::RequestRemoveBullet(controller(), PointSkill());
    }

  private:
    int PointSkill() const { return pointSkillID > 0 ? pointSkillID : skillID; }

    // Notes where the bullet is; returns false if there is none.
    bool FindGoal() {
        auto bullet = Game::SchoolBulletBase::FindBullet(controller(), skillID);
        if (!bullet) bullet = Game::SchoolBulletBase::FindBullet(controller(), PointSkill());
        if (bullet) SkillPosition = bullet->Object()->Position();
        return static_cast<bool>(bullet);
    }

    bool IsNearGoal() const { return Distance(Position(), *SkillPosition) < stopDistance || HasAgentArrived(); }

    void SkipStage() {
        StopAtackMove();
        OnSkillStageEnd();
    }

    std::optional<Vec3> SkillPosition; // where the bullet was last seen

    DESCRIBE(AI_MoveToSkillPoint, (AI_CastSkill), pointSkillID, pickupSkillState, stopDistance)
};

REGISTER(AICastSkill_Run, AI_CastSkill_Rotate, AI_JumpSkill, AI_MoveToSkillPoint)
