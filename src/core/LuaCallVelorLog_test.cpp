/*
 * Checks that calls count only once recording is on, how both reports look, and that scripts can't
 * save outside the data folder.
 */
#include "core/LuaCallVelorLog.h"
#include "core/events/Timer.h"
#include "engine/io/File.h"
#include "engine/reflect/Call.h"
#include <gmock/gmock.h>

using Game::LuaCallVelorLog;

// Needs the switch still off at the start, as the recorder's state is static; it leaves recording
// on.
TEST(LuaCallVelorLog, CountsAndSavesTheCallsOfScripts) {
    const Engine::Type& timer = Engine::TypeOf<Game::Timer>();
    LuaCallVelorLog::CallStream(timer, "Add", {});
    EXPECT_EQ(LuaCallVelorLog::GetLuaCallVelorCalculateNum(), 0);
    LuaCallVelorLog::SetOpenLuaCallVelorCalculate(true);
    for (auto name : {"Delete", "Add", "Add"}) LuaCallVelorLog::CallStream(timer, name, {});

    const std::string path = Engine::Path::DataFolder() + "/calls.txt";
    LuaCallVelorLog::SaveList(path);
    EXPECT_EQ(Engine::File::ReadText(path), "本次统计结果共计：3 个\r\n[0]:\tGame.Timer.Delete\r\n[1]:\tGame.Timer.Add"
                                            "\r\n[2]:\tGame.Timer.Add");
    LuaCallVelorLog::SaveDic(path);
    EXPECT_EQ(Engine::File::ReadText(path),
              "本次统计结果共计：2 个\r\n[1]:\tGame.Timer.Add\t2\r\n[2]:\tGame.Timer.Delete\t1");
    for (auto method : {"SaveList", "SaveDic"}) { // scripts write into the data folder only
        // Without a slash this names a neighbour of the folder, whose path still begins with the
        // folder's own.
        const Engine::Value outside = Engine::Path::DataFolder() + "x.txt";
        // Goes through reflection as scripts do, because a direct call skips the InDataFolder
        // wrapper.
        EXPECT_THROW(Invoke(*Engine::TypeOf<LuaCallVelorLog>().FindMethod(method), nullptr, {&outside, 1}),
                     Engine::Error);
    }
    EXPECT_THAT(Game::LuaHotfixCfg::ByProperty(), testing::Contains("Game.Timer"));
}
