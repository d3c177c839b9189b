/*
 * Connects controls and run-time objects to the steps of a UIMultipleAnimation. The pointer
 * component restarts its steps and its group on one chosen pointer event and remembers having done
 * so, which lets StopAnimation complete them once per play. The element component adds its objects
 * to the steps it names when it is enabled and takes them out when it is disabled.
 */
#include "game/ui/animation/UIMultipleAnimationTriggers.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Controls.h"
#include "game/ui/animation/UIMultipleAnimation.h"

REGISTER(UIMultipleAnimationPointer, UIMultipleAnimationElement)

using namespace Engine;

void UIMultipleAnimationPointer::PlayAnimation() {
    if (!root) return;
    for (const int index : animationIndexs) root->Restart(index);
    if (animationGroup >= 0) root->RestartGroup(animationGroup);
    isPlayed = true;
}

void UIMultipleAnimationPointer::StopAnimation() {
    if (!root || !std::exchange(isPlayed, false)) return;
    for (const int index : animationIndexs) root->Complete(index, /*withCallbacks=*/false);
    if (animationGroup >= 0) root->CompleteGroup(animationGroup, /*withCallbacks=*/false);
}

bool UIMultipleAnimationPointer::IsValidPointer() const {
    // A button decides alone; a toggle counts only where there is no button. With neither, nothing
    // plays.
    if (const auto button = Object()->Get<Button>()) return button->IsEnabled();
    const auto toggle = Object()->Get<Toggle>();
    return toggle && toggle->IsEnabled();
}

void UIMultipleAnimationPointer::OnPointerDown(const std::shared_ptr<PointerData>&) {
    if (eventType == EventType::PointerDown && IsValidPointer()) PlayAnimation();
}

void UIMultipleAnimationPointer::OnPointerUp(const std::shared_ptr<PointerData>&) {
    // Stopping comes first, or it would at once complete the steps that this same event starts.
    if (isStopWhenPointerUp) StopAnimation();
    if (eventType == EventType::PointerUp && IsValidPointer()) PlayAnimation();
}

void UIMultipleAnimationPointer::OnPointerClick(const std::shared_ptr<PointerData>&) {
    if (eventType == EventType::Click && Object()->Get<Button>() && IsValidPointer()) PlayAnimation();
}

void UIMultipleAnimationPointer::Disabled() {
    if (isStopWhenDisable) StopAnimation();
}

void UIMultipleAnimationElement::ForceUpdate(bool isAddOrRemove) {
    if (!root) return;
    if (groupIndex >= 0)
        for (const int index : root->GetIndexsFromGroup(groupIndex))
            root->AddOrRemoveDynamicElement(index, synObjs, isAddOrRemove);
    root->AddOrRemoveDynamicElement(animationIndex, synObjs, isAddOrRemove);
}
