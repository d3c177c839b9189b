// Where a unit's bullets start, and what they and its range attacks ask of it.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/audio/SoundManager.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/Tags.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolBulletSocketControl.h"
#include "game/config/records/Bullets.h"
#include "game/effects/EffectPool.h"
#include "game/online/ServerDebug.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
// Finds where and in which direction a unit's bullets start, creates them, and answers how long
// they live and how far a range attack reaches. TakeShotPose settles the pose, SpawnBullet builds
// the bullet from it, and ShowSpawnedBullet then adds smoke and announces the shot. That last step
// reads the bullet's baseInfo, which SpawnBullet sets, so it has to come afterwards. Sockets are
// looked up in DicSpawnBulletPoint, and an index without a socket falls back to the unit itself.
constexpr Vec3 DefaultMuzzleOffset{0, 0.5f, 0};
constexpr float MinExtraAngle = 0.01f; // degrees
constexpr std::size_t MaxRangeRayHits = 30;

// Levels the shot by zeroing the x angle: angles of (30, 90, 0) become (0, 90, 0), so the heading
// stays.
Rotation WithoutPitch(Rotation rotation) {
    const Vec3 angles = rotation.Angles();
    return Rotation::FromAngles(0, angles.y, angles.z);
}

void PlayCreateSound(BulletBaseInfo& row, const Ref<SceneObject>& bullet) {
    const auto effects = row.effInfo();
    if (effects && !effects->CreateSound.empty()) SoundManager::PostEvent(effects->CreateSound, bullet);
}

void AttachSmoke(BulletBaseInfo& row, SchoolBulletBase& bullet) {
    const std::string& path = row.BulletSmokePath();
    if (path.empty()) return;

    const auto& object = bullet.Object();
    const auto smoke = EffectPool::Spawn(path, object->Position(), object->Rotation());
    if (!smoke) return;
    Utils::SetParent(object, smoke, /*bReset=*/true, /*bNotScale=*/false);
    smoke->SetName("_Smoke");
    bullet.smoke = smoke;
}

// Objects accepted here neither stop nor shorten a range attack. Other bullets count among them,
// whatever their tag.
bool LetsRaysThrough(const SceneObject& object) {
    return object.Tag() == Tags::TAG_TRIGGER || object.Tag() == Tags::TAG_BULLETTHROUGH ||
           object.Get<SchoolBulletBase>();
}
} // namespace

ShotPose SchoolBaseController::TakeShotPose(const BulletBaseInfo& row, const ShotOrigin& origin,
                                            std::optional<Vec3> targetPos) {
    // A pose that comes with the origin is used unchanged, so no socket control fires and no
    // socket is read.
    if (origin.pose) return *origin.pose;

    // Firing comes before the socket is read, so any move or turn the control gives the socket is
    // already in the pose.
    Fire(row.UseSocketRot, row.SpawnPointIndex);
    const Rotation rotation = GetSpawnBulletRotation(row.UseSocketRot, row.SpawnPointIndex);
    // The target replaces only the position; the rotation still comes from the socket or the unit.
    // Without a target position the bullet starts at its usual point.
    const bool startsAtTarget = row.UseBombingPos && targetPos;
    return {startsAtTarget ? *targetPos : GetSpawnBulletPoint(row.SpawnPointIndex), rotation};
}

Ref<SchoolBulletBase> SchoolBaseController::SpawnBullet(const std::shared_ptr<BulletBaseInfo>& bulletInfo,
                                                        const ShotPose& pose, float extraAngle) const {
    BulletBaseInfo& row = *bulletInfo;
    const Rotation rotation = row.IgnoreY ? WithoutPitch(pose.rotation) : pose.rotation;
    const auto object = EffectPool::SpawnBullet(row.MoveType, row.BulletPath(), pose.position, rotation);
    if (!object) return nullptr;
    object->SetTag(std::string(Tags::TAG_BULLET));

    // The object may already carry a bullet component, so it is fetched or added, then enabled and
    // initialised for each shot. Init runs before baseInfo is assigned and therefore cannot rely
    // on this shot's row.
    const auto bullet = SchoolBulletBase::GetOrAdd(*object, row.MoveType);
    bullet->SetEnabled(true);
    bullet->Init();
    bullet->baseInfo = bulletInfo;
    PlayCreateSound(row, object);
    // The size of the angle is compared, so -15 degrees turns the bullet while 0.005 is ignored.
    if (std::abs(extraAngle) > MinExtraAngle) bullet->AddMoveDirOffsetAngle(extraAngle);
    return bullet;
}

void SchoolBaseController::ShowSpawnedBullet(SchoolBulletBase& bullet) {
    Online::ServerDebug::BulletDebug(bullet);
    AttachSmoke(*bullet.baseInfo, bullet);
    OnSpawnBullet(bullet.baseInfo->SpawnPointIndex);
}

// Without a socket the bullet starts half a unit above the position the damage component reports,
// or above the object if there is no component: (2, 0, 3) gives (2, 0.5, 3).
Vec3 SchoolBaseController::GetSpawnBulletPoint(int socketIndex) const {
    if (const auto socket = DicSpawnBulletPoint.Get(socketIndex)) return socket->Position();
    return (damageCom ? damageCom->CurrPostion() : Object()->Position()) + DefaultMuzzleOffset;
}

Rotation SchoolBaseController::GetSpawnBulletRotation(bool useSocketRot, int socketIndex) const {
    return (useSocketRot ? GetSpawnBulletTransform(socketIndex) : Object())->Rotation();
}

Vec3 SchoolBaseController::GetSpawnBulletForward(bool useSocketRot, int socketIndex) const {
    const auto socket = DicSpawnBulletPoint.Get(socketIndex);
    return useSocketRot && socket ? socket->Forward() : GetAtkForward();
}

Ref<SceneObject> SchoolBaseController::GetSpawnBulletTransform(int socketIndex) const {
    const auto socket = DicSpawnBulletPoint.Get(socketIndex);
    return socket ? socket : Object();
}

Vec3 SchoolBaseController::GetAtkForward() const { return Object()->Forward(); }

// Fires only when the row takes its rotation from the socket and that socket exists and has a
// control.
void SchoolBaseController::Fire(bool useSocketRot, int socketIndex) {
    const auto socket = DicSpawnBulletPoint.Get(socketIndex);
    if (!useSocketRot || !socket) return;
    if (const auto control = socket->Get<SchoolBulletSocketControl>()) control->Fire();
}

float SchoolBaseController::GetBulletLifeTime(float baseSeconds, std::span<const int> groupIds) const {
    return damageCom ? damageCom->GetBulletLifeTime(baseSeconds, groupIds) : baseSeconds;
}

// Returns the share of the lifetime, not the new total: a rate of 0.2 on 5 seconds gives 1. It is
// 0 for skills that don't come from the source weapon.
float SchoolBaseController::ChangeBulletLifeTime(float baseSeconds, int skillId) const {
    if (!damageCom || !damageCom->IsSourceWeaponSkill(skillId)) return 0;
    // A const method still reaches damageCom's data as mutable, so as_const makes the lookup use
    // the const subscript.
    return std::as_const(damageCom->WpTypeBulletLifeRateMagic)[CurrWeaponType()] * baseSeconds;
}

float SchoolBaseController::RangeDamageRayTest(Vec3 damagePoint, Vec3 damageForward, float distance,
                                               int skillId) const {
    if (!damageCom) return distance;
    const auto magic = damageCom->GetSkillMagic(skillId, 1);
    const bool stopsAtFirstHit = magic && magic->RangeHitNearest();

    // The ray starts at the unit's side, so that it also finds what stands between the unit and the damage point.
    const float lead = Distance(Object()->Position(), damagePoint);
    std::array<Hit, MaxRangeRayHits> buffer;
    // With a lead of 1 and a distance of 10, the ray starts 1 behind the damage point and is 11
    // long, so it still ends 10 beyond it.
    const int count = Physics::RayAll(damagePoint - damageForward * lead, damageForward, lead + distance, buffer,
                                      Physics::Usual, Triggers::Skip);

    float reach = distance;
    for (const Hit& hit : std::span(buffer).first(static_cast<std::size_t>(count))) {
        const SceneObject& object = *hit.collider->Object();
        const auto unit = object.Get<SchoolBaseController>();
        // Units that fail the skill's relation check are passed through, as if they were not
        // there.
        if (LetsRaysThrough(object) || (unit && !damageCom->CheckRelation(skillId, GetDamageCom(unit)))) continue;

        if (stopsAtFirstHit) return Distance(hit.point, damagePoint);
        // A unit without a weapon shield is hit but lets the attack go on, while scenery and
        // shields limit it. Taking the minimum makes the order of hits irrelevant: with a distance
        // of 10, a wall at 6 and a shield at 4 give a reach of 4.
        if (!unit || unit->HasWeaponShield(damagePoint)) reach = std::min(reach, Distance(hit.point, damagePoint));
    }
    return reach;
}
