/*
 * Keeps a unit's automatic skills grouped by the trigger they answer, and casts them when that
 * trigger comes. Add and Remove maintain the table, while DoAutoCast looks up the entry for a
 * trigger and hands over to its AutoCast. Step raises the triggers that have to be noticed by
 * looking, such as standing still or a change in the squad's kill count.
 */
#include "game/combat/buffs/AutoSkills.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/notices/FightKill.h"
#include "game/online/FightConfig.h"

namespace Game {
using enum emAutoSKillType;

void AutoSkills::Add(int autoSkillId, int level) {
    const auto skill = DamageConfig::Instance->GetAutoSkill(autoSkillId, level);
    if (!skill) return;

    const int kind = static_cast<int>(skill->Type);
    std::unique_ptr<AutoCast>& casts = byKind[kind];
    if (!casts) casts = std::make_unique<AutoCast>(unit, kind);
    casts->AddAutoCastItem(autoSkillId, level);

    if (skill->Type == emKAUTOSKILL_TYPE_DO_SOME_DAMAGE_SELF) unit.DoDamageTypeDic.try_emplace(autoSkillId);
}

void AutoSkills::Remove(int autoSkillId) {
    // The id alone doesn't tell its kind, so each entry is asked. The entry itself stays, so a
    // cast that removes its own skill still runs in a living AutoCast.
    for (const auto& [kind, casts] : byKind) casts->DelAutoCastItem(autoSkillId);
    unit.DoDamageTypeDic.erase(autoSkillId);
}

void AutoSkills::Step() {
    if (byKind.empty()) return;

    unit.DoAutoCast(emKAUTOSKILL_TYPE_DO_SOME_DAMAGE_SELF, &unit);
    unit.DoAutoCast(emKAUTOSKILL_TYPE_STANDING, &unit);

    const auto squad = unit.team.lock();
    if (!squad) return;

    if (squad->ShieldReset) unit.DoAutoCast(emKAUTOSKILL_TYPE_SHIELDBREAKORRESET_SELF, &unit);
    if (!squad->fightKill) return;

    // Each girl watches the count herself, so that all of them can answer the same kill.
    const int kills = squad->fightKill->nKillCount;
    // When the count goes from 2 to 3, the combo is answered once, on the first step that sees the
    // 3. At 0 the other trigger is raised on each step.
    const bool hasChanged = std::exchange(seenKillCount, kills) != kills;
    if (kills == 0)
        unit.DoAutoCast(emKAUTOSKILL_TYPE_NO_COMBO, &unit);
    else if (hasChanged)
        unit.DoAutoCast(emKAUTOSKILL_TYPE_COMBO, &unit);
}

void DamageCompent::AddAutoSkill(int AutoSkillId, int Level) { parts->autoSkills.Add(AutoSkillId, Level); }

void DamageCompent::RemoveAutoSkill(int AutoSkillId) { parts->autoSkills.Remove(AutoSkillId); }

void DamageCompent::ClearAutoCastCastCount(int AutoSkillId) {
    for (const auto& [kind, casts] : GetAutoCastList()) casts->ClearCastCount(AutoSkillId);
}

void DamageCompent::DoAutoCast(emAutoSKillType enType, DamageCompent* pTarget, int nSourceSkillId,
                               DamageCompent* pCheckTarget) {
    const std::unique_ptr<AutoCast>* casts = GetAutoCastList().Find(static_cast<int>(enType));
    if (!casts || Online::FightConfig::IsOnlineClient()) return;

    // A cast can end in deaths and removals. These references hold the units until DoCast returns,
    // and this unit's parts own the AutoCast that is running.
    const auto keptAlive = shared_from_this();
    const auto target = pTarget ? pTarget->shared_from_this() : nullptr;
    const auto checked = pCheckTarget ? pCheckTarget->shared_from_this() : nullptr;
    (*casts)->DoCast(pTarget, nSourceSkillId, pCheckTarget);
}

float DamageCompent::GetAutoSKillCD(int AutoSkillId, int AutoSkillLevel) const {
    const auto skill = DamageConfig::Instance->GetAutoSkill(AutoSkillId, AutoSkillLevel);
    // The reduction for this skill is taken off in ticks, before the conversion to seconds. An
    // unknown skill has no cool-down.
    return skill ? SchoolTools::Int2Time(skill->PerCastTime - DicSubAutoSkillCD.Get(AutoSkillId)) : 0;
}

const Engine::OrderedMap<int, std::unique_ptr<AutoCast>>& DamageCompent::GetAutoCastList() const {
    return parts->autoSkills.byKind;
}
} // namespace Game
