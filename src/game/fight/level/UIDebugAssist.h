#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>
#include <optional>

namespace Engine {
class UiRect;
struct PointerData;
} // namespace Engine

namespace Game {
// A debug control of the fight screen: drag the portrait of the next debug assist girl onto the battlefield to call her
// in there.
class UIDebugAssist : public Engine::Component {
  public:
    void Created() override;
    void Frame() override;

    DESCRIBE(UIDebugAssist, (Engine::Component))

  private:
    using Pointer = std::shared_ptr<Engine::PointerData>;

    void OnBeginDrag(Pointer data);
    void OnDrag(Pointer data);
    void OnEndDrag(Pointer data);
    void UpdateGirlIcon();
    void UpdateAimArea();

    Engine::Ref<Engine::UiRect> rectDrag; // the portrait
    Engine::Vec2 screenPos;
    bool isDraging = false;
    std::optional<Engine::Vec3> lastWorldPos;
};
} // namespace Game
