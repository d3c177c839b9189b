// Searches for other units, and tests of where they stand.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/units/UnitMath.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/NpcAISync.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;
using Units = SchoolBaseController::Units;

namespace {
// Returns true if `point` lies inside the cone of `angle` degrees around the object's facing.
bool Faces(const SceneObject& object, Vec3 point, float angle) {
    // The angle is measured from the middle of the cone, so only half of it counts to either side:
    // with 90 degrees, a point 44 degrees off the facing passes and one at 45 does not.
    return Angle(OnGround(object.Forward()), OnGround(point - object.Position())) < angle * 0.5f;
}
} // namespace

// Moves the controllers of foundComs into the result list.
void SchoolBaseController::AppendFoundUnits(std::optional<ECharacterCamp> camp, bool ignoreIsInView) {
    // Only a player's unit can fail to see what it found, and only while isEC holds. A unit
    // without a PlayerController keeps everything that passes the camp test.
    const bool grassHides = !ignoreIsInView && PlayerController && FightConfig::isEC();
    for (const auto& com : foundComs) {
        if (camp && com->CharacterCamp != *camp) continue;
        // Only other players' units can be dropped for being out of view.
        if (grassHides && com->PlayerController && !PlayerController->CanSee(com->PlayerController)) continue;
        LstFindCtrs.push_back(com->Controller);
    }
    foundComs.clear();
}

// The result refers to LstFindCtrs, which every search of this unit refills, so copy it before
// doing anything that may search again. With bClear false the finds are added to the earlier ones,
// and a unit found both times is listed twice.
const Units& SchoolBaseController::FindPawnBySphere(Vec3 center, float range, ECharacterCamp camp, bool bClear) {
    if (bClear) LstFindCtrs.clear();
    if (!damageCom) return LstFindCtrs;

    damageCom->FindPawnBySphere(foundComs, center, range);
    AppendFoundUnits(camp, /*ignoreIsInView=*/false);
    return LstFindCtrs;
}

// The list is emptied before the tests, so a dead unit that may not search gets an empty result
// and not the units of an earlier search.
const Units& SchoolBaseController::FindPawnBySphere(Vec3 center, float range,
                                                    std::optional<emCharacterRelation> relation, bool deathCanFind,
                                                    bool ignoreIsInView) {
    LstFindCtrs.clear();
    if (!damageCom || (IsDead() && !deathCanFind)) return LstFindCtrs;

    damageCom->FindPawnBySphere(foundComs, center, range, relation);
    AppendFoundUnits(std::nullopt, ignoreIsInView);
    return LstFindCtrs;
}

const Units& SchoolBaseController::FindPawnBySkillId(int skillId, Vec3 center, float range, bool deathCanFind,
                                                     bool ignoreIsInView) {
    FindPawnBySphere(center, range, std::nullopt, deathCanFind, ignoreIsInView);
    // damageCom needs no test here: without it the search above has returned an empty list, and
    // the predicate never runs.
    std::erase_if(LstFindCtrs,
                  [&](const UnitRef& unit) { return !damageCom->CheckRelation(skillId, GetDamageCom(unit)); });
    return LstFindCtrs;
}

const Units& SchoolBaseController::FindPawnByRect(Vec3 center, Vec3 forward, float length, float width,
                                                  std::optional<emCharacterRelation> relation) {
    LstFindCtrs.clear();
    if (IsDead()) return LstFindCtrs;

    damageCom->FindPawnByRect(foundComs, center, forward, length, width, relation);
    AppendFoundUnits(std::nullopt, /*ignoreIsInView=*/false);
    return LstFindCtrs;
}

bool SchoolBaseController::CheckSkillHitRange(const UnitRef& target, int skillId, int level) const {
    return CheckDistance(target, SkillData::GetSkillHitDistance(skillId, level)) &&
           CheckAngle(target, static_cast<float>(SkillData::GetSkillAngle(skillId, level)));
}

bool SchoolBaseController::CheckDistance(const UnitRef& target, float distance) const {
    // The target's own radius counts, so touching its edge is enough. A radius of 0.5 and a
    // distance of 3 give a reach of 3.5, and the squared distance is compared with 12.25, which
    // saves a square root.
    const float reach = target->CollideRadius + distance;
    return OnGround(Object()->Position() - target->Object()->Position()).SquaredLength() <= reach * reach;
}

// Unlike the distance test, this one ignores the target's radius: its position itself must lie
// inside the cone.
bool SchoolBaseController::CheckAngle(const UnitRef& target, float angle) const {
    return Faces(*Object(), target->Object()->Position(), angle);
}

// The shield covers only the cone of HurtAngle in front of the unit, and stops counting once its
// CurrentHp is used up.
bool SchoolBaseController::HasWeaponShield(Vec3 hitFrom) const {
    if (!damageCom || !damageCom->weaponShieldInfo) return false;

    const WeaponShieldInfo& shield = *damageCom->weaponShieldInfo;
    return shield.CurrentHp > 0 && Faces(*Object(), hitFrom, static_cast<float>(shield.HurtAngle));
}

bool SchoolBaseController::IsCanAttack(const ObjectRef& target) const {
    return target && IsCanAttack(target->Below<SchoolBaseController>());
}

bool SchoolBaseController::IsCanAttack(const UnitRef& target) const {
    const DamageCompent* other = GetDamageCom(target);
    if (!damageCom || !other || damageCom->GetRelation(other) != emCharacterRelation::Enemy) return false;
    // A dead target can be attacked only if it allows that itself, and a living one only after it
    // has left its spawn state.
    return target->IsDead() ? target->CanDeathAttack() : !target->IsInSpawnState();
}

float SchoolBaseController::PriorityDistence() const {
    return damageCom && damageCom->MonsterType == emMonsterType::Boss ? GameMode::BossPriorityDistence : 0;
}

// Answers true wherever distance has no say: outside isEC, on the server, for the local team
// itself, and while no team leader is known to measure from.
bool SchoolBaseController::IsAroundLocalPlayer() const {
    if (!FightConfig::isEC() || FightConfig::IsServer()) return true;
    if (PlayerController && PlayerController->InLocalTeam()) return true;

    const auto team = Fight::GetLocalTeam();
    if (!team || !team->leader) return true;
    // Both sides are squares, so sqrECIgnoreDistance must hold the squared distance.
    return OnGround(Object()->Position() - team->leader->Position()).SquaredLength() <= Utils::sqrECIgnoreDistance;
}

// Except on an online client without ForceServerCall, the answer is true even for a null object.
// On such a client, objects with a SchoolAIController are refused, and so is null.
bool SchoolBaseController::CanRunAI(const ObjectRef& object) {
    if (!FightConfig::IsOnlineClient() || Online::NpcAISync::ForceServerCall) return true;
    return object && !object->Get<SchoolAIController>();
}
