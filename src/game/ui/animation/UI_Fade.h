#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Game {
// A colour over the whole screen, made from "UI/UI_Fade.prefab". It is transparent while the game is paused.
class UI_Fade : public Engine::Component {
  public:
    static inline Engine::Ref<UI_Fade> Ins;
    Engine::Ref<Engine::Image> img;

    // Creates the overlay, on clients, unless it exists. Without it the other two do nothing.
    static void Init();
    static void Display(bool show);
    static void UpdateColor(Engine::Color color);

    void Frame() override;

  private:
    Engine::Color c;         // comes back after a pause
    bool clearColor = false; // a pause holds the image transparent

    DESCRIBE(UI_Fade, (Engine::Component), img, Init, Display, UpdateColor)
};
} // namespace Game
