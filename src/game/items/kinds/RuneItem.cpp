/*
 * Works out a rune's statistics and the rates that its sub-skills add. Statistics are computed on
 * each read from the template's per-level table plus a bonus for the break level, so a changed
 * level or breakLevel shows at once. The rates work differently: RuneSkillGoIntoEffect adds them
 * to runeMagic through UseRuneSkill and SetRuneMagic, so running it again adds them again unless
 * the record is cleared first.
 */
#include "game/items/kinds/RuneItem.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/TableNumbers.h"
#include "game/items/catalogue/ItemMgr.h"

namespace Game {
template <class Reader>
void RuneItem::DescribeMembers(Reader& d) {
    MEMBERS(RuneItem, weaponGuid, runeMagic, breakLevel, CurrExp, SubSkillID, SubSkillLevel, SubSkillType,
            GetBreakEffect, UseRuneSkill, RuneSkillGoIntoEffect, SetRuneMagic, GetRuneSkillInfo,
            GetRuneBreakLevelSkillInfo, SetSkill)
    PROPERTIES(RuneItem, TemplateInfo, AttributeType, Rarity, Suit, Intro, NeedExp, AddHp, AttackDamage, Defense,
               Shield, GetNextHp, GetNextAttackDamage, GetNextDefense, GetNextShield)
    d.Property("Level", &RuneItem::Level, &RuneItem::SetLevel);
    d.Property("ExpType", &RuneItem::FromTemplate<&RuneTemplateInfo::ExpType>);
    d.Property("RecastMoney", &RuneItem::FromTemplate<&RuneTemplateInfo::RecastMoney>);
    d.Property("RecastGDPLN", &RuneItem::FromTemplate<&RuneTemplateInfo::RecastGDPLN>);
}

REGISTER(RuneItem, RuneItem::TRuneMagic)

std::shared_ptr<RuneTemplateInfo> RuneItem::TemplateInfo() const {
    return std::static_pointer_cast<RuneTemplateInfo>(itemTemplate);
}

int RuneItem::NeedExp() const { return ItemMgr::GetItemExp(Level(), Info().ExpType); }

// A statistic that the rune lacks gets no break bonus either.
int RuneItem::GetAttributeValue(const std::vector<int>& table, int level, CardBreakEffect::Statistic type) const {
    const int value = TableNumbers::ArrValue2IntbyLevel(table, level);
    // With 190 from the table and a break bonus of 30 the result is 220.
    return value == 0 ? 0 : value + ItemMgr::GetRuneBreakEffectByType(Rarity(), breakLevel, type);
}

int RuneItem::AddHp() const { return GetAttributeValue(Info().AddHp, Level(), CardBreakEffect::Hp); }

int RuneItem::AttackDamage() const { return GetAttributeValue(Info().AttackDamage, Level(), CardBreakEffect::Attack); }

int RuneItem::Defense() const { return GetAttributeValue(Info().Defense, Level(), CardBreakEffect::Defence); }

int RuneItem::Shield() const { return GetAttributeValue(Info().Shield, Level(), CardBreakEffect::Shield); }

int RuneItem::GetNextHp() const { return GetAttributeValue(Info().AddHp, Level() + 1, CardBreakEffect::Hp); }

int RuneItem::GetNextAttackDamage() const {
    // Only the level moves on by one; the break level stays as it is. No maximum is applied here,
    // so the last level also gets a next value.
    return GetAttributeValue(Info().AttackDamage, Level() + 1, CardBreakEffect::Attack);
}

int RuneItem::GetNextDefense() const {
    return GetAttributeValue(Info().Defense, Level() + 1, CardBreakEffect::Defence);
}

int RuneItem::GetNextShield() const { return GetAttributeValue(Info().Shield, Level() + 1, CardBreakEffect::Shield); }

int RuneItem::GetBreakEffect() const {
    const std::array values{AddHp(), AttackDamage(), Defense(), Shield()}; // as CardBreakEffect::Statistic
    int gain = 0;
    for (int type = 0; type < std::ssize(values); ++type) {
        if (values[type] < 1) continue;
        // Each statistic that the rune has overwrites the gain, so the last one decides. With
        // gains of 20 for Hp and 8 for defence the result is 8.
        gain = ItemMgr::GetRuneBreakEffectByType(Rarity(), breakLevel + 1, type) -
               ItemMgr::GetRuneBreakEffectByType(Rarity(), breakLevel, type);
    }
    // Past the last break level the next bonus can be 0, and the difference would be negative.
    return std::max(gain, 0);
}

// The skill level is ignored; the row is chosen by the rune's break level.
void RuneItem::UseRuneSkill(int skillId, int) {
    SetRuneMagic(runeMagic, ItemMgr::GetRuneSkillInfo(skillId, breakLevel));
}

void RuneItem::RuneSkillGoIntoEffect() {
    // The three lists run in parallel, so the shortest sets the limit and surplus entries are
    // skipped.
    const std::size_t count = std::min({SubSkillID.size(), SubSkillLevel.size(), SubSkillType.size()});
    for (std::size_t i = 0; i < count; ++i)
        if (SubSkillType[i] == RateSkillType) UseRuneSkill(SubSkillID[i], SubSkillLevel[i]);
}

void RuneItem::SetRuneMagic(TRuneMagic& record, const std::shared_ptr<RuneSkillInfo>& info) const {
    // A skill without a row leaves the record unchanged.
    if (!info) return;

    // Negative rates count as 0, so a skill can never lower the record.
    const auto gain = [](int rate) { return static_cast<float>(std::max(rate, 0)); };
    record.fCritRate += gain(info->CritRate);
    record.fCritDamageRate += gain(info->CritDamageRate);
    record.fHitRate += gain(info->HitRate);
    record.fRestrainRate += gain(info->RestrainRate);
    record.fRecoverRate += gain(info->RecoverRate);
    record.fDodgeRate += gain(info->DodgeRate);
}

RuneItem::TRuneMagic RuneItem::GetRuneSkillInfo(int skillId) const {
    return GetRuneBreakLevelSkillInfo(skillId, breakLevel);
}

RuneItem::TRuneMagic RuneItem::GetRuneBreakLevelSkillInfo(int skillId, int breaklevel) const {
    const auto row = ItemMgr::GetRuneSkillInfo(skillId, breaklevel);
    TRuneMagic rates;
    // Falls back to the rune's own breakLevel, which differs from the parameter only by its
    // capital letter. If that has no row either, the fresh record is returned without gains. The
    // rune's runeMagic is not touched.
    SetRuneMagic(rates, row ? row : ItemMgr::GetRuneSkillInfo(skillId, breakLevel));
    return rates;
}
} // namespace Game
