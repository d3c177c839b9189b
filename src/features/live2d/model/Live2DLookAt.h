#pragma once
#include "engine/scene/Component.h"
#include <optional>

namespace Engine {
class Live2DLookController;
}

namespace Game {
class Live2DModel;

// Turns a girl's head towards a finger that is held, or else towards a place.
class Live2DLookAt : public Engine::Component {
  public:
    std::optional<Engine::Vec3> lookPos;   // in the world
    std::optional<Engine::Vec3> lookToPos; // from where she stands

    // Take points of the screen.
    void SetLookPos(std::optional<Engine::Vec3> pos);
    void SetLookToPos(std::optional<Engine::Vec3> pos);

    void CustomUpdate();

    bool IsPointerDown(); // long enough that it is no tap

    bool IsLookAt() const { return isLookAt; }

    void Created() override;

  private:
    void LookAtPointer();

    Engine::Ref<Engine::Live2DLookController> lookController;
    Engine::Ref<Live2DModel> model;
    float pointerTimer = 0;
    bool isLookAt = false;

    DESCRIBE_CLASS(Live2DLookAt, (Engine::Component)) {
        MEMBERS(Live2DLookAt, lookPos, lookToPos, SetLookPos, SetLookToPos, CustomUpdate, IsPointerDown)
        d.Property("IsLookAt", &Live2DLookAt::IsLookAt);
    }
};
} // namespace Game
