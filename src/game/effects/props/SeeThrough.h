#pragma once
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
class Material;
}

// Makes a large unit translucent while it hides the local squad from the camera.
class SeeThrough : public Engine::Component {
  public:
    float alpha = 0.35f;
    float radius = 1.5f; // metres round the middle of the unit within which it hides what is behind

    void LateFrame() override;

    void Disabled() override { Show(/*translucent=*/false); }

  private:
    struct Look {
        Engine::Ref<Engine::Material> material;
        float alpha;
        int queue;
    };

    bool HidesSquad() const;
    void Show(bool translucent);

    std::vector<Look> solid; // how its materials were before; empty while it is solid

    DESCRIBE(SeeThrough, (Engine::Component), alpha, radius)
};
