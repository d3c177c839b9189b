#pragma once
#include "engine/scene/Component.h"
#include <map>
#include <vector>

namespace Game {
// On the template of particle effects: tells their holders from those of models.
class CartoonParticle : public Engine::Component {
    DESCRIBE(CartoonParticle, (Engine::Component))
};

// Enlarges parts of a comic's panel on screens wider than 16:9.
class CartoonScaleFitter : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::SceneObject>> Items;

    void Started() override;

    DESCRIBE(CartoonScaleFitter, (Engine::Component), Items)
};

namespace Cartoon {
// Raises the sorting orders below its object by one number, and keeps the distances between them.
class CartoonParticleOrder : public Engine::Component {
  public:
    void SetOrder(int order);

    void Created() override;

  private:
    std::map<int, int> renderers; // authored orders, by the renderer's id

    DESCRIBE(CartoonParticleOrder, (Engine::Component), SetOrder)
};
} // namespace Cartoon
} // namespace Game
