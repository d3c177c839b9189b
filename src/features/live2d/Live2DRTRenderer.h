#pragma once
#include "engine/NotBuilt.h"

namespace Game {
// Draws Live2D models into textures.
class Live2DRTRenderer {
  public:
    static void Initialize() { NOT_BUILT("creates the slots that models are drawn into"); }
};
} // namespace Game
