/*
 * Searches a board with A*. Find takes the open node with the lowest F, closes it, and adds or
 * improves its neighbours until the end comes up. Nodes link back through father, so a result
 * keeps its way alive even after the next Find has replaced both lists.
 */
#include "features/world/boards/GridSearch.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <cstdlib>

namespace Game {
using namespace Engine;

REGISTER(GridSearch)
REGISTER_AS(PathFindGrid, "Game.GridMapMgr.PathFindGrid")

namespace {
constexpr Int2 Neighbours[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}}; // the order decides between equal ways

PathFindGrid::Ptr FindNode(const GridSearch::Nodes& nodes, Int2 cell) {
    const auto found = std::ranges::find(nodes, cell, &PathFindGrid::pos);
    return found == nodes.end() ? nullptr : *found;
}

PathFindGrid::Ptr NewNode(Int2 cell, Int2 end, const PathFindGrid::Ptr& father) {
    // From (0, 0) to (2, 1), the start gets G 0, H 3 and F 3; a first step to (0, 1) gets G 1, H 2
    // and again F 3.
    const int steps = father ? father->G + 1 : 0;
    const int rest = GridSearch::GetDis(cell, end);
    return std::make_shared<PathFindGrid>(PathFindGrid{cell, father, steps, rest, steps + rest});
}
} // namespace

int GridSearch::GetDis(Int2 pos1, Int2 pos2) { return std::abs(pos1.x - pos2.x) + std::abs(pos1.y - pos2.y); }

PathFindGrid::Ptr GridSearch::Find(Int2 begin, Int2 end, Int2 boardSize, const IsFree& isFree) {
    const auto canEnter = [&](Int2 cell) {
        const bool isOnBoard = cell.x >= 0 && cell.x < boardSize.x && cell.y >= 0 && cell.y < boardSize.y;
        return isOnBoard && (cell == end || isFree(cell));
    };

    OpenSet = {NewNode(begin, end, nullptr)};
    CloseSet.clear();
    while (!OpenSet.empty()) {
        // Of equal minima this takes the first, which is the node added earliest, since erasing
        // keeps the order of the list.
        const auto nearest = std::ranges::min_element(OpenSet, {}, &PathFindGrid::F);
        const PathFindGrid::Ptr current = *nearest;
        if (current->pos == end) return current;

        OpenSet.erase(nearest);
        CloseSet.push_back(current);
        for (const Int2 step : Neighbours) {
            const Int2 cell = current->pos + step;
            // A closed cell needs no second look: a step costs 1 and changes H by at most 1, so
            // its G is already the lowest.
            if (!canEnter(cell) || FindNode(CloseSet, cell)) continue;

            const PathFindGrid::Ptr known = FindNode(OpenSet, cell);
            if (!known) {
                OpenSet.push_back(NewNode(cell, end, current));
            } else if (current->G + 1 < known->G) {
                known->G = current->G + 1;
                known->F = known->G + known->H;
                known->father = current;
            }
        }
    }
    return nullptr;
}
} // namespace Game
