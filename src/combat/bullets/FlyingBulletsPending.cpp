/*
 * Registers seven kinds of flying bullet and defines their start, movement, landing and contact
 * hooks. Each hook passes its name to NOT_BUILT and changes no position or speed. The reported
 * text leaves out the class, so BaseMove or OnStart alone doesn't say which kind of bullet was
 * running. The queries of the line bullet return default values.
 */
#include "combat/bullets/FlyingBullets.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// Each class is written with its namespace because the definitions here stand outside it.
REGISTER(Game::SchoolLineBullet)
REGISTER(Game::SchoolFixedSpeedBullet)
REGISTER(Game::SchoolFixedTimeBullet)
REGISTER(Game::SchoolClimbBullet)
REGISTER(Game::SchoolFixedLandingBullet)
REGISTER(Game::SchoolJumpBullet)
REGISTER(Game::SchoolCustomBullet)

auto Game::SchoolLineBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolLineBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

// The optional keeps "no landing point" apart from a landing point at the origin. This body does
// not forward the value to any DoSetLandingPos.
auto Game::SchoolLineBullet::SetLandingPos(std::optional<Engine::Vec3>) -> void { NOT_BUILT("SetLandingPos"); }

auto Game::SchoolLineBullet::ChasingFrame(float) -> void { NOT_BUILT("ChasingFrame"); }

// The speed is 0, so a step computed as speed times frame time is 0 as well, and a flight time
// computed as distance over speed would divide by zero.
auto Game::SchoolLineBullet::MoveSpeed() const -> float {
    NOT_BUILT("MoveSpeed");
    return {};
}

auto Game::SchoolLineBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

// Being const, it can be asked for a direction without disturbing the flight. Its result is the
// same default vector for any time and position.
auto Game::SchoolLineBullet::WayIn(float, Engine::Vec3) const -> Engine::Vec3 {
    NOT_BUILT("WayIn");
    return {};
}

auto Game::SchoolFixedSpeedBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolFixedSpeedBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

// Three classes here define this hook with the same signature. The optional may be empty, so a
// body that reads it must test it first.
auto Game::SchoolFixedSpeedBullet::DoSetLandingPos(std::optional<Engine::Vec3>) -> void {
    NOT_BUILT("DoSetLandingPos");
}

auto Game::SchoolFixedSpeedBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

auto Game::SchoolFixedSpeedBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

auto Game::SchoolFixedTimeBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolFixedTimeBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolFixedTimeBullet::DoSetLandingPos(std::optional<Engine::Vec3>) -> void { NOT_BUILT("DoSetLandingPos"); }

auto Game::SchoolFixedTimeBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

// Neither this nor OnStart calls PlanLob, so starting a climbing bullet plans no path.
auto Game::SchoolClimbBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolClimbBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolClimbBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

auto Game::SchoolClimbBullet::DoHomingRandom(Engine::Rotation) -> void { NOT_BUILT("DoHomingRandom"); }

auto Game::SchoolClimbBullet::PlanLob() -> void { NOT_BUILT("PlanLob"); }

// Both parameters are floats, so swapped arguments compile without a warning.
auto Game::SchoolClimbBullet::SetSlimbAccInfo(float, float) -> void { NOT_BUILT("SetSlimbAccInfo"); }

auto Game::SchoolFixedLandingBullet::DoSetLandingPos(std::optional<Engine::Vec3>) -> void {
    NOT_BUILT("DoSetLandingPos");
}

// The collider is a reference that belongs to the caller, and nothing here keeps it beyond the
// call.
auto Game::SchoolFixedLandingBullet::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

// Reports the same text as the climbing bullet's PlanLob, so the two can't be told apart by name.
auto Game::SchoolFixedLandingBullet::PlanLob() -> void { NOT_BUILT("PlanLob"); }

auto Game::SchoolJumpBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolJumpBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }

auto Game::SchoolJumpBullet::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

// This class defines just a start and a movement hook here, with no landing or contact hook of its
// own.
auto Game::SchoolCustomBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolCustomBullet::BaseMove() -> void { NOT_BUILT("BaseMove"); }
