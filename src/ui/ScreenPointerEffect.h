#pragma once
#include "engine/math/Vec.h"

namespace Game {
// What flashes up where the player touches the screen.
class ScreenPointerEffect {
  public:
    static void ShowEff(Engine::Vec2 position); // in pixels
};
} // namespace Game
