/*
 * Searches routes on the graph of path points that PointsHandler builds. FindPath snaps both
 * places to points in sight, lets AStar record for each point reached where it was reached from,
 * and then walks those parents back from the goal. Init must come first, and the buffers of a
 * search are reused by the next.
 */
#include "game/online/bots/PlanMap.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Game {
using namespace Engine;

REGISTER(PlanMap)

int PointK::CompareTo(const PointK& other) const {
    // Of point 1's entries with costs 5 and 9, the 9 comes out first if it was pushed later.
    if (id == other.id && pro != other.pro) return pro > other.pro ? -1 : 1;
    if (k == other.k) return 0;
    return k < other.k ? -1 : 1;
}

void PlanMap::Init() {
    points = PointsHandler::GetAllPoints();
    regions = PointsHandler::GetAllRegions(Scene::Find("Map"));
    PointsHandler::CalcRelations(regions, points);
    RefreshMap();
}

void PlanMap::RefreshMap() { maps = PointsHandler::CalcReachable(points); }

const PlanMap::Route& PlanMap::FindPath(Vec3 start, Vec3 end) {
    path.clear();
    const auto first = FindPoint(start);
    const auto last = FindPoint(end);
    if (!first || !last || first == last) return path;

    AStar(*first, *last);
    if (!parents.contains(*last)) return path;

    // Runs from the goal to the start, hence the reversal below.
    for (std::uint32_t id = *last; id != *first; id = parents.at(id)) path.push_back(id);
    path.push_back(*first);
    std::ranges::reverse(path);
    return path;
}

void PlanMap::FindPosPath(Vec3 start, Vec3 end, std::vector<Vec3>& result) {
    result.clear();
    for (const std::uint32_t id : FindPath(start, end)) result.push_back(points.at(id).location);
}

std::optional<Vec3> PlanMap::GetPointPosById(std::uint32_t id) const {
    const LocationPoint* point = points.Find(id);
    if (!point) return std::nullopt;
    return point->location;
}

std::optional<std::uint32_t> PlanMap::FindPoint(Vec3 position) const {
    std::optional<std::uint32_t> nearest;
    float smallest = std::numeric_limits<float>::max();
    for (const auto& [id, point] : points) {
        const float squared = (point.location - position).SquaredLength();
        // The line of sight is tested only for a point nearer than the best so far. Of equally
        // near ones the first stays.
        if (!(squared < smallest) || !PointsHandler::IsReachable(position, point.location)) continue;

        smallest = squared;
        nearest = id;
    }
    return nearest;
}

// Fills `parents`, which leads back from the goal if that can be reached.
void PlanMap::AStar(std::uint32_t start, std::uint32_t goal) {
    GValue.clear();
    parents.clear();
    open.Clear();
    inOpen.clear();
    close.clear();
    pushCount = 0;

    Open(start, /*cost=*/0, goal);
    while (const auto entry = open.GetMin()) {
        // A point that was reopened has several entries in the heap. Once the newest has been
        // expanded, the others are skipped here.
        if (!inOpen.contains(entry->id)) continue;
        // Also stops when the next point already costs more than the goal, as going through it
        // cannot be cheaper.
        if (entry->id == goal || (GValue.contains(goal) && GValue.at(entry->id) > GValue.at(goal))) return;
        Expand(entry->id, goal);
    }
}

void PlanMap::Open(std::uint32_t id, float cost, std::uint32_t goal) {
    inOpen.insert(id);
    GValue[id] = cost;
    open.Add({.k = cost + CalcDis(id, goal), .id = id, .pro = pushCount++});
}

void PlanMap::Expand(std::uint32_t id, std::uint32_t goal) {
    inOpen.erase(id);
    close.insert(id);

    // The table is not null here, since a search starts from a point that was found, and Init
    // makes a table whenever there are points.
    for (const std::uint32_t next : maps->at(id)) {
        if (close.contains(next)) continue;

        // Steps cost squared lengths: from (0, 0, 0) to (6, 0, 0) directly is 36, by way of (3, 0,
        // 1) 10 + 10 = 20.
        const float cost = GValue.at(id) + CalcDis(id, next);
        if (inOpen.contains(next) && cost >= GValue.at(next)) continue;
        parents[next] = id;
        Open(next, cost, goal);
    }
}

float PlanMap::CalcDis(std::uint32_t a, std::uint32_t b) const {
    return PointsHandler::CalcDistance(points.at(a), points.at(b));
}
} // namespace Game
