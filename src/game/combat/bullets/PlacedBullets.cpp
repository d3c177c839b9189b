/*
 * Three kinds of bullet that are placed in the scene: a shield that soaks up damage, an arrow that
 * hangs in the air and then drops, and a summoner of a decoy. Their Init and OnStart run the base
 * version first, because it resets the pooled object and sets skillMagics and delTime, which the
 * code here reads. The shield and the taunt then react to contacts and are known to others by
 * their registry key, while the arrow goes through a chain of timed steps in CustomFixedUpdate.
 */
#include "game/combat/bullets/PlacedBullets.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Bullets.h"
#include "game/fight/monsters/SchoolAIController.h"

using Engine::Collider;
using Engine::Time;

REGISTER(Game::SchoolEnergyShieldBullet, Game::SchoolFixedArrowBullet, Game::SchoolTauntBullet)

namespace Game {
// ---- Energy shield

void SchoolEnergyShieldBullet::Init() {
    SchoolBulletBase::Init();
    EnergyShieldHP = 0;
    camp = ECharacterCamp::None;
}

void SchoolEnergyShieldBullet::OnStart(const ShotOrigin& origin) {
    SchoolBulletBase::OnStart(origin);
    PutOnRoad();

    camp = Launcher->CharacterCamp();
    // A rate of 0.5 and a launcher with 2000 hit points give a shield of 1000. Without skillMagics
    // the value stays at the 0 from Init, so the first hit that is counted ends the shield.
    if (skillMagics)
        EnergyShieldHP =
            Engine::Cut(skillMagics->GetEnergyShieldHPRate() * static_cast<float>(Launcher->MaxHitPoint()));
}

// The camp was copied at the start, so units of that camp stay protected even when the launcher is
// gone and no relation can be asked for.
std::shared_ptr<DamageCompent> SchoolEnergyShieldBullet::ProtectedUnit(const Collider& other) const {
    const UnitRef unit = UnitOf(other);
    if (!unit || !unit->DamageCom()) return nullptr;

    const auto launcher = LauncherCombat();
    const bool isFriend = launcher && launcher->GetRelation(unit->DamageCom().get()) == emCharacterRelation::Friend;
    return isFriend || unit->CharacterCamp() == camp ? unit->DamageCom() : nullptr;
}

void SchoolEnergyShieldBullet::ContactBegan(Collider& other) {
    if (const auto unit = ProtectedUnit(other)) unit->AddEnergyShieldIndex(BulletIndex());
}

void SchoolEnergyShieldBullet::ContactEnded(Collider& other) {
    // Whatever its camp is now: it may have changed sides in the dome.
    const UnitRef unit = UnitOf(other);
    if (unit && unit->DamageCom()) unit->DamageCom()->RemoveEnergyShieldIndex(BulletIndex());
}

// With an online launcher the hit is swallowed whole and the shield loses nothing here. Otherwise
// 30 points against a hit of 50 leave -20, so the shield ends and 20 is returned; a hit of exactly
// 30 ends it too and returns 0.
int SchoolEnergyShieldBullet::TakeDamage(int Damage) {
    if (Launcher && Launcher->IsOnline()) return 0;

    EnergyShieldHP -= Damage;
    if (EnergyShieldHP > 0) return 0;

    const int leftOver = -EnergyShieldHP;
    _Destroy();
    return leftOver;
}

// ---- Fixed arrow

void SchoolFixedArrowBullet::Init() {
    SchoolBulletBase::Init();
    // SetLandingPos comes between Init and OnStart, so the old target has to be cleared here and
    // not in OnStart.
    LandingPos.reset();
}

void SchoolFixedArrowBullet::OnStart(const ShotOrigin& origin) {
    SchoolBulletBase::OnStart(origin);

    effTra = Object()->Child("ArrowEff");
    if (!effTra) return;
    effTra->SetActive(false);
    eStep = emMoveStep::hide;

    const std::vector<float>& place = baseInfo->HomingParams;
    const auto placeParam = [&](std::size_t index) { return index < place.size() ? place[index] : 0; };
    Online::Random& random = LauncherCombat()->random;
    const Engine::Vec2 around = random.InsideUnitCircle() * placeParam(0);
    const float height = random.Range(placeParam(1), placeParam(2));
    Object()->SetPosition(Launcher->Object()->Position() + Vec3{around.x, height, around.y});
    Object()->SetAngles({placeParam(3), 0, 0});

    const float maxHideTime = MoveParam(0);
    // The arrow appears at a random moment, but the wait is counted from the longest hidden time,
    // so arrows that start together with one row also turn together. With MoveParams 0.5, 0.3 and
    // 0.2 it appears within 0.5 s, turns from 0.8 s and drops from 1.0 s.
    nHideEndTime = Time::Now() + random.Range(0.0f, maxHideTime);
    nWaitEndTime = Time::Now() + maxHideTime + MoveParam(1);
    nRotateEndTime = nWaitEndTime + MoveParam(2);
}

void SchoolFixedArrowBullet::CustomFixedUpdate() {
    // An arrow without a target, or whose life ends before the wait does, stays hidden and still.
    if (!LandingPos || !effTra || delTime <= nWaitEndTime) return;

    const float now = Time::Now();
    // At most one step is taken each frame, so a new step begins its work in the next frame.
    switch (eStep) {
    case emMoveStep::hide:
        if (now < nHideEndTime) break;
        effTra->SetActive(true);
        eStep = emMoveStep::wait;
        break;
    case emMoveStep::wait:
        if (now < nWaitEndTime) break;
        vStartForward = Object()->Forward();
        vFinalForward = (*LandingPos - Object()->Position()).Normalized();
        eStep = emMoveStep::rotate;
        break;
    case emMoveStep::rotate:
        Rotate(now);
        break;
    case emMoveStep::move:
        MoveBy(Object()->Forward() * MoveSpeed * DeltaTime());
        break;
    }
}

void SchoolFixedArrowBullet::Rotate(float now) {
    if (now < nRotateEndTime) {
        // The share of the turn that is done: from 10.0 to 10.4 s, it is 0.25 at 10.1 s. A turning
        // time of 0 never gets here, since the wait has already passed nRotateEndTime, so nothing
        // is divided by zero.
        Object()->SetForward(
            Lerp(vStartForward, vFinalForward, (now - nWaitEndTime) / (nRotateEndTime - nWaitEndTime)));
        return;
    }

    // The last blend falls short of the end, so the exact direction is set before the arrow flies
    // straight along it.
    Object()->SetForward(vFinalForward);
    MoveSpeed = BulletMath::Rate(Distance(Object()->Position(), *LandingPos), delTime - nRotateEndTime);
    eStep = emMoveStep::move;
}

// ---- Taunt

void SchoolTauntBullet::Init() {
    SchoolBulletBase::Init();
    npcObj = nullptr;
}

void SchoolTauntBullet::OnStart(const ShotOrigin& origin) {
    SchoolBulletBase::OnStart(origin);
    PutOnRoad();
    // For an online launcher npcObj stays null, and ContactBegan then ignores every monster.
    if (Launcher->IsOnline()) return;

    const float power = SkillData::GetSkillPower(SkillID, Level, /*bFirst=*/true);
    const int baseHp = Engine::Cut(power * static_cast<float>(Launcher->CurrWeaponAllDamage()));
    // Power 2 and weapon damage 100 give 200; an addTauntHpRate of 0.25 raises that to 250.
    summonNpcHp = Engine::Cut((1 + LauncherCombat()->addTauntHpRate) * static_cast<float>(baseHp));

    // The decoy may come later, when this shot is over.
    const auto onBorn = [key = BulletIndex()](const ObjectRef& decoy) {
        // The key finds only the shot that asked for the decoy. A captured pointer could by now
        // lead to a later shot of the same pooled object.
        if (const auto bullet = FindInBulletList(key).As<SchoolTauntBullet>())
            bullet->onBornEnemyHandle(decoy);
        else
            Engine::Scene::Destroy(decoy);
    };
    Launcher->Summon(NpcTid(), Level, Object()->Position(), Object()->Rotation(), onBorn, /*summonIndex=*/0);
}

void SchoolTauntBullet::onBornEnemyHandle(const ObjectRef& bornNpc) {
    npcObj = bornNpc;
    const UnitRef decoy = Decoy();
    if (!decoy) return;

    decoy->auntBullet = this;
    if (const auto monster = decoy.As<SchoolAIController>()) monster->ChangeAttackTarget(decoy);
    if (const auto combat = decoy->DamageCom()) {
        combat->BaseHitPoint = summonNpcHp;
        combat->SetCurrHitPoint(combat->MaxHitPoint());
    }
}

void SchoolTauntBullet::_Destroy() {
    // The link back is cut while npcObj still leads to the decoy, so that the decoy does not keep
    // a bullet that goes back to the pool.
    if (const UnitRef decoy = Decoy()) decoy->auntBullet = nullptr;
    if (npcObj) Engine::Scene::Destroy(std::exchange(npcObj, nullptr));
    SchoolBulletBase::_Destroy();
}

void SchoolTauntBullet::ContactBegan(Collider& other) {
    const UnitRef decoy = Decoy();
    const auto monster = UnitOf(other).As<SchoolAIController>();
    // CanHit also makes sure that both units have a combat component, which the relation check
    // below uses without testing.
    if (!decoy || !monster || monster->IgnoreTaunt() || !CanHit(monster)) return;

    if (LauncherCombat()->GetRelation(monster->DamageCom().get()) == emCharacterRelation::Enemy)
        monster->ChangeAttackTarget(decoy);
}

SchoolTauntBullet::UnitRef SchoolTauntBullet::Decoy() const {
    return npcObj ? npcObj->Get<SchoolBaseController>() : nullptr;
}
} // namespace Game
