/*
 * Registers Live2DCardGyroscope with the engine's reflection and holds nothing else.
 */
#include "features/live2d/Live2DCard.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Live2DCardGyroscope)
