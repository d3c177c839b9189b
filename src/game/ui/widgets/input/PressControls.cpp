/*
 * Turns presses on an object into counts, clicks and visual feedback. The two counting components
 * hook into the object's EventTriggerListener, note the time of the press and raise their counts
 * from Frame until release or disabling leads to Done. CrazyClick gathers points from clicks while
 * Frame drains them. The visual components get press and release as direct handlers, and also drop
 * the pressed look when they are disabled.
 */
#include "game/ui/widgets/input/PressControls.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::LongPressButton, Game::LongPushCount, Game::CrazyClick, Game::PressAddOutline, Game::PressActiveUIEffect,
         Game::ChangeColor, Game::ChangeColor::Modifier)

using namespace Engine;

namespace Game {
void LongPressButton::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    // Clearing has to come before the Add calls below, or it would drop this component's own
    // handlers too.
    if (!isMulEvent) {
        listener->onPointerDown.Clear();
        listener->onPointerUp.Clear();
    }
    listener->onPointerDown.Add(this, &LongPressButton::OnPointerDown);
    listener->onPointerUp.Add(this, [this](const PointerPtr&) { Done(); });
    listener->onBeginDrag.Add(this, [this](const PointerPtr& data) { relay.Begin({scrollRect}, data); });
    listener->onDrag.Add(this, [this](const PointerPtr& data) { relay.Drag(data); });
    listener->onEndDrag.Add(this, [this](const PointerPtr& data) { relay.End(data); });
}

int LongPressButton::GetCount(float seconds) const {
    // With the defaults, 3 seconds of repeating give 10 * 3 * 3 / 3 = 30. The guard avoids a
    // division by zero and gives 0 for the negative seconds before repeating starts.
    return seconds > 0 && gradually > 0 ? Cut(FactorPreSecond * seconds * seconds / gradually) : 0;
}

float LongPressButton::RepeatSeconds() const { return Time::Real() - downTime - StartTime; }

void LongPressButton::OnPointerDown(PointerPtr data) {
    pointer.Press(data);
    downTime = Time::Real();
    onCount(1);
}

void LongPressButton::Frame() {
    constexpr float maxStillPixels = 10;
    if (!pointer.IsHeld() || RepeatSeconds() <= 0 || Time::Real() - lastEventTime <= TimePreEvent) return;

    lastEventTime = Time::Real();
    onCount(GetCount(RepeatSeconds()) + 1);
    // A handler of onCount may have ended the press through Done, so it is checked again here.
    if (canExcute && pointer.IsHeld() && pointer.WayFromPress().Length() < maxStillPixels) once();
}

void LongPressButton::Done() {
    // Release, disabling and scripts can all end a press. The first call clears the held state, so
    // later ones stop here and onFinish is raised once per press.
    if (!pointer.IsHeld()) return;
    pointer.Release();
    // A release before StartTime has passed still reports 1.
    onFinish(GetCount(RepeatSeconds()) + 1);
}

void LongPressButton::Disabled() {
    relay.End();
    Done();
}

void LongPushCount::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Clear();
    listener->onPointerUp.Clear();
    listener->onPointerDown.Add(this, &LongPushCount::OnPointerDown);
    listener->onPointerUp.Add(this, [this](const PointerPtr&) { Done(); });
}

void LongPushCount::OnPointerDown(PointerPtr data) {
    pointer.Press(data);
    downTime = Time::Real();
    moveMod = EventMod::NON;
}

void LongPushCount::Frame() {
    if (!pointer.IsHeld()) return;
    const float held = Time::Real() - downTime;
    // Whichever comes first, the delay or the movement, decides the press until the next one. If
    // both are met in the same frame, LONG wins because it is tested first.
    if (moveMod == EventMod::NON && held > DelayTime) moveMod = EventMod::LONG;
    if (moveMod == EventMod::NON && pointer.WayFromPress().Length() > ClickRange) moveMod = EventMod::MOVE;

    if (moveMod != EventMod::LONG || Time::Real() - lastEventTime < TimePreEvent) return;
    lastEventTime = Time::Real();
    // With the defaults, 1.55 seconds held give Floor(0.55 * 10) + 1 = 6.
    onCount(Floor((held - DelayTime) * FactorPreSecond) + 1);
}

void LongPushCount::Done() {
    if (!pointer.IsHeld()) return;
    pointer.Release();
    if (moveMod != EventMod::MOVE) onClick();
    onFinish(Floor((Time::Real() - downTime) * FactorPreSecond) + 1);
}

void CrazyClick::Created() { EventTriggerListener::Get(Object())->onPointerClick.Add(this, &CrazyClick::OnClick); }

void CrazyClick::AddListener(const Callback<void()>& callback) {
    if (callback) clickEvent = callback;
}

void CrazyClick::OnClick(PointerPtr) {
    constexpr int pointsPerClick = 20;
    FlgNum += pointsPerClick;
    // With the default of 100, five clicks bring at most 100 points, which is not yet more than
    // ClikNum, so it takes at least a sixth.
    if (FlgNum <= ClikNum || !clickEvent) return;
    FlgNum = 0;
    clickEvent();
}

void PressAddOutline::OnPointerDown(const PointerPtr&) {
    if (const auto button = Object()->Get<Button>(); button && button->Works()) DrawOutline(true);
}

void PressAddOutline::DrawOutline(bool isPress) {
    const Ref<Image> image = Object()->Get<Image>();
    if (!image) return;
    if (!isPress) {
        // Without a material of its own this component has drawn no outline, and a reset would
        // take away one that the image got elsewhere.
        if (material) image->SetMaterial(nullptr);
        return;
    }

    // The copy is made at the first press and kept for later ones. Colour and size are set again
    // each time, so changes to them show at the next press.
    if (!material && !material.CopyOf(outlineMtl)) return;
    material->SetColor("_OutlineColor", outlineCol);
    material->SetFloat("_Outline", outlineSize);
    image->SetMaterial(material.Get());
}

void PressActiveUIEffect::Created() {
    if (!effect) effect = Object()->Get<MeshModifier>();
}

void PressActiveUIEffect::Disabled() {
    if (isHeld) OnPointerUp(nullptr);
}

void PressActiveUIEffect::OnPointerDown(const PointerPtr&) {
    isHeld = true;
    if (effect) effect->SetEnabled(true);
}

void PressActiveUIEffect::OnPointerUp(const PointerPtr&) {
    isHeld = false;
    if (effect) effect->SetEnabled(false);
}

void ChangeColor::Created() {
    btn = Object()->Get<Button>();
    // The graphics' own colours must be read before SetColor paints over them.
    for (Modifier& modifier : affected)
        if (modifier.graphic && !modifier.dontChangeNormal) modifier.normal = modifier.graphic->Color();
    SetColor(/*isPress=*/false);
}

void ChangeColor::SetColor(bool isPress) {
    // Remembered so that Frame repaints only when the button's state has changed.
    worked = btn && btn->Works();
    for (const Modifier& modifier : affected)
        if (modifier.graphic)
            modifier.graphic->SetColor(isPress ? modifier.onPress : worked ? modifier.normal : modifier.onDisable);
}

void ChangeColor::Frame() {
    // A button that stops working during a press changes from onPress to onDisable here, without
    // waiting for the release.
    if (btn && btn->Works() != worked) SetColor(/*isPress=*/false);
}

void ChangeColor::OnPointerDown(const PointerPtr&) {
    if (changeOnPress && btn && btn->Works()) SetColor(/*isPress=*/true);
}

void ChangeColor::OnPointerUp(const PointerPtr&) {
    if (changeOnPress) SetColor(/*isPress=*/false);
}
} // namespace Game
