#pragma once
#include "engine/paint/Painter.h"
#include "engine/paint/PixelWords.h"
#include "engine/paint/ReusedVector.h"
#include "engine/paint/ShapeQueue.h"

namespace Engine {
// The short way for what a scene mostly consists of: solid meshes of one colour, whose triangles cover a few pixels
// or none. It sorts out, lights and fills them in separate passes, which hardly branch, and with whole numbers. The
// pixels are those that the Rasterizer would paint.
class SmallTriangles final : public ShapeQueue::Shapes {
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

    // Takes the small triangles of a mesh, for the whole of a canvas that has a depth buffer.
    SmallTriangles(const RenderTexture::Canvas& canvas, const Mesh& mesh);

    // Returns the indexes of those that are left, being large or at the canvas's edge; they hold until the next mesh.
    static std::span<const int> Rest() { return rest; }

    WIDE_LOOPS void Fill(int firstRow, int endRow) const override;

  private:
    struct Point {
        int x;
        int y;
        float depth;
    };

    struct Projected : Point {
        bool isUsable = false; // beyond the near plane, and not far outside the canvas
    };

    struct Candidate {
        int index; // its place in the mesh's indexes
        ClipArea::Pixels area;
    };

    struct Piece {
        Point corners[3];
        ClipArea::Pixels area;
        std::uint32_t color;
    };

    WIDE_LOOPS void Project(const Mesh& mesh);
    WIDE_LOOPS std::span<const Candidate> Select(const Mesh& mesh) const;
    WIDE_LOOPS void Light(const Mesh& mesh, std::span<const Candidate> selected);
    static void FillPiece(const RenderTexture::Canvas& canvas, const Piece& piece, int firstRow, int endRow);

    RenderTexture::Canvas canvas;
    ReusedVector<Piece> pieces;

    // They keep their memory from mesh to mesh.
    static inline std::vector<Projected> points;
    static inline std::vector<Candidate> candidates;
    static inline std::vector<int> rest;
};
} // namespace Engine
