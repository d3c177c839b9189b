/*
 * Defines small vectors of floats and ints as plain values, with part-by-part arithmetic, and
 * describes them for reflection. The functions are declared ahead of the structs because the
 * descriptions take their addresses, and are defined after them, once the parts are known.
 * Concepts limit the shared templates to these types, so they don't catch others such as Rotation.
 * Lengths build on SquaredLength, and the functions for distance and nearness build on those in
 * turn.
 */
#pragma once
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Describe.h"

namespace Engine {
struct Vec2;
struct Vec3;
struct Vec4;
struct Int2;
struct Int3;
// Lists the types by name, so a new float vector has to be added here before Distance, Near, Lerp
// and the scaling operators accept it.
template <class T>
concept FloatVector = std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Vec4>;
template <class T>
concept Vector = FloatVector<T> || std::same_as<T, Int2> || std::same_as<T, Int3>;

constexpr float Dot(Vec2 a, Vec2 b);
constexpr float Dot(Vec3 a, Vec3 b);
constexpr float Dot(Vec4 a, Vec4 b);
constexpr Vec3 Cross(Vec3 a, Vec3 b);
template <FloatVector V>
float Distance(V a, V b);
// Degrees, 0 to 180; 0 when one of them has no length.
float Angle(Vec2 a, Vec2 b);
float Angle(Vec3 a, Vec3 b);

// "==" compares exactly; Near is what the rules mean by "equal" and "unchanged".
struct Vec2 {
    float x = 0, y = 0;

    // Enough for comparing lengths: square the limit instead and save the root.
    constexpr float SquaredLength() const { return x * x + y * y; }

    float Length() const { return Sqrt(SquaredLength()); }

    Vec2 Normalized() const; // zero for a length below 0.00001
    constexpr bool operator==(const Vec2&) const = default;

    DESCRIBE_CLASS(Vec2, ()) {
        MEMBERS(Vec2, x, y, SquaredLength, Length, Normalized)
        d.Member("Dot", Overload<float(Vec2, Vec2)>(&Engine::Dot));
        // A template has no address of its own, so the instance is named here. Overload does the
        // like for functions that share a name.
        d.Member("Distance", &Engine::Distance<Vec2>);
        d.Member("Angle", Overload<float(Vec2, Vec2)>(&Engine::Angle));
        d.Constructor(Takes<float, float>{});
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    // A struct is incomplete inside its own body, so these can only be declared here; their values
    // follow below it.
    static const Vec3 One, Right, Up, Forward;

    constexpr Vec2 XY() const { return {x, y}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }

    float Length() const { return Sqrt(SquaredLength()); }

    Vec3 Normalized() const;
    constexpr bool operator==(const Vec3&) const = default;

    DESCRIBE_CLASS(Vec3, ()) {
        MEMBERS(Vec3, x, y, z, SquaredLength, Length, Normalized)
        d.Member("Dot", Overload<float(Vec3, Vec3)>(&Engine::Dot));
        d.Member("Cross", &Engine::Cross);
        d.Member("Distance", &Engine::Distance<Vec3>);
        d.Member("Angle", Overload<float(Vec3, Vec3)>(&Engine::Angle));
        d.Constructor(Takes<float, float, float>{});
    }
};

// Being inline, they may be defined in a header that many sources include.
inline constexpr Vec3 Vec3::One{1, 1, 1}, Vec3::Right{1, 0, 0}, Vec3::Up{0, 1, 0}, Vec3::Forward{0, 0, 1};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vec3 XYZ() const { return {x, y, z}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z + w * w; }

    float Length() const { return Sqrt(SquaredLength()); }

    Vec4 Normalized() const;
    constexpr bool operator==(const Vec4&) const = default;

    DESCRIBE_CLASS(Vec4, ()) {
        MEMBERS(Vec4, x, y, z, w)
        d.Constructor(Takes<float, float, float, float>{});
    }
};

struct Int2 {
    int x = 0, y = 0;
    constexpr bool operator==(const Int2&) const = default;

    DESCRIBE_CLASS(Int2, ()) {
        MEMBERS(Int2, x, y)
        d.Constructor(Takes<int, int>{});
    }
};

struct Int3 {
    int x = 0, y = 0, z = 0;
    constexpr bool operator==(const Int3&) const = default;

    DESCRIBE_CLASS(Int3, ()) {
        MEMBERS(Int3, x, y, z)
        d.Constructor(Takes<int, int, int>{});
    }
};

// Products and quotients of two vectors go part by part.
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }

constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }

// Not the dot product: (2, 3) * (4, 5) is (8, 15), while Dot gives 23.
constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }

// A zero s yields infinities or NaN, not an error, so test a length before dividing by it, as
// Normalized does.
constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }

constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }

constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }

constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }

constexpr Vec3 operator/(Vec3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }

constexpr Vec4 operator+(Vec4 a, Vec4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }

constexpr Vec4 operator-(Vec4 a, Vec4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }

constexpr Vec4 operator*(Vec4 a, Vec4 b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }

constexpr Vec4 operator*(Vec4 a, float s) { return {a.x * s, a.y * s, a.z * s, a.w * s}; }

constexpr Vec4 operator/(Vec4 a, float s) { return {a.x / s, a.y / s, a.z / s, a.w / s}; }

constexpr Int2 operator+(Int2 a, Int2 b) { return {a.x + b.x, a.y + b.y}; }

constexpr Int2 operator-(Int2 a, Int2 b) { return {a.x - b.x, a.y - b.y}; }

constexpr Int2 operator*(Int2 a, int s) { return {a.x * s, a.y * s}; }

constexpr Int3 operator+(Int3 a, Int3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }

constexpr Int3 operator-(Int3 a, Int3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }

constexpr Int3 operator*(Int3 a, int s) { return {a.x * s, a.y * s, a.z * s}; }

// A zero part becomes negative zero, which "==" still takes for zero.
template <FloatVector V>
constexpr V operator-(V a) {
    return a * -1.0f;
}

template <FloatVector V>
constexpr V operator*(float s, V a) {
    return a * s;
}

// Works for the int vectors too, while the scaling forms below take float vectors alone.
template <Vector V>
constexpr V& operator+=(V& a, V b) {
    return a = a + b;
}

template <Vector V>
constexpr V& operator-=(V& a, V b) {
    return a = a - b;
}

template <FloatVector V>
constexpr V& operator*=(V& a, float s) {
    return a = a * s;
}

template <FloatVector V>
constexpr V& operator/=(V& a, float s) {
    return a = a / s;
}

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

constexpr float Dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// The order matters: Right with Up gives Forward, Up with Right gives the opposite. Parallel
// vectors give zero.
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

template <FloatVector V>
float Distance(V a, V b) {
    return (a - b).Length();
}

// The limit is the square of 0.00001, so no root is needed. A NaN part makes it false, even for a
// vector compared with itself.
template <FloatVector V>
constexpr bool Near(V a, V b) {
    return (a - b).SquaredLength() < 1e-10f;
}

// A t outside 0 to 1 stops at an end: from 2 to 6, a t of 0.25 gives 3 and a t of 5 gives 6.
template <FloatVector V>
constexpr V Lerp(V a, V b, float t) {
    return a + (b - a) * Clamp01(t);
}

// Turns the direction and blends the length, the shorter way round.
Vec3 Slerp(Vec3 a, Vec3 b, float t);
// Treats the parts separately, so they needn't arrive together and the way there may be curved.
Vec2 Approach(Vec2 current, Vec2 target, float time, float step);
Vec3 Approach(Vec3 current, Vec3 target, float time, float step);
} // namespace Engine
