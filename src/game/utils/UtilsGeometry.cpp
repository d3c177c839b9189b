/*
 * Does the small calculations for weighted draws, random positions, distances and curves, each
 * from its arguments alone apart from the random source. The distance measures drop y and so work
 * on the ground plane, while GetPointByDistance moves in all three dimensions.
 */
#include "game/utils/Utils.h"
#include <numeric>

namespace Game {
// True for an empty array as well, since all_of holds when there is nothing to test.
bool Utils::ArrIsEmptyOrNull(const std::vector<int>& arr) {
    return std::ranges::all_of(arr, [](int item) { return item == 0; });
}

// Picks the first index whose running sum exceeds the draw: for {1, 3}, a draw of 0 gives index 0,
// and 1 to 3 give index 1. An empty list gives -1.
int Utils::RandomOneResultByWeight(const std::vector<int>& items) {
    if (items.empty()) return -1;
    const std::int64_t sum = std::max(std::accumulate(items.begin(), items.end(), std::int64_t{0}), std::int64_t{0});
    // Scales the draw to fit an int: a sum of 3000000000 gives unit 2, so the bound is 1500000000
    // and the draw is doubled afterwards.
    const std::int64_t unit = sum / std::numeric_limits<int>::max() + 1; // above 1 only when the sum exceeds an int
    const std::int64_t drawn = Engine::Random::Int(0, static_cast<int>(sum / unit)) * unit;
    std::int64_t reached = 0;
    for (std::size_t i = 0; i < items.size(); ++i)
        if ((reached += items[i]) > drawn) return static_cast<int>(i);
    return 0; // all weights are 0
}

Engine::Vec3 Utils::GetRandomCirclePos(float range) {
    const Engine::Vec2 point = Engine::Random::InDisc() * range;
    return {point.x, 0, point.y};
}

static Engine::Vec3 Flat(Engine::Vec3 v) { return {v.x, 0, v.z}; }

float Utils::Distance(Vec3 from, Vec3 to) { return Flat(from - to).Length(); }

// Saves the square root; compare it with a squared range.
float Utils::SqrDistance(Vec3 from, Vec3 to) { return Flat(from - to).SquaredLength(); }

Engine::Vec3 Utils::GetPointByDistance(Vec3 start, Vec3 end, float distance) {
    return start + (end - start).Normalized() * distance;
}

// Outside 0 to 1 the curve stays at its ends. At t = 0.5 the points weigh 0.25, 0.5 and 0.25.
Engine::Vec3 Utils::CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3) {
    if (t < 0) return p1;
    if (t > 1) return p3;
    const float u = 1 - t;
    return u * u * p1 + 2 * t * u * p2 + t * t * p3;
}

Engine::Vec3 Utils::CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) {
    if (t < 0) return p1;
    if (t > 1) return p3;
    const float u = 1 - t;
    return u * u * u * p1 + 3 * t * u * u * p2 + 3 * t * t * u * p3 + t * t * t * p4;
}
} // namespace Game
