/*
 * Defines StartGameEndTimer as a body that only passes its name to NOT_BUILT and starts no timer
 * itself.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/ServerDebug.h"

auto Online::ServerDebug::StartGameEndTimer() -> void { NOT_BUILT("StartGameEndTimer"); }
