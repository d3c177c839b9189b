/*
 * Turns taps into a chosen cell and moves the camera over the board. A tap on a monster or the
 * road ends in Check, which looks for a way and, if the cell has an event, starts a glide towards
 * it. GlideTo just stores a target and an action; repeated calls of ResetCamera do the moving and
 * run the action after arrival. In the meantime resetCamera is false, which holds back taps on the
 * road and dragging.
 */
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "features/world/boards/GridMapMgr.h"
#include "game/ui/CanvasCamera.h"
#include <algorithm>
#include <array>

namespace Game {
using namespace Engine;
using Cell = GridMapMgr::Cell;
using ObjectPtr = GridMapMgr::ObjectPtr;

namespace {
constexpr float CameraDistance = 6;  // to the right of what it looks at, and in front of it
constexpr float DragFactor = 0.003f; // from pixels
constexpr float ArrivedDistance = 1e-5f;
constexpr float HalfDiagonal = 0.70710678f;

// Returns where the camera stands to look at a point, at its own height.
Vec3 Framing(const Ref<Camera>& camera, Vec3 point) {
    // The point (10, 4) on the ground is seen from (16, -2).
    return {point.x + CameraDistance, camera->Object()->Position().y, point.z - CameraDistance};
}
} // namespace

// Taps

void GridMapMgr::GetPlayerInput() {
    if (!Input::PointerDown() || CanvasCamera::IsPointerOverUI() || CheckHasUI()) return;
    const auto camera = Camera::Main();
    if (!camera) return;

    const auto ray = camera->ScreenToRay(Input::Pointer());
    Physics::RayAll(ray.origin, ray.direction, Physics::Endless, hits, Layers::Everything);
    const auto firstOn = [this](std::string_view layer) {
        const int number = Layers::Number(layer);
        return std::ranges::find_if(hits, [=](const Hit& hit) { return hit.collider->Object()->Layer() == number; });
    };
    // A monster wins over the road wherever both are hit, so it can be tapped although the ray
    // goes on to the ground.
    if (const auto monster = firstOn("Monster"); monster != hits.end()) {
        // The cells hold the event's object, which ClickMonster compares, and the collider may sit
        // on a part below it.
        const auto body = monster->collider->InBody();
        ClickMonster(body ? body->Object() : monster->collider->Object());
    } else if (const auto road = firstOn("road"); road != hits.end()) {
        ClickPos(road->point);
    }
}

void GridMapMgr::ClickMonster(const ObjectPtr& monster) {
    for (const auto& column : curMapInfo->GridArr) {
        const auto cell = std::ranges::find(column, monster, &GridInfo::obj);
        if (cell == column.end()) continue;
        Check((*cell)->coordinate.x, (*cell)->coordinate.y);
        return;
    }
}

void GridMapMgr::ClickPos(Vec3 position) {
    if (IsMoveGranted() || !resetCamera || Lua::Call<bool>("RemakeActivity.IsInAuto")) return;
    const Int2 cell = CellBelow(position);
    Check(cell.x, cell.y);
}

// Choosing a cell

void GridMapMgr::Check(int PosX, int PosY) {
    if (IsMoveGranted()) return;

    // The glide's action shares ownership of this map, so it stays valid even if the manager moves
    // on to another one.
    const std::shared_ptr<GridMapInfo> info = curMapInfo;
    const Cell cell = GetGridInfo(PosX, PosY);
    // The token's own cell needs no way: the path is empty, the cost 0 and arrival certain.
    if (cell && info->TeamPos == cell->coordinate) {
        info->movePath.clear();
        info->lastClickPoint = cell->coordinate;
        info->lastClickPointCanArrive = true;
        info->lastClickPointConsume = 0;
        CheckFight(cell);
        return;
    }
    // A missing cell has been refused by the first condition, so the second may use the pointer.
    if (!CheckCanAndMoveTo(PosX, PosY) || !cell->HasEvent()) return;
    GlideTo(cell, [info, cell] {
        // Cost and reach are read when the glide is over, not when it starts.
        Lua::Call("GridActLogic.ShowGridInfo", cell->EventID, cell->Passed, info->lastClickPointCanArrive,
                  info->lastClickPointConsume, cell->coordinate.x, cell->coordinate.y);
    });
}

bool GridMapMgr::CheckCanAndMoveTo(int x, int y) {
    const Cell cell = GetGridInfo(x, y);
    if (!cell || IsMoveGranted()) return false;

    // The choice is remembered even if no way is found below.
    if (cell->IsCanMove) curMapInfo->lastClickPoint = cell->coordinate;
    // 990 still counts as road; anything above, such as NoRoad with 999, does not.
    if (cell->itemId > GridInfo::MaxItemOnRoad) return false;
    // False here means that there is nowhere to go, although the fight on this cell may be shown.
    if (cell->coordinate == curMapInfo->TeamPos) {
        CheckFight(cell);
        return false;
    }
    return CheckHasPath(curMapInfo->TeamPos, cell->coordinate);
}

bool GridMapMgr::CheckFight(const Cell& grid) {
    if (!grid || !Lua::Call<bool>("GridActLogic.IsFightGrid", grid->EventID)) return false;
    GlideTo(grid, [grid] { Lua::Call("GridActLogic.ShowGridInfo", grid->EventID, grid->Passed); });
    return true;
}

void GridMapMgr::CheckHinder() {
    if (const Cell barrier = GetRoundHinderGrid(curMapInfo->TeamPos))
        GlideTo(barrier, [this, barrier] { ShowBeside(barrier, /*isOwnCell=*/false); });
}

void GridMapMgr::ShowBeside(const Cell& cell, bool isOwnCell) {
    // The null stands where Check passes the cost, so that the coordinates keep their places in
    // the argument list.
    Lua::Call("GridActLogic.ShowGridInfo", cell->EventID, cell->Passed, isOwnCell, nullptr, cell->coordinate.x,
              cell->coordinate.y);
}

void GridMapMgr::GoToItem(int x, int y) {
    // Scripts count cells from 1: their (1, 1) is (0, 0) here. TouchItem converts the other way.
    if (Ins) Ins->CheckCanAndMoveTo(x - 1, y - 1);
}

void GridMapMgr::TouchItem(int x, int y) { Lua::Call("RemakeActivity.TeamTouchItem", x + 1, y + 1); }

// Beside the token

std::vector<Cell> GridMapMgr::Neighbours(Int2 around) const {
    std::vector<Cell> cells;
    // The order matters to callers that return the first match: lower x, lower y, higher x, higher
    // y. Places without a cell are left out.
    for (const Int2 step : {Int2{-1, 0}, Int2{0, -1}, Int2{1, 0}, Int2{0, 1}})
        if (const Cell cell = GetGridInfo(around.x + step.x, around.y + step.y)) cells.push_back(cell);
    return cells;
}

Cell GridMapMgr::GetRoundHinderGrid(Int2 around) const {
    for (const Cell& cell : Neighbours(around))
        if (cell->HasEvent() && !cell->CanPass && !cell->Passed) return cell;
    return nullptr;
}

Cell GridMapMgr::GetRoundFightEventGrid(Int2 around) const {
    std::vector<Cell> cells = Neighbours(around);
    // Put in front, so that a fight on the token's own cell comes before those beside it.
    if (const Cell own = GetGridInfo(around.x, around.y)) cells.insert(cells.begin(), own);
    for (const Cell& cell : cells)
        if (Lua::Call<bool>("GridActLogic.IsFightGrid", cell->EventID)) return cell;
    return nullptr;
}

int GridMapMgr::GetHinderEventID() {
    const Cell barrier = Ins ? Ins->GetRoundHinderGrid(Ins->curMapInfo->TeamPos) : nullptr;
    return barrier ? barrier->EventID : 0;
}

bool GridMapMgr::CheckIsRoundGrid(int x, int y) {
    return Ins && GridSearch::GetDis(Ins->curMapInfo->TeamPos, {x, y}) == 1;
}

// The camera

void GridMapMgr::GlideTo(const Cell& cell, const Action& then) {
    const auto camera = Camera::Main();
    if (!camera || IsMoveGranted()) return;
    resetCamera = false;
    resetPos = Framing(camera, cell->pos);
    curMapInfo->resetCameraEndCall = then;
}

void GridMapMgr::ResetCamera() {
    const auto camera = Camera::Main();
    if (!camera || !curMapInfo->resetCameraEndCall) return;
    // The call that arrives sets the flag, and the next one comes in here to run the action.
    if (resetCamera) {
        resetPos.reset();
        // Taken out before it runs, so that the action can start another glide without having it
        // erased.
        const Action call = std::exchange(curMapInfo->resetCameraEndCall, {});
        call();
        return;
    }

    const ObjectPtr eye = camera->Object();
    const ObjectPtr& token = curMapInfo->airship;
    // Without a stored target the camera returns to the token, or stays where it is if there is
    // none.
    const Vec3 target = resetPos ? *resetPos : token ? Framing(camera, token->Position()) : eye->Position();
    const Vec3 way = target - eye->Position();
    const float step = Time::Delta() * cameraMoveSpeed;
    // A rest no longer than one step is covered at once, which prevents overshooting: with a step
    // of 0.2, a rest of 0.15 ends the glide. The small minimum lets it end even when no time has
    // passed.
    if (way.Length() > std::max(step, ArrivedDistance)) {
        eye->SetPosition(eye->Position() + way.Normalized() * step);
        return;
    }
    eye->SetPosition(target);
    resetCamera = true;
}

void GridMapMgr::CameraFollow() {
    const auto camera = Camera::Main();
    if (camera && curMapInfo->airship) camera->Object()->SetPosition(Framing(camera, curMapInfo->airship->Position()));
}

void GridMapMgr::UpdateCameraMove() {
    const auto& touches = Input::Touches();
    if (touches.size() != 1 || touches.front().phase != TouchPhase::Moved || CanvasCamera::IsPointerOverUI()) return;
    const Vec2 movement = touches.front().movement;
    // Sideways the camera moves against the finger, so that the ground seems to follow it.
    MoveCamera(-movement.x * moveSpeedx * DragFactor, movement.y * moveSpeedy * DragFactor);
}

void GridMapMgr::MoveCamera(float x, float z) {
    const auto camera = Camera::Main();
    // A waiting action also blocks dragging, as the camera has to stay on its cell until that has
    // run.
    if (!camera || !resetCamera || curMapInfo->resetCameraEndCall || CheckHasUI()) return;

    const Vec3 from = camera->Object()->Position();
    // Turns the movement by 45 degrees to suit the slanting view, keeping its length: x = 1 alone
    // becomes about 0.71 on both axes.
    const float newX = from.x + (x + z) * HalfDiagonal;
    const float newZ = from.z - (z - x) * HalfDiagonal;
    // The boundaries apply to the point looked at, so they are shifted by the camera's distance
    // from it.
    camera->Object()->SetPosition(
        {std::min(BOUNDARY_MAX_X + CameraDistance, std::max(newX, BOUNDARY_MIN_X + CameraDistance)), from.y,
         std::min(BOUNDARY_MAX_Z - CameraDistance, std::max(newZ, BOUNDARY_MIN_Z - CameraDistance))});
}

bool GridMapMgr::CheckHasUI() { return Lua::Call<bool>("GridActLogic.CheckHasUI"); }
} // namespace Game
