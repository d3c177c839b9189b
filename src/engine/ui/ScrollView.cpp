/*
 * Moves a content rectangle behind a view by dragging, wheel, bars or its own speed. These ways
 * meet in MoveContent, which keeps locked axes still, tells subclasses through Moved, sets the
 * bars and reports a new position. ContentArea gives the content relative to the view, and Excess
 * and Position are worked out from it. While a drag lasts, Frame just measures the speed;
 * afterwards it lets the content glide on or brings it back to its end.
 */
#include "engine/ui/ScrollView.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(ScrollView)

Rect ScrollView::ContentArea() const {
    if (!content) return {};
    // Scrolling doesn't turn or scale, so corners go over by themselves.
    auto corners = content->WorldCorners();
    const SceneObject& view = *View().Object();
    // Measured from the view's lower left corner: an xMin of -200 means that 200 of the content
    // are hidden on the left.
    Vec2 from = view.ToLocal(corners[0]).XY() - View().Area().Min(),
         to = view.ToLocal(corners[2]).XY() - View().Area().Min();
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// A content that is smaller than the view is held at the left and the top.
static float ExcessOf(float start, float length, float view, bool holdsEnd) {
    // The distance to take off the content's place to bring it back within its ends. With a view
    // of 100 and a length of 300, a start of 20 gives 20, -100 gives 0 and -250 gives -50.
    if (length <= view) return holdsEnd ? start + length - view : start;
    return start > 0 ? start : std::min(start + length - view, 0.0f);
}

Vec2 ScrollView::Excess() const {
    Engine::Rect area = ContentArea();
    Vec2 view = View().LaidOutSize();
    // y points up, so the top is the end of the vertical axis and is what a small content is held
    // by.
    return {horizontal ? ExcessOf(area.xMin, area.width, view.x, false) : 0,
            vertical ? ExcessOf(area.yMin, area.height, view.y, true) : 0};
}

Vec2 ScrollView::Position() const {
    Engine::Rect area = ContentArea();
    Vec2 hidden = area.Size() - View().LaidOutSize();
    // From 0 at the left and the bottom to 1 at the right and the top. With nothing hidden it
    // reads as left and top.
    return {hidden.x > 0 ? Clamp01(-area.xMin / hidden.x) : 0, hidden.y > 0 ? Clamp01(-area.yMin / hidden.y) : 1};
}

void ScrollView::SetPosition(Vec2 value) {
    if (!content) return;
    Engine::Rect area = ContentArea();
    Vec2 hidden = area.Size() - View().LaidOutSize(), shift;
    // A NaN is unequal to itself, so such a coordinate leaves its axis where it is.
    if (hidden.x > 0 && value.x == value.x) shift.x = -Clamp01(value.x) * hidden.x - area.xMin;
    if (hidden.y > 0 && value.y == value.y) shift.y = -Clamp01(value.y) * hidden.y - area.yMin;
    MoveContent(content->AnchoredPosition() + shift);
}

void ScrollView::MoveContent(Vec2 position) {
    Vec2 now = content->AnchoredPosition();
    if (!horizontal) position.x = now.x;
    if (!vertical) position.y = now.y;
    // Nothing is told when nothing moves, which also ends the round of calls when a listener sets
    // the same place again.
    if (position == now) return;
    content->SetAnchoredPosition(position);
    Moved();
    ShowBars();
    // The new place is stored before the listeners run, so one that scrolls is compared with it
    // and not with the old one.
    if (Vec2 place = Position(); place != shownPosition) onValueChanged(shownPosition = place);
}

void ScrollView::ShowBars() {
    if (showsBars) return;
    showsBars = true; // the bars answer with their new values
    Vec2 place = Position(), full = ContentArea().Size(), view = View().LaidOutSize();
    if (horizontalBar) {
        // The bar's size is the visible share: a view of 100 on a content of 400 gives 0.25.
        horizontalBar->SetSize(full.x > 0 ? view.x / full.x : 1);
        horizontalBar->SetValue(place.x);
    }
    if (verticalBar) {
        verticalBar->SetSize(full.y > 0 ? view.y / full.y : 1);
        verticalBar->SetValue(place.y);
    }
    showsBars = false;
}

void ScrollView::FollowHorizontalBar(float value) {
    if (!showsBars) SetHorizontalPosition(value);
}

void ScrollView::FollowVerticalBar(float value) {
    if (!showsBars) SetVerticalPosition(value);
}

void ScrollView::Enabled() {
    UiPart::Enabled();
    if (horizontalBar) horizontalBar->onValueChanged.Add(this, &ScrollView::FollowHorizontalBar);
    if (verticalBar) verticalBar->onValueChanged.Add(this, &ScrollView::FollowVerticalBar);
}

void ScrollView::Disabled() {
    UiPart::Disabled();
    if (horizontalBar) horizontalBar->onValueChanged.Remove(this, &ScrollView::FollowHorizontalBar);
    if (verticalBar) verticalBar->onValueChanged.Remove(this, &ScrollView::FollowVerticalBar);
    // Otherwise a drag or glide under way would go on when the view is enabled again.
    isDragged = false;
    StopMovement();
}

void ScrollView::OnPossibleDrag(const std::shared_ptr<PointerData>&) { StopMovement(); }

void ScrollView::OnBeginDrag(const std::shared_ptr<PointerData>& data) {
    if (!data || !content || !IsActive()) return;
    // Takes the point before the movement that began the drag, so that OnDrag makes up for this
    // movement too. If there is no such point, the drag doesn't begin and OnDrag does nothing.
    if (!View().ScreenToLocal(data->position - data->movement, data->camera, dragStart)) return;
    isDragged = true;
    contentStart = lastPosition = content->AnchoredPosition();
    StopMovement();
}

// The farther it is pulled off, the less it follows.
static float Rubber(float excess, float view) {
    float way = __builtin_fabsf(excess);
    // Comes ever closer to the view's size without reaching it: pulled 100 off in a view of 100,
    // the content follows by about 35.
    return view > 0 ? (1 - 1 / (way * 0.55f / view + 1)) * view * (excess < 0 ? -1.0f : 1.0f) : 0;
}

void ScrollView::OnDrag(const std::shared_ptr<PointerData>& data) {
    Vec2 point;
    if (!data || !isDragged || !content || !View().ScreenToLocal(data->position, data->camera, point)) return;
    // Counted from where the drag began and not from the last place, so the full pull is known and
    // the elastic part below doesn't add up from call to call.
    MoveContent(contentStart + point - dragStart);
    if (limit == ScrollLimit::None) return;
    Vec2 excess = Excess(), view = View().LaidOutSize(), allowed;
    if (limit == ScrollLimit::Elastic) allowed = {Rubber(excess.x, view.x), Rubber(excess.y, view.y)};
    // `allowed` stays zero for a hard limit, which puts the content exactly at its end.
    MoveContent(content->AnchoredPosition() - excess + allowed);
}

void ScrollView::OnEndDrag(const std::shared_ptr<PointerData>&) { isDragged = false; }

void ScrollView::OnScroll(const std::shared_ptr<PointerData>& data) {
    if (!data || !content || !IsActive()) return;
    Vec2 step = data->scroll * -scrollStep;
    // Lets a wheel that turns just up and down scroll a view that moves sideways only.
    if (!vertical && step.x == 0) step.x = -step.y;
    MoveContent(content->AnchoredPosition() + step);
    if (limit != ScrollLimit::None) MoveContent(content->AnchoredPosition() - Excess());
}

// Moves the released content along one axis: back to the end that it is off, else on with its speed.
void ScrollView::Glide(float& position, float& speed, float excess, float seconds) const {
    constexpr float SnapDistance = 0.1f;
    constexpr float MinSpeed = 1;
    constexpr float ReturnSeconds = 0.1f;
    if (excess != 0) {
        const float end = position - excess;
        // Approaching alone would leave ever smaller rests, so the last bit is done in one step.
        const bool snaps = limit == ScrollLimit::Hard || std::abs(excess) < SnapDistance;
        position = snaps ? end : Approach(position, end, ReturnSeconds, seconds);
        speed = 0;
    } else if (inertia && speed != 0) {
        // `slowing` is the share of the speed left after a second, whatever the frame rate: with
        // 0.25, half a second leaves half.
        speed *= Pow(slowing, seconds);
        if (std::abs(speed) < MinSpeed) speed = 0;
        position += speed * seconds;
    }
}

// Ahead of the late hooks, so that one of these can hold the content still.
void ScrollView::Frame() {
    if (!content) return;
    // Done even without a movement, since the sizes of the view or the content may have changed.
    ShowBars();
    const float time = Time::RealDelta();
    if (time <= 0) return;

    Vec2 now = content->AnchoredPosition();
    if (isDragged) {
        Vec2 speed = (now - lastPosition) / time;
        // Blended over several frames, so that a single jerky one doesn't decide the speed after
        // the release.
        velocity = inertia ? Lerp(velocity, speed, time * 10) : Vec2();
        lastPosition = now;
        return;
    }

    const Vec2 excess = limit == ScrollLimit::None ? Vec2() : Excess();
    Glide(now.x, velocity.x, excess.x, time);
    Glide(now.y, velocity.y, excess.y, time);
    MoveContent(now);
}
} // namespace Engine
