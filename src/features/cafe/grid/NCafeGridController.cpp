/*
 * Shows the grids of the surfaces that can carry the selected item, remembers the last touched
 * cell, and converts between positions and cells. A grid is reached through its item's pool entry,
 * so a piece without one has no grid here. OnObjectSelected hides the old grids before it shows
 * new ones, and bShow lets HideAllGrid skip its walk over the items when nothing was shown.
 */
#include "features/cafe/grid/NCafeGridController.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"

REGISTER(Game::NCafeGridController)

namespace Game {
void NCafeGridController::OnObjectSelected(std::uint32_t guid) {
    HideAllGrid();
    if (guid == 0) return;

    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    for (const NCafeItemPtr& my : NCafeManager::Utils->GetAvailableParents(guid, NCafeManager::Scene->Area())) {
        // A surface without a grid is logged and passed over, so the others still show. The
        // message names the selected item, not the surface.
        if (!my->Pool || !my->Pool->Grid) {
            Logger::Error("NCafeGridController.OnObjectSelected Failed {0}.", guid);
            continue;
        }
        my->Pool->Grid->SetActive(true);
        my->Pool->Grid->UpdatePosition(item, my);
    }
    bShow = true;
}

void NCafeGridController::HideAllGrid() {
    if (!bShow) return;
    // Goes through all items, not just the surfaces that would be available now, since these may
    // have changed since the grids were shown.
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (item->Pool && item->Pool->Grid) item->Pool->Grid->SetActive(false);
    bShow = false;
}

void NCafeGridController::SetLastTouchGridInfo(std::uint32_t guid, int x, int y) {
    lastGridGuid = guid;
    lastGridX = x;
    lastGridY = y;
}

bool NCafeGridController::CheckIsLastTouchGrid(std::uint32_t guid, int x, int y) const {
    return guid == lastGridGuid && x == lastGridX && y == lastGridY;
}

// Null also for a grid without a mesh, so that callers need just one check.
const NCafeGrid* NCafeGridController::GridOf(std::uint32_t guid) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    const NCafeGrid* grid = item && item->Pool ? item->Pool->Grid.get() : nullptr;
    return grid && grid->Mesh ? grid : nullptr;
}

Engine::Vec2 NCafeGridController::GetGridIndex(std::uint32_t guid, Engine::Vec3 pos) const {
    const NCafeGrid* grid = GridOf(guid);
    // The zero returned without a grid looks the same as cell (0, 0).
    return grid ? grid->GetGridIndex(pos) : Engine::Vec2();
}

Engine::Vec3 NCafeGridController::GetGridPosByIndex(std::uint32_t guid, int x, int y) const {
    const NCafeGrid* grid = GridOf(guid);
    return grid ? grid->GetGridPos(x, y) : Engine::Vec3();
}
} // namespace Game
