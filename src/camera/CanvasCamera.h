#pragma once
#include "engine/render/Camera.h"

namespace Game {
// Draws the user interface.
class CanvasCamera {
  public:
    static Engine::Ref<Engine::Camera> Camera() { return camera; } // none before it is made

  private:
    static inline Engine::Ref<Engine::Camera> camera;
};
} // namespace Game
