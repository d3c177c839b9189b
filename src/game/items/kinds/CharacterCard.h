#pragma once
#include "game/items/kinds/EquipItem.h"

namespace Game {
// One girl's card: her statistics by level, breakthrough, refits and sync rate, and the skills in her slots.
class CharacterCard : public EquipItem {
  public:
    static constexpr int CaptainSkillSlots = 5;

    using EquipItem::EquipItem;

    void RefreshLevelInfo() override;
    void UseEquipMagic(int skillId, int skillLevel, const EnchantMap& enchants) override;

    std::shared_ptr<CharacterCardItemBaseInfo> TemplateInfo() const;

    int WeaponType() const { return Info().WeaponType; }

    int RoleType() const { return Info().Pro; }

    std::string IconWeaponType() const { return Info().IconWeaponType(); }

    std::string IconRoleType() const { return GetIconRoleType(RoleType()); }

    // The statistics as of the last refresh.
    int Attack() const;
    int Hp() const;

    int Defense() const { return base.defence; }

    int Shield() const { return base.shield; }

    int AttackDamage() const { return Attack(); }

    int MoveSpeed() const { return moveSpeed; }

    // The skill in each slot: that of the latest refit, or else the template's.
    int TacticalSkill() const;
    int PassiveSkill1() const;
    int PassiveSkill2() const;
    int ResistanceSkill() const;
    std::vector<int> CaptainSkill() const;

    int TacticalSkill2() const { return Info().TacticalSkill2; }

    EPassiveSkillType PassiveSkillType() const { return Info().PassiveSkillType; }

    // The skill that the card gives as a deputy; 0 if there is none. Its level is that of its source skill.
    int SubsidiarySkill() const;
    int SubsidiarySkillLevel() const;

    // Returns the skill that the refits put into a slot (type 1 to 5), or 0.
    int GetRefitSkill(int type) const;
    // Returns the source skill and the subsidiary skill that a refit gives, or an empty list.
    std::vector<int> GetRefitSubsidiarySkill() const;
    std::vector<int> GetRefitBuff() const;

    // Captain skills don't count.
    int GetTotalSkillLevel() const;
    int Skill_ZDL() const;
    int UI_ZDL() const override;

    // Whoever changes these refreshes the card afterwards.
    int PassiveSkillLevel = 0;
    int PassiveSkillLevel2 = 0;
    int TacticalSkillLevel = 0;
    int TacticalSkill2Level = 0;
    int ResistanceSkillLevel = 0;
    std::vector<int> CaptainSkillLevel = std::vector<int>(CaptainSkillSlots); // by place in CaptainSkill()

    DESCRIBE_CLASS(CharacterCard, (EquipItem));

  private:
    struct Statistics {
        int hp = 0;
        int attack = 0;
        int defence = 0;
        int shield = 0;

        // Adds four values in the order of the fields; a shorter row adds nothing.
        void Add(std::span<const int> row);
    };

    const CharacterCardItemBaseInfo& Info() const {
        return static_cast<const CharacterCardItemBaseInfo&>(*itemTemplate);
    }

    void AddBreakEffect(int rarity, int breaklevel);
    void AddRefitAttr();
    std::vector<std::vector<int>> DoneRefitSteps() const;
    std::vector<int> SubsidiaryPair() const;

    Statistics base;
    float attackRate = 1;
    float hpRate = 1;
    int moveSpeed = 0;
};
} // namespace Game
