/*
 * Spends and charges the energy that a squad shares, through the record of one girl. The points
 * themselves lie in the squad, and each change goes through Add, which caps them and marks this
 * girl's cached ratio as stale. EnergePre works the ratio out again only after such a mark.
 * Without a squad the energy reads as 0 and charges are lost.
 */
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageEvent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/TeamFighting.h"

namespace Game {
SkillEnergyInfo::SkillEnergyInfo(DamageCompent& dc, int skillId) : damageCompent(dc) {
    if (!DamageConfig::Instance->IsValidSkill(skillId)) return;

    skillID = skillId;
    maxEnergy = SingleFighting::TeamMaxEnergy;
}

int SkillEnergyInfo::CurrEnergy() const {
    const auto squad = damageCompent.team.lock();
    return squad ? squad->CurEnergy : 0;
}

float SkillEnergyInfo::EnergePre() {
    if (std::exchange(bChangeEnergy, false))
        energyRate = maxEnergy > 0 ? static_cast<float>(CurrEnergy()) / static_cast<float>(maxEnergy) : 0;
    return energyRate;
}

void SkillEnergyInfo::Add(int points) {
    bChangeEnergy = true;
    // The sum is made in double because two large ints could overflow. Only the upper end is
    // capped here, so callers must check the balance before they spend.
    if (const auto squad = damageCompent.team.lock())
        squad->CurEnergy =
            std::min(Engine::Cut(static_cast<double>(squad->CurEnergy) + points), SingleFighting::TeamMaxEnergy);
}

void SkillEnergyInfo::UseCharge(int spendEnergy) {
    Add(-spendEnergy);
    // Spending restarts the running second, so the next charge by time is a full second away.
    time = 0;
}

void SkillEnergyInfo::AddEnergy(int nEnergy, float energyRate) {
    Add(nEnergy);
    Add(SchoolTools::FloorToInt(static_cast<float>(SingleFighting::TeamMaxEnergy) * energyRate));
}

void SkillEnergyInfo::HitCharge(int skillId, int count) {
    const auto squad = damageCompent.team.lock();
    // A skillID of 0 means that the constructor found no valid skill.
    if (!squad || skillID == 0 || std::ranges::count(weaponSkill, skillId) == 0) return;

    bChangeEnergy = true;
    squad->hitEnergy += hitEnergyPre * static_cast<float>(count) * EnergyRate[1];

    const float threshold = SingleFighting::HitChargeEnergy / 100;
    if (threshold <= 0 || squad->hitEnergy < threshold) return;

    Add(Engine::Floor(squad->hitEnergy / threshold));
    squad->hitEnergy -= std::floor(squad->hitEnergy);
}

void SkillEnergyInfo::TimeCharge(float deltaTime) {
    if (GameMode::pauseTime) return;

    time += deltaTime;
    if (time < 1) return;
    // Taking 1 off instead of clearing keeps the overrun: 1.02 seconds leave 0.02 for the next
    // charge.
    time -= 1;

    if (SkillCDDebuger::IsShortCD()) Add(maxEnergy / 2);

    const auto squad = damageCompent.team.lock();
    if (!squad) return;

    DamageEvent::RecoverEnergy(*squad, EnergyRate[0]);
    // Whole points move to the meter and the fraction stays with the squad: 2.7 adds 2 and keeps
    // 0.7. A negative count takes nothing away.
    const int whole = std::max(Engine::Floor(squad->EnergyCount), 0);
    squad->EnergyCount -= static_cast<float>(whole);
    Add(whole);
}
} // namespace Game
