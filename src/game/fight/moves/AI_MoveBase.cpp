/*
 * Drives a monster's navigation agent and walk animation from the start of a walk to its end.
 * BeginMove resets what belongs to one walk, StartMovement sends the agent off, and OnUpdate then
 * lets Check test arrival and correct the path at intervals. Arrival, a lost target, missing
 * ground and a lock all lead to FinishAction. While the agent is on a link, `crossing` is set and
 * the code moves the monster itself, with the agent stopped.
 */
#include "game/fight/moves/AI_MoveBase.h"
#include "core/Random.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"

using namespace Engine;
REGISTER(AI_MoveBase)

namespace {
constexpr float MinStateSeconds = 0.02f; // keeps a graph of failing moves from spinning within one frame
constexpr float DefaultArrivalMetres = 0.1f;
constexpr float RestingMetres = 0.005f; // an agent may come to rest so far outside its stopping distance
constexpr float MeshSearchMetres = 2;
constexpr float TallTargetMetres = 10; // round a taller target the mesh is searched within its height
// Squared metres: a goal that shifts by 0.3 m (0.09) keeps the old path, one that shifts by 0.4 m
// (0.16) gets a new one.
constexpr float RepathSquaredMetres = 0.1f;
constexpr float SurroundDegrees = 50;

constexpr float LinkArrivalMetres = 0.1f;
constexpr float UprightDegrees = 5;
constexpr float TiltEaseSeconds = 0.5f;
} // namespace

bool AI_MoveBase::IsCanExecuteLogic() { return AI_Base::IsCanExecuteLogic() && !character()->IsInHurt && !IsLocked(); }

// The reset comes before the early return, so a refused entry keeps nothing of the last walk. It
// also overwrites abortDis, so a derived action must set its own after this call and before
// StartMovement.
bool AI_MoveBase::BeginMove() {
    startTime = Time::Now();
    bNeedWaitFinish = false;
    bHaveCompeleted = false;
    elapsedTime = 0;
    surroundsOnRight.reset();
    abortDis = DefaultArrivalMetres;
    if (DefersToServer() || !CheckLogic()) return false;

    character()->DisableNavObstacle();
    return true;
}

float AI_MoveBase::RemainingDistance() const { return bUseTarget ? GetDistance(Target()) : GetDistance(destination); }

// Needs a target, which both callers check first. A target 3 m tall is searched for within 2 m,
// one 15 m tall within 15 m.
void AI_MoveBase::AimAtTarget() {
    const auto& unit = controller()->currentTargetBC();
    simplePathDes = unit && unit->CollideHeigh > TallTargetMetres ? unit->CollideHeigh : MeshSearchMetres;
    destination = Target()->Position();
}

void AI_MoveBase::AnimateWalk() const {
    // The feet keep pace with the ground: at 3 m/s and an animStandSpeed of 1.5, the walk plays at
    // double rate.
    character()->SetAnimtorSpeed(controller()->MoveVelocity() / (animStandSpeed > 0 ? animStandSpeed : 1));
    character()->SetBool(walkParameter, true);
}

void AI_MoveBase::StartMovement() {
    // The test for a missing target must come first, as RemainingDistance measures to the target.
    bHaveCompeleted = (bUseTarget && !Target()) || RemainingDistance() <= abortDis;
    if (bHaveCompeleted) {
        FinishAction();
        return;
    }
    if (IsLocked()) return;

    if (!walkRandom.empty()) character()->SetInteger(walkRandom, SharedRandom().Range(0, 100));
    AnimateWalk();

    // A destination of exactly zero counts as unset, so the monster does not turn to it.
    if (bUseTarget)
        AimAtTarget();
    else if (destination != Vec3{} && !bLookAtTarget && bLookAtPoint)
        character()->LookAtPosition(destination, /*bMoment=*/false);
    if (bLookAtTarget && Target()) Object()->LookAt(Target()->Position());

    if (!nav()) return;
    nav()->SetStoppingDistance(abortDis);
    nav()->SetSpeed(controller()->MoveVelocity());
    // Without ground the agent is not sent, and the next Check ends the walk.
    if (const NavigationPoint ground =
            nav()->IsEnabled() ? Navigation::Nearest(destination, simplePathDes) : NavigationPoint{}) {
        destination = ground.point;
        SendAgentTo(destination);
    }
}

void AI_MoveBase::OnUpdate() {
    const bool isLocked = IsLocked();
    // After a finish that came too soon, this tries again each frame. A lock ends the walk except
    // during a crossing, which would otherwise stop halfway over the link.
    if (bNeedWaitFinish || bHaveCompeleted || (isLocked && !crossing)) {
        FinishAction();
        return;
    }

    if (isLocked) {
        character()->SetAnimtorSpeed(1);
    } else {
        character()->DisableNavObstacle();
        AnimateWalk();
    }
    // On a link neither the check timer nor the arrival test runs.
    if (UpdateLink()) return;

    if (HasEnabledAgent()) nav()->SetSpeed(controller()->MoveVelocity());
    elapsedTime += Time::Delta();
    if (elapsedTime >= checkInternal) {
        // Subtracting keeps the surplus, so checks stay 0.2 s apart on average at uneven frame
        // rates.
        elapsedTime -= checkInternal;
        Check();
    }
    // Skipped after arrival, so that the zero set by Check stays.
    if (nav() && !bHaveCompeleted) character()->SetFloat(blendString, nav()->Velocity().Length());
}

void AI_MoveBase::Check() {
    if (bUseTarget && !controller()->IsTargetValid()) {
        FinishAction();
        return;
    }
    // Without the tolerance, an agent resting just outside its stopping distance would never count
    // as arrived.
    if (RemainingDistance() <= abortDis + RestingMetres) {
        character()->SetFloat(blendString, 0);
        bHaveCompeleted = true;
        FinishAction();
        return;
    }

    // Aiming anew also drops the sidestep that SurroundSquad added at the last check, so that
    // sidesteps do not pile up.
    if (bUseTarget) AimAtTarget();
    const NavigationPoint ground =
        HasEnabledAgent() ? Navigation::Nearest(destination, simplePathDes) : NavigationPoint{};
    if (!ground) {
        FinishAction();
        return;
    }

    destination = ground.point;
    SurroundSquad();
    if (nav()->Path() != PathState::Complete ||
        (nav()->Destination() - destination).SquaredLength() > RepathSquaredMetres)
        SendAgentTo(destination);
    if (bLookAtTarget) character()->LookAtPawn(Target(), /*bMoment=*/false);
}

// Close to a girl, monsters step to one side of their approach instead of stacking on one point.
void AI_MoveBase::SurroundSquad() {
    const float distance = Distance(Position(), destination);
    // At distance zero there is no approach direction, and the division below would fail.
    if (distance >= 2 * abortDis || distance == 0 || !Target()) return;

    const auto member = Target()->Get<Game::TeamMember>();
    if (!member || !member->teamFighting || !member->teamFighting->center) return;

    const Vec3 centre = member->teamFighting->center->Object()->Position();
    // Both candidates lie at three quarters of abortDis from the destination, turned to either
    // side of the approach. The one farther from the squad's centre wins, and a tie goes right.
    // With an abortDis of 2 m the point is 1.5 m out and the agent stops within 0.5 m of it, so it
    // still ends within 2 m of the destination.
    const Vec3 offset = (Position() - destination).Normalized() * abortDis * 3 / 4;
    const float degrees = SurroundDegrees - 1 / distance * Degree;
    const Vec3 right = Headings::Turned(offset, degrees);
    const Vec3 left = Headings::Turned(offset, -degrees);

    // Choosing anew while it walks would send it to and fro.
    if (!surroundsOnRight) surroundsOnRight = Distance(centre, right) >= Distance(centre, left);
    destination += *surroundsOnRight ? right : left;
    nav()->SetStoppingDistance(abortDis * 0.25f);
}

// Runs from FinishAction and again from Exit, so it must bear repetition. It also ends a crossing
// that was cut short, whose flags would otherwise stay set.
void AI_MoveBase::StopWalking() {
    character()->SetAnimtorSpeed(1);
    character()->SetBool(walkParameter, false);
    character()->DisableNavObstacle();

    if (HasEnabledAgent() && IsEnabled()) {
        nav()->SetSpeed(0);
        nav()->SetStopped(true);
    }
    if (crossing) EndCrossing();
}

void AI_MoveBase::FinishAction() {
    StopWalking();
    // A walk that ends in the frame of its entry only sets the flags here, and OnUpdate calls
    // again until the time has passed.
    if (Time::Now() - startTime < MinStateSeconds) {
        bNeedWaitFinish = true;
        bHaveCompeleted = true;
        return;
    }

    if (WaitsForServer()) return;
    for (const auto& action : State()->Actions()) action->Finish();
}

// ---- Links

// Returns true while the monster is on a link.
bool AI_MoveBase::UpdateLink() {
    if (!HasEnabledAgent() || !nav()->IsOnLink()) {
        if (crossing) EaseTilt();
        return false;
    }

    // A crossing that is already easing belongs to the previous link, so a new link starts afresh.
    if (!crossing || crossing->easedSeconds > 0) BeginCrossing();
    AdvanceCrossing();
    return true;
}

void AI_MoveBase::BeginCrossing() {
    character()->IsInSpawnState = true;
    controller()->isBeRepeled = false;
    nav()->SetStopped(true);

    // Links are crossed both ways: the end nearer to the monster becomes the start.
    Vec3 start = nav()->LinkEnd();
    Vec3 end = nav()->LinkStart();
    if (Distance(Position(), end) < Distance(Position(), start)) std::swap(start, end);

    // Crossing 6 m at 3 m/s should take 2 s, so the deadline is 4 s away. A speed of zero counts
    // as 1 to keep the deadline finite.
    const float speed = controller()->MoveVelocity();
    const float expectedSeconds = Distance(start, end) / (speed > 0 ? speed : 1);
    crossing = {.end = end,
                .direction = (end - start).Normalized(),
                .facing = Headings::Facing(start, end),
                .deadline = Time::Now() + 2 * expectedSeconds};

    Object()->SetPosition(start);
    Object()->SetRotation(crossing->facing);
    // Gives the model the slope of the link, which EaseTilt takes away afterwards.
    if (character()->skeletalModel) character()->skeletalModel->SetForward(crossing->direction);
}

void AI_MoveBase::AdvanceCrossing() {
    const float step = controller()->MoveVelocity() * Time::Delta();
    // Counting this frame's step prevents overshooting: with 0.4 m left and a step of 0.35 m, the
    // monster is put at the end. The deadline frees one whose speed has dropped to zero.
    const bool arrives =
        Distance(Position(), crossing->end) - step <= LinkArrivalMetres || Time::Now() > crossing->deadline;
    Object()->SetRotation(crossing->facing);
    Object()->SetPosition(arrives ? crossing->end : Position() + crossing->direction * step);
    if (!arrives) return;

    // `crossing` stays set, so that UpdateLink eases the tilt once the agent is off the link.
    nav()->CompleteLink();
    nav()->SetStopped(false);
}

// Brings the model upright again after a sloping link.
void AI_MoveBase::EaseTilt() {
    const Ref<SceneObject>& model = character()->skeletalModel;
    if (!model || Angle(model->LocalRotation(), Rotation::Identity) <= UprightDegrees) {
        EndCrossing();
        return;
    }

    // The growing share applies to the tilt that is left, not to the first one. At 0.05 s a frame,
    // 40 degrees become about 36, 29, 20, 12, 6 and 2, and the next call ends the crossing.
    crossing->easedSeconds += Time::Delta();
    model->SetLocalRotation(Lerp(model->LocalRotation(), Rotation::Identity, crossing->easedSeconds / TiltEaseSeconds));
}

// Takes back the flags of BeginCrossing and snaps away the last few degrees of tilt.
void AI_MoveBase::EndCrossing() {
    crossing.reset();
    if (character()->skeletalModel) character()->skeletalModel->SetLocalRotation(Rotation::Identity);
    controller()->isBeRepeled = true;
    character()->IsInSpawnState = false;
}
