/*
 * Walks the living monsters of a batch to a destination object and finishes the action when no
 * walker is left. OnEnter sets a take-over time; TakeOver then fills the list of walkers and
 * starts them, and OnUpdate drives them until they arrive, die or lose the destination. Stop gives
 * a monster back and empties its reference, by which OnUpdate drops the walker from the list. On
 * the mesh the navigation agent moves the monster and Steer renews its path when the goal has
 * moved; on a link the agent stands still and LinkCrossing sets the position itself.
 */
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/script/Game_Base.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
constexpr float MaxDistanceFromMesh = 1;  // metres
constexpr float MaxSquaredDrift = 0.1f;   // of the destination, before the path is found again
constexpr float ArrivalTolerance = 0.05f; // an agent stops right at its stopping distance

// A monster's way over a link of the navigation mesh, which its agent does not cross by itself.
class LinkCrossing {
  public:
    // Moves the monster along the link that it is on. With `tilts` its model lies along the link, as on a wall.
    void Advance(SchoolAIController& monster, bool tilts) {
        SchoolAICharacter& body = *monster.character();
        // Begin must run only on the first frame of a link, or the monster would be put back at
        // the start again and again.
        if (!isUnderWay) Begin(monster, tilts);

        const auto object = monster.Object();
        object->SetRotation(facing);
        object->SetPosition(object->Position() + direction * monster.MoveVelocity() * Time::Delta());
        // The rest of the way is measured along the direction, so a step that goes past the end
        // gives a negative number and counts as arrival too. The deadline ends a crossing that
        // makes no headway, for example at velocity 0.
        if (Dot(end - object->Position(), direction) > ArrivalDistance && Time::Now() <= deadline) return;

        object->SetPosition(end);
        body.navAgent->CompleteLink();
        body.navAgent->SetStopped(false);
        // `isTilted` stays set, so that Straighten still has its work to do once the agent is off
        // the link.
        isUnderWay = false;
    }

    // After a link, brings the model upright over some frames.
    void Straighten(SchoolAIController& monster) {
        if (!isTilted) return;

        const auto model = monster.character()->skeletalModel;
        // Without a model there is nothing to blend, but End must still run to give the monster
        // its flags back.
        if (!model || Angle(model->LocalRotation(), Rotation::Identity) <= UprightDegrees) {
            End(monster);
            return;
        }
        blended += Time::Delta();
        // The blend starts from the rotation of the frame before, not from that at the link's end:
        // at 0.25 s the weight is 0.25 / 0.5 = 0.5 of the angle still left.
        model->SetLocalRotation(Lerp(model->LocalRotation(), Rotation::Identity, blended / BlendSeconds));
    }

    void End(SchoolAIController& monster) {
        // Clearing the flag first lets both Straighten and Stop call this: the second call does
        // nothing, and a monster that met no link keeps its flags as they are.
        if (!std::exchange(isTilted, false)) return;
        if (const auto model = monster.character()->skeletalModel) model->SetLocalRotation(Rotation::Identity);
        monster.isBeRepeled = true;
        monster.character()->IsInSpawnState = false;
    }

  private:
    static constexpr float ArrivalDistance = 0.1f; // metres
    static constexpr float UprightDegrees = 5;
    static constexpr float BlendSeconds = 0.5f;

    void Begin(SchoolAIController& monster, bool tilts) {
        SchoolAICharacter& body = *monster.character();
        body.IsInSpawnState = true;
        monster.isBeRepeled = false;
        // The agent must hold still, since Advance writes the position itself.
        body.navAgent->SetStopped(true);
        isUnderWay = true;
        isTilted = true;
        blended = 0;

        const auto object = monster.Object();
        Vec3 start = body.navAgent->LinkStart();
        end = body.navAgent->LinkEnd();
        // A link can be entered from either end. With ends at z 4.5 and 1.5 and the monster at
        // 1.6, the two are swapped and it goes from 1.5 to 4.5.
        if (Distance(object->Position(), end) < Distance(object->Position(), start)) std::swap(start, end);
        direction = (end - start).Normalized();
        // The object turns only about the vertical; the slope is given to the model alone.
        facing = Rotation::Along({direction.x, 0, direction.z});
        object->SetPosition(start);
        object->SetRotation(facing);
        if (tilts && body.skeletalModel) body.skeletalModel->SetRotation(Rotation::Along(direction));

        const float speed = monster.MoveVelocity() > 0 ? monster.MoveVelocity() : 1;
        // Twice the time that the crossing should take: 3 metres at speed 3 give 2 seconds. The
        // fallback of 1 above keeps the division valid when the monster has no velocity.
        deadline = Time::Now() + 2 * Distance(start, end) / speed;
    }

    bool isUnderWay = false;
    bool isTilted = false; // from the start of a link until the model is upright again
    Vec3 end;
    Vec3 direction;
    Rotation facing = Rotation::Identity;
    float deadline = 0; // game time at which it is put at the end
    float blended = 0;  // seconds
};
} // namespace

// Halts the own behaviour of a batch's monsters and walks them to an object, which may move.
class Game_EnemyMoveTo final : public Game_Base {
  public:
    std::string batchID;
    ObjectParameter Destination;
    float moveSpeed = 0;        // 0 or less: each monster's own
    float animStandSpeed = 1;   // the speed at which the animation plays at its normal rate
    bool bWalkWallRurn = false; // tilts the model along links
    bool ignoreY = true;
    float stopDistance = 0.5f;
    float delayTime = 0;

    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

    DESCRIBE(Game_EnemyMoveTo, (Game_Base), batchID, Destination, moveSpeed, animStandSpeed, bWalkWallRurn, ignoreY,
             stopDistance, delayTime)

  private:
    struct Walker {
        Ref<SchoolAIController> monster; // null once stopped
        LinkCrossing link;
    };

    void TakeOver();
    void Start(SchoolAIController& monster);
    // Returns true when the monster has arrived.
    bool Drive(Walker& walker);
    void ApplySpeed(SchoolAIController& monster) const;
    // `isNew` asks for a path even if the agent still has a complete one to the same place.
    void Steer(SchoolAIController& monster, bool isNew) const;
    static void Stop(Walker& walker);

    std::vector<Walker> walkers;
    std::optional<float> takeOverTime; // game time; empty once they walk
};

REGISTER(Game_EnemyMoveTo)

void Game_EnemyMoveTo::OnEnter() {
    Game_Base::OnEnter();
    // ApplySpeed divides by this value, so it must be above 0.
    if (animStandSpeed <= 0) animStandSpeed = 1;
    takeOverTime = Time::Now() + delayTime;

    if (!Destination.Get())
        FinishAction();
    else if (delayTime <= 0)
        TakeOver();
}

void Game_EnemyMoveTo::TakeOver() {
    takeOverTime.reset();
    // The batch is asked for once, after the delay; a monster that joins it later is not walked.
    for (const auto& monster : LivingMonsters(batchID)) {
        walkers.push_back({.monster = monster});
        Start(*monster);
    }
    if (walkers.empty()) FinishAction();
}

void Game_EnemyMoveTo::OnUpdate() {
    if (takeOverTime) {
        if (Time::Now() >= *takeOverTime) TakeOver();
        return;
    }

    // The order of the tests matters: Drive uses the monster and the destination without checking
    // them.
    for (Walker& walker : walkers)
        if (!walker.monster || walker.monster->IsDead() || !Destination.Get() || Drive(walker)) Stop(walker);
    // Stop only empties the reference, so the list does not change while the loop above runs over
    // it.
    std::erase_if(walkers, [](const Walker& walker) { return !walker.monster; });
    if (walkers.empty()) FinishAction();
}

void Game_EnemyMoveTo::OnExit() {
    // Leaving the state early must give the monsters back as well; after a normal end the list is
    // already empty.
    for (Walker& walker : walkers) Stop(walker);
    walkers.clear();
}

void Game_EnemyMoveTo::Start(SchoolAIController& monster) {
    SchoolAICharacter& body = *monster.character();
    if (body.IsBornedStartAi) body.SwitchFsmState("Idle");
    // Such a monster gets no order here but stays in the list, and Drive still measures its
    // distance.
    if (monster.HasSpecialState(emSpecialState::Lock) || !body.navAgent) return;

    body.DisableNavObstacle(false);
    body.PlayAnimation("stand");
    body.SetBool("bMove", true);
    body.navAgent->SetStoppingDistance(stopDistance);
    ApplySpeed(monster);
    Steer(monster, /*isNew=*/true);
}

bool Game_EnemyMoveTo::Drive(Walker& walker) {
    SchoolAIController& monster = *walker.monster;
    // Without an enabled agent the monster is not steered, but it can still count as arrived if
    // something else has moved it.
    if (const auto agent = monster.character()->navAgent; agent && agent->IsEnabled()) {
        if (agent->IsOnLink()) {
            walker.link.Advance(monster, bWalkWallRurn);
            // Arrival is not tested on a link, so a goal close by cannot stop the monster halfway
            // over.
            return false;
        }
        walker.link.Straighten(monster);
        ApplySpeed(monster);
        Steer(monster, /*isNew=*/false);
    }

    const Vec3 here = monster.Object()->Position();
    const Vec3 goal = Destination.Get()->Position();
    // With `stopDistance` 0.5 this accepts up to 0.55, as the agent may halt a hair short of its
    // own limit.
    return (ignoreY ? Utils::Distance(here, goal) : Distance(here, goal)) <= stopDistance + ArrivalTolerance;
}

void Game_EnemyMoveTo::ApplySpeed(SchoolAIController& monster) const {
    const float speed = moveSpeed > 0 ? monster.DamageCom()->CostomSpeedReduce(moveSpeed) : monster.MoveVelocity();
    // The animation keeps step with the ground covered: speed 3 with `animStandSpeed` 1.5 plays at
    // twice the normal rate.
    monster.character()->SetAnimtorSpeed(speed / animStandSpeed);
    monster.character()->navAgent->SetSpeed(speed);
}

void Game_EnemyMoveTo::Steer(SchoolAIController& monster, bool isNew) const {
    NavigationAgent& agent = *monster.character()->navAgent;
    // Off the mesh the agent keeps what it has; Drive calls this again on the next frame.
    if (!agent.IsEnabled() || !Navigation::Nearest(monster.Object()->Position(), MaxDistanceFromMesh)) return;

    const Vec3 goal = Destination.Get()->Position();
    // The limit is a squared length: a goal that moved 0.3 metres gives 0.09 and keeps the path,
    // one that moved 0.4 gives 0.16 and needs a new one.
    const bool hasDrifted = (agent.Destination() - goal).SquaredLength() > MaxSquaredDrift;
    if (!isNew && !hasDrifted && agent.Path() == PathState::Complete) return;

    agent.ClearPath();
    agent.SetStopped(false);
    agent.SetDestination(goal);
}

void Game_EnemyMoveTo::Stop(Walker& walker) {
    const auto monster = std::exchange(walker.monster, nullptr);
    if (!monster) return;
    // This comes before the test for death, so that a monster that dies on a link also gets its
    // flags and its upright model back.
    walker.link.End(*monster);
    if (monster->IsDead()) return;

    SchoolAICharacter& body = *monster->character();
    body.SetAnimtorSpeed(1);
    body.SetBool("bMove", false);
    body.DisableNavObstacle(true);
    if (body.navAgent && body.navAgent->IsEnabled()) {
        body.navAgent->SetSpeed(0);
        body.navAgent->SetStopped(true);
    }
    // The counterpart of the switch to "Idle" in Start, made once the body has been halted.
    if (body.IsBornedStartAi) body.SwitchFsmState("Think");
}
