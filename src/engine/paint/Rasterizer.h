#pragma once
#include "engine/paint/Painter.h"
#include "engine/paint/StretchedPicture.h"

namespace Engine {
// The pixel work of the Painter: fills triangles of one surface, row by row. Each row is first shaded into a buffer and
// then written, so that both steps are short loops without branches. Large triangles are shared among threads.
class Rasterizer {
  public:
    struct Vertex {
        double x; // in pixels
        double y;
        float depth;
        float inverseW; // for perspective
        Vec2 uv;
        Vec2 inStencil;
        Color color;
    };

    // All arguments must outlive the rasterizer.
    Rasterizer(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface);

    // Returns true if the surface has no picture of any kind, hides what is behind it, and heeds the depth buffer.
    bool IsSolid() const;

    // Returns true if the surface's texture has no pixels, such as a render texture that nobody has drawn to.
    bool LacksPixels() const { return texture && texture->IsEmpty(); }

    // A quick test: returns false if the triangle lies outside the clip area, or between the centres of pixels.
    bool MayCoverPixels(const Vertex& a, const Vertex& b, const Vertex& c) const;

    // Fills the pixels whose centres lie inside; of two triangles with a common edge, only one paints a pixel on it.
    void Fill(const Vertex& a, const Vertex& b, const Vertex& c, Color light);

    // The short way for a rectangle that stands upright on the screen, given by two opposite corners. It needs an
    // upright clip area, no stencil and a texture with pixels, if any, and the same colour, depth and w everywhere.
    void FillUpright(const Vertex& corner, const Vertex& opposite);

  private:
    static constexpr int MaxRunPixels = 256;

    struct Triangle;

    // Pixels of one row; at most MaxRunPixels where they go through `shaded`.
    struct Run {
        int x;
        int y;
        int length;
    };

    struct Columns {
        int first;
        int length;
    };

    void FillRows(const Triangle& triangle, int firstRow, int endRow);
    void FillUprightRows(const Triangle& rectangle, Columns columns, const StretchedPicture::Columns* places,
                         int firstRow, int endRow);
    WIDE_LOOPS void WritePlain(const Triangle& triangle, Run run);
    WIDE_LOOPS void Shade(const Triangle& triangle, Run run);
    WIDE_LOOPS void SampleTexture(const Triangle& triangle, Run run);
    void ApplyStencil(const Triangle& triangle, Run run);
    WIDE_LOOPS void Tint(const PixelWords::Word* colors, Color tint, int length);
    WIDE_LOOPS void MakeGrey(int length);
    WIDE_LOOPS void Write(const Triangle& triangle, Run run, const PixelWords::Word* __restrict colors);

    const RenderTexture::Canvas& canvas;
    const ClipArea& clip;
    const Painter::Surface& surface;
    std::optional<Sampler> texture;
    std::optional<Sampler> stencil;
    ClipArea::Pixels bounds;
    std::uint32_t shaded[MaxRunPixels]; // the colours of the current run
};
} // namespace Engine
