// The lasting attributes that change a unit's own numbers.
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/units/SchoolBaseController.h"

namespace Game {
namespace {
// Changes a field in the way that its type asks for: a whole number by V0, a float by V0 thousandths, an array's entry
// V0 by V1 thousandths. A flag is set while any holder is left.
template <auto field>
void Change(const MagicUse& use) {
    // Binding by reference makes the changes land in the unit's own field, and its type picks the
    // branch below.
    auto& value = use.target.*field;
    using Value = std::remove_reference_t<decltype(value)>;

    // The choice is made at compile time, so a field needs to support only its own branch; a float
    // has no Has(). V0 = 250 adds 250 to an int but 0.25 to a float. For an array V0 is the key,
    // and a key that it doesn't have changes nothing.
    if constexpr (std::is_same_v<Value, bool>)
        value = use.Hold();
    else if constexpr (std::is_same_v<Value, int>)
        value += use.Change(0);
    else if constexpr (std::is_same_v<Value, float>)
        use.AddRate(value, use.Change(0));
    else if (value.Has(use.Plain(0)))
        use.AddRate(value.at(use.Plain(0)), use.Change(1));
}

void AddDamageRate(const MagicUse& use) {
    // The rate is the second value if there is one, otherwise the first: {300} gives 300, and {5,
    // 300} gives 300 as well.
    const std::size_t position = use.attribute.Values.size() > 1 ? 1 : 0;
    // Bonuses from items and from other sources are summed in separate fields, so an end must come
    // with the same isFromItem as its start.
    use.AddRate(use.isFromItem ? use.target.AtkRateWeapon : use.target.AtkRateOther, use.Change(position));
}

// The controller is handed the new total, not the difference. Without a controller the total is
// still kept on the unit, so that the start and the end of a buff balance.
void AddMaxAmmo(const MagicUse& use) {
    use.target.maxAmmoRate += use.Change(0);
    if (use.target.Controller) use.target.Controller->SetAmmoRate(use.target.maxAmmoRate);
}

// The controller is told only after the sum has changed, as the call passes no value along.
void AddAttackSpeed(const MagicUse& use) {
    use.target.AtkAddSpeedRate += use.Change(0);
    if (use.target.Controller) use.target.Controller->OnChangeAtkSpeed();
}

// A count instead of a flag: when two such buffs overlap and one ends, 1 is left and the other
// still holds.
void Invincible(const MagicUse& use) { use.target.numShield += use.isEnd ? -1 : 1; }

// Has a sum of its own beside the one for ten seconds, so buffs of both kinds can run together
// without mixing.
void AddHpRecover1(const MagicUse& use) { use.target.Parts().regeneration.everySecond += use.Change(0); }

void AddHpRecover10(const MagicUse& use) { use.target.Parts().regeneration.everyTenSeconds += use.Change(0); }

// The bonus is filed under the skill and V0, with V1 as the amount. MinusDamBySelfBuff looks its
// entry up by the same pair, so a skill with both attributes and the same V0 asks for the same
// one.
void AddATKBySelfBuff(const MagicUse& use) {
    use.target.GetChangeDamageBySelfBuffInfo(use.skill.SkillId, use.Plain(0)).addAtk += use.Change(1);
}

void MinusDamBySelfBuff(const MagicUse& use) {
    // Must stay a reference; the additions to a copy would be lost.
    ChangeDamageBySelfBuffInfo& bonus = use.target.GetChangeDamageBySelfBuffInfo(use.skill.SkillId, use.Plain(0));
    bonus.minusDamage += use.Change(1);
    bonus.minusDamage_max += use.Change(2);
}

// Damage and cap are each summed over the buffs: one with 10 and 100 and another with 20 and 50
// make 30 each second with a cap of 150.
void MineDamageByTime(const MagicUse& use) {
    use.target.mineDamagePerSecond += use.Change(0);
    use.target.mineDamageCap += use.Change(1);
}

// clang-format off
#define FIELD(name) {magic_##name, Change<&UnitStats::name>}
// clang-format on

constexpr KNpcAttribModifyFunc::Handler NumberAttributes[] = {
    {magic_AddOneRestraint, Change<&UnitStats::addRestraint>},
    {magic_AntiOneRestraint, Change<&UnitStats::antiRestraint>},
    {magic_AddAntiCritRate, Change<&UnitStats::antiCritRate>},
    {magic_Weapon_AddAntiCritRate, Change<&UnitStats::antiCritRate>},
    {magic_AntiCritDamage, Change<&UnitStats::antiCritDamage>},
    {magic_Weapon_AntiCritDamage, Change<&UnitStats::antiCritDamage>},
    {magic_AddDodgeRate, Change<&UnitStats::dodgeRate>},
    {magic_Weapon_AddDodgeRate, Change<&UnitStats::dodgeRate>},
    {magic_AddCritRate, Change<&UnitStats::critRate>},
    {magic_AddCritDamage, Change<&UnitStats::critDamageRate>},
    {magic_AddTreatment, Change<&UnitStats::addTreatmentRate>},
    {magic_AddHPMaxVal, Change<&UnitStats::BaseHitPoint>},
    {magic_AddHPMaxVal_r, Change<&UnitStats::HitPointRate>},
    {magic_AddHPMaxVal_ult, Change<&UnitStats::AddUltHitPoint>},
    {magic_AddDamage_r, AddDamageRate},
    {magic_AddMoveSpeedRate, Change<&UnitStats::SeepRate>},
    {magic_AddMaxAmmo, AddMaxAmmo},
    {magic_AtkAddSpeedRate, AddAttackSpeed},
    {magic_Invincible, Invincible},
    {magic_AddHpRecover1, AddHpRecover1},
    {magic_AddHpRecover10, AddHpRecover10},
    {magic_AddATKBySelfBuff, AddATKBySelfBuff},
    {magic_MinusDamBySelfBuff, MinusDamBySelfBuff},
    {magic_MineDamageByTime, MineDamageByTime},
    FIELD(AtkAddVal),
    FIELD(DefenceValue),
    FIELD(TakeDamageRate),
    FIELD(MinusDamageRate),
    FIELD(minusUltDamage),
    FIELD(addBreakRate),
    FIELD(AmmoPackageRate),
    FIELD(HpPackageRate),
    FIELD(dropHpPro),
    FIELD(killMonsterRanSr),
    FIELD(wpnFireSeepR),
    FIELD(evadeRecoverRate),
    FIELD(shieldRecoverRate),
    FIELD(shieldRecoverRate_Ex),
    FIELD(recoverBulletTimeDiff),
    FIELD(notCostAmmoRate),
    FIELD(extraAmmoCostRate),
    FIELD(AddBulletPiering),
    FIELD(addRepel),
    FIELD(antiRepel),
    FIELD(ignoreRepelRate),
    FIELD(antiBbDrag),
    FIELD(addTauntHpRate),
    FIELD(WpTypeBulletLifeRateMagic),
    FIELD(WpTypeBulletSpeedRateMagic),
    FIELD(bUnlimitAmmo),
    FIELD(bIgnoreTaunt),
    FIELD(bReboundBullet),
    FIELD(IgnoreMoveBullet),
    FIELD(NoEvade),
};
} // namespace

// The table has static storage, so the span stays valid. Several rows may lead to one field, as
// the plain and the Weapon_ kind of antiCritRate do; their amounts then add up there.
std::span<const KNpcAttribModifyFunc::Handler> KNpcAttribModifyFunc::NumberHandlers() { return NumberAttributes; }
} // namespace Game
