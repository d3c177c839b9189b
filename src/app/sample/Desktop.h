#pragma once
#include "app/sample/Commentary.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <optional>

namespace Game {
class GameMode;
}

namespace Sample {
// Accompanies a person who plays in a window: lets keys work the fight's touch controls, and tells on the console what
// happens in each level.
class Desktop : public Engine::Component {
  public:
    void Frame() override;

  private:
    void Walk();
    void Comment();

    bool isWalking = false;
    Engine::Ref<Game::GameMode> level; // the one that `commentary` is about
    std::optional<Commentary> commentary;

    DESCRIBE(Desktop, (Engine::Component))
};
} // namespace Sample
