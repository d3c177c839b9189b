#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include <array>

// A setting of a UI component, with its getter and setter. A new value calls Changed().
#define UI_SETTING(Type, Name, field, ...)                                                                             \
  public:                                                                                                              \
    const Type& Name() const { return field; }                                                                         \
    void Set##Name(const Type& value) {                                                                                \
        if (field == value) return;                                                                                    \
        field = value;                                                                                                 \
        Changed();                                                                                                     \
    }                                                                                                                  \
                                                                                                                       \
  private:                                                                                                             \
    Type field{__VA_ARGS__};
// … and its line in the class description.
#define DESCRIBE_SETTING(Class, Name, field)                                                                           \
    d.Member(#field, &Class::field, ::Engine::Hidden);                                                                 \
    d.Property(#field, &Class::Name, &Class::Set##Name);

namespace Engine {
class Camera;

// The place and size of a UI object within the rectangle above it. It drives the object's position, and follows when
// somebody moves the object itself. Units are canvas units, y points upwards. Panels are authored like this:
//
//     {"name": "Shop", "components": [{"type": "Canvas"}, {"type": "CanvasScaler", "match": 0}], "children": [
//       {"name": "Back", "components": [
//         {"type": "UiRect", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [-40, -40]}, // 20 away from each side
//         {"type": "Image", "color": [0.1, 0.1, 0.2, 0.9]}]},
//       {"name": "Buy", "components": [
//         {"type": "UiRect", "anchorMin": [0.5, 0], "anchorMax": [0.5, 0], "pivot": [0.5, 0],
//          "anchoredPosition": [0, 40], "size": [200, 60]},
//         {"type": "Image", "sprite": "UI/button.png"},
//         {"type": "Button", "clickCalls": [{"target": "/Shop", "method": "Buy", "argument": 5}]}],
//        "children": [{"name": "Text", "components": [
//          {"type": "UiRect", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
//          {"type": "UiText", "text": "Buy <color=yellow>5</color>", "fontSize": 28, "alignment": "Center"}]}]}]}
class UiRect final : public Component {
  public:
    // Where in the outer rectangle it hangs, from 0 to 1. Setting anchors or pivot leaves all other numbers alone.
    Vec2 AnchorMin() const { return anchorMin; }

    Vec2 AnchorMax() const { return anchorMax; }

    Vec2 Pivot() const { return pivot; }

    void SetAnchorMin(Vec2 value) { Set(anchorMin, value); }

    void SetAnchorMax(Vec2 value) { Set(anchorMax, value); }

    void SetPivot(Vec2 value) { Set(pivot, value); }

    // The pivot's way from its place between the anchors.
    Vec2 AnchoredPosition() const;
    Vec3 AnchoredPosition3D() const;
    void SetAnchoredPosition(Vec2 value);
    void SetAnchoredPosition3D(Vec3 value);

    // Counts beyond the span between the anchors; with both in one point it is width and height.
    Vec2 Size() const;

    void SetSize(Vec2 value) { Set(size, value); }

    // From the lower anchor to the lower left corner, and from the upper anchor to the upper right one.
    // Data names them after anchors and pivot.
    Vec2 OffsetMin() const { return AnchoredPosition() - Size() * pivot; }

    Vec2 OffsetMax() const { return AnchoredPosition() + Size() * (Vec2{1, 1} - pivot); }

    void SetOffsetMin(Vec2 value) { SetOffsets(value, OffsetMax()); }

    void SetOffsetMax(Vec2 value) { SetOffsets(OffsetMin(), value); }

    // As laid out.
    float Width() const { return LaidOutSize().x; }

    float Height() const { return LaidOutSize().y; }

    Vec2 LaidOutSize() const;

    void SetWidth(float value) { SetSize({value - Span().x, size.y}); }

    void SetHeight(float value) { SetSize({size.x, value - Span().y}); }

    Rect Area() const; // in the object's own space, whose origin is the pivot
    // In the order bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> Corners() const;
    std::array<Vec3, 4> WorldCorners() const;

    // Screen points are in pixels. Without a camera the rectangle is on an overlay canvas. False: its plane isn't hit.
    bool ScreenToLocal(Vec2 screenPoint, const Ref<Camera>& camera, Vec2& out) const;
    bool ScreenToWorld(Vec2 screenPoint, const Ref<Camera>& camera, Vec3& out) const;
    bool Contains(Vec2 screenPoint, const Ref<Camera>& camera = {}) const;

    Vec2 PresentSize() const { return size + Span(); } // for layouts; others read LaidOutSize

    // Takes over a new parent, or a place that somebody gave to the object.
    void Follow() const;

    void Created() override { Follow(); }

    void Enabled() override;
    void Disabled() override;

  private:
    UiRect* Outer() const;
    Vec2 Span() const; // between the anchors
    Vec2 AnchorPoint() const;
    void Set(Vec2& setting, Vec2 value);
    void SetOffsets(Vec2 min, Vec2 max);
    void Place() const;
    void PlaceBelow() const;

    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, size{100, 100};
    mutable Vec2 anchoredPosition;
    mutable Vec2 placed; // the object's position as it was set here
    mutable Ref<SceneObject> parent;

    DESCRIBE_CLASS(UiRect, (Component)) {
        DESCRIBE_SETTING(UiRect, AnchorMin, anchorMin)
        DESCRIBE_SETTING(UiRect, AnchorMax, anchorMax)
        DESCRIBE_SETTING(UiRect, Pivot, pivot)
        DESCRIBE_SETTING(UiRect, Size, size)
        DESCRIBE_SETTING(UiRect, AnchoredPosition, anchoredPosition)
        d.Member("placed", &UiRect::placed, Hidden);
        d.Property("anchoredPosition3D", &UiRect::AnchoredPosition3D, &UiRect::SetAnchoredPosition3D);
        d.Property("offsetMin", &UiRect::OffsetMin, &UiRect::SetOffsetMin);
        d.Property("offsetMax", &UiRect::OffsetMax, &UiRect::SetOffsetMax);
        d.Property("width", &UiRect::Width, &UiRect::SetWidth);
        d.Property("height", &UiRect::Height, &UiRect::SetHeight);
        d.Property("area", &UiRect::Area);
        MEMBERS(UiRect, Corners, WorldCorners, ScreenToLocal, ScreenToWorld)
        d.Member("Contains", &UiRect::Contains, Defaults(Ref<Camera>()));
    }
};
} // namespace Engine
