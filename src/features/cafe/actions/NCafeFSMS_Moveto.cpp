/*
 * Walks an actor to a place and can leave him with a given facing. A subclass works out the
 * destination in Enter and hands it to DoMove, which resets the walk's state and starts it;
 * OnUpdate then carries it on. A beeline turns, slides and turns again by its own timing, while a
 * walk by mesh leaves the movement to the navigation agent and watches for arrival, stalls and
 * turns. Both use rotateTime and totalTime, but by mesh a totalTime of 0 also means that no final
 * turn is under way. OnExit clears the animator's parameters and lets the agent turn again.
 */
#include "features/cafe/actions/NCafeFSMS_Moveto.h"
#include "core/Logger.h"
#include "core/SVector2.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/pets/NCafePet.h"
#include "features/cafe/settings/NCafeSettingsController.h"

using namespace Engine;
using namespace Game;

namespace {
constexpr float MaxStallSeconds = 15;    // without getting nearer; then he gives up
constexpr float ArrivalDistance = 0.1f;  // metres
constexpr float SmallAngle = 5;          // degrees that aren't worth a turn
constexpr float StraightTurnSpeed = 240; // degrees a second
constexpr float FacingTurnSpeed = 180;

// The angle from where an object looks to a direction, positive to the right.
float SignedAngle(const SceneObject& object, Vec3 direction) {
    // Angle gives the size alone; the sign comes from the side of Forward on which the direction
    // lies, read from the cross product along Up. A product of 0, as for straight ahead, counts as
    // positive.
    const float angle = Angle(Rotation::Along(direction), object.Rotation());
    return Dot(Cross(object.Forward(), direction), object.Up()) >= 0 ? angle : -angle;
}
} // namespace

float NCafeFSMS_Moveto::MetresPerSecond() const {
    // Cells become metres here: a Speed of 2, an actor's own Speed of 1.5 and cells of 0.5 metres
    // make 1.5 metres a second.
    return Speed.Get() * Character->Speed * NCafeManager::Settings->CellWidth();
}

void NCafeFSMS_Moveto::UpdateMoveSpeed() {
    if (navAgent) navAgent->SetSpeed(MetresPerSecond() * startMoveSpeedRate);
}

void NCafeFSMS_Moveto::DoMove(Vec3 destination, const Facing& facing) {
    if (const auto& animator = Character->Anim()) {
        const StateInfo state = animator->Current();
        if (!state.Is("stand") && !state.Is("SpotTurn") && !state.Is("Walk"))
            Character->AnimatorDo([](Animator& one) { one.Play("stand"); });
    }
    startMoveSpeedRate = StartMoveSpeedRate.Get();
    destPosition = destination;
    destRotation = facing;
    needCalSpot = true;
    isRotating = false;
    // The largest value makes the first measurement in IsHeldUp count as progress.
    wayLeft = std::numeric_limits<float>::max();
    sinceMeasured = 0;
    totalTime = 0;
    startPos = Object()->Position();

    // Has to be ruled out before the walk starts: WalkStraight divides by this speed.
    if (MetresPerSecond() <= 0) {
        Logger::Error("NCafe: {0} cannot walk at speed 0.", Character);
        Finish();
        return;
    }
    if (Beeline.Get()) {
        Character->AnimatorDo([](Animator& animator) { animator.SetFloat("Speed", 0.7f); });
        TurnTo(Rotation::Along(destination - startPos), Phase::Turn);
        return;
    }

    navAgent = Agent();
    if (navAgent) {
        navAgent->SetEnabled(true);
        navAgent->ClearPath();
        navAgent->turns = true;
        UpdateMoveSpeed();
    }
    if (!navAgent || !navAgent->SetDestination(destination)) Finish(); // there is no way at all
}

void NCafeFSMS_Moveto::OnUpdate() {
    // A slow start lasts until the animator plays "Walk" or goes over to it: a rate of 0.5 means
    // half speed until then. Setting the rate to 1 makes this happen once. A rate of 0.9 or more
    // stays as it is for the whole walk.
    if (startMoveSpeedRate < 0.9f && Character->Anim() &&
        (Character->Anim()->Current().Is("Walk") || Character->Anim()->Next().Is("Walk"))) {
        startMoveSpeedRate = 1;
        UpdateMoveSpeed();
    }
    if (Beeline.Get())
        WalkStraight();
    else
        WalkByMesh();
}

void NCafeFSMS_Moveto::OnExit() {
    ResetAnimator();
    // The walk may be broken off during the final turn, while FaceDestination has switched this
    // off.
    if (navAgent) navAgent->turns = true;
}

void NCafeFSMS_Moveto::ResetAnimator() const {
    if (!Character) return;
    Character->AnimatorDo([](Animator& animator) {
        for (const char* parameter : {"Speed", "SpotTurn", "WalkTurn"}) animator.SetFloat(parameter, 0);
    });
}

void NCafeFSMS_Moveto::TurnTo(const Rotation& rotation, Phase next) {
    phase = next;
    startRotation = Object()->Rotation();
    endRotation = rotation;
    // A turn of 120 degrees takes half a second.
    totalTime = Angle(startRotation, endRotation) / StraightTurnSpeed;
    rotateTime = 0;
}

void NCafeFSMS_Moveto::WalkStraight() {
    if (phase == Phase::Arrived) {
        ResetAnimator();
        Finish();
        return;
    }

    rotateTime += Time::Delta();
    // A turn of 0 degrees has a totalTime of 0. It is over as soon as time has passed, and then
    // nothing is divided by totalTime.
    const bool isOver = rotateTime > totalTime;
    const float share = isOver ? 1 : rotateTime / totalTime;
    if (phase != Phase::Walk) {
        Object()->SetRotation(isOver ? endRotation : Lerp(startRotation, endRotation, share));
        if (!isOver) return;
        if (phase == Phase::TurnToFacing) {
            phase = Phase::Arrived;
            return;
        }
        phase = Phase::Walk;
        const Vec3 way = destPosition - startPos;
        // The time follows from the level distance, and the height changes along with it: a way of
        // (3, 1, 4) is 5 metres long, so at 2.5 metres a second it takes 2 seconds.
        totalTime = Vec3(way.x, 0, way.z).Length() / MetresPerSecond();
        rotateTime = 0;
        return;
    }
    Object()->SetPosition(Lerp(startPos, destPosition, share));
    // Without a facing he "turns" to the one he has, so the phases still run on to Arrived.
    if (isOver) TurnTo(destRotation.value_or(Object()->Rotation()), Phase::TurnToFacing);
}

void NCafeFSMS_Moveto::WalkByMesh() {
    if (!navAgent) {
        Finish();
        return;
    }
    Character->AnimatorDo([](Animator& animator) {
        animator.SetWarnings(false);
        animator.SetFloat("Speed", 1);
    });
    SignalTurns();

    const bool isThere = Distance(Object()->Position(), navAgent->Destination()) <= ArrivalDistance;
    // The agent has stopped short of the goal, or others hold him up. The walk then ends where he
    // stands, and Arrive gives him the final facing in one step.
    if (!isThere && (!navAgent->IsWalking() || IsHeldUp())) {
        navAgent->ClearPath();
        Arrive();
        return;
    }
    if (!isThere) return;

    FaceDestination();
    ResetAnimator();
    // Destination() has to keep its value after this: it is read again below and, while he still
    // turns, by the distance test of the next frame.
    navAgent->ClearPath();
    if (totalTime != 0) return; // he still turns
    const Vec3 point = navAgent->Destination();
    // Closes the last gap of up to 0.1 metres.
    Object()->SetPosition(point);
    navAgent->SetDestination(point);
    Arrive();
}

// Returns true if he has not got nearer for long: others stand in his way, or push him back.
bool NCafeFSMS_Moveto::IsHeldUp() {
    sinceMeasured += Time::Delta();
    if (sinceMeasured < MaxStallSeconds) return false;
    sinceMeasured = 0;

    const std::vector<Vec3> corners = navAgent->Corners();
    float way = 0;
    for (std::size_t i = 1; i < corners.size(); ++i) way += Distance(corners[i - 1], corners[i]);
    // Compares with the shortest way so far, so being pushed back doesn't make progress easier to
    // show. With 20 metres left at second 15 and 19.95 at second 30, the gain is below 0.1 and he
    // gives up; with 12 left he goes on. As the first measurement passes, that takes 30 seconds at
    // least.
    const bool isNearer = way < wayLeft - ArrivalDistance;
    wayLeft = std::min(way, wayLeft);
    return !isNearer;
}

// Tells the animator how far he turns, once for each turn.
void NCafeFSMS_Moveto::SignalTurns() {
    const auto& animator = Character->Anim();
    const Vec3 direction = navAgent->WantedVelocity();
    if (!animator || direction == Vec3()) return;

    const StateInfo state = animator->Current();
    const float angle = SignedAngle(*Object(), direction);
    const bool isTurn = std::abs(angle) > SmallAngle;
    if (state.Is("Walk")) {
        // Signals changes only: going from 2 to 30 degrees sends 30, more turning sends nothing,
        // and coming back to 5 or less sends 0.
        if (isTurn != isRotating)
            Character->AnimatorDo([&](Animator& one) { one.SetFloat("WalkTurn", isTurn ? angle : 0); });
        isRotating = isTurn;
    } else if (state.Is("SpotTurn") && std::exchange(needCalSpot, false) && isTurn) {
        // needCalSpot is cleared in the first frame of "SpotTurn", even if the angle is too small
        // to send, so a walk signals this once at most.
        Character->AnimatorDo([&](Animator& one) { one.SetFloat("SpotTurn", angle); });
    }
}

void NCafeFSMS_Moveto::FaceDestination() {
    if (!destRotation) return;
    if (totalTime == 0) {
        const float angle = Angle(Object()->Rotation(), *destRotation);
        // So small a rest is left to Arrive, which sets the exact facing.
        if (angle <= SmallAngle) return;
        // Otherwise the agent would turn him too, against the rotation set below.
        navAgent->turns = false;
        startRotation = Object()->Rotation();
        rotateTime = 0;
        // 90 degrees take half a second. The angle is above 5 here, so totalTime can't be 0 when
        // it divides below.
        totalTime = angle / FacingTurnSpeed;
    }
    rotateTime += Time::Delta();
    Object()->SetRotation(Lerp(startRotation, *destRotation, rotateTime / totalTime));
    if (rotateTime < totalTime) return;
    navAgent->turns = true;
    // Tells WalkByMesh that the turn is over, so he arrives in this same frame.
    totalTime = 0;
}

void NCafeFSMS_Moveto::Arrive() {
    if (destRotation) Object()->SetRotation(*destRotation);
    ResetAnimator();
    Finish();
}

// The walks. Those to a point finish at once if it doesn't exist.

class NCafeFSMS_MovetoPoint final : public NCafeFSMS_Moveto {
  public:
    Bindable<std::string> PointName;     // a row of NCafe/NCafePoints.txt
    Bindable<bool> UseGridPos = false;   // to the nearest node of the floor
    Bindable<bool> IgnoreRotate = false; // doesn't take over the point's facing

    DESCRIBE(NCafeFSMS_MovetoPoint, (NCafeFSMS_Moveto), PointName, UseGridPos, IgnoreRotate)

  private:
    void Enter() override;
};

// To the nearest of several points.
class NCafeFSMS_MovetoNearestPoint final : public NCafeFSMS_Moveto {
  public:
    std::vector<Bindable<std::string>> PointName;
    Bindable<bool> UseGridPos = false;
    Bindable<bool> IgnoreRotate = false;

    DESCRIBE(NCafeFSMS_MovetoNearestPoint, (NCafeFSMS_Moveto), PointName, UseGridPos, IgnoreRotate)

  private:
    void Enter() override;
};

// To a point of the furniture that he uses.
class NCafeFSMS_MovetoEventPos final : public NCafeFSMS_Moveto {
  public:
    Bindable<int> Index = 1; // counts from 1
    Bindable<bool> IgnoreRotate = false;

    DESCRIBE(NCafeFSMS_MovetoEventPos, (NCafeFSMS_Moveto), Index, IgnoreRotate)

  private:
    void Enter() override;
};

class NCafeFSMS_MovetoGrid final : public NCafeFSMS_Moveto {
  public:
    Bindable<Vec2> GridPos; // a cell of his area's floor

    DESCRIBE(NCafeFSMS_MovetoGrid, (NCafeFSMS_Moveto), GridPos)

  private:
    void Enter() override {
        // Gives no facing, so he keeps the one with which he arrives.
        DoMove(NCafeManager::Path->GridPos2WorldPos(Character->Area(), SVector2(GridPos.Get())), {});
    }
};

// To where the scripts want him. In the cafe, he may play an animation on the way.
class NCafeFSMS_MovetoTargetPos final : public NCafeFSMS_Moveto {
  public:
    Bindable<bool> UseBeelinePath = false; // to his other target
    Bindable<bool> IgnoreRotate = false;
    bool HaveInsertAnimation = false;
    float InsertAnimationProbability = 1;
    float PathLength = 0; // metres; shorter ways have no animation
    std::string AnimationName;
    Bindable<float> PathPercentStarPlayAnimation;       // shares of the way
    Bindable<float> PathPercentResetAnimation;          // if he goes on meanwhile
    Bindable<float> MoveSpeedWhilePlayAnimation = 1.0f; // 0: he stands until it is over

    void OnUpdate() override;
    void OnExit() override;

    DESCRIBE(NCafeFSMS_MovetoTargetPos, (NCafeFSMS_Moveto), UseBeelinePath, IgnoreRotate, HaveInsertAnimation,
             InsertAnimationProbability, PathLength, AnimationName, PathPercentStarPlayAnimation,
             PathPercentResetAnimation, MoveSpeedWhilePlayAnimation)

  private:
    // Waits until he has come far enough, then Plays until the animation ends or he reaches the
    // second share. None means that there is no animation, or that it is over.
    enum class Insert : std::uint8_t { None, Waits, Plays };

    void Enter() override;
    bool CheckCanInsertAnim() const;
    bool IsAnimationComplete();
    void Go(const Bindable<float>& speed, const std::string& state);

    Insert insert = Insert::None;
    bool hasSeenAnim = false;
    Vec3 PosStar;
    Vec3 PosEnd;
    // Go overwrites Speed, so the value is kept here for after the animation and for the next time
    // the state is entered.
    Bindable<float> MoveSpeed; // the walk's own
};

REGISTER(NCafeFSMS_Moveto, NCafeFSMS_MovetoPoint, NCafeFSMS_MovetoNearestPoint, NCafeFSMS_MovetoEventPos,
         NCafeFSMS_MovetoGrid, NCafeFSMS_MovetoTargetPos)

namespace {
Vec3 PlaceOf(const SceneObject& point, const NCafeAiChar& actor, bool isOnGrid) {
    return isOnGrid ? NCafeManager::Path->WorldPos2NearestWorldPos(actor.Area(), point.Position()) : point.Position();
}

std::optional<Rotation> FacingOf(const SceneObject& point, bool isIgnored) {
    return isIgnored ? std::nullopt : std::optional(point.Rotation());
}
} // namespace

void NCafeFSMS_MovetoPoint::Enter() {
    const auto point = NCafeManager::Settings->ScenePoint(PointName.Get(), /*flag=*/1);
    if (point)
        DoMove(PlaceOf(*point, *Character, UseGridPos.Get()), FacingOf(*point, IgnoreRotate.Get()));
    else
        Finish();
}

// Only the chosen point counts as used.
void NCafeFSMS_MovetoNearestPoint::Enter() {
    const auto& settings = NCafeManager::Settings;
    std::string nearest;
    float least = 0;
    for (const auto& name : PointName) {
        const auto point = settings->ScenePoint(name.Get(), /*flag=*/0);
        const float distance = point ? Distance(point->Position(), Object()->Position()) : 0;
        // Skips names without a point. The first one found is taken whatever its distance, as
        // `nearest` is still empty; of two equally near, the later wins. Distances are straight
        // lines, not ways by mesh.
        if (!point || (!nearest.empty() && distance > least)) continue;
        nearest = name.Get();
        least = distance;
    }
    const auto point = nearest.empty() ? Ref<SceneObject>() : settings->ScenePoint(nearest, /*flag=*/1);
    if (point)
        DoMove(PlaceOf(*point, *Character, UseGridPos.Get()), FacingOf(*point, IgnoreRotate.Get()));
    else
        Finish();
}

void NCafeFSMS_MovetoEventPos::Enter() {
    const int index = Index.Get();
    // With three places, 1 to 3 are valid, and 3 reads EventPos[2].
    if (index < 1 || index > static_cast<int>(Character->EventPos.size())) {
        Logger::Error("NCafe: 交互物件没有配置 event_x_{0}", index);
        Finish();
        return;
    }
    const NCafePlace place = Character->EventPos[static_cast<std::size_t>(index - 1)];
    DoMove(place.position, IgnoreRotate.Get() ? std::nullopt : place.rotation);
}

void NCafeFSMS_MovetoTargetPos::Enter() {
    PosStar = Object()->Position();
    PosEnd = Character->MovePos;
    // Kept before DoMove, which may finish the walk at once: OnExit copies it back into Speed. The
    // two positions above must also be set before CheckCanInsertAnim, which measures between them.
    MoveSpeed = Speed;
    hasSeenAnim = false;
    insert = CheckCanInsertAnim() ? Insert::Waits : Insert::None;

    const bool isOther = UseBeelinePath.Get();
    const auto& facing = isOther ? Character->BeelineQua : Character->MoveQua;
    DoMove(isOther ? Character->BeelinePos : Character->MovePos, IgnoreRotate.Get() ? std::nullopt : facing);
    if (As<NCafePet_New>()) Character->SetState("S_RandomMove");
}

bool NCafeFSMS_MovetoTargetPos::CheckCanInsertAnim() const {
    // The chance is drawn after the fixed conditions hold; a probability of 1 always passes. The
    // length is the straight line, not the way by mesh.
    return HaveInsertAnimation && !AnimationName.empty() && Character->Area() == NCafeAreaType::Cafe &&
           Random::Float(0, 1) <= InsertAnimationProbability && Distance(PosStar, PosEnd) >= PathLength;
}

void NCafeFSMS_MovetoTargetPos::Go(const Bindable<float>& speed, const std::string& state) {
    Speed = speed;
    // The agent has its own copy of the speed, so a change of Speed has to be passed on.
    UpdateMoveSpeed();
    Character->AnimatorDo([&](Animator& animator) { animator.Fade(state, 0); });
}

void NCafeFSMS_MovetoTargetPos::OnUpdate() {
    NCafeFSMS_Moveto::OnUpdate();
    // The update above may have finished the walk.
    if (insert == Insert::None || !IsActive()) return;

    constexpr float Tolerance = 0.1f; // of the way
    const float length = Distance(PosStar, PosEnd);
    const float progress = length > 0 ? Distance(PosStar, Object()->Position()) / length : 1;
    // Frames seldom hit a share exactly, so 0.1 to either side is accepted: on a way of 10 metres,
    // a share of 0.5 is met at 4.5 metres from the start, where progress is 0.45.
    const auto isAt = [&](const Bindable<float>& share) { return std::abs(share.Get() - progress) <= Tolerance; };
    if (insert == Insert::Waits && isAt(PathPercentStarPlayAnimation)) {
        insert = Insert::Plays;
        Go(MoveSpeedWhilePlayAnimation, AnimationName);
    }
    if (insert != Insert::Plays) return;
    const bool stands = MoveSpeedWhilePlayAnimation.Get() <= 0;
    // At speed 0 his progress stays the same, so the end of the animation has to release him. If
    // he goes on walking, the second share does.
    if (stands ? !IsAnimationComplete() : !isAt(PathPercentResetAnimation)) return;
    insert = Insert::None;
    Go(MoveSpeed, "Walk");
}

bool NCafeFSMS_MovetoTargetPos::IsAnimationComplete() {
    const auto& animator = Character->Anim();
    const StateInfo state = animator ? animator->Current() : StateInfo();
    const bool isPlaying = state.Is(AnimationName);
    // Takes the old value and notes the new one, because the animator may still show "Walk" in the
    // first frames. Those don't count as the end: the animation must have been seen in an earlier
    // frame, and then have reached a share of 1 or given way to another state. Without an animator
    // it is over at once.
    const bool hadSeenIt = std::exchange(hasSeenAnim, hasSeenAnim || isPlaying);
    return !animator || (hadSeenIt && (!isPlaying || state.share >= 1));
}

void NCafeFSMS_MovetoTargetPos::OnExit() {
    NCafeFSMS_Moveto::OnExit();
    // Without an actor Enter never ran, so MoveSpeed holds no speed from this walk and must not
    // replace Speed.
    if (!Character) return;
    Speed = MoveSpeed;
    if (As<NCafePet_New>()) Character->SetState("");
}
