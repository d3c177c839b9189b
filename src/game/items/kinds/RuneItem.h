#pragma once
#include "game/items/kinds/BaseItem.h"

namespace Game {
// A rune of a card group: four statistics that grow with its level and break level, and six rates from its sub-skills.
class RuneItem : public BaseItem {
  public:
    // In ten-thousandths.
    struct TRuneMagic {
        float fCritRate = 0;
        float fCritDamageRate = 0;
        float fHitRate = 0;
        float fRestrainRate = 0;
        float fRecoverRate = 0;
        float fDodgeRate = 0;

        void Clear() { *this = {}; }

        DESCRIBE(TRuneMagic, (), fCritRate, fCritDamageRate, fHitRate, fRestrainRate, fRecoverRate, fDodgeRate, Clear)
    };

    static constexpr int RateSkillType = 2; // in SubSkillType

    using BaseItem::BaseItem;

    std::shared_ptr<RuneTemplateInfo> TemplateInfo() const;

    emAttributeType AttributeType() const { return static_cast<emAttributeType>(Info().AttributeType); }

    int Rarity() const { return Info().Rarity; }

    int Suit() const { return Info().suit; }

    std::string Intro() const { return Info().Intro(); }

    int Level() const { return static_cast<int>(EnhanceLevel); }

    void SetLevel(int value) { EnhanceLevel = static_cast<std::uint32_t>(value); }

    // Returns -1 if the experience table has no row for the level.
    int NeedExp() const;

    // The statistics at this level and at the next one.
    int AddHp() const;
    int AttackDamage() const;
    int Defense() const;
    int Shield() const;
    int GetNextHp() const;
    int GetNextAttackDamage() const;
    int GetNextDefense() const;
    int GetNextShield() const;
    // Returns what the next break level adds to the last statistic that the rune has.
    int GetBreakEffect() const;

    // Adds the skill's rates at the rune's break level to runeMagic.
    void UseRuneSkill(int skillId, int level);
    // Does so for every sub-skill of the rate type.
    void RuneSkillGoIntoEffect();
    // Adds the row's positive rates to the record.
    void SetRuneMagic(TRuneMagic& record, const std::shared_ptr<RuneSkillInfo>& info) const;
    TRuneMagic GetRuneSkillInfo(int skillId) const;
    // Falls back to the rune's own break level if the skill has no row for this one.
    TRuneMagic GetRuneBreakLevelSkillInfo(int skillId, int breaklevel) const;

    void SetSkill(const std::vector<int>&) {} // scripts call it

    std::uint32_t weaponGuid = 0; // 0 while the rune is free
    TRuneMagic runeMagic;
    int breakLevel = 0;
    int CurrExp = 0;
    std::vector<int> SubSkillID;
    std::vector<int> SubSkillLevel;
    std::vector<int> SubSkillType;

    DESCRIBE_CLASS(RuneItem, (BaseItem));

  private:
    const RuneTemplateInfo& Info() const { return static_cast<const RuneTemplateInfo&>(*itemTemplate); }

    int GetAttributeValue(const std::vector<int>& table, int level, CardBreakEffect::Statistic type) const;
};
} // namespace Game
