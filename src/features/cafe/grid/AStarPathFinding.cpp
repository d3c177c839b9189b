/*
 * Finds ways over a field of nodes with the A* method. Marks on the nodes say which may be
 * entered; they outlast a search, while costs and parents are reset by each one. A search spreads
 * from the start, taking the cheapest open node each time, and leaves a chain of parents that
 * leads back from the end. FindPath must read that chain before another search overwrites it,
 * while IsReachable only asks whether it exists.
 */
#include "features/cafe/grid/AStarPathFinding.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <cstdlib>

REGISTER(Game::AStarPath::AStarPathFinding)

namespace Game::AStarPath {
namespace {
// Ten times the lengths 1 and, roughly, root 2, so that costs stay whole numbers.
constexpr int StraightCost = 10, DiagonalCost = 14;
constexpr int MaxNodes = 1 << 22; // scripts choose the size, too
} // namespace

AStarPathFinding::AStarPathFinding(int _width, int _height) : width(std::max(_width, 0)), height(std::max(_height, 0)) {
    // The width is checked by itself because a height of 0 makes the product 0, yet the loop over
    // x would still run its full length.
    if (width > MaxNodes || static_cast<std::int64_t>(width) * height > MaxNodes)
        throw Engine::Error("the path finder's field is too large");
    grids.resize(static_cast<std::size_t>(width) * height);
    for (int x = 0; x < width; ++x) {
        for (int y = 0; y < height; ++y) {
            grids[IndexOf(x, y)].x = x;
            grids[IndexOf(x, y)].y = y;
        }
    }
}

AStarPathFinding::Points& AStarPathFinding::FindPath(int _startX, int _startY, int _endX, int _endY, Points& path) {
    path.clear();
    if (!Search(_startX, _startY, _endX, _endY)) return path;

    // The start alone has no parent on this chain, so the walk ends there and leaves it out.
    for (const PathNode* node = &grids[IndexOf(_endX, _endY)]; node->parent >= 0; node = &grids[node->parent])
        path.push_back({static_cast<float>(node->x), static_cast<float>(node->y)});
    std::ranges::reverse(path);
    return path;
}

bool AStarPathFinding::IsReachable(int _startX, int _startY, int _endX, int _endY) {
    return Search(_startX, _startY, _endX, _endY);
}

bool AStarPathFinding::Search(int startX, int startY, int endX, int endY) {
    if (!IsInside(startX, startY) || !IsInside(endX, endY)) return false;
    if (startX == endX && startY == endY) return false;
    for (PathNode& node : grids) {
        node.G = 0;
        // Counts straight steps only: one diagonal step away, H is 20 although the step costs 14.
        node.H = StraightCost * (std::abs(endX - node.x) + std::abs(endY - node.y));
        node.isCloseList = false;
        node.parent = -1;
    }

    openList.assign(1, IndexOf(startX, startY));
    while (!openList.empty()) {
        const int current = openList.front();
        openList.erase(openList.begin());
        // The start must be closed at once. Its G stays 0, which below means not yet found, so it
        // would otherwise get a parent and the chain would become a ring.
        grids[current].isCloseList = true;

        GetAroundNodeList(grids[current]);
        for (const int index : _tmpList) {
            PathNode& neighbour = grids[index];
            if (neighbour.G == 0) {
                SetParent(neighbour, current);
                openList.push_back(index);
            } else if (GetG(neighbour, current) < neighbour.G) {
                // This node is already in the open list, which isn't sorted, so the next scan sees
                // the lower cost without any move.
                SetParent(neighbour, current);
            }
        }
        if (openList.empty()) break;

        BringCheapestToFront();
        // H is 0 at the end alone, and its parent was set when it was found.
        if (grids[openList.front()].H == 0) break;
    }
    return grids[IndexOf(endX, endY)].parent >= 0;
}

// Of equal costs the node that was found first wins.
void AStarPathFinding::BringCheapestToFront() {
    // The list must not be empty, or the rotation would reach past its end. Rotating keeps the
    // other nodes in their order, on which ties depend.
    const auto cost = [this](int index) { return grids[index].G + grids[index].H; };
    const auto cheapest = std::ranges::min_element(openList, {}, cost);
    std::rotate(openList.begin(), cheapest, cheapest + 1);
}

int AStarPathFinding::GetG(const PathNode& node, int parent) const {
    const PathNode& from = grids[parent];
    return from.G + (from.x == node.x || from.y == node.y ? StraightCost : DiagonalCost);
}

void AStarPathFinding::SetParent(PathNode& node, int parent) {
    node.parent = parent;
    node.G = GetG(node, parent);
}

// A diagonal step needs both nodes that it passes beside.
void AStarPathFinding::GetAroundNodeList(const PathNode& node) {
    _tmpList.clear();
    // A blocked side, or one on the field's edge, gives 0. That drops the straight step and both
    // diagonals on that side together.
    const int left = CheckWalkable(node.x - 1, node.y) ? -1 : 0, right = CheckWalkable(node.x + 1, node.y) ? 1 : 0;
    const int down = CheckWalkable(node.x, node.y - 1) ? -1 : 0, up = CheckWalkable(node.x, node.y + 1) ? 1 : 0;
    for (int dx = left; dx <= right; ++dx) {
        for (int dy = down; dy <= up; ++dy) {
            if ((dx == 0 && dy == 0) || !IsInside(node.x + dx, node.y + dy)) continue;
            const int index = IndexOf(node.x + dx, node.y + dy);
            if (grids[index].walkState != EAStarPathState::NoWalkable && !grids[index].isCloseList)
                _tmpList.push_back(index);
        }
    }
}

bool AStarPathFinding::CheckWalkable(int x, int y) const {
    const bool isInner = x > 0 && y > 0 && x < width - 1 && y < height - 1;
    return isInner && grids[IndexOf(x, y)].walkState != EAStarPathState::NoWalkable;
}

void AStarPathFinding::SetNodeWalkState(int _x, int _y, EAStarPathState _state) {
    if (IsInside(_x, _y))
        grids[IndexOf(_x, _y)].walkState = _state;
    else
        AStarTools::Error("SetGridWalkable failed. the params out of range.");
}

void AStarPathFinding::ClearAllBlock() {
    for (PathNode& node : grids) node.walkState = EAStarPathState::Walkable;
}

void AStarPathFinding::UpdateNodeWalkState(int startX, int startY, int endX, int endY, EAStarPathState _state) {
    if (startX > endX || startY > endY) return;
    // Compares before adding 1, so that an end near the largest int can't overflow. In a field 6
    // wide, an end of 2 gives node 3 and one of 2'000'000'000 gives node 5.
    const int lastX = endX < width - 1 ? endX + 1 : width - 1, lastY = endY < height - 1 ? endY + 1 : height - 1;
    for (int x = std::max(startX, 0); x <= lastX; ++x)
        for (int y = std::max(startY, 0); y <= lastY; ++y) grids[IndexOf(x, y)].walkState = _state;
}

void AStarPathFinding::GetNodesByState(EAStarPathState _state, Points& nodes) const {
    nodes.clear();
    for (const PathNode& node : grids)
        if (node.walkState == _state) nodes.push_back({static_cast<float>(node.x), static_cast<float>(node.y)});
}

void AStarPathFinding::GetNodesByExcludeState(EAStarPathState _state, Points& nodes) const {
    nodes.clear();
    for (int x = 1; x < width - 1; ++x)
        for (int y = 1; y < height - 1; ++y)
            if (grids[IndexOf(x, y)].walkState != _state)
                nodes.push_back({static_cast<float>(x), static_cast<float>(y)});
}
} // namespace Game::AStarPath
