/*
 * Holds the vector functions that need roots, angles or rotations, and registers the vector types
 * for reflection. Two templates do the work for the overloads of each size.
 */
#include "engine/math/Vec.h"
#include "engine/math/Rotation.h"
#include "engine/reflect/Register.h"

namespace Engine {
namespace {
template <FloatVector V>
V NormalizedOrZero(V v) {
    // A NaN length fails this comparison too and gives zero.
    float length = v.Length();
    return length >= 0.00001f ? v / length : V{};
}

template <FloatVector V>
float AngleBetween(V a, V b) {
    // Rounding can carry the quotient just past 1, where the arc cosine is undefined, hence the
    // clamp.
    float lengths = Sqrt(a.SquaredLength() * b.SquaredLength());
    return lengths >= 1e-15f ? Acos(Clamp(Dot(a, b) / lengths, -1, 1)) * DegreesPerRadian : 0;
}
} // namespace

Vec2 Vec2::Normalized() const { return NormalizedOrZero(*this); }

Vec3 Vec3::Normalized() const { return NormalizedOrZero(*this); }

Vec4 Vec4::Normalized() const { return NormalizedOrZero(*this); }

float Angle(Vec2 a, Vec2 b) { return AngleBetween(a, b); }

float Angle(Vec3 a, Vec3 b) { return AngleBetween(a, b); }

Vec3 Slerp(Vec3 a, Vec3 b, float t) {
    Vec3 from = a.Normalized(), to = b.Normalized();
    // Without a direction on both sides there is nothing to turn, so the parts are blended in a
    // straight line.
    if (from == Vec3{} || to == Vec3{}) return Lerp(a, b, t);
    Rotation turn = Slerp(Rotation::Identity, Rotation::Between(from, to), t);
    return turn * from * Lerp(a.Length(), b.Length(), t);
}

Vec2 Approach(Vec2 current, Vec2 target, float time, float step) {
    return {Approach(current.x, target.x, time, step), Approach(current.y, target.y, time, step)};
}

Vec3 Approach(Vec3 current, Vec3 target, float time, float step) {
    return {Approach(current.x, target.x, time, step), Approach(current.y, target.y, time, step),
            Approach(current.z, target.z, time, step)};
}

REGISTER(Vec2, Vec3, Vec4, Int2, Int3)
} // namespace Engine
