#pragma once
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/MagicTables.h"
#include <unordered_map>

namespace Game {
// What DamageConfig has loaded and built. Only its own sources include this.
struct DamageConfig::Tables {
    static constexpr int AttributeCount = static_cast<int>(emAttributeType::Amont);
    static constexpr int AnyMonster = 0;
    static constexpr int AnyAttribute = -1;

    // Returns one number for the pair of an id and a level.
    static std::int64_t KeyOf(int id, int level) { return std::int64_t{id} << 32 | static_cast<std::uint32_t>(level); }

    void LoadSuperIgnore();
    void LoadDeathEff();
    void LoadEliteSummon();
    void LoadDamageRate();

    DomagicTb::Skills DicSkillMagicInfo;                        // by the skill's class name
    DoSkillEnchantBaseInfoTb::Enchants DicSkillEnchantBaseInfo; // by the enchantment's class name
    Engine::OrderedMap<int, std::vector<int>> DicSuperIgnore;   // value positions from 1, by attribute
    std::map<std::pair<int, int>, int> DicNpcDeathEFF;          // rows by template and attribute
    Engine::OrderedMap<int, int> DicEliteSummon;                // summons by template
    Engine::OrderedMap<int, std::string> DicSummonEff;          // by summon
    float DicDamageRate[AttributeCount][AttributeCount] = {};   // by attacker and defender

    std::unordered_map<std::int64_t, Ptr<FightSkillMagic>> DicFightMagicInfo;  // by KeyOf
    std::unordered_map<std::string, Ptr<FightSkillMagic>> DicEnchantMagicInfo; // by GetKeyString
    std::unordered_map<std::int64_t, Ptr<AutoSkill>> DicAutoSkill;             // by KeyOf
};
} // namespace Game
