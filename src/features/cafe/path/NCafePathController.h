#pragma once
#include "core/SVector2.h"
#include "engine/containers/OrderedMap.h"
#include "engine/navigation/Navigation.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/frame/NCafeTypes.h"
#include "features/cafe/grid/AStarPathFinding.h"

namespace Game {
class NCafeGrid;

// Where actors can stand and walk. Each room has nodes at the corners of its floor's cells; furniture blocks them.
class NCafePathController : public NCafeController {
  public:
    using Points = std::vector<Engine::Vec3>;

    void OnEnter() override;
    void OnLeave() override;
    void UpdateWalkable(NCafeAreaType area); // furniture has changed

    Engine::Vec3 GridPos2WorldPos(NCafeAreaType area, SVector2 cell) const;
    Engine::Vec2 WorldPos2GridPos(NCafeAreaType area, Engine::Vec3 pos) const;

    // Random free cells, away from the configured blocks; zero if there is none.
    SVector2 RandomWalkableGrid(std::uint32_t guid, NCafeAreaType area) const;
    SVector2 RandomWallableGrid(NCafeAreaType area, int& wallIndex) const; // at a wall
    Engine::Vec3 GetEmptyPos(NCafeAreaType area) const;                    // where neither girl nor pet stands

    bool IsWalkable(NCafeAreaType area, SVector2 cell) const;
    // Returns nothing for an area without nodes, and no points if there is no way.
    std::optional<Points> GetPath(NCafeAreaType area, SVector2 start, SVector2 end);
    // Drops the points within straight runs of equal steps.
    static Points SimplePath(const Points& path);

    // Nearest nodes, and the navigation mesh (NCafePathControllerNav.cpp).
    Engine::Vec3 WorldPos2NearestGridPos(NCafeAreaType area, Engine::Vec3 pos) const;
    Engine::Vec3 WorldPos2NearestWorldPos(NCafeAreaType area, Engine::Vec3 pos) const;
    bool IsWalkable(NCafeAreaType area, Engine::Vec2 node) const;
    bool NavIsReachalbe(Engine::Vec3 start, Engine::Vec3 end);
    int NavCalcPathCost(Engine::Vec3 start, Engine::Vec3 end); // the largest int if there is no way

    DESCRIBE_CLASS(NCafePathController, (NCafeController)); // in the source

  private:
    using Finder = AStarPath::AStarPathFinding;
    using Nodes = std::vector<Engine::Vec2>;

    // Returns the walkable nodes that are neither at the edge of the floor nor in a block.
    Nodes FreeNodes(NCafeAreaType area) const;

    Engine::OrderedMap<NCafeAreaType, std::shared_ptr<Finder>> pathFinder;
    Engine::OrderedMap<NCafeAreaType, Nodes> walkableGrid;
    Engine::OrderedMap<NCafeAreaType, std::shared_ptr<NCafeGrid>> floorGrid;
    Nodes tmpPoints;
    Engine::NavigationPath calcPath;
};
} // namespace Game
