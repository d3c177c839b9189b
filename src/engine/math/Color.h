/*
 * Color keeps four float parts, and its operators treat alpha like the other three. Scaling by a
 * number therefore changes opacity too, and Lerp is built from the same operators.
 */
#pragma once
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Describe.h"

namespace Engine {
// Never clamped: tints may be negative or above 1. A new one is all zeros, so it is transparent.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;
    // Declared here but defined after the struct, because a type is still incomplete inside its
    // own body and can't hold constexpr objects of itself.
    static const Color White, Black, Red, Green, Blue;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    constexpr bool operator==(const Color&) const = default;

    DESCRIBE_CLASS(Color, ()) {
        MEMBERS(Color, r, g, b, a, WithAlpha)
        d.Constructor(Takes<float, float, float, float>{});
    }
};

inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Red{1, 0, 0, 1},
    Color::Green{0, 1, 0, 1}, Color::Blue{0, 0, 1, 1};

constexpr Color operator+(Color c, Color d) { return {c.r + d.r, c.g + d.g, c.b + d.b, c.a + d.a}; }

constexpr Color operator-(Color c, Color d) { return {c.r - d.r, c.g - d.g, c.b - d.b, c.a - d.a}; }

constexpr Color operator*(Color c, Color d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }

constexpr Color operator*(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a * s}; }

constexpr Color operator/(Color c, float s) { return {c.r / s, c.g / s, c.b / s, c.a / s}; }

// The fraction is clamped, not the colours, so ends outside 0 to 1 survive the blend.
constexpr Color Lerp(Color from, Color to, float t) { return from + (to - from) * Clamp01(t); }
} // namespace Engine
