#include "engine/paint/FlatMesh.h"
#include <algorithm>
#include <cmath>
#include <cstring>

namespace Engine {
using namespace PixelWords;
using namespace Rows;

namespace {
constexpr int BlockPixels = 8;
constexpr float Farthest[BlockPixels]{1, 1, 1, 1, 1, 1, 1, 1};

// The compiler would otherwise take these short loops apart.
#define BLOCK_LOOP _Pragma("clang loop vectorize(assume_safety) vectorize_width(8) interleave_count(1) unroll(disable)")
} // namespace

bool FlatMesh::CanPaint(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface) {
    const auto isUsual = [](const Ref<Texture>& texture) { return texture && Sampler(*texture).IsUsual(); };
    const bool isBlended = surface.isTransparent && !surface.isCopied && surface.source == BlendFactor::SourceAlpha &&
                           surface.target == BlendFactor::OneMinusSourceAlpha;
    return isUsual(surface.texture) && (!surface.stencil || isUsual(surface.stencil->texture)) &&
           (isBlended || surface.onlyChannel >= 0) && !surface.isCutOut && !surface.isLit && surface.grey == 0 &&
           clip.IsUpright() && canvas.width >= BlockPixels;
}

FlatMesh::FlatMesh(const RenderTexture::Canvas& target, const ClipArea& clip, const Painter::Surface& look, Color color)
    : canvas(target), surface(look), picture(*look.texture), tint(color),
      testsDepth(look.testsDepth && !target.depth.empty()), bounds(clip.PixelsOn(target.width, target.height)) {
    pieces.clear();
    if (surface.stencil) stencil.emplace(*surface.stencil->texture);
}

void FlatMesh::Add(const Rasterizer::Vertex& a, const Rasterizer::Vertex& b, const Rasterizer::Vertex& c) {
    const Plane plane(a, b, c);
    pieces.push_back({.u = plane.GradientOf([](const auto& corner) { return corner.uv.x; }),
                      .v = plane.GradientOf([](const auto& corner) { return corner.uv.y; }),
                      .depth = plane.GradientOf([](const auto& corner) { return corner.depth; }),
                      .stencilX = plane.GradientOf([](const auto& corner) { return corner.inStencil.x; }),
                      .stencilY = plane.GradientOf([](const auto& corner) { return corner.inStencil.y; }),
                      .outline = Outline(a, b, c, bounds)});
    pixelCount += plane.PixelCount();
}

void FlatMesh::Paint() {
    const auto fill = [this](int firstRow, int endRow) {
        for (const Piece& piece : pieces) {
            const int first = std::max(piece.outline.FirstRow(), firstRow);
            const int end = std::min(piece.outline.EndRow(), endRow);
            if (first < end) Fill(piece, first, end);
        }
    };
    int firstRow = bounds.top, endRow = bounds.bottom;
    for (const Piece& piece : pieces) {
        firstRow = std::min(firstRow, piece.outline.FirstRow());
        endRow = std::max(endRow, piece.outline.EndRow());
    }
    if (firstRow >= endRow) return;

    constexpr double Effort = 4; // of a pixel, beside one of a large picture
    if (pixelCount * Effort < MinSharedPixels)
        fill(firstRow, endRow);
    else
        Share(firstRow, endRow, pixelCount * Effort, fill);
}

inline void FlatMesh::ApplyStencil(const Piece& piece, int x, int y, std::uint32_t* colors) const {
    const Sampler mask = *stencil;
    if (!mask.IsUsual()) return; // never so; it lets the compiler drop branches
    const Rect part = surface.stencil->part;
    const int shift = (surface.stencil->channel & 3) * 8;
    const Ramp across(piece.stencilX, x, y), up(piece.stencilY, x, y);
    BLOCK_LOOP
    for (int i = 0; i < BlockPixels; ++i) {
        const float column = across[i], row = up[i];
        const std::uint32_t sample = mask.At(part.xMin + part.width * column, part.yMin + part.height * row);
        const bool isInside = (column >= 0) & (column <= 1) & (row >= 0) & (row <= 1);
        const std::uint32_t share = isInside ? sample >> shift & 0xFF : 0;
        colors[i] = (colors[i] & ~Opaque) | AlphaOf(colors[i]) * share / 255 << 24;
    }
}

// Blocks may cover neighbours of the row's pixels, which keep their colours. They never reach into another row, which
// may belong to another thread.
WIDE_LOOPS void FlatMesh::Fill(const Piece& piece, int firstRow, int endRow) const {
    const Sampler texture = picture; // a local copy stays in registers
    if (!texture.IsUsual()) return;  // never so; it lets the compiler drop branches
    const int channel = surface.onlyChannel;
    const bool isTinted = tint != Color::White;
    for (int y = firstRow; y < endRow; ++y) {
        const auto [first, end] = piece.outline.ColumnsIn(y);
        for (int begin = first; begin < end; begin += BlockPixels) {
            const int x = std::min(begin, canvas.width - BlockPixels);
            const Ramp u(piece.u, x, y), v(piece.v, x, y), depth(piece.depth, x, y);
            std::uint32_t colors[BlockPixels];
            BLOCK_LOOP
            for (int i = 0; i < BlockPixels; ++i) colors[i] = texture.At(u[i], v[i]);
            if (isTinted)
                for (std::uint32_t& color : colors) color = Tinted(color, tint);
            if (stencil) ApplyStencil(piece, x, y, colors);

            const std::size_t place = std::size_t(y) * canvas.width + x;
            Word* const pixels = reinterpret_cast<Word*>(&canvas.pixels[place]);
            const float* const depths = testsDepth ? &canvas.depth[place] : Farthest;
            std::uint32_t blended[BlockPixels];
            const auto blend = [&](auto over) __attribute__((always_inline)) {
                BLOCK_LOOP
                for (int i = 0; i < BlockPixels; ++i) {
                    const std::uint32_t under = pixels[i];
                    const bool shows = (x + i >= begin) & (x + i < end) & (depth[i] <= depths[i]);
                    blended[i] = shows ? over(colors[i], under) : under;
                }
            };
            if (channel < 0)
                blend([](auto color, auto under) __attribute__((always_inline)) { return BlendOver(color, under); });
            else
                blend([channel](auto color, auto under)
                          __attribute__((always_inline)) { return RaiseChannel(under, channel, AlphaOf(color)); });
            std::memcpy(pixels, blended, sizeof blended);
        }
    }
}
} // namespace Engine
