/*
 * Holds the walking grid of the shown room and turns cells into world points and back. Init builds
 * the grid and the floor mesh, whose layout later gives that conversion. UpdateGridWalkable then
 * fills in the blocked cells from the furniture; until it has run, there is no list of walkable
 * cells to draw a random one from. Before Init and after OnDestroy the queries answer with zero,
 * false or an empty path instead of failing.
 */
#include "features/cafe/room/girls/RoomDiyPathController.h"
#include "engine/bundle/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/random/Random.h"
#include "engine/scene/Scene.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/house/RoomDiyManager.h"

namespace Game {
using AStarPath::EAStarPathState;

void RoomDiyPathController::Init() {
    const Engine::Vec2 size = GirlsRooms().GetFloorSize();
    // The same floor size shapes the mesh in CreateFloor, so a cell has the same index in the path
    // grid and on the floor.
    pathFinding = std::make_unique<AStarPath::AStarPathFinding>(Engine::Cut(size.x), Engine::Cut(size.y));
    // Inactive objects must be included: ShowAll switches the overlays off, and a later Init would
    // otherwise miss them.
    const auto find = [](const char* path) { return Engine::Scene::Find(path, Engine::Include::Inactive); };
    objHintGrid = find("Program/PathHintGrid");
    objBlockGrid = find("Program/PathBlockGrid");
    objInteractiveGrid = find("Program/PathInteractiveGrid");
    CreateFloor();
    SetPathClick(false);
    showDebug = false;
    // Called directly, because SetPathShow returns early when the flag already has the wanted
    // value and would leave a freshly copied floor as it is.
    ShowAll(false);
}

void RoomDiyPathController::OnDestroy() {
    pathFinding.reset();
    pathGridInfo.reset();
    objFloor = objHintGrid = objBlockGrid = objInteractiveGrid = nullptr;
    lstWalkableGrid.clear();
}

void RoomDiyPathController::CreateFloor() {
    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    const ObjectPtr program = Engine::Scene::Find("Program", Engine::Include::Inactive);
    objFloor = Engine::Scene::Copy(GirlsRooms().diyPool->GetMeshTemplate(), {.parent = program});
    objFloor->SetLocalPosition({0, settings.GridOffsetY, 0});
    objFloor->SetName("path_grid");
    objFloor->SetTag("CoffeeDiyRoom");
    const auto mesh = objFloor->GetOrAdd<Engine::MeshHolder>();
    if (const auto collider = objFloor->Get<Engine::MeshCollider>()) collider->SetMesh(mesh->OwnMesh());
    Engine::Resources::Adopt(mesh->OwnMesh()); // the collider may hold it longer than its holder
    const CellMesh::Layout layout{.size = GirlsRooms().GetFloorSize(), .cell = settings.GetGridStep()};
    // What Draw returns is kept: GetGridIndex and GetWorldPosByGridPos read their answers from it.
    pathGridInfo = std::make_unique<RoomDiyGridInfo>(CellMesh::Draw(mesh, layout));
}

void RoomDiyPathController::ShowAll(bool isShown) const {
    for (const ObjectPtr& object : {objFloor, objHintGrid, objBlockGrid, objInteractiveGrid})
        if (object) object->SetActive(isShown);
}

void RoomDiyPathController::SetPathShow(bool isShown) {
    if (isShown == showDebug) return;
    showDebug = isShown;
    ShowAll(isShown);
}

// Switches only the collider, so the floor's cells can be drawn without taking touches.
void RoomDiyPathController::SetPathClick(bool isOn) {
    const auto collider = objFloor ? objFloor->Get<Engine::MeshCollider>() : nullptr;
    if (collider) collider->SetEnabled(isOn);
}

// Starts from a cleared grid each time, so a piece that was moved or removed leaves no blocked
// cells behind.
void RoomDiyPathController::UpdateGridWalkable() {
    if (!pathFinding) return;
    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    pathFinding->ClearAllBlock();
    for (const DiyNode::Ptr& node : GirlsRooms().roomController->GetChildNodes(settings.FloorId)) {
        const auto piece = node->Data();
        // The floor's own region would block the room, and girls may walk over carpets, so neither
        // counts as an obstacle.
        if (!piece || piece->Type() == static_cast<int>(settings.FloorId) || piece->Type() == settings.CarpetType)
            continue;
        const Engine::Rect& cells = piece->Region();
        pathFinding->UpdateNodeWalkState(Engine::Cut(cells.xMin), Engine::Cut(cells.yMin), Engine::Cut(cells.XMax()),
                                         Engine::Cut(cells.YMax()), EAStarPathState::NoWalkable);
    }
    DrawCells(objBlockGrid, EAStarPathState::NoWalkable);
    DrawCells(objInteractiveGrid, EAStarPathState::Other);
    // Asks for all that isn't blocked, so cells in the state Other count as walkable too.
    pathFinding->GetNodesByExcludeState(EAStarPathState::NoWalkable, lstWalkableGrid);
}

void RoomDiyPathController::DrawCells(const ObjectPtr& overlay, EAStarPathState state) const {
    const auto mesh = overlay ? overlay->Get<Engine::MeshHolder>() : nullptr;
    if (!mesh) return;
    AStarPath::AStarPathFinding::Points cells;
    pathFinding->GetNodesByState(state, cells);
    Points centers;
    for (const Engine::Vec2 cell : cells) centers.push_back(GetWorldPosByGridPos(SVector2(cell)));
    CellMesh::Draw(mesh, centers, GirlsRooms().diyCfg->GetGridStep());
}

void RoomDiyPathController::DrawPathGrid(const Points& points) const {
    const auto mesh = objHintGrid ? objHintGrid->Get<Engine::MeshHolder>() : nullptr;
    if (mesh) CellMesh::Draw(mesh, points, GirlsRooms().diyCfg->GetGridStep());
}

// The (0, 0) given without a mesh is also a real cell, so a caller can't tell the two apart by the
// result.
SVector2 RoomDiyPathController::GetGridIndex(Engine::Vec3 point) const {
    return pathGridInfo && pathGridInfo->Mesh ? SVector2(pathGridInfo->GetGridIndex(point)) : SVector2();
}

// The upper bounds are left out: with a width of 10, x may be 0 to 9.
bool RoomDiyPathController::IsGridValid(SVector2 cell) const {
    return pathFinding && cell.x >= 0 && cell.y >= 0 && cell.x < pathFinding->width && cell.y < pathFinding->height;
}

Engine::Vec3 RoomDiyPathController::GetWorldPosByGridPos(SVector2 cell) const {
    return pathGridInfo && pathGridInfo->Mesh ? pathGridInfo->GetGridPos(cell.x, cell.y) : Engine::Vec3();
}

SVector2 RoomDiyPathController::GetRandomWalkableGrid() const {
    if (lstWalkableGrid.empty()) return {};
    // Relies on Int leaving out its upper bound: with 3 cells the index must be 0, 1 or 2.
    return SVector2(lstWalkableGrid[Engine::Random::Int(0, static_cast<int>(lstWalkableGrid.size()))]);
}

RoomDiyPathController::Points RoomDiyPathController::GetPath(SVector2 start, SVector2 end) const {
    return pathFinding ? FindPath(*pathFinding, start, end) : Points();
}

RoomDiyPathController::Points RoomDiyPathController::GetPathRound(const std::vector<SVector2>& others, SVector2 start,
                                                                  SVector2 end) const {
    if (!pathFinding) return {};
    // The search runs on a copy, so the cells blocked for the other girls are forgotten afterwards
    // and the furniture's grid stays as it was.
    AStarPath::AStarPathFinding withOthers = *pathFinding;
    // Blocks the 3 by 3 cells around each girl: one at (4, 4) closes x and y from 3 to 5. If the
    // end is (5, 4), that cell is left as the furniture has it, so she can still arrive beside
    // another girl. The validity check drops neighbours past the edge, such as x = -1 for a girl
    // at x = 0.
    for (const SVector2 other : others)
        for (int x = other.x - 1; x <= other.x + 1; ++x)
            for (int y = other.y - 1; y <= other.y + 1; ++y)
                if (IsGridValid({x, y}) && SVector2(x, y) != end)
                    withOthers.SetNodeWalkState(x, y, EAStarPathState::NoWalkable);
    return FindPath(withOthers, start, end);
}

RoomDiyPathController::Points RoomDiyPathController::FindPath(AStarPath::AStarPathFinding& finding, SVector2 start,
                                                              SVector2 end) const {
    Points points;
    if (start == end) return points;
    AStarPath::AStarPathFinding::Points cells;
    finding.FindPath(start.x, start.y, end.x, end.y, cells);
    for (const Engine::Vec2 cell : cells) points.push_back(GetWorldPosByGridPos(SVector2(cell)));
    return points;
}
} // namespace Game
