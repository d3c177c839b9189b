/*
 * Moves interface elements with the pointer, or turns its movement into steps and pages. Some of
 * the components attach themselves to an EventTriggerListener, while RaidDragControl polls the
 * input in each frame and Panel has drag handlers of its own. They share the pattern of recording
 * a start at the press and measuring from there. RaidDragControl also needs DataInit before its
 * pages have a width, and ends a drag with a tween to a page.
 */
#include "game/ui/widgets/input/DragMovers.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::UIDrag, Game::LongDrag, Game::ScrollItemDrag, RaidDragControl, Panel)

using namespace Engine;

namespace Game {
constexpr std::string_view WeaponScreen = "UI_WeaponSystemNEW";

void UIDrag::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &UIDrag::OnPointerDown);
    listener->onDrag.Add(this, &UIDrag::OnDrag);
    listener->onPointerUp.Add(this, &UIDrag::OnPointerUp);
}

void UIDrag::OnPointerDown(PointerPtr) {
    // A refused press leaves _isDown unset, so the drag and release that follow are ignored too.
    if (!CanDrag || !rect) return;
    _isDown = true;
    pointerDownTime = Time::Now();
    pointerDownPosition = rect->Object()->LocalPosition();
}

void UIDrag::OnDrag(PointerPtr data) {
    constexpr float canvasWidth = 1280;
    if (!_isDown || !data) return;
    if (WorldCarma) {
        // Converts pixels to a canvas 1280 units wide. On a screen of 1920 pixels, x 960 becomes
        // 640. The height uses the same factor, so nothing is distorted.
        rect->SetAnchoredPosition(data->position * (canvasWidth / Screen::Size().x));
        return;
    }

    const Vec2 place = Panels::LocalPoint(rectParen ? rectParen->Object() : rect->Object()->Parent(), data->position);
    rect->Object()->SetLocalPosition({place.x, place.y, 0});
}

void UIDrag::OnPointerUp(PointerPtr) {
    if (!std::exchange(_isDown, false)) return;
    pointerTimerInterval = Time::Now() - pointerDownTime;
    // The straight distance between start and end, so a drag that returns to its start gives 0.
    lastDragDistance = Distance(rect->Object()->LocalPosition(), pointerDownPosition);
}

void LongDrag::Created() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &LongDrag::OnPointerDown);
    listener->onPointerUp.Add(this, &LongDrag::OnPointerUp);
}

void LongDrag::OnPointerDown(PointerPtr data) {
    pointer.Press(data);
    movevalue = movevalue2 = 0;
}

void LongDrag::Frame() {
    constexpr int largeStepPixels = 50;
    constexpr int smallStepPixels = 10;
    if (!pointer.IsHeld()) return;

    const float way = pointer.WayFromPress().y;
    const int pixels = Floor(std::abs(way));
    // Both counters advance in each frame, even if only one call follows. From 48 to 52 pixels the
    // large one goes from 0 to 1 and the small one from 4 to 5, and only the large step is sent. A
    // jump over several steps still makes one call.
    const int largeBefore = std::exchange(movevalue, pixels / largeStepPixels);
    const int smallBefore = std::exchange(movevalue2, pixels / smallStepPixels);
    if (movevalue != largeBefore)
        Lua::Call("UI.Call", WeaponScreen, "DoDrapWeapon", way >= 0);
    else if (movevalue2 != smallBefore)
        Lua::Call("UI.Call", WeaponScreen, "DoDrapWeaponMove", way >= 0,
                  smallBefore % (largeStepPixels / smallStepPixels));
}

void LongDrag::OnPointerUp(PointerPtr) {
    pointer.Release();
    // Sends the number 0, where a step sends true or false.
    Lua::Call("UI.Call", WeaponScreen, "DoDrapWeapon", 0);
}

void ScrollItemDrag::Started() {
    const Ref<EventTriggerListener> listener = EventTriggerListener::Get(Object());
    // One drag moves both views, as the relay gets them together.
    listener->onBeginDrag.Add(this, [this](const PointerPtr& data) { relay.Begin({rect, rect2}, data); });
    listener->onDrag.Add(this, [this](const PointerPtr& data) { relay.Drag(data); });
    listener->onEndDrag.Add(this, [this](const PointerPtr& data) { relay.End(data); });
}
} // namespace Game

void RaidDragControl::DataInit() {
    state = State::Stop;
    // A page is as wide as a cell and the gap after it.
    cellWight = grid->CellSize().x + grid->Spacing().x;
    // LateFrame holds the content here while the state is Stop, so a stale value would pull it
    // away.
    targetPosition = grid->Rect().AnchoredPosition();
}

float RaidDragControl::GetCellIndex() const {
    // Pages lie towards negative x, hence the absolute value. At x -450 with a width of 300 the
    // index is 1.5.
    return cellWight > 0 ? std::abs(grid->Rect().AnchoredPosition().x) / cellWight : 0;
}

// Any press counts, not only one on the list.
void RaidDragControl::Frame() {
    if (Input::PointerDown()) oldCellIndex = GetCellIndex();
    if (Input::PointerHeld()) state = State::Draging;
    // Comes last, so that the state set by a starting tween isn't overwritten with Draging in the
    // same frame.
    if (Input::PointerUp()) OnDragOver();
}

// Holds the content against the list's inertia.
void RaidDragControl::LateFrame() {
    if (state == State::Stop) grid->Rect().SetAnchoredPosition(targetPosition);
}

void RaidDragControl::OnDragOver() {
    constexpr float endMargin = 0.01f;
    const float position = list->Position().x;
    // At either end of the list there is no page to snap to, so the position is only reported.
    if (position < endMargin || position > 1 - endMargin) {
        GetScrollValue();
        return;
    }
    // ChangeOneIndex has already chosen a page, and the release of that press must not replace it.
    if (click) return;

    const float index = GetCellIndex();
    const int page = Cut(index);
    // Dragged forward from 1 to 1.3, the page is 1 and the part passed is 0.3. With a changeScale
    // of 0.2 this moves on to page 2.
    const float passed = index > oldCellIndex ? index - static_cast<float>(page) : static_cast<float>(page) - index;
    Move2TargetIndex(passed > changeScale ? page + 1 : page);
}

void RaidDragControl::Move2TargetIndex(int index) {
    // Records each step as the target too, so LateFrame later holds the content where the tween
    // ended.
    const auto move = [this](Vec2 position) { grid->Rect().SetAnchoredPosition(targetPosition = position); };
    const auto arrive = [this] {
        state = State::Stop;
        click = false;
        GetScrollValue();
    };

    state = State::Moving2Target;
    // Two tweens at once would both write the position.
    tween.Kill();
    // Page 2 at a width of 300 lies at x -600.
    tween = Tween::Run(grid->Rect().AnchoredPosition(), {-cellWight * static_cast<float>(index), 0}, time, move)
                .For(this)
                .Ease(Ease::Linear)
                .OnComplete({this, arrive});
}

void RaidDragControl::ChangeOneIndex(int offset) {
    constexpr int lastPage = 6;
    click = true;
    // At page 6 an offset of 1 stays there. The tween runs even so, and its arrival clears
    // `click`.
    Move2TargetIndex(Clamp(offset + Cut(GetCellIndex()), 0, lastPage));
}

void RaidDragControl::GetScrollValue() const {
    if (list) actionScrollValueChange(list->Position().x);
}

void Panel::OnBeginDrag(const Game::PointerPtr& data) {
    pointer.Press(data);
    pos = Object()->GetOrAdd<UiRect>()->AnchoredPosition();
}

void Panel::OnDrag(const Game::PointerPtr&) {
    // Adds the whole way since the press to the starting position, so errors don't add up from
    // event to event.
    Object()->GetOrAdd<UiRect>()->SetAnchoredPosition(pos + pointer.WayFromPress());
}
