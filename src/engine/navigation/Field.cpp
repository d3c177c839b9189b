/*
 * Turns triangles and solid blocks into tiles of walkable cells with Recast, and those tiles into
 * mesh data for Detour. The constructor lays a grid over the geometry, hands each tile what
 * touches it or its border, and keeps the resulting cells, from which blocks and the walker's
 * radius are already taken away. Build can then run repeatedly for one tile with other cuts and
 * crossings, without going back to the triangles. It marks the cuts in the stored cells and then
 * puts the old areas back, so two calls for one tile must not overlap, although the method is
 * const.
 */
#include "engine/navigation/Field.h"
#include "engine/Error.h"
#include <algorithm>
#include <cmath>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

namespace Engine {
namespace {
// The constructor allows less than half as many tiles before rounding, because rounding up can
// nearly double them: 1.01 by 8000 is 8080, but makes 2 columns of 8000 rows, so 16000.
constexpr int MaxTiles = 1 << 14, CornersOfPolygon = 6;
// In metres. The constructor's height limit of 400 comes to 8000 steps, below the 8191 that a
// Recast span can hold.
constexpr float HeightStep = 0.05f;

// One deleter with an overload per Recast type, so that Owned results are also freed when a later
// Check throws.
struct Freeing {
    void operator()(rcHeightfield* it) const { rcFreeHeightField(it); }

    void operator()(rcContourSet* it) const { rcFreeContourSet(it); }

    void operator()(rcPolyMesh* it) const { rcFreePolyMesh(it); }

    void operator()(rcPolyMeshDetail* it) const { rcFreePolyMeshDetail(it); }
};
template <class T>
using Owned = std::unique_ptr<T, Freeing>;

void Check(bool done) {
    if (!done) throw Error("a navigation mesh can't be made from this geometry");
}

// Twice the signed area of the triangle, positive when c lies left of the way from a to b: (0,0),
// (1,0), (0,1) gives 1.
float Across(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// The bits of the index choose the sides: 5 is 1 + 4, so +x, -y, +z. TrianglesOf relies on this
// numbering.
std::array<Vec3, 8> CornersOf(Vec3 center, Vec3 size, Rotation turn) {
    std::array<Vec3, 8> corners;
    for (int i = 0; i < 8; ++i)
        corners[std::size_t(i)] =
            center + turn * (size * Vec3{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f});
    return corners;
}

// The order of the corners matters: it makes the normals point out of the block, and Recast takes
// a triangle for walkable only if its normal points up steeply enough. {2, 6, 7} on the top gives
// +y.
std::vector<NavigationSource::Triangle> TrianglesOf(const NavigationSource& source) {
    // The corner with bit 1 lies to the right, bit 2 above, bit 4 in front.
    static constexpr int sides[12][3] = {{2, 6, 7}, {2, 7, 3}, {0, 5, 4}, {0, 1, 5}, {0, 2, 3}, {0, 3, 1},
                                         {4, 7, 6}, {4, 5, 7}, {0, 4, 6}, {0, 6, 2}, {1, 3, 7}, {1, 7, 5}};
    std::vector<NavigationSource::Triangle> all = source.triangles;
    for (const auto& block : source.blocks) {
        auto corners = CornersOf(block.center, block.size, block.turn);
        for (auto [a, b, c] : sides)
            all.push_back({corners[std::size_t(a)], corners[std::size_t(b)], corners[std::size_t(c)], block.area});
    }
    return all;
}

Box BoundsOf(const NavigationSource::Triangle& t) {
    return Box::Between(
        {std::min({t.a.x, t.b.x, t.c.x}), std::min({t.a.y, t.b.y, t.c.y}), std::min({t.a.z, t.b.z, t.c.z})},
        {std::max({t.a.x, t.b.x, t.c.x}), std::max({t.a.y, t.b.y, t.c.y}), std::max({t.a.z, t.b.z, t.c.z})});
}

// Recast wants x, y, z for each corner but reads only x and z here, so y stays 0 and the height
// range comes from bottom and top.
void Cut(const Footprint& shape, float bottom, float top, rcCompactHeightfield& field) {
    std::array<float, 24> corners{};
    for (int i = 0; i < shape.count; ++i) {
        corners[std::size_t(i * 3)] = shape.hull[std::size_t(i)].x;
        corners[std::size_t(i * 3 + 2)] = shape.hull[std::size_t(i)].y;
    }
    rcContext context(false);
    rcMarkConvexPolyArea(&context, corners.data(), shape.count, bottom, top, RC_NULL_AREA, field);
}

// Triangles are only skins: nobody walks inside a block, and on top only where it isn't blocked.
void Fill(const NavigationSource::Block& block, rcCompactHeightfield& field) {
    const Box bounds = Footprint::Of(block.center, block.size, block.turn).Bounds();
    const Vec3 origin{field.bmin[0], field.bmin[1], field.bmin[2]}, half = block.size * 0.5f;
    const Vec3 min = (bounds.Min() - origin) / field.cs, max = (bounds.Max() - origin) / field.cs;
    // Turning the point back into the block's own axes reduces the test to three comparisons with
    // half its size, however it is turned.
    const Rotation back = block.turn.Inverse();
    auto isInside = [&](Vec3 point) {
        Vec3 at = back * (point - block.center);
        return std::abs(at.x) <= half.x && std::abs(at.y) <= half.y && std::abs(at.z) <= half.z;
    };
    for (int z = std::max(0, Floor(min.z)); z < std::min(field.height, Ceil(max.z)); ++z)
        for (int x = std::max(0, Floor(min.x)); x < std::min(field.width, Ceil(max.x)); ++x) {
            const rcCompactCell& cell = field.cells[x + z * field.width];
            for (unsigned i = cell.index; i < cell.index + cell.count; ++i) {
                Vec3 floor = origin + Vec3{(float(x) + 0.5f) * field.cs, float(field.spans[i].y) * field.ch,
                                           (float(z) + 0.5f) * field.cs};
                // A level surface a whole number of steps above the lowest point has its floor
                // half a step too high, so these probes lie one step above and one step below the
                // real surface. A block's own top passes the first; the second finds it when
                // nobody may stand there.
                if (isInside(floor + Vec3{0, 0.5f * HeightStep, 0}) ||
                    (block.area == NavigationSource::Blocked && isInside(floor - Vec3{0, 1.5f * HeightStep, 0})))
                    field.areas[i] = RC_NULL_AREA;
            }
        }
}

// Groups the cells into regions, which become polygons of one area each. Layers need the fewest, but know no areas.
bool BuildRegions(rcCompactHeightfield& field, int border) {
    constexpr int MinCells = 4;
    constexpr int MaxMergedCells = 400;
    rcContext context(false);
    const std::span areas(field.areas, static_cast<std::size_t>(field.spanCount));
    // Without a walkable cell this is the end, and any_of then has an empty range, so *first isn't
    // read.
    const auto first = std::ranges::find_if(areas, [](unsigned char area) { return area != RC_NULL_AREA; });
    const auto isOther = [&](unsigned char area) { return area != RC_NULL_AREA && area != *first; };
    if (std::any_of(first, areas.end(), isOther))
        return rcBuildRegionsMonotone(&context, field, border, MinCells, MaxMergedCells);
    return rcBuildLayerRegions(&context, field, border, MinCells);
}
} // namespace

Footprint Footprint::Of(Vec3 center, Vec3 size, Rotation turn) {
    auto corners = CornersOf(center, size, turn.OrIdentity());
    Footprint made{.bottom = corners[0].y, .top = corners[0].y};
    std::array<Vec2, 8> points;
    for (std::size_t i = 0; i < 8; ++i) {
        points[i] = {corners[i].x, corners[i].z};
        made.bottom = std::min(made.bottom, corners[i].y);
        made.top = std::max(made.top, corners[i].y);
    }
    // The hull needs the points from left to right, with ties in a fixed order, so that equal
    // points are neighbours.
    std::ranges::sort(points, [](Vec2 a, Vec2 b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
    // The lower half of the hull from left to right, then the upper one back.
    std::array<Vec2, 17> hull;
    std::size_t count = 0;
    // Drops earlier points until the new one makes a left turn. That also removes doubles and
    // points on a straight side, such as the upper and lower corners of an upright block, which
    // coincide from above. Points up to the index first stay, which protects the finished lower
    // half.
    auto add = [&](Vec2 point, std::size_t first) {
        while (count >= first + 2 && Across(hull[count - 2], hull[count - 1], point) <= 1e-6f) --count;
        hull[count++] = point;
    };
    for (Vec2 point : points) add(point, 0);
    // The rightmost point ends the lower half and begins the upper one, so it is taken off here
    // and added again.
    std::size_t upper = --count;
    for (std::size_t i = 8; i-- > 0;) add(points[i], upper);
    // The last point repeats the first and isn't counted: an upright block leaves 5 entries and 4
    // corners.
    made.count = static_cast<int>(std::min<std::size_t>(count - 1, 8));
    std::copy_n(hull.begin(), made.count, made.hull.begin());
    return made;
}

Box Footprint::Bounds() const {
    Vec3 min{hull[0].x, bottom, hull[0].y}, max{hull[0].x, top, hull[0].y};
    for (int i = 1; i < count; ++i) {
        Vec2 at = hull[std::size_t(i)];
        min = {std::min(min.x, at.x), bottom, std::min(min.z, at.y)};
        max = {std::max(max.x, at.x), top, std::max(max.z, at.y)};
    }
    return Box::Between(min, max);
}

// The hull runs against the clock, so its inside is on the left and a quarter turn to the right
// points out: a side along (1,0) gives (0,-1).
Vec2 Footprint::Outward(int side) const {
    Vec2 along = (hull[std::size_t((side + 1) % count)] - hull[std::size_t(side)]).Normalized();
    return {along.y, -along.x};
}

// Side i - 1 ends at corner i and side i begins there. With normals (-1,0) and (0,-1) and a
// distance of 0.5 the corner moves by (-0.5,-0.5), half a metre off both sides; the sharper the
// corner, the farther it moves.
Vec2 Footprint::Corner(int i, float distance) const {
    Vec2 before = Outward((i + count - 1) % count), after = Outward(i);
    return hull[std::size_t(i)] + (before + after) * (distance / (1 + Dot(before, after)));
}

// Clips the way against each side, pushed out by the distance. The last entry and the first exit
// bound the part inside: from (-1,0.5) to (3,0.5) through a unit square at the origin, it enters
// at 0.25 and leaves at 0.5, so the result is 0.25. A start inside gives 0.
float Footprint::Meets(Vec2 a, Vec2 b, float distance) const {
    float enters = 0, leaves = 1;
    for (int i = 0; i < count; ++i) {
        Vec2 out = Outward(i);
        float from = Dot(a - hull[std::size_t(i)], out) - distance, to = Dot(b - hull[std::size_t(i)], out) - distance;
        if (from >= 0 && to >= 0) return 1;
        if (from > 0) enters = std::max(enters, from / (from - to));
        if (to > 0) leaves = std::min(leaves, from / (from - to));
    }
    return enters < leaves ? enters : 1;
}

void NavigationField::Free::operator()(rcCompactHeightfield* field) const { rcFreeCompactHeightfield(field); }

NavigationField::~NavigationField() = default;

// In cells. The walker's radius is eroded from the edge of the raster too, and the border keeps
// that loss outside the tile: a radius of 0.5 with cells of 0.2 gives 3 + 3 = 6.
int NavigationField::Border() const { return Ceil(settings.radius / settings.cell) + 3; }

NavigationField::NavigationField(const NavigationSource& source) : settings(source.settings) {
    auto triangles = TrianglesOf(source);
    // Columns and rows stay 0, so there are no tiles to build.
    if (triangles.empty()) return;
    Box bounds = BoundsOf(triangles[0]);
    for (const auto& triangle : triangles) bounds = bounds.Including(BoundsOf(triangle));
    // Half a step lower: what is even then has its surface in the middle of a step, whatever the rounding.
    origin = bounds.Min() - Vec3{0, 0.5f * HeightStep, 0};
    tileSize = settings.cell * float(settings.tile);
    double across = double(bounds.size.x) / tileSize, along = double(bounds.size.z) / tileSize;
    // Written as a negated "fits", so that bounds which aren't numbers are refused as well.
    if (!(across * along < MaxTiles / 2.0 && across < MaxTiles / 2.0 && along < MaxTiles / 2.0 && bounds.size.y < 400))
        throw Error("a navigation mesh is too large for its cells");
    // Geometry without any extent along one axis still needs one tile there.
    columns = std::max(1, Ceil(across));
    rows = std::max(1, Ceil(along));

    struct Content {
        std::vector<NavigationSource::Triangle> triangles;
        std::vector<NavigationSource::Block> blocks;
    };

    std::vector<Content> contents(static_cast<std::size_t>(TileCount()));
    // Tiles must also know what lies in their border, or erosion and regions would come out
    // differently on the two sides of a seam.
    float border = float(Border()) * settings.cell;
    for (const auto& triangle : triangles)
        ForTiles(BoundsOf(triangle), border,
                 [&](int tile) { contents[std::size_t(tile)].triangles.push_back(triangle); });
    for (const auto& block : source.blocks)
        ForTiles(Footprint::Of(block.center, block.size, block.turn).Bounds(), border,
                 [&](int tile) { contents[std::size_t(tile)].blocks.push_back(block); });
    // The position in this list is the tile's number, so empty tiles take their place as null.
    for (const Content& content : contents)
        tiles.push_back(MakeTile(static_cast<int>(tiles.size()), content.triangles, content.blocks, bounds.Max().y));
}

NavigationField::Tile NavigationField::MakeTile(int tile, std::span<const NavigationSource::Triangle> triangles,
                                                std::span<const NavigationSource::Block> blocks, float top) const {
    if (triangles.empty()) return nullptr;
    std::vector<float> corners;
    std::vector<int> indices;
    std::vector<unsigned char> areas;
    for (const auto& triangle : triangles) {
        for (Vec3 at : {triangle.a, triangle.b, triangle.c}) {
            indices.push_back(static_cast<int>(indices.size()));
            corners.insert(corners.end(), {at.x, at.y, at.z});
        }
        areas.push_back(static_cast<unsigned char>(triangle.area + 1)); // 0 is Recast's "nobody walks here"
    }
    const int count = static_cast<int>(areas.size()), border = Border(), side = settings.tile + 2 * border;
    // Both round to the strict side: a height of 1.82 becomes 37 steps, or 1.85, and a climb of
    // 0.42 becomes 8 steps, or 0.4.
    const int height = Ceil(settings.height / HeightStep), climb = Floor(settings.climb / HeightStep);
    rcContext context(false);
    rcClearUnwalkableTriangles(&context, settings.slope, corners.data(), count * 3, indices.data(), count,
                               areas.data());
    float edge = float(border) * settings.cell;
    float x = origin.x + float(tile % columns) * tileSize, z = origin.z + float(tile / columns) * tileSize;
    float min[] = {x - edge, origin.y, z - edge}, max[] = {x + tileSize + edge, top + HeightStep, z + tileSize + edge};
    Owned<rcHeightfield> solid(rcAllocHeightfield());
    Check(rcCreateHeightfield(&context, *solid, side, side, min, max, settings.cell, HeightStep));
    Check(
        rcRasterizeTriangles(&context, corners.data(), count * 3, indices.data(), areas.data(), count, *solid, climb));
    // This filter can make spans walkable, so it runs before the two that take them away.
    rcFilterLowHangingWalkableObstacles(&context, climb, *solid);
    rcFilterLedgeSpans(&context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);
    Tile field(rcAllocCompactHeightfield());
    Check(rcBuildCompactHeightfield(&context, height, climb, *solid, *field));
    // Blocks go before the erosion, so that walkers keep their radius from them too.
    for (const auto& block : blocks) Fill(block, *field);
    Check(rcErodeWalkableArea(&context, Ceil(settings.radius / settings.cell), *field));
    return field;
}

NavigationField::Polygons NavigationField::Build(int tile, std::span<const Footprint> cuts,
                                                 std::span<const Crossing> crossings, const Flags& flags) const {
    rcCompactHeightfield* field = tiles[std::size_t(tile)].get();
    if (!field || field->spanCount == 0) return {};
    const std::vector<unsigned char> whole(field->areas, field->areas + field->spanCount);
    // The range begins a walker's height below the cut, since nobody fits under it there, and ends
    // a step below its top, so that ground level with the top stays walkable. The outline is taken
    // as it is: erosion is over, so the caller has to add the radius.
    for (const Footprint& cut : cuts) Cut(cut, cut.bottom - settings.height, cut.top - HeightStep, *field);

    rcContext context(false);
    Owned<rcContourSet> contours(rcAllocContourSet());
    Owned<rcPolyMesh> mesh(rcAllocPolyMesh());
    Owned<rcPolyMeshDetail> detail(rcAllocPolyMeshDetail());
    bool made =
        BuildRegions(*field, Border()) && rcBuildContours(&context, *field, 1.3f, Ceil(12 / settings.cell), *contours);
    // The areas are put back before anything below can throw or return, so the tile is ready for
    // the next call.
    std::ranges::copy(whole, field->areas);
    // A failure throws; a tile that is merely cut away completely gives empty data.
    if (!made || contours->nconts == 0) return Check(made), Polygons{};
    Check(rcBuildPolyMesh(&context, *contours, CornersOfPolygon, *mesh));
    if (mesh->npolys == 0) return {};
    Check(rcBuildPolyMeshDetail(&context, *mesh, *field, settings.cell * 6, HeightStep, *detail));

    for (int i = 0; i < mesh->npolys; ++i) {
        // Undoes the 1 that MakeTile added, since flags are indexed by the source's areas.
        mesh->areas[i] = static_cast<unsigned char>(mesh->areas[i] - 1);
        mesh->flags[i] = flags[mesh->areas[i]];
    }
    // Surfaces lie half a step below their cell's top, and Recast lifts the detail by one more.
    for (int i = 0; i < detail->nverts; ++i) detail->verts[i * 3 + 1] -= 1.5f * HeightStep;

    dtNavMeshCreateParams params{};
    params.verts = mesh->verts;
    params.vertCount = mesh->nverts;
    params.polys = mesh->polys;
    params.polyCount = mesh->npolys;
    params.nvp = CornersOfPolygon;
    params.polyFlags = mesh->flags;
    params.polyAreas = mesh->areas;
    params.detailMeshes = detail->meshes;
    params.detailVerts = detail->verts;
    params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris;
    params.detailTriCount = detail->ntris;

    std::vector<float> ends, reach(crossings.size(), 1.0f);
    std::vector<unsigned short> crossingFlags;
    std::vector<unsigned char> areas, directions;
    // Detour keeps a crossing only in the tile where it starts, so the same one may be handed to
    // several tiles.
    for (const Crossing& crossing : crossings) {
        ends.insert(ends.end(), {crossing.from.x, crossing.from.y, crossing.from.z});
        ends.insert(ends.end(), {crossing.to.x, crossing.to.y, crossing.to.z});
        crossingFlags.push_back(flags[std::size_t(crossing.area)]);
        areas.push_back(static_cast<unsigned char>(crossing.area));
        directions.push_back(crossing.bothWays ? DT_OFFMESH_CON_BIDIR : 0);
    }
    // The pointers are taken after the last push_back, which could have moved the arrays, and the
    // arrays must live until the data is made.
    params.offMeshConVerts = ends.data();
    params.offMeshConRad = reach.data();
    params.offMeshConFlags = crossingFlags.data();
    params.offMeshConAreas = areas.data();
    params.offMeshConDir = directions.data();
    params.offMeshConCount = static_cast<int>(crossings.size());

    params.tileX = tile % columns;
    params.tileY = tile / columns;
    std::copy_n(mesh->bmin, 3, params.bmin);
    std::copy_n(mesh->bmax, 3, params.bmax);
    // Polygon corners are stored in whole steps from here, so lowering the base brings them down
    // to the real surface.
    params.bmin[1] -= 0.5f * HeightStep;
    params.walkableHeight = settings.height;
    params.walkableRadius = settings.radius;
    params.walkableClimb = settings.climb;
    params.cs = settings.cell;
    params.ch = HeightStep;
    params.buildBvTree = true;
    Polygons polygons;
    Check(dtCreateNavMeshData(&params, &polygons.data, &polygons.size));
    return polygons;
}
} // namespace Engine
