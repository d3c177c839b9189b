#pragma once
#include "game/combat/skills/DamageConfig.h"

struct MagicDescription;

// The values that a skill's description names. An expression reads "head.rest":
//
//     Weapon.1            the attribute's first value; "&50" adds to it, ".MAX" multiplies it by the most stacks
//     SKILL.CD            the cool-down
//     AUTOSKILL.RATE      a column of the skill's automatic skill, or an expression on the skill that it casts
//     SUBSKILLLIST.2.…    an expression on the second sub-skill
//     ENCHANT.1.Stun.2    what the first entry of its enchantment does to that value; SPECIALENCHANT likewise
//     1006.…              an expression on that skill
namespace Game::SkillValueText {
// Returns the value as the player reads it, or a fixed error text. `magic` may be null.
std::string GetValue(const FightSkillMagic* magic, std::string_view expression, int level, const EnchantSet& enchants);

// Returns how an attribute is shown; null if it isn't.
std::shared_ptr<MagicDescription> DescriptionOf(std::string_view magicName);

// Returns the type of one value. A type such as IntOrRate is decided by the value before it.
emMagicDesType MagicValType(std::span<const emMagicDesType> TypeArr, std::span<const int> Vals, int Index);
} // namespace Game::SkillValueText
