#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Leaves footprints in the snow behind its object.
class SnowDecal : public Engine::Component {
  public:
    // Returns true if "config.txt" lists the current map as one with snow.
    static bool IsSnowMap();

    void Started() override;

    DESCRIBE(SnowDecal, (Engine::Component))
};
} // namespace Game
