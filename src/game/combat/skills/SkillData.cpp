/*
 * Answers questions about a skill by looking up its rows in DamageConfig and converting the raw
 * numbers to seconds, metres or factors. Values that grow with level are stored as curves, which
 * SchoolTools reads. Texts are passed on to SkillDescription. Nothing is cached here, so the
 * combat tables must be loaded before a lookup; Config throws if they are not.
 */
#include "game/combat/skills/SkillData.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillDescription.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Skills.h"

REGISTER(SkillData)

using namespace Game;

namespace {
// Scripts may ask before the combat tables are loaded.
DamageConfig& Config() {
    if (!DamageConfig::Instance) throw Engine::Error("the combat tables are not loaded");
    return *DamageConfig::Instance;
}

// Taking the column as a member pointer gives the plain getters one shared rule for an unknown
// skill: the empty value of the column's type.
template <class T>
T Column(int skillId, T FightSkillBaseInfo::*column) {
    const auto skill = Config().GetSkillBaseInfo(skillId);
    return skill ? (*skill).*column : T{};
}

// A skill may have its own row but no range row; that gives 0 too.
int RangeValue(int skillId, int level, std::vector<int> RangeDamageBaseInfo::*curve) {
    const auto range = Config().GetRangeDamageBaseInfo(skillId);
    return range ? SchoolTools::ArrValue2IntbyLevel((*range).*curve, level) : 0;
}

// Compares by the size of the first values that differ.
bool IsWeaker(const KMagicAttrib& first, const KMagicAttrib& second) {
    // Signs are ignored: {5, -20} against {5, 10} ties on 5, then 20 beats 10, so the first is not
    // weaker. If one list is longer, its extra values don't count, and a full tie is not weaker
    // either.
    for (std::size_t i = 0; i < std::min(first.Values.size(), second.Values.size()); ++i) {
        // Widened before abs, because the smallest int has no positive counterpart in int.
        const std::int64_t mine = std::abs(std::int64_t{first.Values[i]});
        const std::int64_t other = std::abs(std::int64_t{second.Values[i]});
        if (mine != other) return mine < other;
    }
    return false;
}

// The list may hold empty paths and duplicates; GetSkillPrefabList filters them out.
std::vector<std::string> ResourcesOf(FightSkillBaseInfo& skill) {
    std::vector<std::string> paths{skill.StateEff()};
    if (const auto effects = skill.stateEffectInf())
        for (const StateEffect::Effect& effect : effects->GetEffectList()) paths.push_back(effect.Path);
    paths.push_back(skill.CastSound);

    if (const auto range = Config().GetRangeDamageBaseInfo(skill.SkillId))
        paths.insert(paths.end(), {range->PositionEff, range->HitEff, range->HitAudio});

    const auto bullet = Config().GetBulletBaseInfo(skill.SkillId);
    // A bullet without a look adds nothing, not even its own mesh paths.
    if (const auto look = bullet ? bullet->effInfo() : nullptr)
        paths.insert(paths.end(), {bullet->BulletPath(), bullet->BulletStaticMeshPath(), look->Effect0, look->Effect1,
                                   look->Effect2, look->BulletSmokePath, look->Audio0, look->Audio1, look->Audio2});
    return paths;
}

// CompareMagic returns these as plain 0, 1 and 2, also to scripts, so their order must stay.
enum Comparison { NotComparable, FirstHolds, SecondIsStronger };
} // namespace

std::string SkillData::GetSkillName(int nSkillId) { return SkillDescription::GetName(nSkillId); }

std::string SkillData::GetSkillDescription(int nSkillId, int nSkillLevel, const EnchantSet& Enchants, bool bForce,
                                           std::optional<std::string> valueColor) {
    return SkillDescription::GetDescription(nSkillId, nSkillLevel, Enchants, bForce, std::move(valueColor));
}

std::string SkillData::GetSkillDescriptionBySkill(int nSkillId, int nSkillLevel, const EnchantSet& Enchants,
                                                  bool bForce) {
    return SkillDescription::GetDescriptionByLevel(nSkillId, nSkillLevel, Enchants, bForce);
}

std::string SkillData::PreviewSkillDescription(int nSkillId, int nSkillLevel, int nEndLevel,
                                               const EnchantSet& Enchants) {
    return SkillDescription::PreviewSkillDescription(nSkillId, nSkillLevel, nEndLevel, Enchants);
}

std::string SkillData::GetSkillClassName(int nSkillId) { return Config().GetClassName(nSkillId); }

std::string SkillData::GetSkillAnimStateName(int nSkillId) { return Config().GetSkillAnimStateName(nSkillId); }

std::string SkillData::GetSkillIcon(int nSkillId) { return Column(nSkillId, &FightSkillBaseInfo::Icon); }

std::string SkillData::GetSkillBuffIcon(int nSkillId) { return Column(nSkillId, &FightSkillBaseInfo::BuffIcon); }

emSkillValidType SkillData::GetSkillValidType(int nSkillId) { return Column(nSkillId, &FightSkillBaseInfo::ValidType); }

int SkillData::GetSkillSP(int nSkillId) { return Column(nSkillId, &FightSkillBaseInfo::SkillEnergy); }

// The floor also covers an unknown skill, which gives 1 here rather than 0.
int SkillData::GetSkillUseCount(int nSkillId) { return std::max(Column(nSkillId, &FightSkillBaseInfo::UseCount), 1); }

float SkillData::GetSkillCD(int nSkillId, int nSkillLevel, SchoolBaseController* pController, bool realCD) {
    constexpr float MinRate = 0.01f;
    constexpr float MinTacticalSeconds = 1;

    const auto skill = Config().GetSkillBaseInfo(nSkillId);
    if (!skill) return 0;

    float seconds = SchoolTools::Int2Time(SchoolTools::ArrValue2IntbyLevel(skill->CD, nSkillLevel));
    const DamageCompent* unit = pController ? pController->DamageCom().get() : nullptr;
    if (!unit) return seconds;

    // This rate goes by the skill's group and applies even with realCD; the cuts below are for the
    // first tactical skill alone.
    seconds *= unit->GetSkillCdRate(skill->EnhanceGroup);
    if (realCD || nSkillId != unit->tacticalSkill1Id) return seconds;

    const float rate = unit->tacticalSkillCDRate < 0 ? MinRate : unit->tacticalSkillCDRate;
    // With 10 seconds, a rate of 0.8 and a magic time of 2, the cut is 10 * 0.2 + 2 = 4, which
    // leaves 6. A negative rate counts as 0.01 and would cut 9.9 from the same 10 seconds, so the
    // floor of one second takes over. The floor also lifts a cool-down that was shorter to begin
    // with.
    return std::max(MinTacticalSeconds, seconds - (seconds * (1 - rate) + unit->tacticalSkillCDMagicTime));
}

float SkillData::GetSkillDistance(int nSkillId, int nSkillLevel) {
    const auto skill = Config().GetSkillBaseInfo(nSkillId);
    return skill ? SchoolTools::Int2Distance(SchoolTools::ArrValue2IntbyLevel(skill->CastDistance, nSkillLevel)) : 0;
}

// How far the hit reaches, from the range row; GetSkillDistance reads the casting distance from
// the skill's own row instead.
float SkillData::GetSkillHitDistance(int nSkillId, int nSkillLevel) {
    return SchoolTools::Int2Distance(RangeValue(nSkillId, nSkillLevel, &RangeDamageBaseInfo::Distance));
}

// The Range column holds the angle and is returned without conversion.
int SkillData::GetSkillAngle(int nSkillId, int nSkillLevel) {
    return RangeValue(nSkillId, nSkillLevel, &RangeDamageBaseInfo::Range);
}

float SkillData::GetSkillPower(int nSkillId, int nSkillLevel, bool bFirst) {
    const auto magic = Config().GetSkillMagic(nSkillId, nSkillLevel);
    if (!magic) return 0;

    const float power = magic->GetWeaponDamagePower();
    if (power > 0 || !bFirst) return power;

    const auto bullet = Config().GetBulletBaseInfo(nSkillId);
    if (!bullet || bullet->DestroySkill.empty()) return 0;

    float sum = 0;
    // Passing false ends the search after one step, so destroy skills whose bullets lead back to
    // each other can't recurse forever. A destroy skill without power still counts in the mean:
    // 1.2 and 0 give 0.6.
    for (const int skillId : bullet->DestroySkill) sum += GetSkillPower(skillId, nSkillLevel, /*bFirst=*/false);
    return sum / static_cast<float>(bullet->DestroySkill.size());
}

int SkillData::GetScatterBulletNum(int nSkillId, int nSkillLevel) {
    const auto magic = Config().GetSkillMagic(nSkillId, nSkillLevel);
    return magic ? magic->GetBulletScatter().Amount : 0;
}

float SkillData::GetBulletLifeTime(int SkillId) {
    const auto bullet = Config().GetBulletBaseInfo(SkillId);
    return bullet ? bullet->LifeTime : 0;
}

int SkillData::GetBulletLimitNum(int SkillId) {
    const auto bullet = Config().GetBulletBaseInfo(SkillId);
    return bullet ? bullet->AmountLimit : 0;
}

// Flat amounts and rates are summed over the whole list before they are multiplied, so rates add
// up rather than compound, and a rate also scales flat amounts from other skills. With 1000 base,
// 200 flat, two rates of 100 thousandths and a bonus of 50, the result is 1200 * 1.2 + 50 = 1490.
// The bonus is added last and is not scaled.
int SkillData::GetHpWithSkills(int baseHp, const std::vector<SkillInfo>& skills) {
    float factor = 1;
    int bonus = 0;
    for (const SkillInfo& skill : skills) {
        const auto magic = Config().GetSkillMagic(skill.Id, skill.Level);
        if (!magic) continue;

        baseHp += magic->Value(magic_AddHPMaxVal);
        factor += SchoolTools::Int2Rate(magic->Value(magic_AddHPMaxVal_r));
        bonus += magic->Value(magic_AddHPMaxVal_ult);
    }
    return bonus + Engine::Round(factor * static_cast<float>(baseHp));
}

int SkillData::CompareMagic(int skill1, int level1, int skill2, int level2) {
    const auto first = Config().GetSkillMagic(skill1, level1);
    const auto second = Config().GetSkillMagic(skill2, level2);
    // Equal sizes here, together with finding each id of the first in the second below, prove that
    // both have the same set of attributes.
    if (!first || !second || first->WholeMagic.size() != second->WholeMagic.size()) return NotComparable;

    Comparison result = NotComparable;
    for (const auto& [magicId, attribute] : first->WholeMagic) {
        const KMagicAttrib* other = second->Find(magicId);
        if (!other) return NotComparable;
        // The first attribute that has values and is not the state time decides, even if later
        // ones favour the other skill. The loop still runs on, because an id missing from the
        // second skill makes the pair incomparable after all. If no attribute qualifies, the
        // result stays NotComparable.
        if (result == NotComparable && magicId != magic_Statetime && !attribute.Values.empty())
            result = IsWeaker(attribute, *other) ? SecondIsStronger : FirstHolds;
    }
    return result;
}

// The new skill is weighed against the first comparable entry and no further. A stronger one takes
// over that entry's place, and a weaker or equal one is dropped, so adding the same skill twice
// normally changes nothing. A skill without magic is comparable to none, itself included, and is
// appended each time.
void SkillData::CompareExSkill(std::vector<SkillInfo>& exSkills, int skillid, int level) {
    for (SkillInfo& entry : exSkills) {
        const int comparison = CompareMagic(entry.Id, entry.Level, skillid, level);
        if (comparison == SecondIsStronger) entry = {skillid, level};
        if (comparison != NotComparable) return;
    }
    exSkills.emplace_back(skillid, level);
}

void SkillData::GetSkillPrefabList(int nSkillId, std::vector<std::string>* lst, std::vector<int>* monIds) {
    // Ids below 1 mean no skill and return before Config is called, so they don't throw even while
    // the tables are not loaded.
    const auto skill = nSkillId < 1 ? nullptr : Config().GetSkillBaseInfo(nSkillId);
    if (!skill) return;

    // Unlike the paths, monster ids are not checked for duplicates.
    if (monIds && skill->SkillType == emSkillType::emKSkILL_TYPE_SUMMON) monIds->push_back(skill->ChildID);
    if (!lst) return;

    for (std::string& path : ResourcesOf(*skill))
        if (!path.empty() && std::ranges::count(*lst, path) == 0) lst->push_back(std::move(path));
}

std::shared_ptr<MaskAttribute> SkillData::GetMaskAttribute(int nLevel) { return Config().GetMaskAttribute(nLevel); }

std::string SkillData::GetNpcDeathEFF(int tempID, emAttributeType type) {
    return Config().GetNpcDeathEFF(tempID, type);
}

std::string SkillData::GetNpcDeathAudio(int tempID, emAttributeType type) {
    return Config().GetNpcDeathAudio(tempID, type);
}

// Returns a copy, so a caller's changes don't reach the table.
std::vector<float> SkillData::GetEvadeCD() { return {Config().EvadeCD.begin(), Config().EvadeCD.end()}; }
