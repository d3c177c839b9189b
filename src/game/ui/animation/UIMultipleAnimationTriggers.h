#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"
#include <vector>

class UIMultipleAnimation;

// Plays steps of an animation when the button or toggle on its object is touched.
class UIMultipleAnimationPointer : public Engine::Component,
                                   public Engine::HandlesDown,
                                   public Engine::HandlesUp,
                                   public Engine::HandlesClick {
  public:
    DEFINE_NESTED_ENUM(EventType, int, PointerDown = 1, PointerUp, Click) // a toggle never plays on Click

    EventType eventType = EventType::PointerUp;
    Engine::Ref<UIMultipleAnimation> root;
    std::vector<int> animationIndexs;
    int animationGroup = -1; // none
    bool isStopWhenDisable = false;
    bool isStopWhenPointerUp = false;

    void PlayAnimation();
    // Completes what it has played, without callbacks.
    void StopAnimation();
    // Returns whether its control is enabled.
    bool IsValidPointer() const;

    void OnPointerDown(const std::shared_ptr<Engine::PointerData>&) override;
    void OnPointerUp(const std::shared_ptr<Engine::PointerData>&) override;
    void OnPointerClick(const std::shared_ptr<Engine::PointerData>&) override;
    void Disabled() override;

  private:
    bool isPlayed = false;

    DESCRIBE(UIMultipleAnimationPointer, (Engine::Component), eventType, root, animationIndexs, animationGroup,
             isStopWhenDisable, isStopWhenPointerUp, PlayAnimation, StopAnimation, IsValidPointer)
};

// On an object that appears at run time: lets its parts copy what steps of an animation do.
class UIMultipleAnimationElement : public Engine::Component {
  public:
    Engine::Ref<UIMultipleAnimation> root;
    int animationIndex = -1; // none
    int groupIndex = -1;     // none
    std::vector<Engine::Ref<Engine::SceneObject>> synObjs;

    void ForceUpdate(bool isAddOrRemove);

    void Enabled() override { ForceUpdate(true); }

    void Disabled() override { ForceUpdate(false); }

    DESCRIBE(UIMultipleAnimationElement, (Engine::Component), root, animationIndex, groupIndex, synObjs, ForceUpdate)
};
