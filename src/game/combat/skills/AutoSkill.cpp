/*
 * Turns a table row into the fixed numbers of one level and decides whether a trigger may cast the
 * skill. CheckSourceSkillId and CheckSkillGenrn judge the skill that caused the trigger and change
 * nothing. SpeciaChaeck judges the state of the unit and its squad, and may use up what it finds:
 * the trigger count in the item, the unit's gathered damage or the squad's shield flags. A caller
 * should therefore ask it once per trigger.
 */
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Skills.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/notices/FightKill.h"

namespace Game {
namespace {
using enum emAutoSKillType;

int AtLevel(const std::vector<int>& curve, int level) { return SchoolTools::ArrValue2IntbyLevel(curve, level); }

bool Lists(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

// A row without any source flag admits every skill; otherwise one matching flag is enough.
bool HasAllowedSource(const AutoSkillBaseInfo& row, int skillId, const DamageCompent& unit) {
    if (!row.SourceWeaponMainSkill && !row.SourceWeaponPassiveSkill && !row.SourceTacticalSkll &&
        !row.SourcePassiveSkill)
        return true;
    // Asked of the unit before the lookup, so a weapon's main skill passes even if it has no base
    // info.
    if (row.SourceWeaponMainSkill && unit.IsSourceWeaponSkill(skillId)) return true;

    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(skillId);
    if (!skill) return false;

    using enum emSkillSourceType;
    return (row.SourceWeaponPassiveSkill && skill->SourceType == emKSKILL_SOURCE_WEAPONPASSIVE) ||
           (row.SourceTacticalSkll && skill->SourceType == emKSKILL_SOURCE_TACTICAL) ||
           (row.SourcePassiveSkill && skill->SourceType == emKSKILL_SOURCE_PASSIVE);
}
} // namespace

// Members are initialised in the order of their declaration, and row comes last, so info is still
// whole while the others read it. It must not be null.
AutoSkill::AutoSkill(int level, std::shared_ptr<const AutoSkillBaseInfo> info)
    : AutoLevel(level), Type(info->AutoType), SkillId(info->CastSkillId), Percent(AtLevel(info->CastPercent, level)),
      PerCastTime(AtLevel(info->MinPerCastTime, level)),
      CastCount(info->MaxCastCount.empty() ? -1 : AtLevel(info->MaxCastCount, level)),
      RefreshCountTime(AtLevel(info->RefreshCountTime, level)), ExtParam1(AtLevel(info->ExtParam1, level)),
      ExtParam2(AtLevel(info->ExtParam2, level)), row(std::move(info)) {}

bool AutoSkill::CheckGlobalCD() const { return row->GlobalCD; }

// Some triggers pass a weapon type or the number of a dodge where the others pass a skill.
bool AutoSkill::HasSourceSkill() const {
    return Type != emKAUTOSKILL_TYPE_USEAMMO && Type != emKAUTOSKILL_TYPE_CHANGEWEAPON &&
           Type != emKAUTOSKILL_TYPE_EVADE && Type != emKAUTOSKILL_TYPE_STARTEVADE;
}

bool AutoSkill::CheckSourceSkillId(int nSourceSkillId, const DamageCompent& mNpc) const {
    if (nSourceSkillId == -1) return true;
    // An empty list admits every id, while the list of excluded ids below applies in either case.
    if (!row->SourceSkillId.empty() && !Lists(row->SourceSkillId, nSourceSkillId)) return false;
    if (Lists(row->NotSourceSkillId, nSourceSkillId)) return false;
    return !HasSourceSkill() || HasAllowedSource(*row, nSourceSkillId, mNpc);
}

bool AutoSkill::CheckSkillGenrn(int nSourceSkillId) const {
    if (nSourceSkillId == -1 || row->SourceSkillGenre == emSkillGenre{} || !HasSourceSkill()) return true;
    return DamageConfig::Instance->GetSkillGenre(nSourceSkillId) == row->SourceSkillGenre;
}

bool AutoSkill::SpeciaChaeck(const DamageCompent* pCheckTarget, DamageCompent& pSelf,
                             AutoCast::KAUTOCASTITEM& item) const {
    const auto team = pSelf.team.lock();
    switch (Type) {
    case emKAUTOSKILL_TYPE_SHIELDLEVEL_SELF:
        // The bounds are thousandths and inclusive: 300 and 700 accept a shield rate from 0.3 to
        // 0.7.
        return team && team->ShieldRate >= static_cast<float>(ExtParam1) / 1000 &&
               team->ShieldRate <= static_cast<float>(ExtParam2) / 1000;
    case emKAUTOSKILL_TYPE_SHIELDOVERFLOW_SELF:
        return team && team->maxShield > 0 && team->currShield() >= static_cast<float>(team->maxShield);
    case emKAUTOSKILL_TYPE_SHIELDBREAKORRESET_SELF:
        return CheckShield(pSelf, /*isBreak=*/pCheckTarget != nullptr);
    case emKAUTOSKILL_TYPE_ATTACKCOUNT_SELF:
        // Counts calls. With ExtParam1 at 3, two calls fail and the third succeeds and starts the
        // count again.
        if (++item.triggerCount < ExtParam1) return false;
        item.triggerCount = 0;
        return true;
    case emKAUTOSKILL_TYPE_DO_SOME_DAMAGE_SELF:
        return TakeGatheredDamage(pSelf);
    case emKAUTOSKILL_TYPE_COMBO:
        return team && team->fightKill && team->fightKill->nKillCount >= ExtParam1;
    case emKAUTOSKILL_TYPE_STANDING:
        return SchoolTools::Time2Int(pSelf.standTime) >= ExtParam1;
    default:
        return true;
    }
}

// The squad reports a break with a unit to check; the unit's own step asks about a reset without one.
bool AutoSkill::CheckShield(const DamageCompent& self, bool isBreak) const {
    const bool waitsForReset = ExtParam1 == 1;
    if (!waitsForReset) return isBreak;

    const auto team = self.team.lock();
    if (isBreak || !team || !team->ShieldReset) return false;

    // The flags belong to the squad, so the first skill to ask takes the reset, and later calls
    // fail until ShieldReset is set again.
    team->ShieldReset = false;
    team->ShieldBreak = false;
    return true;
}

bool AutoSkill::TakeGatheredDamage(DamageCompent& self) const {
    std::array<int, 4>* counters = self.DoDamageTypeDic.Find(row->AutoId);
    // ExtParam2 picks one of the four counters; a number outside 0 to 3 fails the condition.
    if (!counters || ExtParam2 < 0 || ExtParam2 >= std::ssize(*counters)) return false;

    int& gathered = (*counters)[ExtParam2];
    if (gathered < ExtParam1) return false;

    // The surplus is dropped: with a threshold of 100, a gathered 130 gives one cast and starts
    // again from 0, not 30.
    gathered = 0;
    return true;
}
} // namespace Game
