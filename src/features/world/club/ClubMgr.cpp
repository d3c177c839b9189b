/*
 * Joins the tables of the club's map with the progress that scripts report. The kinds of cells
 * load once with the instance, while ClubMgrLoad replaces the cells and lines for each map.
 * Progress is stored apart from them by cell number, and PathOf combines a kind with the progress
 * to pick a prefab.
 */
#include "features/world/club/ClubMgr.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/CsvFile.h"
#include <algorithm>

namespace Game {
using namespace Engine;

template <class Reader>
void ClubMgr::DescribeMembers(Reader& d) {
    using Self = ClubMgr;
    d.Property("Instance", &Self::Instance);
    d.Member("clubGrids", &Self::clubGrids, ReadOnly);
    d.Member("clubMaps", &Self::clubMaps, ReadOnly);
    d.Member("clubGridLine", &Self::clubGridLine, ReadOnly);
    d.Member("clubGridData", &Self::clubGridData, ReadOnly);
    MEMBERS(Self, ClubMgrLoad, SetClubBossData, ClearClubBossData, GetBossMap, GetBossGird)
    d.Member("GetClubBossGridData", Overload<Data(int) const>(&Self::GetClubBossGridData));
    // Two methods share this name, so Overload has to pick each by its signature.
    d.Member("GetClubBossGridData", Overload<const OrderedMap<int, Data>&() const>(&Self::GetClubBossGridData));
}

REGISTER(ClubMgr, ClubGridData)

namespace {
constexpr int HeaderRow = 2;

template <class Row>
std::shared_ptr<Row> FindRow(const std::vector<std::shared_ptr<Row>>& rows, int Row::*key, int value) {
    // Scans from the front, so the first of several rows with the same key wins.
    const auto row = std::ranges::find_if(rows, [&](const auto& candidate) { return (*candidate).*key == value; });
    return row == rows.end() ? nullptr : *row;
}
} // namespace

const std::shared_ptr<ClubMgr>& ClubMgr::Instance() {
    static const auto instance = std::make_shared<ClubMgr>();
    return instance;
}

ClubMgr::ClubMgr() : clubGrids(CsvFile::Load<ClubBossGrid>("Club/ClubBossGrid.txt", HeaderRow)) {}

void ClubMgr::ClubMgrLoad(int nId) {
    const auto number = std::to_string(nId);
    clubMaps = CsvFile::Load<ClubBossMap>("Club/ClubBossMap_" + number + ".txt", HeaderRow);
    clubGridLine = CsvFile::Load<ClubBossLine>("Club/ClubBossLine_" + number + ".txt", HeaderRow);
}

void ClubMgr::SetClubBossData(int nGridId, int nMaxScore, int nCurScore, bool canFight) {
    // A new cell starts as a null entry and gets its object below. A known one is overwritten in
    // place, so whoever holds its pointer sees the new numbers.
    Data& data = Instance()->clubGridData[nGridId];
    if (!data) data = std::make_shared<ClubGridData>();
    *data = {nGridId, nMaxScore, nCurScore, canFight};
}

void ClubMgr::ClearClubBossData() { clubGridData.clear(); }

ClubMgr::Data ClubMgr::GetClubBossGridData(int gridId) const { return clubGridData.Get(gridId); }

std::shared_ptr<ClubBossMap> ClubMgr::GetBossMap(int girdId) const {
    return girdId > 0 ? FindRow(clubMaps, &ClubBossMap::GridId, girdId) : nullptr;
}

std::shared_ptr<ClubBossGrid> ClubMgr::GetBossGird(int girdTypeId) const {
    return FindRow(clubGrids, &ClubBossGrid::GridTypeId, girdTypeId);
}

const std::string& ClubMgr::PathOf(const ClubBossGrid& kind, const Data& data) {
    // Any score outranks canFight: 100 of 100 gives Fighted, 40 of 100 Fighting, 0 with canFight
    // Fight, and the rest Normal. An empty path falls back to Normal. The result refers into
    // `kind`, so the row must outlive it.
    const std::string* path = &kind.Normal;
    if (data && data->curScore != 0)
        path = data->IsFinished() ? &kind.Fighted : &kind.Fighting;
    else if (data && data->canFight)
        path = &kind.Fight;
    return path->empty() ? kind.Normal : *path;
}
} // namespace Game
