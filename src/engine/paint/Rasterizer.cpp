#include "engine/paint/Rasterizer.h"
#include "engine/paint/Rows.h"
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

namespace Engine {
using namespace PixelWords;
using namespace Rows;

namespace {
std::uint32_t WordOf(Color32 color) { return std::bit_cast<std::uint32_t>(color); }

Color ColorOf(std::uint32_t word) { return std::bit_cast<Color32>(word); }

// Any other pair of blend factors. What is added to a transparent picture covers it by its brightness, so that it shows
// wherever the picture is shown.
std::uint32_t BlendBy(const Painter::Surface& surface, std::uint32_t overWord, std::uint32_t underWord) {
    const Color over = ColorOf(overWord);
    const Color under = ColorOf(underWord);
    const auto factor = [&](float code) {
        if (code == BlendFactor::TargetColor) return under;
        if (code == BlendFactor::Zero) return Color::White * 0;
        if (code == BlendFactor::One) return Color::White;
        return Color::White * (code == BlendFactor::SourceAlpha ? over.a : 1 - over.a);
    };
    Color source = over * factor(surface.source);
    float alpha = under.a;
    if (under.a < 1 && surface.source != BlendFactor::TargetColor && surface.source != BlendFactor::Zero) {
        const bool isAdded = surface.target == BlendFactor::One;
        const float coverage = isAdded ? Clamp01(std::max({source.r, source.g, source.b})) : over.a;
        alpha += (1 - under.a) * coverage;
        if (isAdded && alpha > 0) source = source * (1 / alpha);
    }
    return WordOf((source + under * factor(surface.target)).WithAlpha(alpha));
}
} // namespace

// What varies over a triangle. All but the depth is divided by w, so that it is linear on the screen.
struct Rasterizer::Triangle {
    Gradient depth;
    Gradient inverseW;
    Gradient uv[2];
    Gradient inStencil[2];
    Gradient channels[4];
    std::optional<Color> evenColor; // when all corners have the same one
    std::uint32_t evenWord = 0;

    Outline outline{}; // none for upright rectangles
};

Rasterizer::Rasterizer(const RenderTexture::Canvas& target, const ClipArea& area, const Painter::Surface& look)
    : canvas(target), clip(area), surface(look), bounds(area.PixelsOn(target.width, target.height)) {
    if (surface.texture) texture.emplace(*surface.texture);
    if (surface.stencil && surface.stencil->texture) stencil.emplace(*surface.stencil->texture);
}

bool Rasterizer::IsSolid() const {
    return !texture && !stencil && !surface.isTransparent && !surface.isCutOut && surface.onlyChannel < 0 &&
           surface.grey == 0 && surface.testsDepth && !canvas.depth.empty();
}

bool Rasterizer::MayCoverPixels(const Vertex& a, const Vertex& b, const Vertex& c) const {
    return FirstFrom(std::min({a.y, b.y, c.y}), bounds.bottom, bounds.top) <
               FirstFrom(std::max({a.y, b.y, c.y}), bounds.bottom, bounds.top) &&
           FirstFrom(std::min({a.x, b.x, c.x}), bounds.left, bounds.right) <
               FirstFrom(std::max({a.x, b.x, c.x}), bounds.left, bounds.right);
}

void Rasterizer::Fill(const Vertex& a, const Vertex& b, const Vertex& c, Color light) {
    const Outline outline(a, b, c, bounds);
    const int firstRow = outline.FirstRow();
    const int endRow = outline.EndRow();
    if (firstRow >= endRow) return;

    const Plane plane(a, b, c);
    const auto overW = [&](auto valueAt) {
        return plane.GradientOf([&](const Vertex& v) { return double(valueAt(v)) * v.inverseW; });
    };

    Triangle triangle{.depth = plane.GradientOf([](const Vertex& v) { return v.depth; }), .outline = outline};
    if (a.color == b.color && a.color == c.color) {
        triangle.evenColor = a.color * light;
        triangle.evenWord = Tinted(OpaqueWhite, *triangle.evenColor);
    } else {
        const std::array parts{&Color::r, &Color::g, &Color::b, &Color::a};
        for (int i = 0; i < 4; ++i)
            triangle.channels[i] = overW([&](const Vertex& v) { return v.color.*parts[i] * light.*parts[i]; });
    }
    if (texture || stencil || !triangle.evenColor) {
        triangle.inverseW = overW([](const Vertex&) { return 1; });
        triangle.uv[0] = overW([](const Vertex& v) { return v.uv.x; });
        triangle.uv[1] = overW([](const Vertex& v) { return v.uv.y; });
        triangle.inStencil[0] = overW([](const Vertex& v) { return v.inStencil.x; });
        triangle.inStencil[1] = overW([](const Vertex& v) { return v.inStencil.y; });
    }

    const double pixelCount = std::min(plane.PixelCount(), double(endRow - firstRow) * (bounds.right - bounds.left));
    if (!texture || pixelCount < MinSharedPixels) return FillRows(triangle, firstRow, endRow);
    Share(firstRow, endRow, pixelCount, [&](int first, int end) { Rasterizer(*this).FillRows(triangle, first, end); });
}

void Rasterizer::FillUpright(const Vertex& corner, const Vertex& opposite) {
    const auto [leftmost, rightmost] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.x < b.x; });
    const auto [lowest, highest] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.y < b.y; });
    const int firstRow = FirstFrom(lowest.y, bounds.bottom, bounds.top);
    const int endRow = FirstFrom(highest.y, bounds.bottom, bounds.top);
    const int firstColumn = FirstFrom(leftmost.x, bounds.left, bounds.right);
    const int endColumn = FirstFrom(rightmost.x, bounds.left, bounds.right);
    if (firstRow >= endRow || firstColumn >= endColumn) return;

    const Columns columns{firstColumn, endColumn - firstColumn};
    const double perX = (rightmost.uv.x - leftmost.uv.x) / (rightmost.x - leftmost.x);
    const double perY = (highest.uv.y - lowest.uv.y) / (highest.y - lowest.y);
    const Triangle rectangle{.depth = {.atOrigin = corner.depth},
                             .uv = {{.atOrigin = leftmost.uv.x - perX * leftmost.x, .perX = perX},
                                    {.atOrigin = lowest.uv.y - perY * lowest.y, .perY = perY}},
                             .evenColor = corner.color,
                             .evenWord = Tinted(OpaqueWhite, corner.color)};
    std::optional<StretchedPicture::Columns> places;
    if (texture) places.emplace(*texture, rectangle.uv[0].AtPixel(firstColumn, 0), perX, columns.length);
    const StretchedPicture::Columns* const across = places ? &*places : nullptr;
    const double pixelCount = double(endRow - firstRow) * columns.length;
    if (!texture || pixelCount < MinSharedPixels) return FillUprightRows(rectangle, columns, across, firstRow, endRow);
    Share(firstRow, endRow, pixelCount,
          [&](int first, int end) { Rasterizer(*this).FillUprightRows(rectangle, columns, across, first, end); });
}

void Rasterizer::FillRows(const Triangle& triangle, int firstRow, int endRow) {
    const bool isPlain = triangle.evenColor && IsSolid();
    for (int y = firstRow; y < endRow; ++y) {
        auto [begin, end] = triangle.outline.ColumnsIn(y);

        // The clip area is convex, so it can only shorten the row.
        const auto isInside = [&](int x) { return clip.IsInside({float(x) + 0.5f, float(y) + 0.5f}); };
        while (begin < end && !isInside(begin)) ++begin;
        while (begin < end && !isInside(end - 1)) --end;

        if (isPlain) {
            WritePlain(triangle, {begin, y, end - begin});
            continue;
        }
        for (int x = begin; x < end; x += MaxRunPixels) {
            const Run run{x, y, std::min(end - x, MaxRunPixels)};
            Shade(triangle, run);
            if (stencil) ApplyStencil(triangle, run);
            Write(triangle, run, shaded);
        }
    }
}

void Rasterizer::FillUprightRows(const Triangle& rectangle, Columns columns, const StretchedPicture::Columns* places,
                                 int firstRow, int endRow) {
    std::optional<StretchedPicture> picture;
    if (places) picture.emplace(*texture, *places);
    const bool isPlain = IsSolid();
    const bool isChanged = *rectangle.evenColor != Color::White || surface.grey > 0;
    const int longestRun = std::min(columns.length, MaxRunPixels);
    std::fill_n(shaded, longestRun, rectangle.evenWord);
    if (surface.grey > 0) MakeGrey(longestRun);

    for (int y = firstRow; y < endRow; ++y) {
        if (isPlain) {
            WritePlain(rectangle, {columns.first, y, columns.length});
            continue;
        }
        const Word* const colors = picture ? picture->Row(rectangle.uv[1].AtPixel(0, y)) : nullptr;
        for (int start = 0; start < columns.length; start += MaxRunPixels) {
            const Run run{columns.first + start, y, std::min(columns.length - start, MaxRunPixels)};
            if (colors && isChanged) Tint(colors + start, *rectangle.evenColor, run.length);
            if (colors && surface.grey > 0) MakeGrey(run.length);
            Write(rectangle, run, colors && !isChanged ? colors + start : shaded);
        }
    }
}

// The most common case by far: solid, and of one colour.
WIDE_LOOPS void Rasterizer::WritePlain(const Triangle& triangle, Run run) {
    const std::size_t first = std::size_t(run.y) * canvas.width + run.x;
    Word* __restrict const pixels = reinterpret_cast<Word*>(canvas.pixels.data() + first);
    float* __restrict const depths = canvas.depth.data() + first;
    const Ramp depth(triangle.depth, run.x, run.y);
    const std::uint32_t color = triangle.evenWord | Opaque;
    for (int i = 0; i < run.length; ++i) {
        const float before = depths[i];
        const std::uint32_t under = pixels[i];
        pixels[i] = depth[i] <= before ? color : under;
        depths[i] = depth[i] <= before ? depth[i] : before;
    }
}

WIDE_LOOPS void Rasterizer::Shade(const Triangle& triangle, Run run) {
    if (texture)
        SampleTexture(triangle, run);
    else
        std::fill_n(shaded, run.length, triangle.evenColor ? triangle.evenWord : OpaqueWhite);

    if (!triangle.evenColor) {
        const Ramp inverseW(triangle.inverseW, run.x, run.y);
        const auto channel = [&](int index) { return Ramp(triangle.channels[index], run.x, run.y); };
        const Ramp r = channel(0), g = channel(1), b = channel(2), a = channel(3);
        for (int i = 0; i < run.length; ++i)
            shaded[i] = Tinted(shaded[i], Color{r[i], g[i], b[i], a[i]} * (1 / inverseW[i]));
    } else if (texture && *triangle.evenColor != Color::White) {
        Tint(shaded, *triangle.evenColor, run.length);
    }
    if (surface.grey > 0) MakeGrey(run.length);
}

WIDE_LOOPS void Rasterizer::MakeGrey(int length) {
    const auto share = static_cast<std::uint32_t>(surface.grey * 256);
    for (int i = 0; i < length; ++i) {
        const std::uint32_t color = shaded[i];
        const std::uint32_t brightness =
            ((color & 0xFF) * 77 + (color >> 8 & 0xFF) * 150 + (color >> 16 & 0xFF) * 29) >> 8;
        shaded[i] = Mix(color, (color & Opaque) | brightness * 0x010101, share);
    }
}

WIDE_LOOPS void Rasterizer::Tint(const Word* colors, Color tint, int length) {
    for (int i = 0; i < length; ++i) shaded[i] = Tinted(colors[i], tint);
}

WIDE_LOOPS void Rasterizer::SampleTexture(const Triangle& triangle, Run run) {
    const Ramp inverseW(triangle.inverseW, run.x, run.y);
    const Ramp u(triangle.uv[0], run.x, run.y);
    const Ramp v(triangle.uv[1], run.x, run.y);
    const Sampler sampler = *texture; // a local copy stays in registers
    const auto sample = [&](int i) __attribute__((always_inline)) {
        const float w = 1 / inverseW[i];
        return sampler.At(u[i] * w, v[i] * w);
    };
    if (!sampler.IsUsual()) {
        for (int i = 0; i < run.length; ++i) shaded[i] = sample(i);
        return;
    }

    // Here the sampler has no branches left. `shaded` has room for the pixels that fill the last eight up.
    const int length = (run.length + 7) & ~7;
#pragma clang loop vectorize(assume_safety) vectorize_width(8) interleave_count(1)
    for (int i = 0; i < length; ++i) shaded[i] = sample(i);
}

void Rasterizer::ApplyStencil(const Triangle& triangle, Run run) {
    const Ramp inverseW(triangle.inverseW, run.x, run.y);
    const Ramp x(triangle.inStencil[0], run.x, run.y);
    const Ramp y(triangle.inStencil[1], run.x, run.y);
    const Rect& part = surface.stencil->part;
    for (int i = 0; i < run.length; ++i) {
        const Vec2 place = Vec2{x[i], y[i]} / inverseW[i];
        std::uint32_t share = 0;
        if (place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1) {
            const Vec2 uv = part.Min() + part.Size() * place;
            share = stencil->At(uv.x, uv.y) >> (surface.stencil->channel & 3) * 8 & 0xFF;
        }
        shaded[i] = (shaded[i] & ~Opaque) | AlphaOf(shaded[i]) * share / 255 << 24;
    }
}

WIDE_LOOPS void Rasterizer::Write(const Triangle& triangle, Run run, const Word* __restrict colors) {
    const std::size_t first = std::size_t(run.y) * canvas.width + run.x;
    Word* __restrict const pixels = reinterpret_cast<Word*>(&canvas.pixels[first]);
    float* __restrict const depths = surface.testsDepth && !canvas.depth.empty() ? &canvas.depth[first] : nullptr;
    const Ramp depth(triangle.depth, run.x, run.y);
    const std::uint32_t minAlpha = surface.isCutOut ? 128 : stencil ? 1 : 0;

    // combine(over, under) gives a pixel's new colour.
    const auto writeWhere = [&](auto isNearest, auto combine) __attribute__((always_inline)) {
#pragma clang loop interleave_count(1) // rows are short
        for (int i = 0; i < run.length; ++i) {
            const std::uint32_t under = pixels[i];
            const std::uint32_t combined = combine(colors[i], under);
            const bool isSolid = AlphaOf(colors[i]) >= minAlpha;
            pixels[i] = isNearest(i) && isSolid ? combined : under;
        }
    };
    const auto write = [&](auto combine) __attribute__((always_inline)) {
        if (depths)
            writeWhere([&](int i) { return depth[i] <= depths[i]; }, combine);
        else
            writeWhere([&](int i) { return depth[i] <= 1; }, combine);
    };

    if (surface.onlyChannel >= 0) {
        write([&](auto over, auto under) { return RaiseChannel(under, surface.onlyChannel, AlphaOf(over)); });
    } else if (surface.isCopied) {
        write([](auto over, auto) { return over; });
    } else if (!surface.isTransparent) {
        write([](auto over, auto) { return over | Opaque; });
        for (int i = 0; depths && i < run.length; ++i)
            if (AlphaOf(colors[i]) >= minAlpha) depths[i] = std::min(depth[i], depths[i]);
    } else if (surface.source == BlendFactor::SourceAlpha && surface.target == BlendFactor::OneMinusSourceAlpha) {
        write([](auto over, auto under) { return BlendOver(over, under); });
    } else {
        write([&](auto over, auto under) { return BlendBy(surface, over, under); });
    }
}
} // namespace Engine
