/*
 * Gathers what two units bring to one blow and hands it to DamageFormula. The constructor fills
 * the attacker's numbers from the launcher and its skill, then the defender's from the target, and
 * lastly calls Against for defence and attribute. Against may be called again to aim the same blow
 * at something else the target carries; Damage and BreakDamage then work from the numbers as they
 * stand. Since the units' values are read at construction, a Strike doesn't notice buffs that come
 * later.
 */
#include "game/combat/damage/Strike.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
namespace {
using DamageFormula::Attacker;
using DamageFormula::Defender;

constexpr int MapWithoutRestraint = 999; // the first lesson

// Monsters alone can have elite skills, and the body must be a SchoolAICharacter; otherwise the
// answer is no.
bool IsEliteSkill(const DamageCompent& unit, int skillId) {
    if (!unit.IsMonster() || !unit.Controller) return false;

    const auto body = unit.Controller->baseCharacter().As<SchoolAICharacter>();
    return body && std::ranges::count(body->GetEliteSkills(), skillId) > 0;
}

// Completes what AttackerOf has begun. A skill of the weapon gets more power from the weapon's
// parts, while any other gets more attack by the weapon's level, with level 1 standing in for a
// missing weapon.
void AddGirlNumbers(Attacker& attacker, const DamageCompent& girl, const PlayerFightingData& data, int skillId) {
    const DamageConfig& config = *DamageConfig::Instance;
    if (girl.IsSourceWeaponSkill(skillId)) {
        if (girl.weapon) attacker.power *= 1 + girl.weapon->GetPartsAttack();
    } else {
        attacker.attack += config.GetGirlSkillBaseDamage(girl.weapon ? girl.weapon->Level() : 1);
        // Replaces the value set before, so the rune's share is not counted twice. The configured
        // rate is a floor for her own, and the rune comes on top: with 1.2 of her own, 1.5
        // configured and 0.1 from the rune, the result is 1.6.
        attacker.critDamage = std::max(girl.critDamageRate, config.CritDamageRate()) + girl.runeCritDamageRate;
    }

    attacker.suppressRate = data.playerDamageAddRate;
    attacker.weaponBreakRate = girl.weaponBreakRate;
    attacker.cardBreakRate = girl.cardBreakRate;
    attacker.addBreakRate = girl.addBreakRate;
    attacker.breakSuppressRate = SingleFighting::CloseLevelSuppress ? 1 : data.breakDamageAddRate;

    // Only under isEC is the player looked up; elsewhere robotRate keeps its default.
    const auto player = Online::FightConfig::isEC() ? girl.roomPlayer.lock() : nullptr;
    if (player && player->isRobot) attacker.robotRate = player->DpsRate;
}

Attacker AttackerOf(const DamageCompent& unit, const FightSkillMagic& skill, float power) {
    const DamageConfig& config = *DamageConfig::Instance;
    Attacker attacker{
        .attack = unit.nAllWeaponDamage + unit.AtkAddVal,
        .power = power,
        .atkRateOther = unit.AtkRateOther,
        .atkRateWeapon = unit.AtkRateWeapon,
        .selfBuffRate = unit.GetAddATKBySelfBuff(),
        .groupRate = 1 + unit.Parts().skills.SumOf(skill.baseInfo->EnhanceGroup).AttackRate,
        .weakRate = unit.HasSpecialState(emSpecialState::Weak) ? config.WeakAtkRate : 1,
        .critRate = unit.critRate + unit.runeCritRate,
        .critDamage = unit.critDamageRate + unit.runeCritDamageRate,
        .hitRate = unit.runeHitRate,
        .runeRestraint = unit.runeRestrainRate,
    };

    // Fight data marks a girl. A unit without it may still be a monster with an elite skill, whose
    // configured attack takes the place of its own, but only if it is above 0.
    if (const auto data = unit.Parts().fightData.lock()) {
        AddGirlNumbers(attacker, unit, *data, skill.SkillId);
    } else if (IsEliteSkill(unit, skill.SkillId)) {
        const int eliteAttack = config.GetEliteSkillBaseDamage(unit.strengthLevel);
        if (eliteAttack > 0) attacker.attack = eliteAttack;
    }
    return attacker;
}

// Leaves `defence` to Against, which the constructor calls next.
Defender DefenderOf(const DamageCompent& unit, const DamageCompent& launcher, const FightSkillMagic& skill) {
    // These are the target's own enhancements for the group of the skill that strikes it.
    const GroupEnhance group = unit.Parts().skills.SumOf(skill.baseInfo->EnhanceGroup);
    // The level suppression counts only when a monster strikes a girl; in every other case the
    // rate is 1.
    const auto girl = launcher.IsMonster() ? unit.Parts().fightData.lock() : nullptr;
    return {
        .takeDamageRate = unit.TakeDamageRate,
        .minusDamageRate = unit.MinusDamageRate,
        .selfBuffRate = unit.GetDamageBySelfBuff(),
        .groupDefenceRate = group.DefenceRate,
        .fragileRate = unit.HasSpecialState(emSpecialState::Fragile) ? DamageConfig::Instance->FragileGethitRate : 1,
        .breakReduce = unit.breakState && unit.breakState->currBreak > 0 ? BreakState::DamageReduce : 0,
        .suppressRate = girl ? girl->monsterDamageAddRate : 1,
        .minusUltDamage = unit.minusUltDamage,
        .dodgeRate = unit.dodgeRate + unit.runeDodgeRate + group.DodgeRate,
        .antiCritRate = unit.antiCritRate,
        .antiCritDamage = unit.antiCritDamage,
        .antiRestraint = unit.antiRestraint[launcher.myAttributeType],
    };
}
} // namespace

// Keeps references to both units, so they must outlive the Strike. The skill is only read here.
Strike::Strike(const DamageCompent& launcher, const DamageCompent& target, const FightSkillMagic& skill, float power)
    : attacker(AttackerOf(launcher, skill, power)), defender(DefenderOf(target, launcher, skill)), launcher(launcher),
      target(target) {
    Against(target.DefenceValue, target.myAttributeType);
}

void Strike::Against(int defence, emAttributeType attribute) {
    defender.defence = defence;
    // The launcher's bonus is looked up by the attribute that is struck, so it has to change along
    // with the defence.
    attacker.addRestraint = launcher.addRestraint[attribute];

    // On this map the attributes give no advantage or penalty: the restraint is 0 whatever the two
    // are.
    const bool counts = Map::id() != MapWithoutRestraint;
    restraint = counts ? DamageConfig::Instance->GetDamageRate(launcher.myAttributeType, attribute) : 0;
}

int Strike::Damage(bool isCritical) const {
    // Destructibles skip the formula: only the weapon type counts, a critical hit changes nothing,
    // and at least 1 is dealt so that they can always be broken.
    if (target.IsDestructible())
        return std::max(DamageConfig::Instance->GetDestructibleDamage(launcher.currWeaponType), 1);
    return DamageFormula::Damage(attacker, defender, restraint, isCritical);
}

// Takes only the attacker's numbers, so the target's defence and an earlier Against make no
// difference.
float Strike::BreakDamage() const { return DamageFormula::BreakDamage(attacker, BreakState::BreakRate); }
} // namespace Game
