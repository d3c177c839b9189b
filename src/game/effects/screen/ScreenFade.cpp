#include "game/effects/screen/ScreenFade.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/routine/Routine.h"
#include "engine/time/Time.h"

REGISTER(ScreenFade)

using namespace Engine;

void ScreenFade::EnableFade(float delay) {
    SetEnabled(true);
    Start(EnableFade_(delay));
}

Routine ScreenFade::EnableFade_(float delay) {
    drawGUI = true;
    opacity = fadeCurve.At(0);
    co_await Seconds(delay);
    fade = true;
    duration = 0;
}

void ScreenFade::DisableFade() {
    drawGUI = false;
    fade = false;
    duration = 0;
    SetEnabled(false);
}

void ScreenFade::UpdateFade() {
    duration += Time::RealDelta();
    opacity = fadeCurve.At(duration);
}

void ScreenFade::Frame() {
    if (!drawGUI || !fade) return;
    if (duration >= fadeCurve.LastTime())
        DisableFade();
    else
        UpdateFade();
}

void ScreenFade::DrawGui() {
    if (drawGUI) Gui::Picture({0, 0, Screen::Size().x, Screen::Size().y}, nullptr, fadeColour.WithAlpha(opacity));
}
