/*
 * Keeps two short memories of hits by skill: how often a skill has struck a unit, which shrinks
 * its next hits, and which targets a skill has struck within a second, which caps their number. A
 * hit has to be reduced before it is counted, or the first one would already be weakened.
 */
#include "game/combat/damage/DamageResistance.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"

namespace Game {
void DamageResistance::CheckRepeatDamageReduce(const FightSkillMagic& skill) {
    const KMagicAttrib* repeat = skill.Find(magic_RepeatDamageReduce);
    if (!repeat) return;

    ResistanceInfo& info = resistanceDic[skill.SkillId];
    info.Rate = SchoolTools::Int2Rate(repeat->At(0));
    info.Duration = SchoolTools::Int2Time(repeat->At(1));
    // The third value picks what weakens: 0 only the damage, 1 only the break damage, 2 both.
    info.BreakReduce = repeat->At(2) > 0;
    info.DamageReduce = repeat->At(2) != 1;
    ++info.Count;
}

float DamageResistance::ShareLeft(int skillID, bool ResistanceInfo::*applies) const {
    const ResistanceInfo* info = resistanceDic.Find(skillID);
    if (!info || info->Duration <= 0 || info->Count < 1 || !(info->*applies)) return 1;
    // A rate of 0.2 after two counted hits leaves 0.8 * 0.8 = 0.64. Rates above 1 leave nothing
    // instead of turning negative.
    return Engine::Pow(std::max(1 - info->Rate, 0.0f), static_cast<float>(info->Count));
}

int DamageResistance::GetReduceDamage(int skillID, int val) const {
    const float share = ShareLeft(skillID, &ResistanceInfo::DamageReduce);
    // A full share returns val untouched, since a float can't hold every int above 2^24.
    return share == 1 ? val : SchoolTools::FloorToInt(static_cast<float>(val) * share);
}

float DamageResistance::GetReduceBreakDamage(int skillID, float val) const {
    return val * ShareLeft(skillID, &ResistanceInfo::BreakReduce);
}

void DamageResistance::FixedUpdate(float seconds) {
    for (auto& [skillId, info] : resistanceDic) {
        if (info.Duration > seconds) {
            info.Duration -= seconds;
        } else {
            info.Duration = 0;
            info.Count = 0;
        }
    }
}

bool DamageNumLimitInfo::Admit(int hitIndex, int limit, float now) {
    constexpr float WindowSeconds = 1;
    if (HisIndex.empty() || now - Time > WindowSeconds) {
        Time = now;
        HisIndex.clear();
    }

    // A target that is already listed passes before the limit is tested and takes no second place.
    if (std::ranges::count(HisIndex, hitIndex) > 0) return true;
    if (std::ssize(HisIndex) >= limit) return false;

    HisIndex.push_back(hitIndex);
    return true;
}
} // namespace Game
