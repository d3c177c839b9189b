/*
 * Paints small triangles of one colour with whole-number edge tests, four pixels at a time. The
 * constructor runs three passes: Project puts the corners on a grid, Select keeps the triangles
 * that fit and show and hands the unfit ones to rest, and Light gives each kept one its colour.
 * The passes share static vectors that the next mesh overwrites, so Light copies what Fill needs
 * into the pieces. Fill then only reads the pieces, which lets threads run it at once on rows of
 * their own.
 */
#include "engine/paint/SmallTriangles.h"
#include <algorithm>
#include <cstring>

namespace Engine {
using namespace PixelWords;

namespace {
constexpr int Subpixels = SmallTriangles::Subpixels;
// 48 pixels are 12288 grid steps, and the product of two such lengths is about 151 million.
constexpr int MaxSidePixels = 48;       // so that products of two lengths fit into an int
// Within this distance, the sum in OnGrid stays between 2^23 and 2^24, where neighbouring floats
// are exactly 1 apart.
constexpr float MaxGridPlace = 1 << 22; // as far as OnGrid rounds
constexpr double EffortOfPiece = 30;    // in pixels of a large picture
constexpr int Lanes = 4;                // pixels that are tested and written at once
constexpr Int4 LaneNumbers{0, 1, 2, 3};

// Returns the first pixel whose centre lies at or behind a grid line.
int FirstFrom(int line) { return (line + Subpixels / 2 - 1) >> std::countr_zero(unsigned{Subpixels}); }

// Pixel 0 has its centre at 128 and pixel 1 at 384. So FirstFrom(128) is 0, and FirstFrom(129) is
// already 1.
int CentreOf(int pixel) { return pixel * Subpixels + Subpixels / 2; }

template <class Lanes>
Lanes Load(const void* from) {
    Lanes lanes;
    // Copying bytes works at any address, while groups of four pixels needn't lie on a vector's
    // boundary.
    std::memcpy(&lanes, from, sizeof lanes);
    return lanes;
}

// An edge of an anticlockwise triangle: its measure is 0 or more for the pixels that the triangle may have.
struct SmallEdge {
    Int4 measures; // of the first pixels of the current row
    int perLanes;
    int perRow;

    // The way from its start to its end, and that to the first pixel's centre. Pixels on a left or a lower edge belong
    // to the triangle, and those on the others to its neighbour.
    SmallEdge(int wayX, int wayY, int toX, int toY) : perLanes(-wayY * Subpixels * Lanes), perRow(wayX * Subpixels) {
        // On an anticlockwise way, an edge that goes up is a right one, and a level one that goes
        // left is an upper one. A centre exactly on these would measure 0; taking off 1 makes it
        // negative, so that two triangles with a common edge never both paint it.
        const bool isOpen = (wayY > 0) | ((wayY == 0) & (wayX < 0));
        measures = wayX * toY - wayY * toX - isOpen - LaneNumbers * (wayY * Subpixels);
    }
};
} // namespace

SmallTriangles::SmallTriangles(const RenderTexture::Canvas& target, const Mesh& mesh) : canvas(target) {
    Project(mesh);
    Light(mesh, Select(mesh));
    effort = EffortOfPiece * static_cast<double>(pieces.size());
}

WIDE_LOOPS void SmallTriangles::Project(const Mesh& mesh) {
    const auto column = [&](int index) { return std::bit_cast<Float4>(mesh.toClip.Column(index)); };
    const Float4 perX = column(0), perY = column(1), perZ = column(2), origin = column(3);

    // Each corner is projected once, however many triangles share it, and keeps its index.
    points.resize(mesh.corners.size());
    for (Projected* point = points.data(); const Painter::Corner& corner : mesh.corners) {
        const Vec3 p = corner.position;
        const Float4 clipped = perX * p.x + perY * p.y + perZ * p.z + origin;
        const Float4 divided = clipped * (1 / clipped[3]);
        const float x = OnGrid(divided[0], canvas.width);
        const float y = OnGrid(divided[1], canvas.height);
        // Corners on or behind the near plane have z + w of 0 or less. The limit on the place also
        // guards the casts to int, which have no defined result for numbers that are too large.
        const bool isUsable = clipped[2] + clipped[3] > 0 && std::abs(x) + std::abs(y) < MaxGridPlace;
        *point++ = isUsable ? Projected{{static_cast<int>(x), static_cast<int>(y), divided[2]}, true} : Projected{};
    }
}

WIDE_LOOPS std::span<const SmallTriangles::Candidate> SmallTriangles::Select(const Mesh& mesh) const {
    const std::span<const int> indexes = mesh.triangles;
    // The vector only grows, with room for every triangle of the mesh, so the loop can write
    // without checking.
    candidates.resize(std::max(candidates.size(), indexes.size() / 3));
    rest.clear();

    Candidate* next = candidates.data();
    // FillPiece writes whole groups of four, so a triangle must end before the last full group
    // does: with a width of 1022, before column 1020. Otherwise it would write past the row's end.
    const int lastRight = canvas.width / Lanes * Lanes;
    for (int first = 0; first + 2 < std::ssize(indexes); first += 3) {
        const Projected& a = points[indexes[first]];
        const Projected& b = points[indexes[first + 1]];
        const Projected& c = points[indexes[first + 2]];
        const int left = FirstFrom(std::min(a.x, std::min(b.x, c.x)));
        const int right = FirstFrom(std::max(a.x, std::max(b.x, c.x)));
        const int bottom = FirstFrom(std::min(a.y, std::min(b.y, c.y)));
        const int top = FirstFrom(std::max(a.y, std::max(b.y, c.y)));

        // One sign for all the ways of not fitting.
        const int room = left | bottom | (lastRight - right) | (canvas.height - top) |
                         (MaxSidePixels - (right - left)) | (MaxSidePixels - (top - bottom));
        // Numbers joined by "or" are negative as soon as one of them is. A triangle that is 50
        // pixels wide gives 48 - 50 = -2, which makes room negative. Unusable corners lie at 0 and
        // might seem to fit, so they are asked about separately.
        if (room < 0 || !(a.isUsable && b.isUsable && c.isUsable)) [[unlikely]] {
            rest.insert(rest.end(), &indexes[first], &indexes[first] + 3);
            continue;
        }

        // Twice the area, above 0 for anticlockwise corners. It is worked out only after the size
        // test, as the products could overflow before.
        const int area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        const bool shows = (mesh.showsClockwise & (area < 0)) | (mesh.showsAnticlockwise & (area > 0));
        *next = {first, {left, right, bottom, top}};
        // The candidate is written in any case, but the next one overwrites it unless it shows and
        // holds a pixel centre's row and column. An area of 0 shows from neither side.
        next += shows & (left < right) & (bottom < top);
    }
    return {candidates.data(), next};
}

WIDE_LOOPS void SmallTriangles::Light(const Mesh& mesh, std::span<const Candidate> selected) {
    pieces.resize(selected.size());
    Piece* piece = pieces.data();
    for (const Candidate& candidate : selected) {
        const int* const indexes = &mesh.triangles[candidate.index];
        *piece++ = {{points[indexes[0]], points[indexes[1]], points[indexes[2]]},
                    candidate.area,
                    Tinted(OpaqueWhite, mesh.color)};
        // The queue hands out rows by this common area.
        area.Include(candidate.area);
    }
    if (!mesh.lights) return;

    // Where the normals of the mesh's three planes point in the world.
    const Vec3 x = mesh.toWorld.Column(0).XYZ(), y = mesh.toWorld.Column(1).XYZ(), z = mesh.toWorld.Column(2).XYZ();
    // Cross products of the axes keep normals upright on their planes under uneven scaling. If x
    // is stretched to twice its length, these are (1, 0, 0), (0, 2, 0) and (0, 0, 2), and a normal
    // of (1, 1, 0) becomes (1, 2, 0).
    const Vec3 alongX = Cross(y, z), alongY = Cross(z, x), alongZ = Cross(x, y);
    for (std::size_t i = 0; i < selected.size(); ++i) {
        const auto corner = [&](int index) { return mesh.corners[mesh.triangles[selected[i].index + index]].position; };
        const Vec3 own = Cross(corner(1) - corner(0), corner(2) - corner(0));
        const Vec3 normal = alongX * own.x + alongY * own.y + alongZ * own.z;
        // Lamps need a place as well as a direction: the triangle's middle stands for all of it.
        const Color light = mesh.lights->lamps.empty()
                                ? mesh.lights->On(normal)
                                : mesh.lights->On(normal, mesh.toWorld.Point((corner(0) + corner(1) + corner(2)) / 3));
        pieces[i].color = Tinted(OpaqueWhite, mesh.color * light);
    }
}

[[gnu::always_inline]] inline void SmallTriangles::FillPiece(const RenderTexture::Canvas& canvas, const Piece& piece,
                                                             int firstRow, int endRow) {
    const Point a = piece.corners[0];
    Point b = piece.corners[1];
    Point c = piece.corners[2];
    const int area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    // A clockwise triangle is turned round, since the edges measure 0 or more inside only for
    // anticlockwise ones. Depths move along with their corners.
    if (area < 0) std::swap(b, c);

    // The start goes back to a multiple of four, from 10 to 8 for instance. The pixels added at
    // either end fail the edge tests.
    const int left = piece.area.left / Lanes * Lanes;
    const int x = CentreOf(left);
    const int y = CentreOf(firstRow);
    SmallEdge ab(b.x - a.x, b.y - a.y, x - a.x, y - a.y);
    SmallEdge bc(c.x - b.x, c.y - b.y, x - b.x, y - b.y);
    SmallEdge ca(a.x - c.x, a.y - c.y, x - c.x, y - c.y);

    // An edge's measure is the weight of the corner across from it.
    const float perWeight = 1 / static_cast<float>(std::abs(area));
    const float towardsB = (b.depth - a.depth) * perWeight;
    const float towardsC = (c.depth - a.depth) * perWeight;
    const Int4 color = Int4{} + static_cast<int>(piece.color | Opaque);

    for (int row = firstRow; row < endRow; ++row) {
        Int4 onAB = ab.measures, onBC = bc.measures, onCA = ca.measures;
        for (int column = left; column < piece.area.right; column += Lanes) {
            const std::size_t at = std::size_t(row) * canvas.width + column;
            const Float4 before = Load<Float4>(&canvas.depth[at]);
            const Float4 depth = a.depth + __builtin_convertvector(onCA, Float4) * towardsB +
                                 __builtin_convertvector(onAB, Float4) * towardsC;
            // The sign bit of the joined measures is clear only if all three are 0 or more. At
            // equal depth the later triangle wins.
            const Int4 shows = ((onAB | onBC | onCA) >= 0) & (depth <= before);
            const Float4 depths = shows ? depth : before;
            const Int4 pixels = shows ? color : Load<Int4>(&canvas.pixels[at]);
            // All four pixels are written back, the hidden ones with what they had before. That
            // can't disturb other threads, as they fill other rows.
            std::memcpy(&canvas.depth[at], &depths, sizeof depths);
            std::memcpy(static_cast<void*>(&canvas.pixels[at]), &pixels, sizeof pixels);

            onAB += ab.perLanes;
            onBC += bc.perLanes;
            onCA += ca.perLanes;
        }
        ab.measures += ab.perRow;
        bc.measures += bc.perRow;
        ca.measures += ca.perRow;
    }
}

WIDE_LOOPS void SmallTriangles::Fill(int firstRow, int endRow) const {
    const RenderTexture::Canvas target = canvas; // a local copy stays in registers
    for (const Piece& piece : pieces) {
        // FillPiece works out its edges for whatever row it starts at, so a piece can be split
        // between threads anywhere.
        const int first = std::max(firstRow, piece.area.bottom);
        const int end = std::min(endRow, piece.area.top);
        if (first < end) FillPiece(target, piece, first, end);
    }
}
} // namespace Engine
