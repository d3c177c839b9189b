#pragma once
#include "engine/paint/ClipArea.h"
#include "engine/ui/UiRect.h"
#include <optional>

namespace Engine {
class Camera;

// What a layout is told about a size.
struct LayoutWish {
    float least = 0, wanted = 0;
    float flexible = 0; // share of the room that is left
};

// What applies to an object and to all below it.
struct UiScope {
    float alpha = 1;
    std::optional<ClipArea> clip; // in pixels of the screen
    Ref<Camera> camera;           // null on an overlay canvas
};

// A component with a rectangle.
class UiPart : public Component {
  public:
    UiRect& Rect() const; // the one of its object, which gets one when it has none

    void Created() override { Rect(); }

    void Enabled() override { Changed(); }

    void Disabled() override { Changed(); }

    virtual void Changed(); // layouts may depend on it

    // Of a higher rank wins; nullopt means no opinion. The axis is 0 for the width, 1 for the height.
    virtual std::optional<LayoutWish> Wish(int axis) const { return {}; }

    virtual int WishRank() const { return 0; }

    virtual void Apply(UiScope& scope) const {} // to its own object and all below

    virtual void ApplyBelow(UiScope& scope) const {} // to all below alone

  private:
    mutable Ref<UiRect> rect;
    DESCRIBE(UiPart, (Component))
};
} // namespace Engine
