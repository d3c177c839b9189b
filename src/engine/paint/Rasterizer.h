#pragma once
#include "engine/paint/Painter.h"
#include "engine/paint/ReusedVector.h"
#include "engine/paint/Rows.h"
#include "engine/paint/Sampler.h"
#include "engine/paint/ShapeQueue.h"

namespace Engine {
// The general way to fill triangles of one surface, row by row. Each row is first shaded into a buffer and then
// written, so that both steps are short loops without branches.
class Rasterizer final : public ShapeQueue::Shapes {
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

    Rasterizer(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface);

    // Returns true if a surface has no picture of any kind, hides what is behind it, and heeds the depth buffer.
    static bool IsSolid(const RenderTexture::Canvas& canvas, const Painter::Surface& surface);

    // Returns true if the surface's texture has no pixels, such as a render texture that nobody has drawn to.
    bool LacksPixels() const { return texture && texture->IsEmpty(); }

    // A quick test: returns false if the triangle lies outside the clip area, or between the centres of pixels.
    bool MayCoverPixels(const Vertex& a, const Vertex& b, const Vertex& c) const {
        return !Rows::AreaAround(a, b, c, bounds).IsEmpty();
    }

    // Adds the pixels whose centres lie inside; of two triangles with a common edge, only one has a pixel on it.
    void Add(const Vertex& a, const Vertex& b, const Vertex& c, Color light);

    // The short way for a rectangle that stands upright on the screen, given by two opposite corners. It needs an
    // upright clip area, no stencil and a texture with pixels, if any, and the same colour, depth and w everywhere.
    void AddUpright(const Vertex& corner, const Vertex& opposite);

    void Fill(int firstRow, int endRow) const override;

  private:
    class Brush; // a thread's part of the work

    // What varies over a triangle. All but the depth is divided by w, so that it is linear on the screen.
    struct Piece {
        Rows::Gradient depth;
        Rows::Gradient inverseW;
        Rows::Gradient uv[2];
        Rows::Gradient inStencil[2];
        Rows::Gradient channels[4];
        std::optional<Color> evenColor; // when all corners have the same one
        std::uint32_t evenWord = 0;

        ClipArea::Pixels area;
        std::optional<Rows::Outline> outline; // without one it is an upright rectangle
    };

    void Add(const Piece& piece, double pixelCount);
    void LeaveOutTransparent(Piece& rectangle) const;

    RenderTexture::Canvas canvas;
    ClipArea clip;
    Painter::Surface surface;
    std::optional<Sampler> texture;
    std::optional<Sampler> stencil;
    bool isSolid; // the surface can't tell once its texture is destroyed
    ClipArea::Pixels bounds;
    ReusedVector<Piece> pieces;
};
} // namespace Engine
