#pragma once
#include "engine/routine/Event.h"
#include "engine/tween/AuthoredCall.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiPart.h"

namespace Engine {
class UiText;

// What can be pressed. Not interactable or disabled, it stays where it is and does nothing.
class Control : public UiPart, public HandlesDown, public HandlesSelect, public HandlesDeselect {
  public:
    UI_SETTING(bool, Interactable, interactable, true)

  public:
    bool Works() const { return interactable && IsActive(); }

    std::string TypeName() const; // "Button"

    bool HandlesDrags() { return UiEvents::Handles(*this, UiEventKind::Drag); }

    void OnPointerDown(const std::shared_ptr<PointerData>& data) override; // selects it

    void OnSelect(const std::shared_ptr<UiEventData>&) override {}

    void OnDeselect(const std::shared_ptr<UiEventData>&) override {}

  private:
    DESCRIBE_CLASS(Control, (UiPart)) {
        DESCRIBE_SETTING(Control, Interactable, interactable)
        MEMBERS(Control, Works, TypeName, HandlesDrags, OnPointerDown)
    }
};

class Button : public Control, public HandlesClick, public HandlesSubmit {
  public:
    std::vector<AuthoredCall> clickCalls; // those of the prefab

    Event<void()>& OnClick() { return *clicks; } // those added since

    void ShareClicks(const Ref<Button>& other); // from now on both have the other one's list

    void Click() { OnPointerClick({}); }

    void OnPointerClick(const std::shared_ptr<PointerData>& data) override;

    void OnSubmit(const std::shared_ptr<UiEventData>&) override { OnPointerClick({}); }

  private:
    std::shared_ptr<Event<void()>> clicks = std::make_shared<Event<void()>>();

    DESCRIBE_CLASS(Button, (Control)) {
        MEMBERS(Button, clickCalls, ShareClicks, Click, OnPointerClick)
        d.Property("onClick", &Button::OnClick);
    }
};

class Toggle;

// Of its toggles, one is ticked.
class ToggleGroup final : public UiPart {
  public:
    bool allowsNone = false;
    Ref<Toggle> Ticked() const;

  private:
    friend class Toggle;
    std::vector<Ref<Toggle>> members;
    DESCRIBE(ToggleGroup, (UiPart), allowsNone, Ticked)
};

class Toggle : public Control, public HandlesClick, public HandlesSubmit {
  public:
    bool IsOn() const { return isOn; }

    void SetIsOn(bool value);
    Event<void(bool)> onValueChanged; // also when code changes it
    std::vector<AuthoredCall> changeCalls;
    Ref<UiPart> tick; // enabled while it is on
    Ref<UiText> label;

    const Ref<ToggleGroup>& Group() const { return group; }

    void SetGroup(const Ref<ToggleGroup>& value);

    void OnPointerClick(const std::shared_ptr<PointerData>& data) override;

    void OnSubmit(const std::shared_ptr<UiEventData>&) override { OnPointerClick({}); }

    void Enabled() override;
    void Disabled() override;

  private:
    void ShowTick();
    Ref<ToggleGroup> group;
    bool isOn = false;

    DESCRIBE_CLASS(Toggle, (Control)) {
        DESCRIBE_SETTING(Toggle, IsOn, isOn)
        DESCRIBE_SETTING(Toggle, Group, group)
        d.Member("onValueChanged", &Toggle::onValueChanged, NotSaved);
        MEMBERS(Toggle, changeCalls, tick, label, OnPointerClick)
    }
};

DEFINE_ENUM(BarDirection, int, Right, Left, Up, Down)

// A value that is set by dragging along the rectangle.
class Bar : public Control, public HandlesDrag, public HandlesPossibleDrag {
  public:
    Ref<UiRect> handle;
    BarDirection direction = BarDirection::Right;
    Event<void(float)> onValueChanged; // also when code changes it
    std::vector<AuthoredCall> changeCalls;

    void OnPointerDown(const std::shared_ptr<PointerData>& data) override;
    void OnDrag(const std::shared_ptr<PointerData>& data) override;

    void OnPossibleDrag(const std::shared_ptr<PointerData>&) override {} // keeps the drag from lists above

    void Enabled() override;

  protected:
    virtual void SetShare(float share) = 0; // from a pointer: 0 at the start, 1 at the end
    virtual void Show() = 0;
    void Stretch(const Ref<UiRect>& part, float from, float to); // its anchors along the bar
    void Tell(float value);

  private:
    DESCRIBE_CLASS(Bar, (Control)) {
        d.Member("onValueChanged", &Bar::onValueChanged, NotSaved);
        MEMBERS(Bar, handle, direction, changeCalls, OnDrag)
    }
};

class Slider : public Bar {
  public:
    Ref<UiRect> fill;

    float Value() const { return value; }

    void SetValue(float newValue);

    float Min() const { return min; }

    float Max() const { return max; }

    void SetMin(float limit);
    void SetMax(float limit);
    bool wholeNumbers = false;
    void Enabled() override;

  private:
    void SetShare(float share) override { SetValue(min + (max - min) * share); }

    float Held(float any) const; // within the limits
    void Show() override;
    float value = 0, min = 0, max = 1;

    DESCRIBE_CLASS(Slider, (Bar)) {
        MEMBERS(Slider, fill, wholeNumbers)
        DESCRIBE_SETTING(Slider, Min, min)
        DESCRIBE_SETTING(Slider, Max, max)
        DESCRIBE_SETTING(Slider, Value, value)
    }
};

class ScrollBar : public Bar {
  public:
    float Value() const { return value; } // 0 to 1

    void SetValue(float newValue);

    float Size() const { return size; } // of the handle, as a share of the bar

    void SetSize(float share);

  private:
    void SetShare(float share) override;
    void Show() override;
    float value = 0, size = 0.2f;

    DESCRIBE_CLASS(ScrollBar, (Bar)) {
        DESCRIBE_SETTING(ScrollBar, Size, size)
        DESCRIBE_SETTING(ScrollBar, Value, value)
    }
};

// Hears clicks on the links of the text on its object.
class TextLinks : public UiPart, public HandlesClick {
  public:
    Event<void(std::string, std::string)> onClick; // the link's name and class, which may be empty
    std::vector<AuthoredCall> clickCalls;          // get both, too
    void OnPointerClick(const std::shared_ptr<PointerData>& data) override;

  private:
    DESCRIBE_CLASS(TextLinks, (UiPart)) {
        d.Member("onClick", &TextLinks::onClick, NotSaved);
        MEMBERS(TextLinks, clickCalls)
    }
};
} // namespace Engine
