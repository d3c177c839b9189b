#pragma once
#include "engine/math/Vec.h"

namespace Engine {
// A unit quaternion. x is right, y up, z forward; a positive turn about y goes clockwise seen from above, and positive
// pitch looks down. A new one is all zeros, which acts as no rotation everywhere. Angles are in degrees.
struct Rotation {
    float x = 0, y = 0, z = 0, w = 0;
    static const Rotation Identity;

    // Turns about z first, then x, then y.
    static Rotation FromAngles(Vec3 angles);

    static Rotation FromAngles(float x, float y, float z) { return FromAngles({x, y, z}); }

    static Rotation About(Vec3 axis, float degrees);

    // Looks along a direction of any length; the identity for a zero vector.
    static Rotation Along(Vec3 direction) { return Along(direction, Vec3::Up); }

    static Rotation Along(Vec3 direction, Vec3 up);
    // The shortest turn of one direction onto another.
    static Rotation Between(Vec3 from, Vec3 to);

    // From 0 up to 360. What is within 0.001 of a whole degree is that whole degree.
    Vec3 Angles() const;

    constexpr Rotation Inverse() const { return {-x, -y, -z, w}; }

    Rotation Normalized() const;

    constexpr Rotation OrIdentity() const { return *this == Rotation{} ? Rotation{0, 0, 0, 1} : *this; }

    constexpr bool operator==(const Rotation&) const = default;

    DESCRIBE_CLASS(Rotation, ()) {
        MEMBERS(Rotation, x, y, z, w, About, Between, Angles, Inverse, Normalized)
        d.Member("FromAngles", Overload<Rotation(float, float, float)>(&Rotation::FromAngles));
        d.Member("Along", Overload<Rotation(Vec3)>(&Rotation::Along));
        d.Member("Along", Overload<Rotation(Vec3, Vec3)>(&Rotation::Along));
        d.Constructor(Takes<float, float, float, float>{});
    }
};

inline constexpr Rotation Rotation::Identity{0, 0, 0, 1};

// a * b turns by b first, then by a.
constexpr Rotation operator*(Rotation a, Rotation b) {
    a = a.OrIdentity();
    b = b.OrIdentity();
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Vec3 operator*(Rotation r, Vec3 v) {
    Vec3 axis{r.x, r.y, r.z}, twice = Cross(axis, v) * 2;
    return v + twice * r.w + Cross(axis, twice);
}

constexpr float Dot(Rotation a, Rotation b) {
    a = a.OrIdentity();
    b = b.OrIdentity();
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

constexpr bool Near(Rotation a, Rotation b) { return Dot(a, b) > 0.999999f; }

float Angle(Rotation a, Rotation b); // 0 to 180

// Both take the shorter way round.
Rotation Lerp(Rotation a, Rotation b, float t); // part by part, then brought back to unit length
Rotation Slerp(Rotation a, Rotation b, float t);
} // namespace Engine
