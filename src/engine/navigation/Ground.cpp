/*
 * Holds the Detour mesh of one field, placed and turned in the world, and answers queries for near
 * points, paths, straight ways and edges. Spots and polygon paths are in the ground's own space;
 * points are converted on the way in and out. Change compares the wanted cuts and crossings with
 * what each tile was built from and rebuilds those that differ, after which references to their
 * old polygons no longer hold. Even const queries share one Detour query object, and Filter may
 * rewrite the mesh's flags, so they must not run at the same time.
 */
#include "engine/navigation/Ground.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <recastnavigation/DetourNode.h>
#include <utility>

namespace Engine {
namespace {
// A longer path is cut off here and then counts as partial, because its last polygon isn't the
// target's.
constexpr int MaxPathPolygons = 4096; // polygons
constexpr float MaxReachMetres = 10000;

// Detour's own search prefers what lies below the point to what is nearer.
struct NearestQuery : dtPolyQuery {
    const dtNavMeshQuery& query;
    Vec3 point;
    Ground::Reach reach;
    Ground::Spot best;
    // The square of the distance, infinite at first so that any polygon within reach beats it.
    float distance = std::numeric_limits<float>::infinity();

    NearestQuery(const dtNavMeshQuery& q, Vec3 p, Ground::Reach r) : query(q), point(p), reach(r) {}

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            Vec3 at;
            if (dtStatusFailed(query.closestPointOnPoly(polygons[i], &point.x, &at.x, nullptr))) continue;
            Vec3 way = at - point;
            float aside = (way.x * way.x + way.z * way.z) / (reach.aside * reach.aside);
            float up = way.y * way.y / (reach.up * reach.up);
            // The reach is an ellipsoid: with 1 aside and 2 up, a point 0.6 aside and 1.2 up gives
            // 0.36 + 0.36 = 0.72 and counts. A reach of 0 divides by zero and finds nothing, as
            // the negated test also refuses what isn't a number.
            if (!(aside + up <= 1) || way.SquaredLength() >= distance) continue;
            distance = way.SquaredLength();
            best = {polygons[i], at};
        }
    }
};
} // namespace

Ground::Ground(std::shared_ptr<NavigationField> f, Vec3 at, Rotation turned)
    : field(std::move(f)), position(at), turn(turned.OrIdentity()), back(turn.Inverse()),
      tiles(static_cast<std::size_t>(field->TileCount())) {
    // A reference of 32 bits leaves 22 for tile and polygon, as Detour wants at least 10 for its
    // salt. 100 tiles take 7 bits, which leaves 15, or 32768 polygons for each tile.
    const int tileBits = std::bit_width(static_cast<unsigned>(std::max(1, field->TileCount()) - 1));
    dtNavMeshParams params{{field->origin.x, field->origin.y, field->origin.z},
                           field->tileSize,
                           field->tileSize,
                           1 << tileBits,
                           1 << (22 - tileBits)};
    if (dtStatusFailed(mesh.init(&params)) || dtStatusFailed(query.init(&mesh, 1024)))
        throw Error("there is no memory for a navigation mesh");
    // Filter i lets through polygons with flag bit i, which stands for the areas in masks[i].
    for (std::size_t i = 0; i < filters.size(); ++i) filters[i].setIncludeFlags(static_cast<unsigned short>(1u << i));
}

template <class Visit>
void Ground::ForEachPolygon(Visit visit) const {
    for (int i = 0; i < mesh.getMaxTiles(); ++i) {
        // Without as_const the call would choose Detour's private overload, since the mesh can be
        // changed even here.
        const dtMeshTile* tile = std::as_const(mesh).getTile(i);
        if (!tile->header) continue;
        for (int p = 0; p < tile->header->polyCount; ++p)
            visit(*tile, p, mesh.getPolyRefBase(tile) | static_cast<dtPolyRef>(p));
    }
}

NavigationField::Flags Ground::FlagsOfAreas() const {
    NavigationField::Flags flags{};
    // Turns the masks round: if masks[2].areas is binary 101, areas 0 and 2 get the flag 4.
    for (std::size_t area = 0; area < flags.size(); ++area)
        for (std::size_t i = 0; i < masks.size(); ++i)
            if (masks[i].areas >> area & 1) flags[area] = static_cast<std::uint16_t>(flags[area] | 1u << i);
    return flags;
}

// Detour's flags have 16 bits but a mask has 32 areas, so masks share a few filters. A new mask
// takes the one unused for longest, and the flags of the whole mesh are written again; many masks
// in turn make this slow. The result serves its mask only until its place is taken.
const dtQueryFilter& Ground::Filter(std::uint32_t mask) const {
    auto found = std::ranges::find(masks, mask, &Mask::areas);
    if (found == masks.end()) {
        found = std::ranges::min_element(masks, {}, &Mask::lastUse);
        found->areas = mask;
        const auto flags = FlagsOfAreas();
        ForEachPolygon([&](const dtMeshTile& tile, int i, dtPolyRef polygon) {
            mesh.setPolyFlags(polygon, flags[tile.polys[i].getArea()]);
        });
    }
    found->lastUse = ++uses;
    return filters[static_cast<std::size_t>(found - masks.begin())];
}

// Takes the complete set in world space, not a difference: a block or crossing that is left out
// disappears from its tiles.
void Ground::Change(std::span<const NavigationSource::Block> blocks, std::span<const Crossing> crossings) {
    std::vector<Tile> wanted(tiles.size());
    // The field's cells were eroded before these cuts, so the radius is added here on both sides:
    // with 0.5, a block of 2 by 2 cuts 3 by 3.
    const float room = 2 * field->settings.radius;
    for (const auto& block : blocks) {
        auto cut = Footprint::Of(ToLocal(block.center), block.size + Vec3{room, 0, room}, back * block.turn);
        field->ForTiles(cut.Bounds(), 0, [&](int tile) { wanted[std::size_t(tile)].cuts.push_back(cut); });
    }
    for (Crossing crossing : crossings) {
        crossing.from = ToLocal(crossing.from);
        crossing.to = ToLocal(crossing.to);
        field->ForTiles({crossing.from, {}}, 0,
                        [&](int tile) { wanted[std::size_t(tile)].crossings.push_back(crossing); });
    }
    bool changed = false;
    for (int i = 0; i < field->TileCount(); ++i) {
        Tile& now = wanted[static_cast<std::size_t>(i)];
        now.made = true;
        Tile& tile = tiles[static_cast<std::size_t>(i)];
        // A tile that wasn't built yet is built even if nothing cuts it.
        if (tile.made && tile.cuts == now.cuts && tile.crossings == now.crossings) continue;
        if (tile.crossings != now.crossings)
            for (const Crossing& crossing : now.crossings)
                if (!ReachesNextTile(i, crossing.to))
                    Log::Warning("A navigation link is too long for its mesh's tiles; nobody will cross it.");
        // Build reads the cuts and crossings from tiles, so they have to be there first.
        tile = std::move(now);
        Build(i);
        changed = true;
    }
    if (!changed) return;
    ++version;
    // Enough for a search that visits every polygon: with less, it would take a reachable place for an unreachable one.
    int polygons = 0;
    ForEachPolygon([&](const dtMeshTile&, int, dtPolyRef) { ++polygons; });
    // Doubling leaves room for later growth: 1500 polygons exceed the first 1024 nodes and get
    // 3000. Detour's node indices have 16 bits, hence the upper limit.
    if (polygons > query.getNodePool()->getMaxNodes()) query.init(&mesh, std::min(2 * polygons, 0xffff));
}

// Detour joins a crossing's far end only there.
bool Ground::ReachesNextTile(int tile, Vec3 end) const {
    // An end on a seam touches several tiles, and one near enough is sufficient; an end outside
    // the grid touches none.
    bool reaches = false;
    field->ForTiles({end, {}}, 0, [&](int other) {
        reaches |= std::abs(other % field->columns - tile % field->columns) <= 1 &&
                   std::abs(other / field->columns - tile / field->columns) <= 1;
    });
    return reaches;
}

void Ground::Build(int i) {
    // Detour refuses to add a tile where one already is.
    if (dtTileRef old = mesh.getTileRefAt(i % field->columns, i / field->columns, 0))
        mesh.removeTile(old, nullptr, nullptr);
    const Tile& tile = tiles[static_cast<std::size_t>(i)];
    auto made = field->Build(i, tile.cuts, tile.crossings, FlagsOfAreas());
    // Once added, the data belongs to the mesh, which frees it with the tile; after a failure it
    // is still ours. Without data the place stays empty.
    if (made.data && dtStatusFailed(mesh.addTile(made.data, made.size, DT_TILE_FREE_DATA, 0, nullptr))) {
        dtFree(made.data);
        throw Error("a piece of a navigation mesh can't be placed");
    }
}

Ground::Spot Ground::Nearest(Vec3 point, Reach reach, std::uint32_t mask) const {
    // Detour visits every tile within reach, whether there is one or not.
    const auto isInReach = [](float value) { return std::abs(value) < MaxReachMetres; };
    if (!isInReach(point.x) || !isInReach(point.y) || !isInReach(point.z)) return {};
    reach = {std::min(reach.aside, MaxReachMetres), std::min(reach.up, MaxReachMetres)};

    NearestQuery nearest(query, ToLocal(point), reach);
    // This box encloses the ellipsoid that process tests, so it can only offer too many polygons,
    // not too few.
    float extents[] = {reach.aside, reach.up, reach.aside};
    query.queryPolygons(&nearest.point.x, extents, &Filter(mask), &nearest);
    return nearest.best;
}

int Ground::AreaOf(dtPolyRef polygon) const {
    unsigned char area = 0;
    mesh.getPolyArea(polygon, &area);
    return area;
}

PathState Ground::FindPath(const Spot& from, const Spot& to, std::uint32_t mask, std::vector<dtPolyRef>& polygons,
                           Vec3& end) const {
    const dtQueryFilter& pass = Filter(mask);
    const float *start = &from.point.x, *target = &to.point.x;
    polygons.resize(MaxPathPolygons);
    int count = 0;
    end = to.point;
    // Over open ground the straight way is the path, while a search among polygons goes by the middles of their edges.
    float share = 0, normal[3];
    query.raycast(from.poly, start, target, &pass, &share, normal, polygons.data(), &count, MaxPathPolygons);
    // The ray runs in plan view, so it can get to the right x and z on another storey; only the
    // target's own polygon proves that it arrived.
    if (share < 1 || count == 0 || polygons[static_cast<std::size_t>(count - 1)] != to.poly) {
        count = 0;
        dtStatus status = query.initSlicedFindPath(from.poly, to.poly, start, target, &pass, DT_FINDPATH_ANY_ANGLE);
        // The search runs to its end in one call. It is done already when both spots share a
        // polygon.
        if (dtStatusInProgress(status)) status = query.updateSlicedFindPath(std::numeric_limits<int>::max(), nullptr);
        if (dtStatusSucceed(status)) query.finalizeSlicedFindPath(polygons.data(), &count, MaxPathPolygons);
    }
    polygons.resize(static_cast<std::size_t>(count));
    if (polygons.empty()) return PathState::None;
    if (polygons.back() == to.poly) return PathState::Complete;
    // When the target can't be reached, the path ends at the point nearest to it on the last
    // polygon.
    query.closestPointOnPoly(polygons.back(), target, &end.x, nullptr);
    return PathState::Partial;
}

void Ground::Corners(Vec3 from, Vec3 to, std::span<const dtPolyRef> polygons, std::vector<Vec3>& corners) const {
    std::vector<Vec3> found(2 * polygons.size() + 2);
    int count = 0;
    query.findStraightPath(&from.x, &to.x, polygons.data(), static_cast<int>(polygons.size()), &found[0].x, nullptr,
                           nullptr, &count, static_cast<int>(found.size()));
    for (int i = 0; i < count; ++i) corners.push_back(ToWorld(found[static_cast<std::size_t>(i)]));
}

StraightWay Ground::Straight(const Spot& from, Vec3 target, std::uint32_t mask) const {
    Vec3 to = ToLocal(target);
    // The ray needs a direction in plan view, so a target straight above or below ends the way
    // where it starts.
    if (to.x == from.point.x && to.z == from.point.z) return {false, ToWorld(from.point)};
    std::array<dtPolyRef, 256> passed;
    int count = 0;
    float share = 0, normal[3];
    query.raycast(from.poly, &from.point.x, &to.x, &Filter(mask), &share, normal, passed.data(), &count, 256);
    bool blocked = share < 1;
    Vec3 end = blocked ? from.point + (to - from.point) * share : to;
    // The ray ignores height, so the interpolated one is replaced by the ground's at that point
    // where Detour can tell it.
    float height = end.y;
    if (count && dtStatusSucceed(query.getPolyHeight(passed[static_cast<std::size_t>(count - 1)], &end.x, &height)))
        end.y = height;
    return {blocked, ToWorld(end)};
}

std::optional<Vec3> Ground::NearestEdge(const Spot& from, std::uint32_t mask) const {
    float distance = 0, normal[3], farthest = 10000;
    Vec3 edge;
    dtStatus status =
        query.findDistanceToWall(from.poly, &from.point.x, farthest, &Filter(mask), &distance, &edge.x, normal);
    // Detour gives back the search radius itself when it meets no edge.
    if (dtStatusFailed(status) || distance >= farthest) return {};
    return ToWorld(edge);
}

void Ground::AddTriangles(NavigationTriangles& all) const {
    ForEachPolygon([&](const dtMeshTile& tile, int i, dtPolyRef) {
        const dtPoly& polygon = tile.polys[i];
        // Crossings are polygons too, but have no surface.
        if (polygon.getType() != DT_POLYTYPE_GROUND) return;
        const dtPolyDetail& detail = tile.detailMeshes[i];
        int first = static_cast<int>(all.corners.size());
        auto add = [&](const float* at) { all.corners.push_back(ToWorld({at[0], at[1], at[2]})); };
        // Detail triangles count the polygon's own corners first and the extra ones after them, so
        // adding them in this order lets their indices be used as they are: with 5 corners, index
        // 6 is the second extra one.
        for (int corner = 0; corner < polygon.vertCount; ++corner) add(&tile.verts[polygon.verts[corner] * 3]);
        for (unsigned corner = 0; corner < detail.vertCount; ++corner)
            add(&tile.detailVerts[(detail.vertBase + corner) * 3]);
        for (unsigned t = 0; t < detail.triCount; ++t) {
            // Four bytes for each triangle: three corners, then flags of its edges, which aren't
            // needed here.
            const unsigned char* corners = &tile.detailTris[(detail.triBase + t) * 4];
            for (int corner : {0, 1, 2}) all.indices.push_back(first + corners[corner]);
            all.areas.push_back(polygon.getArea());
        }
    });
}
} // namespace Engine
