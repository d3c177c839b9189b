/*
 * Defines the methods of two vehicle controls, a weapon button and an aimed skill button with
 * cool-down, ammunition and drag handling. Each method ends in NOT_BUILT and changes no state, so
 * a press, drag and release are three unrelated calls. The tests for cool-down, drag start and
 * cancel region return false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/modes/VehicleButtons.h"

auto Game::FightVehicleWeapon::OnFireStop() -> void { NOT_BUILT("OnFireStop"); }

// The pointer data is taken by value, so the call shares ownership of the event until it returns.
auto Game::FightVehicleWeapon::OnPointerDown(std::shared_ptr<Engine::PointerData>) -> void {
    NOT_BUILT("OnPointerDown");
}

auto Game::FightVehicleWeapon::OnDrag(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnDrag"); }

auto Game::FightVehicleWeapon::OnPointerUp(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnPointerUp"); }

auto Game::FightVehicleWeapon::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightVehicleWeapon::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::FightVehicleAim::SetSkillInfo(const std::shared_ptr<Game::GirlSkill>&) -> void { NOT_BUILT("SetSkillInfo"); }

auto Game::FightVehicleAim::SetWeaponIcon(const std::string&) -> void { NOT_BUILT("SetWeaponIcon"); }

// EnterCD(5) followed by IsCD() gives false, because EnterCD does not keep the duration. EndCD
// therefore has nothing to clear.
auto Game::FightVehicleAim::IsCD() const -> bool {
    NOT_BUILT("IsCD");
    return {};
}

auto Game::FightVehicleAim::EnterCD(float) -> void { NOT_BUILT("EnterCD"); }

auto Game::FightVehicleAim::EndCD() -> void { NOT_BUILT("EndCD"); }

auto Game::FightVehicleAim::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Game::FightVehicleAim::OnPointerDown(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnPointerDown"); }

auto Game::FightVehicleAim::OnDrag(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnDrag"); }

auto Game::FightVehicleAim::OnPointerUp(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnPointerUp"); }

auto Game::FightVehicleAim::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightVehicleAim::Started() -> void { NOT_BUILT("Started"); }

auto Game::FightVehicleAim::FillMasks(float) -> void { NOT_BUILT("FillMasks"); }

auto Game::FightVehicleAim::ShowFull(bool) -> void { NOT_BUILT("ShowFull"); }

auto Game::FightVehicleAim::UpdateCooldown() -> void { NOT_BUILT("UpdateCooldown"); }

auto Game::FightVehicleAim::UpdateAmmunition() -> void { NOT_BUILT("UpdateAmmunition"); }

// False tells the caller that no drag has begun, whatever the distance or direction of the vector.
auto Game::FightVehicleAim::BeginDrag(Engine::Vec2) -> bool {
    NOT_BUILT("BeginDrag");
    return {};
}

// Borrows the pointer data by const reference, unlike the handlers above, so the reference count
// is not touched. A null pointer is harmless here as it is not followed.
auto Game::FightVehicleAim::IsInCancelRegion(const std::shared_ptr<Engine::PointerData>&) const -> bool {
    NOT_BUILT("IsInCancelRegion");
    return {};
}
