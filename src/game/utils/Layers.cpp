/*
 * Registers the layer numbers and masks for reflection.
 */
#include "game/utils/Layers.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Layers, Game::LayerMasks)
