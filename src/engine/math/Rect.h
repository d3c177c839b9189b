/*
 * A rectangle stored as its lowest corner and size; the upper edges are worked out on request, so
 * changing xMin or yMin moves the whole.
 */
#pragma once
#include "engine/math/Vec.h"

namespace Engine {
struct Rect {
    // With a width or height of 0 or less, Contains is false for every point.
    float xMin = 0, yMin = 0, width = 0, height = 0;

    constexpr float XMax() const { return xMin + width; }

    constexpr float YMax() const { return yMin + height; }

    constexpr Vec2 Min() const { return {xMin, yMin}; }

    constexpr Vec2 Max() const { return {XMax(), YMax()}; }

    constexpr Vec2 Size() const { return {width, height}; }

    constexpr Vec2 Center() const { return {xMin + width * 0.5f, yMin + height * 0.5f}; }

    // The lower edges belong to it, the upper ones to its neighbours.
    constexpr bool Contains(Vec2 p) const { return p.x >= xMin && p.x < XMax() && p.y >= yMin && p.y < YMax(); }

    // Shared edges don't count: a rectangle ending at x = 4 misses one starting there. An empty
    // one strictly inside another does overlap it.
    constexpr bool Overlaps(const Rect& other) const {
        return other.XMax() > xMin && other.xMin < XMax() && other.YMax() > yMin && other.yMin < YMax();
    }

    constexpr bool operator==(const Rect&) const = default;

    DESCRIBE_CLASS(Rect, ()) {
        MEMBERS(Rect, xMin, yMin, width, height, Size, Center, Contains, Overlaps)
        d.Property("xMax", &Rect::XMax);
        // Like xMax, a property read through a method, as no field holds it.
        d.Property("yMax", &Rect::YMax);
        d.Constructor(Takes<float, float, float, float>{});
    }
};
} // namespace Engine
