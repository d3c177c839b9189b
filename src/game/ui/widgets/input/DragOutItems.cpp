/*
 * Tells taps, scrolls and pulls apart for list cells, and moves a card's copy or an item's icon
 * with the finger. The listener's events start and end a press, while Frame decides what the held
 * press has become and places the picture. Cards share the static `pressedCard`, so a press on one
 * shuts out the others until OverDargObj clears it. An item keeps its own `state`, and OnDrag
 * passes movement to the list only once Frame has chosen to scroll.
 */
#include "game/ui/widgets/input/DragOutItems.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::RoleCardDrag, Game::GirlGiftDragItem)

using namespace Engine;

namespace Game {
void RoleCardDrag::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &RoleCardDrag::OnPointerDown);
    listener->onPointerUp.Add(this, &RoleCardDrag::OnPointerUp);
}

void RoleCardDrag::Reset() {
    if (pressedCard) pressedCard->OverDargObj();
}

void RoleCardDrag::Disabled() {
    // `pressedCard` is shared, so hiding a card that isn't pressed must leave the other's drag
    // alone.
    if (pressedCard == this) OverDargObj();
}

void RoleCardDrag::OnPointerDown(PointerPtr data) {
    if (pressedCard || !OriginObj || !CloneParent) return;
    pressedCard = this;
    pointer.Press(data);
    downTime = 0;
    isStill = false;
    InitDragObj();
}

void RoleCardDrag::InitDragObj() {
    DragObj = Scene::Copy(OriginObj, {.parent = Object()});
    DragObj->SetParent(CloneParent->Object());
    onInitDragObj(DragObj);
    // Comes after the handlers of the copy, so that it is hidden whatever they did, until
    // WhenDragObj shows it.
    Panels::Show(DragObj, false);
}

void RoleCardDrag::Frame() {
    if (!pointer.IsHeld() || !DragObj) return;
    downTime += Time::Delta();
    if (!isDragged && pointer.WayFromPress() == Vec2{}) {
        isStill = true;
        return;
    }

    if (!isDragged && allowDrag) WhenDragObj();
    if (!isDragged || !DragObj) return;
    const Vec2 place = Panels::LocalPoint(CloneParent->Object(), pointer.Position()) + offset;
    DragObj->SetLocalPosition({place.x, place.y, 0});
}

void RoleCardDrag::WhenDragObj() {
    isDragged = true;
    isStill = false;
    DragObj->SetActive(true);
    if (HideOriginWhenDrag) onSetShow(OriginObj, false);
}

void RoleCardDrag::OnPointerUp(PointerPtr) {
    if (pressedCard != this) return;
    // With the defaults of 0.1 seconds and 200 pixels, a finger that hasn't moved clicks even
    // after 2 seconds, and so does one that went 50 pixels in 0.05 seconds. 50 pixels in half a
    // second is only a drag.
    const bool isClick = (isStill || downTime < ClickTime) && pointer.WayFromPress().Length() < ClickRange;
    if (DragObj && isClick) onClick();
    // Asks for the copy again, since a click's handler may have called Reset, which destroys it.
    if (DragObj && isDragged) {
        const Vec2 place = Panels::LocalPoint(CloneParent->Object(), pointer.Position());
        onDragItem(Floor(place.x), Floor(place.y));
    }
    OverDargObj();
}

void RoleCardDrag::OverDargObj() {
    pressedCard = nullptr;
    pointer.Release();
    if (DragObj) Scene::Destroy(std::exchange(DragObj, nullptr));
    if (std::exchange(isDragged, false) && HideOriginWhenDrag) onSetShow(OriginObj, true);
}

void GirlGiftDragItem::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &GirlGiftDragItem::OnPointerDown);
    listener->onPointerUp.Add(this, &GirlGiftDragItem::OnPointerUp);
    listener->onBeginDrag.Add(this, &GirlGiftDragItem::OnBeginDrag);
    listener->onDrag.Add(this, &GirlGiftDragItem::OnDrag);
    listener->onEndDrag.Add(this, &GirlGiftDragItem::OnEndDrag);
    Panels::Show(DragIcon, false);
}

void GirlGiftDragItem::Disabled() {
    if (pointer.IsHeld()) Panels::Show(DragIcon, false);
    pointer.Release();
    relay.End();
}

void GirlGiftDragItem::OnPointerDown(PointerPtr data) {
    pointer.Press(data);
    downTime = 0;
    state = State::None;
    if (DragIcon) DragIcon->SetSprite(LoopItemIcon ? LoopItemIcon->Sprite() : nullptr);
}

void GirlGiftDragItem::Frame() {
    if (!pointer.IsHeld()) return;
    downTime += Time::Delta();
    if (pointer.WayFromPress() == Vec2{}) return;

    if (state == State::None) {
        // With 30 degrees, a way of (10, 30) lies at about 72 degrees, 18 off the vertical, and
        // scrolls; (30, 10) is 72 off and drags the icon. The choice then holds until the next
        // press.
        const float offVertical = std::abs(Angle(Vec2{1, 0}, pointer.WayFromPress()) - 90);
        state = offVertical <= HalfAngleDragUp ? State::DragUp : State::DragItem;
    }
    if (state != State::DragItem || !DragIcon) return;

    const Ref<SceneObject> icon = DragIcon->Object();
    const Vec2 place = Panels::LocalPoint(icon->Parent(), pointer.Position());
    icon->SetLocalPosition({place.x, place.y, IconZ});
    icon->SetActive(true);
}

void GirlGiftDragItem::OnBeginDrag(PointerPtr data) {
    relay.Begin({Looper}, data);
    onBeginDrag();
}

void GirlGiftDragItem::OnDrag(PointerPtr data) {
    if (state == State::DragUp) relay.Drag(data);
}

void GirlGiftDragItem::OnEndDrag(PointerPtr data) {
    relay.End(data);
    onEndDrag();
}

void GirlGiftDragItem::OnPointerUp(PointerPtr) {
    pointer.Release();
    if (state == State::DragUp) return;
    // A press that stayed put for longer is no click and goes on to the check of the container.
    if (state == State::None && downTime < ClickTime) {
        onClick();
        return;
    }

    Panels::Show(DragIcon, false);
    if (Container && !Panels::Contains(Container->Object(), pointer.Position())) onDragItem();
}
} // namespace Game
