/*
 * Holds placeholder bodies for RegionManager that pass their name to NOT_BUILT and divide nothing.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/RegionManager.h"

auto Online::RegionManager::init() -> void { NOT_BUILT("init"); }

auto Online::RegionManager::Update() -> void { NOT_BUILT("Update"); }
