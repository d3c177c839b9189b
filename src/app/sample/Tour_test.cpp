#include "app/devtools/build/Packer.h"
#include "app/devtools/gm/GM.h"
#include "app/sample/Play.h"
#include "engine/io/File.h"
#include <gtest/gtest.h>

namespace {
// The screens that content/ adds, and its levels. The random player has tests of its own.
std::vector<std::string> ScreenNames() {
    std::vector<std::string> names{"level1", "level2", "level3"};
    for (const std::string& file : Engine::Folder::Files("content/Lua/Screens", ".lua"))
        names.push_back(Engine::Path::StemOf(file));
    std::erase(names, "random");
    return names;
}

// Packs the content and plays a tour.
void Play(Sample::Options options) {
    const std::string base = Engine::Path::DataFolder();
    options.package = base + "/package";
    options.data = base + "/data";
    Game::Packer::Run({"content", options.package, base + "/signing.key"});

    testing::internal::CaptureStdout();
    const bool isDone = Sample::Play(options);
    EXPECT_TRUE(isDone) << testing::internal::GetCapturedStdout();
}

struct Tours : testing::TestWithParam<std::string> {};

TEST_P(Tours, RunFromThePackageAndTakeAPicture) {
    const std::string picture = Engine::Path::DataFolder() + "/picture.png";
    Play({.screen = GetParam(), .picture = picture});
    EXPECT_TRUE(Engine::File::Exists(picture));
}

INSTANTIATE_TEST_SUITE_P(, Tours, testing::ValuesIn(ScreenNames()), [](const auto& screen) { return screen.param; });

struct RandomPlayer : testing::TestWithParam<std::uint32_t> {};

// What fails here prints its steps; docs/devtools.md tells how to repeat and to shorten them.
TEST_P(RandomPlayer, BreaksNoRule) {
    Game::GM::Open = false; // it would try the tools, too
    Play({.screen = "random", .seed = GetParam()});
}

INSTANTIATE_TEST_SUITE_P(, RandomPlayer, testing::Values(14, 18));
} // namespace
