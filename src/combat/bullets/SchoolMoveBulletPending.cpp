/*
 * Defines the moving bullet and its separate obstacle-collider type with marker-only bodies.
 * Contact callbacks do not forward to doTrigger, and homing, wandering and reflecting do not feed
 * one another. Methods with a result return false, zero or a value-initialised vector after the
 * marker.
 */
#include "combat/bullets/SchoolMoveBullet.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolMoveBullet)
REGISTER(Game::SchoolMoveBulletObsCollider)

auto Game::SchoolMoveBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolMoveBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolMoveBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolMoveBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

// The target is neither stored nor its ownership shared, so a later FlyToHomingTarget has nothing
// from this call to work with.
auto Game::SchoolMoveBullet::SetHomingTarget(const std::shared_ptr<Game::DamageCompent>&) -> void {
    NOT_BUILT("SetHomingTarget");
}

auto Game::SchoolMoveBullet::BeErase(Engine::Vec3) -> void { NOT_BUILT("BeErase"); }

auto Game::SchoolMoveBullet::DealDamageCheck(const Engine::Ref<SchoolBaseController>&) -> bool {
    NOT_BUILT("DealDamageCheck");
    return {};
}

auto Game::SchoolMoveBullet::OnHitNPC(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("OnHitNPC"); }

auto Game::SchoolMoveBullet::OnHitObstruct(const Engine::Ref<Engine::Collider>&) -> void { NOT_BUILT("OnHitObstruct"); }

auto Game::SchoolMoveBullet::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Game::SchoolMoveBullet::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::SchoolMoveBullet::DoHomingRandom(Engine::Rotation) -> void { NOT_BUILT("DoHomingRandom"); }

auto Game::SchoolMoveBullet::FindHomingTarget() -> void { NOT_BUILT("FindHomingTarget"); }

auto Game::SchoolMoveBullet::CustomSpeedRate() const -> float {
    // A rate of 0 is not neutral when multiplied in: a speed of 10 becomes 10 * 0 = 0, whereas a
    // neutral factor would be 1. GetWeaponTypeMagicSpeedRate gives the same value.
    NOT_BUILT("CustomSpeedRate");
    return {};
}

auto Game::SchoolMoveBullet::GetWeaponTypeMagicSpeedRate() const -> float {
    NOT_BUILT("GetWeaponTypeMagicSpeedRate");
    return {};
}

auto Game::SchoolMoveBullet::LevelReflect(Engine::Vec3, Engine::Vec3) -> Engine::Vec3 {
    // Neither input vector affects the result, so swapping the two arguments makes no difference
    // to this body.
    NOT_BUILT("LevelReflect");
    return {};
}

auto Game::SchoolMoveBullet::Wander() -> void { NOT_BUILT("Wander"); }

auto Game::SchoolMoveBullet::FlyToHomingTarget() -> void { NOT_BUILT("FlyToHomingTarget"); }

auto Game::SchoolMoveBullet::doTrigger(Engine::Collider&) -> void { NOT_BUILT("doTrigger"); }

auto Game::SchoolMoveBullet::ExplodeBlackBullet(const Engine::Collider&) -> void { NOT_BUILT("ExplodeBlackBullet"); }

auto Game::SchoolMoveBullet::Rebound(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("Rebound"); }

auto Game::SchoolMoveBullet::TryReflect() -> bool {
    NOT_BUILT("TryReflect");
    return {};
}

auto Game::SchoolMoveBullet::HitsDealtTo(int) const -> int {
    // Zero is returned for every id, with no per-target count behind it.
    NOT_BUILT("HitsDealtTo");
    return {};
}

// This callback belongs to the collider type, not to SchoolMoveBullet, and it does not pass the
// contact on to the bullet.
auto Game::SchoolMoveBulletObsCollider::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }
