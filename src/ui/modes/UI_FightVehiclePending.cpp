/*
 * Defines the methods of the vehicle screen, covering getting on and off, gauges, buttons and the
 * reply to a used skill. Each one ends in NOT_BUILT, and those with a result then return a
 * value-initialised one. Frame does not call ShowStatus or PlaceGetOnButton, so nothing is redrawn
 * from one frame to the next by this code.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/modes/UI_FightVehicle.h"

auto Game::UI_FightVehicle::ShowOn(const Engine::Ref<VehicleBase>&) -> void { NOT_BUILT("ShowOn"); }

auto Game::UI_FightVehicle::ShowOff() -> void { NOT_BUILT("ShowOff"); }

auto Game::UI_FightVehicle::HideAll() -> void { NOT_BUILT("HideAll"); }

auto Game::UI_FightVehicle::OnGetOff() -> void { NOT_BUILT("OnGetOff"); }

// False whether or not a vehicle was passed to ShowOn before, as ShowOn keeps no reference to it.
// GetOn gives the same answer without being called from here.
auto Game::UI_FightVehicle::GetOnVehicle() -> bool {
    NOT_BUILT("GetOnVehicle");
    return {};
}

auto Game::UI_FightVehicle::GetOffVehicle() -> bool {
    NOT_BUILT("GetOffVehicle");
    return {};
}

auto Game::UI_FightVehicle::CanFight() -> bool {
    NOT_BUILT("CanFight");
    return {};
}

// Neither the rectangle nor the two vectors enter the result, so every position maps to the same
// value-initialised Vec2.
auto Game::UI_FightVehicle::GetAnchor(const Engine::Ref<Engine::UiRect>&, Engine::Vec3, Engine::Vec3) -> Engine::Vec2 {
    NOT_BUILT("GetAnchor");
    return {};
}

auto Game::UI_FightVehicle::GetOn() -> bool {
    NOT_BUILT("GetOn");
    return {};
}

auto Game::UI_FightVehicle::GetOff() -> bool {
    NOT_BUILT("GetOff");
    return {};
}

auto Game::UI_FightVehicle::NotifyGetOn(const Engine::Ref<VehicleBase>&) -> void { NOT_BUILT("NotifyGetOn"); }

auto Game::UI_FightVehicle::NotifyGetOff() -> void { NOT_BUILT("NotifyGetOff"); }

auto Game::UI_FightVehicle::OnNotifyUseSkillRet(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("OnNotifyUseSkillRet");
}

auto Game::UI_FightVehicle::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_FightVehicle::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_FightVehicle::Destroyed() -> void { NOT_BUILT("Destroyed"); }

// Gauge is nested in the screen class, and the const lets a gauge be shown through a const
// reference.
auto Game::UI_FightVehicle::Gauge::Show(float) const -> void { NOT_BUILT("Show"); }

auto Game::UI_FightVehicle::ShowButtons(bool, bool) -> void { NOT_BUILT("ShowButtons"); }

auto Game::UI_FightVehicle::ShowRiding(bool) -> void { NOT_BUILT("ShowRiding"); }

auto Game::UI_FightVehicle::ShowStatus() -> void { NOT_BUILT("ShowStatus"); }

auto Game::UI_FightVehicle::PlaceGetOnButton() -> void { NOT_BUILT("PlaceGetOnButton"); }
