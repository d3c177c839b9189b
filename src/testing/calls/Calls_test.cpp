/*
 * Runs each Lua script of a folder as a test of its own, in a sample client started on the screen
 * of the same name. Calls.lua is loaded first and given the script's path; then frames pass until
 * the tour has no more steps. The results come back through Lua globals, which are read before the
 * app ends.
 */
#include "app/sample/Client.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/random/Random.h"
#include "engine/scene/App.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

// What scripts can call, on the screen where they call it. Each Lua file of this folder is a test: Calls.lua tells what
// stands in it.
namespace {
const std::string Folder = "src/testing/calls/";

std::vector<std::string> Subjects() {
    std::vector<std::string> names;
    // The stem serves as screen, file and test name, so it must also be a name that GoogleTest
    // accepts.
    for (const std::string& file : Engine::Folder::Files(Folder, ".lua"))
        if (const std::string name = Engine::Path::StemOf(file); name != "Calls") names.push_back(name);
    return names;
}

struct Calls : testing::TestWithParam<std::string> {};

TEST_P(Calls, GiveWhatTheyShould) {
    const std::string data = Engine::Path::DataFolder() + "/data";
    Sample::Client client({.content = "content", .data = data, .screen = GetParam()});
    ASSERT_TRUE(client.StartAndLogIn());
    // Seeded after the login, so that whatever the start draws doesn't shift the script's random
    // numbers.
    Engine::Random::Seed(1);

    Engine::Lua& scripts = *Game::Lua::lua;
    scripts.Run(Engine::File::ReadText(Folder + "Calls.lua"), "Calls.lua");
    Game::Lua::Call("Calls.Start", Folder + GetParam() + ".lua");
    constexpr double FrameSeconds = 1.0 / 30;
    // Tour.Step returns false when it is through. If that never happens, the test stops here
    // rather than judge half a run.
    ASSERT_TRUE(Testing::WaitUntil([] { return !Game::Lua::Call<bool>("Tour.Step"); }, FrameSeconds));

    for (std::string& error : Game::Lua::GetInPath<std::vector<std::string>>("Calls.logs"))
        Testing::ExpectError(std::move(error));
    EXPECT_TRUE(Game::Lua::GetInPath<bool>("Tour.isDone"));
    EXPECT_EQ(Game::Lua::GetInPath<std::string>("Calls.problems"), "");
    Engine::App::End();
}

// With the empty prefix a test is called Calls.GiveWhatTheyShould/ and the script's stem.
INSTANTIATE_TEST_SUITE_P(, Calls, testing::ValuesIn(Subjects()), [](const auto& subject) { return subject.param; });
} // namespace
