/*
 * Registers Voice, whose methods accept their calls and do nothing.
 */
#include "game/hud/modes/Voice.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Voice)
