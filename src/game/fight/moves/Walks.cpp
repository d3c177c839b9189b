/*
 * Gives monsters their ways of walking, as actions built on AI_MoveBase. An Enter goes on only if
 * BeginMove succeeds, then sets a destination or a target with a stopping distance and calls
 * StartMovement, and OnUpdate carries the walk on until FinishAction. The roaming kinds share
 * RoamTo, which starts one leg, and AI_Roam::OnUpdate, which ends it on arrival, after a wait or
 * when the monster is stuck. They agree on the centre of the walk through the character's
 * patrolHomeLoc, which Exit clears.
 */
#include "game/fight/moves/Walks.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/FreePoint.h"

using namespace Engine;
using Headings::Flat;
using Headings::Turned;

// ---- AI_Move

constexpr float PickUpMetres = 1;
constexpr float RangeMarginMetres = 0.1f; // it stops so far inside its attack range
constexpr float FixStateSeconds = 1.5f;

void AI_Move::Enter() {
    if (!BeginMove()) return;

    bUseTarget = true;
    time = 0;
    // With `canPick` set it stops 1 m away; otherwise a stop distance of 2 gives 1.9, so that it
    // ends inside the range and not on its very edge.
    abortDis = controller()->DamageCom()->canPick ? PickUpMetres : controller()->GetStopDistance() - RangeMarginMetres;
    StartMovement();
    OnLaterEnter();
}

void AI_Move::OnUpdate() {
    // Done anew in each update, but not for a dead monster, whose mover must stay as it is.
    if (const auto mover = characterController(); mover && controller()->IsAlive()) mover->SetEnabled(true);

    time += Time::Delta();
    if (time > FixStateSeconds) {
        time = 0;
        controller()->FixAIState(State());
    }
    AI_MoveBase::OnUpdate();
}

// ---- AI_Roam

constexpr float RoamArrivalMetres = 0.01f;
// The square of 0.05 m. With 0.5 s between tests, anything slower than 0.1 m/s counts as stuck.
constexpr float StuckSquaredMetres = 0.0025f;
constexpr int HomeDirections = 8;

void AI_Roam::RoamTo(Vec3 point) {
    bUseTarget = false;
    bLookAtTarget = bIsLookTarget;
    destination = point;
    // The zero vector stands for "no point", which is what AI_Escape passes without a target.
    bNeedDelayExit = point == Vec3{};
    // Each leg starts its own stuck test, because AI_Chaos walks several legs in one action and an
    // old position must not count against the new one.
    nextCheckErrTime = Time::Now() + checkErrTime;
    lastCheckErrPos = Position();

    if (bNeedDelayExit) {
        elapsedTime = 0;
    } else {
        abortDis = RoamArrivalMetres;
        StartMovement();
    }
}

Vec3 AI_Roam::PickAroundHome() {
    character()->DisableNavObstacle();
    Vec3& home = character()->patrolHomeLoc;
    // `home` is a reference, so the place is kept on the character and later legs stay round it
    // instead of drifting away.
    if (home == Vec3{}) home = Position();

    Online::Random& random = SharedRandom();
    const float degrees = random.Range(45.0f, 65.0f);
    const float firstTurn = random.Range(0.0f, 1.0f) <= 0.5f ? -degrees : degrees;
    const float distance = random.Range(patrolMinRange, patrolMaxRange);
    // A probe needs an agent that is on and the mesh close to the monster.
    const bool canProbe = HasEnabledAgent() && Navigation::Nearest(Position(), 1);

    // Each further try turns on by an eighth of the circle, and is an eighth shorter.
    Vec3 point;
    for (int i = 0; i < HomeDirections; ++i) {
        const float share = static_cast<float>(i) / HomeDirections;
        point = home + Object()->Rotation() * Turned(Vec3::Forward, firstTurn + 360 * share) * distance * (1 - share);
        // Without an agent the first point will do. If probing is impossible or each way is
        // blocked, the loop runs out and leaves the last try: with a distance of 1.6 that is 0.2
        // from home.
        if (!nav() || (canProbe && !nav()->Straight(point).blocked)) break;
    }
    return point;
}

void AI_Roam::OnUpdate() {
    if (bNeedDelayExit)
        elapsedTime += Time::Delta();
    else
        AI_MoveBase::OnUpdate();
    // The base update may have ended the action already; without this test it could be finished a
    // second time.
    if (!IsActive()) return;

    const bool isOver =
        bNeedDelayExit ? elapsedTime >= delayExit : (Position() - destination).SquaredLength() <= minCompleteDis;
    if (isOver || IsStuck()) FinishAction();
}

// Compares positions `checkErrTime` apart, not frame by frame, since one frame's step is tiny even
// at full speed. The mark moves on only after a passed test.
bool AI_Roam::IsStuck() {
    if (Time::Now() < nextCheckErrTime) return false;
    if ((Position() - lastCheckErrPos).SquaredLength() <= StuckSquaredMetres) return true;

    nextCheckErrTime = Time::Now() + checkErrTime;
    lastCheckErrPos = Position();
    return false;
}

void AI_Roam::Exit() {
    AI_MoveBase::Exit();
    character()->patrolHomeLoc = {};
}

// ---- AI_Chaos

AI_Chaos::AI_Chaos() : AI_Roam(/*stuckSeconds=*/0.5f) { minCompleteDis = 0; }

void AI_Chaos::Enter() {
    if (BeginMove()) RoamTo(PickAroundHome());
}

// AI_Roam::OnUpdate calls this at the end of each leg. While the monster is alive and in chaos it
// starts the next leg instead, with the home unchanged because Exit has not run.
void AI_Chaos::FinishAction() {
    if (character()->IsChaos && controller()->IsAlive()) {
        RoamTo(PickAroundHome());
        return;
    }

    AI_MoveBase::FinishAction();
    Send(nextState);
}

void AI_Chaos::Interrupt(bool isFinal) {
    if (isFinal) FinishAction();
}

// Walks to a point near home: where the monster stands, where it was born, or where its target is.
struct AI_Patrol final : AI_Roam {
    static constexpr int StartFrames = 2; // the mesh shows a switched-off obstacle only from the next frame on

    bool bUseBirthPosition = false;
    bool bUseTargetPosition = false;

    int framesToStart = 0;

    AI_Patrol() : AI_Roam(/*stuckSeconds=*/0.5f) {}

    // RoamTo follows in the second OnUpdate: the first leaves 1, the second leaves 0 and picks the
    // point.
    void Enter() override { framesToStart = BeginMove() ? StartFrames : 0; }

    void OnUpdate() override {
        if (framesToStart == 0)
            AI_Roam::OnUpdate();
        else if (--framesToStart == 0)
            RoamTo(GetPatrolDestination());
    }

    // The birth point goes before the target. With neither, PickAroundHome takes the monster's
    // position.
    Vec3 GetPatrolDestination() {
        if (bUseBirthPosition)
            character()->patrolHomeLoc = character()->BirthPosition;
        else if (bUseTargetPosition && Target())
            character()->patrolHomeLoc = Target()->Position();
        return PickAroundHome();
    }

    DESCRIBE(AI_Patrol, (AI_Roam), bUseBirthPosition, bUseTargetPosition)
};

// Runs to a point on its own side of the target, between the two ranges from it.
struct AI_Escape final : AI_Roam {
    static constexpr int MaxFleeDegrees = 70;

    std::optional<float> firstDistance; // stands in for a `patrolMaxRange` of 0

    AI_Escape() : AI_Roam(/*stuckSeconds=*/0.1f) {}

    void Enter() override {
        if (!BeginMove()) return;
        OnLaterEnter();
        RoamTo(Target() ? GetPatrolDestination(Target()->Position()) : Vec3{});
    }

    void OnNewLife() override { firstDistance.reset(); }

    Vec3 GetPatrolDestination(Vec3 threat) {
        character()->patrolHomeLoc = threat;
        // Kept until OnNewLife, so later escapes use the same range however close the target has
        // come.
        if (!firstDistance) firstDistance = Distance(Position(), threat);

        // The bit of height keeps the vector from being zero, and so without a direction, when
        // both stand on the same spot.
        const Vec3 away = (Flat(Position() - threat) + Vec3::Up * 0.1f).Normalized();
        const float range =
            SharedRandom().Range(std::max(patrolMinRange, 0.0f), patrolMaxRange > 0 ? patrolMaxRange : *firstDistance);
        auto degrees = static_cast<float>(SharedRandom().Range(-MaxFleeDegrees, MaxFleeDegrees));

        // The far edge of the body, not its centre, comes to the range: 5 with a radius of 0.5
        // puts the centre at 4.5.
        const float reach = range - controller()->CollideRadius;
        return FindFreePoint(*character(), degrees, [&](float angle) { return threat + Turned(away, angle) * reach; });
    }

    DESCRIBE(AI_Escape, (AI_Roam))
};

// Circles round the target, or without one round the birth point, for a random time.
class AI_Spin final : public AI_MoveBase {
  public:
    float nMinTime = 0; // seconds
    float nMaxTime = 0;
    float nMinRadius = 0; // metres
    float nMaxRadius = 0;
    float nAngleSpeed = 0; // degrees by which it aims ahead
    bool bClockwise = false;
    bool bUseRayCast = true; // keeps on the mesh by a ray from the centre, instead of by the nearest point

    void OnUpdate() override {
        if (std::exchange(bOnEnter, false)) return;
        // An agent that is off ends the spin, unless the pause switched it off. `IsLock` is still
        // that of the last update here, so this must come before it is refreshed.
        if (bHaveCompeleted || Time::Now() > nExitTime || (!HasEnabledAgent() && !IsLock)) {
            FinishAction();
            return;
        }

        IsLock = IsLocked();
        SetAgentEnabled(!IsLock);
        if (IsLock) {
            character()->SetAnimtorSpeed(0);
            return;
        }

        // The point is set anew in each update, always some degrees ahead, so the monster keeps
        // turning round the centre instead of arriving.
        destination = NextPoint();
        StartMovement();
    }

  protected:
    void Enter() override {
        if (!BeginMove()) return;

        bUseTarget = false;
        bOnEnter = true;
        IsLock = false;
        nExitTime = Time::Now() + SharedRandom().Range(nMinTime, nMaxTime);
        nRadius = SharedRandom().Range(nMinRadius, nMaxRadius);
        nCurrRadius.reset();
    }

  private:
    Vec3 NextPoint() {
        const Vec3 centre = Target() ? Target()->Position() : character()->BirthPosition;
        Vec3 offset = Flat(Position() - centre);
        if (offset == Vec3{}) offset = Vec3::Forward;

        // The radius changes no faster than the monster walks: from 5 towards 3 at 2 m/s, a frame
        // of 0.05 s gives 4.9.
        nCurrRadius = Headings::Towards(nCurrRadius.value_or(offset.Length()), nRadius,
                                        controller()->MoveSpeed() * Time::Delta());
        const Vec3 aim = centre + Turned(offset.Normalized(), bClockwise ? nAngleSpeed : -nAngleSpeed) * *nCurrRadius;

        if (bUseRayCast) {
            // Where the mesh ends between the centre and the aim, the monster goes to that edge.
            const StraightWay way = Navigation::Straight(centre, aim, nav()->areaMask);
            return way.blocked ? way.end : aim;
        }
        const NavigationPoint ground = Navigation::Nearest(aim, *nCurrRadius, nav()->areaMask);
        return ground ? ground.point : aim;
    }

    bool bOnEnter = false;
    bool IsLock = false; // it pauses, with its agent off
    float nExitTime = 0;
    float nRadius = 0;
    std::optional<float> nCurrRadius; // on its way to nRadius

    DESCRIBE(AI_Spin, (AI_MoveBase), nMinTime, nMaxTime, nMinRadius, nMaxRadius, nAngleSpeed, bClockwise, bUseRayCast)
};

// Walks to where the target stood on entry.
struct AI_MoveTowards final : AI_MoveBase {
    static constexpr float GapMetres = 0.05f;
    static constexpr float PointMetres = 0.25f; // from a target without a collider

    bool bIsLookPoint = true;

    void Enter() override {
        if (!BeginMove()) return;
        if (!Target()) {
            FinishAction();
            return;
        }

        const float radius = controller()->GetTargetCollideRadius(Target());
        // A radius of 0.4 stops it at 0.45, just short of touching.
        abortDis = radius > 0 ? radius + GapMetres : PointMetres;
        bUseTarget = false;
        bLookAtPoint = bIsLookPoint;
        destination = Target()->Position();
        StartMovement();
    }

    DESCRIBE(AI_MoveTowards, (AI_MoveBase), bIsLookPoint)
};

REGISTER(AI_Move, AI_Roam, AI_Chaos, AI_Patrol, AI_Escape, AI_Spin, AI_MoveTowards)
