/*
 * Registers Game::UIDebugAssist; its Created and Frame bodies only report their names through
 * NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/UIDebugAssist.h"

REGISTER(Game::UIDebugAssist)

auto Game::UIDebugAssist::Created() -> void { NOT_BUILT("Created"); }

auto Game::UIDebugAssist::Frame() -> void { NOT_BUILT("Frame"); }
