// How a unit loses hit points: the target's half of a hit. Hit.cpp has the launcher's.
#include "core/Capped.h"
#include "game/combat/bullets/PlacedBullets.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Skills.h"
#include "game/fight/results/Kills.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
namespace {
// A whole of 0 gives a share of 0 instead of a division by zero.
float ShareOf(int part, int whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0; }

// Returns the skill as its launcher has it; null for damage that no skill of the tables deals.
std::shared_ptr<FightSkillMagic> SkillOf(DamageCompent* launcher, int skillId, int level) {
    if (skillId < 1) return nullptr;
    return launcher ? launcher->GetSkillMagic(skillId, level) : DamageConfig::Instance->GetSkillMagic(skillId, level);
}

// Returns what is left after the energy shields, the last entered first. Shields that are gone are forgotten.
int PassEnergyShields(DamageCompent& unit, int damage) {
    std::vector<int>& keys = unit.LisEnergyShieldIndex;
    // Walks from the end, so that erasing a place leaves the ones still to visit where they are.
    // Stops as soon as nothing is left of the damage.
    for (std::size_t place = keys.size(); place-- > 0 && damage > 0;) {
        // With three keys, the shield at place 2 may take two entries off as it ends. One key is
        // left, so place 1 no longer exists and is skipped.
        if (place >= keys.size()) continue; // a shield that ends takes itself off the list

        if (const auto shield = SchoolBulletBase::FindInBulletList(keys[place]).As<SchoolEnergyShieldBullet>())
            damage = shield->TakeDamage(damage);
        else
            keys.erase(keys.begin() + static_cast<std::ptrdiff_t>(place));
    }
    return damage;
}

// Moves what the squad's shield takes from `Damage` to `ShieldDamage`.
void PassSquadShield(TeamFighting& squad, OnTakeDamageInfo& info, int penetration) {
    // Pollution goes past the shield straight to the hit points.
    if (squad.currShield() < 1 || info.Result == emAtcResult::Dot_Pollute) return;

    const float piercing = Engine::Clamp01(SchoolTools::Int2Rate(penetration));
    // Of 100 damage with a quarter piercing, 75 can be stopped. A shield of 50.6 takes 50 of them,
    // and the other 50 go on to the hit points.
    const int stoppable = info.Damage - SchoolTools::FloorToInt(static_cast<float>(info.Damage) * piercing);
    info.ShieldDamage = std::min(stoppable, Engine::Floor(squad.currShield()));
    if (info.ShieldDamage < 1) return;

    // Only whole points are taken, so a shield that could not stop everything is set to 0;
    // otherwise the 0.6 of the example would stay behind as a shield.
    const bool isEmptied = stoppable > info.ShieldDamage;
    info.Damage -= info.ShieldDamage;
    squad.SetCurrShield(isEmptied ? 0 : squad.currShield() - static_cast<float>(info.ShieldDamage));
    squad.ChangeShieldRateByDamage();
    UI_FightProxy::ShieldShake(&squad, ShareOf(info.ShieldDamage, squad.maxShield));
}

void ShowGirlHurt(const DamageCompent& girl, const TeamFighting& squad, int damage) {
    // The bar shakes only when hit points were struck, but the squad's state is checked after each
    // wound, even one that the shield took whole.
    if (damage > 0 && girl.PlayerController->member)
        UI_FightProxy::HpShake(&squad, girl.PlayerController->member->GetIdInTeam(),
                               ShareOf(damage, girl.MaxHitPoint()));
    LevelSound::Ins().CheckTeamHp(girl.PlayerController);
}

// The attacker's squad gains the monster's energy in step with the hit points that it takes.
void DrainEnergy(const DamageCompent& monster, DamageCompent& attacker, int lostHitPoints) {
    const int energy = monster.Parts().containingEnergy;
    const auto squad = energy > 0 ? attacker.team.lock() : nullptr;
    if (!squad) return;

    // The cache keeps the fractions between hits. A monster with 10 energy and 1000 hit points
    // that loses 150 yields 1.5: one point is paid out now and 0.5 waits for the next hit.
    squad->MagicEnergyCache += static_cast<float>(energy) * ShareOf(lostHitPoints, monster.MaxHitPoint());
    const int whole = SchoolTools::FloorToInt(squad->MagicEnergyCache);
    if (whole < 1) return;

    squad->MagicEnergyCache -= static_cast<float>(whole);
    attacker.AddSkillEnergy(whole, 0);
}

void CreditDamage(const DamageCompent& target, DamageCompent& launcher, int lostHitPoints) {
    // The damage record is kept only under isEC and leaves out destructibles; the energy is
    // drained in every mode.
    if (Online::FightConfig::isEC() && launcher.PlayerController && !target.IsDestructible())
        launcher.PlayerController->RecordAddTotalDamage(lostHitPoints);
    DrainEnergy(target, launcher, lostHitPoints);
}

void CountKill(const DamageCompent& victim, const DamageCompent* killer) {
    if (victim.PlayerController) LevelSound::Ins().GirlDefeat(victim.PlayerController);
    // A girl's defeat is announced whoever caused it, but from here on only monsters killed by a
    // girl count.
    if (!victim.IsMonster() || !killer || !killer->PlayerController) return;

    if (Kills::IsElite(victim.MonsterType)) LevelAchieve::KillElite();
    if (victim.MonsterType == emMonsterType::Boss) LevelAchieve::KillBoss();
    // Elites and bosses count here as well, on top of their own counters.
    LevelAchieve::KillMonsterByAnyway();
}

// Lowers the unit's shields and hit points, and notes in `info` what went where.
void Wound(DamageCompent& unit, OnTakeDamageInfo& info, int penetration) {
    // Only girls have a squad shield to fall back on; for others the damage goes straight to the
    // hit points.
    const auto squad = unit.PlayerController ? unit.team.lock() : nullptr;
    if (squad) PassSquadShield(*squad, info, penetration);
    // Comes after the shield on purpose: this result wears down the shield but never the hit
    // points.
    if (info.Result == emAtcResult::Dot_Emp) info.Damage = 0;

    // Hit points above the maximum are cut first, so with 1200 of 1000 a hit of 100 leaves 900.
    const int before = std::min(unit.currHitPoint(), unit.MaxHitPoint());
    unit.SetCurrHitPoint(before - info.Damage);
    // Read back from the unit instead of taken from the damage, so it says what was really lost.
    info.MinusHp = std::max(before - unit.currHitPoint(), 0);
    info.bKill = unit.currHitPoint() < 1;

    // What the shield stopped counts as damage taken too.
    for (auto& [autoSkillId, gathered] : unit.DoDamageTypeDic)
        AddCapped(gathered[DamageCompent::Taken], info.Damage + info.ShieldDamage);

    if (squad) ShowGirlHurt(unit, *squad, info.Damage);
}
} // namespace

// The order is: resistance, break, energy shields, squad shield, hit points, then credit, death
// and the reactions of the Controller. Each step works on what the one before has left.
void DamageCompent::DoTakeDamage(DamageCompent* Launcher, int SkillId, emAtcResult Result, int Damage,
                                 std::optional<emAttributeType> attributeType, bool,
                                 std::optional<emDamageAnim> DamageAnim, std::optional<Vec3> DamageDir,
                                 float breakDamage, int SkillLevel) {
    if (IsDead() || Invincible() || PauseInvincible) return;

    // Holds both units until the end, as the callbacks below may drop the last other reference to
    // either. Both must therefore be owned by a shared_ptr.
    const auto keptAlive = shared_from_this();
    const auto launcher = Launcher ? Launcher->shared_from_this() : nullptr;
    const auto skill = SkillOf(Launcher, SkillId, SkillLevel);
    // An animation given by the caller wins over the skill's.
    const emDamageAnim anim = DamageAnim.value_or(skill ? skill->baseInfo->DamageAnim : emDamageAnim::Null);

    OnTakeDamageInfo info{.SkillId = SkillId,
                          .Result = Result,
                          .DamageAnim = bAniSuperArmor ? emDamageAnim::Null : anim,
                          .attributeType = attributeType.value_or(emAttributeType::None),
                          .DamageDir = DamageDir};
    // Without a launcher the attribute is the one given, or None, and the weapon and monster types
    // keep their defaults.
    if (launcher) {
        info.Launcher = launcher->Controller;
        info.attributeType = attributeType.value_or(launcher->myAttributeType);
        info.weaponType = launcher->currWeaponType;
        info.monsterType = launcher->MonsterType;
    }

    // The resistance counts this hit only afterwards, so that the first of a series is whole.
    const int resisted = parts->resistance.GetReduceDamage(SkillId, std::max(Damage, 0));
    // Works with the full break damage, which neither resistance nor shields reduce. It is noted
    // only when BreakReduce reports true.
    if (breakState && breakState->BreakReduce(breakDamage, Launcher, SkillId))
        info.breakDmg = Engine::Round(breakDamage);
    if (skill) parts->resistance.CheckRepeatDamageReduce(*skill);

    info.Damage = PassEnergyShields(*this, resisted);
    if (IsDead()) return; // a break or a bursting shield has set off something that killed it

    // Damage without a skill has no penetration, so the shield can stop all of it.
    Wound(*this, info, skill ? skill->Value(magic_Penetrate) : 0);
    if (IsShowLog)
        Logger::Info("unit {0} takes {1} and {2} on its shield from skill {3} ({4}); {5} hit points left", Index,
                     info.Damage, info.ShieldDamage, SkillId, Result, hitPoint);

    // Credits only lost hit points, so what the shields took earns neither record nor energy. It
    // comes before the death is handled.
    if (launcher) CreditDamage(*this, *launcher, info.MinusHp);
    if (info.bKill) {
        CountKill(*this, Launcher);
        OnDeathMoment(Launcher, SkillId);
    }

    // Asked again before each call, so a Controller that the death or OnHurt has cleared is not
    // used.
    if (Controller) Controller->OnHurt(Result);
    if (Controller) Controller->OnTakeDamage(info);
}

void DamageCompent::OnDeathMoment(DamageCompent* killer, int skillId) {
    // A death without a killer sets off nothing here: no notice, no log and no skills.
    if (!killer) return;

    // Keeps both units for the whole method, since the notice and the skills cast on a kill can
    // run code that lets go of them.
    const auto victim = shared_from_this();
    const auto keptKiller = killer->shared_from_this();
    if (killer->Controller) killer->Controller->NotifyEnemyKilled(Controller, killer->currWeaponType, skillId);

    const auto player = killer->roomPlayer.lock();
    if (player && IsMonster()) LevelLog::OnKillMonster(player->index, *this);

    // The units are gathered first and cast afterwards, so a cast that changes the squad doesn't
    // disturb the loop over its members.
    ScratchComs reacting;
    // Every living girl of the killer's squad reacts to the kill, not just the one who struck. A
    // killer without a squad reacts alone.
    if (const auto squad = killer->team.lock()) {
        for (const auto& member : squad->members)
            if (member && member->playerController && member->playerController->IsAlive())
                reacting->push_back(member->playerController->DamageCom());
    } else {
        reacting->push_back(keptKiller);
    }

    for (const auto& unit : *reacting)
        unit->DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_KILL, unit.get(), skillId, this);
}

void DamageCompent::AddEnergyShieldIndex(int nShieldIdx) {
    // A shield that is entered twice keeps its first place. The order matters, because
    // PassEnergyShields starts with the last.
    if (std::ranges::count(LisEnergyShieldIndex, nShieldIdx) == 0) LisEnergyShieldIndex.push_back(nShieldIdx);
}

// May run while PassEnergyShields is walking the list, which allows for it by checking the size at
// each step.
void DamageCompent::RemoveEnergyShieldIndex(int nShieldIdx) { std::erase(LisEnergyShieldIndex, nShieldIdx); }
} // namespace Game
