#pragma once

// What a hit is worth, from plain numbers; docs/combat.md has the formula in words. Peers compare the results, so the
// factors are multiplied in a fixed order. No factor goes below 0.
namespace Game::DamageFormula {
inline constexpr int MaxDamage = 2'000'000'000;

struct Attacker {
    int attack = 0;
    float power = 1; // the skill's

    // Factors on what is dealt
    float damageRate = 1; // of this one hit: a bullet's growth, a mine's wait, a splash
    float atkRateOther = 1;
    float atkRateWeapon = 1;
    float selfBuffRate = 1;
    float groupRate = 1;
    float weakRate = 1;
    float suppressRate = 1;
    float robotRate = 1;

    int critRate = 0; // thousandths
    float critDamage = 1;
    float hitRate = 0; // taken off the chance to dodge

    float addRestraint = 0;
    float runeRestraint = 0; // counts only where her attribute beats the target's

    // Factors on break damage
    float weaponBreakRate = 0;
    float cardBreakRate = 1;
    float addBreakRate = 0; // added to 1
    float breakSuppressRate = 1;
};

struct Defender {
    int defence = 0;

    // Factors on what is taken
    float takeDamageRate = 1;
    float minusDamageRate = 0; // this and the other shares are taken from 1
    float selfBuffRate = 1;
    float groupDefenceRate = 0;
    float fragileRate = 1;
    float breakReduce = 0;
    float suppressRate = 1;
    int minusUltDamage = 0;

    int dodgeRate = 0;    // thousandths
    int antiCritRate = 0; // thousandths
    float antiCritDamage = 0;
    float antiRestraint = 0;
};

// Both return thousandths.
int DodgeChance(const Attacker& attacker, const Defender& defender, int maxDodgeRate);
int CritChance(const Attacker& attacker, const Defender& defender);

// Returns from 1 to MaxDamage. `restraint` is the table's rate between the two attributes.
int Damage(const Attacker& attacker, const Defender& defender, float restraint, bool isCritical);

// `breakRate` is the factor that all gauges share.
float BreakDamage(const Attacker& attacker, float breakRate);
} // namespace Game::DamageFormula
