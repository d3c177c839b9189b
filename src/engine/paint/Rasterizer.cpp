/*
 * Collects shapes as pieces and later paints them into a canvas, a range of rows at a time. The
 * Add functions cut each shape to the bounds and store its values as gradients over the pixels, so
 * that Fill() needs no corners any more. Fill() goes through the pieces in the order they were
 * added, which blending depends on, and lets a Brush colour each row in runs and write them by
 * depth and blend mode. It changes nothing in the rasterizer itself, only pixels and depths of its
 * rows, so all shapes have to be added before it is called.
 */
#include "engine/paint/Rasterizer.h"
#include "engine/paint/Blocks.h"
#include "engine/paint/StretchedPicture.h"
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

namespace Engine {
using namespace PixelWords;
using namespace Rows;

namespace {
// Keeps the bytes as they are: red is the lowest and alpha the highest, as the masks and shifts in
// this code expect.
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
    // An opaque picture keeps its alpha. Adding (0.5, 0, 0, 1) to a fully transparent one gives a
    // coverage and alpha of 0.5, and the red is divided by it to 1; shown later, 1 times 0.5 is
    // the light that was added. The test for an alpha above 0 keeps black from dividing by 0.
    if (under.a < 1 && surface.source != BlendFactor::TargetColor && surface.source != BlendFactor::Zero) {
        const bool isAdded = surface.target == BlendFactor::One;
        const float coverage = isAdded ? Clamp01(std::max({source.r, source.g, source.b})) : over.a;
        alpha += (1 - under.a) * coverage;
        if (isAdded && alpha > 0) source = source * (1 / alpha);
    }
    return WordOf((source + under * factor(surface.target)).WithAlpha(alpha));
}
} // namespace

Rasterizer::Rasterizer(const RenderTexture::Canvas& target, const ClipArea& area, const Painter::Surface& look)
    : canvas(target), clip(area), surface(look), isSolid(IsSolid(target, look)),
      bounds(area.PixelsOn(target.width, target.height)) {
    if (surface.texture) texture.emplace(*surface.texture);
    // A stencil without a texture leaves this empty, and then no stencil is applied.
    if (surface.stencil && surface.stencil->texture) stencil.emplace(*surface.stencil->texture);
}

// WritePlain() uses one colour and reads and writes depths without asking, so whatever needs more
// than that, or a canvas without depths, has to give false here.
bool Rasterizer::IsSolid(const RenderTexture::Canvas& canvas, const Painter::Surface& surface) {
    return !surface.texture && !surface.stencil && !surface.isTransparent && !surface.isCutOut &&
           surface.onlyChannel < 0 && surface.grey == 0 && surface.testsDepth && !canvas.depth.empty();
}

void Rasterizer::Add(const Piece& piece, double pixelCount) {
    if (piece.area.IsEmpty()) return;
    area.Include(piece.area);
    // A triangle can reach far outside the bounds, so its size is capped by the box that is left
    // of it: one of 5000 pixels with a box of 10 by 10 counts as 100.
    effort += std::min(pixelCount, double(piece.area.right - piece.area.left) * (piece.area.top - piece.area.bottom));
    pieces.push_back(piece);
}

void Rasterizer::Add(const Vertex& a, const Vertex& b, const Vertex& c, Color light) {
    const ClipArea::Pixels around = AreaAround(a, b, c, bounds);
    if (around.IsEmpty()) return;

    const Plane plane(a, b, c);
    // Under perspective a value isn't linear on the screen, but its product with inverseW is. The
    // brush divides by the interpolated inverseW at each pixel to get the value back.
    const auto overW = [&](auto valueAt) {
        return plane.GradientOf([&](const Vertex& v) { return double(valueAt(v)) * v.inverseW; });
    };

    Piece piece{.depth = plane.GradientOf([](const Vertex& v) { return v.depth; }),
                .area = around,
                .outline = Outline(a, b, c, bounds)};
    if (a.color == b.color && a.color == c.color) {
        piece.evenColor = a.color * light;
        piece.evenWord = Tinted(OpaqueWhite, *piece.evenColor);
    } else {
        const std::array parts{&Color::r, &Color::g, &Color::b, &Color::a};
        for (int i = 0; i < 4; ++i)
            piece.channels[i] = overW([&](const Vertex& v) { return v.color.*parts[i] * light.*parts[i]; });
    }
    // A triangle of one colour with neither texture nor stencil needs only its depth, so the rest
    // is left at its defaults. Uneven colours need inverseW even without a texture, as Shade()
    // divides by it.
    if (texture || stencil || !piece.evenColor) {
        piece.inverseW = overW([](const Vertex&) { return 1; });
        piece.uv[0] = overW([](const Vertex& v) { return v.uv.x; });
        piece.uv[1] = overW([](const Vertex& v) { return v.uv.y; });
        piece.inStencil[0] = overW([](const Vertex& v) { return v.inStencil.x; });
        piece.inStencil[1] = overW([](const Vertex& v) { return v.inStencil.y; });
    }
    Add(piece, plane.PixelCount());
}

void Rasterizer::AddUpright(const Vertex& corner, const Vertex& opposite) {
    const auto [leftmost, rightmost] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.x < b.x; });
    const auto [lowest, highest] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.y < b.y; });
    // Both edges are rounded by the same function, so rectangles that share an edge neither
    // overlap nor leave a gap. A rectangle without width or height ends up empty and returns
    // before the divisions below.
    ClipArea::Pixels place{
        FirstFrom(leftmost.x, bounds.left, bounds.right), FirstFrom(rightmost.x, bounds.left, bounds.right),
        FirstFrom(lowest.y, bounds.bottom, bounds.top), FirstFrom(highest.y, bounds.bottom, bounds.top)};
    if (place.IsEmpty()) return;

    const double perX = (rightmost.uv.x - leftmost.uv.x) / (rightmost.x - leftmost.x);
    const double perY = (highest.uv.y - lowest.uv.y) / (highest.y - lowest.y);
    // Made for a flat rectangle without perspective: one depth, and texture coordinates that are
    // linear in x and y. From column 10 with u 0 to column 30 with u 1, perX is 0.05 and atOrigin
    // -0.5.
    Piece rectangle{.depth = {.atOrigin = corner.depth},
                    .uv = {{.atOrigin = leftmost.uv.x - perX * leftmost.x, .perX = perX},
                           {.atOrigin = lowest.uv.y - perY * lowest.y, .perY = perY}},
                    .evenColor = corner.color,
                    .evenWord = Tinted(OpaqueWhite, corner.color),
                    .area = place};
    if (texture) LeaveOutTransparent(rectangle);
    Add(rectangle, double(place.right - place.left) * (place.top - place.bottom));
}

// Many pictures of figures are as large as the screen, and mostly empty.
void Rasterizer::LeaveOutTransparent(Piece& rectangle) const {
    const Rect visible = surface.texture->VisiblePart();
    const Vec2 size{float(surface.texture->Width()), float(surface.texture->Height())};
    // Leaving pixels out is right only where alpha 0 changes nothing. A repeating texture could
    // show its visible part again elsewhere in the rectangle, and one that is visible all over has
    // nothing to cut.
    if (!surface.IsBlendedOver() || surface.texture->wrap == TextureWrap::Repeat || visible.Size() == size) return;
    if (visible.width == 0) {
        rectangle.area = {};
        return;
    }

    // Texels are smoothed with their neighbours, and those at the edge go on outside the texture.
    constexpr double Endless = std::numeric_limits<double>::infinity();
    const auto cut = [](double first, double end, double texels, const Gradient& uv, double perPixel, int& least,
                        int& most) {
        // Solves the gradient for the pixel at a texel. With 40 texels, visible up to 10, and u
        // from -1 in steps of 0.05, the far end is (11 / 40 + 1) / 0.05 = 25.5, so columns well
        // beyond that go. Mirrored coordinates swap the two ends, hence the min and max. A
        // perPixel of 0 divides to infinities, whose signs keep the whole range or none.
        const double one = ((first > 0 ? first - 1 : -Endless) / texels - uv.atOrigin) / perPixel;
        const double other = ((end < texels ? end + 1 : Endless) / texels - uv.atOrigin) / perPixel;
        const int start = FirstFrom(std::min(one, other), least, most);
        most = FirstFrom(std::max(one, other), least, most);
        least = start;
    };
    auto& [left, right, bottom, top] = rectangle.area;
    cut(visible.xMin, visible.XMax(), size.x, rectangle.uv[0], rectangle.uv[0].perX, left, right);
    cut(visible.yMin, visible.YMax(), size.y, rectangle.uv[1], rectangle.uv[1].perY, bottom, top);
}

class Rasterizer::Brush {
  public:
    explicit Brush(const Rasterizer& shapes)
        : canvas(shapes.canvas), clip(shapes.clip), surface(shapes.surface), texture(shapes.texture),
          stencil(shapes.stencil), isSolid(shapes.isSolid) {}

    void FillTriangle(const Piece& triangle, int firstRow, int endRow);
    void FillUpright(const Piece& rectangle, int firstRow, int endRow);

  private:
    static constexpr int MaxRunPixels = 256;

    // Pixels of one row; at most MaxRunPixels where they go through `shaded`.
    struct Run {
        int x;
        int y;
        int length;
    };

    WIDE_LOOPS void WritePlain(const Piece& piece, Run run);
    WIDE_LOOPS void Shade(const Piece& piece, Run run);
    WIDE_LOOPS void SampleTexture(const Piece& piece, Run run);
    void ApplyStencil(const Piece& piece, Run run);
    WIDE_LOOPS void Tint(const Word* colors, Color tint, int length);
    WIDE_LOOPS void MakeGrey(int length);
    WIDE_LOOPS void Write(const Piece& piece, Run run, const Word* __restrict colors);

    const RenderTexture::Canvas& canvas;
    const ClipArea& clip;
    const Painter::Surface& surface;
    const std::optional<Sampler>& texture;
    const std::optional<Sampler>& stencil;
    const bool isSolid;
    // Its length is a multiple of eight, so loops that round a run up to whole groups of eight
    // stay inside.
    std::uint32_t shaded[MaxRunPixels]; // the colours of the current run
};

void Rasterizer::Fill(int first, int end) const {
    Brush brush(*this);
    for (const Piece& piece : pieces) {
        // A piece can reach over several ranges of rows; each call paints just its share.
        const int from = std::max(first, piece.area.bottom);
        const int to = std::min(end, piece.area.top);
        if (from >= to) continue;
        if (piece.outline)
            brush.FillTriangle(piece, from, to);
        else
            brush.FillUpright(piece, from, to);
    }
}

void Rasterizer::Brush::FillTriangle(const Piece& triangle, int firstRow, int endRow) {
    // Plain rows go to WritePlain() in one piece, as they don't pass through the buffer and its
    // limit.
    const bool isPlain = triangle.evenColor && isSolid;
    for (int y = firstRow; y < endRow; ++y) {
        auto [begin, end] = triangle.outline->ColumnsIn(y);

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

// Neither slanted clip edges nor a stencil are looked at here, so shapes that need them have to
// come as triangles with an outline.
void Rasterizer::Brush::FillUpright(const Piece& rectangle, int firstRow, int endRow) {
    const int left = rectangle.area.left;
    const int width = rectangle.area.right - left;
    const Color tint = *rectangle.evenColor;
    const bool isChanged = tint != Color::White || surface.grey > 0;
    const int longestRun = std::min(width, MaxRunPixels);
    // Without a texture this one run of colour serves all rows. With one, a tint or grey
    // overwrites it run by run, and unchanged colours go straight from the picture to Write().
    std::fill_n(shaded, longestRun, rectangle.evenWord);
    if (surface.grey > 0) MakeGrey(longestRun);

    static thread_local StretchedPicture picture; // keeps its memory
    if (texture) picture.Show(*texture, rectangle.uv[0].AtPixel(left, 0), rectangle.uv[0].perX, width);

    for (int y = firstRow; y < endRow; ++y) {
        if (isSolid) {
            WritePlain(rectangle, {left, y, width});
            continue;
        }
        const Word* const colors = texture ? picture.Row(rectangle.uv[1].AtPixel(0, y)) : nullptr;
        for (int start = 0; start < width; start += MaxRunPixels) {
            const Run run{left + start, y, std::min(width - start, MaxRunPixels)};
            if (colors && isChanged) Tint(colors + start, tint, run.length);
            if (colors && surface.grey > 0) MakeGrey(run.length);
            Write(rectangle, run, colors && !isChanged ? colors + start : shaded);
        }
    }
}

// The most common case by far: solid, and of one colour.
WIDE_LOOPS void Rasterizer::Brush::WritePlain(const Piece& piece, Run run) {
    const std::size_t first = std::size_t(run.y) * canvas.width + run.x;
    Word* __restrict const pixels = reinterpret_cast<Word*>(canvas.pixels.data() + first);
    float* __restrict const depths = canvas.depth.data() + first;
    const Ramp depth(piece.depth, run.x, run.y);
    // A solid surface covers fully, whatever the alpha of its colour.
    const std::uint32_t color = piece.evenWord | Opaque;
    for (int i = 0; i < run.length; ++i) {
        const float before = depths[i];
        const std::uint32_t under = pixels[i];
        // Both outcomes are written, the old value again where the shape is hidden, so the loop
        // has no branches and can handle several pixels at once. At equal depth the later shape
        // wins.
        pixels[i] = depth[i] <= before ? color : under;
        depths[i] = depth[i] <= before ? depth[i] : before;
    }
}

WIDE_LOOPS void Rasterizer::Brush::Shade(const Piece& piece, Run run) {
    if (texture)
        SampleTexture(piece, run);
    else
        std::fill_n(shaded, run.length, piece.evenColor ? piece.evenWord : OpaqueWhite);

    if (!piece.evenColor) {
        // The channels were stored times inverseW, so they are divided by it here. They multiply
        // the texture's colour, or white where there is none.
        const Ramp inverseW(piece.inverseW, run.x, run.y);
        const auto channel = [&](int index) { return Ramp(piece.channels[index], run.x, run.y); };
        const Ramp r = channel(0), g = channel(1), b = channel(2), a = channel(3);
        for (int i = 0; i < run.length; ++i)
            shaded[i] = Tinted(shaded[i], Color{r[i], g[i], b[i], a[i]} * (1 / inverseW[i]));
    } else if (texture && *piece.evenColor != Color::White) {
        Tint(shaded, *piece.evenColor, run.length);
    }
    if (surface.grey > 0) MakeGrey(run.length);
}

WIDE_LOOPS void Rasterizer::Brush::MakeGrey(int length) {
    const auto share = static_cast<std::uint32_t>(surface.grey * 256);
    for (int i = 0; i < length; ++i) {
        const std::uint32_t color = shaded[i];
        // The weights 77, 150 and 29 add up to 256, so white stays at 255 after the shift; pure
        // red gives 76. The multiplication below copies the result into three channels, and alpha
        // is kept.
        const std::uint32_t brightness =
            ((color & 0xFF) * 77 + (color >> 8 & 0xFF) * 150 + (color >> 16 & 0xFF) * 29) >> 8;
        shaded[i] = Mix(color, (color & Opaque) | brightness * 0x010101, share);
    }
}

WIDE_LOOPS void Rasterizer::Brush::Tint(const Word* colors, Color tint, int length) {
    if (!Blocks::Tint::CanApply(tint)) {
        for (int i = 0; i < length; ++i) shaded[i] = Tinted(colors[i], tint);
        return;
    }

    const Blocks::Tint factors(tint);
    const auto tintBlock = [&](int first, std::size_t bytes) __attribute__((always_inline)) {
        // A last, shorter block reads only the bytes that exist, since the source may be a
        // picture's row that ends there. The source may also be the shaded buffer itself: each
        // block is read before its place is overwritten.
        Blocks::Words block{};
        std::memcpy(&block, colors + first, bytes);
        factors.Apply(block);
        std::memcpy(shaded + first, &block, sizeof block);
    };
    int i = 0;
    for (; i + Blocks::Pixels <= length; i += Blocks::Pixels) tintBlock(i, sizeof(Blocks::Words));
    if (i < length) tintBlock(i, (length - i) * sizeof(Word)); // `shaded` has room for a whole block
}

WIDE_LOOPS void Rasterizer::Brush::SampleTexture(const Piece& piece, Run run) {
    const Ramp inverseW(piece.inverseW, run.x, run.y);
    const Ramp u(piece.uv[0], run.x, run.y);
    const Ramp v(piece.uv[1], run.x, run.y);
    const Sampler sampler = *texture; // a local copy stays in registers
    if (!sampler.IsSmooth()) {
        for (int i = 0; i < run.length; ++i) shaded[i] = sampler.At(u[i] / inverseW[i], v[i] / inverseW[i]);
        return;
    }

    // `shaded` has room for the pixels that fill the last eight up.
    const int length = (run.length + 7) & ~7;
    // The wrap mode is chosen once outside the loop, not at each pixel. A run of 13 gives 16
    // colours here, of which Write() uses the first 13.
    const auto sampleAll = [&](auto colorAt) __attribute__((always_inline)) {
#pragma clang loop vectorize(assume_safety) vectorize_width(8) interleave_count(1)
        for (int i = 0; i < length; ++i) {
            const float w = 1 / inverseW[i];
            shaded[i] = colorAt(u[i] * w, v[i] * w);
        }
    };
    if (sampler.Repeats())
        sampleAll([&](float x, float y) __attribute__((always_inline)) { return sampler.AtSmooth<true>(x, y); });
    else
        sampleAll([&](float x, float y) __attribute__((always_inline)) { return sampler.AtSmooth<false>(x, y); });
}

void Rasterizer::Brush::ApplyStencil(const Piece& piece, Run run) {
    const Ramp inverseW(piece.inverseW, run.x, run.y);
    const Ramp x(piece.inStencil[0], run.x, run.y);
    const Ramp y(piece.inStencil[1], run.x, run.y);
    const Rect& part = surface.stencil->part;
    for (int i = 0; i < run.length; ++i) {
        const Vec2 place = Vec2{x[i], y[i]} / inverseW[i];
        std::uint32_t share = 0;
        // Corners of the stencil's place are at 0 and 1. Outside it the share stays 0, which makes
        // the pixel fully transparent.
        if (place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1) {
            const Vec2 uv = part.Min() + part.Size() * place;
            share = stencil->At(uv.x, uv.y) >> (surface.stencil->channel & 3) * 8 & 0xFF;
        }
        // Only alpha is scaled: 200 with a share of 128 becomes 100. Colours stay, as blending
        // multiplies them by alpha later.
        shaded[i] = (shaded[i] & ~Opaque) | AlphaOf(shaded[i]) * share / 255 << 24;
    }
}

WIDE_LOOPS void Rasterizer::Brush::Write(const Piece& piece, Run run, const Word* __restrict colors) {
    const std::size_t first = std::size_t(run.y) * canvas.width + run.x;
    Word* __restrict const pixels = reinterpret_cast<Word*>(&canvas.pixels[first]);
    float* __restrict const depths = surface.testsDepth && !canvas.depth.empty() ? &canvas.depth[first] : nullptr;
    const Ramp depth(piece.depth, run.x, run.y);
    // Opaque and copied surfaces ignore alpha when they combine, so pixels that the stencil set to
    // 0 have to be left out by this limit. Cut-out surfaces need at least 128, about half.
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
        // Without depths to compare, only what lies beyond a depth of 1 is left out.
        if (depths)
            writeWhere([&](int i) { return depth[i] <= depths[i]; }, combine);
        else
            writeWhere([&](int i) { return depth[i] <= 1; }, combine);
    };

    // The order matters: painting into one channel goes before copying, and both go before the
    // question of transparency.
    if (surface.onlyChannel >= 0) {
        write([&](auto over, auto under) { return RaiseChannel(under, surface.onlyChannel, AlphaOf(over)); });
    } else if (surface.isCopied) {
        write([](auto over, auto) { return over; });
    } else if (!surface.isTransparent) {
        write([](auto over, auto) { return over | Opaque; });
        // Depths follow in a loop of their own, because the colours above are chosen by the old
        // ones. Cut-out pixels leave no depth, so things behind the holes can still be painted.
        // The other branches don't change depths.
        for (int i = 0; depths && i < run.length; ++i)
            if (AlphaOf(colors[i]) >= minAlpha) depths[i] = std::min(depth[i], depths[i]);
    } else if (surface.source == BlendFactor::SourceAlpha && surface.target == BlendFactor::OneMinusSourceAlpha) {
        write([](auto over, auto under) { return BlendOver(over, under); });
    } else {
        write([&](auto over, auto under) { return BlendBy(surface, over, under); });
    }
}
} // namespace Engine
