#pragma once
#include "engine/scene/Component.h"

namespace Game {
// The screen that lies over a fight.
class UIFightInterface : public Engine::Component {
  public:
    static inline Engine::Ref<UIFightInterface> Current;

    DESCRIBE_CLASS(UIFightInterface, (Engine::Component)) {}
};
} // namespace Game
