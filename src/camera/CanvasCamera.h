#pragma once
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"

namespace Game {
// Draws the user interface.
class CanvasCamera {
  public:
    static Engine::Ref<Engine::Camera> Camera() { return camera; } // none before it is made

    // Returns the object "UI", below which all screens hang, and creates it when the scene has none.
    static Engine::Ref<Engine::SceneObject> Root() {
        const auto root = Engine::Scene::Find("UI");
        return root ? root : Engine::Scene::New("UI");
    }

  private:
    static inline Engine::Ref<Engine::Camera> camera;
};
} // namespace Game
