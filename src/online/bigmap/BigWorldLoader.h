#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"

namespace Game {
// Streams the cells of the battle royale's map around its object, which is the local squad's centre.
class BigWorldLoader : public Engine::Component {
  public:
    void Started() override;

    // Loads the cells around a place that the squad has been teleported to.
    void MoveTo(Engine::Vec3 position);

    DESCRIBE(BigWorldLoader, (Engine::Component), MoveTo)
};
} // namespace Game
