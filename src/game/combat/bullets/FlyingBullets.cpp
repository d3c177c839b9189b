/*
 * Moves bullets along their paths: straight, in a circle, to a point, in a lob, in bounces or
 * along a table of points. Init clears what the last flight of a pooled object left behind,
 * OnStart turns the row and the landing position into directions, speeds and accelerations, and
 * BaseMove spends one DeltaTime on them. A landing position therefore has to arrive between Init,
 * which clears it, and OnStart, which reads it. Straight flights go through MoveBy, while lobs,
 * bounces and tracks set the position outright.
 */
#include "game/combat/bullets/FlyingBullets.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/BulletVisuals.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Bullets.h"
#include "game/utils/Layers.h"
#include <array>
#include <span>

using BulletMath::Horizontal;
using BulletMath::Rate;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SchoolLineBullet, Game::SchoolPointBullet, Game::SchoolFixedSpeedBullet, Game::SchoolFixedTimeBullet,
         Game::SchoolClimbBullet, Game::SchoolFixedLandingBullet, Game::SchoolJumpBullet, Game::SchoolCustomBullet)

namespace Game {
namespace {
// Moves a bullet at that velocity and lets it face where it goes.
void Fly(Engine::SceneObject& bullet, Vec3 velocity, float seconds) {
    bullet.SetPosition(bullet.Position() + velocity * seconds);
    bullet.SetForward(velocity);
}
} // namespace

// ---- Line

void SchoolLineBullet::Init() {
    SchoolMoveBullet::Init();
    isRoundBullet = false;
    standardPoint.reset();
}

void SchoolLineBullet::_Destroy() {
    // A repeated call must not work out the fade-out again or run the base's ending twice.
    if (hasEnded) return;
    delayDestoryTime = SimpleBulletFeature::GetFadeOutTime(Object(), isDesByTimeEnd);
    SchoolMoveBullet::_Destroy();
}

void SchoolLineBullet::SetLandingPos(std::optional<Vec3> TargetPos) {
    // Under other settings the target is dropped and the shot flies ahead from its muzzle.
    if (baseInfo->NotSetLandingPos == AlwaysSetLandingPos) DoSetLandingPos(TargetPos);
}

float SchoolLineBullet::MoveSpeed() const {
    // The speed of a parent pattern outranks the row. Without one, a lone parameter is a constant
    // speed and a longer list is a curve: 0,5,1,20 goes from 5 to 20 m/s in the first second and
    // so covers 12.5 m.
    if (const auto patternSpeed = bindParentBsSpeed()) return *patternSpeed + changeSpeed;
    if (!baseInfo || baseInfo->MoveParams.size() <= 1) return MoveParam(0) + changeSpeed;

    const float speed = SchoolTools::ArrValue2IntbyLevel(baseInfo->MoveParams, Time::Now() - startTime);
    // A negative curve value means a standstill, so changeSpeed is not added to it.
    return speed < 0 ? 0 : speed + changeSpeed;
}

Vec3 SchoolLineBullet::WayIn(float seconds, Vec3 direction) const {
    return direction * (MoveSpeed() * CustomSpeedRate() * GetWeaponTypeMagicSpeedRate() * seconds);
}

void SchoolLineBullet::ChasingFrame(float deltaTime) { MoveBy(WayIn(deltaTime, Object()->Forward())); }

bool SchoolLineBullet::HitsWallBeforeMuzzle() {
    constexpr float MaxArmMetres = 2;
    constexpr std::size_t MaxHits = 8;

    // The arm is level, so the ray starts at the launcher's place but at the bullet's height. For
    // a launcher at the origin and a bullet at (0, 0.6, 1) it runs 1 m from (0, 0.6, 0).
    const Vec3 arm = Launcher ? Horizontal(Object()->Position() - Launcher->Object()->Position()) : Vec3();
    const float length = arm.Length();
    // A zero arm has no direction to divide out.
    if (length == 0 || length > MaxArmMetres) return false;

    std::array<Engine::Hit, MaxHits> hits;
    const int count = Engine::Physics::RayAll(Object()->Position() - arm, arm / length, length, hits,
                                              Engine::Physics::Usual, Engine::Triggers::Skip);
    for (const Engine::Hit& hit : std::span(hits).first(static_cast<std::size_t>(count))) {
        if (UnitOf(*hit.collider) || CheckColliderTag(Launcher, *hit.collider)) continue;
        RunInto(*hit.collider);
        // The first collider that is neither a unit nor excluded by its tag decides. The bullet
        // may survive it, and then makes its normal move.
        return hasEnded;
    }
    return false;
}

void SchoolLineBullet::BaseMove() {
    if (isFirstFrame && HitsWallBeforeMuzzle()) return;

    if (!isRoundBullet) {
        MoveBy(WayIn(DeltaTime(), Object()->Forward()));
        return;
    }

    // The circle is laid out on the first move because isRoundBullet is set after the start. The
    // forward is stored since circling turns the bullet itself. With a radius of 2 m, 180 degrees
    // a second and no speed, the bullet is 4 m ahead after one second.
    if (!standardPoint) {
        standardForward = Object()->Forward();
        standardPoint = Object()->Position() + standardForward * radius;
    }
    *standardPoint += WayIn(DeltaTime(), standardForward);
    Object()->TurnAround(*standardPoint, Vec3::Up, palstance * Time::Delta());
}

// ---- Straight to a point

void SchoolPointBullet::Init() {
    SchoolMoveBullet::Init();
    LandingPos.reset();
}

void SchoolPointBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);

    BronPos = Object()->Position();
    // Without a landing position the way is zero, and so is the movement.
    way = LandingPos.value_or(BronPos) - BronPos;
    if (MoveParam(0) != 1) way = Horizontal(way);
    BaseMoveDir = way.Normalized();
    Object()->SetForward(BaseMoveDir);
}

void SchoolPointBullet::BaseMove() { MoveBy(BaseMoveDir * MoveSpeed() * DeltaTime()); }

void SchoolFixedSpeedBullet::CustomFixedUpdate() {
    SchoolPointBullet::CustomFixedUpdate();
    // Only level distance counts, and overshooting counts as arrival. A zero way ends the bullet
    // at its first update.
    if (Horizontal(Object()->Position() - BronPos).Length() >= Horizontal(way).Length()) _Destroy();
}

void SchoolFixedTimeBullet::OnStart(const ShotOrigin& origin) {
    SchoolPointBullet::OnStart(origin);
    // Needs the way that the base has just measured: 20 m in a life of 2 s gives 10 m/s.
    moveSpeed = Rate(way.Length(), delTime - startTime);
}

// ---- Lobs

void SchoolClimbBullet::Init() {
    SchoolMoveBullet::Init();
    LandingPos.reset();
}

void SchoolClimbBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);
    PlanLob();
}

void SchoolClimbBullet::PlanLob() {
    const Vec3 forward = Object()->Forward();
    BaseMoveDir = Horizontal(forward).Normalized();
    // Only the height of this point shapes the lob, through the fall computed next.
    LandingPos = FindRoadPosition(Object()->Position() + forward * (MoveSpeed() * baseInfo->LifeTime));
    SetSlimbAccInfo(MoveParam(1), baseInfo->LifeTime * MoveParam(2));
}

// LandingPos must be set by now. Take a climb of 8 m/s for 0.5 s in a life of 2 s, from 0.6 m
// above the landing height: it slows by 16 m/s², rises 2 m, and has 2.6 m to fall in 1.5 s, which
// takes about 2.31 m/s².
void SchoolClimbBullet::SetSlimbAccInfo(float nClimbSpeed, float upTime) {
    ClimbSpeed = upTime > 0 ? nClimbSpeed : 0;
    ClimbUpAcc = Rate(ClimbSpeed, upTime);

    const float drop = ClimbSpeed * upTime / 2 + (Object()->Position().y - LandingPos->y);
    const float downTime = baseInfo->LifeTime - upTime;
    ClimbDownAcc = downTime > 0 ? 2 * drop / (downTime * downTime) : 0;
}

void SchoolClimbBullet::BaseMove() {
    ClimbSpeed -= (ClimbSpeed > 0 ? ClimbUpAcc : ClimbDownAcc) * DeltaTime();
    Fly(*Object(), BaseMoveDir * MoveSpeed() + Vec3::Up * ClimbSpeed, DeltaTime());
}

void SchoolClimbBullet::DoHomingRandom(Engine::Rotation rotation) {
    SchoolMoveBullet::DoHomingRandom(rotation);
    // BaseMove flies along this vector and resets the facing from it, so turning the object alone
    // would be undone in the next move.
    BaseMoveDir = rotation * BaseMoveDir;
}

void SchoolFixedLandingBullet::PlanLob() {
    const Vec3 position = Object()->Position();
    if (!LandingPos) LandingPos = FindRoadPosition(position);

    const Vec3 way = Horizontal(*LandingPos - position);
    BaseMoveDir = way.Normalized();
    // The horizontal speed follows from the distance, so the row's parameters begin with the climb
    // here. With no target the bullet goes up and comes down on the spot.
    moveSpeed = Rate(way.Length(), baseInfo->LifeTime);
    SetSlimbAccInfo(MoveParam(0), baseInfo->LifeTime * MoveParam(1));
}

void SchoolFixedLandingBullet::ContactBegan(Engine::Collider& other) {
    if (IsRspTrigger()) SchoolClimbBullet::ContactBegan(other);
}

// ---- Jump

void SchoolJumpBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);
    BaseMoveDir = Horizontal(Object()->Forward()).Normalized();
    ClimbSpeed = YSpeed();
}

void SchoolJumpBullet::BaseMove() {
    ClimbSpeed -= YAcc() * DeltaTime();
    Fly(*Object(), BaseMoveDir * MoveSpeed() + Vec3::Up * ClimbSpeed, DeltaTime());
}

void SchoolJumpBullet::ContactBegan(Engine::Collider& other) {
    // Each touch of the road restores the full jump speed, so hops do not lose height, and the
    // base is not told of the contact.
    if (!other.IsTrigger() && other.Object()->Layer() == Layers::Road)
        ClimbSpeed = YSpeed();
    else
        SchoolMoveBullet::ContactBegan(other);
}

// ---- Custom track

void SchoolCustomBullet::OnStart(const ShotOrigin& origin) {
    SchoolMoveBullet::OnStart(origin);

    const Engine::Rotation facing = Object()->Rotation();
    track.clear();
    for (const auto& point : GameConfig::GetCustomBulletMove(baseInfo->CustomTrack))
        track.push_back(facing * Vec3{point->nX * nScaleX(), 0, point->nY * nScaleY()});

    // A loop count of zero or less is taken as one. Two loops in a life of 2 s last 1 s each.
    oneTime = baseInfo->LifeTime / (nLoop() > 0 ? nLoop() : 1);
    BeginLoop(-1);
}

void SchoolCustomBullet::BeginLoop(int index) {
    start = Object()->Position();
    moveTime = 0;
    lastIndex = index;
    pointFraction = 0;
}

void SchoolCustomBullet::BaseMove() {
    if (track.empty()) return;

    const int count = static_cast<int>(track.size());
    // The fraction carries over between frames. With 100 points a second and frames of 0.004 s
    // each frame adds 0.4, so the third reaches 1.2, moves one point and keeps 0.2; without the
    // carry the bullet would stand still.
    pointFraction += Rate(DeltaTime() * static_cast<float>(count) * CustomSpeedRate(), oneTime);
    const int points = Engine::Cut(pointFraction);
    pointFraction -= static_cast<float>(points);

    // Loops end by time and not by points, so a raised speed rate makes the bullet wait at the
    // last point.
    const int index = Engine::Clamp(lastIndex + points, 0, count - 1);
    if (index != std::exchange(lastIndex, index)) {
        const Vec3 next = start + track[index];
        // The facing is taken from the old position, so it has to be set before the move.
        Object()->SetForward(next - Object()->Position());
        Object()->SetPosition(next);
    }

    // The next loop starts where this one stopped, so a 5 m track leads to 10 m in two loops.
    if (moveTime >= oneTime)
        BeginLoop(0);
    else
        moveTime += DeltaTime();
}
} // namespace Game
