#pragma once
#include "engine/math/Curve.h"
#include "engine/ui/Gui.h"

// Covers the whole screen with a colour, which then fades out.
class ScreenFade : public Engine::GuiDrawer {
  public:
    Engine::Curve fadeCurve{{{0, 1}, {1, 0}}}; // the opacity over real seconds
    Engine::Color fadeColour = Engine::Color::Black;

    // Covers the screen at once, and begins to fade after `delay` real seconds: the game may be paused meanwhile.
    void EnableFade(float delay);
    void DisableFade();
    void UpdateFade();

    // Returns the cover's opacity, which is 0 while it isn't drawn.
    float Opacity() const { return drawGUI ? opacity : 0; }

    void Frame() override;
    void DrawGui() override;

  private:
    bool drawGUI = false;
    float duration = 0; // of the fade so far; below 0 during the delay
    float opacity = 0;

    DESCRIBE(ScreenFade, (Engine::GuiDrawer), fadeCurve, fadeColour, EnableFade, DisableFade, UpdateFade)
};
