/*
 * Keeps a path finder, a list of walkable nodes and a floor grid for each area in AreasWithNodes,
 * and answers questions about cells from them. OnEnter builds all three and OnLeave drops them; in
 * between, UpdateWalkable has to follow changes of furniture, or finder and list go stale.
 * RandomWalkableGrid and GetEmptyPos choose from that list by way of FreeNodes, while GetPath asks
 * the finder. For other areas the conversions here give default vectors.
 */
#include "features/cafe/path/NCafePathController.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/grid/NCafeGrid.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include <algorithm>

using namespace Engine;

namespace Game {
using AStarPath::EAStarPathState;

template <class Reader>
void NCafePathController::DescribeMembers(Reader& d) {
    using Path = NCafePathController;
    MEMBERS(NCafePathController, UpdateWalkable, GridPos2WorldPos, WorldPos2GridPos, RandomWalkableGrid,
            RandomWallableGrid, GetEmptyPos, GetPath, SimplePath, WorldPos2NearestGridPos, WorldPos2NearestWorldPos,
            NavIsReachalbe, NavCalcPathCost)
    d.Member("IsWalkable", Overload<bool(NCafeAreaType, SVector2) const>(&Path::IsWalkable));
    d.Member("IsWalkable", Overload<bool(NCafeAreaType, Vec2) const>(&Path::IsWalkable));
}

REGISTER(NCafePathController)

namespace {
constexpr NCafeAreaType AreasWithNodes[] = {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm,
                                            NCafeAreaType::CafeEditor, NCafeAreaType::RestEditor};

// A cell's y becomes the world's z: a cell of 1 by 2 gives (0.5, 0, 1).
Vec3 HalfCell() {
    const Vec2 cell = NCafeManager::Settings->CellSize();
    return {cell.x / 2, 0, cell.y / 2};
}

bool IsAtEdge(Vec2 node, SVector2 size) {
    const SVector2 at(node);
    return at.x == 0 || at.y == 0 || at.x == size.x - 1 || at.y == size.y - 1;
}
} // namespace

void NCafePathController::OnEnter() {
    OnLeave();
    for (const NCafeAreaType area : AreasWithNodes) {
        const Vec2 size = NCafeManager::Settings->FloorSize(area);
        // Corners outnumber cells by one each way: a floor of 20 by 16 gets 21 by 17 nodes. The
        // finder has to be in the map before UpdateWalkable runs, which returns at once without
        // it.
        pathFinder[area] = std::make_shared<Finder>(static_cast<int>(size.x) + 1, static_cast<int>(size.y) + 1);
        walkableGrid[area] = {};
        UpdateWalkable(area);

        const auto floor = NCafeManager::Data->GetItem(NCafeManager::Settings->AreaFloor(area));
        floorGrid[area] = floor && floor->Pool ? floor->Pool->Grid : nullptr;
    }
}

void NCafePathController::OnLeave() {
    walkableGrid.clear();
    floorGrid.clear();
    pathFinder.clear();
}

void NCafePathController::UpdateWalkable(NCafeAreaType area) {
    const auto finder = pathFinder.Get(area);
    if (!finder) return;

    // Starts afresh, since furniture that was moved or removed would otherwise keep its old nodes
    // blocked. The node list is taken last, once all blocks are in.
    finder->ClearAllBlock();
    const auto& utils = NCafeManager::Utils;
    for (const auto& node : utils->GetChildNodes(NCafeManager::Settings->AreaFloor(area))) {
        const auto item = node->Data();
        if (!item || utils->IsCarptet(item) || utils->IsFloor(item)) continue;
        const Rect& cells = item->Region;
        finder->UpdateNodeWalkState(Cut(cells.xMin), Cut(cells.yMin), Cut(cells.XMax()), Cut(cells.YMax()),
                                    EAStarPathState::NoWalkable);
    }
    finder->GetNodesByExcludeState(EAStarPathState::NoWalkable, walkableGrid[area]);
}

// Subtracts the half cell that WorldPos2GridPos adds; change both together, or cells no longer
// survive the round trip.
Vec3 NCafePathController::GridPos2WorldPos(NCafeAreaType area, SVector2 cell) const {
    const auto grid = floorGrid.Get(area);
    if (!grid) return {};
    Vec3 position;
    Log::Guard("NCafePathController.GridPos2WorldPos",
               [&] { position = grid->GetGridPos(cell.x, cell.y) - HalfCell(); });
    return position;
}

Vec2 NCafePathController::WorldPos2GridPos(NCafeAreaType area, Vec3 pos) const {
    const auto grid = floorGrid.Get(area);
    if (!grid) return {};
    Vec2 cell;
    Log::Guard("NCafePathController.WorldPos2GridPos", [&] { cell = grid->GetGridIndex(pos + HalfCell()); });
    return cell;
}

NCafePathController::Nodes NCafePathController::FreeNodes(NCafeAreaType area) const {
    const Nodes* nodes = walkableGrid.Find(area);
    if (!nodes) return {};
    const auto& settings = NCafeManager::Settings;
    const SVector2 size(static_cast<int>(settings->FloorSize(area).x), static_cast<int>(settings->FloorSize(area).y));
    const auto blocks = settings->GetPathBlocks(settings->AreaFloor(area));

    // A block holds its least x and y, then its greatest, all inclusive: {2, 3, 4, 5} takes out
    // node (4, 5) but not (5, 5). Shorter entries are ignored.
    const auto isBlocked = [&](Vec2 node) {
        return std::ranges::any_of(blocks, [&](const auto& b) {
            return b.size() >= 4 && node.x >= b[0] && node.x <= b[2] && node.y >= b[1] && node.y <= b[3];
        });
    };
    Nodes free;
    for (const Vec2 node : *nodes)
        if (!IsAtEdge(node, size) && !isBlocked(node)) free.push_back(node);
    return free;
}

SVector2 NCafePathController::RandomWalkableGrid(std::uint32_t, NCafeAreaType area) const {
    Nodes nodes = FreeNodes(area);
    const bool staysInside = Random::Float(0, 1) > 0.5f; // an eighth of the floor away from its edges
    if (staysInside) {
        const Vec2 size = NCafeManager::Settings->FloorSize(area);
        const Vec2 margin(std::floor(size.x / 8), std::floor(size.y / 8));
        // Works on a copy, so the full list remains if the margin leaves nothing. On a floor of 20
        // by 16 the margin is 2 each way, which keeps x from 2 to 18 and y from 2 to 14.
        Nodes inner = nodes;
        std::erase_if(inner, [&](Vec2 node) {
            return node.x < margin.x || node.x > size.x - margin.x || node.y < margin.y || node.y > size.y - margin.y;
        });
        if (!inner.empty()) nodes = std::move(inner);
    }
    // Zero can't be mistaken for a free cell, because FreeNodes drops nodes with x or y at 0. The
    // index relies on Random::Int leaving out its upper bound.
    return nodes.empty() ? SVector2::zero : SVector2(nodes[Random::Int(0, static_cast<int>(nodes.size()))]);
}

SVector2 NCafePathController::RandomWallableGrid(NCafeAreaType area, int& wallIndex) const {
    const Vec2 size = NCafeManager::Settings->FloorSize(area);
    // On a floor of 20 by 16, index 1 gives x 1 with y from 0 to 15. The others take x from 1 to
    // 10, with y 15 for index 0 and y 1 otherwise. The node lists aren't consulted.
    wallIndex = Random::Int(0, 3);
    if (wallIndex == 1) return {1.0f, Random::Float(0, size.y - 1)};
    const float along = Random::Float(1, size.x * 0.5f);
    return wallIndex == 0 ? SVector2(along, size.y - 1) : SVector2(along, 1.0f);
}

Vec3 NCafePathController::GetEmptyPos(NCafeAreaType area) const {
    const Nodes* walkable = walkableGrid.Find(area);
    if (!walkable || walkable->empty()) return GridPos2WorldPos(area, SVector2::zero);

    // Girls and pets are reduced to their nearest nodes to compare them with the free ones. If
    // these are all taken, the result is the default vector, not the place of node zero as above.
    Nodes occupied;
    const auto occupy = [&](const Ref<SceneObject>& object) {
        const Vec3 node = WorldPos2NearestGridPos(area, object->Position());
        occupied.emplace_back(node.x, node.y);
    };
    NCafeManager::Character->ForeachGirl([&](const Ref<NCafeGirl>& girl) { occupy(girl->Object()); });
    for (const auto& [id, pet] : NCafeManager::Pet->PetList)
        if (pet) occupy(pet->Object());

    Nodes free = FreeNodes(area);
    std::erase_if(free, [&](Vec2 node) { return std::ranges::find(occupied, node) != occupied.end(); });
    if (free.empty()) return {};
    return GridPos2WorldPos(area, SVector2(free[Random::Int(0, static_cast<int>(free.size()))]));
}

bool NCafePathController::IsWalkable(NCafeAreaType area, SVector2 cell) const {
    return IsWalkable(area, Vec2(static_cast<float>(cell.x), static_cast<float>(cell.y)));
}

std::optional<NCafePathController::Points> NCafePathController::GetPath(NCafeAreaType area, SVector2 start,
                                                                        SVector2 end) {
    const auto finder = pathFinder.Get(area);
    if (!finder) return std::nullopt;
    // The shared tmpPoints is overwritten by each search, so the points are copied out below.
    // Equal cells also give an empty path; callers must compare the cells to tell arrival from no
    // way.
    finder->FindPath(start.x, start.y, end.x, end.y, tmpPoints);

    Points path;
    if (start != end)
        for (const Vec2 node : tmpPoints) path.push_back(GridPos2WorldPos(area, SVector2(node)));
    return path;
}

NCafePathController::Points NCafePathController::SimplePath(const Points& path) {
    if (path.size() < 2) return path;
    Points thinned = {path[0], path[1]};
    Vec3 step = path[1] - path[0];
    for (std::size_t i = 2; i < path.size(); ++i) {
        // thinned.back() is always path[i - 1] here, so this compares neighbouring steps. With x
        // of 0, 1, 2, 3 the last point moves along and leaves 0 and 3; a turn keeps its corner.
        if (path[i] - thinned.back() == step) {
            thinned.back() = path[i];
        } else {
            step = path[i] - thinned.back();
            thinned.push_back(path[i]);
        }
    }
    return thinned;
}
} // namespace Game
