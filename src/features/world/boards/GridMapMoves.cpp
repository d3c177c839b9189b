/*
 * Carries a move from the request to the arrival. BeginMove2Target and ClearHinderAndMove send the
 * way to the script; its answer, DoBeginMove, sends the camera back to the token, and BeginMove
 * follows once it is there. UpdateMove then walks the way frame by frame, calling Passed for the
 * cells reached, until EndMove clears it and Arrive plans the rest or shows what waits there. The
 * way in movePath runs from the target at index 0 back to the start, and moveEndCall marks a
 * granted move.
 */
#include "core/Lua.h"
#include "engine/time/Time.h"
#include "features/world/boards/GridMapMgr.h"
#include <algorithm>

namespace Game {
using namespace Engine;
using Cell = GridMapMgr::Cell;

namespace {
constexpr float TokenSpeed = 5;
constexpr float ReachedDistance = 0.2f;
constexpr float MarkHeight = 1.5f;

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
} // namespace

bool GridMapMgr::IsMoveGranted() const { return curMapInfo->IsInMove || curMapInfo->moveEndCall; }

bool GridMapMgr::CheckIsInMove() { return Ins && Ins->curMapInfo->IsInMove; }

// Asking for a move

bool GridMapMgr::BeginMove2Target(int nEvent, const Action& action) {
    if (!Ins || Ins->IsMoveGranted() || !Ins->resetCamera) return false;

    const std::shared_ptr<GridMapInfo> info = Ins->curMapInfo;
    info->levelCallEventID = nEvent;
    info->levelCall = nEvent == 0 ? Action() : action;
    if (info->movePath.empty()) {
        Lua::Call("GridActLogic.InSitu");
        return true;
    }
    // A way of one cell means that the token can't take a step, so a fight on its cell or beside
    // it is shown instead of asking the script for a move.
    if (info->movePath.size() == 1) {
        const Cell fight = Ins->GetRoundFightEventGrid(info->TeamPos);
        const bool isOwnCell = fight && fight->coordinate == info->TeamPos;
        if (fight) Ins->ShowBeside(fight, isOwnCell);
        return isOwnCell;
    }

    Ins->pathIDLst.clear();
    for (const Cell& cell : info->movePath) Ins->pathIDLst.push_back(cell->ID);
    Lua::Call("GridActLogic.Move", std::vector<int>(Ins->pathIDLst));
    return false;
}

bool GridMapMgr::ClearHinderAndMove(int PosX, int PosY) {
    if (!Ins || Ins->IsMoveGranted() || !Ins->resetCamera) return false;

    const Cell barrier = Ins->GetGridInfo(PosX, PosY);
    const Cell own = Ins->GetGridInfo(Ins->curMapInfo->TeamPos.x, Ins->curMapInfo->TeamPos.y);
    if (!barrier || !own || !barrier->HasEvent()) return false;

    // The way is set by hand, and CanPass opened, before the script is asked, since its
    // DoBeginMove may come at once. With the barrier in front, that call keeps this way.
    Ins->curMapInfo->movePath = {barrier, own};
    SetPassHinder(barrier, /*isOpenAlready=*/false);
    barrier->CanPass = true;
    Lua::Call("GridActLogic.Move", std::vector<int>{barrier->ID, own->ID});
    return true;
}

// The move

void GridMapMgr::DoBeginMove(int x, int y) {
    const Cell cell = CellOfActive(x, y);
    if (!cell || !Ins->curMapInfo->airship || Ins->IsMoveGranted()) return;

    GridMapInfo& info = *Ins->curMapInfo;
    if (cell->EventID != info.levelCallEventID) {
        info.levelCallEventID = 0;
        info.levelCall = {};
    }
    // Another cell may have been chosen before the move was granted.
    if (!info.movePath.empty() && info.movePath.front() != cell) Ins->CheckHasPath(info.TeamPos, cell->coordinate);
    // Without a way, the token stays where it is.
    const Int2 end = info.movePath.empty() ? info.TeamPos : info.movePath.front()->coordinate;
    const Ref<GridMapMgr> self = Ins;
    // The end is copied, so a later choice can't change where this move arrives.
    info.moveEndCall = [self, end] { self->Arrive(end); };
    info.resetCameraEndCall = [self] { self->BeginMove(); };
    Ins->resetCamera = false;
    Ins->resetPos.reset();
}

void GridMapMgr::BeginMove() {
    GridMapInfo& info = *curMapInfo;
    if (info.IsInMove) return;
    info.IsInMove = true;
    // Index of the first cell after the start: 2 in a way of 4. A way of one cell gives 0, its own
    // cell.
    info.nowMoveId = std::max(static_cast<int>(info.movePath.size()) - 2, 0);
    if (!info.movePath.empty()) NowTargetPos = info.movePath[info.nowMoveId]->pos;
}

void GridMapMgr::UpdateMove() {
    const std::shared_ptr<GridMapInfo> info = curMapInfo;
    if (!info->IsInMove || !info->airship) return;

    const auto cellOfWay = [&](int index) {
        const bool isThere = index >= 0 && index < static_cast<int>(info->movePath.size());
        return isThere ? info->movePath[index] : nullptr;
    };
    const Vec3 way = Flat(info->airship->Position() - NowTargetPos);
    const Cell before = cellOfWay(info->nowMoveId + 1);
    // Catches a token that has jumped over the cell: at 5 units a second, a frame of 0.1 seconds
    // covers 0.5 units, more than the 0.4 that lie within reach on both sides.
    const bool isPast = before && Dot(NowTargetPos - before->pos, way) > 0;
    if (const Cell reached = cellOfWay(info->nowMoveId); reached && (isPast || way.Length() < ReachedDistance)) {
        --info->nowMoveId;
        info->TeamPos = reached->coordinate;
        Passed(reached);
        if (!info->IsInMove) return; // a script has built another map
    }

    const Cell next = cellOfWay(info->nowMoveId);
    if (!next) {
        EndMove();
        return;
    }
    NowTargetPos = next->pos;
    info->MoveDir = Flat((NowTargetPos - info->airship->Position()).Normalized());
    info->airship->SetForward(info->MoveDir);
    info->airship->Move(info->MoveDir.Normalized() * TokenSpeed * Time::Delta(), Space::World);
}

void GridMapMgr::EndMove() {
    GridMapInfo& info = *curMapInfo;
    info.IsInMove = false;
    info.nowMoveId = 0;
    info.MoveDir = {};
    info.movePath.clear();
    // Taken out before the call: Arrive may run a script that grants the next move, which sets
    // moveEndCall anew.
    const Action call = std::exchange(info.moveEndCall, {});
    call();
}

void GridMapMgr::Passed(const Cell& grid) {
    // A passed cell costs nothing again and gives no second reward.
    if (!grid || grid->Passed) return;
    grid->Passed = true;
    curMapInfo->lastClickPointConsume -= ConsumeVal;
    UpdateConsume();
    if (grid->HasEvent()) Lua::Call("GridActLogic.GetReward", grid->EventID);
    SetRoadPassed(grid);
    SetOpenBox(grid, /*isOpenAlready=*/false);
}

void GridMapMgr::Arrive(Int2 cell) {
    const std::shared_ptr<GridMapInfo> info = curMapInfo;
    info->TeamPos = cell;
    if (info->lastClickPoint && *info->lastClickPoint != cell) CheckHasPath(cell, *info->lastClickPoint);

    // The request's callback takes the place of showing a fight or a barrier. It is emptied before
    // it runs, so that it can set up the next one.
    if (const Action call = std::exchange(info->levelCall, {})) {
        info->levelCallEventID = 0;
        call();
    } else if (!CheckFight(GetGridInfo(cell.x, cell.y))) {
        CheckHinder();
    }
}

void GridMapMgr::UpdateTargetEff() {
    const GridMapInfo& info = *curMapInfo;
    const Cell chosen = info.lastClickPoint ? GetGridInfo(info.lastClickPoint->x, info.lastClickPoint->y) : nullptr;
    // Without a choice effpos keeps its last value, and both marks are hidden.
    if (chosen) effpos = chosen->pos + Vec3::Up * MarkHeight;
    const auto show = [&](const ObjectPtr& mark, bool isShown) {
        if (!mark) return;
        mark->SetPosition(effpos);
        mark->SetActive(isShown);
    };
    show(info.Ring, chosen != nullptr);
    show(info.Arrow, chosen && !chosen->HasEvent());
}
} // namespace Game
