/*
 * Snaps places to floor nodes, looks nodes up in walkableGrid, and measures ways on the navigation
 * mesh. The two mesh queries share calcPath: NavIsReachalbe fills it and NavCalcPathCost reads its
 * corners.
 */
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/grid/NCafeGrid.h"
#include "features/cafe/path/NCafePathController.h"

// The nodes next to places of the world, and what the navigation mesh says.
namespace Game {
using Engine::Vec2, Engine::Vec3;

Vec3 NCafePathController::WorldPos2NearestGridPos(NCafeAreaType area, Vec3 pos) const {
    const auto grid = floorGrid.Get(area);
    if (!grid || !grid->Mesh) return {};
    const Vec2 node = grid->GetNearestGridIndex(pos);
    return {node.x, node.y, 0};
}

Vec3 NCafePathController::WorldPos2NearestWorldPos(NCafeAreaType area, Vec3 pos) const {
    const auto grid = floorGrid.Get(area);
    return grid && grid->Mesh ? GridPos2WorldPos(area, SVector2(grid->GetNearestGridIndex(pos))) : pos;
}

// Searches the whole list, which still has the edge nodes and configured blocks that FreeNodes
// leaves out.
bool NCafePathController::IsWalkable(NCafeAreaType area, Vec2 node) const {
    const auto* nodes = walkableGrid.Find(area);
    return nodes && std::ranges::find(*nodes, node) != nodes->end();
}

bool NCafePathController::NavIsReachalbe(Vec3 start, Vec3 end) {
    if (Near(start, end)) return true;
    const auto state = Engine::Navigation::FindPath(start, end, Engine::Navigation::AllAreas, calcPath);
    return state == Engine::PathState::Complete;
}

// Long straight ways cost more than their length.
int NCafePathController::NavCalcPathCost(Vec3 start, Vec3 end) {
    constexpr float PerSquareMetre = 1000;
    // Has to come first: for near points NavIsReachalbe returns true without a search, and
    // calcPath would still hold an earlier way.
    if (Near(start, end)) return 0;
    if (!NavIsReachalbe(start, end)) return std::numeric_limits<int>::max();
    float cost = 0;
    // Squares each leg: 3 in one go costs 9000, but legs of 1 and 2 cost 5000.
    for (std::size_t i = 1; i < calcPath.corners.size(); ++i)
        cost += (calcPath.corners[i] - calcPath.corners[i - 1]).SquaredLength();
    return Engine::Cut(cost * PerSquareMetre);
}
} // namespace Game
