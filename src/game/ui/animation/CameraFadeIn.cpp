/*
 * Covers the screen with a colour and clears it again over time. OnEnter resets the clock through
 * Init, and OnUpdate first waits out the delay, then blends the colour, hides the overlay and
 * sends the event. OnGui draws the same colorLerp, so both pictures fade together.
 */
#include "game/ui/animation/CameraFadeIn.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "engine/ui/Gui.h"
#include "game/online/FightConfig.h"
#include "game/ui/animation/UI_Fade.h"

REGISTER(StateMachine::Actions::CameraFadeIn)

namespace StateMachine::Actions {
using Engine::Color, Engine::Time, Game::UI_Fade;

void CameraFadeIn::Reset() {
    color = Color::Black;
    time = 1.0f;
    finishEvent = {};
}

void CameraFadeIn::OnEnter() {
    isDelay = delayFadeTime.Get() > 0;
    Init();
}

void CameraFadeIn::Init() {
    startTime = Time::Real();
    currentTime = 0;
    colorLerp = color.Get();
    UI_Fade::Init();
    UI_Fade::Display(true);
    UI_Fade::UpdateColor(colorLerp);
}

void CameraFadeIn::OnUpdate() {
    // In real time the delay counts towards the fade.
    currentTime = realTime ? Time::Real() - startTime : currentTime + Time::Delta();
    if (isDelay) {
        isDelay = currentTime < delayFadeTime.Get();
        // Game time starts again from 0 for the fade, which begins with the next update.
        if (!isDelay) currentTime = 0;
        return;
    }

    const float seconds = time.Get();
    // With a time of 2, the colour is a quarter of the way at 0.5 seconds. A time of 0 counts as
    // done, which avoids the division.
    colorLerp = Lerp(color.Get(), Color{}, seconds > 0 ? currentTime / seconds : 1);
    UI_Fade::UpdateColor(colorLerp);
    if (currentTime <= seconds) return;

    UI_Fade::Display(false);
    Send(finishEvent);
    if (!Online::FightConfig::isEC()) Finish();
}

void CameraFadeIn::OnExit() {
    if (bExitCloseFade.Get()) UI_Fade::Display(false);
}

void CameraFadeIn::OnGui() {
    const Engine::Vec2 screen = Engine::Screen::Size();
    if (colorLerp.a > 0) Engine::Gui::Picture({0, 0, screen.x, screen.y}, /*texture=*/nullptr, colorLerp);
}
} // namespace StateMachine::Actions
