/*
 * Checks the damage arithmetic on bare numbers, with no units or scene, so that a wrong factor
 * shows apart from the rest of a hit.
 */
#include "game/combat/damage/DamageFormula.h"
#include <gtest/gtest.h>

using namespace Game::DamageFormula;

TEST(DamageFormulaTest, MultipliesEveryFactor) {
    // Fields that a row leaves out keep their defaults. With runes, 0.3 + 0.2 gives 1.5 times 100;
    // at -0.3 the rune doesn't count and 70 is left. Two factors below zero must not cancel out
    // into a positive 100, so that row expects 1.
    const struct {
        const char* what;
        Attacker attacker;
        Defender defender;
        float restraint;
        bool isCritical;
        int damage;
    } cases[] = {
        {"plain", {.attack = 1000, .power = 0.5f}, {.defence = 250}, 0, false, 400},
        {"critical", {.attack = 100, .critDamage = 2}, {.antiCritDamage = 0.5f}, 0, true, 150},
        {"a critical hit is no weaker", {.attack = 100}, {.antiCritDamage = 0.5f}, 0, true, 100},
        {"runes help the stronger", {.attack = 100, .runeRestraint = 0.2f}, {}, 0.3f, false, 150},
        {"but not the weaker", {.attack = 100, .runeRestraint = 0.2f}, {}, -0.3f, false, 70},
        {"restraint buffs", {.attack = 100, .addRestraint = 0.5f}, {.antiRestraint = 0.25f}, 0, false, 125},
        {"dealt",
         {.attack = 1, .damageRate = 2, .atkRateOther = 3, .atkRateWeapon = 5, .selfBuffRate = 7, .groupRate = 11},
         {},
         0,
         false,
         2310},
        {"taken",
         {.attack = 800},
         {.minusDamageRate = 0.5f, .groupDefenceRate = 0.5f, .breakReduce = 0.5f},
         0,
         false,
         100},
        {"flat cut", {.attack = 100}, {.minusUltDamage = 30}, 0, false, 70},
        {"two negative factors", {.attack = 100, .atkRateOther = -1}, {.minusDamageRate = 2}, 0, false, 1},
        {"the cap", {.attack = 2'000'000'000, .power = 1e20f}, {}, 0, false, MaxDamage},
    };

    for (const auto& each : cases)
        EXPECT_EQ(Damage(each.attacker, each.defender, each.restraint, each.isCritical), each.damage) << each.what;
}

TEST(DamageFormulaTest, GivesChancesAndBreakDamage) {
    // Dodge and critical chances are in thousandths, so a hit rate of 0.1 takes 100 off the 300.
    EXPECT_EQ(DodgeChance({.hitRate = 0.1f}, {.dodgeRate = 300}, 750), 200);
    EXPECT_EQ(DodgeChance({}, {.dodgeRate = 900}, 750), 750);
    EXPECT_EQ(CritChance({.critRate = 300}, {.antiCritRate = 100}), 200);
    // 0.5 * 2 * (1 + 0.5) * 3 is 4.5, which a factor of 100 turns into 450.
    EXPECT_FLOAT_EQ(BreakDamage({.power = 0.5f, .weaponBreakRate = 2, .addBreakRate = 0.5f}, 3), 450);
}
