#pragma once
#include "engine/math/Vec.h"
#include <array>

namespace Engine {
struct Matrix;

struct Ray {
    Vec3 origin, direction;

    constexpr Vec3 At(float distance) const { return origin + direction * distance; }

    constexpr bool operator==(const Ray&) const = default;
    DESCRIBE(Ray, (), origin, direction, At)
};

// The points p with Dot(normal, p) + distance = 0.
struct Plane {
    Vec3 normal;
    float distance = 0;

    static Plane Through(Vec3 point, Vec3 normal);

    // Above 0 on the side that the normal points to.
    constexpr float DistanceTo(Vec3 point) const { return Dot(normal, point) + distance; }

    // Where the ray's line meets the plane, before its origin too: `along` is then negative. A parallel one never does,
    // and `along` is 0.
    constexpr bool Meets(const Ray& ray, float& along) const {
        float slope = Dot(normal, ray.direction);
        along = slope == 0 ? 0 : -DistanceTo(ray.origin) / slope;
        return slope != 0;
    }

    constexpr bool operator==(const Plane&) const = default;

    DESCRIBE(Plane, (), normal, distance, Through, DistanceTo, Meets)
};

// The six sides of what a camera sees, normals inwards, from its projection times its view matrix.
using ViewVolume = std::array<Plane, 6>;
ViewVolume ViewVolumeOf(const Matrix& projectionAndView);
} // namespace Engine
