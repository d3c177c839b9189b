#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/damage/DamageTypes.h"
#include <map>
#include <string>

// One value of a skill as a screen lists it.
struct SKillMagicDescription {
    std::string Name;
    int Value = 0;
    std::string szValue;
    emMagicDesType Type{};

    DESCRIBE(SKillMagicDescription, (), Name, Value, szValue, Type)
};

// The texts that describe a skill to the player: localised patterns, filled with the skill's own numbers. What can't be
// built gives a fixed error text in its place; nothing throws. SkillValueText.h has the language of the values.
struct SkillDescription {
    using EnchantSet = std::map<int, int>; // levels by enchantment id
    using MagicInfo = Engine::OrderedMap<int, SKillMagicDescription>;

    static inline std::string skillValueColor = "#0096ff";
    static inline std::string noneValueColor = "#AAAAAA"; // of the other levels in an overview

    static std::string GetName(int SkillId);
    // Below level 1 these return how to unlock the skill, or with `bForce` the pattern without values. The first uses
    // the level's own pattern, the others that of level 1.
    static std::string GetDescription(int SkillId, int Level, const EnchantSet& Enchants = {}, bool bForce = false,
                                      std::optional<std::string> valueColor = {});
    static std::string GetDescriptionSum(int SkillId, int Level, const EnchantSet& Enchants = {}, bool bForce = false,
                                         std::optional<std::string> valueColor = {});
    static std::string GetDescriptionByLevel(int SkillId, int Level, const EnchantSet& Enchants = {},
                                             bool bForce = false);
    // Shows each value beside its value at `nEndLevel`.
    static std::string PreviewSkillDescription(int SkillId, int Level, int nEndLevel, const EnchantSet& Enchants = {});
    // Shows each value at every level up to `nEndLevel`.
    static std::string PreviewSkillDescriptionSum(int SkillId, int Level, int nEndLevel,
                                                  const EnchantSet& Enchants = {});

    // Always returns an empty string.
    static std::string GetSkillDescByLevel(int skillId, int skillLevel) { return {}; }

    // Returns the first value of the description as a whole number.
    static int GetDescValue(int SkillId, int Level);
    // Returns the shown values by attribute id, plus the value's position × 2^24; nothing for an unknown skill.
    static std::optional<MagicInfo> GetSkillMagicInfo(int SkillId, int Level, const EnchantSet& Enchants = {});
    // Never shows a sign.
    static std::string MagicVal2String(emMagicDesType Type, int Val);

    static std::string GetSpstName(emSpecialState spst);
    static std::string GetSpstNameForEditor(emSpecialState spst);
    // One line for each of Body, Machine and Ghost.
    static std::vector<std::string> GetRestraintInfoATK(emAttributeType emType);
    static std::vector<std::string> GetRestraintInfoDefence(emAttributeType emType);

    DESCRIBE_CLASS(SkillDescription, ()) {
        MEMBERS(SkillDescription, skillValueColor, noneValueColor, GetName, GetSkillDescByLevel, GetDescValue,
                MagicVal2String, GetSpstName, GetSpstNameForEditor, GetRestraintInfoATK, GetRestraintInfoDefence)
        using Engine::Defaults;
        d.Member("GetDescription", &SkillDescription::GetDescription, Defaults(nullptr, false, nullptr));
        d.Member("GetDescriptionSum", &SkillDescription::GetDescriptionSum, Defaults(nullptr, false, nullptr));
        d.Member("GetDescriptionByLevel", &SkillDescription::GetDescriptionByLevel, Defaults(nullptr, false));
        d.Member("PreviewSkillDescription", &SkillDescription::PreviewSkillDescription, Defaults(nullptr));
        d.Member("PreviewSkillDescriptionSum", &SkillDescription::PreviewSkillDescriptionSum, Defaults(nullptr));
        d.Member("GetSkillMagicInfo", &SkillDescription::GetSkillMagicInfo, Defaults(nullptr));
    }
};
