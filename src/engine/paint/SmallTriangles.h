#pragma once
#include "engine/paint/Painter.h"
#include "engine/paint/PixelWords.h"

namespace Engine {
// The short way for what a scene mostly consists of: solid meshes of one colour, whose triangles cover a few pixels
// or none. It sorts out, lights and fills them in separate passes, which hardly branch, and with whole numbers. The
// pixels are those that the Rasterizer would paint.
class SmallTriangles {
  public:
    static constexpr int Subpixels = 256; // corners lie on a grid of so many steps for each pixel

    struct Mesh {
        std::span<const Painter::Corner> corners;
        std::span<const int> triangles;
        Matrix toClip;
        Matrix toWorld;
        Color color;
        const SceneLight::Lights* lights; // null if it is unlit
        bool showsClockwise;
        bool showsAnticlockwise;
    };

    // Returns the grid line nearest to a coordinate of clip space, after the division by w.
    static float OnGrid(float coordinate, int pixels) {
        constexpr float Rounder = 3 << 22; // a sum of this size has no fraction
        return (coordinate + 1) * static_cast<float>(pixels * Subpixels / 2) + Rounder - Rounder;
    }

    // Paints the small triangles into the whole of a canvas that has a depth buffer. Returns the indexes of those that
    // are left, being large or at the canvas's edge; they hold until the next call.
    std::span<const int> Paint(const RenderTexture::Canvas& canvas, const Mesh& mesh);

  private:
    struct Point {
        int x;
        int y;
        float depth;
        bool isUsable; // beyond the near plane, and not far outside the canvas
    };

    struct Piece {
        int first; // its place in the mesh's indexes
        int left;  // the pixels around it; right and top lie just outside
        int right;
        int bottom;
        int top;
        std::uint32_t color;
    };

    WIDE_LOOPS void Project(const RenderTexture::Canvas& canvas, const Mesh& mesh);
    WIDE_LOOPS std::span<Piece> Select(const RenderTexture::Canvas& canvas, const Mesh& mesh);
    WIDE_LOOPS static void Light(const Mesh& mesh, std::span<Piece> selected);
    WIDE_LOOPS void FillAll(RenderTexture::Canvas canvas, const Mesh& mesh, std::span<const Piece> selected) const;
    static void Fill(const RenderTexture::Canvas& canvas, const Piece& piece, Point a, Point b, Point c);

    std::vector<Point> points;
    std::vector<Piece> pieces;
    std::vector<int> rest;
};
} // namespace Engine
