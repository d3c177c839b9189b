#pragma once
#include "engine/math/Color.h"
#include <algorithm>
#include <cstdint>

// For loops over pixels: the function is compiled twice, and runs with wide registers where the processor has them.
#ifdef __x86_64__
#define WIDE_LOOPS [[gnu::target_clones("avx2", "default")]]
#else
#define WIDE_LOOPS
#endif

// The rasterizers work on pixels as 32-bit words. Alpha is the highest byte.
namespace Engine::PixelWords {
using Word [[gnu::may_alias]] = std::uint32_t;
using Float4 [[gnu::vector_size(16)]] = float;
using Int4 [[gnu::vector_size(16)]] = int;
using Byte4 [[gnu::vector_size(4)]] = std::uint8_t;

constexpr std::uint32_t Opaque = 0xFF000000;
constexpr std::uint32_t OpaqueWhite = 0xFFFFFFFF;

inline std::uint32_t AlphaOf(std::uint32_t word) { return word >> 24; }

// Blends from a to b by a share from 0 to 256. Two channels are worked on at a time.
inline std::uint32_t Mix(std::uint32_t a, std::uint32_t b, std::uint32_t share) {
    constexpr std::uint32_t EvenBytes = 0x00FF00FF;
    constexpr std::uint32_t Halves = 0x00800080;
    const std::uint32_t even = (a & EvenBytes) * (256 - share) + (b & EvenBytes) * share + Halves;
    const std::uint32_t odd = (a >> 8 & EvenBytes) * (256 - share) + (b >> 8 & EvenBytes) * share + Halves;
    return (even >> 8 & EvenBytes) | (odd & ~EvenBytes);
}

// The usual blending, by the upper colour's alpha.
inline std::uint32_t BlendOver(std::uint32_t over, std::uint32_t under) {
    return Mix(under, over | Opaque, AlphaOf(over) + (over >> 31));
}

// Several shapes make one mask, so the strongest counts.
inline std::uint32_t RaiseChannel(std::uint32_t word, int channel, std::uint32_t value) {
    const int shift = (channel & 3) * 8;
    return (word & ~(0xFFu << shift)) | std::max<std::uint32_t>(word >> shift & 0xFF, value) << shift;
}

// Multiplies each channel by the tint's, which may exceed 1.
inline std::uint32_t Tinted(std::uint32_t word, Color tint) {
    Float4 product = __builtin_convertvector(__builtin_bit_cast(Byte4, word), Float4);
    product = product * Float4{tint.r, tint.g, tint.b, tint.a} + 0.5f;
    product = product > 0 ? product : 0;
    product = product < 255 ? product : 255;
    return __builtin_bit_cast(std::uint32_t, __builtin_convertvector(__builtin_convertvector(product, Int4), Byte4));
}
} // namespace Engine::PixelWords
