/*
 * Turns the position of a finger into parameter values of a Live2D model and hands them over as
 * delayed values. Directional drags scale the movement by the size of the touched rectangle, while
 * the region, center and hand drags start from the point's place inside it. BlendValue sets its
 * result at once, and the other blends approach theirs through Glide over several calls.
 * OnBeginDrag and OnDragEnd enclose a hand drag, pinning further parameters and letting them go.
 */
#include "engine/live2d/Live2DBody.h"
#include "engine/math/Arithmetic.h"
#include "engine/time/Time.h"
#include "features/live2d/config/Live2DAction.h"
#include "features/live2d/model/Live2DModel.h"

using namespace Engine;

namespace Live2D {
constexpr float RegionSeconds = 0.1f; // of the way towards the finger
constexpr float CenterSeconds = 0.04f;

// Moves a parameter a step on its way to a value.
static void Glide(const DragEvent::Parameter& parameter, float target, float seconds) {
    if (parameter) parameter->SetDelayed(Approach(parameter->Value(), target, seconds, Time::Delta()));
}

static float Share(float part, float whole) { return whole != 0 ? part / whole : 0; }

void DragEvent::BlendValue(const Parameter& parameter, const Rect& rect, Vec3 delta, Vec2 minDelta,
                           Vec2 maxDelta) const {
    if (!parameter) return;
    const bool isVertical = dir <= MoveDir::DownOnly;
    // MoveDir is the index, so the order must match it. The minDelta and maxDelta entries follow
    // the furthest reach since the press, so the parameter doesn't turn back with the finger.
    const float ways[] = {delta.y, maxDelta.y, -delta.y, minDelta.y, -delta.x, minDelta.x, delta.x, maxDelta.x};
    const auto way = static_cast<std::size_t>(dir);
    if (way >= std::size(ways)) return;

    float moved = ways[way];
    // Distance applies to the movement in model units here, but to fractions of the rectangle in
    // PlaceIn.
    if (Distance.size() >= 2) moved = Range(moved, Distance[0], Distance[1]);
    const float share = Share(moved, isVertical ? rect.height : rect.width) * factor;
    // With a range of -30 to 10, a share of -0.5 gives 0.5 * -30 = -15, and 0.5 gives 5.
    parameter->SetDelayed(share < 0 ? -share * parameter->Min() : share * parameter->Max());
}

Vec2 DragEvent::PlaceIn(const Rect& rect, Vec3 point) const {
    // With xMin = -50 and a width of 100, x = 25 gives 0.75. A point outside the rectangle gives
    // less than 0 or more than 1 unless Distance limits it.
    Vec2 place{Share(point.x - rect.xMin, rect.width), Share(point.y - rect.yMin, rect.height)};
    if (Distance.size() >= 2) place.x = Range(place.x, Distance[0], Distance[1]);
    if (Distance.size() >= 4) place.y = Range(place.y, Distance[2], Distance[3]);
    return place;
}

void DragEvent::BlendRegionValue(const Parameter& parameterX, const Parameter& parameterY, const Rect& rect,
                                 Vec3 delta) const {
    const Vec2 place = PlaceIn(rect, delta);
    if (parameterX) Glide(parameterX, place.x * parameterX->Max(), RegionSeconds);
    if (parameterY) Glide(parameterY, place.y * parameterY->Max(), RegionSeconds);
}

void DragEvent::BlendCenterValue(const Parameter& parameterX, const Parameter& parameterY, const Rect& rect,
                                 Vec3 delta) const {
    const Vec2 place = PlaceIn(rect, delta);
    const auto between = [](const Parameter& parameter, float share) {
        // 0.75 of a range from -30 to 30 gives 15, so the middle of the rectangle is the middle of
        // the range.
        return parameter->Min() + share * (parameter->Max() - parameter->Min());
    };
    if (parameterX) Glide(parameterX, between(parameterX, place.x), CenterSeconds);
    if (parameterY) Glide(parameterY, between(parameterY, place.y), CenterSeconds);
}

void DragEvent::BlendDragHand(const Parameter& parameterX, const Parameter&, const Rect& rect, Vec3 delta) const {
    if (args.size() < 2) return;
    const auto from = args[0].As<float>();
    const auto to = args[1].As<float>();
    const float share = Share(delta.x - rect.xMin, rect.width) * factor;
    Glide(parameterX, share * Clamp01(to - from) + from, CenterSeconds);
}

// Calls call(parameter, value) for those that a hand drag pins.
static void ForEachPin(const DragEvent& event, const Ref<Game::Live2DModel>& model, const auto& call) {
    if (event.dir != MoveDir::DragHand || !model || !model->body) return;
    // The first two args are the range for BlendDragHand; after them come pairs of parameter name
    // and value. A name without a value at the end is skipped.
    for (std::size_t i = 2; i + 1 < event.args.size(); i += 2)
        if (const auto parameter = model->body->Parameter(event.args[i].As<std::string>()))
            call(*parameter, event.args[i + 1].As<float>());
}

void DragEvent::OnBeginDrag(const Ref<Game::Live2DModel>& model) const {
    ForEachPin(*this, model, [](Live2DParameter& parameter, float value) { parameter.delayedValue = value; });
}

void DragEvent::OnDragEnd(const Ref<Game::Live2DModel>& model) const {
    ForEachPin(*this, model, [](Live2DParameter& parameter, float) {
        parameter.delayedValue.reset();
        parameter.smoothedValue.reset();
        parameter.ignoresPhysics = false;
    });
}
} // namespace Live2D
