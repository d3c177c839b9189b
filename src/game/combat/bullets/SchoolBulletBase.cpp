/*
 * Runs one shot of a pooled bullet from its start to its end. Init clears the last shot, the
 * caller fills in the row and the launcher, and OnStart registers the bullet, works out its end
 * time in delTime and ties it to the pattern that cast it. Frame then counts down a freeze, checks
 * the end time, applies the skill's modifiers, follows the parent pattern and calls the kind's
 * CustomFixedUpdate. _Destroy takes the bullet out of the lists, casts its destroy skills and
 * gives the object back. While hasEnded is true the object is idle and Frame does nothing.
 */
#include "game/combat/bullets/SchoolBulletBase.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/BulletVisuals.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/patterns/BulletStorm.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/effects/EffectPool.h"
#include "game/utils/Layers.h"

using BulletMath::Yaw;
using Engine::Collider;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SchoolBulletBase, Game::SubBullet)

namespace Game {
namespace {
constexpr float MinTurnDegrees = 0.01f;
constexpr float SmokeLingerSeconds = 5;
constexpr float MaxRoadDepthMetres = 100; // below the camera
constexpr float RoadClearanceMetres = 0.05f;
constexpr float MinParentSpinDegrees = 0.001f;
// A squared distance: 0.01 stands for 0.1 m.
constexpr float MinOrbitSquareMetres = 0.01f;
} // namespace

void SchoolBulletBase::Created() {
    prefabScale = Object()->LocalScale();
    colliders = Object()->AllBelow<Collider>(Engine::Include::Inactive);
    // Only colliders that the prefab has switched on are kept, so SetCollidersEnabled can never
    // switch on one that was meant to stay off.
    std::erase_if(colliders, [](const auto& collider) { return !collider->IsEnabled(); });
    SetCollideRadius();
}

// Covers an object that is destroyed without _Destroy, so no destroy skills are cast. After a
// normal end the storm list is empty and bIsStx is false, so those two steps find nothing left to
// do.
void SchoolBulletBase::Destroyed() {
    RemoveFromBulletList(this);
    ClearBindStorm();
    LeavePlacedBullets();
}

// Leaves hasEnded alone: it stays true until OnStart, so a frame that falls in between does not
// run a half-filled shot.
void SchoolBulletBase::Init() {
    baseInfo = nullptr;
    Launcher = nullptr;
    SkillID = 0;
    Level = 0;
    Index = -1;
    damageRate = 1;
    critRate = 0;
    CanCastDestroySkill = true;
    bIsStx = false;

    bIsDstroy = false;
    isDesByTimeEnd = false;
    startTime = 0;
    delTime = 0;
    frozenTime = 0;
    delayDestoryTime = 0;
    saveGuidTimes = 0;

    bindParentStorm.reset();
    hasCastBindStorm = false;
    ForgetMagic();

    // The pool may hand the object out without activating it, so nothing else undoes the last shot's look.
    if (Object()->LocalScale() != prefabScale) Object()->SetLocalScale(prefabScale);
    if (const auto scale = Object()->Get<SimpleBulletScale>()) scale->Show();
    SetCollidersEnabled(true);
}

// Needs baseInfo and Launcher, which are used here without a test.
void SchoolBulletBase::OnStart(const ShotOrigin& origin) {
    hasEnded = false;
    isFirstFrame = true;
    AddToBulletList(this);
    SaveDamageAttribute();

    AddMoveDirOffsetAngle(baseInfo->AngleOffset);
    if (baseInfo->UseParentRot && origin.parentRotation) Object()->SetRotation(*origin.parentRotation);
    bulletScale = baseInfo->Scale;

    float baseLifeTime = baseInfo->LifeTime;
    const auto launcher = LauncherCombat();
    skillMagics = launcher ? launcher->GetSkillMagic(SkillID, Level) : nullptr;
    if (skillMagics) baseLifeTime += ReadMagic(*launcher);

    const std::span<const int> groups = DamageConfig::Instance->GetSkillGroup(SkillID);
    // Both calls get the same base, so their effects add up and do not multiply. If the first
    // returns 5 for a base of 4 and the second 0.5, a bullet started at 100 ends at 105.5.
    const float lifeTime =
        Launcher->GetBulletLifeTime(baseLifeTime, groups) + Launcher->ChangeBulletLifeTime(baseLifeTime, SkillID);
    startTime = Time::Now();
    delTime = startTime + lifeTime;

    ReflashScale(/*bUseScale=*/isSetBulletSizeByTime);
    HidePartsForDelay();
    // Comes last because a late pattern takes time off delTime and moves the bullet on at once,
    // which needs a finished start.
    Bind2ParentBs(origin.pattern);
}

void SchoolBulletBase::Frame() {
    if (hasEnded) return;

    // Tested before the end time, so a frozen bullet cannot run out; Frozen has moved delTime by
    // the same amount.
    if (frozenTime > 0) {
        frozenTime = std::max(frozenTime - DeltaTime(), 0.0f);
        return;
    }

    if (Time::Now() > delTime || (baseInfo->DestroyByDie && Launcher && Launcher->IsDead())) {
        // Set before _Destroy so that overrides can tell this end from one caused by a hit.
        isDesByTimeEnd = true;
        _Destroy();
        return;
    }

    // A bullet with skill modifiers cannot go on without the launcher's combat component and ends.
    // One without modifiers flies on.
    if (Launcher && skillMagics) {
        const auto launcher = LauncherCombat();
        if (launcher)
            UpdateMagic(*launcher);
        else
            _Destroy();
        if (hasEnded) return;
    }

    TryCastBindStorm();
    UpdateBindParentBs();
    CustomFixedUpdate();
    if (!hasEnded) UpdateLook();
    // Cleared last, so that DeltaTime gives the same kind of value to every step of the first
    // frame.
    isFirstFrame = false;
}

// hasEnded is set before anything else, so a destroy skill that ends this bullet again returns at
// once. The bullet leaves the registry before those skills are cast, and the object is given back
// last because they still read its position and rotation.
void SchoolBulletBase::_Destroy() {
    if (hasEnded) return;
    hasEnded = true;
    bIsDstroy = true;

    ClearBindStorm();
    LeavePlacedBullets();
    RemoveFromBulletList(this);
    if (const auto launcher = LauncherCombat()) CastDestroySkills(*launcher);
    ReturnToPool();
}

void SchoolBulletBase::CastDestroySkills(DamageCompent& launcher) {
    if (!CanCastDestroySkill || baseInfo->DestroySkill.empty()) return;
    // Only an existing magic can veto the cast; without one the skills go ahead.
    const auto magic = DamageConfig::Instance->GetSkillMagic(SkillID, Level, launcher.SkillEnchants);
    if (magic && !magic->CheckBulletDestroySkillCanCast()) return;

    // Puts the weapon of the shot back on for the casts. It is taken off when this method returns,
    // before ReturnToPool looks at the open swaps.
    const WeaponOfShot weapon(*this);
    const Vec3 ground = FindRoadPosition(Object()->Position());
    const ShotOrigin origin{.parentRotation = RotationForSkills()};
    for (const int skill : baseInfo->DestroySkill) Launcher->CastSkill(skill, Level, nullptr, ground, origin);
}

void SchoolBulletBase::ReturnToPool() {
    ShowHiddenParts();
    SetCollidersEnabled(false); // idle bullets may stay active, all in one spot
    if (smoke && Object()->IsActive()) EffectPool::PutAndDelayFree(std::exchange(smoke, nullptr), SmokeLingerSeconds);

    // A bullet that is ended by one of its own hits or casts waits for a frame, or the next shot could take the object
    // while that hit is still being handled.
    const float leastDelay = saveGuidTimes > 0 ? Engine::SmallestFloat : 0;
    EffectPool::FreeBullet(Object(), baseInfo->MoveType, std::max(delayDestoryTime, leastDelay), 0);
}

void SchoolBulletBase::SetCollidersEnabled(bool enabled) {
    for (const auto& collider : colliders) {
        if (collider) collider->SetEnabled(enabled);
    }
}

void SchoolBulletBase::LeavePlacedBullets() {
    const auto launcher = LauncherCombat();
    // The flag is cleared even if the launcher is gone, so a second call does nothing.
    if (!std::exchange(bIsStx, false) || !launcher) return;

    std::erase(launcher->lstStxBullets, BulletRef(this));
    launcher->CheckAllStateNode();
}

// A frozen bullet ends only after its freeze, since Frame counts that down first.
void SchoolBulletBase::EndBullet() { delTime = Time::Now(); }

void SchoolBulletBase::SetLandingPos(std::optional<Vec3> TargetPos) {
    // Only NeverSetLandingPos blocks the position here; kinds change what is done with it by
    // overriding DoSetLandingPos.
    if (baseInfo->NotSetLandingPos != NeverSetLandingPos) DoSetLandingPos(TargetPos);
}

void SchoolBulletBase::DoSetLandingPos(std::optional<Vec3> TargetPos) {
    if (TargetPos) Object()->SetPosition(*TargetPos);
}

void SchoolBulletBase::AddMoveDirOffsetAngle(float angle) {
    if (std::abs(angle) <= MinTurnDegrees) return;
    Object()->SetForward(Engine::Rotation::About(Object()->Up(), angle) * Object()->Forward());
}

// Freezes add up: 2 s and then 1 s hold the bullet for 3 s and move an end at 10 to 13.
void SchoolBulletBase::Frozen(float time) {
    if (time <= 0) return;
    frozenTime += time;
    delTime += time;
}

void SchoolBulletBase::PutOnRoad() { Object()->SetPosition(FindRoadPosition(Object()->Position())); }

Vec3 SchoolBulletBase::FindRoadPosition(Vec3 pos) {
    const auto camera = Engine::Camera::Main();
    if (!camera) return pos;

    // The ray starts at the camera's height, so a bullet below the road still finds it. With the
    // camera at 20 m it searches down to -80 m.
    const Vec3 above = BulletMath::AtHeight(pos, camera->Object()->Position().y);
    const Engine::Hit road = Engine::Physics::Ray(above, -Vec3::Up, MaxRoadDepthMetres, LayerMasks::Road);
    return road ? road.point + Vec3::Up * RoadClearanceMetres : pos;
}

void SchoolBulletBase::ReflashScale(bool bUseScale) {
    SchoolTools::SetParticleScaler(Object().Get(), bulletScale, bUseScale);
}

void SchoolBulletBase::SetCollideRadius() {
    const auto collider = Object()->Get<Collider>();
    if (const auto capsule = collider.As<Engine::CapsuleCollider>()) {
        CollideRadius = capsule->Radius();
        CollideHeigh = capsule->Height();
    } else if (collider) {
        // The smaller horizontal half is taken, so the circle stays inside the bounds: a size of 4
        // by 2 by 6 gives a radius of 2 and a CollideHeigh of 1.
        const Vec3 halfSize = collider->Bounds().size / 2;
        CollideRadius = std::min(halfSize.x, halfSize.z);
        CollideHeigh = halfSize.y;
    }
}

float SchoolBulletBase::DeltaTime() const { return isFirstFrame ? Time::Now() - startTime : Time::Delta(); }

std::shared_ptr<DamageCompent> SchoolBulletBase::LauncherCombat() const {
    return Launcher ? Launcher->DamageCom() : nullptr;
}

Engine::Rotation SchoolBulletBase::RotationForSkills() const { return Yaw(DesSkillAngelOffset) * Object()->Rotation(); }

float SchoolBulletBase::MoveParam(std::size_t index, float otherwise) const {
    // A missing row also gives the fallback, so this can be called between Init and the assignment
    // of baseInfo.
    return baseInfo && index < baseInfo->MoveParams.size() ? baseInfo->MoveParams[index] : otherwise;
}

void SchoolBulletBase::MoveBy(Vec3 shift) { Object()->SetPosition(Object()->Position() + shift); }

// Yaw stands on the left, so it turns the already rotated bullet about the world's axis and its
// pitch is kept.
void SchoolBulletBase::TurnAboutUp(float degrees) { Object()->SetRotation(Yaw(degrees) * Object()->Rotation()); }

std::optional<float> SchoolBulletBase::bindParentBsSpeed() const {
    const auto parent = bindParentStorm.lock();
    return parent ? parent->lineBulletSpeed : std::nullopt;
}

void SchoolBulletBase::Bind2ParentBs(const std::shared_ptr<BulletStorm>& bs) {
    if (!bs) return;

    bindParentStorm = bs->ThisRun();
    lastParentBsPos = bs->position;
    lastParentBsRotaAngle = bs->selfRotaAngle;

    // The pattern's clock may trail the game clock. A lag of less than half a fixed step is
    // ignored; a larger one, say 0.1 s, is taken off the life time and flown at once, as if the
    // bullet had started on time.
    const auto lag = static_cast<float>(Time::PreciseNow() - bs->CurrentTime());
    if (lag < BulletStormMgr::HalfFixedDeltaTime) return;
    delTime -= lag;
    ChasingFrame(lag);
}

void SchoolBulletBase::UpdateBindParentBs() {
    const auto parent = bindParentStorm.lock();
    if (!parent) return;

    if (parent->isBindChildren()) {
        // Only the parent's shift since the last frame is added, so the bullet's own movement is
        // kept: a parent going from x = 2 to 2.5 moves it by 0.5.
        MoveBy(parent->position - lastParentBsPos);
        lastParentBsPos = parent->position;
    }

    if (parent->BindChilRotaType() == BsBindChildRotaType::SpawnRota)
        BindParentBsSpawnRota(*parent);
    else if (parent->BindChilRotaType() == BsBindChildRotaType::MoveRota)
        Object()->SetRotation(parent->moveRotation);
}

void SchoolBulletBase::BindParentBsSpawnRota(const BulletStorm& parent) {
    const float angle = parent.selfRotaAngle - lastParentBsRotaAngle;
    // The last angle is not updated here, so a slow spin adds up until it counts: at 0.0004
    // degrees a frame, the third frame turns by 0.0012.
    if (std::abs(angle) < MinParentSpinDegrees) return;

    lastParentBsRotaAngle = parent.selfRotaAngle;
    TurnAboutUp(angle);
    const Vec3 offset = Object()->Position() - parent.position;
    // Swings the bullet round the parent by the angle it was just turned. Close to the centre it
    // only turns on the spot.
    if (offset.SquaredLength() >= MinOrbitSquareMetres) Object()->SetPosition(parent.position + Yaw(angle) * offset);
}

void SchoolBulletBase::TryCastBindStorm() {
    // The kind may refuse for a while, and Frame asks again each time. Once allowed, the flag is
    // set before the loop, so each pattern is started only once in a shot.
    if (hasCastBindStorm || !isCanBindStorm()) return;

    hasCastBindStorm = true;
    for (const int id : baseInfo->BindStorm) {
        const auto storm = BulletStormMgr::Creat(Launcher, id, Level, Object(), std::nullopt, /*bSync=*/false);
        if (storm) bindStorms.push_back(storm->ThisRun());
    }
}

void SchoolBulletBase::ClearBindStorm() {
    // The links are weak, so a pattern that has already ended is not kept alive by its bullet.
    for (const auto& storm : bindStorms) BulletStormMgr::Remove(storm.lock());
    bindStorms.clear();
}
} // namespace Game
