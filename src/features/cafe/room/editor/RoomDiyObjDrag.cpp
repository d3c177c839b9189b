/*
 * Splits the pointer events of one list entry between the list and the room. Drag events go to the
 * scroll view first, whether or not the piece may be dragged, so the list still scrolls under the
 * finger. A drag that is allowed sets isMoving, hides the icon and lets the animation panel show
 * its sprite at the pointer until the room takes the piece or the drag ends. A short press without
 * a drag toggles the selection instead.
 */
#include "features/cafe/room/editor/RoomDiyObjDrag.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "features/cafe/room/editor/RoomDiyAnimations.h"
#include "game/ui/widgets/input/EventTriggerListener.h"
#include "game/utils/Utils.h"

REGISTER(Game::RoomDiyObjDrag)

namespace Game {
void RoomDiyObjDrag::SetObjId(std::uint32_t id, bool isDraggable) {
    ObjId = id;
    canDrag = isDraggable;
}

void RoomDiyObjDrag::Started() {
    Icon = Object()->Get<Engine::Image>();
    const auto events = EventTriggerListener::Get(Object());
    events->onPointerDown.Add(this, &RoomDiyObjDrag::OnPointerDown);
    events->onPointerUp.Add(this, &RoomDiyObjDrag::OnPointerUp);
    events->onBeginDrag.Add(this, &RoomDiyObjDrag::onBeginDrag);
    events->onDrag.Add(this, &RoomDiyObjDrag::onDrag);
    events->onEndDrag.Add(this, &RoomDiyObjDrag::onEndDrag);
    events->onScroll.Add(this, [this](const Pointer& data) { // which would end here
        if (scroll) scroll->OnScroll(data);
    });
}

void RoomDiyObjDrag::SetIconAlpha(float alpha) {
    if (Icon) Icon->SetColor({1, 1, 1, alpha});
}

void RoomDiyObjDrag::OnPointerDown(const Pointer&) { fTime = Engine::Time::Real(); }

void RoomDiyObjDrag::OnPointerUp(const Pointer&) {
    constexpr float MaxTapSeconds = 0.2f;
    const auto& panel = UI_RoomDiyObjsAnimation::Instance;
    // A press of 0.15 s counts as a tap, one of 0.3 s does not. isMoving is checked as well
    // because a quick drag can also end within that time.
    if (!panel || isMoving || Engine::Time::Real() - fTime > MaxTapSeconds) return;
    panel->SetSelectedObjId(panel->GetCurrentSelectedObjId() == ObjId ? 0 : ObjId);
}

void RoomDiyObjDrag::onBeginDrag(const Pointer& data) {
    if (scroll) scroll->OnBeginDrag(data);
    const auto& panel = UI_RoomDiyObjsAnimation::Instance;
    if (!canDrag || !panel) return;
    SetIconAlpha(0);
    isMoving = true;
    panel->SetSelectedObjId(ObjId);
    panel->OnBeginDragObj();
    if (Icon) panel->SetDragObjSprite(Icon->ShownSprite());
}

void RoomDiyObjDrag::onDrag(const Pointer& data) {
    if (scroll) scroll->OnDrag(data);
    const auto& panel = UI_RoomDiyObjsAnimation::Instance;
    if (isMoving && canDrag && panel && data) MoveImage(data);
}

void RoomDiyObjDrag::MoveImage(const Pointer& data) {
    constexpr float DesignWidth = 1280;
    const auto& panel = UI_RoomDiyObjsAnimation::Instance;
    // On a screen 1920 wide, a pointer at (960, 300) gives (640, 200): both axes are scaled by the
    // width alone.
    panel->SetDragObjPosition(data->position * (DesignWidth / static_cast<float>(Engine::Screen::Width())));
    const bool isOverList = Utils::GetPointerUIObject().size() > 1;
    const auto camera = Engine::Camera::Main();
    // Once the room has taken the piece the drag ends here, before the pointer is lifted. isMoving
    // is false from then on, so later moves place nothing more.
    if (!isOverList && camera && panel->OnPutObj(camera->ScreenToRay(data->position))) onEndDrag(data);
}

void RoomDiyObjDrag::onEndDrag(const Pointer& data) {
    if (scroll) scroll->OnEndDrag(data);
    if (!isMoving) return;
    SetIconAlpha(1);
    isMoving = false;
    if (UI_RoomDiyObjsAnimation::Instance) UI_RoomDiyObjsAnimation::Instance->OnEndDragObj();
}
} // namespace Game
