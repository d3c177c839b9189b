/*
 * Registers Game::UnitStats, with the header that declares the type included ahead of the macro.
 */
#include "combat/damage/UnitStats.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::UnitStats)
