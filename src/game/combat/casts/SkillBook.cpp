/*
 * Answers what a unit's skills are at this moment, after enchantments, group bonuses, the held
 * weapon and buffs that replace the weapon's skills. SkillBook keeps the lists of changes and
 * writes their results into plain fields of the unit, which other code can read without asking
 * again. Replacements and cool-down cuts are worked out anew from their whole list after each
 * change, so they can end in a different order than they began. Enchanted skills are cached, which
 * obliges whoever changes the enchantments to drop the cache, as AddSkillEnchant and
 * RemoveSkillEnchant do.
 */
#include "game/combat/casts/SkillBook.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/records/Skills.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
namespace {
void ShortenCooldown(SchoolBaseController& girl, GirlSkill* slot, float value, bool isRate) {
    constexpr float MinSecondsLeft = 0.1f;
    // A slot at or below the minimum is left alone; otherwise the lower bound below would lengthen
    // its cool-down.
    if (!slot || slot->curCD <= MinSecondsLeft) return;

    // A rate is a share of the full cool-down, not of what is left: with 10 seconds in full, 6
    // left and a rate of 0.2, 4 remain. The controller is then told the difference, -2.
    const float left = std::max(slot->curCD - (isRate ? slot->maxCD * value : value), MinSecondsLeft);
    girl.ChangeSkillUseCountCDTime(slot->skillId, left - slot->curCD);
    slot->curCD = left;
}
} // namespace

// Without enchantments the skill comes straight from the configuration. Ids below 1 mean no skill
// and give null.
std::shared_ptr<FightSkillMagic> SkillBook::Get(int skillId, int level) {
    if (skillId < 1) return nullptr;
    if (unit.SkillEnchants.empty()) return DamageConfig::Instance->GetSkillMagic(skillId, level);

    // One record per skill is cached, so asking for another level replaces it. Those who still
    // hold the earlier record keep it alive through their own pointer.
    std::shared_ptr<FightSkillMagic>& known = enchanted[skillId];
    if (!known || known->Level != level)
        known = DamageConfig::Instance->GetSkillMagic(skillId, level, unit.SkillEnchants);
    return known;
}

// Bonuses add up rather than multiply: cool-down rates of 0.1 and 0.2 give 0.3. Groups without a
// record add nothing, and an id listed twice counts twice.
GroupEnhance SkillBook::SumOf(std::span<const int> groupIds) const {
    GroupEnhance sum;
    for (const int groupId : groupIds) {
        const auto found = groups.find(groupId);
        if (found == groups.end()) continue;

        const GroupEnhance& group = found->second;
        sum.AttackRate += group.AttackRate;
        sum.AddBulletLifeTime += group.AddBulletLifeTime;
        sum.CdRate += group.CdRate;
        sum.DodgeRate += group.DodgeRate;
        sum.DefenceRate += group.DefenceRate;
        sum.IgnoreRate += group.IgnoreRate;
        sum.AntiRate += group.AntiRate;
    }
    return sum;
}

void SkillBook::ReadWeapon() {
    const auto girl = unit.Parts().fightData.lock();
    // If the fighting data is gone, the unit keeps the weapon it had and its numbers are read
    // again.
    if (girl) unit.weapon = girl->Weapon;
    if (!unit.weapon) return;

    const WeaponItem& weapon = *unit.weapon;
    unit.weaponBreakRate = weapon.BreakRate();
    if (unit.skillEnergyInfo) {
        unit.skillEnergyInfo->weaponSkill = {weapon.MainSkill(), weapon.DeputySkill()};
        unit.skillEnergyInfo->hitEnergyPre = weapon.Power();
    }

    const auto special = Get(weapon.SpecialSkill(), weapon.SkillLevel());
    unit.bHasWpSkillLimit = special && special->Has(magic_PlacedBulletLimit);
    // A weapon without a special skill counts as able to use it, so only a lack of room for
    // bullets clears this flag.
    unit.bCanUseWeaponSpecialSkill = !special || unit.Parts().caster.HasRoomForBullets(*special);
}

void SkillBook::AddReplacement(const Replacement& replacement) {
    replacements.push_back(replacement);
    UseLastReplacement();
}

// Removes the earliest replacement of that source. If it was the one in force, the one added
// before it takes over again.
void SkillBook::RemoveReplacement(int sourceSkillId) {
    const auto found = std::ranges::find(replacements, sourceSkillId, &Replacement::sourceSkillId);
    if (found != replacements.end()) replacements.erase(found);
    UseLastReplacement();
}

void SkillBook::UseLastReplacement() {
    // With none left, the default record sets both skills to 0 and the level to 1, and gives the
    // weapon its animation sounds back.
    const Replacement current = replacements.empty() ? Replacement() : replacements.back();
    unit.weaponSkill = {current.mainSkill, current.deputySkill};
    unit.bExtendSourceSkillLevel = current.level > 0;
    unit.extendWpSkillLevel = std::max(current.level, 1);

    if (const auto weapon = unit.PlayerController ? unit.PlayerController->CurrentWeapon() : nullptr)
        weapon->SetWeaponAnimatorEventWwiseEnable(!current.mutesWeapon);
}

void SkillBook::ChangeCooldownCut(int cut, bool isEnd) {
    if (!isEnd)
        cooldownCuts.push_back(cut);
    else if (const auto found = std::ranges::find(cooldownCuts, cut); found != cooldownCuts.end())
        cooldownCuts.erase(found);

    // Starting from 1 each time avoids dividing a cut back out, which a cut of 1000 would make
    // impossible. Cuts of 200 and 500 leave 0.8 * 0.5 = 0.4, and a cut above 1000 leaves 0 instead
    // of a negative rate.
    unit.tacticalSkillCDRate = 1;
    for (const int each : cooldownCuts) unit.tacticalSkillCDRate *= std::max(1 - SchoolTools::Int2Rate(each), 0.0f);
}

std::shared_ptr<FightSkillMagic> DamageCompent::GetSkillMagic(int SkillId, int Level) {
    return parts->skills.Get(SkillId, Level);
}

void DamageCompent::AddSkillEnchant(int EnchantId, int Level) {
    // An enchantment that is already there still takes the new level; the warning doesn't stop it.
    // The cache is dropped in both cases.
    if (!SkillEnchants.insert_or_assign(EnchantId, Level).second)
        Logger::Warn("Skill Enchant {0} already exist ！！！", EnchantId);
    parts->skills.DropEnchanted();
}

void DamageCompent::RemoveSkillEnchant(int EnchantId) {
    if (SkillEnchants.erase(EnchantId) > 0) parts->skills.DropEnchanted();
}

bool DamageCompent::IsSourceWeaponSkill(int skillID, int& realSource) const {
    realSource = skillID;
    if (skillID < 1) return false;
    if (skillID == weaponMainSkill || skillID == weaponDeputySkill) return true;

    // A skill that a buff has put in the weapon's place is traced back to the weapon's own skill
    // in the same position. In the other cases realSource stays the id that was asked about.
    if (skillID == weaponSkill[0] || skillID == weaponSkill[1]) {
        realSource = skillID == weaponSkill[0] ? weaponMainSkill : weaponDeputySkill;
        return true;
    }

    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(skillID);
    return skill && skill->SourceType == emSkillSourceType::emKSKILL_SOURCE_WEAPONMAIN;
}

bool DamageCompent::IsSourceWeaponSkill(int skillID) const {
    int realSource = 0;
    return IsSourceWeaponSkill(skillID, realSource);
}

float DamageCompent::GetSkillCdRate(std::span<const int> lstGroupId) const {
    return 1 + parts->skills.SumOf(lstGroupId).CdRate;
}

float DamageCompent::GetBulletLifeTime(float nBaseLifeTime, std::span<const int> lstGroupId) const {
    return nBaseLifeTime * (1 + parts->skills.SumOf(lstGroupId).AddBulletLifeTime);
}

// The chance of a free shot is drawn first. Otherwise the result is a factor: an extra cost rate
// of 0.5 gives 1.5, or 4.5 under Overload, and a rate of -1 or less gives 0.
float DamageCompent::GetSkillCostAmmo(int, int) {
    constexpr float OverloadFactor = 3;
    if (SchoolTools::DoRandom(*this, notCostAmmoRate)) return 0;
    return (HasSpecialState(emSpecialState::Overload) ? OverloadFactor : 1) * std::max(1 + extraAmmoCostRate, 0.0f);
}

void DamageCompent::ReduceSkillCD(float value, bool isRate, bool ignoreMoveSkill) {
    const auto girl = parts->fightData.lock();
    if (!girl || !Controller) return;

    ShortenCooldown(*Controller, girl->tacticalSkill1.get(), value, isRate);
    if (!ignoreMoveSkill) ShortenCooldown(*Controller, girl->tacticalSkill2.get(), value, isRate);
}

void DamageCompent::AddSkillEnergy(int nEnergy, float energyRate) {
    if (skillEnergyInfo) skillEnergyInfo->AddEnergy(nEnergy, energyRate);
}

float DamageCompent::GetSkillEnergyPre() { return skillEnergyInfo ? skillEnergyInfo->EnergePre() : 0; }

void DamageCompent::OnUseAmmo() {
    // The time is set before the automatic casts, so they already see this shot as the last one.
    lastFireTime = Engine::Time::Now();
    DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_USEAMMO, this, static_cast<int>(currWeaponType), this);
}
} // namespace Game
