/*
 * Turns the plain numbers of an attacker and a defender into dodge and crit chances, hit damage
 * and break damage, keeping no state between calls. Both damages go through Product, where the
 * order of factors matters because float rounding depends on it.
 */
#include "game/combat/damage/DamageFormula.h"
#include "game/combat/skills/SchoolTools.h"
#include <algorithm>

namespace Game::DamageFormula {
namespace {
constexpr float HalvingDefence = 1000; // halves the damage
constexpr float BreakPerPower = 100;

float Product(std::initializer_list<float> factors) {
    float product = 1;
    // Each factor is held at 0 by itself, as two negative ones would otherwise multiply to a
    // positive result.
    for (const float factor : factors) product *= std::max(factor, 0.0f);
    return product;
}

float Dealt(const Attacker& a) {
    return Product({a.damageRate, a.atkRateOther, a.atkRateWeapon, a.selfBuffRate, a.groupRate, a.weakRate,
                    a.suppressRate, a.robotRate});
}

float Taken(const Defender& d) {
    // Defence 3000 leaves 1000 / 4000, a quarter; negative defence counts as 0.
    const float armour = HalvingDefence / (HalvingDefence + static_cast<float>(std::max(d.defence, 0)));
    return Product({armour, d.takeDamageRate, 1 - d.minusDamageRate, d.selfBuffRate, 1 - d.groupDefenceRate,
                    d.fragileRate, 1 - d.breakReduce, d.suppressRate});
}

float Restraint(const Attacker& attacker, const Defender& defender, float rate) {
    return 1 + rate + attacker.addRestraint - defender.antiRestraint + (rate > 0 ? attacker.runeRestraint : 0);
}
} // namespace

int DodgeChance(const Attacker& attacker, const Defender& defender, int maxDodgeRate) {
    // hitRate is a fraction: 0.25 takes off 250 thousandths, so a dodgeRate of 300 leaves 50. Only
    // the top is capped; the result may be negative.
    return std::min(defender.dodgeRate - SchoolTools::FloorToInt(attacker.hitRate * 1000), maxDodgeRate);
}

int CritChance(const Attacker& attacker, const Defender& defender) { return attacker.critRate - defender.antiCritRate; }

int Damage(const Attacker& attacker, const Defender& defender, float restraint, bool isCritical) {
    const float critical = isCritical ? std::max(1.0f, attacker.critDamage - defender.antiCritDamage) : 1;
    const float damage = Product({static_cast<float>(attacker.attack), attacker.power, Dealt(attacker), critical,
                                  Restraint(attacker, defender, restraint), Taken(defender)});

    // The subtraction is done in 64 bits so that it can't overflow. A product of 120.7 less 150
    // gives -30, which becomes 1.
    const std::int64_t whole = std::int64_t{SchoolTools::FloorToInt(damage)} - defender.minusUltDamage;
    return static_cast<int>(std::clamp<std::int64_t>(whole, 1, MaxDamage));
}

float BreakDamage(const Attacker& attacker, float breakRate) {
    // Unlike Damage this has no minimum: a weaponBreakRate of 0 gives 0.
    return Product({attacker.power, BreakPerPower, attacker.weaponBreakRate, attacker.cardBreakRate,
                    1 + attacker.addBreakRate, attacker.breakSuppressRate, breakRate});
}
} // namespace Game::DamageFormula
