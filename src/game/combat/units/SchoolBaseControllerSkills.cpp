// Casts, buffs, dispelling, automatic skills and summons.
#include "engine/navigation/Navigation.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SpawnParams.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;
using enum emAutoSKillType;

namespace {
constexpr float MaxSummonOffsetMetres = 10; // from the wanted place to the navigation mesh

// Advances a multi-cast by one physics step.
void StepMultiCast(CastMulSKillInfo& plan, const std::shared_ptr<DamageCompent> caster) {
    // The step that brings TimeCount down to zero does not fire; the next one does. Without a
    // caster the clock runs on, but AtkTimes stays as it is, so the plan is not used up.
    if (plan.TimeCount > 0 || !caster) {
        plan.TimeCount -= Time::StepLength();
        return;
    }

    // The first shot taken from a plan is already turned when nextInd is 0: with an angleAdd of
    // 10, indices 0, 1 and 2 give 10, 20 and 30 degrees.
    const auto angle = static_cast<float>(plan.angleAdd * (plan.nextInd + 1));
    // These shots belong to a cast that has already been allowed, so the skill's cooldown must not
    // hold them back.
    caster->CastSkill(plan.SKillId, plan.SkillLevel, SchoolBaseController::GetDamageCom(plan.Target), plan.TargetPos,
                      /*IgnoreCD=*/true, {.pose = plan.pose, .extraAngle = angle});
    --plan.AtkTimes;
    // The delay is added, not assigned, so that a late shot does not push back the following ones:
    // a TimeCount of -0.01 and a delay of 0.1 leave 0.09 to wait.
    plan.TimeCount += plan.DelayTime;
    // The index moves on only after the shot, because the angle above is worked out from the old
    // one.
    plan.SetNextIndx(*caster);
}

// Fires the unit's automatic skills of one kind on itself.
void AutoCastOnSelf(const std::shared_ptr<DamageCompent> com, emAutoSKillType kind, int source = -1) {
    // The component is taken by value, here and in the next helper, so it stays alive even if the
    // unit lets go of it during the cast.
    if (com) com->DoAutoCast(kind, com.get(), source);
}

// Fires them on another unit.
void AutoCastOn(const std::shared_ptr<DamageCompent> com, emAutoSKillType kind, const Ref<SchoolBaseController>& unit) {
    if (com && unit && unit->DamageCom()) com->DoAutoCast(kind, unit->DamageCom().get());
}
} // namespace

// Makes the tests, casts once through the damage component, queues any further shots of a
// multi-cast for TryCastMulSKill, and then reports the cast to OnCastSkill. A refused cast returns
// early and is not reported.
void SchoolBaseController::CastSkill(int skillId, int level, const UnitRef& target, std::optional<Vec3> targetPos,
                                     const ShotOrigin& origin) {
    // If SingleFighting knows the skill as a pet skill of this template, the level found there
    // replaces the caller's, and a level below 1 casts nothing.
    if (int petLevel = 0; SingleFighting::GetPetSkillLevel(TemplateId, skillId, petLevel)) {
        if (petLevel < 1) return;
        level = petLevel;
    }

    const auto com = damageCom;
    if (!com || std::ranges::count(DispelSkills, skillId) > 0) return;
    const auto magic = com->GetSkillMagic(skillId, level);
    if (!magic || !magic->IsValid()) return;
    // Skills without a cooldown skip CheckSkillCD, and so does every skill while isEC holds.
    if (!Online::FightConfig::isEC() && magic->CDTime() > 0 && !CheckSkillCD(skillId)) return;

    const UnitRef victim = target; // the caller's may lie in a list that the cast changes
    com->CastSkill(skillId, level, GetDamageCom(victim), targetPos, /*IgnoreCD=*/false, origin);
    // The plan is fetched after the first shot has gone out. A magic without a plan returns
    // nothing here, and the cast ends with that one shot.
    if (auto plan = magic->GetCastMulSKillInfo(com.get(), victim, targetPos))
        StartCastMulSKill(std::make_shared<CastMulSKillInfo>(std::move(*plan)));
    OnCastSkill(skillId);
}

void SchoolBaseController::CastSkill(int skillId, int level, const UnitRef& target, std::optional<Vec3> targetPos, bool,
                                     std::optional<Rotation> parentRotation) {
    CastSkill(skillId, level, target, targetPos, {.parentRotation = parentRotation});
}

// Goes straight to the component, past the pet level, dispel and cooldown tests of CastSkill, and
// queues no further shots.
void SchoolBaseController::TestSkill(int skillId, int level, std::optional<Vec3> position) {
    if (const auto com = damageCom) com->CastSkill(skillId, level, nullptr, position);
}

void SchoolBaseController::StartCastMulSKill(std::shared_ptr<CastMulSKillInfo> plan) {
    const DamageConfig& config = *DamageConfig::Instance;
    const bool isBullet = config.GetSkillType(plan->SKillId) == emSkillType::emKSKILL_TYPE_BULLET;

    // All shots leave from where the first one did.
    if (const auto bullet = isBullet ? config.GetBulletBaseInfo(plan->SKillId) : nullptr) {
        // A bombing bullet starts at the target position if there is one; otherwise the start is
        // the unit's own spawn point for that bullet. Skills that are not bullets keep the pose
        // the plan came with.
        const bool startsAtTarget = bullet->UseBombingPos && plan->TargetPos;
        const Vec3 start = startsAtTarget ? *plan->TargetPos : GetSpawnBulletPoint(bullet->SpawnPointIndex);
        // The rotation is stored along with the place, so the plan keeps the facing of this moment
        // even if the unit turns between shots.
        plan->pose = ShotPose{start, Object()->Rotation()};
    }
    MulSKillLst.push_back(std::move(plan));
}

// Moves each waiting plan on by one step. It walks backwards by index because a cast may change
// the list on the way: iterators would break, while plans appended by a cast simply wait for the
// next call, unless the list was cleared in between.
void SchoolBaseController::TryCastMulSKill() {
    for (std::size_t i = MulSKillLst.size(); i-- > 0;) {
        if (i >= MulSKillLst.size()) continue; // a cast has emptied the list
        // The copied pointer keeps the plan alive if its own cast empties the list.
        const auto plan = MulSKillLst[i];

        // Setting the count to zero skips the shot and lets the last line remove the plan in the
        // same pass. Plans without IsStopOnDeath go on firing after the unit has died.
        if (plan->IsStopOnDeath && IsDead()) plan->AtkTimes = 0;
        if (plan->AtkTimes > 0) StepMultiCast(*plan, damageCom);
        // The plan is searched for by pointer, since its index may no longer fit after the cast.
        // If it has already gone, nothing is erased.
        if (plan->AtkTimes <= 0) std::erase(MulSKillLst, plan);
    }
}

// In a school battle the sweep skill at level 1 replaces the requested one. The readiness tests in
// both branches apply only to the player's own unit; for other units the cast is passed on without
// them.
void SchoolBaseController::CastWeaponSpecialSkill(int skillId, int level) {
    const auto com = damageCom;
    if (!com) return;

    if (IsSchoolBattle()) {
        const int sweep = DamageConfig::Instance->SchoolBattleSweepSkill;
        if (!IsMyself() || CheckSkillCD(sweep)) CastSkill(sweep, 1);
    } else if (!IsMyself() || com->bCanUseWeaponSpecialSkill) {
        CastSkill(skillId, level);
        com->CheckAllStateNode();
    }
}

// An empty result means that the skill can be used. The order of the tests matters: a weapon
// without a skill limit gets its text ending in ".1" before bCanUseWeaponSpecialSkill is looked
// at. For skill 12 with an unmet limit the key is "UITipCharacters.wp_12.2".
std::string SchoolBaseController::CastWeaponSpecialSkillErrMsg(int skillId) const {
    if (skillId < 1) return Localization::Get("UITipCharacters.wp_noskill");
    if (!damageCom) return "No DamageCom !!";
    if (!damageCom->bHasWpSkillLimit) return Localization::Get(Text::Format("UITipCharacters.wp_{0}.1", skillId));
    if (damageCom->bCanUseWeaponSpecialSkill) return {};
    return Localization::Get(Text::Format("UITipCharacters.wp_{0}.2", skillId));
}

float SchoolBaseController::GetSkillCostAmmo(int skillId, int level) {
    return damageCom ? damageCom->GetSkillCostAmmo(skillId, level) : 1;
}

// Unknown magic refuses the damage, while magic without a limit allows it at once. Otherwise the
// time stored for hitIndex must have been reached: with 12 stored, a hit at 11.9 is refused and
// one at 12 goes through. A skill with no stored times yet is allowed.
bool SchoolBaseController::CheckDamageTimeLimit(int skillId, int level, int hitIndex) const {
    const auto magic = damageCom ? damageCom->GetSkillMagic(skillId, level) : nullptr;
    if (!magic) return false;
    if (magic->GetDamageTimeLimit() <= 0) return true;

    const auto* timesByTarget = damageCom->DicDamageTimeLimit.Find(skillId);
    return !timesByTarget || timesByTarget->Get(hitIndex) <= Time::Now();
}

bool SchoolBaseController::CheckSkillValidType(emSkillValidType validType) const {
    switch (validType) {
    case emSkillValidType::emSkillValid_All:
        return true;
    // PVE here means anywhere outside a PvP room, so it includes offline play, while the
    // cooperation case below also demands being online.
    case emSkillValidType::emSkillValid_PVE:
        return !IsInPvpRoom();
    case emSkillValidType::emSkillValid_PVP:
        return IsInPvpRoom();
    case emSkillValidType::emSkillValid_Console:
        return !IsOnline();
    case emSkillValidType::emSkillValid_Cooperation:
        return IsOnline() && !IsInPvpRoom();
    }
    // Reached only by a value outside the listed ones, which is valid nowhere.
    return false;
}

void SchoolBaseController::AddSkillState(int skillId, int level) {
    if (const auto com = damageCom; com && com->IsAlive()) com->AddSkillState(skillId, level, com.get());
}

void SchoolBaseController::RemoveStateSkillEffect(int skillId) {
    if (const auto com = damageCom) com->RemoveStateSkillEffect(skillId, /*isFloating=*/true);
}

bool SchoolBaseController::HasStateSkill(int skillId) const { return damageCom && damageCom->HasStateSkill(skillId); }

float SchoolBaseController::GetStateTime(int skillId) const { return damageCom ? damageCom->GetStateTime(skillId) : 0; }

// Works only offline. maxCount limits the whole length of DispelSkills, so skills added by
// DispelOneSkill use it up too, though that method does not check the limit itself.
void SchoolBaseController::DispelSkill(int rate, int maxCount) {
    if (IsOnline() || !damageCom || !SchoolTools::DoRandom(*damageCom, rate)) return;

    // A monster keeps its only elite skill.
    const std::vector<int> skills = GetEliteSkills();
    if (std::ssize(DispelSkills) >= maxCount || skills.size() < 2) return;
    DoDispelSkill(skills[static_cast<std::size_t>(damageCom->random.Range(0, static_cast<int>(skills.size())))]);
}

void SchoolBaseController::DispelOneSkill(int rate, int skillId) {
    if (!IsOnline() && damageCom && SchoolTools::DoRandom(*damageCom, rate)) DoDispelSkill(skillId);
}

void SchoolBaseController::DoDispelSkill(int skillId) {
    // The skill is listed before its effect is removed, so CastSkill already refuses it if the
    // removal leads to a new cast.
    DispelSkills.push_back(skillId);
    RemoveStateSkillEffect(skillId);
}

void SchoolBaseController::OnChangeWeapon(emWeaponType weaponType) {
    const auto com = damageCom;
    if (!com) return;

    // The leftovers of the old weapon go first, so that this cleanup cannot take away what the
    // automatic skills below add.
    com->AutoRemoveSubSKillOnChangeWeapon();
    com->AutoRemoveBuffByChangeWeapon();
    com->lastFireTime = Time::Now();
    // This may run inside a cast made by TryCastMulSKill, which is why that loop checks its index
    // again.
    if (DamageConfig::Instance->ClearMulSKillOnChangeWp) MulSKillLst.clear();

    // Only a swap between two real weapons resets the counters and fires the skills. Taking up the
    // first weapon or putting the last one away is merely recorded.
    if (weaponType != emWeaponType::Null && com->OriWeaponT != emWeaponType::Null) {
        com->currChangeWeaponFra = 0;
        com->checkChangeWeaponT = 0;
        com->DoAutoCast(emKAUTOSKILL_TYPE_CHANGEWEAPON, com.get(), static_cast<int>(weaponType), com.get());
    }
    // Set last, so OriWeaponT still names the old weapon while the automatic skills run.
    com->OriWeaponT = weaponType;
}

void SchoolBaseController::OnGetHpPackage() { AutoCastOnSelf(damageCom, emKAUTOSKILL_TYPE_HPPAC_SELF); }

void SchoolBaseController::OnGetAmmoPackage() { AutoCastOnSelf(damageCom, emKAUTOSKILL_TYPE_AMMOPAC_SELF); }

void SchoolBaseController::OnStartEvade(int evadeNumber) {
    AutoCastOnSelf(damageCom, emKAUTOSKILL_TYPE_STARTEVADE, evadeNumber);
}

void SchoolBaseController::OnEvade(int evadeNumber) { AutoCastOnSelf(damageCom, emKAUTOSKILL_TYPE_EVADE, evadeNumber); }

void SchoolBaseController::OnGetOnVehicle(const UnitRef& vehicle) {
    AutoCastOn(damageCom, emKAUTOSKILL_TYPE_Vehicle, vehicle);
}

void SchoolBaseController::OnGetOffVehicle(const UnitRef& vehicle) {
    if (damageCom && vehicle && vehicle->damageCom) vehicle->damageCom->RemoveAllSkillState(damageCom.get());
}

void SchoolBaseController::OnUseAmmo() {
    if (const auto com = damageCom) com->OnUseAmmo();
}

// Without a GameMode nothing is spawned and onSummonHandle is not called.
void SchoolBaseController::Summon(int templateId, int level, Vec3 position, Rotation rotation,
                                  const Callback<void(const ObjectRef&)>& onSummonHandle, std::uint16_t summonIndex) {
    if (!GameMode::instance) return;

    const NavigationPoint ground = Navigation::Nearest(position, MaxSummonOffsetMetres);
    // If the navigation mesh has no point within 10 metres of the wanted place, the monster
    // appears where the summoner stands.
    const Vec3 place = ground ? ground.point : Object()->Position();
    ShowShortEff(DamageConfig::Instance->GetSummonEff(templateId), place, /*scale=*/1);

    // The summoner may be gone by the time of the birth, so it is tested again then. The caller's
    // handler runs even without it; only the unit's own summon skills are left out. A failed birth
    // calls neither.
    const auto onBorn = [summoner = UnitRef(this), onSummonHandle](const ObjectRef& born) {
        if (!born) return;
        onSummonHandle(born);
        if (summoner) summoner->BaseOnSummonHandle(born);
    };
    const AIData::FSpawnEnemyParam monster{.Level = level, .enemyID = templateId, .bDropItem = false};
    GameMode::instance->SpawnEnemy(monster, place, rotation, "SkillSummon", onBorn, /*PlayerModel=*/{}, summonIndex);
}

void SchoolBaseController::BaseOnSummonHandle(const ObjectRef& bornNpc) {
    if (bornNpc) AutoCastOn(damageCom, emKAUTOSKILL_TYPE_SUMMON, bornNpc->Get<SchoolBaseController>());
}
