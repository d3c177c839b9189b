#pragma once
#include "engine/NotBuilt.h"

namespace Game {
// The cameras that show a girl and an item in the screens.
class PreviewCamera {
  public:
    static void Initialize() { NOT_BUILT("creates the camera for girls"); }
};

class PreviewItemCamera {
  public:
    static void Initialize() { NOT_BUILT("creates the camera for items"); }
};
} // namespace Game
