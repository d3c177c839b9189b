/*
 * Checks each edit of the route against the rows and progress in ClubMgr, and changes the chain
 * only when every check has passed.
 */
#include "features/world/club/ClubWayPoints.h"
#include "features/world/club/ClubMgr.h"
#include <algorithm>

namespace Game {
std::string_view ClubWayPoints::Edit(int cell, int maxCount) {
    const ClubMgr& map = *ClubMgr::Instance();
    const auto row = map.GetBossMap(cell);
    if (!row || row->LevelId <= 0) return "ui.ClubBoss.EmptyGridError";

    // This must come before the test for duplicates, which would refuse the last cell too. With 5,
    // 6, 7 in the chain, 7 is removed but 5 is refused.
    if (!cells.empty() && cells.back() == cell) {
        cells.pop_back();
        return {};
    }
    if (std::ranges::count(cells, cell) > 0) return "ui.ClubBoss.RemoveLastGrid";

    if (cells.empty()) {
        const auto data = map.GetClubBossGridData(cell);
        if (!data || data->curScore != 0 || !data->canFight) return "ui.ClubBoss.FirstGridUnlock";
    } else {
        if (std::ranges::count(row->AroundIds, cells.back()) == 0) return "ui.ClubBoss.AddAroundGrid";
        if (maxCount > 0 && std::ssize(cells) >= maxCount) return "ui.ClubBoss.MaxWayPoint";
    }
    cells.push_back(cell);
    return {};
}
} // namespace Game
