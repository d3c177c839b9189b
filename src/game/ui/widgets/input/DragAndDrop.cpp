/*
 * Turns pointer events into clicks, long presses, drags and drops, and reports them through
 * callbacks. An element's drag either goes to its own callbacks or is relayed to the scroll view
 * above, and this is settled once per drag. For lists, a Dragger listens to many items but keeps
 * the state of a single press. It relays movement to the list until enough events have gone across
 * it, then moves the proxy and looks for a target under it at the end.
 */
#include "game/ui/widgets/input/DragAndDrop.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::DragEvent, Game::DropEvent, Game::Dragger)

using namespace Engine;

namespace Game {
// Looked up once, so a later move below another scroll view goes unnoticed.
void DragEvent::Started() { scrollRect = Object()->Above<ScrollView>(); }

void DragEvent::OnPointerDown(const PointerPtr& data) {
    moves = Moves::Undecided;
    onPointerDown(Object(), data);
}

void DragEvent::OnPointerUp(const PointerPtr& data) {
    onPointerUp(Object(), data);
    // Still undecided means that no drag got far enough to be settled, so this was a click.
    // OnEndDrag leaves the value alone, so it doesn't matter which of the two events comes first.
    if (moves != Moves::Undecided) return;
    onClick(Object(), data);
    onClick_Audio();
}

void DragEvent::OnBeginDrag(const PointerPtr& data) {
    canDrag = true;
    moves = Moves::Undecided;
    if (data) beginPos = data->position;
    // With no view to compete with, the drag starts at once and `distance` plays no part.
    if (!scrollRect) BeginOwnDrag(data);
}

void DragEvent::BeginOwnDrag(const PointerPtr& data) {
    moves = Moves::Element;
    onBeginDrag(Object(), data);
    onBeginDrag_Audio();
}

void DragEvent::OnDrag(const PointerPtr& data) {
    if (!canDrag || !data) return;
    if (moves == Moves::Undecided) {
        Decide(data);
    } else if (moves == Moves::View) {
        relay.Drag(data);
    } else {
        onDrag(Object(), data);
        onDrag_Audio();
    }
}

void DragEvent::Decide(const PointerPtr& data) {
    const Vec2 way = data->position - beginPos;
    // Until then neither side hears of the drag. With the default of 10, a way of (-9, 0) waits
    // and (-10, 0) decides.
    if (way.Length() < distance) return;

    // With the defaults, (-12, 5) is about 23 degrees off the axis and moves the element. (3, 12)
    // is about 76 degrees off its nearer side and scrolls the view.
    if (Angle(targetDir, way) < angle || Angle(-targetDir, way) < angle) {
        BeginOwnDrag(data);
    } else {
        moves = Moves::View;
        relay.Begin({scrollRect}, data);
    }
}

void DragEvent::OnEndDrag(const PointerPtr& data) {
    // The pointer's own end, a loss of focus and disabling can all arrive for one drag. Clearing
    // the flag at once lets only the first through.
    if (!std::exchange(canDrag, false)) return;
    if (moves == Moves::View) {
        relay.End(data);
        return;
    }

    onEndDrag(Object(), data);
    onEndDrag_Audio();
}

void DragEvent::FocusChanged(bool hasFocus) {
    if (!hasFocus) OnEndDrag(nullptr);
}

void Dragger::SetDragCallback(const Ref<UiRect>& drag, const ObjectCallback& pBeginDrag,
                              const ObjectCallback& pEndDrag) {
    dragRect = drag;
    pHorizontalBeginDrag = pBeginDrag;
    pHorizontalEndDrag = pEndDrag;
    Panels::Show(dragRect, false);
}

void Dragger::SetLoopScrollRect(const Ref<RecyclingList>& list) { scrollRect = list; }

void Dragger::RegisterPointerEvent(const ObjectCallback& pDown, const ObjectCallback& pUp) {
    pPointerDown = pDown;
    pPointerUp = pUp;
}

void Dragger::RegisterPointerEventLong(const ObjectCallback& pDown, const ObjectCallback& pUp) {
    pPointerDownLong = pDown;
    pPointerUpLong = pUp;
}

void Dragger::RegisterAllDragEvent(const Action& pBeginDrag, const Action& pEndDrag) {
    pAllBeginDrag = pBeginDrag;
    pAllEndDrag = pEndDrag;
}

void Dragger::RegisterDragEvent(const ObjectPtr& obj) {
    // Entries of items that no longer exist would pile up as the list changes.
    std::erase_if(pressListeners, [](const auto& entry) { return !entry.first; });
    auto& onPress = pressListeners[obj];
    // The handler is stored by item so that a repeated call removes and adds the same one. Its
    // lambda carries the item, which the other handlers take from `press`.
    if (!onPress) onPress = {this, [this, obj](const PointerPtr&) { OnPointerDown(obj); }};

    const auto addOnce = [](EventTriggerListener::PointerEvent& event, const Callback<void(PointerPtr)>& handler) {
        event.Remove(handler);
        event.Add(handler);
    };
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(obj);
    addOnce(listener->onPointerDown, onPress);
    addOnce(listener->onPointerUp, {this, &Dragger::OnPointerUp});
    addOnce(listener->onBeginDrag, {this, &Dragger::OnBeginDrag});
    addOnce(listener->onDrag, {this, &Dragger::OnDrag});
    addOnce(listener->onEndDrag, {this, &Dragger::OnEndDrag});
}

void Dragger::OnPointerDown(const ObjectPtr& item) {
    // Replaces the whole record, so the time, the count and the flags of the last press are gone.
    press = {.item = item, .isHeld = true};
    pPointerDown(item);
}

void Dragger::Frame() {
    if (!press.isHeld) return;
    if (!press.item || !press.item->IsActive()) { // its release will never come
        Disabled();
        return;
    }

    press.seconds += Time::Delta();
    // A single drag event rules out a long press, and isLong keeps it from being reported in every
    // further frame.
    if (press.hasMoved || press.isLong || press.seconds <= MinPointerTime) return;
    press.isLong = true;
    pPointerDownLong(press.item);
}

// Frame calls this as well, to abandon a press whose item is gone. Neither release nor end
// callbacks run here.
void Dragger::Disabled() {
    press = {};
    relay.End();
    Panels::Show(dragRect, false);
}

void Dragger::OnPointerUp(PointerPtr) {
    // The rest of the record stays, since the item and isLong are still needed below.
    press.isHeld = false;
    pPointerUp(press.item);
    if (press.isLong) pPointerUpLong(press.item);
}

void Dragger::OnBeginDrag(PointerPtr data) {
    relay.Begin({scrollRect}, data);
    pAllBeginDrag();
}

void Dragger::OnDrag(PointerPtr data) {
    press.hasMoved = true;
    // After a long press, movement neither scrolls the list nor moves the proxy.
    if (press.isLong || !data) {
        Panels::Show(dragRect, false);
        return;
    }

    // The event that completes the count can show the proxy, which is then placed in the same
    // event.
    if (!press.dragsItem) CountDrag(data->movement);
    if (!IsProxyShown()) {
        relay.Drag(data);
        return;
    }
    const Vec2 place = Panels::LocalPoint(dragRect->Object()->Parent(), data->position + DragRectOffset);
    dragRect->Object()->SetLocalPosition({place.x, place.y, 0});
}

void Dragger::CountDrag(Vec2 movement) {
    // When bHorizontal is set, a movement of (5, -2) gives 3 and counts, while (2, 5) gives -3 and
    // doesn't. An equal one counts for neither direction. Counted events needn't follow one
    // another, and their size doesn't matter.
    const float sideways = std::abs(movement.x) - std::abs(movement.y);
    if (bHorizontal ? sideways > 0 : sideways < 0) ++press.dragCount;
    if (press.dragCount < MinDragCount) return;

    press.dragsItem = true;
    // Runs before the targets are looked at, so the callback can still add them. Without any, the
    // proxy stays hidden and the drag goes on scrolling the list.
    pHorizontalBeginDrag(press.item);
    if (!targets.empty()) Panels::Show(dragRect, true);
}

bool Dragger::IsProxyShown() const { return dragRect && dragRect->Object()->IsSwitchedOn(); }

void Dragger::OnEndDrag(PointerPtr data) {
    relay.End(data);
    const Vec2 offset = std::exchange(DragRectOffset, {});
    // Must be read before the proxy is hidden, because a drop counts only while it is shown.
    const bool isDropped = IsProxyShown() && data;
    Panels::Show(dragRect, false);

    const auto target = std::ranges::find_if(targets, [&](const Ref<UiRect>& rect) {
        // Tests the point at which the proxy was placed, not the bare pointer. Without a drop
        // nothing matches, and the general end callback runs.
        return isDropped && rect && Panels::Contains(rect->Object(), data->position + offset);
    });
    if (target != targets.end())
        pHorizontalEndDrag((*target)->Object());
    else
        pAllEndDrag();
}
} // namespace Game
