#pragma once
#include "engine/paint/Rasterizer.h"
#include "engine/paint/Rows.h"
#include <vector>

namespace Engine {
// The short way for figures: meshes in the plane of the screen that show parts of one picture in thousands of small
// triangles. Their rows have a few pixels each, so a row is sampled, tinted and blended in one go, and a large mesh is
// shared among threads. The colours are those that the Rasterizer paints.
class FlatMesh {
  public:
    // Returns true for a surface that is blended over what is there, or makes a mask, and whose picture and stencil are
    // smoothed and don't repeat.
    static bool CanPaint(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface);

    // All corners have this colour, and the same distance from the camera's plane. Canvas and clip area must outlive
    // it.
    FlatMesh(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface, Color color);

    void Add(const Rasterizer::Vertex& a, const Rasterizer::Vertex& b, const Rasterizer::Vertex& c);
    void Paint();

  private:
    struct Piece { // a triangle
        Rows::Gradient u, v, depth;
        Rows::Gradient stencilX, stencilY;
        Rows::Outline outline;
    };

    WIDE_LOOPS void Fill(const Piece& piece, int firstRow, int endRow) const;
    [[gnu::always_inline]] void ApplyStencil(const Piece& piece, int x, int y, std::uint32_t* colors) const;

    const RenderTexture::Canvas& canvas;
    const Painter::Surface& surface;
    Sampler picture;
    std::optional<Sampler> stencil;
    Color tint;
    bool testsDepth;
    ClipArea::Pixels bounds;
    double pixelCount = 0;                   // of all pieces, roughly
    static inline std::vector<Piece> pieces; // keeps its memory; one mesh is painted at a time
};
} // namespace Engine
