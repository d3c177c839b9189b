/*
 * Works out an object's local position from anchors, pivot and anchored position, and goes the
 * other way when somebody has moved the object itself. Such a move is noticed late: Follow
 * compares the object with what Place recorded last, so it has to run before the anchored position
 * is read or changed. A changed setting goes through Place for the object and PlaceBelow for the
 * rectangles below it.
 */
#include "engine/ui/UiRect.h"
#include "engine/math/Plane.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/ui/Layout.h"

namespace Engine {
REGISTER(UiRect)

static UiRect* RectOf(const Ref<SceneObject>& object) { return object ? object->Get<UiRect>().Get() : nullptr; }

UiRect* UiRect::Outer() const { return RectOf(Object()->Parent()); }

// Between anchors 0 and 1 in an outer width of 800 the span is 800, so a size of -40 gives a
// present width of 760.
Vec2 UiRect::Span() const {
    if (anchorMin == anchorMax) return {};
    const UiRect* outer = Outer();
    return outer ? outer->PresentSize() * (anchorMax - anchorMin) : Vec2();
}

// Where the pivot is when the anchored position is zero, as the outer object sees it.
Vec2 UiRect::AnchorPoint() const {
    const UiRect* outer = Outer();
    if (!outer) return {};
    // Positions count from the outer pivot, hence the subtraction. Both anchors at 0 in an outer
    // height of 600 with pivot 0.5 give 600 * (0 - 0.5) = -300.
    return outer->PresentSize() * (anchorMin + (anchorMax - anchorMin) * pivot - outer->pivot);
}

void UiRect::Place() const {
    SceneObject& object = *Object();
    Vec2 place = AnchorPoint() + anchoredPosition;
    Vec3 now = object.LocalPosition();
    if (now.XY() != place) object.SetLocalPosition({place.x, place.y, now.z});
    // With position and parent recorded, the next Follow finds no difference.
    placed = place;
    parent = object.Parent();
}

// A new size or pivot moves what hangs on it.
void UiRect::PlaceBelow() const {
    const SceneObject& object = *Object();
    for (int i = 0; i < object.ChildCount(); ++i)
        if (UiRect* inner = RectOf(object.Child(i))) {
            // Comes first, since Place would overwrite a move of the child.
            inner->Follow();
            inner->Place();
            // With both anchors in one point its size doesn't depend on the outer one, so nothing
            // further down changes.
            if (inner->anchorMin == inner->anchorMax) continue;
            Layout::Mark(*inner->Object());
            inner->PlaceBelow();
        }
}

void UiRect::Follow() const {
    const SceneObject& object = *Object();
    Vec2 now = object.LocalPosition().XY();
    bool isMoved = now != placed, hasNewParent = object.Parent() != parent;
    if (!isMoved && !hasNewParent) return;
    // Under the same parent the move is added: placed at 10 and found at 25, an anchored position
    // of 5 becomes 20. Under a new parent without a move it stays, and Place shifts the object.
    if (isMoved) anchoredPosition = hasNewParent ? now - AnchorPoint() : anchoredPosition + now - placed;
    Place();
    if (!hasNewParent) return;
    Layout::Mark(object);
    if (anchorMin != anchorMax) PlaceBelow();
}

void UiRect::Set(Vec2& setting, Vec2 value) {
    if (setting == value) return;
    // Must precede the write: a move under a new parent is measured with the old anchors and
    // pivot.
    Follow();
    setting = value;
    Layout::Mark(*Object());
    Place();
    PlaceBelow();
}

void UiRect::Enabled() { Layout::Mark(*Object()); }

void UiRect::Disabled() {
    if (auto outer = Object()->Parent()) Layout::Mark(*outer);
}

Vec2 UiRect::AnchoredPosition() const {
    Follow();
    return anchoredPosition;
}

Vec3 UiRect::AnchoredPosition3D() const {
    Vec2 position = AnchoredPosition();
    return {position.x, position.y, Object()->LocalPosition().z};
}

void UiRect::SetAnchoredPosition(Vec2 value) {
    // Place records the parent, so without this call a new one would get no layout mark.
    Follow();
    anchoredPosition = value;
    Place();
}

void UiRect::SetAnchoredPosition3D(Vec3 value) {
    SetAnchoredPosition(value.XY());
    Vec3 now = Object()->LocalPosition();
    Object()->SetLocalPosition({now.x, now.y, value.z});
}

void UiRect::SetOffsets(Vec2 min, Vec2 max) {
    SetSize(max - min);
    SetAnchoredPosition(min + size * pivot);
}

Vec2 UiRect::Size() const {
    Layout::Update(*this);
    return size;
}

Vec2 UiRect::LaidOutSize() const {
    Layout::Update(*this);
    return PresentSize();
}

Rect UiRect::Area() const {
    Vec2 full = LaidOutSize(), start = full * pivot * -1;
    return {start.x, start.y, full.x, full.y};
}

std::array<Vec3, 4> UiRect::Corners() const {
    Rect area = Area();
    return {{{area.xMin, area.yMin, 0},
             {area.xMin, area.YMax(), 0},
             {area.XMax(), area.YMax(), 0},
             {area.XMax(), area.yMin, 0}}};
}

std::array<Vec3, 4> UiRect::WorldCorners() const {
    auto corners = Corners();
    Follow();
    for (Vec3& corner : corners) corner = Object()->ToWorld(corner);
    return corners;
}

bool UiRect::ScreenToWorld(Vec2 point, const Ref<Camera>& camera, Vec3& out) const {
    Follow();
    Ray ray = camera ? camera->ScreenToRay(point) : Ray{{point.x, point.y, 0}, Vec3::Forward};
    float along = 0;
    // Without a camera a plane behind the starting point counts too. On failure `out` stays as it
    // was.
    if (!Plane::Through(Object()->Position(), Object()->Forward()).Meets(ray, along) || (camera && along < 0))
        return false;
    out = ray.At(along);
    return true;
}

bool UiRect::ScreenToLocal(Vec2 point, const Ref<Camera>& camera, Vec2& out) const {
    Vec3 world;
    if (!ScreenToWorld(point, camera, world)) return false;
    out = Object()->ToLocal(world).XY();
    return true;
}

bool UiRect::Contains(Vec2 point, const Ref<Camera>& camera) const {
    Vec2 local;
    return ScreenToLocal(point, camera, local) && Area().Contains(local);
}
} // namespace Engine
