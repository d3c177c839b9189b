#pragma once
#include "engine/scene/Component.h"

// Moves its object to a layer when it starts. The object then keeps that layer, with all below it, when somebody sets
// the layer of a whole tree.
class GameobjectLayer : public Engine::Component {
  public:
    std::string layerName;
    bool isContainChilds = false;

    void Started() override;

    DESCRIBE(GameobjectLayer, (Engine::Component), layerName, isContainChilds)
};
