/*
 * Registers three trigger classes and defines methods for the base and for the chainsaw, which has
 * its own Frame, Move and Travel. Frame starts no movement here, and Move does not call Travel.
 */
#include "combat/machinery/TriggerVolumes.h"
#include "engine/NotBuilt.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolTriggerBase)
REGISTER(Game::SchoolTriggerInvalidArea)
REGISTER(Game::SchoolTriggerIntrigueChainsaw)

auto Game::SchoolTriggerBase::CanDealEnterEvent(const Engine::Collider&) const -> bool {
    NOT_BUILT("CanDealEnterEvent");
    // Both checks, enter and exit, give false without reading the collider, so a caller that asks
    // first handles neither event.
    return {};
}

auto Game::SchoolTriggerBase::CanDealExitEvent(const Engine::Collider&) const -> bool {
    NOT_BUILT("CanDealExitEvent");
    return {};
}

auto Game::SchoolTriggerBase::EnableTrigger() -> void { NOT_BUILT("EnableTrigger"); }

auto Game::SchoolTriggerBase::DisableTrigger(bool) -> void { NOT_BUILT("DisableTrigger"); }

auto Game::SchoolTriggerIntrigueChainsaw::Started() -> void { NOT_BUILT("Started"); }

auto Game::SchoolTriggerIntrigueChainsaw::Frame() -> void { NOT_BUILT("Frame"); }

// The collider arrives as a non-const reference, unlike in the two checks, so this signature
// allows changes to it.
auto Game::SchoolTriggerIntrigueChainsaw::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::SchoolTriggerIntrigueChainsaw::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::SchoolTriggerIntrigueChainsaw::Move() -> Engine::Routine {
    NOT_BUILT("Move");
    // Needed to make Move a coroutine; without it the function would need an ordinary return of an
    // Engine::Routine.
    co_return;
}

auto Game::SchoolTriggerIntrigueChainsaw::Travel() -> bool {
    NOT_BUILT("Travel");
    return {};
}
