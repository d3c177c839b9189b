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
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using Online::DamageStatusCastSkill;

namespace {
constexpr Vec3 DefaultMuzzleOffset{0, 0.5f, 0};
constexpr float MinForcedAngle = 0.01f; // degrees
constexpr std::size_t MaxRangeRayHits = 30;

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

bool LetsRaysThrough(const SceneObject& object) {
    return object.Tag() == Tags::TAG_TRIGGER || object.Tag() == Tags::TAG_BULLETTHROUGH ||
           object.Get<SchoolBulletBase>();
}

// Hands a pair of the server's rolls to the combat component, if one is waiting.
void HandOver(std::pair<int, int>& waiting, int& first, int& second) {
    if (waiting.first >= 1 || waiting.second >= 1) std::tie(first, second) = std::exchange(waiting, {});
}
} // namespace

void SchoolBaseController::SpawnBullet(const std::shared_ptr<BulletBaseInfo>& bulletInfo, const OnSpawn& onSpawn, int,
                                       std::optional<Vec3> forcePos, std::optional<Rotation> forceQua,
                                       const OnCreateDelayBullet& onCreateDelayBullet) {
    BulletBaseInfo& row = *bulletInfo;
    auto [position, rotation] = ChooseSpawnPose(row, forcePos, forceQua, onCreateDelayBullet);
    if (row.IgnoreY) rotation = WithoutPitch(rotation);

    const auto object = EffectPool::SpawnBullet(row.MoveType, row.BulletPath(), position, rotation);
    if (!object) return;
    object->SetTag(std::string(Tags::TAG_BULLET));

    const auto bullet = SchoolBulletBase::GetOrAdd(*object, row.MoveType);
    bullet->SetEnabled(true);
    bullet->Init();
    bullet->baseInfo = bulletInfo;
    PlayCreateSound(row, object);
    if (const float angle = forceSpawnBulletAngle.value_or(0); std::abs(angle) > MinForcedAngle)
        bullet->AddMoveDirOffsetAngle(angle);

    onSpawn(bullet);
    Online::ServerDebug::BulletDebug(*bullet);
    AttachSmoke(row, *bullet);
    OnSpawnBullet(row.SpawnPointIndex);
}

std::pair<Vec3, Rotation> SchoolBaseController::ChooseSpawnPose(const BulletBaseInfo& row, std::optional<Vec3> forcePos,
                                                                std::optional<Rotation> forceQua,
                                                                const OnCreateDelayBullet& onCreateDelayBullet) {
    if (DamageStatusCastSkill::IsServerCall)
        return {DamageStatusCastSkill::SpawnPosition, DamageStatusCastSkill::SpawnRotation};

    if (forcePos && forceQua) {
        lastSpawnPos = *forcePos;
        lastSpawnQua = *forceQua;
        return {lastSpawnPos, lastSpawnQua};
    }

    if (forceSpawnBulletPos && forceSpawnBulletRot) {
        lastSpawnPos = *forceSpawnBulletPos;
        lastSpawnQua = *forceSpawnBulletRot;
    } else {
        Fire(row.UseSocketRot, row.SpawnPointIndex);
        lastSpawnQua = GetSpawnBulletRotation(row.UseSocketRot, row.SpawnPointIndex);
        lastSpawnPos = GetSpawnBulletPoint(row.SpawnPointIndex, row.UseBombingPos);
    }
    const std::pair pose(lastSpawnPos, lastSpawnQua);
    onCreateDelayBullet(pose.first, pose.second);
    return pose;
}

void SchoolBaseController::SetForceSpawnBulletInfo(Vec3 position, Rotation rotation, float angle) {
    forceSpawnBulletPos = position;
    forceSpawnBulletRot = rotation;
    forceSpawnBulletAngle = angle;
}

void SchoolBaseController::ClearForceSpawnBulletInfo() {
    forceSpawnBulletPos.reset();
    forceSpawnBulletRot.reset();
    forceSpawnBulletAngle.reset();
}

Vec3 SchoolBaseController::GetSpawnBulletPoint(int socketIndex, bool useBombingPos) const {
    if (useBombingPos && posBombing) {
        const BombingInfo* bombing = damageCom ? damageCom->currBombInfo() : nullptr;
        return bombing ? bombing->posBombing : *posBombing;
    }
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

void SchoolBaseController::Fire(bool useSocketRot, int socketIndex) {
    const auto socket = DicSpawnBulletPoint.Get(socketIndex);
    if (!useSocketRot || !socket) return;
    if (const auto control = socket->Get<SchoolBulletSocketControl>()) control->Fire();
}

float SchoolBaseController::GetBulletLifeTime(float baseSeconds, std::span<const int> groupIds) const {
    return damageCom ? damageCom->GetBulletLifeTime(baseSeconds, groupIds) : baseSeconds;
}

float SchoolBaseController::ChangeBulletLifeTime(float baseSeconds, int skillId) const {
    if (!damageCom || !damageCom->IsSourceWeaponSkill(skillId)) return 0;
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
    const int count = Physics::RayAll(damagePoint - damageForward * lead, damageForward, lead + distance, buffer,
                                      Physics::Usual, Triggers::Skip);

    float reach = distance;
    for (const Hit& hit : std::span(buffer).first(static_cast<std::size_t>(count))) {
        const SceneObject& object = *hit.collider->Object();
        const auto unit = object.Get<SchoolBaseController>();
        if (LetsRaysThrough(object) || (unit && !damageCom->CheckRelation(skillId, GetDamageCom(unit)))) continue;

        if (stopsAtFirstHit) return Distance(hit.point, damagePoint);
        if (!unit || unit->HasWeaponShield(damagePoint)) reach = std::min(reach, Distance(hit.point, damagePoint));
    }
    return reach;
}

void SchoolBaseController::SetOnlineEraseBulRat(int first, int second) {
    if (!damageCom) {
        eraseBulletRates = {first, second};
        return;
    }
    damageCom->EraseBulRateLst1 = first;
    damageCom->EraseBulRateLst2 = second;
    damageCom->EraseBulRateIndx = 0;
}

void SchoolBaseController::UseOnlineEraseBulRat() {
    if (damageCom) HandOver(eraseBulletRates, damageCom->EraseBulRateLst1, damageCom->EraseBulRateLst2);
}

void SchoolBaseController::SetOnlineNotCostAmmoRate(int first, int second) {
    if (!damageCom) {
        freeShotRates = {first, second};
        return;
    }
    damageCom->notCostAmmoRateLst1 = first;
    damageCom->notCostAmmoRateLst2 = second;
    damageCom->notCostAmmoRateIndx = 0;
}

void SchoolBaseController::UseOnlineNotCostAmmoRate() {
    if (damageCom) HandOver(freeShotRates, damageCom->notCostAmmoRateLst1, damageCom->notCostAmmoRateLst2);
}
