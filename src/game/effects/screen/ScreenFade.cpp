/*
 * Paints a colour over the screen with an opacity read from a curve. Frame advances the clock
 * until the curve's last key and then disables the component, while DrawGui paints the current
 * value.
 */
#include "game/effects/screen/ScreenFade.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include <algorithm>

REGISTER(ScreenFade)

using namespace Engine;

void ScreenFade::EnableFade(float delay) {
    SetEnabled(true);
    drawGUI = true;
    // A delay of 2 starts the clock at -2. UpdateFade reads the curve at 0 until the clock passes
    // 0, so the opacity holds its first value for 2 seconds.
    duration = -delay;
    opacity = fadeCurve.At(0);
}

void ScreenFade::DisableFade() {
    drawGUI = false;
    duration = 0;
    SetEnabled(false);
}

void ScreenFade::UpdateFade() {
    duration += Time::RealDelta();
    opacity = fadeCurve.At(std::max(duration, 0.0f));
}

void ScreenFade::Frame() {
    if (!drawGUI) return;
    if (duration >= fadeCurve.LastTime())
        DisableFade();
    else
        UpdateFade();
}

void ScreenFade::DrawGui() {
    if (drawGUI) Gui::Picture({0, 0, Screen::Size().x, Screen::Size().y}, nullptr, fadeColour.WithAlpha(opacity));
}
