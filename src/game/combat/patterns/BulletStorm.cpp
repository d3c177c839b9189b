/*
 * Plays one bullet pattern in fixed steps. OnStart fixes the row, the events and the starting
 * pose, and has to run before the first Update, which turns the game time gone by into whole
 * steps. Each step lets the events act, moves the pattern, casts what has waited long enough and
 * then casts the next group if it is due. Spots come from position, moveRotation and
 * selfRotaAngle; they are cast at once or wait in CElist for their effects. Since a cast may end
 * the pattern in mid-step, later work in that step checks IsRunning again.
 */
#include "game/combat/patterns/BulletStorm.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Skills.h"
#include "game/effects/EffectPool.h"
#include "game/ui/widgets/followers/TrackTransform.h"

using BulletMath::Yaw;
using Engine::Rotation;
using Engine::Time;
using Engine::Vec3;
using Game::EffectPool;

REGISTER(BulletStorm)

namespace {
constexpr float StepSeconds = BulletStormMgr::FixedDeltaTime;
constexpr float MinSpeed = 0.1f; // metres or degrees a second; slower than this, a pattern stands still
constexpr int FullCircle = 360;

bool IsPartOfCircle(int angleRange) { return angleRange >= 1 && angleRange < FullCircle; }

// Returns the degrees between two bullets of an even fan.
float FanStep(const BulletStormCfg& row) {
    // A single bullet has no gap, and GroupNum - 1 would divide by zero below.
    if (row.GroupNum < 2) return 0;
    // Both edges of a part circle get a bullet, so 4 bullets over 90 degrees have 3 gaps of 30. A
    // full circle has as many gaps as bullets, since its two edges would coincide: 8 bullets are
    // 45 apart.
    if (IsPartOfCircle(row.AngleRange)) return static_cast<float>(row.AngleRange / (row.GroupNum - 1));
    return FullCircle / static_cast<float>(row.GroupNum);
}

// Returns the seconds for which an effect holds bullets back. An effect that is not set holds nothing back.
float DelayOf(const std::string& effect, float seconds) { return effect.empty() ? 0 : std::max(seconds, 0.0f); }

// Returns a time that is met in the step `seconds` after `time`, however that is rounded.
double StepAfter(double time, float seconds) { return time + seconds - BulletStormMgr::HalfFixedDeltaTime; }
} // namespace

void BulletStorm::OnStart(const Engine::Ref<SchoolBaseController>& laun, std::shared_ptr<const BulletStormCfg> cfg,
                          std::span<const BulletStormEvent> events, int lv, const ObjectRef& bindTar,
                          std::optional<Vec3> pos) {
    // The deleter does nothing, so dropping this pointer destroys no object; it only makes the
    // references from ThisRun expire.
    run = std::shared_ptr<BulletStorm>(this, [](BulletStorm*) {});
    launcher = laun;
    launcherLife = laun ? laun->DamageCom() : nullptr;
    baseInfo = std::move(cfg);
    bulletCfg = Game::DamageConfig::Instance->GetBulletBaseInfo(baseInfo->BulletSkillId);
    level = lv;
    bindTarget = bindTar;
    for (const BulletStormEvent& event : events) AllRunningEvent.emplace_back(event);

    currentTime = Time::PreciseNow();
    // The half step keeps rounding from costing the last step: with a LifeTime of 1, the step at
    // 1.00 still runs and the one at 1.01 is past the end.
    endTime = currentTime + baseInfo->LifeTime + BulletStormMgr::HalfFixedDeltaTime;
    isFirstCast = true;

    // Needs the launcher, bindTarget and bulletCfg from above. It also serves as the start of the
    // blend in the first Update.
    lastBase = SampleBase();
    // A position of exactly zero counts as not given.
    position = pos && *pos != Vec3{} ? *pos : lastBase.position;
    moveRotation = lastBase.rotation;
    selfRotaAngle =
        baseInfo->IsRandomRota ? static_cast<float>(Engine::Random::Int(0, FullCircle - 1)) : baseInfo->SelfRotaAngle;
    selfRotaSpeed = baseInfo->SelfRotaSpeed;
    selfRotaAcc = baseInfo->SelfRotaAcc;
}

// The row stays, for a step that is still under way; all else that OnStart does not set begins anew.
void BulletStorm::OnFree() {
    Stop();
    launcher = nullptr;
    bindTarget = nullptr;
    syncIndex = -1;
    isIndexConfirmed = false;

    // OnStart leaves these alone, so each run begins at rest, and a pattern that is not bound
    // stays where it is until an event gives it speed.
    lifeTime = 0;
    moveSpeed = 0;
    moveAcc = 0;
    moveAngleSpeed = 0;
    moveAngleAcc = 0;
    stopSpawnNum = 0;
    lineBulletSpeed.reset();
    lineBulletAcc.reset();

    // Zero lies behind the clock of the next run, so its first step casts a group without waiting
    // for GroupDelay.
    nextGroupTime = 0;
    DelaySkillsCastTime.reset();
    AllRunningEvent.clear();
    CElist.clear();
}

// Still answers after the end of a run, because the row is kept; 0 means that there has been no
// run yet.
int BulletStorm::skillId() const { return baseInfo ? baseInfo->BulletSkillId : 0; }

bool BulletStorm::isCanCastGroup() const {
    if (!IsRunning()) return false;
    // The launcher must be alive and still have the component it had at the start. This holds back
    // new groups only: spots that already wait in CElist are cast regardless.
    return baseInfo->isKeepOnDeath || (launcher && launcher->IsAlive() && launcher->DamageCom() == launcherLife.lock());
}

bool BulletStorm::isBindChildren() const { return IsRunning() && baseInfo->isBindChildren; }

BsBindChildRotaType BulletStorm::BindChilRotaType() const {
    return IsRunning() ? baseInfo->BindChilRotaType : BsBindChildRotaType::None;
}

// ---- The base

Vec3 BulletStorm::GetBasePosition() const {
    // The bind target goes before the launcher. GetBaseRotation and GetBindSocket choose in the
    // same order, and must, or position, heading and effects would follow different objects.
    if (bindTarget) return bindTarget->Position();
    if (!launcher) return {};
    if (!bulletCfg) return launcher->Object()->Position();
    return launcher->GetSpawnBulletPoint(bulletCfg->SpawnPointIndex);
}

Rotation BulletStorm::GetBaseRotation() const {
    if (bindTarget) return bindTarget->Rotation();
    if (!launcher) return Rotation::Identity;
    if (!bulletCfg) return launcher->Object()->Rotation();
    return launcher->GetSpawnBulletRotation(bulletCfg->UseSocketRot, bulletCfg->SpawnPointIndex);
}

BulletStorm::ObjectRef BulletStorm::GetBindSocket() const {
    // Without a launcher, this returns the bind target even if it is null.
    if (bindTarget || !launcher) return bindTarget;
    return bulletCfg ? launcher->GetSpawnBulletTransform(bulletCfg->SpawnPointIndex) : launcher->Object();
}

BulletStorm::BaseSample BulletStorm::SampleBase() const {
    return {Time::PreciseNow(), GetBasePosition(), GetBaseRotation()};
}

// ---- Steps

void BulletStorm::Update() {
    currBase = SampleBase();

    // The clock moves by whole steps only, so the rest is carried over: 0.025 s behind gives 2
    // steps and leaves 0.005 s for the next frame.
    const int steps = SchoolTools::FloorToInt(static_cast<float>((currBase.time - currentTime) / StepSeconds));
    for (int i = 0; i < steps; ++i) {
        currentTime += StepSeconds;
        // Tested before each step, as the one before may have stopped the pattern. The steps left
        // over are dropped.
        if (isNeedDel()) break;
        OnFixedUpdate();
    }
    // Has to follow the steps, which blend from the previous base to this one.
    lastBase = currBase;
}

// Any cast may end the pattern, so lists are walked by index.
void BulletStorm::OnFixedUpdate() {
    // Events go first, so a new speed or a StopSpawnNum already counts in this step.
    for (std::size_t i = 0; i < AllRunningEvent.size(); ++i) AllRunningEvent[i].OnFixedUpdate(*this);
    UpdateSpeed();
    if (lineBulletSpeed && lineBulletAcc) *lineBulletSpeed += *lineBulletAcc * StepSeconds;

    if (DelaySkillsCastTime && currentTime > *DelaySkillsCastTime) {
        // Cleared before the launch, so that the postponed group is cast once.
        DelaySkillsCastTime.reset();
        LaunchGroup(/*waitedForStartEffect=*/true);
    }
    UpdateWaitingSpots();

    if (currentTime >= nextGroupTime && isCanCastGroup()) {
        // The start effect's delay is added to the usual wait. With a GroupDelay of 0.5 and a
        // StartEffDelay of 1, the first group comes after 1 s and the second after 1.5 s, still
        // 0.5 apart.
        float wait = baseInfo->GroupDelay;
        // A skipped group uses up its GroupDelay like one that is cast.
        if (stopSpawnNum > 0)
            --stopSpawnNum;
        else
            wait += CastGroupBullet();
        nextGroupTime = StepAfter(currentTime, wait);
    }
    // Grows last, so events see an age of 0 in the first step.
    lifeTime += StepSeconds;
}

void BulletStorm::UpdateSpeed() {
    moveSpeed += moveAcc * StepSeconds;
    moveAngleSpeed += moveAngleAcc * StepSeconds;
    selfRotaSpeed += selfRotaAcc * StepSeconds;

    // The base is only known once a frame; the steps between get a blend.
    const double span = currBase.time - lastBase.time;
    // For a frame from 10.00 to 10.04, the step at 10.01 gets a share of 0.25. If no time lies
    // between the samples, the current base is taken as it is.
    const float share = span > 0 ? static_cast<float>((currentTime - lastBase.time) / span) : 1;
    if (baseInfo->isBindRotation) moveRotation = Lerp(lastBase.rotation, currBase.rotation, share);

    // A bound position overrides the pattern's own travel. Otherwise 6 m/s moves it 0.06 m a step,
    // and a negative speed moves it backwards.
    if (baseInfo->isBindPosition)
        position = Lerp(lastBase.position, currBase.position, share);
    else if (std::abs(moveSpeed) > MinSpeed)
        position += moveRotation * Vec3::Forward * moveSpeed * StepSeconds;

    // A bound heading is set anew in each step, so turning it here would not last.
    if (!baseInfo->isBindRotation && std::abs(moveAngleSpeed) > MinSpeed) AddMoveAngle(moveAngleSpeed * StepSeconds);
    if (std::abs(selfRotaSpeed) > MinSpeed)
        selfRotaAngle = AngleNormalized(selfRotaAngle + selfRotaSpeed * StepSeconds);
}

// With the yaw on the left, the turn is about the world's axis even if the heading is tilted.
// Normalizing keeps rounding errors from piling up over many turns.
void BulletStorm::AddMoveAngle(float addVal) { moveRotation = (Yaw(addVal) * moveRotation).Normalized(); }

float BulletStorm::AngleNormalized(float oriAngle) {
    // The sign is kept: 370 becomes 10 and -370 becomes -10, while 360 itself stays.
    return std::abs(oriAngle) > FullCircle ? std::fmod(oriAngle, static_cast<float>(FullCircle)) : oriAngle;
}

// ---- Casting

BulletStorm::CastEffctPosQua BulletStorm::GetBulletPosQua(int idx) const {
    const BulletStormCfg& row = *baseInfo;
    const auto range = static_cast<float>(row.AngleRange);

    float angle = selfRotaAngle;
    if (row.AngleRandom) {
        // Drawn evenly to both sides of the spin: a range of 90 gives -45 to 45, and a full circle
        // -180 to 180. A launcher without a DamageCom draws nothing, and the bullet keeps the
        // spin's direction.
        const float half = IsPartOfCircle(row.AngleRange) ? range / 2 : FullCircle / 2;
        if (launcher && launcher->DamageCom()) angle += launcher->DamageCom()->random.Range(-half, half);
    } else if (const float step = FanStep(row); step != 0) {
        // Centres the fan on the spin: 4 bullets over 90 degrees go to -45, -15, 15 and 45. A
        // single bullet has a step of 0 and skips this, so it flies straight ahead instead of
        // along the fan's edge.
        angle += step * static_cast<float>(idx) - range / 2;
    }

    const Rotation direction = Yaw(angle) * moveRotation;
    // The offset turns with the heading but not with the spin, so the bullets circle around a
    // shifted centre.
    const Vec3 origin = position + moveRotation * Vec3{row.PosOffset.x, 0, row.PosOffset.y};
    const Vec3 spot = origin + direction * Vec3::Forward * row.Radius + Vec3::Up * row.YOffset;
    // AngleOffset turns the bullet only, not its place on the circle. At 180, a ring of bullets
    // faces inwards.
    return {spot, Yaw(static_cast<float>(row.AngleOffset)) * direction};
}

// Returns the seconds by which the start effect postpones the group, and with it all later ones.
float BulletStorm::CastGroupBullet() {
    if (baseInfo->GroupNum < 1 || !launcher) return 0;

    // The exchange uses up the first cast whether or not there is a start effect.
    if (std::exchange(isFirstCast, false) && !baseInfo->StartEffect.empty()) {
        ShowNoDamageEffect(baseInfo->StartEffect, {position, GetBulletPosQua(0).qua}, /*mayFollow=*/false);
        if (baseInfo->StartEffDelay > 0) {
            DelaySkillsCastTime = StepAfter(currentTime, baseInfo->StartEffDelay);
            return baseInfo->StartEffDelay;
        }
    }
    LaunchGroup(/*waitedForStartEffect=*/false);
    return 0;
}

// Places the spots of one group, and casts each at once or after its effects.
void BulletStorm::LaunchGroup(bool waitedForStartEffect) {
    const BulletStormCfg& row = *baseInfo;
    // A warning is shown only if a cast effect follows it.
    const bool warns = !row.WarningEffect.empty() && !row.CastEffect.empty();
    const float warningSeconds = DelayOf(row.WarningEffect, row.WarningEffDelay);
    // The delays follow each other: with 0.5 for the warning and 0.3 for the cast effect, the
    // warning shows at once, the cast effect after 0.5 s and the bullet after 0.8 s.
    const float waitSeconds = warningSeconds + DelayOf(row.CastEffect, row.CastEffDelay);

    for (int idx = 0; idx < row.GroupNum && IsRunning(); ++idx) {
        // The spot is settled now, so a bullet appears where its effects announced it, even if the
        // pattern has moved on meanwhile.
        WaitingSpot bullet{.spot = GetBulletPosQua(idx), .castTime = StepAfter(currentTime, waitSeconds)};
        if (warns) ShowNoDamageEffect(row.WarningEffect, bullet.spot, /*mayFollow=*/true);

        if (warns && warningSeconds > 0)
            bullet.castEffectTime = StepAfter(currentTime, warningSeconds);
        else
            ShowNoDamageEffect(row.CastEffect, bullet.spot, /*mayFollow=*/warns || waitedForStartEffect);

        if (waitSeconds > 0)
            CElist.push_back(bullet);
        else
            CastSKill(bullet.spot);
    }
}

void BulletStorm::UpdateWaitingSpots() {
    for (std::size_t i = 0; i < CElist.size(); ++i) {
        WaitingSpot& bullet = CElist[i];
        if (bullet.castEffectTime && currentTime > *bullet.castEffectTime) {
            bullet.castEffectTime.reset();
            ShowNoDamageEffect(baseInfo->CastEffect, bullet.spot, /*mayFollow=*/true);
        }
        if (currentTime > bullet.castTime) CastSKill(bullet.spot);
    }
    // Erased after the walk, as the indexes must hold during it. The test is the same as for
    // casting, so each spot is cast at most once.
    std::erase_if(CElist, [this](const WaitingSpot& bullet) { return currentTime > bullet.castTime; });
}

// The spot is passed by value and the launcher held in a local, so both outlast a cast that ends
// the pattern or changes its lists.
void BulletStorm::CastSKill(CastEffctPosQua spot) {
    const Engine::Ref<SchoolBaseController> caster = launcher;
    if (!caster || !IsRunning()) return;

    const Game::ShotOrigin origin{.pose = Game::ShotPose{spot.pos, spot.qua}, .pattern = shared_from_this()};
    caster->CastSkill(baseInfo->BulletSkillId, level, nullptr, spot.pos, origin);
}

void BulletStorm::ShowNoDamageEffect(const std::string& path, const CastEffctPosQua& spot, bool mayFollow) const {
    if (path.empty() || !launcher || !launcher->Object()->IsActive()) return;
    const ObjectRef effect = EffectPool::Spawn(path, spot.pos, spot.qua);
    if (!effect) return;

    EffectPool::AutoFree(effect);
    if (!mayFollow) return;

    // The offset keeps the effect at the pattern's origin relative to the socket. Otherwise a
    // TrackTransform that the effect brings along is switched off, so that it stays at its spot.
    if (baseInfo->isCastEffMove)
        TrackTransform::SetParticleTrack(effect, GetBindSocket(), position - GetBindSocket()->Position());
    else if (const auto follower = effect->Get<TrackTransform>())
        follower->SetEnabled(false);
}
