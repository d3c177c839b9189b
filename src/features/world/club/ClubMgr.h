#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Levels.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// What the club has reached on a cell.
struct ClubGridData {
    int GridId = 0;
    int MaxScore = 0; // finishes the cell
    int curScore = 0;
    bool canFight = false;

    bool IsFinished() const { return curScore >= MaxScore; }

    bool IsBegun() const { return curScore > 0 && curScore < MaxScore; }

    // Cells that matter now stand out of the ball.
    bool IsRaised() const { return curScore != 0 || canFight; }

    DESCRIBE(ClubGridData, (), GridId, MaxScore, curScore, canFight)
};

// The cells of the club's map, from tables, and their progress, which scripts hand over before the map is entered.
class ClubMgr {
  public:
    using Data = std::shared_ptr<ClubGridData>;

    static const std::shared_ptr<ClubMgr>& Instance();

    ClubMgr();

    std::vector<std::shared_ptr<ClubBossGrid>> clubGrids; // the kinds of cells
    std::vector<std::shared_ptr<ClubBossMap>> clubMaps;   // the cells of the loaded map
    std::vector<std::shared_ptr<ClubBossLine>> clubGridLine;
    Engine::OrderedMap<int, Data> clubGridData; // by cell

    void ClubMgrLoad(int nId); // keeps the progress
    static void SetClubBossData(int nGridId, int nMaxScore, int nCurScore, bool canFight);
    void ClearClubBossData();

    // These return null for what isn't there.
    Data GetClubBossGridData(int gridId) const;
    std::shared_ptr<ClubBossMap> GetBossMap(int girdId) const;
    std::shared_ptr<ClubBossGrid> GetBossGird(int girdTypeId) const;

    const Engine::OrderedMap<int, Data>& GetClubBossGridData() const { return clubGridData; }

    // Returns the prefab of a cell of this kind. Without progress, `data` is null.
    static const std::string& PathOf(const ClubBossGrid& kind, const Data& data);

    DESCRIBE_CLASS(ClubMgr, ());
};
} // namespace Game
