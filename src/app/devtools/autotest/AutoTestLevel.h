#pragma once
#include "app/devtools/autotest/AutoTestData.h"
#include "app/devtools/gm/WriteLog.h"
#include "engine/containers/OrderedMap.h"
#include "engine/io/LogListener.h"
#include "game/fight/level/SingleFighting.h"
#include "game/utils/RunState.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Hands the errors of the main thread to the level auto-run while it lives.
class AutoTestLogEvent {
  public:
    AutoTestLogEvent();

  private:
    Engine::Log::Listener listener;

    DESCRIBE_CLASS(AutoTestLogEvent, ()) {}
};

// Plays one level after another with the squads of the test tables. A script says which level comes, sets isAutoTest,
// loads the map, and calls InitFightData4AutoTest in place of the player's formation.
class AutoTestLevel {
  public:
    using Group = std::shared_ptr<AutoTestData::Group>;
    template <class Row>
    using Table = std::vector<std::shared_ptr<Row>>;

    // Returns the single instance, which has loaded the tables.
    static const std::shared_ptr<AutoTestLevel>& Ins();

    // An auto-run is in progress, of levels or of PvP levels. A package without tools ignores the setters.
    static bool IsAutoTest() { return SingleFighting::ignoresFormations; }

    static void SetIsAutoTest(bool value);

    static bool IsPvpTest() { return RunState::isPvpTest; }

    static void SetIsPvpTest(bool value);

    // The level to run.
    static inline int Chapter = 0;
    static inline int Index = 0; // in its chapter, or the PvP level
    static inline int Difficult = 0;
    static inline int Activity = 0;
    static inline int ActType = 0;
    static inline int S_TowerId = 0;
    static inline int S_LevelId = 0;
    static inline bool isActTest = false;
    static inline bool isSmallTower = false;

    static inline std::vector<int> testlst;                           // chapters that are still to run
    static inline Engine::OrderedMap<int, std::vector<int>> testDiff; // difficulties by chapter

    AutoTestLevel();

    // Builds the squad for the chosen level. Returns false if no group fits it.
    bool InitFightData4AutoTest(std::uint32_t petGuid, bool isAutoPet);

    std::vector<int> GetChapterInfo() const;
    std::vector<AutoTestData::ActivityCategory> GetActivityInfo() const;

    const Table<AutoTestData::STowerLevelInfo>& GetSTLevelInfos() const { return sTowerLevelInfos; }

    // These return null without a matching row, the last two also if none follows it.
    static std::shared_ptr<AutoTestData::STowerLevelInfo> GetSmallTowerLevelInfo(int towerID, int levelID);
    static std::shared_ptr<AutoTestData::ActivityLevelInfo> GetActivityLevelInfo(int actID, int actDiff);
    static std::shared_ptr<AutoTestData::ActivityLevelInfo> GetNextActivityLevelInfo(int actID, int actDiff);
    static std::shared_ptr<AutoTestData::STowerLevelInfo> GetNextSTowerLevelInfo(int towerID, int levelID);

    // Drops the chapters before this one. Returns it, or the first one that is left, or 0.
    static int CheckNextExist(int chapterId);
    static int GetFirst();
    // Returns the chapter after `now`, or -1.
    static int GetNext(int now);
    // Returns the chapter's next difficulty, or -1.
    static int CheckNextDiffExist(int chapterId, int nowDiff);

    // While it is on, errors are filed under the level's group.
    static void CheckCollectError(bool toggle);
    static void CollectError(const std::string& message);
    // Called when the level's object is destroyed.
    static void WriteLog();
    static void GameEnd();

  private:
    Group FindGroup() const;
    Group RandomPvpGroup() const;

    Table<AutoTestData::CardGroup> testGroup;
    Table<AutoTestData::ActivityGroup> testActGroup;
    Table<AutoTestData::SmallTowerGroup> testStowerGroup;
    Table<AutoTestData::ActivityLevelInfo> activityLevelInfo;
    Table<AutoTestData::STowerLevelInfo> sTowerLevelInfos;
    std::shared_ptr<AutoTestLogEvent> logEvent;
    Game::WriteLog::ErrorsByGroup errlog;
    Group curGroup; // of the latest level

    DESCRIBE_CLASS(AutoTestLevel, ()) {
        d.Property("Ins", &AutoTestLevel::Ins);
        d.Property("isAutoTest", &AutoTestLevel::IsAutoTest, &AutoTestLevel::SetIsAutoTest);
        d.Property("isPvpTest", &AutoTestLevel::IsPvpTest, &AutoTestLevel::SetIsPvpTest);
        MEMBERS(AutoTestLevel, Chapter, Index, Difficult, Activity, ActType, S_TowerId, S_LevelId, isActTest,
                isSmallTower, testlst, testDiff)
        MEMBERS(AutoTestLevel, InitFightData4AutoTest, GetChapterInfo, GetActivityInfo, GetSTLevelInfos,
                GetSmallTowerLevelInfo, GetActivityLevelInfo, GetNextActivityLevelInfo, GetNextSTowerLevelInfo,
                CheckNextExist, GetFirst, GetNext, CheckNextDiffExist, CheckCollectError, CollectError, WriteLog,
                GameEnd)
    }
};
} // namespace Game
