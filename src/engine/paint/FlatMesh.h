#pragma once
#include "engine/paint/Blocks.h"
#include "engine/paint/Rasterizer.h"

namespace Engine {
// The short way for figures: meshes in the plane of the screen that show parts of one picture in thousands of small
// triangles. Their rows have a few pixels each, so a row is sampled, tinted and blended in one go. The colours are
// those that the Rasterizer paints.
class FlatMesh final : public ShapeQueue::Shapes {
  public:
    // Returns true for a surface that is blended over what is there, or makes a mask, and whose picture and stencil are
    // smoothed and don't repeat.
    static bool CanPaint(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface);

    // All corners will have this colour, of channels from 0 to 1, and the same distance from the camera's plane.
    FlatMesh(const RenderTexture::Canvas& canvas, const ClipArea& clip, const Painter::Surface& surface, Color color);

    void AddCorner(const Rasterizer::Vertex& corner) { corners.push_back(corner); }

    void AddTriangle(int a, int b, int c); // of the corners, in the order in which they were added
    void Fill(int firstRow, int endRow) const override;

  private:
    struct Triangle {
        int corners[3];
        ClipArea::Pixels area;
    };

    // A triangle, ready to be filled. Each thread works out those in its rows.
    struct Piece {
        // What varies linearly over it: the place in the picture, that in the stencil, and the depth.
        Blocks::Floats start; // at the centre of the pixel `startX`, `startY`
        Blocks::Floats perX;
        Blocks::Floats perY;
        int startX;
        int startY;

        Rows::Outline outline;
    };

    Piece PieceOf(const Triangle& triangle) const;
    void ApplyStencil(const Blocks::Floats& start, const Blocks::Floats& perX, Blocks::Words& alphas) const;
    WIDE_LOOPS void FillPiece(const Piece& piece, int firstRow, int endRow) const;

    RenderTexture::Canvas canvas;
    Painter::Surface surface;
    Blocks::Picture picture;
    std::optional<Blocks::Picture> stencil;
    Vec2 stencilMin; // the surface's part of it, in the stencil's places
    Vec2 stencilMax;
    Blocks::Tint tint;
    bool isTinted;
    bool testsDepth;
    ClipArea::Pixels bounds;
    ReusedVector<Rasterizer::Vertex> corners;
    ReusedVector<Triangle> triangles;
};
} // namespace Engine
