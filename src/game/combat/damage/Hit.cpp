// What a skill does to one unit that it reaches: the launcher's half of a hit. TakeDamage.cpp has the target's.
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/Strike.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Skills.h"

namespace Game {
namespace {
using enum emAtcResult;

// Both units and the skill outlive it.
struct Impact {
    DamageCompent& launcher;
    DamageCompent& target;
    // Stays a shared_ptr because LandEffects hands it on to the target's buffs.
    const std::shared_ptr<FightSkillMagic>& skill;
    float damageRate = 1;
    int addCritRate = 0;
    std::optional<Engine::Vec3> direction;
    // False for the bystanders of a splash, which keeps a splash from setting off further ones.
    bool maySplash = true;

    emAtcResult Resolve() const;

  private:
    bool IsOnEnemy() const { return launcher.GetRelation(&target) == emCharacterRelation::Enemy; }

    bool Reaches() const;
    bool IsShrugged() const;
    bool Misses(const Strike& strike) const;
    emAtcResult DealDamage() const;
    emAtcResult HitWeaponShield(Strike& strike, bool isCritical) const;
    void LandEffects() const;
    void Splash() const;
};

emAtcResult Impact::Resolve() const {
    if (!Reaches()) return Unvalid;

    // The time limit starts before invincibility, dodging and shields are looked at, so a hit that
    // comes to nothing starts it too.
    if (const float seconds = skill->GetDamageTimeLimit(); seconds > 0)
        launcher.DicDamageTimeLimit[skill->SkillId][target.Index] = Engine::Time::Now() + seconds;

    if (IsShrugged()) {
        if (target.bInvincibleHint) target.Controller->AddIgnoreFloatingInfo(launcher.Controller);
        return Unvalid;
    }

    // A skill without magic_Weapon deals no damage here but counts as a hit, so that its effects
    // still land.
    const emAtcResult result = skill->Has(magic_Weapon) ? DealDamage() : Hit;
    // A miss and a hit on a weapon shield end here: no effects, no automatic skills and no splash.
    if (result != Hit && result != Crit) return result;

    LandEffects();
    launcher.Parts().caster.ShowCameraEffects(*skill->baseInfo, SkillCaster::Moment::Hit);
    launcher.DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_HIT, &target, skill->SkillId, &target);
    // The damage or an effect may have killed the target by now. A dead unit doesn't reply, but
    // the launcher's own automatic skills and the splash go ahead.
    if (target.IsAlive())
        target.DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_REPLY, &launcher, skill->SkillId, &launcher);
    if (maySplash) Splash();
    return result;
}

bool Impact::Reaches() const {
    // The number limit has to come last, because asking it also enters the target in the list.
    // Placed earlier, a dead or unrelated unit could use up the room of a valid one.
    return target.IsAlive() && !target.Controller->IsInSpawnState() &&
           launcher.CheckRelation(skill->SkillId, &target) &&
           launcher.CheckDamageNumLimit(skill->SkillId, target.Index, skill->Value(magic_DamageNumLimit));
}

// An invincible unit, or one that ignores the skill's group, takes nothing from its enemies.
bool Impact::IsShrugged() const {
    // Skills from friends pass, so an invincible unit can still be helped by its own side.
    if (!IsOnEnemy()) return false;
    if (target.Invincible() || DamageCompent::PauseInvincible) return true;
    return SchoolTools::DoRandom(launcher, target.Parts().skills.SumOf(skill->baseInfo->EnhanceGroup).IgnoreRate);
}

bool Impact::Misses(const Strike& strike) const {
    if (!IsOnEnemy()) return false;

    const DamageConfig& config = *DamageConfig::Instance;
    // Blindness and dodging are two separate rolls, and the second is made only if the first
    // didn't miss. Both draw from the launcher's random numbers, so changing their order changes
    // the rolls that follow.
    if (launcher.HasSpecialState(emSpecialState::Blind) && SchoolTools::DoRandom(launcher, config.BlindMissRate))
        return true;
    return SchoolTools::DoRandom(launcher,
                                 DamageFormula::DodgeChance(strike.attacker, strike.defender, config.MaxDodgeRate));
}

emAtcResult Impact::DealDamage() const {
    Strike strike(launcher, target, *skill, skill->GetWeaponDamagePower());
    // The rate replaces the one in the strike, while the critical chance is added to what the
    // launcher has. Both must be set before the rolls and the damage below read them.
    strike.attacker.damageRate = damageRate;
    strike.attacker.critRate += addCritRate;

    if (Misses(strike)) {
        target.Controller->AddMissFloatingInfo(launcher.Controller);
        return Miss;
    }

    // Rolled before the shield is looked at, because a shield takes critical hits as well.
    const bool isCritical =
        SchoolTools::DoRandom(launcher, DamageFormula::CritChance(strike.attacker, strike.defender));
    // Whether the shield covers the unit depends on where the launcher stands, so a hit from
    // another side goes on to the unit itself.
    if (target.weaponShieldInfo && target.Controller->HasWeaponShield(launcher.CurrPostion()))
        return HitWeaponShield(strike, isCritical);

    const emAtcResult result = isCritical ? Crit : Hit;
    target.DoTakeDamage(&launcher, skill->SkillId, result, strike.Damage(isCritical), launcher.myAttributeType,
                        /*serverCall=*/false, skill->baseInfo->DamageAnim, direction, strike.BreakDamage(),
                        skill->Level);
    // Only a hit on the unit itself charges energy; a miss or a weapon shield has returned before
    // this.
    if (launcher.skillEnergyInfo) launcher.skillEnergyInfo->HitCharge(skill->SkillId, 1);
    return result;
}

// The shield takes the whole hit, even its last one.
emAtcResult Impact::HitWeaponShield(Strike& strike, bool isCritical) const {
    WeaponShieldInfo& shield = *target.weaponShieldInfo;
    // Puts the shield's defence and attribute in place of the unit's, so it must come before the
    // damage is computed.
    strike.Against(shield.DefenceVal, shield.attributeType);

    const OnTakeDamageInfo info{.SkillId = skill->SkillId,
                                .Launcher = launcher.Controller,
                                .Damage = strike.Damage(isCritical),
                                .Result = isCritical ? Shield_Crit : Shield_Hit,
                                .attributeType = launcher.myAttributeType,
                                .weaponType = launcher.currWeaponType,
                                .monsterType = launcher.MonsterType,
                                .DamageDir = direction};
    // The info keeps the full damage even if the shield had less left: 400 against 100 points
    // reports 400 and leaves 0.
    shield.CurrentHp = std::max(shield.CurrentHp - info.Damage, 0);

    // MaxHp must be above zero here. The casts keep the division from rounding each partly damaged
    // shield down to 0.
    const float shareLeft = static_cast<float>(shield.CurrentHp) / static_cast<float>(shield.MaxHp);
    target.Controller->OnWeaponShieldTakeDamage(info, shareLeft);
    if (target.Controller) target.Controller->OnHurt(info.Result);
    return info.Result;
}

void Impact::LandEffects() const {
    if (target.IsAlive()) KNpcAttribModifyFunc::ApplyOnce(launcher, target, *skill);
    // Tested again because the effects just applied may have killed the target, and a dead unit
    // gets no buff.
    if (target.IsAlive() && skill->Has(magic_Statetime)) target.Parts().buffs.Add(skill, launcher, /*isInit=*/false);
}

void Impact::Splash() const {
    const KMagicAttrib* splash = skill->Find(magic_Splash);
    if (!splash || !target.Controller) return;

    // A list of its own for each call, so a search made by a skill that a bystander sets off can't
    // overwrite this one while the loop runs.
    ScratchComs bystanders;
    launcher.FindPawnBySphere(*bystanders, target.CurrPostion(), SchoolTools::Int2Distance(splash->At(0)));

    // Multiplies the rate of this hit, so a splash of 0.5 from a hit at 0.8 strikes at 0.4.
    const float rate = damageRate * SchoolTools::Int2Rate(splash->At(1));
    // The sphere is centred on the target, which has had its hit and is skipped. Each bystander
    // goes through the whole of Resolve, with its own relation check, dodge, critical roll and
    // shield.
    for (const auto& bystander : *bystanders)
        if (bystander.get() != &target)
            Impact{launcher, *bystander, skill, rate, addCritRate, direction, /*maySplash=*/false}.Resolve();
}
} // namespace

emAtcResult DamageCompent::CastDamageSkill(int SkillId, int Level, DamageCompent* Target, float DamageRate,
                                           int addCritRate, std::optional<Vec3> damageDir) {
    const auto skill = Target ? GetSkillMagic(SkillId, Level) : nullptr;
    if (!skill) return Unvalid;

    // These two pointers keep both units alive until Resolve returns, even if the hit removes one
    // of them from the fight.
    const auto launcher = shared_from_this();
    const auto target = Target->shared_from_this();
    return Impact{*launcher, *target, skill, DamageRate, addCritRate, damageDir}.Resolve();
}

bool DamageCompent::CheckDamageNumLimit(int SkillId, int HitIndex, int NumLimit) {
    // A limit below 1 means no limit, and then nothing is recorded. The lists belong to the
    // launcher, one for each skill.
    return NumLimit < 1 || parts->hitLimits[SkillId].Admit(HitIndex, NumLimit, Engine::Time::Now());
}
} // namespace Game
