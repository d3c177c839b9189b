/*
 * Turns a press on an icon into either a scroll of the list or a drag of a floating picture, and
 * reports a drop on another icon to the scripts with both positions. The pointer handlers start
 * and end a press, while the frame update settles from the first movement which of the two it is.
 * They share `press`, which also tells the other icons of the list who is being dragged.
 */
#include "features/cafe/assign/GirlDragIcon.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiRect.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

using namespace Engine;

REGISTER(GirlDragIcon)

void GirlDragIcon::Created() {
    const auto listener = Game::EventTriggerListener::Get(isPointerEventToIcon && icon ? icon->Object() : Object());
    listener->onPointerDown.Add(this, &GirlDragIcon::OnDown);
    listener->onPointerUp.Add(this, &GirlDragIcon::OnUp);
    listener->onPointerEnter.Add(this, &GirlDragIcon::OnEnter);
    listener->onPointerExit.Add(this, &GirlDragIcon::OnExit);
    if (DragIcon) DragIcon->Object()->SetActive(false);
    if (!isPointerEventToIcon) return;

    listener->onDrag.Add(this, &GirlDragIcon::OnDrag);
    listener->onBeginDrag.Add(this, [this](const Pointer& data) {
        if (scrollRect) scrollRect->OnBeginDrag(data);
    });
    listener->onEndDrag.Add(this, [this](const Pointer& data) {
        if (scrollRect) scrollRect->OnEndDrag(data);
    });
}

// Also scrolls while the press is undecided or could not start, as with `CanDrag` off; only a
// settled drag holds the list still.
void GirlDragIcon::OnDrag(Pointer data) {
    if (scrollRect && press != Press::Drags) scrollRect->OnDrag(data);
}

void GirlDragIcon::OnDown(Pointer data) {
    if (!CanDrag || !data) return;
    const auto inner = Object()->Child("Icon");
    const auto own = inner ? inner->Get<Image>() : icon;
    if (DragIcon && own) DragIcon->SetSprite(own->Sprite());
    downPos = data->position;
    press = Press::Undecided;
}

void GirlDragIcon::Frame() {
    if (press == Press::None || !DragIcon) return;
    const Vec2 pointer = Input::Pointer();
    if (press == Press::Undecided) {
        if (pointer == downPos) return;
        const Vec2 way = pointer - downPos;
        // Measures the angle from straight up or down, whichever is nearer: a way of (10, 50) is
        // at about 79 degrees, so 11 from vertical, and scrolls with the default 15, while (50,
        // 50) is 45 away and drags.
        const float fromVertical = std::abs(90 - std::abs(Atan2(way.y, way.x) * DegreesPerRadian));
        press = isPointerEventToIcon && fromVertical <= HalfUpDragAngle ? Press::Scrolls : Press::Drags;
    }
    if (press != Press::Drags) return;

    const auto outer = DragIcon->Object()->Parent()->Get<UiRect>();
    const auto canvas = Canvas::Of(DragIcon->Object());
    Vec2 local;
    if (outer && canvas && outer->ScreenToLocal(pointer, canvas->EventCamera(), local))
        DragIcon->Object()->Get<UiRect>()->SetAnchoredPosition(local);
    DragIcon->Object()->SetActive(true);
}

void GirlDragIcon::Disabled() {
    // The floating picture is shared, so only the icon whose drag is under way may hide it.
    if (std::exchange(press, Press::None) == Press::Drags && DragIcon) DragIcon->Object()->SetActive(false);
}

void GirlDragIcon::OnUp(Pointer data) {
    if (!CanDrag) return;
    const bool wasDragged = std::exchange(press, Press::None) == Press::Drags;
    if (!wasDragged || !data) return;
    if (DragIcon) DragIcon->Object()->SetActive(false);
    ShowEffect(false, {}, {});

    FindReceives();
    // The first icon that contains the pointer ends the search, and a drop on the dragged icon
    // itself changes nothing.
    for (const Icon& target : receives) {
        const auto canvas = Canvas::Of(target->Object());
        const auto rect = target->Object()->Get<UiRect>();
        if (!rect || !canvas || !rect->Contains(data->position, canvas->EventCamera())) continue;
        if (target != this) Game::Lua::Call("GirlLogic.CafeChangeSet", pos, target->pos);
        return;
    }
}

bool GirlDragIcon::IsDragShown() const { return DragIcon && DragIcon->Object()->IsActive(); }

void GirlDragIcon::OnEnter(Pointer) { ShowEffect(IsDragShown(), this, {}); }

void GirlDragIcon::OnExit(Pointer) { ShowEffect(IsDragShown(), {}, press == Press::Drags ? Icon(this) : Icon()); }

void GirlDragIcon::FindReceives() {
    receives = ListRt ? ListRt->Object()->AllBelow<GirlDragIcon>() : std::vector<Icon>();
}

void GirlDragIcon::ShowEffect(bool isShow, const Icon& des, Icon src) {
    if (!isAllowShowEffect) return;
    if (isShow) {
        FindReceives();
        // The icon that the pointer enters need not be the dragged one, so the source is looked up
        // by its `press`.
        const auto dragged = std::ranges::find_if(
            receives, [](const Icon& one) { return one->press == Press::Drags && one->isAllowShowEffect; });
        if (dragged != receives.end()) src = *dragged;
    }
    Game::Lua::Call("GirlLogic.CafeChangeSetEffect", isShow && des != src, isShow ? des : Icon(), src);
}
