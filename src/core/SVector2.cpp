/*
 * Registers the grid cell type with the engine's reflection.
 */
#include "core/SVector2.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SVector2)
