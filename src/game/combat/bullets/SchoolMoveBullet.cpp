/*
 * Moves a bullet in fixed steps and decides what a contact does to it. CustomFixedUpdate picks one
 * kind of movement: straight on when the bullet is erased or thrown back, else towards a homing
 * target, else the BaseMove of its class. Contacts pass through doTrigger, which leads to a
 * rebound, to damage and OnHitNPC, or to RunInto for obstructions; from there the bullet pierces,
 * reflects or ends. Init has to run before OnStart, which reads the piercing rate, the magic
 * values and the homing row. HitIndexs links damage and homing: it limits the hits on a unit and
 * keeps used-up units from being targets.
 */
#include "game/combat/bullets/SchoolMoveBullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"

using BulletMath::Horizontal;
using BulletMath::Yaw;
using Engine::Collider;
using Engine::Physics;
using Engine::Ref;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SchoolMoveBullet, Game::SchoolMoveBulletObsCollider)

namespace Game {
namespace {
constexpr float ReflectGuardSeconds = 0.05f;
constexpr float ReflectRayMetres = 10;
constexpr float ReboundExtraSeconds = 2;
constexpr float ErasedLineSpeedUp = 1.5f;
constexpr float ErasedMetresPerSecond = 10; // of all other kinds
constexpr int MaxEraseScatterDegrees = 60;

// Returns `value` + `step`, stopped at `bound` in the direction of the step.
template <class Number>
Number StepTowards(Number value, Number step, Number bound) {
    // The sign of the step tells on which side the bound lies, so a step of 0 must leave the value
    // alone, even beyond the bound.
    if (step == 0) return value;
    return step > 0 ? std::min(value + step, bound) : std::max(value + step, bound);
}
} // namespace

void SchoolMoveBullet::Init() {
    SchoolBulletBase::Init();

    maxPiercing = 0;
    // A rate for this shot has to be set after Init, which clears it, and before OnStart, which
    // rolls bPiercing once for the whole flight.
    piercingRate = 0;
    pieAddDamage = 0;
    pieAddDamMax = 1;
    pieAddCrit = 0;
    pieAddCritMax = 0;

    homingInfo.reset();
    HitIndexs.clear();
    bHitSomethings = false;
    bBeRebound = false;
    bBeErase = false;
    nextReflect = 0;
    customSpeedRateMagic = {};
}

void SchoolMoveBullet::OnStart(const ShotOrigin& origin) {
    SchoolBulletBase::OnStart(origin);

    const auto reflect = TryGetMagicValues(magic_BulletReflect);
    reflectNum = reflect.empty() ? 0 : reflect.front();
    customSpeedRateMagic = TryGetMagicValues(magic_BulletCustomSpeedRate);
    homingInfo = HomingBulletInfo::FromRow(baseInfo->HomingParams);

    const auto launcher = LauncherCombat();
    bPiercing = launcher && SchoolTools::DoRandom(*launcher, piercingRate);

    const ObjectRef child = Object()->Child("ObsCollider");
    const auto obsCollider = child ? child->Get<SchoolMoveBulletObsCollider>() : nullptr;
    // With such a child, doTrigger leaves obstructions to it; otherwise both colliders could
    // report the same wall.
    HasObsCollider = static_cast<bool>(obsCollider);
    if (obsCollider) obsCollider->bullet = this;
}

void SchoolMoveBullet::_Destroy() {
    if (hasEnded) return;
    if (baseInfo->NeedHitSomethings && !bHitSomethings) CanCastDestroySkill = false;
    SchoolBulletBase::_Destroy();
}

void SchoolMoveBullet::CustomFixedUpdate() {
    if (bBeErase || bBeRebound) {
        MoveBy(Object()->Forward() * (bBeErase ? nEraseSpeed : MoveSpeed()) * DeltaTime());
        return;
    }

    if (IsHoming()) {
        // A lost target is replaced within the same step. If none is found, the bullet flies on
        // with BaseMove, after an optional random turn.
        if (!homingInfo->HasLivingTarget()) FindHomingTarget();
        if (homingInfo->HasLivingTarget()) {
            FlyToHomingTarget();
            return;
        }
        if (homingInfo->homingRandom) Wander();
    }
    BaseMove();
}

void SchoolMoveBullet::Wander() {
    const auto launcher = LauncherCombat();
    if (launcher && Time::Now() >= homingInfo->nextRandomTime) {
        const auto degrees = static_cast<float>(launcher->random.Range(90, 360));
        const float seconds = launcher->random.Range(0.5f, 1.5f);
        const float side = launcher->random.Rand() > 0.5f ? 1 : -1;
        // The turn is spread over the chosen time: 180 degrees in 0.5 s with steps of 0.02 s makes
        // 7.2 degrees a step.
        homingInfo->randomQua = Yaw(side * degrees * DeltaTime() / seconds);
        homingInfo->nextRandomTime = Time::Now() + seconds;
    }
    DoHomingRandom(homingInfo->randomQua);
}

void SchoolMoveBullet::DoHomingRandom(Engine::Rotation rotation) {
    Object()->SetForward(rotation * Object()->Forward());
}

void SchoolMoveBullet::FlyToHomingTarget() {
    const float step = homingInfo->SpeedOr(MoveSpeed()) * DeltaTime();
    if (!homingInfo->isArrive) {
        const Vec3 toAim = homingInfo->CurrTargetPosition() - Object()->Position();
        // With 0.3 m left and a step of 0.5 m the bullet lands on the aim instead of passing it.
        // On the next step it either ends or, with isKeepMove, flies straight on without steering.
        if (toAim.Length() < step) {
            MoveBy(toAim);
            homingInfo->isArrive = true;
            return;
        }
        Object()->SetForward(homingInfo->Steer(Object()->Forward(), toAim, DeltaTime()));
    } else if (!homingInfo->isKeepMove) {
        _Destroy();
        return;
    }
    MoveBy(Object()->Forward() * step);
}

void SchoolMoveBullet::SetHomingTarget(const std::shared_ptr<DamageCompent>& target) {
    // This has an effect only after OnStart, which creates homingInfo.
    if (homingInfo && homingInfo->prefersCastTarget) homingInfo->SetTarget(target);
}

void SchoolMoveBullet::FindHomingTarget() {
    if (!homingInfo) return;

    using Pick = HomingBulletInfo::Pick;
    const Pick pick = homingInfo->homingRandom ? Pick::Any : Pick::Nearest;
    const auto canBeHit = [this](const DamageCompent& unit) {
        return HitsDealtTo(unit.Index) < maxHitCount && !unit.IgnoreMoveBullet;
    };
    const auto launcher = LauncherCombat();
    homingInfo->SetTarget(launcher ? homingInfo->FindTarget(*launcher, Object()->Position(), SkillID, pick, canBeHit)
                                   : nullptr);
}

void SchoolMoveBullet::ContactBegan(Collider& other) {
    // A bullet with one hit per unit acts when a contact begins. With more hits it acts while the
    // contact lasts, so that one unit can be hit repeatedly, up to maxHitCount.
    if (maxHitCount <= 1) doTrigger(other);
}

void SchoolMoveBullet::ContactLasts(Collider& other) {
    if (maxHitCount > 1) doTrigger(other);
}

void SchoolMoveBullet::doTrigger(Collider& other) {
    if (bIsDstroy || bBeErase) return;
    if (bExplodeBlackBullet) ExplodeBlackBullet(other);
    if (CheckColliderTag(Launcher, other)) return;

    const UnitRef unit = UnitOf(other);
    if (!unit) {
        if (!HasObsCollider) RunInto(other);
        return;
    }

    const auto combat = unit->DamageCom();
    // A rebound replaces the damage. The unit then becomes the Launcher, so the bullet does not
    // bounce off it again while they still touch.
    if (combat && combat->bReboundBullet && unit != Launcher) {
        Rebound(unit);
    } else if (combat && !combat->IgnoreMoveBullet && DealDamage(unit, /*forceShowEff=*/true)) {
        bHitSomethings = true;
        if (!hasEnded) OnHitNPC(unit->Object());
    }
}

void SchoolMoveBullet::RunInto(Collider& obstruction) {
    // Set first, because _Destroy reads it and the bullet may end in OnHitObstruct.
    bHitSomethings = true;
    OnHitObstruct(obstruction);
}

void SchoolMoveBullet::ExplodeBlackBullet(const Collider& other) {
    const BulletRef hole = LiveBulletOf(other);
    if (!hole || !hole->IsBlackBullet() || !Launcher || Launcher->IsOnline()) return;

    // The skill may itself end the hole, so the hole is looked up again by its key after the cast.
    const int holeKey = hole->BulletIndex();
    Launcher->CastSkill(nExplodeBBSkill, Level, nullptr, hole->Object()->Position());
    if (const BulletRef stillThere = FindInBulletList(holeKey)) stillThere->_Destroy();
}

int SchoolMoveBullet::HitsDealtTo(int unitIndex) const {
    const auto hits = std::ranges::find(HitIndexs, unitIndex, &UnitHits::unitIndex);
    return hits == HitIndexs.end() ? 0 : hits->count;
}

// A successful check also uses up a hit: with maxHitCount 3 the third call for a unit returns true
// and the fourth false. Call it once per intended hit.
bool SchoolMoveBullet::DealDamageCheck(const UnitRef& sbcTarget) {
    const int unitIndex = sbcTarget->Index();
    auto hits = std::ranges::find(HitIndexs, unitIndex, &UnitHits::unitIndex);
    if (hits == HitIndexs.end()) hits = HitIndexs.insert(hits, {unitIndex, 0});
    if (hits->count >= maxHitCount) return false;

    ++hits->count;
    return true;
}

std::optional<Vec3> SchoolMoveBullet::DamageDirection() const { return Object()->Forward(); }

void SchoolMoveBullet::OnHitNPC(const ObjectRef& NpcObj) {
    const bool mayPierce = bPiercing && maxPiercing != 0;
    // The next target is sought before the test below, because a piercing homing bullet without
    // one ends here.
    if (mayPierce && IsHoming()) FindHomingTarget();
    if (!mayPierce || (IsHoming() && homingInfo->homingTarget.expired())) {
        _Destroy();
        return;
    }

    // A negative maxPiercing is not counted down, so it sets no limit; with 2 the bullet passes
    // two units and ends at the third.
    if (maxPiercing > 0) --maxPiercing;
    // With a step of -0.2 and a bound of 0.5, a rate of 1 goes to 0.8, 0.6 and then stays at 0.5.
    damageRate = StepTowards(damageRate, pieAddDamage, pieAddDamMax);
    critRate = StepTowards(critRate, pieAddCrit, pieAddCritMax);
}

void SchoolMoveBullet::OnHitObstruct(const Ref<Collider>& col) {
    if (!TryReflect()) SchoolBulletBase::OnHitObstruct(col);
}

bool SchoolMoveBullet::TryReflect() {
    // Just after a reflection the bullet may still touch the wall. Such contacts count as handled,
    // so they neither use up another reflection nor end it; a second wall met within this time is
    // ignored too.
    if (Time::Now() <= nextReflect) return true;
    if (reflectNum < 1) return false;

    nextReflect = Time::Now() + ReflectGuardSeconds;
    --reflectNum;

    // The bullet is already in the wall, so the ray starts two steps back.
    const Vec3 forward = Object()->Forward();
    // At speed 20 and steps of 0.02 s this is 0.8 m back.
    const Vec3 origin = Object()->Position() - forward * DeltaTime() * MoveSpeed() * 2;
    const Engine::Hit wall = Physics::Ray(origin, forward, ReflectRayMetres, Physics::Usual, Engine::Triggers::Skip);
    if (wall) {
        ShowHitObstructEff(wall.collider);
        Object()->SetForward(LevelReflect(forward, wall.normal));
    } else {
        Object()->SetForward(Launcher ? Launcher->Object()->Position() - Object()->Position() : -forward);
    }
    return true;
}

Vec3 SchoolMoveBullet::LevelReflect(Vec3 inDirection, Vec3 inNormal) {
    const Vec3 normal = Horizontal(inNormal).Normalized();
    // Direction (1, 0, 1) against normal (-1, 0, 0) has the dot product -1 and becomes (-1, 0, 1)
    // before it is normalized. The height is dropped, so a sloping wall does not send the bullet
    // up or down.
    return Horizontal(inDirection - normal * (2 * Dot(inDirection, normal))).Normalized();
}

void SchoolMoveBullet::Rebound(const UnitRef& unit) {
    LeavePlacedBullets();
    // The order matters: LeavePlacedBullets still sees the old Launcher, while SaveDamageAttribute
    // sees the unit that threw the bullet back.
    Launcher = unit;
    SaveDamageAttribute();

    bBeRebound = true;
    delTime += ReboundExtraSeconds;
    // Units hit before can be hit again, as the bullet now flies for another launcher.
    HitIndexs.clear();
    homingInfo.reset();

    TurnAboutUp(static_cast<float>(unit->DamageCom()->random.Range(160, 200)));
    ShowEff(EPawnMeshMaterialType::EPMMT_META, unit);
}

void SchoolMoveBullet::BeErase(Vec3 lanPos) {
    if (bBeErase || hasEnded) return;

    bBeErase = true;
    CanCastDestroySkill = false;
    delTime = Time::Now() + baseInfo->LifeTime;
    const bool isLine = baseInfo->MoveType == emBulletMoveType::Line;
    // A Line bullet whose first parameter is 20 flies off at 30.
    nEraseSpeed = isLine ? ErasedLineSpeedUp * MoveParam(0) : ErasedMetresPerSecond;

    Object()->SetForward(Object()->Position() - lanPos);
    if (const auto launcher = LauncherCombat()) {
        const auto degrees = static_cast<float>(launcher->random.Range(0, MaxEraseScatterDegrees));
        TurnAboutUp(launcher->random.Rand() > 0.5f ? -degrees : degrees);
    }
}

float SchoolMoveBullet::CustomSpeedRate() const {
    if (customSpeedRateMagic.empty()) return 1;

    const int age = SchoolTools::Time2Int(Time::Now() - startTime);
    float rate = 1;
    // The values are pairs of an age and a rate, with ages rising, and the last pair reached wins.
    // With ages 500 and 1000, an age of 700 takes the first rate. Before the first age the rate is
    // 1, and an odd value at the end is ignored.
    for (auto steps = customSpeedRateMagic; steps.size() >= 2 && age >= steps[0]; steps = steps.subspan(2))
        rate = SchoolTools::Int2Rate(steps[1]);
    return rate;
}

float SchoolMoveBullet::GetWeaponTypeMagicSpeedRate() const {
    const auto launcher = LauncherCombat();
    if (!launcher) return 1;

    const auto& rates = launcher->WpTypeBulletSpeedRateMagic;
    const auto type = static_cast<std::size_t>(Launcher->CurrWeaponType());
    // A weapon type beyond the table counts as rate 1.
    const float rate = type < rates.size() ? rates[type] : 1;
    return rate != 1 && launcher->IsSourceWeaponSkill(SkillID) ? rate : 1;
}

void SchoolMoveBulletObsCollider::ContactBegan(Collider& other) {
    if (!bullet || bullet->IsDstroy() || bullet->IsErased()) return;
    if (SchoolBulletBase::CheckColliderTag(bullet->Launcher, other)) return;

    const Engine::SceneObject& object = *other.Object();
    // Bullets and units are no obstructions; units are dealt with in doTrigger.
    if (!object.Get<SchoolBulletBase>() && !object.Get<SchoolBaseController>()) bullet->RunInto(other);
}
} // namespace Game
