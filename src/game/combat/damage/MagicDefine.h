#pragma once
#include <string_view>
#include <vector>

namespace Game {
// Defines the enumeration and keeps its source text, from which MagicDefine learns the names.
#define DEFINE_MAGIC_ATTRIBUTES(...)                                                                                   \
    enum MagicAttributeType : int { __VA_ARGS__ };                                                                     \
    inline constexpr std::string_view MagicAttributeSource = #__VA_ARGS__;

// What skills are made of. Tables name an attribute without "magic_"; docs/combat.md explains the values of each.
// clang-format off
DEFINE_MAGIC_ATTRIBUTES(
    // Damage over time
    magic_DOT_Bleeding = 3, magic_DOT_Burning = 4, magic_DOT_Poisoning = 5, magic_DOT_Pollute = 7,

    // A unit's numbers
    magic_AddOneRestraint = 11, magic_AntiOneRestraint = 12, magic_AddDamage_r = 19, magic_AddAntiCritRate = 20,
    magic_AntiCritDamage = 21, magic_AddCritRate = 22, magic_AddCritDamage = 25, magic_AddHpRecover1 = 36,
    magic_AddHpRecover10 = 37, magic_AddHPMaxVal = 40, magic_AddHPMaxVal_r = 41, magic_AddHPMaxVal_ult = 42,
    magic_AddMoveSpeedRate = 43, magic_AddDodgeRate = 50, magic_AddMaxAmmo = 51, magic_AddTreatment = 55,
    magic_RecoverHP = 297,

    // Further skills
    magic_ChangeWeaponSkill = 122, magic_AutoSkill = 163, magic_AutoSkill2 = 164, magic_AutoSkill3 = 165,
    magic_AddAura = 175, magic_Enchant = 179, magic_SpecialEnchant = 180, magic_SpiritLink = 202,
    magic_AutoBuffByEvEn = 206,

    // How a skill is cast, hits and lasts
    magic_Superposition = 0, magic_Statetime = 260, magic_CastLimit_TeamAttribute = 287,
    magic_CastLimit_TeamWeapon = 288, magic_CastLimit_TeamGirl = 289, magic_CastLimit_TeamClass = 293,
    magic_BulletScatter = 314, magic_MultiAttack = 315, magic_SubSkillList = 316, magic_DamageTimeLimit = 320,
    magic_RangeHitNearest = 363, magic_DamageAnimTime = 367, magic_RepeatDamageReduce = 392, magic_Weapon = 397,

    // Read by bullets
    magic_SetBulletMaxHitCount = 134, magic_SetBulletRandomVel = 135, magic_DetonateBullet = 216,
    magic_UserSkillEffect = 253, magic_PieringBullet = 322, magic_PieringBulletAddCrit = 323, magic_BlackBullet = 324,
    magic_GrowBullet = 325, magic_BulletRepel = 329, magic_RepelDistance = 330, magic_AddBulletLifeTime = 353,
    magic_AddBulletSize = 354, magic_SetEnergyShieldHP = 356, magic_ExplodeBlackBullet = 358,
    magic_CustomMoveSpeed = 362, magic_SubBulletInfo = 364, magic_LimitSubBulletInfo = 365,
    magic_SetBulletSizeByTime = 372, magic_BulletReflect = 376, magic_BulletCustomSpeedRate = 377,
    magic_BulletEffectDelay = 378, magic_BulletDesSkillAngelOffset = 379, magic_BulletRandomAngelOffset = 380,
    magic_DefendBullet = 384, magic_LookAtNearestTarget = 387, magic_BulletThroughWall = 388,
    magic_CheckBulletDestroySkill = 390, magic_RoundBullet = 394,

    // A weapon's own numbers
    magic_AddBulletLimitNum = 194, magic_Weapon_AddDodgeRate = 402, magic_Weapon_AddAntiCritRate,
    magic_Weapon_AntiCritDamage, magic_Weapon_AddMaxAmmo, magic_Weapon_SetStorageTime, magic_Weapon_MinusStorageRate,
    magic_Weapon_MinusPrepareTime, magic_Weapon_AddAmmoByMove, magic_Weapon_AddAtkValue, magic_Weapon_AddAtkRate,
    magic_Weapon_AddHpValue, magic_Weapon_AddHpRate, magic_Weapon_AddHeatReduceRate, magic_Weapon_AddMeleeSpeed,
    magic_Weapon_MinusPunishTime,

    // No file and no peer knows the numbers from here on. First the special states, in the order of emSpecialState.
    magic_Frozen = 1000, magic_Paralysis, magic_Stun, magic_Lock, magic_Chaos, magic_Blind, magic_Weak, magic_Fragile,
    magic_Slow, magic_ForbiddenHP, magic_ForbiddenSkill, magic_Overload, magic_ForbiddenWeapon,

    // Read from the skill
    magic_SkillCD, magic_Penetrate, magic_Splash, magic_DamageNumLimit, magic_EndOnDeath, magic_EndOnChangeWeapon,
    magic_PlacedBulletLimit,

    // Once, when the skill lands
    magic_DOT_Emp, magic_AddShield, magic_EraseLineBullet, magic_FrozenBullet, magic_AddSkillEnergy,
    magic_ReduceSkillCD, magic_AddAmmo, magic_RecoverBreak, magic_Dispel, magic_Voodoo,

    // While a buff or an item lasts
    magic_AddATKBySelfBuff, magic_MinusDamBySelfBuff, magic_ChangeMaterial, magic_ChangeAmientEmissive,
    magic_ChangeWeapon, magic_ChangeSkillEnergeRate, magic_MinusEvadeRecoverRate, magic_GirlMerge,
    magic_AddShieldPackageRate, magic_AddShieldMax, magic_AddSingleShieldMax, magic_AddSkillEnergyMax,
    magic_ChangePriorityAttackCamp, magic_AddDropHpRate, magic_AnimatorMagicVal1, magic_AnimatorMagicVal2,
    magic_AnimatorMagicVal3, magic_Invincible, magic_Immortal, magic_Link, magic_WeaponShield, magic_GroupEnhance,
    magic_MineDamageByTime, magic_MinusTacticalSkillCD, magic_SubAutoSkillCD,

    // Each changes the field of UnitStats with its name
    magic_AtkAddVal, magic_AtkAddSpeedRate, magic_DefenceValue, magic_TakeDamageRate, magic_MinusDamageRate,
    magic_minusUltDamage, magic_addBreakRate, magic_AmmoPackageRate, magic_HpPackageRate, magic_dropHpPro,
    magic_killMonsterRanSr, magic_wpnFireSeepR, magic_evadeRecoverRate, magic_shieldRecoverRate,
    magic_shieldRecoverRate_Ex, magic_recoverBulletTimeDiff, magic_notCostAmmoRate, magic_extraAmmoCostRate,
    magic_AddBulletPiering, magic_addRepel, magic_antiRepel, magic_ignoreRepelRate, magic_antiBbDrag,
    magic_addTauntHpRate, magic_WpTypeBulletLifeRateMagic, magic_WpTypeBulletSpeedRateMagic, magic_bUnlimitAmmo,
    magic_bIgnoreTaunt, magic_bReboundBullet, magic_IgnoreMoveBullet, magic_NoEvade)
// clang-format on
#undef DEFINE_MAGIC_ATTRIBUTES

// One attribute of a skill at one level.
struct KMagicAttrib {
    int AttribType = 0; // a MagicAttributeType
    std::vector<int> Values;

    // Returns the value at that position, or `otherwise` if there are fewer.
    int At(std::size_t index, int otherwise = 0) const { return index < Values.size() ? Values[index] : otherwise; }
};

// The names of the magic attributes.
class MagicDefine {
  public:
    struct Entry {
        int id;
        std::string_view name;
    };

    static const MagicDefine& Instance();

    // Returns -1 for an unknown name.
    int GetIdFormString(std::string_view MagicName) const;
    // Returns an empty string for an unknown id.
    std::string_view GetStringFromId(int ID) const;

    const std::vector<Entry>& All() const { return entries; }

  private:
    MagicDefine();

    std::vector<Entry> entries;
};
} // namespace Game
