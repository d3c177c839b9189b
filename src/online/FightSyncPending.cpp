/*
 * Defines both FightSync calls as bodies that only pass their name to NOT_BUILT; no tags are
 * prepared and nothing is released here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/FightSync.h"

auto Online::FightSync::InitOnline() -> void { NOT_BUILT("InitOnline"); }

auto Online::FightSync::EndOnline() -> void { NOT_BUILT("EndOnline"); }
