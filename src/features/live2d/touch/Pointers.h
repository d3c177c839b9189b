#pragma once
#include "engine/input/Input.h"
#include <span>

namespace Game {
// Returns the fingers on the screen. Without any, the mouse counts as one while its button is down.
std::span<const Engine::Touch> Pointers();
} // namespace Game
