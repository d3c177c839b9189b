#pragma once
#include "engine/math/Vec.h"
#include <cstdint>
#include <string>

namespace Game {
// A cell of the cafe's and the rooms' grids. Positions a hair below a whole cell still land on it.
struct SVector2 {
    int x = 0, y = 0;
    static const SVector2 zero, one;

    constexpr SVector2() = default;

    constexpr SVector2(int x_, int y_) : x(x_), y(y_) {}

    constexpr SVector2(float x_, float y_) : x(floatToInt(x_)), y(floatToInt(y_)) {}

    constexpr explicit SVector2(Engine::Vec2 v) : SVector2(v.x, v.y) {}

    static constexpr int floatToInt(float v) { return v == 0 ? 0 : Engine::Cut(v > 0 ? v + 0.01f : v - 0.01f); }

    constexpr int Length() const { return x * y; } // the number of cells of an area of this size

    constexpr bool operator==(const SVector2&) const = default;

    constexpr SVector2 operator+(SVector2 b) const { return {x + b.x, y + b.y}; }

    constexpr SVector2 operator-(SVector2 b) const { return {x - b.x, y - b.y}; }

    constexpr SVector2 operator*(SVector2 b) const { return {x * b.x, y * b.y}; }

    friend constexpr SVector2 operator*(int n, SVector2 b) { return {n * b.x, n * b.y}; }

    constexpr std::uint32_t Hash() const { return static_cast<std::uint32_t>(x) + static_cast<std::uint32_t>(y); }

    friend std::string ToText(SVector2 v) { return "x:" + std::to_string(v.x) + " y:" + std::to_string(v.y); }

    DESCRIBE_CLASS(SVector2, ()) {
        MEMBERS(SVector2, x, y, zero, one, floatToInt, Length)
        d.Constructor(Engine::Takes<int, int>{});
        d.Constructor(Engine::Takes<float, float>{});
        d.Constructor(Engine::Takes<Engine::Vec2>{});
    }
};

inline constexpr SVector2 SVector2::zero{}, SVector2::one{1, 1};
} // namespace Game
