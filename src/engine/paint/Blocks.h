#pragma once
#include "engine/paint/PixelWords.h"
#include "engine/render/Texture.h"
#include <algorithm>
#include <cstring>

// Work on eight neighbouring pixels at once. Everything here is inlined, so that it gets the registers of the caller.
namespace Engine::Blocks {
constexpr int Pixels = 8;

using Words [[gnu::vector_size(32)]] = std::uint32_t;
using HalfWords [[gnu::vector_size(32)]] = std::uint16_t;
using Pairs [[gnu::vector_size(32)]] = std::uint64_t; // each of two words
using Ints [[gnu::vector_size(32)]] = int;
using Floats [[gnu::vector_size(32)]] = float;

constexpr Ints Numbers{0, 1, 2, 3, 4, 5, 6, 7};
constexpr Floats Steps{0, 1, 2, 3, 4, 5, 6, 7};

#define BLOCK_WORK [[gnu::always_inline]] inline

template <class Block>
BLOCK_WORK void Load(Block& block, const void* from) {
    std::memcpy(&block, from, sizeof block);
}

constexpr std::uint32_t EvenBytes = 0x00FF00FF;

// Gives both halves of each word its value.
BLOCK_WORK void Spread(const Words& values, HalfWords& halves) { halves = (HalfWords)(values | values << 16); }

// The same as PixelWords::Mix.
BLOCK_WORK void Mix(Words& a, const Words& b, const Words& share) {
    HalfWords shares;
    Spread(share, shares);
    const HalfWords even = (HalfWords)(b & EvenBytes) - (HalfWords)(a & EvenBytes);
    const HalfWords odd = ((HalfWords)b >> 8) - ((HalfWords)a >> 8);
    const HalfWords mixedEven = ((HalfWords)a << 8) + even * shares + 128;
    const HalfWords mixedOdd = (HalfWords)(a & ~EvenBytes) + odd * shares + 128;
    a = (Words)(mixedEven >> 8) | ((Words)mixedOdd & ~EvenBytes);
}

// Multiplies the channels by values from 0 to 1, as PixelWords::Tinted does.
class Tint {
  public:
    static bool CanApply(Color color) {
        const auto [r, g, b, a] = color;
        return std::min({r, g, b, a}) >= 0 && std::max({r, g, b, a}) <= 1;
    }

    explicit Tint(Color color)
        : evenFactors(Factor(color.b) << 16 | Factor(color.r)), oddFactors(Factor(color.a) << 16 | Factor(color.g)) {}

    BLOCK_WORK void Apply(Words& colors) const {
        const HalfWords even = (HalfWords)(colors & EvenBytes) * (HalfWords)(Words{} + evenFactors) + 128;
        const HalfWords odd = ((HalfWords)colors >> 8) * (HalfWords)(Words{} + oddFactors) + 128;
        colors = (Words)(even >> 8) | ((Words)odd & ~EvenBytes);
    }

  private:
    static std::uint32_t Factor(float value) { return static_cast<std::uint32_t>(value * 256 + 0.5f); }

    std::uint32_t evenFactors;
    std::uint32_t oddFactors;
};

// A smoothed texture that doesn't repeat, of at least two texels each way. Places are in 256ths of a texel, from the
// centre of the first one.
class Picture {
  public:
    static bool CanShow(const Texture& texture) {
        return texture.wrap != TextureWrap::Repeat && texture.filter != TextureFilter::Point && texture.Width() > 1 &&
               texture.Height() > 1 && !texture.PixelsToShow().empty();
    }

    explicit Picture(const Texture& texture)
        : texels(texture.PixelsToShow().data()), width(texture.Width()), height(texture.Height()),
          lastX(static_cast<float>(texture.Width() * 256 - 257)),
          lastY(static_cast<float>(texture.Height() * 256 - 257)) {}

    // Return the place of a coordinate from 0 to 1.
    float PlaceX(float u) const { return u * static_cast<float>(width * 256) - 128; }

    float PlaceY(float v) const { return v * static_cast<float>(height * 256) - 128; }

    BLOCK_WORK void Sample(const Floats& x, const Floats& y, Words& colors) const {
        Ints column, row;
        Hold(x, lastX, column);
        Hold(y, lastY, row);
        const Words place = (Words)((row >> 8) * width + (column >> 8));

        Words low, nextLow, high, nextHigh;
        LoadPairs(texels, place, low, nextLow);
        LoadPairs(texels + width, place, high, nextHigh);

        // The share that each of the four has in the colour.
        HalfWords right, top;
        Spread((Words)column & 255, right);
        Spread((Words)row & 255, top);
        const HalfWords topRight = right * top >> 8;
        const HalfWords topLeft = top - topRight;
        const HalfWords bottomRight = right - topRight;
        const HalfWords bottomLeft = 256 - right - topLeft;
        const HalfWords even = (HalfWords)(low & EvenBytes) * bottomLeft +
                               (HalfWords)(nextLow & EvenBytes) * bottomRight +
                               (HalfWords)(high & EvenBytes) * topLeft + (HalfWords)(nextHigh & EvenBytes) * topRight;
        const HalfWords odd = ((HalfWords)low >> 8) * bottomLeft + ((HalfWords)nextLow >> 8) * bottomRight +
                              ((HalfWords)high >> 8) * topLeft + ((HalfWords)nextHigh >> 8) * topRight;
        colors = (Words)((even + 128) >> 8) | ((Words)(odd + 128) & ~EvenBytes);
    }

  private:
    BLOCK_WORK static void Hold(const Floats& place, float last, Ints& held) {
        const Floats positive = place > 0 ? place : 0;
        held = __builtin_convertvector(positive < last ? positive : last, Ints);
    }

    // Loads a texel and its right neighbour for each place.
    BLOCK_WORK static void LoadPairs(const Color32* from, const Words& places, Words& texel, Words& next) {
        const auto at = [&](int i) __attribute__((always_inline)) {
            std::uint64_t pair;
            std::memcpy(&pair, from + places[i], sizeof pair);
            return pair;
        };
        const Words first = (Words)Pairs{at(0), at(1), at(4), at(5)};
        const Words second = (Words)Pairs{at(2), at(3), at(6), at(7)};
        texel = __builtin_shufflevector(first, second, 0, 2, 8, 10, 4, 6, 12, 14);
        next = __builtin_shufflevector(first, second, 1, 3, 9, 11, 5, 7, 13, 15);
    }

    const Color32* texels;
    int width;
    int height;
    float lastX;
    float lastY;
};
} // namespace Engine::Blocks
