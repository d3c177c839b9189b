/*
 * Checks how a map id leads to a room type and its settings, and what scripts get from the same
 * functions, using a small configuration and a table of two levels.
 */
#include "game/online/FightConfig.h"
#include "testing/GameTest.h"

using namespace Online;

namespace {
class FightConfigTest : public Testing::GameTest {
  protected:
    FightConfigTest() {
        AddFile("Setting/config.txt", "[Online]\nrevive_cost = 10,20,40\nsync_skills = 7\nNeedRescueTime = 3,8\n");
        AddFile("Setting/Pvp/Levels.txt", "INT\tINT\tINT\nlevel\tdifficulty\troom\nId\tDiff\tType\n3\t1\t1\n3\t2\t6\n");
        StartServices();
    }
};

TEST_F(FightConfigTest, TheLevelGivesTheRoomType) {
    using enum emRoomType;
    // Map 0 has no level and falls back to Type3P9C, which takes the second rescue time, 8. Level
    // 3 has Type 1 at difficulty 1, giving the first time, 3; at difficulty 2 it has Type 6, which
    // isn't co-operative and gets the fallback of 5.
    for (const auto& [map, type, rescueSeconds] :
         {std::tuple(0u, Type3P9C, 8.0f), {3u << 16 | 1, Type3P3C, 3.0f}, {3u << 16 | 2, TypeTeamOccupy, 5.0f}}) {
        FightConfig::MapId = map;
        FightConfig::Init();
        EXPECT_EQ(FightConfig::RoomType, type) << map;
        EXPECT_EQ(FightConfig::isTeamFight(), type == TypeTeamOccupy) << map;
        EXPECT_EQ(FightConfig::GetCoopSetting("NeedRescueTime", 5), rescueSeconds) << map;
    }
}

TEST_F(FightConfigTest, AnswersScripts) {
    RunLua("Config = Online.FightConfig; Config.ServerPort = -5");
    // These cover the edges: a port below 1, a revive before the first and one past the list's
    // end, and a missing difficulty. The two zeros only fill the places of the output parameters,
    // which come back as two results.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"Config.IsOnline", "false"},
             {"Config.GetServerPort()", "33322"},
             {"Config.GetReviveCost(0)", "0"},
             {"Config.GetReviveCost(1)", "10"},
             {"Config.GetReviveCost(5)", "40"},
             {"Config.GetPvpLevelInfoById(3, 2).Type", "6"},
             {"Config.GetPvpLevelInfoById(3, 3)", "nil"},
             {"Online.FightInterface.LevelIdxToMapId(3, 2)", "196610"},
             {"table.concat({Online.FightInterface.MapIdToLevelIdx(196610, 0, 0)}, ' ')", "3 2"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
