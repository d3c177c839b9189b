#pragma once
#include "features/cafe/grid/AStarPathFinding.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"

namespace Game {
// Where girls can walk in the shown room, cell by cell, and drawings of that for checking by eye.
class RoomDiyPathController {
  public:
    using Points = std::vector<Engine::Vec3>;

    void Init();
    void OnDestroy();

    void UpdateGridWalkable(); // after each change of the furniture

    SVector2 GetGridIndex(Engine::Vec3 point) const; // (0, 0) before there is a grid
    bool IsGridValid(SVector2 cell) const;
    Engine::Vec3 GetWorldPosByGridPos(SVector2 cell) const;
    SVector2 GetRandomWalkableGrid() const; // (0, 0) if there is none
    // Returns the points after the start up to the end; none if there is no way, or both are the same cell.
    Points GetPath(SVector2 start, SVector2 end) const;
    Points GetPathRound(const std::vector<SVector2>& others, SVector2 start, SVector2 end) const; // where they stand

    void DrawPathGrid(const Points& points) const;
    void SetPathShow(bool isShown);
    void SetPathClick(bool isOn); // whether touches can hit the floor's cells

  private:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void CreateFloor();
    void ShowAll(bool isShown) const;
    Points FindPath(AStarPath::AStarPathFinding& finding, SVector2 start, SVector2 end) const;
    void DrawCells(const ObjectPtr& overlay, AStarPath::EAStarPathState state) const;

    std::unique_ptr<AStarPath::AStarPathFinding> pathFinding; // null outside the scene
    std::unique_ptr<RoomDiyGridInfo> pathGridInfo;
    ObjectPtr objFloor;
    ObjectPtr objHintGrid, objBlockGrid, objInteractiveGrid; // overlays: the last way, blocked cells, others
    bool showDebug = false;
    AStarPath::AStarPathFinding::Points lstWalkableGrid;
};
} // namespace Game
