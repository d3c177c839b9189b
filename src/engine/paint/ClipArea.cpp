/*
 * Keeps what may be painted as an upright rectangle plus a list of slanted edges. Each narrowing
 * shrinks the rectangle and appends only the edges that aren't upright, so upright shapes alone
 * leave the list empty.
 */
#include "engine/paint/ClipArea.h"
#include <algorithm>

namespace Engine {
void ClipArea::Narrow(const std::array<Vec2, 4>& corners) {
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    left = std::max(left, bounds.xMin), right = std::min(right, bounds.XMax());
    low = std::max(low, bounds.yMin), high = std::min(high, bounds.YMax());
    // Shapes that don't overlap leave a size of zero, not a negative one.
    bounds = {left, low, std::max(right - left, 0.0f), std::max(high - low, 0.0f)};

    Vec2 middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
    for (std::size_t i = 0; i < 4; ++i) {
        Vec2 from = corners[i], way = corners[(i + 1) % 4] - from;
        constexpr float Straight = 0.01f; // pixels
        if (__builtin_fabsf(way.x) < Straight || __builtin_fabsf(way.y) < Straight) continue;
        Vec2 inward{-way.y, way.x};
        // The corners may run either way round, so their middle decides which side is inside.
        if (Dot(inward, middle - from) < 0) inward = inward * -1;
        edges.push_back({inward, Dot(inward, from)});
    }
}

ClipArea::Pixels ClipArea::PixelsOn(int width, int height) const {
    const int left = Clamp(Round(bounds.xMin), 0, width);
    const int bottom = Clamp(Round(bounds.yMin), 0, height);
    // With `left` and `bottom` as lower limits, the far sides can't come before the near ones.
    return {left, Clamp(Round(bounds.XMax()), left, width), bottom, Clamp(Round(bounds.YMax()), bottom, height)};
}
} // namespace Engine
