/*
 * Registers Game::AIDrop and defines its lifecycle hooks, Restart and PayOut. No hook calls
 * PayOut, and Restart resets no member.
 */
#include "combat/skills/AIDrop.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::AIDrop)

auto Game::AIDrop::Restart() -> void { NOT_BUILT("Restart"); }

auto Game::AIDrop::Started() -> void { NOT_BUILT("Started"); }

auto Game::AIDrop::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::AIDrop::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::AIDrop::PayOut() -> void { NOT_BUILT("PayOut"); }
