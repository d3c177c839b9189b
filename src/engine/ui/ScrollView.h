#pragma once
#include "engine/ui/Controls.h"

namespace Engine {
DEFINE_ENUM(ScrollLimit, int, None, Elastic, Hard)

// Moves a content larger than its viewport. Put a Mask on the viewport. Other objects may hand on the drags that they
// received.
class ScrollView : public UiPart,
                   public HandlesPossibleDrag,
                   public HandlesBeginDrag,
                   public HandlesDrag,
                   public HandlesEndDrag,
                   public HandlesScroll {
  public:
    Ref<UiRect> content, viewport; // no viewport is the own rectangle
    Ref<ScrollBar> horizontalBar, verticalBar;
    bool horizontal = true, vertical = true;
    ScrollLimit limit = ScrollLimit::Elastic; // what happens at the ends
    bool inertia = true;
    float slowing = 0.135f; // what is left of the speed after a second
    float scrollStep = 30;  // for one step of the wheel
    Event<void(Vec2)> onValueChanged;

    // From 0 to 1; vertically 1 is the top.
    Vec2 Position() const;
    void SetPosition(Vec2 value);

    void SetHorizontalPosition(float value) { SetPosition({value, Position().y}); }

    void SetVerticalPosition(float value) { SetPosition({Position().x, value}); }

    Vec2 Velocity() const { return velocity; } // canvas units in a second

    void SetVelocity(Vec2 value) { velocity = value; }

    void StopMovement() { velocity = {}; }

    void OnPossibleDrag(const std::shared_ptr<PointerData>& data) override;
    void OnBeginDrag(const std::shared_ptr<PointerData>& data) override;
    void OnDrag(const std::shared_ptr<PointerData>& data) override;
    void OnEndDrag(const std::shared_ptr<PointerData>& data) override;
    void OnScroll(const std::shared_ptr<PointerData>& data) override;
    void Enabled() override;
    void Disabled() override;
    void Frame() override;

  protected:
    const UiRect& View() const { return viewport ? *viewport : Rect(); }

    Engine::Rect ContentArea() const; // within the viewport, from its lower left corner

    virtual void Moved() {}

  private:
    Vec2 Excess() const; // how far the content has come off the ends
    void MoveContent(Vec2 position);
    void Glide(float& position, float& speed, float excess, float seconds) const;
    void ShowBars();
    void FollowHorizontalBar(float value);
    void FollowVerticalBar(float value);

    Vec2 velocity, shownPosition, dragStart, contentStart, lastPosition;
    bool isDragged = false, showsBars = false;

    DESCRIBE_CLASS(ScrollView, (UiPart)) {
        MEMBERS(ScrollView, content, viewport, horizontalBar, verticalBar, horizontal, vertical, limit, inertia,
                slowing, scrollStep, StopMovement, OnBeginDrag, OnDrag, OnEndDrag)
        d.Member("onValueChanged", &ScrollView::onValueChanged, NotSaved);
        d.Property("position", &ScrollView::Position, &ScrollView::SetPosition);
        d.Property("velocity", &ScrollView::Velocity, &ScrollView::SetVelocity);
        d.Member("SetHorizontalPosition", &ScrollView::SetHorizontalPosition);
        d.Member("SetVerticalPosition", &ScrollView::SetVerticalPosition);
    }
};
} // namespace Engine
