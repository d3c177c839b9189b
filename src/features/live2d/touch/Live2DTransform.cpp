/*
 * Turns touches and wheel steps into the model's scale and camera offset. Each frame feeds a
 * two-finger distance to OnScale or a one-finger movement to OnMove, then reads the wheel; after a
 * change, UpdateLimit pulls scale and offset back into range. Both values live in the facade, so
 * the component itself keeps only the last finger distance and the two position records.
 */
#include "features/live2d/touch/Live2DTransform.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Pointers.h"

using namespace Engine;

REGISTER(Game::Live2DTransform)

namespace Game {
constexpr float MinZoom = 9.2f;
constexpr float ZoomStep = 0.2f;
constexpr float WheelStep = 0.1f;
constexpr float PixelsPerUnit = 10;
constexpr float MaxSidewaysMetres = 3;

std::shared_ptr<Live2DInterface> Live2DTransform::Facade() const {
    const auto model = Object()->Get<Live2DModel>();
    return model ? model->Interface.lock() : nullptr;
}

void Live2DTransform::Frame() {
    const auto facade = Facade();
    if (!facade) return;
    // Asked for again each frame until the limit record is found, then kept.
    if (!limitCfg) {
        limitCfg = Live2DConfig::GetUIPos(facade->girl(), facade->suit(), "limit");
        curCfg = Live2DConfig::GetUIPos(facade->girl(), facade->suit(), "ui_coffee");
    }

    const auto pointers = Pointers();
    if (pointers.size() == 2) {
        const auto rests = [](const Touch& touch) { return touch.phase == TouchPhase::Stationary; };
        if (!std::ranges::all_of(pointers, rests)) OnScale(Distance(pointers[0].position, pointers[1].position));
    } else {
        // Forgotten once there aren't exactly two fingers, so the next pinch isn't compared with
        // the end of this one.
        lastDistance.reset();
        if (pointers.size() == 1) OnMove(pointers[0].movement / PixelsPerUnit);
    }
    if (const float steps = Input::Wheel(); steps != 0) {
        facade->SetScale(facade->scale() + (steps > 0 ? WheelStep : -WheelStep));
        UpdateLimit();
    }
}

void Live2DTransform::OnMove(Vec2 delta) {
    // A squared length: moves under about 0.32 units, or 3.2 pixels in a frame, are ignored.
    constexpr float MinSquaredMove = 0.1f;
    const auto facade = Facade();
    if (!facade || Dot(delta, delta) < MinSquaredMove) return;
    facade->SetOffsetCamera(facade->offsetCamera() + Vec3{delta.x, delta.y, 0});
    UpdateLimit();
}

void Live2DTransform::OnScale(float distance) {
    const auto facade = Facade();
    // The first distance of a pinch is only stored. Later ones give a fixed step by their
    // direction, however far the fingers moved.
    if (facade && lastDistance) {
        if (distance != *lastDistance)
            facade->SetScale(facade->scale() + (distance > *lastDistance ? ZoomStep : -ZoomStep));
        UpdateLimit();
    }
    lastDistance = distance;
}

void Live2DTransform::UpdateLimit() {
    const auto facade = Facade();
    if (!facade || !limitCfg) return;
    // Keeps the upper bound from falling below the lower one; a configured limit under 9.2 fixes
    // the scale at 9.2.
    const float largest = std::max(limitCfg->scale, MinZoom);
    const float scale = Clamp(facade->scale(), MinZoom, largest);
    facade->SetScale(scale);

    Vec3 place = facade->offsetCamera();
    // The sideways room shrinks as the zoom grows: about 0.33 at scale 9.2, but 0.25 at 12.
    place.x = Clamp(place.x, -MaxSidewaysMetres / scale, MaxSidewaysMetres / scale);
    // Runs from 0 at the smallest zoom to 1 at the largest, and is 0 where the two coincide, which
    // avoids dividing by zero. With a rest of -1, limits of -3 and 1 and zoomed at 0.5, y may lie
    // between -2 and 0; at 0 it is pinned to the rest.
    const float zoomed = largest > MinZoom ? (scale - MinZoom) / (largest - MinZoom) : 0;
    const float rest = curCfg->offset.y;
    const float lowest = rest + zoomed * (limitCfg->offset.y - rest);
    const float highest = rest + zoomed * (limitCfg->offset.x - rest);
    place.y = Clamp(place.y, lowest, highest);
    facade->SetOffsetCamera(place);
}
} // namespace Game
