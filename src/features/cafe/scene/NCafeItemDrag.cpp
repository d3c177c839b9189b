/*
 * Handles presses, taps and drags on one list entry and hands a dropped piece over to the scene. A
 * press resets the state, and the start of the drag decides by its angle whether the list scrolls
 * or the icon follows the finger. While the icon moves, each step outside the list casts a ray
 * into the scene. Once that meets a grid, the entry ends its own drag and NCafeInput goes on with
 * the same touch.
 */
#include "features/cafe/scene/NCafeItemDrag.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/UiRect.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeInput.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "game/assets/Assets.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::NCafeItemDrag)

namespace Game {
void NCafeItemDrag::Init(std::uint32_t guid, bool canDrag, const Chosen& onSelect, const Chosen& onClick) {
    itemGuid = guid;
    bCanDrag = canDrag;
    onSelectItem = onSelect;
    onClickItem = onClick;
}

void NCafeItemDrag::Started() {
    const auto events = EventTriggerListener::Get(Object());
    events->onPointerDown.Add(this, &NCafeItemDrag::OnPointerDown);
    events->onPointerUp.Add(this, &NCafeItemDrag::OnPointerUp);
    events->onBeginDrag.Add(this, &NCafeItemDrag::OnBeginDrag);
    events->onDrag.Add(this, &NCafeItemDrag::OnDrag);
    events->onEndDrag.Add(this, &NCafeItemDrag::OnEndDrag);
    events->onScroll.Add(this, [this](const Pointer& data) { // which would end here
        if (Scroll) Scroll->OnScroll(data);
    });
    mDragging = false;
    // Without an icon the entry can still be tapped and scrolled, but OnDrag never gets to
    // MoveIcon.
    if (!IconImage) return;
    IconTrans = IconImage->Object()->Get<Engine::UiRect>();
    const auto parent = IconImage->Object()->Parent();
    IconParent = parent ? parent->Get<Engine::UiRect>() : nullptr;
}

void NCafeItemDrag::OnPointerDown(const Pointer&) {
    if (!IsEnabled() || itemGuid == 0) return;
    bDragScroll = false;
    bInvoked = false;
    downTime = Engine::Time::Real();
    downPos = Engine::Input::Pointer();
    if (NCafeInput::Ins) NCafeInput::Ins->IsDragingItem = true; // the camera stands still
    const NCafeItemPtr item = NCafeManager::Data->GetItem(itemGuid);
    if (item && item->Template && IconImage && !item->Template->Icon.empty())
        IconImage->SetSprite(Assets::LoadSprite(item->Template->Icon));
}

void NCafeItemDrag::OnPointerUp(const Pointer&) {
    constexpr float MaxTapSeconds = 0.2f;
    // While a drag is on, the release is no tap, and the end of the drag is left to OnEndDrag.
    if (!IsEnabled() || mDragging) return;
    if (NCafeInput::Ins) NCafeInput::Ins->IsDragingItem = false;
    // A press of 0.15 seconds is a click, one of 0.3 seconds is not.
    if (!bDragScroll && Engine::Time::Real() - downTime <= MaxTapSeconds) onClickItem(itemGuid);
}

void NCafeItemDrag::OnBeginDrag(const Pointer& data) {
    if (!IsEnabled()) return;
    mDragging = true;
    if (HoldsPiece()) {
        // Measured from where the finger went down. If DragAngle were (135, 45), a drag straight
        // up, at 90 degrees, would pull the piece, and one to the right, at 0, would scroll.
        const float angle = Engine::Angle(Engine::Vec2{1, 0}, Engine::Input::Pointer() - downPos);
        bDragScroll = angle > DragAngle.x || angle < DragAngle.y;
        if (!bDragScroll) onSelectItem(itemGuid);
    }
    // Must follow the decision above, as IsScrolling reads bDragScroll. An entry that holds no
    // piece scrolls at any angle.
    if (IsScrolling()) Scroll->OnBeginDrag(data);
}

void NCafeItemDrag::OnDrag(const Pointer& data) {
    if (!IsEnabled() || !mDragging) return;
    if (HoldsPiece() && !bDragScroll && !bInvoked && IconTrans && IconParent && data) MoveIcon(data);
    if (IsScrolling()) Scroll->OnDrag(data);
}

void NCafeItemDrag::MoveIcon(const Pointer& data) {
    Engine::Vec2 point;
    const auto camera = CanvasCamera::Camera();
    // If the point cannot be converted, the icon stays where it was.
    if (IconParent->ScreenToLocal(Engine::Input::Pointer(), camera, point)) IconTrans->SetAnchoredPosition(point);
    const bool isInList = IconParent->Contains(Engine::Input::Pointer(), camera);
    const auto scene = Engine::Camera::Main();
    // The order of these conditions matters: OnPutObj does not just test, it places the piece, so
    // it may run only when the finger has left the list and there is a camera.
    if (isInList || !scene || !OnPutObj(scene->ScreenToRay(data->position))) {
        SetShowOrHide(IconTrans, true);
        return;
    }

    // From here on, the scene's input carries the piece.
    if (NCafeInput::Ins) NCafeInput::Ins->IsDragingItem = true;
    // Hides the icon and clears mDragging, so that later drag events of this touch are ignored.
    OnEndDrag(data);
    bInvoked = true;
}

bool NCafeItemDrag::OnPutObj(const Engine::Ray& ray) {
    constexpr float Reach = 1000;
    const Engine::Hit hit =
        Engine::Physics::Ray(ray.origin, ray.direction, Reach, Engine::Layers::MaskOf(Engine::Layers::Default),
                             Engine::Triggers::Skip); // hidden customers
    const std::uint32_t surface = hit ? NCafeInput::GuidIn(hit.collider->Object(), "grid_") : 0;
    if (surface == 0) return false;
    NCafeManager::Scene->OnDiyGridSelected(surface, hit.point, /*isAdd=*/true);
    // NCafeInput moves a piece only if this guid equals the scene's selected one, and the touch
    // began on the list, not on the piece.
    if (NCafeInput::Ins) NCafeInput::Ins->SetSelectItem(itemGuid); // it follows the finger now
    return true;
}

// After a drop this has already run from MoveIcon, and a second call finds mDragging false and
// does nothing.
void NCafeItemDrag::OnEndDrag(const Pointer& data) {
    if (!IsEnabled() || !mDragging) return;
    mDragging = false;
    if (HoldsPiece()) SetShowOrHide(IconTrans, false);
    if (IsScrolling()) Scroll->OnEndDrag(data);
}

void NCafeItemDrag::OnDragItemOutUi() { onSelectItem(itemGuid); }

void NCafeItemDrag::SetShowOrHide(const Engine::Ref<Engine::Component>& component, bool show) {
    // SetActive is called only on a real change, although MoveIcon asks for it on each step.
    if (component && component->Object()->IsSwitchedOn() != show) component->Object()->SetActive(show);
}
} // namespace Game
