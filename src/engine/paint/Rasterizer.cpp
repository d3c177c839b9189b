#include "engine/paint/Rasterizer.h"
#include "engine/io/Worker.h"
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <latch>
#include <thread>

namespace Engine {
using namespace PixelWords;

namespace {
constexpr double MinSharedPixels = 20'000; // of a textured triangle that is worth waking other threads
constexpr int BandRows = 16;
constexpr unsigned MaxThreads = 8;

std::uint32_t WordOf(Color32 color) { return std::bit_cast<std::uint32_t>(color); }

Color ColorOf(std::uint32_t word) { return std::bit_cast<Color32>(word); }

std::uint32_t BlendOver(std::uint32_t over, std::uint32_t under) {
    return Mix(under, over | Opaque, AlphaOf(over) + (over >> 31));
}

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

// Several shapes make one mask, so the strongest counts.
std::uint32_t RaiseChannel(std::uint32_t word, int channel, std::uint32_t value) {
    const int shift = (channel & 3) * 8;
    return (word & ~(0xFFu << shift)) | std::max(word >> shift & 0xFF, value) << shift;
}

// A value that changes linearly over the screen.
struct Gradient {
    double atOrigin = 0;
    double perX = 0;
    double perY = 0;

    double AtPixel(int x, int y) const { return atOrigin + perX * (x + 0.5) + perY * (y + 0.5); }

    float At(int x, int y) const { return static_cast<float>(AtPixel(x, y)); }
};

// A gradient along one row.
struct Ramp {
    float start;
    float step;

    Ramp(const Gradient& gradient, int x, int y) : start(gradient.At(x, y)), step(static_cast<float>(gradient.perX)) {}

    float operator[](int i) const { return start + step * static_cast<float>(i); }
};

// The x of an edge at each height. Both triangles of an edge take it from its lower end, and so get the same numbers.
struct Edge {
    double x;
    double y;
    double slope;

    static Edge Between(const Rasterizer::Vertex& low, const Rasterizer::Vertex& high) {
        return {low.x, low.y, (high.x - low.x) / (high.y - low.y)};
    }

    double At(double height) const { return x + (height - y) * slope; }
};

// Returns the first pixel whose centre lies at or behind a position, held within limits.
int FirstFrom(double position, int least, int most) {
    const double start = position - 0.5;
    if (!(start > least)) return least;
    if (start >= most) return most;
    const int whole = static_cast<int>(start);
    return whole + (whole < start);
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

    Edge longEdge{};
    Edge lowerEdge{};
    Edge upperEdge{};
    int middleRow = 0; // the first one of the upper edge
};

Rasterizer::Rasterizer(const RenderTexture::Canvas& target, const ClipArea& area, const Painter::Surface& look)
    : canvas(target), clip(area), surface(look), left(Clamp(Round(area.Bounds().xMin), 0, target.width)),
      right(Clamp(Round(area.Bounds().XMax()), left, target.width)),
      bottom(Clamp(Round(area.Bounds().yMin), 0, target.height)),
      top(Clamp(Round(area.Bounds().YMax()), bottom, target.height)) {
    if (surface.texture) texture.emplace(*surface.texture);
    if (surface.stencil && surface.stencil->texture) stencil.emplace(*surface.stencil->texture);
}

bool Rasterizer::IsSolid() const {
    return !texture && !stencil && !surface.isTransparent && !surface.isCutOut && surface.onlyChannel < 0 &&
           surface.grey == 0 && surface.testsDepth && !canvas.depth.empty();
}

bool Rasterizer::MayCoverPixels(const Vertex& a, const Vertex& b, const Vertex& c) const {
    return FirstFrom(std::min({a.y, b.y, c.y}), bottom, top) < FirstFrom(std::max({a.y, b.y, c.y}), bottom, top) &&
           FirstFrom(std::min({a.x, b.x, c.x}), left, right) < FirstFrom(std::max({a.x, b.x, c.x}), left, right);
}

void Rasterizer::Fill(const Vertex& a, const Vertex& b, const Vertex& c, Color light) {
    std::array corners{&a, &b, &c};
    if (corners[0]->y > corners[1]->y) std::swap(corners[0], corners[1]);
    if (corners[1]->y > corners[2]->y) std::swap(corners[1], corners[2]);
    if (corners[0]->y > corners[1]->y) std::swap(corners[0], corners[1]);
    const auto [low, middle, high] = corners;
    const int firstRow = FirstFrom(low->y, bottom, top);
    const int endRow = FirstFrom(high->y, bottom, top);
    if (firstRow >= endRow) return;

    const double inverseArea = 1 / ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x));
    const auto gradientOf = [&](auto valueAt) {
        const double base = valueAt(a);
        const double toB = valueAt(b) - base;
        const double toC = valueAt(c) - base;
        const double perX = (toB * (c.y - a.y) - toC * (b.y - a.y)) * inverseArea;
        const double perY = (toC * (b.x - a.x) - toB * (c.x - a.x)) * inverseArea;
        return Gradient{base - perX * a.x - perY * a.y, perX, perY};
    };
    const auto overW = [&](auto valueAt) {
        return gradientOf([&](const Vertex& v) { return double(valueAt(v)) * v.inverseW; });
    };

    Triangle triangle{.depth = gradientOf([](const Vertex& v) { return v.depth; })};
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

    triangle.longEdge = Edge::Between(*low, *high);
    triangle.lowerEdge = Edge::Between(*low, *middle);
    triangle.upperEdge = Edge::Between(*middle, *high);
    triangle.middleRow = FirstFrom(middle->y, bottom, top);

    const double pixelCount = std::min(0.5 / std::abs(inverseArea), double(endRow - firstRow) * (right - left));
    const auto fill = [&](Rasterizer& filler, int first, int end) { filler.FillRows(triangle, first, end); };
    if (!texture || pixelCount < MinSharedPixels)
        fill(*this, firstRow, endRow);
    else
        FillInParallel(fill, firstRow, endRow);
}

void Rasterizer::FillUpright(const Vertex& corner, const Vertex& opposite) {
    const auto [leftmost, rightmost] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.x < b.x; });
    const auto [lowest, highest] = std::minmax(corner, opposite, [](auto& a, auto& b) { return a.y < b.y; });
    const int firstRow = FirstFrom(lowest.y, bottom, top);
    const int endRow = FirstFrom(highest.y, bottom, top);
    const int firstColumn = FirstFrom(leftmost.x, left, right);
    const int endColumn = FirstFrom(rightmost.x, left, right);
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
    const auto fill = [&](Rasterizer& filler, int first, int end) {
        filler.FillUprightRows(rectangle, columns, places ? &*places : nullptr, first, end);
    };
    if (!texture || double(endRow - firstRow) * columns.length < MinSharedPixels)
        fill(*this, firstRow, endRow);
    else
        FillInParallel(fill, firstRow, endRow);
}

// Each thread takes bands of rows until none is left, so that a thread that starts late holds up nobody.
template <class Fill>
void Rasterizer::FillInParallel(const Fill& fill, int firstRow, int endRow) {
    struct Progress {
        std::atomic<int> nextRow;
        std::latch rowsLeft;
    };

    const std::shared_ptr<Progress> progress(new Progress{firstRow, std::latch(endRow - firstRow)});
    const auto work = [this, &fill, progress, endRow] { // touches `this` only while rows are left
        for (int row; (row = progress->nextRow.fetch_add(BandRows)) < endRow;) {
            const int end = std::min(row + BandRows, endRow);
            Rasterizer filler(*this);
            fill(filler, row, end);
            progress->rowsLeft.count_down(end - row);
        }
    };
    static const unsigned helpers = std::clamp(std::thread::hardware_concurrency(), 1u, MaxThreads) - 1;
    for (unsigned i = 0; i < helpers; ++i) Worker::Run(work);
    work();
    progress->rowsLeft.wait();
}

void Rasterizer::FillRows(const Triangle& triangle, int firstRow, int endRow) {
    const bool isPlain = triangle.evenColor && IsSolid();
    for (int y = firstRow; y < endRow; ++y) {
        const double one = triangle.longEdge.At(y + 0.5);
        const double other = (y < triangle.middleRow ? triangle.lowerEdge : triangle.upperEdge).At(y + 0.5);
        int begin = FirstFrom(std::min(one, other), left, right);
        int end = FirstFrom(std::max(one, other), left, right);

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
