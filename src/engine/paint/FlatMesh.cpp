/*
 * Paints a mesh of a single colour in blocks of neighbouring pixels. Corners are added first, then
 * the triangles that refer to them by index, and each triangle enlarges the area and the effort
 * that the queue sees. Filling happens later and changes nothing in the mesh: for the rows it is
 * given, it works out how the values run over each triangle, then samples, tints, masks and mixes
 * block by block.
 */
#include "engine/paint/FlatMesh.h"
#include <algorithm>

namespace Engine {
using namespace Blocks;

namespace {
constexpr double EffortOfPixel = 4; // beside one of a large picture

// Where the values of a piece stand.
enum Varying { PictureX, PictureY, StencilX, StencilY, Depth };

// Sets the values of eight neighbours, of which `start` has those of the first.
BLOCK_WORK void ValuesAcross(const Floats& start, const Floats& perX, Varying value, Floats& values) {
    values = start[value] + perX[value] * Steps;
}

// Keeps the greater of the old and the new value, so overlapping shapes don't add up in a mask: 90
// painted over 200 leaves 200. The other three channels stay as they are.
BLOCK_WORK void RaiseChannel(Words& words, int channel, const Words& values) {
    const int shift = (channel & 3) * 8;
    const Words before = words >> shift & 0xFF;
    words = (words & ~(0xFFu << shift)) | (before > values ? before : values) << shift;
}
} // namespace

// The conditions match what FillPiece can do. It knows no slanted edges, light or grey, and it
// moves the last block of a row back to `width - Blocks::Pixels`, which would be negative on a
// narrower canvas.
bool FlatMesh::CanPaint(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface) {
    const auto canShow = [](const Ref<Texture>& texture) { return texture && Picture::CanShow(*texture); };
    return canShow(surface.texture) && (!surface.stencil || canShow(surface.stencil->texture)) &&
           (surface.IsBlendedOver() || surface.onlyChannel >= 0) && !surface.isCutOut && !surface.isLit &&
           surface.grey == 0 && clip.IsUpright() && canvas.width >= Blocks::Pixels;
}

FlatMesh::FlatMesh(const RenderTexture::Canvas& target, const ClipArea& clip, const Painter::Surface& look, Color color)
    : canvas(target), surface(look), picture(*look.texture), tint(color), isTinted(color != Color::White),
      testsDepth(look.testsDepth && !target.depth.empty()), bounds(clip.PixelsOn(target.width, target.height)) {
    if (!surface.stencil) return;
    stencil.emplace(*surface.stencil->texture);
    const Rect& part = surface.stencil->part;
    // Converted once to the units in which the stencil is sampled, so that ApplyStencil can
    // compare places directly.
    stencilMin = {stencil->PlaceX(part.xMin), stencil->PlaceY(part.yMin)};
    stencilMax = {stencil->PlaceX(part.XMax()), stencil->PlaceY(part.YMax())};
}

void FlatMesh::AddTriangle(int a, int b, int c) {
    const ClipArea::Pixels around = Rows::AreaAround(corners[a], corners[b], corners[c], bounds);
    if (around.IsEmpty()) return;

    area.Include(around);
    // A triangle covers about half of the box around it. A box of 10 by 6 pixels adds 4 / 2 * 10 *
    // 6 = 120.
    effort += EffortOfPixel / 2 * (around.right - around.left) * (around.top - around.bottom);
    triangles.push_back({{a, b, c}, around});
}

void FlatMesh::Fill(int first, int end) const {
    // Triangles are painted in the order in which they were added, which matters where blended
    // ones overlap. One that spans rows 10 to 30 fills only 16 to 24 if those are asked for.
    for (const Triangle& triangle : triangles) {
        const int from = std::max(triangle.area.bottom, first);
        const int to = std::min(triangle.area.top, end);
        if (from < to) FillPiece(PieceOf(triangle), from, to);
    }
}

FlatMesh::Piece FlatMesh::PieceOf(const Triangle& triangle) const {
    const auto [indexOfA, indexOfB, indexOfC] = triangle.corners;
    const Rasterizer::Vertex& a = corners[indexOfA];
    const Rasterizer::Vertex& b = corners[indexOfB];
    const Rasterizer::Vertex& c = corners[indexOfC];
    Piece piece{
        .startX = triangle.area.left, .startY = triangle.area.bottom, .outline = Rows::Outline(a, b, c, bounds)};
    const Rows::Plane plane(a, b, c);
    const auto set = [&](Varying value, const auto& valueAt) {
        const Rows::Gradient gradient = plane.GradientOf(valueAt);
        // Values start at the lower left pixel of the triangle's own area, so FillPiece must count
        // its steps from `startX` and `startY`, not from the canvas's corner.
        piece.start[value] = gradient.At(piece.startX, piece.startY);
        piece.perX[value] = static_cast<float>(gradient.perX);
        piece.perY[value] = static_cast<float>(gradient.perY);
    };
    set(PictureX, [&](const auto& corner) { return picture.PlaceX(corner.uv.x); });
    set(PictureY, [&](const auto& corner) { return picture.PlaceY(corner.uv.y); });
    set(Depth, [](const auto& corner) { return corner.depth; });
    // Without a stencil its two values stay unset by any gradient, and FillPiece doesn't look them
    // up.
    if (!stencil) return piece;

    const Rect& part = surface.stencil->part;
    set(StencilX, [&](const auto& corner) { return stencil->PlaceX(part.xMin + part.width * corner.inStencil.x); });
    set(StencilY, [&](const auto& corner) { return stencil->PlaceY(part.yMin + part.height * corner.inStencil.y); });
    return piece;
}

BLOCK_WORK void FlatMesh::ApplyStencil(const Floats& start, const Floats& perX, Words& alphas) const {
    Floats across, up;
    ValuesAcross(start, perX, StencilX, across);
    ValuesAcross(start, perX, StencilY, up);
    Words colors;
    stencil->Sample(across, up, colors);
    // A comparison gives all bits or none for each pixel, so the result serves as a mask below.
    // Outside the part the share becomes 0, which hides the neighbouring tiles of the same
    // texture.
    const Ints isInside =
        (across >= stencilMin.x) & (across <= stencilMax.x) & (up >= stencilMin.y) & (up <= stencilMax.y);
    const Words shares = colors >> (surface.stencil->channel & 3) * 8 & 0xFF & (Words)isInside;
    // An alpha of 200 with a share of 128 gives 200 * 128 / 255 = 100.
    alphas = alphas * shares / 255;
}

// Blocks may cover neighbours of the row's pixels, which keep their colours. They never reach into another row, which
// may belong to another thread.
WIDE_LOOPS void FlatMesh::FillPiece(const Piece& piece, int firstRow, int endRow) const {
    // Local copies stay in registers, since writing pixels can't change them.
    const Picture source = picture;
    const int width = canvas.width;
    Color32* const pixels = canvas.pixels.data();
    const float* const nearest = testsDepth ? canvas.depth.data() : nullptr;
    const int onlyChannel = surface.onlyChannel;
    const bool isCut = stencil.has_value();
    const Floats origin = piece.start;
    const Floats perX = piece.perX;
    const Floats perY = piece.perY;
    const int startX = piece.startX;
    const int startY = piece.startY;

    Ints firsts, ends; // of eight rows
    for (int y = firstRow; y < endRow; ++y) {
        const int row = (y - firstRow) % 8;
        // The outline gives the ends of eight rows at once, so it is asked only on each eighth
        // row, counted from `firstRow`.
        if (row == 0) piece.outline.EightFrom(y, firsts, ends);
        const int end = ends[row];
        for (int begin = firsts[row]; begin < end; begin += Blocks::Pixels) {
            // The last block moves left rather than past the end of the row. With blocks of eight
            // and a width of 100, one that begins at 96 is placed at 92.
            const int x = std::min(begin, width - Blocks::Pixels);
            const Floats start = origin + perX * static_cast<float>(x - startX) + perY * static_cast<float>(y - startY);
            Floats across, up;
            ValuesAcross(start, perX, PictureX, across);
            ValuesAcross(start, perX, PictureY, up);
            Words colors;
            source.Sample(across, up, colors);
            if (isTinted) tint.Apply(colors);
            Words alphas = colors >> 24;
            if (isCut) ApplyStencil(start, perX, alphas);

            const std::size_t place = std::size_t(y) * width + x;
            Words before;
            Load(before, pixels + place);
            Words after = before;
            // The alpha is stretched from 0..255 to 0..256: 255 becomes 256, while 127 stays 127.
            // A mask instead raises its one channel and ignores the picture's colours.
            if (onlyChannel < 0)
                Mix(after, colors | PixelWords::Opaque, alphas + (alphas >> 7));
            else
                RaiseChannel(after, onlyChannel, alphas);

            // Leaves out what a moved block covers a second time. With `begin` 96 and `x` 92, the
            // first four pixels don't show; otherwise they would be blended twice.
            Ints shows = (Numbers >= begin - x) & (Numbers < end - x);
            if (nearest) {
                Floats depths, before;
                ValuesAcross(start, perX, Depth, depths);
                Load(before, nearest + place);
                // Equal depths pass, so a shape can be painted over another in the same place. The
                // depth itself is only read here.
                shows &= depths <= before;
            }
            after = shows ? after : before;
            // A block may begin at any pixel, so it is copied without relying on alignment.
            std::memcpy(static_cast<void*>(pixels + place), &after, sizeof after);
        }
    }
}
} // namespace Engine
