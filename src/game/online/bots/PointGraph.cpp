/*
 * Turns the scene's path markers into numbered points and finds which of them can be joined, and
 * relates points to rectangular regions. The points come first, since both the edges and the
 * relations are keyed by their ids. The edge table is shared by all callers and refilled in place
 * as long as the ids stay the same.
 */
#include "game/online/bots/PointGraph.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;

REGISTER(LocationPoint, PointRegion, PointPosData, PointsHandler)

namespace {
void AddOnce(std::vector<std::uint32_t>& ids, std::uint32_t id) {
    if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

// With equal sizes, finding each point's id in the table proves that the two sets are equal.
bool HasSameIds(const PointsHandler::Edges& edges, const PointsHandler::Points& points) {
    if (edges.size() != points.size()) return false;
    for (const auto& [id, point] : points)
        if (!edges.contains(id)) return false;
    return true;
}
} // namespace

bool PointRegion::ContainPoint(const LocationPoint& point) const {
    const Vec3 at = point.location;
    // The borders belong to the region, so a point on a common border lies in both neighbours.
    // Height plays no part.
    return Left.x <= at.x && at.x <= Right.x && Left.z <= at.z && at.z <= Right.z;
}

void PointRegion::AddNeighbor(std::uint32_t regionId) { AddOnce(Neighbors, regionId); }

void PointRegion::AddPoint(std::uint32_t pointId) { AddOnce(Points, pointId); }

std::shared_ptr<PointsHandler::Edges> PointsHandler::maps;

PointsHandler::Points PointsHandler::GetAllPoints() {
    // Has to precede the first point, so that the ids start afresh and follow the order of the
    // markers.
    LocationPoint::Init();

    Points points;
    for (const auto& marker : BigWorldPoints::GetAllPathPoints()) {
        const LocationPoint point(marker->Position());
        points.emplace(point.id, point);
    }
    return points;
}

std::shared_ptr<const PointsHandler::Edges> PointsHandler::CalcReachable(const Points& points) {
    if (points.empty()) return nullptr;
    // Whoever holds the table sees it refilled. If the ids differ, a new one is made and earlier
    // holders keep the old.
    if (!maps || !HasSameIds(*maps, points)) maps = std::make_shared<Edges>();

    for (const auto& [fromId, from] : points) {
        std::vector<std::uint32_t>& reachable = (*maps)[fromId];
        // Without this a refresh would list the neighbours twice.
        reachable.clear();
        for (const auto& [toId, to] : points) {
            // Both sides are squared: 20 metres give 400 and are joined, 20.01 give about 400.4
            // and are not. The line of sight is tested last, for pairs in range.
            if (toId != fromId && CalcDistance(from, to) <= SensorDistance * SensorDistance && IsReachable(from, to))
                reachable.push_back(toId);
        }
    }
    return maps;
}

bool PointsHandler::IsReachable(Vec3 from, Vec3 to) {
    const auto solid = static_cast<std::uint32_t>(LayerMasks::Default | LayerMasks::Road | LayerMasks::Destructible);
    // A place reaches itself, without casting a line of no length.
    return from == to || !Physics::Line(from, to, solid);
}

bool PointsHandler::IsReachable(const LocationPoint& from, const LocationPoint& to) {
    return IsReachable(from.location, to.location);
}

float PointsHandler::CalcDistance(const LocationPoint& a, const LocationPoint& b) {
    return (a.location - b.location).SquaredLength();
}

PointsHandler::Regions PointsHandler::GetAllRegions(const Ref<SceneObject>& root) {
    PointRegion::Init();

    Regions regions;
    // Counts the root and everything below it. Without a root there are no regions.
    const std::size_t count = root ? 1 + root->Descendants().size() : 0;
    // Ends only because each new region brings an id of its own; a repeated id would not let the
    // map grow.
    while (regions.size() < count) {
        const PointRegion region;
        regions.emplace(region.id, region);
    }
    return regions;
}

void PointsHandler::CalcRelations(Regions& regions, Points& points) {
    if (points.empty()) return;

    const Edges neighbors = GetNeighbors(regions);
    for (auto& [regionId, region] : regions) {
        for (const std::uint32_t neighbor : neighbors.at(regionId)) region.AddNeighbor(neighbor);

        for (auto& [pointId, point] : points) {
            if (!region.ContainPoint(point)) continue;
            region.AddPoint(pointId);
            // If several regions contain the point, all of them list it, but it keeps the id of
            // the last.
            point.regionID = regionId;
        }
    }
}

PointsHandler::Edges PointsHandler::GetNeighbors(const Regions& regions) {
    Edges neighbors;
    for (const auto& [id, region] : regions) {
        // Makes an entry even for a region without neighbours, which CalcRelations relies on when
        // it calls at().
        std::vector<std::uint32_t>& near = neighbors[id];
        for (const auto& [otherId, other] : regions)
            if (otherId != id && IsNeer(region, other)) near.push_back(otherId);
    }
    return neighbors;
}

// Compares coordinates exactly, so borders at 10 and 10.001 do not meet.
bool PointsHandler::IsNeer(const PointRegion& a, const PointRegion& b) {
    // Where b lies, as seen from a.
    const bool east = a.Right.x == b.Left.x;
    const bool west = a.Left.x == b.Right.x;
    const bool north = a.Right.z == b.Left.z;
    const bool south = a.Left.z == b.Right.z;
    const bool sameColumn = a.Left.x == b.Left.x && a.Right.x == b.Right.x;
    const bool sameTop = a.Right.z == b.Right.z;
    const bool sameRow = sameTop && a.Left.z == b.Left.z;

    // One common coordinate is not enough: a region with x and z from 0 to 10 and one with x from
    // 10 to 20 and z from 50 to 60 share x = 10 but lie far apart.
    return (east && (sameTop || south)) || (west && (north || sameRow || south)) || (sameColumn && (north || south));
}
} // namespace Game
