/*
 * Converts both ways without a cast being written: float parts are clamped and scaled to bytes,
 * and bytes are divided by 255 to give a Color.
 */
#pragma once
#include "engine/math/Color.h"
#include <cstdint>

namespace Engine {
// A colour as pictures and meshes store it: a byte for each part.
struct Color32 {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color32() = default;

    constexpr Color32(std::uint8_t red, std::uint8_t green, std::uint8_t blue, std::uint8_t alpha = 255)
        : r(red), g(green), b(blue), a(alpha) {}

    constexpr Color32(Color c) : r(Part(c.r)), g(Part(c.g)), b(Part(c.b)), a(Part(c.a)) {} // cut to 0 to 1

    constexpr operator Color() const { return Color{float(r), float(g), float(b), float(a)} / 255; }

    constexpr bool operator==(const Color32&) const = default;

    DESCRIBE_CLASS(Color32, ()) {
        MEMBERS(Color32, r, g, b, a)
        d.Constructor(Takes<std::uint8_t, std::uint8_t, std::uint8_t, std::uint8_t>{});
    }

  private:
    static constexpr std::uint8_t Part(float share) {
        // Not-a-number becomes 0 first, as converting it to an integer is undefined. Adding 0.5
        // rounds to nearest: 0.5 gives 128, and 1 gives 255.5, cut to 255.
        return static_cast<std::uint8_t>(Clamp01(share == share ? share : 0) * 255 + 0.5f);
    }
};
} // namespace Engine
