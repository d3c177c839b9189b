#include "engine/paint/FlatMesh.h"
#include <algorithm>
#include <array>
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
      testsDepth(look.testsDepth && !target.depth.empty()), bounds(clip.PixelsOn(target.width, target.height)),
      pieces([]() -> auto& {
          static std::vector<Piece> kept;
          kept.clear();
          return kept;
      }()) {
    if (surface.stencil) stencil.emplace(*surface.stencil->texture);
}

void FlatMesh::Add(const Rasterizer::Vertex& a, const Rasterizer::Vertex& b, const Rasterizer::Vertex& c) {
    std::array corners{&a, &b, &c};
    std::ranges::sort(corners, {}, [](const auto* corner) { return corner->y; });
    const auto [low, middle, high] = corners;
    const auto rowFrom = [&](double y) { return FirstFrom(y, bounds.bottom, bounds.top); };
    const Plane plane(a, b, c);
    pieces.push_back({.u = plane.GradientOf([](const auto& corner) { return corner.uv.x; }),
                      .v = plane.GradientOf([](const auto& corner) { return corner.uv.y; }),
                      .depth = plane.GradientOf([](const auto& corner) { return corner.depth; }),
                      .stencilX = plane.GradientOf([](const auto& corner) { return corner.inStencil.x; }),
                      .stencilY = plane.GradientOf([](const auto& corner) { return corner.inStencil.y; }),
                      .longEdge = Edge::Between(*low, *high),
                      .lowerEdge = Edge::Between(*low, *middle),
                      .upperEdge = Edge::Between(*middle, *high),
                      .firstRow = rowFrom(low->y),
                      .middleRow = rowFrom(middle->y),
                      .endRow = rowFrom(high->y)});
    pixelCount += plane.PixelCount();
}

void FlatMesh::Paint() {
    const auto fill = [this](int firstRow, int endRow) {
        for (const Piece& piece : pieces)
            if (piece.firstRow < endRow && piece.endRow > firstRow)
                Fill(piece, std::max(piece.firstRow, firstRow), std::min(piece.endRow, endRow));
    };
    if (pieces.empty()) return;
    const int firstRow = std::ranges::min(pieces, {}, &Piece::firstRow).firstRow;
    const int endRow = std::ranges::max(pieces, {}, &Piece::endRow).endRow;
    constexpr double Effort = 4; // of a pixel, beside one of a large picture
    if (pixelCount * Effort < MinSharedPixels)
        fill(firstRow, endRow);
    else if (firstRow < endRow)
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
        const double one = piece.longEdge.At(y + 0.5);
        const double other = (y < piece.middleRow ? piece.lowerEdge : piece.upperEdge).At(y + 0.5);
        const int end = FirstFrom(std::max(one, other), bounds.left, bounds.right);
        for (int begin = FirstFrom(std::min(one, other), bounds.left, bounds.right); begin < end;
             begin += BlockPixels) {
            const int x = std::min(begin, canvas.width - BlockPixels);
            const Ramp u(piece.u, x, y), v(piece.v, x, y), depth(piece.depth, x, y);
            std::uint32_t colors[BlockPixels];
            BLOCK_LOOP
            for (int i = 0; i < BlockPixels; ++i) colors[i] = texture.At(u[i], v[i]);
            if (isTinted)
                for (std::uint32_t& color : colors) color = Tinted(color, tint);
            if (stencil) ApplyStencil(piece, x, y, colors);

            const std::size_t first = std::size_t(y) * canvas.width + x;
            Word* const pixels = reinterpret_cast<Word*>(&canvas.pixels[first]);
            const float* const depths = testsDepth ? &canvas.depth[first] : Farthest;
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
