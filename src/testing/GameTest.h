#pragma once
#include "core/Lua.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

namespace Testing {
// The fixture of the game's tests. It reads the sample game in content/, with the test's own files laid over it.
//
//     TEST_F(LanternTest, DimsFromScripts) {
//         AddFile("Resources/Prefabs/Lantern.prefab", R"({"components": [{"type": "Lantern"}]})");
//         StartServices();
//         …
//         Testing::StepSeconds(2);
//         EXPECT_EQ(Eval<float>("lantern.brightness"), 0.5f);
//     }
//
// Each test runs in a process of its own, so nothing has to be undone.
class GameTest : public testing::Test {
  protected:
    GameTest();

    // Adds or replaces a file, by its path below content/, for this test alone. Call it before the file is first read.
    void AddFile(const std::string& path, std::string_view text);

    // Appends a row to a table below content/Setting/, for this test alone. The key column comes first; columns
    // that are not named stay empty, and names that the table lacks become new columns.
    //     AddRow("Skill/Bullet.txt", {{"Id", "900"}, {"LifeTime", "2"}});
    void AddRow(const std::string& table, const std::vector<std::pair<std::string, std::string>>& cells);

    // Starts the few services that most tests need: configuration, texts, timers, tables and the script host.
    static void StartServices();
    // Starts all subsystems as the entry flow does, so that maps can be loaded.
    static void StartAllSystems();
    // Starts those that the room server starts.
    static void StartServerSystems();

    // Runs Lua statements; throws Engine::LuaError when they fail. Starts the script host if nobody has.
    void RunLua(std::string_view statements);

    // Returns the value of a Lua expression.
    template <class T = std::string>
    T Eval(const std::string& expression) {
        return Scripts().RunFor<T>("return " + expression, "test");
    }

    Engine::Lua& Scripts();

  private:
    std::string content; // a folder of links to the sample's files, and the test's own
};
} // namespace Testing
