#pragma once
#include "engine/reflect/Type.h"
#include "game/config/records/Types.h"
#include <array>
#include <cstdint>

namespace Game {
// One number for each enumerator below `Count`. Any other enumerator has no entry of its own and reads `Neutral`.
template <class Enum, Enum Count, int Neutral>
struct RateByKind : std::array<float, static_cast<std::size_t>(Count)> {
    RateByKind() { this->fill(Neutral); }

    using std::array<float, static_cast<std::size_t>(Count)>::operator[];

    float operator[](Enum kind) const { return Has(static_cast<int>(kind)) ? this->at(std::size_t(kind)) : Neutral; }

    bool Has(int index) const { return index >= 0 && index < static_cast<int>(Count); }
};

// The plain numbers of a unit: what set-up, equipment and magic attributes write, and what the formula, bullets and
// screens read. A rate is in thousandths when it is an int, and a fraction or factor when it is a float.
struct UnitStats {
    // Hit points: the maximum is BaseHitPoint × HitPointRate + AddUltHitPoint.
    int BaseHitPoint = 0;
    float HitPointRate = 1;
    int AddUltHitPoint = 0;
    float addTreatmentRate = 0; // added to heals by skills

    // Attack
    int nAllWeaponDamage = 0;
    int AtkAddVal = 0;
    int AtkAddSpeedRate = 0;
    float AtkRateOther = 1;  // from buffs
    float AtkRateWeapon = 1; // from item skills
    int critRate = 0;
    float critDamageRate = 1;
    float weaponBreakRate = 0;
    float cardBreakRate = 1;
    float addBreakRate = 0;
    RateByKind<emAttributeType, emAttributeType::Amont, 0> addRestraint; // by the defender's attribute

    // Defence
    int DefenceValue = 0;
    int dodgeRate = 0;
    int antiCritRate = 0;
    float antiCritDamage = 0;
    float TakeDamageRate = 1;
    float MinusDamageRate = 0;
    int minusUltDamage = 0; // taken off the finished number
    int nInvincible = 0;    // a switch for developers and scripts; buffs count apart from it
    bool bInvincibleHint = true;
    int numShield = 0;                                                    // lasting invincible states
    RateByKind<emAttributeType, emAttributeType::Amont, 0> antiRestraint; // by the attacker's attribute

    // Runes
    int runeCritRate = 0;
    int runeDodgeRate = 0;
    float runeCritDamageRate = 0;
    float runeHitRate = 0;
    float runeRestrainRate = 0;
    float runeResistRate = 0;

    // Movement
    float baseSpeed = 0; // metres a second
    float SeepRate = 1;
    float wpnSeepRate = 1;
    float wpnFireSeepR = 1; // further factor while firing
    float bbSpeedRate = 1;  // the factor of a black hole that holds the unit
    int nInBlackBullet = 0; // steps for which it still counts as inside one
    float antiBbDrag = 0;
    float addRepel = 0;
    float antiRepel = 0;
    int ignoreRepelRate = 0;
    bool NoEvade = false;
    float evadeRecoverRate = 0;

    // Weapon and bullets
    int maxAmmoRate = 1000;
    float recoverBulletTimeDiff = 0;
    bool bUnlimitAmmo = false;
    int notCostAmmoRate = 0; // chance of a free shot
    float extraAmmoCostRate = 0;
    int AddBulletPiering = 0;
    RateByKind<emWeaponType, emWeaponType::Amont, 0> WpTypeBulletLifeRateMagic;
    RateByKind<emWeaponType, emWeaponType::Amont, 1> WpTypeBulletSpeedRateMagic;
    int mineDamagePerSecond = 0;
    int mineDamageCap = 0;
    bool bReboundBullet = false;
    bool IgnoreMoveBullet = false;
    bool bIgnoreTaunt = false;
    float addTauntHpRate = 0;

    // Skills
    float tacticalSkillCDRate = 1;
    float tacticalSkillCDMagicTime = 0; // seconds off the cool-down

    // Pick-ups and the squad's shield
    float AmmoPackageRate = 0;
    float HpPackageRate = 0;
    float dropHpPro = 0;
    float killMonsterRanSr = 1;
    float shieldRecoverRate = 0;
    float shieldRecoverRate_Ex = 0;

    bool operator==(const UnitStats&) const = default;

    DESCRIBE_CLASS(UnitStats, ()) {
        MEMBERS(UnitStats, BaseHitPoint, HitPointRate, AddUltHitPoint, addTreatmentRate, nAllWeaponDamage, AtkAddVal,
                AtkAddSpeedRate, AtkRateOther, AtkRateWeapon, critRate, critDamageRate, weaponBreakRate, cardBreakRate,
                addBreakRate, addRestraint, DefenceValue, dodgeRate, antiCritRate, antiCritDamage, TakeDamageRate,
                MinusDamageRate, minusUltDamage, nInvincible, bInvincibleHint, numShield, antiRestraint)
        MEMBERS(UnitStats, runeCritRate, runeDodgeRate, runeCritDamageRate, runeHitRate, runeRestrainRate,
                runeResistRate, baseSpeed, SeepRate, wpnSeepRate, wpnFireSeepR, bbSpeedRate, nInBlackBullet, antiBbDrag,
                addRepel, antiRepel, ignoreRepelRate, NoEvade, evadeRecoverRate)
        MEMBERS(UnitStats, maxAmmoRate, recoverBulletTimeDiff, bUnlimitAmmo, notCostAmmoRate, extraAmmoCostRate,
                AddBulletPiering, WpTypeBulletLifeRateMagic, WpTypeBulletSpeedRateMagic, mineDamagePerSecond,
                mineDamageCap, bReboundBullet, IgnoreMoveBullet, bIgnoreTaunt, addTauntHpRate, tacticalSkillCDRate,
                tacticalSkillCDMagicTime, AmmoPackageRate, HpPackageRate, dropHpPro, killMonsterRanSr,
                shieldRecoverRate, shieldRecoverRate_Ex)
    }
};
} // namespace Game

// Descriptions see the rates by kind as the arrays that they are.
template <class Enum, Enum Count, int Neutral>
struct Engine::ListTraits<Game::RateByKind<Enum, Count, Neutral>> {
    using Element = float;
    static constexpr bool fixed = true;
};
