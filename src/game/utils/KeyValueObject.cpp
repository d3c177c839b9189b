/*
 * Registers the parameter record and its component for reflection.
 */
#include "game/utils/KeyValueObject.h"
#include "engine/reflect/Register.h"

REGISTER(Game::KeyValueParam, Game::KeyValueObject)
