#include "engine/ui/Controls.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/UiText.h"

namespace Engine {
REGISTER(Control, Button, ToggleGroup, Toggle, Bar, Slider, ScrollBar, TextLinks)

std::string Control::TypeName() const { return std::string(DynamicType().Name()); }

void Control::OnPointerDown(const std::shared_ptr<PointerData>&) {
    if (auto system = EventSystem::Current(); system && Works()) system->Select(Object());
}

void Button::ShareClicks(const Ref<Button>& other) { clicks = other->clicks; }

void Button::OnPointerClick(const std::shared_ptr<PointerData>& data) {
    if (!Works() || (data && data->button != 0)) return;
    auto raised = clicks; // a listener may destroy this button
    RunCalls(clickCalls);
    (*raised)();
}

// Toggles

Ref<Toggle> ToggleGroup::Ticked() const {
    for (auto& member : members)
        if (member && member->IsOn()) return member;
    return {};
}

void Toggle::ShowTick() {
    if (tick) tick->SetEnabled(isOn);
}

void Toggle::SetIsOn(bool value) {
    if (value == isOn) return;
    isOn = value;
    if (group && IsActive()) {
        if (!isOn && !group->allowsNone && !group->Ticked()) isOn = true; // one of them has to be
        if (isOn)
            for (auto& other : std::vector(group->members))
                if (other && other.Get() != this) other->SetIsOn(false);
        if (isOn != value) return;
    }
    ShowTick();
    RunCalls(changeCalls, std::array{Engine::Value(isOn)});
    onValueChanged(isOn);
}

void Toggle::SetGroup(const Ref<ToggleGroup>& value) {
    if (group) std::erase(group->members, Ref<Toggle>(this));
    group = value;
    if (IsActive()) Enabled();
}

void Toggle::Enabled() {
    Control::Enabled();
    ShowTick();
    if (!group || std::ranges::find(group->members, Ref<Toggle>(this)) != group->members.end()) return;
    Ref<Toggle> ticked = group->Ticked();
    group->members.emplace_back(this);
    if (ticked && isOn) SetIsOn(false);
}

void Toggle::Disabled() {
    Control::Disabled();
    if (group) std::erase(group->members, Ref<Toggle>(this));
}

void Toggle::OnPointerClick(const std::shared_ptr<PointerData>& data) {
    if (Works() && (!data || data->button == 0)) SetIsOn(!isOn);
}

// Bars

static bool IsUpright(BarDirection direction) {
    return direction == BarDirection::Up || direction == BarDirection::Down;
}

static bool IsReversed(BarDirection direction) {
    return direction == BarDirection::Left || direction == BarDirection::Down;
}

void Bar::Enabled() {
    Control::Enabled();
    Show();
}

void Bar::OnPointerDown(const std::shared_ptr<PointerData>& data) {
    Control::OnPointerDown(data);
    OnDrag(data);
}

void Bar::OnDrag(const std::shared_ptr<PointerData>& data) {
    if (!Works() || !data) return;
    // The handle slides within the rectangle above it, which may be smaller than the bar.
    auto outer = handle ? handle->Object()->Parent()->Get<UiRect>() : nullptr;
    const UiRect& track = outer ? *outer : Rect();
    Vec2 point;
    if (!track.ScreenToLocal(data->position, data->camera, point)) return;
    Engine::Rect area = track.Area();
    Vec2 length = area.Size(), way = point - area.Min();
    float share = IsUpright(direction) ? way.y / length.y : way.x / length.x;
    if (share == share) SetShare(Clamp01(IsReversed(direction) ? 1 - share : share));
}

void Bar::Stretch(const Ref<UiRect>& part, float from, float to) {
    if (!part) return;
    if (IsReversed(direction)) std::tie(from, to) = std::pair(1 - to, 1 - from);
    Vec2 min = part->AnchorMin(), max = part->AnchorMax();
    (IsUpright(direction) ? min.y : min.x) = from;
    (IsUpright(direction) ? max.y : max.x) = to;
    part->SetAnchorMin(min);
    part->SetAnchorMax(max);
}

void Bar::Tell(float value) {
    Show();
    RunCalls(changeCalls, std::array{Engine::Value(value)});
    onValueChanged(value);
}

float Slider::Held(float any) const {
    if (wholeNumbers) any = static_cast<float>(Round(any));
    return any == any ? Clamp(any, min, max) : min;
}

void Slider::Enabled() {
    value = Held(value);
    Bar::Enabled();
}

void Slider::SetValue(float newValue) {
    if (!Object()->IsPrefab()) newValue = Held(newValue); // data may tell the limits after the value
    if (newValue == value) return;
    value = newValue;
    Tell(value);
}

void Slider::SetMin(float limit) {
    min = limit;
    SetValue(value);
    Show();
}

void Slider::SetMax(float limit) {
    max = limit;
    SetValue(value);
    Show();
}

void Slider::Show() {
    float share = max > min ? (value - min) / (max - min) : 0;
    Stretch(fill, 0, share);
    Stretch(handle, share, share);
}

void ScrollBar::SetValue(float newValue) {
    newValue = newValue == newValue ? Clamp01(newValue) : 0;
    if (newValue == value) return;
    value = newValue;
    Tell(value);
}

void ScrollBar::SetSize(float share) {
    size = share == share ? Clamp01(share) : 1;
    Show();
}

void ScrollBar::SetShare(float share) { // the pointer holds the middle of the handle
    if (size < 1) SetValue((share - size / 2) / (1 - size));
}

void ScrollBar::Show() { Stretch(handle, value * (1 - size), value * (1 - size) + size); }

// Texts

void TextLinks::OnPointerClick(const std::shared_ptr<PointerData>& data) {
    auto text = Object()->Get<UiText>();
    auto link = text && data ? text->LinkAt(data->position, data->hit.camera) : std::nullopt;
    if (!link) return;
    RunCalls(clickCalls, std::array{Value(link->name), Value(link->className)});
    onClick(link->name, link->className);
}
} // namespace Engine
