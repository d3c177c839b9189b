/*
 * Overrides InitOnlineData with a placeholder that doesn't call BaseRoom's version.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/room/ServerRoom.h"

auto Online::ServerRoom::InitOnlineData() -> void { NOT_BUILT("InitOnlineData"); }
