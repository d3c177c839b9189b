#pragma once
#include "engine/math/Color.h"

namespace Game {
// A colour over the whole screen.
class UI_Fade {
  public:
    static void Init(); // makes it, on clients, unless it is there
    static void Display(bool show);
    static void UpdateColor(Engine::Color color);
};
} // namespace Game
