/*
 * Supplies linkable bodies for the FightJoystick pointer handlers, lifecycle hooks and movement
 * queries. The bodies do not call one another or touch a member, so a pointer event leads no
 * further than NOT_BUILT. Queries end in a value-initialised return.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/controls/FightJoystick.h"

auto Game::FightJoystick::GetMoveOffset() -> Engine::Vec2 {
    NOT_BUILT("GetMoveOffset");
    return {};
}

// The result is 0.0f, which a caller cannot tell apart from a real angle of zero.
auto Game::FightJoystick::GetMoveAngle() -> float {
    NOT_BUILT("GetMoveAngle");
    return {};
}

auto Game::FightJoystick::OffsetToAngle(Engine::Vec2) -> float {
    NOT_BUILT("OffsetToAngle");
    return {};
}

auto Game::FightJoystick::SetMoveOffset(Engine::Vec2) -> void { NOT_BUILT("SetMoveOffset"); }

auto Game::FightJoystick::StopMove() -> void { NOT_BUILT("StopMove"); }

auto Game::FightJoystick::StopAttack() -> void { NOT_BUILT("StopAttack"); }

// The event arrives as a shared_ptr by value, so the parameter shares ownership until the call
// ends.
auto Game::FightJoystick::OnMovePointerDown(std::shared_ptr<Engine::PointerData>) -> void {
    NOT_BUILT("OnMovePointerDown");
}

auto Game::FightJoystick::OnMoveDrag(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnMoveDrag"); }

auto Game::FightJoystick::OnMovePointerUp(std::shared_ptr<Engine::PointerData>) -> void {
    NOT_BUILT("OnMovePointerUp");
}

auto Game::FightJoystick::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightJoystick::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::FightJoystick::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::FightJoystick::FocusChanged(bool) -> void { NOT_BUILT("FocusChanged"); }

auto Game::FightJoystick::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::FightJoystick::InstallRegions() -> void { NOT_BUILT("InstallRegions"); }

// Takes the event by reference, unlike the pointer handlers, so code holding a shared_ptr must
// have a non-null one before dereferencing it for this call.
auto Game::FightJoystick::UpdateMovePosition(const Engine::PointerData&) -> void { NOT_BUILT("UpdateMovePosition"); }

auto Game::FightJoystick::MoveKnob(Engine::Vec2, Engine::Vec2) -> Engine::Vec2 {
    NOT_BUILT("MoveKnob");
    return {};
}

auto Game::FightJoystick::TurnArrow(Engine::Vec2) -> void { NOT_BUILT("TurnArrow"); }

auto Game::FightJoystick::ShowPressed() -> void { NOT_BUILT("ShowPressed"); }

auto Game::FightJoystick::CheckTouchControll() -> void { NOT_BUILT("CheckTouchControll"); }
