#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Game {
// Calls in the girl whom a friend has lent for the level. It works once, and then shows how much of her stay is over.
class SupportButton : public Engine::Component {
  public:
    // Shows the support girl, or hides the button if there is none.
    void Init();
    void SetMask(float rate);

    // Turns grey: she has left.
    void SetSpent();

    DESCRIBE(SupportButton, (Engine::Component))

  private:
    void OnClick();

    Engine::Ref<Engine::Image> mask;
    Engine::Ref<Engine::Image> icon;
};
} // namespace Game
