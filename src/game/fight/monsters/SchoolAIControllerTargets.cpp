// Choosing and measuring targets, and waking passive monsters.
#include "core/Logger.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/routine/Routine.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/Tags.h"
#include "game/config/records/Units.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/units/DamageStatus.h"

using namespace Engine;
using enum ECharacterCamp;
using Headings::Flat;
using Online::FightConfig;

constexpr float MinHealthForPriority = 0.8f; // below it a monster turns on whoever is near
constexpr int WakeSkillId = 234;
constexpr float WakeSeconds = 0.07f;

// Priority targets come first, and the search by sight runs only if there are none. Both fill the
// shared list potionalTargets, which is rebuilt on each full run. The early returns leave the
// target and lastFindTargetTime as they were.
void SchoolAIController::SelectBestTarget(ECharacterCamp champ) {
    if (FightConfig::IsOnlineClient()) return;
    if (_currentTargetBC && _currentTargetBC->auntBullet) return; // a decoy holds its attention

    FindPriorityAttackObject(potionalTargets);
    const bool needsSight = potionalTargets.empty();
    if (needsSight) potionalTargets = FindPawnBySphere(Object()->Position(), SightRange, champ);

    const UnitRef nearest = NearestCandidate(needsSight);
    // The nearest candidate alone decides: if it cannot be auto-aimed at, the target is cleared
    // and no farther one is tried.
    SetCurrentTarget(nearest && nearest->CanAutoAim ? nearest : nullptr);
    lastFindTargetTime = Time::Now();
}

void SchoolAIController::SelectHostileTarget() {
    const ECharacterCamp camp = CharacterCamp();
    const bool sidesWithGirls = camp == ECP_Player || camp == ECP_Pet || camp == ECP_Hostage;
    SelectBestTarget(sidesWithGirls ? ECP_Enemy : ECP_Player);
}

// Distances run to the edge of a unit's collider, so a bulky unit can win over one whose centre is
// closer. On a tie the earlier unit in the list stays. Priority targets are passed with needsSight
// false and may be at any distance.
SchoolAIController::UnitRef SchoolAIController::NearestCandidate(bool needsSight) {
    UnitRef nearest;
    float least = 0;
    for (const UnitRef& unit : potionalTargets) {
        if (!unit || unit == this || unit->auntBullet || unit->IsDead() || !unit->Object()->IsActive()) continue;

        const float distance = GetDistance(unit->Object());
        if (needsSight && distance > SightRange) continue;
        if (nearest && distance >= least) continue;
        nearest = unit;
        least = distance;
    }
    return nearest;
}

bool SchoolAIController::PrefersPriorityCamps() {
    // Besides ruling out an empty list, this keeps the division below from a maximum of zero.
    if (priorityAttackCamp.empty() || MaxHitPoint() < 1) return false;
    const float health = static_cast<float>(CurrHitPoint()) / static_cast<float>(MaxHitPoint());
    // With 100 hit points at most, 80 still keeps the priority camps and 79 does not, unless
    // bLockPriorityAttackCamp is set, which makes health irrelevant.
    return bLockPriorityAttackCamp || health >= MinHealthForPriority;
}

// An empty result is what sends SelectBestTarget to its search by sight, so the list is cleared
// before any return.
void SchoolAIController::FindPriorityAttackObject(Units& targets) {
    targets.clear();
    if (!PrefersPriorityCamps()) return;

    // The monster's own camp, the player camp and the neutral camp are skipped even if they are
    // listed as priorities.
    for (const ECharacterCamp camp : priorityAttackCamp)
        if (camp != CharacterCamp() && camp != ECP_Player && camp != ECP_Neutrally)
            Game::DamageCompentList::Instance().OverlapCamp(targets, camp);

    if (priorityAttackBatchId.empty()) return;
    // With a batch id set, only monsters of that batch remain; units that are not driven by a
    // SchoolAIController are dropped as well.
    std::erase_if(targets, [this](const UnitRef& unit) {
        const auto monster = unit.As<SchoolAIController>();
        return !monster || monster->BatchId != priorityAttackBatchId;
    });
}

// Returns the record through which clients learn the monster's targets; null anywhere but on the room server.
static Online::DamageStatusTarget* TargetRecord(const SchoolAIController& monster) {
    if (!FightConfig::IsServer() || !monster.HasDamageCom() || !monster.DamageCom()->damageStatus) return nullptr;
    return &monster.DamageCom()->damageStatus->GetStatusTarget();
}

void SchoolAIController::SetCurrentTarget(const UnitRef& target) {
    if (FightConfig::IsOnlineClient()) return;

    SetCurrentTargetServer(target);
    // Index 0 stands for "no target" in the record.
    if (auto* record = TargetRecord(*this)) record->Update(target ? target->Index() : 0, 0);
}

// Unlike SetCurrentTarget, this accepts an object without a controller and leaves the clients'
// record alone. _currentTargetBC is then null, which IsTargetValid accepts.
void SchoolAIController::SetCurrentTargetTrans(const ObjectRef& target) {
    if (FightConfig::IsOnlineClient()) return;

    _currentTargetBC = target ? target->Get<SchoolBaseController>() : nullptr;
    _currentTarget = target;
}

// The object and its controller must change together, because GetTargetCollideRadius takes the
// radius of one from the other.
void SchoolAIController::SetCurrentTargetServer(const UnitRef& controller) {
    _currentTarget = controller ? controller->Object() : nullptr;
    _currentTargetBC = controller;
}

// The target of a skill is kept apart from _currentTarget, so a change of target during the
// animation does not redirect the hits still to come.
void SchoolAIController::AimSkillAt(const ObjectRef& target) {
    if (FightConfig::IsOnlineClient()) return;

    _cachedTarget = target;
    if (auto* record = TargetRecord(*this)) {
        const UnitRef unit = target ? target->Get<SchoolBaseController>() : nullptr;
        record->UpdateCache(unit ? unit->Index() : 0);
    }
}

// This is more than a query: a dead target is cleared on the way. A neutral target is refused but
// stays set, and an object without a controller counts as valid.
bool SchoolAIController::IsTargetValid() {
    if (!_currentTarget) return false;
    if (_currentTarget == Object()) {
        Game::Logger::Info("[SchoolAIController] IsTargetValid : Current Target is self");
        return false;
    }

    if (!_currentTargetBC) return true;
    if (_currentTargetBC->IsDead()) {
        SetCurrentTarget(nullptr);
        return false;
    }
    return _currentTargetBC->CharacterCamp() != ECP_Neutrally;
}

float SchoolAIController::GetLastFindTargetTime() const { return Time::Now() - lastFindTargetTime; }

// The result runs to the edge of the target and never goes below zero: 5 to the centre with a
// radius of 0.5 gives 4.5. A null target also gives 0, which looks like contact, so callers have
// to test for null first.
float SchoolAIController::GetDistance(const ObjectRef& target) const {
    if (!target) return 0;
    const float toCentre = Flat(Object()->Position() - target->Position()).Length();
    return std::max(0.0f, toCentre - GetTargetCollideRadius(target));
}

// Returns the distance from a box's centre to the face that is seen from this direction.
static float RadiusOfBox(const BoxCollider& box, Vec3 direction) {
    const float seen = Angle(box.Object()->Forward(), direction);
    // A box is the same in front and behind, so angles past 90 degrees are folded back: 150
    // becomes 30.
    const float angle = seen > 90 ? 180 - seen : seen;
    // Up to this angle the line leaves through the front face, beyond it through the side. A box
    // with x 2 and z 4 has its corner at about 26.6 degrees; at 0 degrees the result is 4 / 2 = 2,
    // at 90 degrees it is 2 / 2 = 1.
    const float cornerAngle = Atan2(box.Size().x, box.Size().z) * 180 / Pi;

    if (angle > cornerAngle) return box.Size().x / (2 * Cos((90 - angle) * Pi / 180));
    return box.Size().z / (2 * Cos(angle * Pi / 180));
}

// An enabled capsule with a radius wins over a box, and a target with neither counts as a point.
// For the current target the stored controller supplies the capsule, without a lookup on the
// object.
float SchoolAIController::GetTargetCollideRadius(const ObjectRef& target) const {
    if (!target) return 0;

    const bool isKnownUnit = target == _currentTarget && _currentTargetBC;
    const Ref<CharacterMover> capsule =
        isKnownUnit ? _currentTargetBC->characterController() : target->Get<CharacterMover>();
    if (capsule && capsule->IsEnabled() && capsule->Radius() != 0) return capsule->Radius();

    const auto box = target->Get<BoxCollider>();
    return box ? RadiusOfBox(*box, Object()->Position() - target->Position()) : 0;
}

// The check also aims the skill, which later casts rely on. The aim is set before the distance is
// compared, so it stays even when the answer is false. Skills for the monster itself or a partner
// aim at its own object and need no range.
bool SchoolAIController::IsInRange(int skillid, AIData::EAISkillAtkObjType atkObjType) {
    using enum AIData::EAISkillAtkObjType;
    switch (atkObjType) {
    case EASA_Player:
    case EASA_NPC:
    case EASA_Hostage:
    case EASA_PlayerAll: {
        if (!_currentTarget) return false;
        AimSkillAt(_currentTarget);
        // A skill id of -1 asks about the plain attack range instead of a skill's.
        const float range = skillid == -1 ? AtkRange : SkillData::GetSkillDistance(skillid, monLevel());
        return range >= GetDistance(_currentTarget);
    }
    case EASA_Self:
    case EASA_Partner:
        AimSkillAt(Object());
        return true;
    default:
        return false;
    }
}

float SchoolAIController::GetStopDistance() const { return GetMonsterTemplate() ? GetMonsterTemplate()->atkRange : 1; }

void SchoolAIController::FindDropItem(FoundDrops& result, float findRadius, int searchID) {
    result.clear();
    if (!HasDamageCom()) return;

    for (const auto& [drop, row] : Game::DropObject::InsDic) {
        if (!drop || !row) continue;
        // A searchID of 0 widens the search to all rows marked as monsteritem; another id has to
        // match exactly.
        if (row->id != searchID && !(searchID == 0 && row->monsteritem)) continue;

        const float distance = Distance(DamageCom()->CurrPostion(), drop->Object()->Position());
        if (distance <= findRadius) result[drop] = distance;
    }
}

void SchoolAIController::UpdateActiveAttack() {
    // A range of zero or less switches off waking by approach. The flag IsActiveAttack makes
    // waking happen once.
    if (IsActiveAttack || ActiveAIAtkRange <= 0 || IsDead()) return;

    const auto team = Game::Fight::GetLocalTeam();
    if (!team || !team->leader || !team->leader->playerController) return;

    const ObjectRef& leader = team->leader->Object();
    // Both sides are squared to save the root: with a range of 5 the limit is 25, and a leader
    // exactly on it wakes the monster.
    if (Flat(leader->Position() - Object()->Position()).SquaredLength() <= ActiveAIAtkRange * ActiveAIAtkRange)
        NotifyStartActiveAttack(leader);
}

void SchoolAIController::WakeBatch(const ObjectRef& attacker) {
    const auto& units = Game::DamageCompentList::Instance().ComList;
    for (std::size_t i = 0; i < units.size(); ++i) { // waking casts a skill, which may change the list
        const auto monster = units[i]->Controller.As<SchoolAIController>();
        if (monster && !monster->IsActiveAttack && monster->BatchId == BatchId)
            monster->NotifyStartActiveAttack(attacker);
    }
}

static bool IsHeld(const SchoolAICharacter& body) {
    return body.IsFrozen || body.IsParalysis || body.IsChaos || body.IsStun;
}

// The flag is raised even for a body that is held or stiff. Such a monster counts as awake and is
// not woken again, but it skips the reaction.
void SchoolAIController::NotifyStartActiveAttack(const ObjectRef& target) {
    IsActiveAttack = true;
    SetActiveAttackState(target, /*isInit=*/IsHeld(*character()) || character()->IsStiff);
}

// A routine of the body, so that it ends with the monster's life.
static Routine ThinkAfterWaking(Ref<SchoolAICharacter> body) {
    co_await Seconds(WakeSeconds);
    // The state is tested again because the monster may have died or been held during the wait.
    if (body->Controller()->IsAlive() && !IsHeld(*body)) body->SwitchFsmState(Game::Tags::FSM_AI_THINK);
}

void SchoolAIController::SetActiveAttackState(const ObjectRef& target, bool isInit) {
    const Ref<SchoolAICharacter> body = character();
    if (IsDead() || !IsActiveAttack || isInit || !body->IsBornedStartAi) return;

    // The waking skill and the delayed start of thinking do not depend on a target; only the turn
    // towards the attacker does.
    CastSkill(WakeSkillId, 1);
    if (target) {
        // The running action is finished before the switch to idle, and the agent is halted before
        // the turn, so that neither carries the old movement on.
        body->FinishFsmAction(/*bFinish=*/true, /*FromDiedToFinish=*/false);
        body->SwitchFsmState(Game::Tags::FSM_AI_IDLE);
        if (body->navAgent) body->navAgent->SetStopped(true);
        body->SetBool("bMove", false);
        Object()->LookAt(target->Position());
    }
    body->Start(ThinkAfterWaking(body));
}
