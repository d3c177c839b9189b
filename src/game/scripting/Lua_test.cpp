/*
 * Tests how the game starts Lua and calls into it: the start scripts, calls by dotted path,
 * refused calls, optional arguments, modules, servers and packages. The fixture points the app
 * folder at "content" and gathers each logged text, so a test can compare the exact lines.
 * Lua::Initialize has to run before a script can be called, and one test first shows what happens
 * without it. What decides which scripts are run, such as the server flag or a package, is set
 * before Initialize.
 */
#include "app/devtools/build/Packer.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "game/scripting/LuaUtils.h"
#include "testing/Content.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;

class LuaTest : public testing::Test {
  protected:
    LuaTest() { Engine::Path::SetFolders({.app = "content"}); }

    std::vector<std::string> log;
    // Declared after log, so it is built later and destroyed earlier; the list it appends to
    // exists for as long as it does.
    Engine::Log::Listener listener{
        [this](std::string_view text, std::string_view, Engine::Log::Kind) { log.emplace_back(text); }};
};

TEST_F(LuaTest, RunsTheSampleGamesScripts) {
    Timer::Initialize();
    Lua::Initialize();
    Lua::Initialize(); // runs them anew, and nothing of the first run stays
    GlobalEvent::dispatch(eEventName::OnNotifyGameStart);
    Testing::StepFrames(7, 0.5);
    GlobalEvent::dispatch(eEventName::OnNotifyGameEnd);
    Testing::StepFrames(7, 0.5);
    // Seven steps of 0.5 make 3.5 seconds of play, shown as 00:03. The seven steps after the end
    // must not count, or the summary would say 00:07.
    EXPECT_EQ(Lua::Call<std::string>("Session.Summary"), "1, 00:03");
    EXPECT_EQ(Lua::GetInPath<int>("Session.fights"), 1);
    EXPECT_TRUE(Lua::Get<bool>("MODULE_CLIENT"));
}

TEST_F(LuaTest, RefusesWhatItCannotCall) {
    // Each text is only a part of a line that will be logged, and is announced before the calls
    // that cause it.
    Testing::ExpectError("Lua.Initialize should be called");
    Testing::ExpectError("no function named : A.g");
    Testing::ExpectError("只允许在主线程中调用lua");
    Lua::Call("A.B");
    EXPECT_EQ(Lua::Call<int>("A.B"), 0);
    EXPECT_EQ(Lua::Get<int>("A"), 0);
    // Before Initialize no thread counts as the main one, not even the one running this test.
    // Neither this question nor GC adds a line to the log, which holds only those of the three
    // calls above.
    EXPECT_FALSE(Lua::IsMainThread());
    Lua::GC();
    EXPECT_THAT(log, ElementsAre("Lua.Initialize should be called before Lua.Call",
                                 "Lua.Initialize should be called before Lua.Call<T>",
                                 "Lua.Initialize should be called before Lua.Get<T>"));
    Lua::Initialize();
    // f adds its argument to A.n and returns the new sum with a 7, so its result also tells which
    // earlier calls got through. e always fails.
    Lua::lua->Run("A = {n = 0, f = function(x) A.n = A.n + x; return {A.n, 7} end, e = function() error 'no' end}",
                  "test");
    log.clear();
    Lua::Call("A.g", 1);
    EXPECT_EQ(Lua::Call<int>("A.g"), 0);
    // The join comes before the log is read, so the other thread has finished writing to it.
    std::thread([] { Lua::Call("A.f", 1); }).join();
    EXPECT_THAT(log, ElementsAre("Lua.Call error no function named : A.g", "Lua.Call<T> error no function named : A.g",
                                 "为防止异常宕机，只允许在主线程中调用lua"));
    // The sum is 2 and not 3: the call from the other thread was refused before f could add its 1.
    EXPECT_EQ(Lua::Call<std::vector<int>>("A.f", 2), (std::vector{2, 7}));
    // An error inside a function that was found is thrown to the caller, while a missing function
    // is only logged.
    EXPECT_THROW(Lua::Call("A.e"), Engine::LuaError);
}

TEST_F(LuaTest, ScriptsMayLeaveOutWhatHasADefault) {
    Lua::Initialize();
    log.clear();
    // DispatchLuaEvent gets a name and no arguments, yet the handler must receive an empty table:
    // #arguments would raise an error on nil. Warn is given six values for six places.
    Lua::lua->Run(R"(
        local Events, name = Game.Events, Game.eEventName.OnEnterCafe
        Events.Register(Events.Type.OnAssistEnd, function(who) helper = who end)
        Events.Dispatch(Events.Type.OnAssistEnd, 'Mia')
        Game.GlobalEvent.AddLuaEvent(name, function(arguments) count = #arguments end)
        Game.GlobalEvent.DispatchLuaEvent(name)
        Game.Logger.Warn('{0}{1}{2}{3}{4}{5}', 1, 2, 3, 4, 5, 6)
        Game.Logger.Assert(false, '{0}', 1)
    )",
                  "test");
    EXPECT_EQ(Lua::Get<std::string>("helper"), "Mia");
    EXPECT_EQ(Lua::Get<int>("count"), 0);
    // Warn's line stands alone, so the failed Assert adds nothing here. The log was cleared after
    // Initialize to keep lines of the start scripts out of this comparison.
    EXPECT_THAT(log, ElementsAre("123456"));
}

TEST_F(LuaTest, FindsModulesByTheirFileNames) {
    Testing::AllowError("before Assets.Initialize");
    Lua::Initialize();
    // ok is true only if both requires fail. The first name climbs out of the script folder, which
    // ReadScript doesn't allow for plain files; the second has no file.
    Lua::lua->Run("ok = not pcall(require, '../Setting/config.txt') and not pcall(require, 'None.lua')", "test");
    EXPECT_TRUE(Lua::Get<bool>("ok"));
    EXPECT_EQ(LuaUtils::LoadLua("Session.lua"), Engine::File::ReadText("content/Lua/Session.lua"));
    Testing::ExpectError("failed to load asset: None.lua");
    EXPECT_FALSE(LuaUtils::LoadLua("None.lua"));
}

TEST_F(LuaTest, RoomServersRunTheirOwnStartScriptOnce) {
    // Must come before Initialize, which runs the start script.
    Engine::App::SetServer(true);
    Lua::Initialize();
    Lua::Initialize();
    // Session comes from the client's start script, so its absence shows that a server ran another
    // one. MODULE_CLIENT is set in both cases.
    EXPECT_FALSE(Lua::Get<Engine::LuaTable>("Session"));
    EXPECT_TRUE(Lua::Get<bool>("MODULE_CLIENT"));
}

TEST_F(LuaTest, PackagesBringTheScriptsInASignedBundle) {
    const std::string base = Engine::Path::DataFolder();
    Engine::Folder::Create(base + "/content/Lua");
    Engine::Folder::Create(base + "/content/Setting/Map");
    Engine::File::Write(base + "/content/Setting/Map/map.txt", "INT\nid\nid\n");
    // Builds a small content tree in the data folder, so that packing doesn't touch the real one.
    // The scripts are copied side by side under their file names.
    for (const std::string& script : Engine::Folder::Files("content/Lua", ".lua"))
        Engine::File::Copy(script, base + "/content/Lua/" + Engine::Path::StemOf(script) + ".lua");
    Packer::Run({base + "/content", base + "/package", base + "/key"});
    // Has to stand between packing and Initialize: the package must exist by now, and Initialize
    // is what reads the scripts.
    Content::UsePackage(base + "/package", base + "/data");
    Lua::Initialize();
    // An answer at all proves that the scripts came through the package. It is "0, 00:00" because
    // no game start was dispatched, unlike in the first test.
    EXPECT_EQ(Lua::Call<std::string>("Session.Summary"), "0, 00:00");
}
