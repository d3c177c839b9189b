#pragma once
#include <concepts>
#include <limits>
#include <type_traits>

// Arithmetic that gives the same bits on every machine. Nothing here calls the C library's own sine and kin, since it
// picks a version by processor. Angles of the trigonometric functions are in radians.
namespace Engine {
inline constexpr float Pi = 3.1415927f;
inline constexpr float Degree = 0.017453292f; // in radians
inline constexpr float DegreesPerRadian = 57.29578f;
inline constexpr float SmallestFloat = 0x1p-149f; // 1.4e-45: "more than 0"

float Sin(float angle);
float Cos(float angle);
float Tan(float angle);
float Asin(float sine);
float Acos(float cosine);
float Atan2(float y, float x);
float Exp(float power);
float Pow(float base, float power);

inline float Sqrt(float value) { return __builtin_sqrtf(value); }

// Whole numbers from fractions. They return the nearest limit for what is too large, and 0 for not-a-number. The type
// of the result may be named: Cut<std::int64_t>(x).
template <std::integral Whole = int>
constexpr Whole Cut(double value) {
    using Limits = std::numeric_limits<Whole>;
    constexpr double tooLarge = 2.0 * (Limits::max() / 2 + 1);
    if (value >= tooLarge) return Limits::max();
    if (value <= Limits::min()) return Limits::min();
    return value == value ? static_cast<Whole>(value) : Whole{0};
}

template <std::integral Whole = int>
constexpr Whole Floor(double value) {
    Whole cut = Cut<Whole>(value);
    return value < cut && cut > std::numeric_limits<Whole>::min() ? cut - 1 : cut;
}

template <std::integral Whole = int>
constexpr Whole Ceil(double value) {
    Whole cut = Cut<Whole>(value);
    return value > cut && cut < std::numeric_limits<Whole>::max() ? cut + 1 : cut;
}

// To nearest, halves to the even neighbour.
template <std::integral Whole = int>
constexpr Whole Round(double value) {
    Whole low = Floor<Whole>(value);
    double rest = value - low;
    bool up = rest > 0.5 || (rest == 0.5 && low % 2 != 0);
    return up && low < std::numeric_limits<Whole>::max() ? low + 1 : low;
}

template <class Number>
constexpr Number Clamp(Number value, std::type_identity_t<Number> low, std::type_identity_t<Number> high) {
    return value < low ? low : value > high ? high : value;
}

constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

// Into [0, length).
float Wrap(float value, float length);
// Up from 0 to 1 and down again, over and over; `value` 2 is back at 0.
float PingPong(float value);

// Blends hold the fraction t within 0 to 1.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }

// Critically damped, at rest at the start of every call. `time` is about how long the way takes, `step` what has
// passed.
float Approach(float current, float target, float time, float step);
} // namespace Engine
