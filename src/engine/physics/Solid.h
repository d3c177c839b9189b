#pragma once
#include "engine/math/Box.h"
#include "engine/math/Rotation.h"
#include <array>
#include <cstdint>

// The geometry behind colliders and casts.
namespace Engine {
// Everything within `radius` of a convex core.
struct Solid {
    enum Core : std::uint8_t { Point, Line, Block, Triangle };

    Core core = Point;
    Vec3 center;
    Rotation turn = Rotation::Identity;
    Vec3 half; // of a line only y
    float radius = 0;
    std::array<Vec3, 3> corners; // of a triangle, in the world

    static Solid Sphere(Vec3 center, float radius) { return {Point, center, Rotation::Identity, {}, radius}; }

    static Solid Capsule(Vec3 a, Vec3 b, float radius);

    static Solid OneTriangle(Vec3 a, Vec3 b, Vec3 c) { return {Triangle, a, Rotation::Identity, {}, 0, {a, b, c}}; }

    Vec3 Axis() const { return turn * Vec3{0, half.y, 0}; } // of a line, from its centre to its end

    Box Bounds() const;
    bool operator==(const Solid&) const = default;
};

struct Gap {
    float distance; // negative when the two overlap
    Vec3 normal;    // from b to a
    Vec3 point;     // on b's surface
};

// Without `depth`, overlapping cores are only told by a negative distance.
Gap Measure(const Solid& a, const Solid& b, bool depth);

struct Impact {
    float distance = 0;
    Vec3 normal, point;
    bool inside = false; // they overlap at the start
};

Vec3 Unit(Vec3 direction); // of any length above 0; zero and what isn't a number give zero

// The direction has length 1. A ray that starts inside doesn't hit.
bool Ray(const Solid& solid, Vec3 from, Vec3 direction, float length, Impact& impact);
bool Sweep(const Solid& moving, Vec3 direction, float length, const Solid& target, Impact& impact);
} // namespace Engine
