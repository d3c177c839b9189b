#pragma once
#include "engine/scene/Component.h"

// Put into a scene that is started on its own, it starts the subsystems in a shortened order, without the entry flow.
class SpriteLoader : public Engine::Component {
  public:
    void Created() override;

    DESCRIBE(SpriteLoader, (Engine::Component))

  private:
    static Engine::Routine Init();
};
