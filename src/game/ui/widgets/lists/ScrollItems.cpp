/*
 * Turns touches on a list item into pushes and clicks while drags go on to the list, and slants
 * the items of a list. A press resets the state, Frame then measures distance and time while the
 * pointer is held, and a release, a drag or switching the item off ends a push that has begun.
 */
#include "game/ui/widgets/lists/ScrollItems.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::ScrollItemPushEvent, Game::ScrollItemLean, LoopScrollCallback)

using namespace Engine;

namespace Game {
void ScrollItemPushEvent::Created() {
    if (!Scroll && !LoopScroll) return;

    const auto takeOver = [this](EventTriggerListener::PointerEvent& event, auto handler) {
        // Drops the handlers the listener had before, so they no longer see these events.
        event.Clear();
        event.Add(this, handler);
    };
    const auto listener = EventTriggerListener::Get(Object());
    takeOver(listener->onPointerDown, &ScrollItemPushEvent::OnPress);
    takeOver(listener->onPointerUp, &ScrollItemPushEvent::OnRelease);
    takeOver(listener->onBeginDrag, [this](PointerPtr data) { relay.Begin({Scroll, Scroll2, LoopScroll}, data); });
    takeOver(listener->onDrag, &ScrollItemPushEvent::OnDrag);
    takeOver(listener->onEndDrag, [this](PointerPtr data) { relay.End(data); });
}

void ScrollItemPushEvent::OnPress(PointerPtr data) {
    pointer.Press(data);
    downTime = 0;
    bIsPushed = bIsDrag = false;
    for (const Ref<ScrollView>& list : {Scroll, Scroll2, Ref<ScrollView>(LoopScroll)})
        if (list) list->StopMovement();
}

void ScrollItemPushEvent::Frame() {
    if (!pointer.IsHeld()) return;
    if (pointer.WayFromPress().Length() > DistanceToBeDrag) {
        // Stays set until the next press, so coming back to the starting point makes no click.
        // Time spent farther away isn't counted either.
        bIsDrag = true;
        return;
    }

    downTime += Time::Delta();
    if (downTime >= PushEventTime && !std::exchange(bIsPushed, true)) onPush(true);
}

void ScrollItemPushEvent::OnDrag(PointerPtr data) {
    relay.Drag(data);
    EndPush();
}

void ScrollItemPushEvent::OnRelease(PointerPtr) {
    // After Disabled the pointer is no longer held, so a late release makes no click.
    if (!pointer.IsHeld()) return;
    pointer.Release();
    EndPush();
    // With the defaults, a release after 0.09 s ends a push and is still a click: onPush(false)
    // comes first, then onClick.
    if (downTime <= ClickTime && !bIsDrag) onClick();
}

void ScrollItemPushEvent::Disabled() {
    pointer.Release();
    relay.End();
    EndPush();
}

void ScrollItemPushEvent::EndPush() {
    if (std::exchange(bIsPushed, false)) onPush(false);
}

void ScrollItemLean::LateFrame() {
    if (!ScrollGrid) return;
    const float slope = YItemDelta != 0 ? XOffset / YItemDelta : 0;

    const SceneObject& grid = *ScrollGrid->Object();
    for (int i = 0; i < grid.ChildCount(); ++i) {
        const Ref<SceneObject> item = grid.Child(i);
        const Ref<SceneObject> content = item->IsSwitchedOn() ? item->Child("Content") : nullptr;
        if (!content) continue;

        const Ref<UiRect> itemRect = item->GetOrAdd<UiRect>();
        const Ref<UiRect> contentRect = content->GetOrAdd<UiRect>();
        const float y = itemRect->AnchoredPosition().y + ScrollGrid->AnchoredPosition().y;
        // With 20 per 100 the slope is 0.2: an item at -300 in a grid scrolled up by 100 is at
        // -200 and shifts by -40.
        const float x = (y - YFirstItem) * slope + (itemRect == selectRt ? SelectOffset : 0);
        contentRect->SetAnchoredPosition({x, contentRect->AnchoredPosition().y});
    }
}
} // namespace Game
