/*
 * Runs a prompt from a floating button to a full progress bar. SetGameObject shows the button, an
 * accepted tap swaps it for the bar, and Frame then counts the time down until the window is
 * closed through Lua. SetTime must have given the duration by the time the bar runs; a click
 * listener may do that, as it is called before the swap.
 */
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/audio/Audio.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_CustomTextureButton)

using namespace Engine;

namespace Game {
void UI_CustomTextureButton::Created() {
    objBtn = Panels::Part(Object(), "Element/CustonBtn");
    objSlider = Panels::Part(Object(), "Element/SliderCuston");
    uiSlider = Panels::Part<UISlider>(objSlider, "Blood/Mask");
    objBtn->GetOrAdd<Button>()->OnClick().Add(this, [this] { OnClick(); });

    objBtn->SetActive(false);
    objSlider->SetActive(false);
    // The prompt created last is the one that OnClickBtn taps.
    ins = this;
}

void UI_CustomTextureButton::Disabled() { objShow = nullptr; }

void UI_CustomTextureButton::SetGameObject(const Ref<SceneObject>& g, Vec2 offset) {
    objShow = g;
    vectOffset = offset;
    ShowProgress(false);
}

void UI_CustomTextureButton::ShowProgress(bool show) {
    bBtnDown = show;
    objBtn->SetActive(!show);
    objSlider->SetActive(show);
}

void UI_CustomTextureButton::SetTime(float time) {
    uiSlider->SetValue(0);
    costonTime = currTime = time;
}

bool UI_CustomTextureButton::OnClick() {
    Audio::PlayInWorld(clickBtnSound, objShow ? objShow->Position() : Vec3{});
    // A refused tap changes nothing, so the button stays and can be tapped again.
    if (!onClickEvent()) return false;
    ShowProgress(true);
    return true;
}

bool UI_CustomTextureButton::OnClickBtn() { return ins && ins->IsActive() && !ins->bBtnDown && ins->OnClick(); }

void UI_CustomTextureButton::Frame() {
    FollowObject();
    if (bBtnDown) Advance();
}

void UI_CustomTextureButton::FollowObject() const {
    const Ref<Camera> camera = objShow ? Camera::Main() : nullptr;
    if (!camera) return;

    const Vec2 pixels = camera->WorldToScreen(objShow->Position()).XY();
    // Pixels become canvas units by the ratio of the widths, used for both axes: a canvas 1280
    // wide on 2560 pixels halves them.
    const Vec2 place = pixels * (Utils::GetScreenSize().x / Screen::Size().x) + vectOffset;
    objBtn->GetOrAdd<UiRect>()->SetAnchoredPosition(place);
    objSlider->GetOrAdd<UiRect>()->SetAnchoredPosition(place);
}

void UI_CustomTextureButton::Advance() {
    // The frame that reaches zero still draws the full bar, and completion follows in the next. A
    // duration of zero never gets to the division.
    if (currTime > 0) {
        currTime = std::max(currTime - Time::Delta(), 0.0f);
        uiSlider->SetValue(1 - currTime / costonTime);
        return;
    }

    // Cleared before the listeners run, so that a change they make to it isn't overwritten.
    bBtnDown = false;
    onComplete();
    Lua::Call("UI.Close", "UI_CustomTextureButton");
}
} // namespace Game
