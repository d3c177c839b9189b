#pragma once
#include "engine/scene/SceneObject.h"
#include <optional>

namespace Engine {
struct PointerEvent;
}

namespace Game {
// A debug control of the fight screen: drag the portrait of the next debug assist girl onto the battlefield to call her
// in there.
class UIDebugAssist : public Engine::Component {
  public:
    void Created() override;
    void Frame() override;

    DESCRIBE(UIDebugAssist, (Engine::Component))
};
} // namespace Game
