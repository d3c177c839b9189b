#pragma once
#include "engine/math/Plane.h"

namespace Engine {
// Its sides are parallel to the axes. Boxes that only touch overlap.
struct Box {
    Vec3 center, size;

    static constexpr Box Between(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, max - min}; }

    constexpr Vec3 Min() const { return center - size * 0.5f; }

    constexpr Vec3 Max() const { return center + size * 0.5f; }

    bool Contains(Vec3 point) const { return Overlaps({point, {}}); }

    bool Overlaps(const Box& other) const;
    bool IsIn(const ViewVolume& view) const; // at least in part; may say yes just outside an edge
    Box Including(const Box& other) const;
    constexpr bool operator==(const Box&) const = default;

    DESCRIBE(Box, (), center, size, Between, Min, Max, Contains, Overlaps, Including)
};
} // namespace Engine
