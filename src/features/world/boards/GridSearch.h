#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <functional>
#include <memory>
#include <vector>

namespace Game {
// A cell that a search has reached.
struct PathFindGrid {
    using Ptr = std::shared_ptr<PathFindGrid>;

    Engine::Int2 pos;
    Ptr father; // the cell before it; null at the start
    int G = 0;  // steps from the start
    int H = 0;  // steps to the end, if nothing is in the way
    int F = 0;  // both together

    DESCRIBE(PathFindGrid, (), pos, father, G, H, F)
};

// Finds the shortest way over the cells of a board, from neighbour to neighbour. Among ways of the same length, it
// always takes the same one, on every machine.
class GridSearch {
  public:
    using Int2 = Engine::Int2;
    using Nodes = std::vector<PathFindGrid::Ptr>;
    using IsFree = std::function<bool(Int2 cell)>; // asked for cells of the board only

    // Both lists are in the order in which the cells were added.
    Nodes OpenSet;
    Nodes CloseSet;

    // Returns the node of the end, which leads back to the start, or null if there is no way. The end itself needn't be
    // free.
    PathFindGrid::Ptr Find(Int2 begin, Int2 end, Int2 boardSize, const IsFree& isFree);

    static int GetDis(Int2 pos1, Int2 pos2); // in steps

    DESCRIBE(GridSearch, (), OpenSet, CloseSet, GetDis)
};
} // namespace Game
