/*
 * Reports what lies under a press, and zooms a picture with two fingers. TouchHelper gathers UI
 * and physics hits into one list for its callback. UITouchScale measures picture and frame once in
 * Created, then turns each frame's change of finger distance into a scale, moves the picture to
 * keep the point between the fingers in place, and lets SelfAdapt correct the position last.
 */
#include "game/ui/widgets/input/TouchWidgets.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::TouchHelper, UITouchScale)

using namespace Engine;
namespace Panels = Game::Panels;

namespace Game {
void TouchHelper::Enabled() { Panels::Show(Object()->Child("Mask"), true); }

void TouchHelper::Disabled() { Panels::Show(Object()->Child("Mask"), false); }

void TouchHelper::Frame() {
    if (Input::PointerDown()) OnClick(Input::Pointer().x, Input::Pointer().y);
}

void TouchHelper::OnClick(float x, float y) const {
    Objects objects;
    std::vector<UiHit> uiHits;
    EventSystem::Cast({x, y}, uiHits);
    for (const UiHit& hit : uiHits)
        if (hit.object && hit.object != Object()->Child("Mask")) objects.push_back(hit.object);

    if (const Ref<Camera> camera = Camera::Main()) {
        const Ray ray = camera->ScreenToRay({x, y});
        std::vector<Hit> hits;
        Physics::RayAll(ray.origin, ray.direction, Physics::Endless, hits);
        for (const Hit& hit : hits) objects.push_back(hit.collider->Object());
    }
    ClickCallback(std::move(objects));
}
} // namespace Game

void UITouchScale::Created() {
    if (!ZoomTransform) ZoomTransform = Object();
    zoomSize = ZoomTransform->GetOrAdd<UiRect>()->LaidOutSize();
    parentSize = ZoomTransform->Parent()->GetOrAdd<UiRect>()->LaidOutSize();
    // For a 1000 x 500 frame and a 2000 x 800 picture the shares are 0.5 and 0.625. The larger one
    // counts, since at 0.5 the picture would be only 400 high.
    minscale = std::max(Panels::Share(parentSize.x, zoomSize.x), Panels::Share(parentSize.y, zoomSize.y));
}

void UITouchScale::Frame() {
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.size() < 2) {
        // Otherwise the next pair of fingers would be compared with the distance of the last pair,
        // and the picture would jump.
        lastDistance.reset();
        return;
    }

    if (touches[1].phase == TouchPhase::Began) lastDistance = Distance(touches[0].position, touches[1].position);
    if (lastDistance) Zoom(touches[0].position, touches[1].position);
}

void UITouchScale::Zoom(Vec2 firstTouch, Vec2 secondTouch) {
    constexpr float pixelsPerScale = 100;
    const float distance = Distance(firstTouch, secondTouch);
    // The exchange stores the new distance while it reads the old one, so growth covers just the
    // change since the last call. Fingers going from 200 to 250 pixels apart add 0.5 at a
    // changerate of 1.
    const float growth = (distance - *std::exchange(lastDistance, distance)) / pixelsPerScale * changerate;

    const Vec3 before = ZoomTransform->LocalScale();
    const Vec3 scale{Clamp(before.x + growth, minscale, maxscale), Clamp(before.y + growth, minscale, maxscale), 1};
    ZoomTransform->SetLocalScale(scale);

    Vec2 centre;
    const Ref<Camera> camera = canvas ? canvas->EventCamera() : Panels::CameraOf(ZoomTransform);
    ZoomTransform->Parent()->Get<UiRect>()->ScreenToLocal((firstTouch + secondTouch) / 2, camera, centre);
    const Vec3 position = ZoomTransform->LocalPosition();
    // The offset from the centre has to grow by the same factor as the picture. With x at 100, the
    // centre at 40 and a scale going from 1 to 1.5, the shift is 60 * 0.5 = 30, which makes the
    // offset 90. The clamped scale is used, so nothing shifts once a limit is reached.
    const Vec2 shift = (position.XY() - centre) * (Panels::Share(scale.x, before.x) - 1);
    ZoomTransform->SetLocalPosition(position + Vec3{shift.x, shift.y, 0});
    SelfAdapt();
}

void UITouchScale::SelfAdapt() const {
    const Vec2 overhang = (zoomSize * ZoomTransform->LocalScale().x - parentSize) / 2;
    // A picture 1500 wide in a frame of 1000 may move 250 either way. Without overhang the limit
    // is zero or negative, which is no valid range for Clamp, so the picture is centred on that
    // axis.
    const auto held = [](float value, float limit) { return limit > 0 ? Clamp(value, -limit, limit) : 0; };
    const Vec3 position = ZoomTransform->LocalPosition();
    ZoomTransform->SetLocalPosition({held(position.x, overhang.x), held(position.y, overhang.y), position.z});
}
