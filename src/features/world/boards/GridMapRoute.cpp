#include "core/Lua.h"
#include "features/world/boards/GridMapMgr.h"

namespace Game {
using namespace Engine;
using Cell = GridMapMgr::Cell;

PathFindGrid::Ptr GridMapMgr::Search(Int2 begin, Int2 end) {
    if (!GetGridInfo(begin.x, begin.y) || !GetGridInfo(end.x, end.y)) return nullptr;
    return curMapInfo->Find(begin, end, GridCount, [this](Int2 place) {
        const Cell cell = GetGridInfo(place.x, place.y);
        return cell && cell->IsCanMove;
    });
}

bool GridMapMgr::CheckPath(int id, Int2 end) { return Ins && Ins->Search(Ins->curMapInfo->TeamPos, end); }

bool GridMapMgr::CheckHasPath(Int2 begin, Int2 end) {
    if (IsMoveGranted()) return false;
    PathFindGrid::Ptr node = Search(begin, end);
    if (!node) return false;

    GridMapInfo& info = *curMapInfo;
    auto& way = info.movePath;
    way.clear();
    for (; node->father; node = node->father) AddToWay(GetGridInfo(node->pos.x, node->pos.y));

    // From an event that isn't won, the token can only go back.
    const Cell start = GetGridInfo(begin.x, begin.y);
    if (!way.empty() && start->HasEvent() && !way.back()->Passed && !CheckGridFightPass(start)) way.clear();
    way.push_back(start);

    const Cell chosen = info.lastClickPoint ? GetGridInfo(info.lastClickPoint->x, info.lastClickPoint->y) : nullptr;
    info.lastClickPointCanArrive = chosen && chosen == way.front();
    info.lastClickPointConsume = 0;
    for (const Cell& cell : way)
        if (!cell->Passed) info.lastClickPointConsume += ConsumeVal;
    UpdateConsume();
    return true;
}

// Adds a cell in front of the way, which is made from its end. An event ends the way, so what lies behind it is
// dropped.
void GridMapMgr::AddToWay(const Cell& cell) {
    auto& way = curMapInfo->movePath;
    if (cell->HasEvent() && (!cell->Passed || !CheckGridFightPass(cell))) way.clear();
    if (cell->Passed || cell->CanPass) way.push_back(cell);
}

bool GridMapMgr::CheckGridFightPass(const Cell& cell) {
    return Lua::Call<bool>("GridActLogic.CheckFightPass", cell->EventID);
}

void GridMapMgr::UpdateConsume() { Lua::Call("GridActLogic.UpdateConsumeInfo", curMapInfo->lastClickPointConsume); }
} // namespace Game
