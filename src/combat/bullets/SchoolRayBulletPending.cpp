/*
 * Defines the ray bullet with bodies that report their name to NOT_BUILT and do no sweeping,
 * turning or ground placement. SchoolRayEndEffect is registered beside it but gets no method here.
 * BeginSweep leaves no state for Sweep, and EndBullet triggers no other method.
 */
#include "combat/bullets/SchoolRayBullet.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolRayBullet)
REGISTER(Game::SchoolRayEndEffect)

auto Game::SchoolRayBullet::step2DirType() const -> Game::SchoolRayBullet::SweepDirection {
    // The value-initialised result is not derived from any sweep step. If SweepDirection is an
    // enum, this is its zero value, which need not have a named enumerator.
    NOT_BUILT("step2DirType");
    return {};
}

auto Game::SchoolRayBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolRayBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolRayBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolRayBullet::EndBullet() -> void { NOT_BUILT("EndBullet"); }

auto Game::SchoolRayBullet::isCanBindStorm() const -> bool {
    // A constant false, so a branch guarded by it is not taken.
    NOT_BUILT("isCanBindStorm");
    return {};
}

auto Game::SchoolRayBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

auto Game::SchoolRayBullet::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::SchoolRayBullet::MoveWithAutoTurn() -> void { NOT_BUILT("MoveWithAutoTurn"); }

auto Game::SchoolRayBullet::MakeGroundEffect() -> void { NOT_BUILT("MakeGroundEffect"); }

auto Game::SchoolRayBullet::PlaceGroundEffect(Engine::Vec3) -> void { NOT_BUILT("PlaceGroundEffect"); }

auto Game::SchoolRayBullet::BeginSweep() -> void { NOT_BUILT("BeginSweep"); }

auto Game::SchoolRayBullet::FaceEnemy() -> void { NOT_BUILT("FaceEnemy"); }

auto Game::SchoolRayBullet::Sweep() -> void { NOT_BUILT("Sweep"); }
