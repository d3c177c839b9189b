#pragma once
#include "engine/paint/PixelWords.h"
#include "engine/render/Texture.h"
#include <algorithm>
#include <bit>

namespace Engine {
// Reads a texture at coordinates from 0 to 1, with the texture's filter and wrap mode.
class Sampler {
  public:
    // A place between two neighbouring texels of a row or column.
    struct Place {
        int first;
        int second;
        int share; // of the second one, in 256ths
    };

    explicit Sampler(const Texture& texture)
        : pixels(texture.PixelsToShow()), width(texture.Width()), height(texture.Height()),
          repeats(texture.wrap == TextureWrap::Repeat), isSmooth(texture.filter != TextureFilter::Point) {}

    bool IsEmpty() const { return pixels.empty(); }

    // Returns true if AtSmooth can read it.
    bool IsSmooth() const { return !pixels.empty() && isSmooth; }

    bool Repeats() const { return repeats; }

    // Returns the colour as a Color32's four bytes.
    [[gnu::always_inline]] std::uint32_t At(float u, float v) const {
        if (pixels.empty()) return PixelWords::Opaque;
        if (isSmooth) return repeats ? AtSmooth<true>(u, v) : AtSmooth<false>(u, v);

        const Place x = PlaceOf(Whole(u * static_cast<float>(width * 256)), width);
        const Place y = PlaceOf(Whole(v * static_cast<float>(height * 256)), height);
        return Row(y.first)[x.first];
    }

    // The same for a smoothed texture, without branches, so that a loop can read several pixels at once.
    template <bool IsRepeated>
    [[gnu::always_inline]] std::uint32_t AtSmooth(float u, float v) const {
        const Place x = SmoothPlaceOf<IsRepeated>(u, width);
        const Place y = SmoothPlaceOf<IsRepeated>(v, height);
        const PixelWords::Word* low = Row(y.first);
        const PixelWords::Word* high = Row(y.second);
        using PixelWords::Mix;
        return Mix(Mix(low[x.first], low[x.second], x.share), Mix(high[x.first], high[x.second], x.share), y.share);
    }

    // The same for one coordinate, to the nearest 256th.
    [[gnu::always_inline]] Place Across(double u) const { return PlaceOf(Nearest(u * width * 256), width); }

    Place Up(double v) const { return PlaceOf(Nearest(v * height * 256), height); }

    const PixelWords::Word* Row(int y) const {
        return reinterpret_cast<const PixelWords::Word*>(pixels.data()) + y * width;
    }

  private:
    // Cuts to a whole number, far enough from the limits of int to count on from it. Not-a-number gives the lower
    // limit.
    static int Whole(float value) {
        constexpr float Limit = 1 << 30;
        return static_cast<int>(value > -Limit ? std::min(value, Limit) : -Limit);
    }

    static int Nearest(double value) { return Whole(static_cast<float>(__builtin_floor(value + 0.5))); }

    // A place in 256ths of a texel. Colours are those of the texels' centres.
    Place PlaceOf(int place, int size) const {
        place -= 128;
        if (!isSmooth) return {Wrap((place + 128) >> 8, size), 0, 0};
        return {Wrap(place >> 8, size), Wrap((place >> 8) + 1, size), place & 255};
    }

    template <bool IsRepeated>
    static Place SmoothPlaceOf(float coordinate, int size) {
        const float fraction = coordinate - __builtin_floorf(coordinate);
        const float inside = !IsRepeated ? coordinate : fraction > 0 ? fraction : 0; // 0 for not-a-number
        const int place = Whole(inside * static_cast<float>(size * 256)) - 128;
        const int first = place >> 8;
        if (!IsRepeated) return {Held(first, size), Held(first + 1, size), place & 255};
        return {first < 0 ? size - 1 : first, first + 1 < size ? first + 1 : 0, place & 255};
    }

    static int Held(int index, int size) { return std::max(0, std::min(index, size - 1)); }

    int Wrap(int index, int size) const {
        if (!repeats) return Held(index, size);
        return std::has_single_bit(unsigned(size)) ? index & (size - 1) : (index % size + size) % size;
    }

    std::span<const Color32> pixels;
    int width;
    int height;
    bool repeats;
    bool isSmooth;
};
} // namespace Engine
