/*
 * Runs damage areas that lie in place or creep, and that hurt units in beats. CustomFixedUpdate
 * drives them: inside the time window set by OnStart it moves the area, then on every second step
 * collects units through GetHitPawn and passes them on to damage. The dragon kind swaps that
 * search for a growing rectangle. The trigger kind gathers touched enemies between steps and
 * decides which bullets its wall stops; raycast shots put the same question to it.
 */
#include "game/combat/bullets/SchoolStandBullet.h"
#include "core/Logger.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Bullets.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"

using Engine::Collider;
using Engine::Time;
using Online::FightConfig;

REGISTER(Game::SchoolStandBullet, Game::SchoolDragonBullet, Game::SchoolTriggerStandBullet)

namespace Game {
namespace {
// The places within one group of values of the attribute DetonateBullet.
enum DetonationValue { SkillToCast, SetOffByBulletSkill, SetOffByBuff, EndsBullet, RestSeconds, DetonationValues };

bool CanBeStopped(emBulletMoveType type) {
    using enum emBulletMoveType;
    return type == Line || type == FixedLanding || type == Climb || type == Hook || type == Custom || type == Raycast;
}
} // namespace

void SchoolStandBullet::Created() {
    SchoolBulletBase::Created();
    loopParticle = Object()->AllBelow<Engine::ParticleSystem>();
    // Must be sorted out while the flags are untouched: loopPs later switches them off, and they
    // would no longer tell which systems loop.
    std::erase_if(loopParticle, [](const auto& particles) { return !particles->loops; });
}

void SchoolStandBullet::Init() {
    SchoolBulletBase::Init();
    // Makes the first step inside the time window a beat.
    bCalcDamage = true;
    nRange = 0;
    Lasttime = 0;
    CustomMoveSpeed = {};
    loopPs(true);
}

void SchoolStandBullet::OnStart(const ShotOrigin& origin) {
    SchoolBulletBase::OnStart(origin);

    homingInfo = HomingBulletInfo::FromRow(baseInfo->HomingParams);
    delayDestoryTime = baseInfo->DelayDestroyTime();
    // The speed curve is not loaded yet, so MoveParam(2) alone decides here whether the bullet
    // counts as standing.
    if (moveSpeed() <= 0 && !origin.pattern) PutOnRoad();

    // Started at second 10 with a delay of 0.5, a delTime of 15 and a preInvalid of 1, the bullet
    // acts from 10.5 to 14.
    beginTime = Time::Now() + delayTime();
    invalideTime = delTime - preInvalid();
    CustomMoveSpeed = TryGetMagicValues(magic_CustomMoveSpeed);
    CalcRange();
}

void SchoolStandBullet::_Destroy() {
    if (delayDestoryTime > 0) loopPs(false);
    SchoolBulletBase::_Destroy();
}

void SchoolStandBullet::loopPs(bool bLoop) {
    for (const auto& particles : loopParticle) {
        if (particles) particles->loops = bLoop;
    }
}

float SchoolStandBullet::moveSpeed() const {
    const float age = Time::Now() - startTime;
    float until = 0;
    // Pairs of duration and speed; the durations add up. With 2 seconds at speed 5 and then 3
    // seconds at speed 1, age 4 falls in the second pair, and from age 5 on the row's speed holds.
    for (auto curve = CustomMoveSpeed; curve.size() >= 2; curve = curve.subspan(2)) {
        until += SchoolTools::Int2Time(curve[0]);
        if (until > age) return SchoolTools::Int2Distance(curve[1]);
    }
    return MoveParam(2);
}

// A sphere of radius 2 at scale 1.5 gives 3. Without one of these colliders nRange stays as it
// was, which is 0 after Init.
void SchoolStandBullet::CalcRange() {
    const Engine::SceneObject& object = *Object();
    if (const auto sphere = object.Get<Engine::SphereCollider>())
        nRange = sphere->Radius() * object.Scale().x;
    else if (const auto capsule = object.Get<Engine::CapsuleCollider>())
        nRange = capsule->Radius() * object.Scale().x;
    else if (const auto box = object.Get<Engine::BoxCollider>())
        nRange = std::min(box->Size().x, box->Size().z) * object.Scale().x;
}

bool SchoolStandBullet::IsActing() const {
    return !bIsDstroy && Time::Now() >= beginTime && Time::Now() <= invalideTime;
}

void SchoolStandBullet::CustomFixedUpdate() {
    const auto launcher = LauncherCombat();
    if (!launcher || !IsActing()) return;

    if (moveSpeed() > 0) Creep(*launcher);
    // Flips the flag and acts on its old value, so steps 1, 3 and 5 in the window beat. Moving
    // comes first, so the beat hits around the new place.
    if (std::exchange(bCalcDamage, !bCalcDamage)) Beat(*launcher);
}

void SchoolStandBullet::Creep(DamageCompent& launcher) {
    const Vec3 position = Object()->Position();
    if (homingInfo && !homingInfo->HasLivingTarget())
        homingInfo->SetTarget(homingInfo->FindTarget(launcher, position, SkillID, HomingBulletInfo::Pick::Nearest));

    float speed = moveSpeed();
    if (IsHoming() && homingInfo->HasLivingTarget()) {
        const Vec3 aim = homingInfo->CurrTargetPosition();
        const Vec3 toAim = BulletMath::Horizontal(aim - position);
        // At speed 5 and steps of 0.02 seconds, a target within 0.1 metres is reached. The next
        // steps end here again while it stays that close, so the bullet sticks to it.
        if (toAim.Length() <= speed * DeltaTime()) {
            // toAim is level, so a Stand bullet keeps its height, while other kinds take that of
            // the target.
            Object()->SetPosition(baseInfo->MoveType == emBulletMoveType::Stand ? position + toAim : aim);
            homingInfo->isArrive = true;
            return;
        }

        Object()->SetForward(homingInfo->Steer(Object()->Forward(), toAim, DeltaTime()));
        speed = homingInfo->SpeedOr(speed);
    }
    MoveBy(Object()->Forward() * speed * DeltaTime());
}

void SchoolStandBullet::Beat(DamageCompent& launcher) {
    if (Magic(magic_SetBulletSizeByTime)) CalcRange();

    const WeaponOfShot weapon(*this, WeaponOfShot::Swap::WhenUsed);
    HurtUnits(launcher);
    if (baseInfo->CarrySkill.empty()) return;

    beatTargets = Launcher->FindPawnBySphere(Object()->Position(), nRange, std::nullopt, /*deathCanFind=*/true);
    for (const UnitRef& unit : beatTargets) {
        if (unit) CastCarrySkill(unit);
    }
}

void SchoolStandBullet::HurtUnits(DamageCompent& launcher) {
    beatTargets = GetHitPawn();
    for (const UnitRef& unit : beatTargets) {
        if (!DealDamage(unit, /*forceShowEff=*/false)) continue;
        OnHitNPC(unit->Object());
        if (!isMine()) continue;

        // The longer a mine has lain, the harder its destroy skills hit.
        launcher.AddMineExplodeDamByTime(Time::Now() - startTime);
        // The destroy skills run in here and need the bonus set before; the call with 0 then
        // withdraws it from the launcher's later hits.
        _Destroy();
        launcher.AddMineExplodeDamByTime(0);
        return;
    }
}

const std::vector<SchoolStandBullet::UnitRef>& SchoolStandBullet::GetHitPawn() {
    return Launcher->FindPawnBySkillId(SkillID, Object()->Position(), nRange, /*deathCanFind=*/true);
}

bool SchoolStandBullet::DealDamageCheck(const UnitRef& sbcTarget) {
    // The limit is asked for by skill, level and unit, not by bullet, so how often a unit is hurt
    // does not follow from the beat alone.
    return Launcher->CheckDamageTimeLimit(SkillID, Level, sbcTarget->Index());
}

void SchoolStandBullet::CastCarrySkill(const UnitRef& Target) {
    const WeaponOfShot weapon(*this);
    for (const int skill : baseInfo->CarrySkill) Launcher->CastSkill(skill, Level, Target);
}

void SchoolStandBullet::doTrigger(const Collider& other) {
    const auto groups = TryGetMagicValues(magic_DetonateBullet);
    if (groups.size() < DetonationValues || bIsDstroy || !LauncherCombat() || Launcher->IsOnline()) return;

    const WeaponOfShot weapon(*this, WeaponOfShot::Swap::WhenUsed);
    if (const BulletRef bullet = LiveBulletOf(other)) {
        const int bulletSkill = bullet->SkillID;
        // Five values make a group: with 7, 12, 30, 1, 3 a bullet of skill 12 sets off skill 7,
        // this bullet ends, and the rest is 3 seconds. Bullets are compared with each group, buffs
        // with the first group only.
        for (auto group = groups; group.size() >= DetonationValues; group = group.subspan(DetonationValues)) {
            if (group[SetOffByBulletSkill] == bulletSkill) TryDetonate(group);
        }
    }

    const UnitRef unit = UnitOf(other);
    if (unit && unit->HasStateSkill(groups[SetOffByBuff])) TryDetonate(groups);
}

void SchoolStandBullet::TryDetonate(std::span<const int> group) {
    if (Lasttime != 0 && Time::Now() - Lasttime < static_cast<float>(group[RestSeconds])) return;
    Lasttime = Time::Now();

    const WeaponOfShot weapon(*this);
    const Vec3 ground = FindRoadPosition(Object()->Position());
    Launcher->CastSkill(group[SkillToCast], Level, nullptr, ground, {.parentRotation = RotationForSkills()});
    if (group[EndsBullet] == 1) _Destroy();
}

// ---- Dragon

void SchoolDragonBullet::OnStart(const ShotOrigin& origin) {
    SchoolStandBullet::OnStart(origin);
    // This kind's HomingParams hold the size of the area, so the homing that the base built from
    // them must go.
    homingInfo.reset();

    const std::vector<float>& area = baseInfo->HomingParams;
    if (area.size() < 4) {
        Logger::Error("Dragon bullet {0} needs four HomingParams: width, length, growth, greatest length",
                      baseInfo->Id);
        // Puts the end of the window in the past, so the bullet does not act.
        invalideTime = 0;
        return;
    }
    nHitWide = area[0];
    nHitLength = area[1];
    nLengthAddSpeed = area[2];
    nMaxLength = area[3];
}

void SchoolDragonBullet::CustomFixedUpdate() {
    SchoolStandBullet::CustomFixedUpdate();
    // Grows after the beat, and also before the window opens: 2 metres at a growth of 5 become 2.1
    // after a step of 0.02 seconds.
    if (nHitLength < nMaxLength) nHitLength = std::min(nHitLength + nLengthAddSpeed * DeltaTime(), nMaxLength);
}

const std::vector<SchoolStandBullet::UnitRef>& SchoolDragonBullet::GetHitPawn() {
    return Launcher->FindPawnByRect(Object()->Position(), -Object()->Forward(), nHitLength, nHitWide,
                                    emCharacterRelation::Enemy);
}

// ---- Trigger

void SchoolTriggerStandBullet::OnStart(const ShotOrigin& origin) {
    SchoolStandBullet::OnStart(origin);
    hitBc.clear();

    const auto defence = TryGetMagicValues(magic_DefendBullet);
    defendBullet_Type = defence.empty() ? Defend::Nothing : static_cast<Defend>(defence[0]);
    ignorBulletType = defence.size() > 1 ? defence[1] : -1;
}

void SchoolTriggerStandBullet::CustomFixedUpdate() {
    SchoolStandBullet::CustomFixedUpdate();
    // Cleared only now, so that the step above still has the contacts gathered since the last one.
    hitBc.clear();
}

void SchoolTriggerStandBullet::ContactLasts(Collider& other) {
    if (!IsActing()) return;

    if (const BulletRef bullet = LiveBulletOf(other)) {
        if (CheckDefend(*bullet)) bullet->OnHitObstruct(Object()->Get<Collider>());
        return;
    }

    const UnitRef unit = UnitOf(other);
    if (CheckColliderTag(Launcher, other) || !CanHit(unit) || std::ranges::count(hitBc, unit) > 0) return;
    if (LauncherCombat()->GetRelation(unit->DamageCom().get()) == emCharacterRelation::Enemy) hitBc.push_back(unit);
}

bool SchoolTriggerStandBullet::CheckDefend(const SchoolBulletBase& bullet) const {
    const UnitRef& shooter = bullet.Launcher;
    const emBulletMoveType kind = bullet.baseInfo->MoveType;
    if (defendBullet_Type <= Defend::Nothing || !shooter || !CanBeStopped(kind)) return false;
    // The exempt kind escapes only this test; between girls the rules below can still stop it.
    if (static_cast<int>(kind) != ignorBulletType && DefendsAgainst(shooter)) return true;

    // Where girls fight girls, a wall always stops the shots of the other side.
    if (!shooter.As<SchoolPlayerController>()) return false;
    if (FightConfig::isEC() && shooter != Launcher) return true;
    const auto own = LauncherCombat();
    return FightConfig::isTeamFight() && own && shooter->DamageCom() && own->TeamId() != shooter->DamageCom()->TeamId();
}

bool SchoolTriggerStandBullet::DefendsAgainst(const UnitRef& shooter) const {
    const auto stops = [this](Defend group) { return defendBullet_Type == group || defendBullet_Type == Defend::All; };
    if (stops(Defend::Monsters) && shooter.As<SchoolAIController>()) return true;
    if (stops(Defend::Girls) && shooter.As<SchoolPlayerController>()) return true;

    const auto own = LauncherCombat();
    // Without both combat parts no relation can be told, so the shot is not stopped on these
    // grounds.
    if (!own || !shooter->DamageCom()) return false;
    const emCharacterRelation relation = own->GetRelation(shooter->DamageCom().get());
    return (stops(Defend::Friends) && relation == emCharacterRelation::Friend) ||
           (stops(Defend::Enemies) && relation == emCharacterRelation::Enemy);
}
} // namespace Game
