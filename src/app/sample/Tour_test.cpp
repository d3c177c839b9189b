#include "app/devtools/build/Packer.h"
#include "app/sample/Play.h"
#include "engine/io/File.h"
#include <gtest/gtest.h>

namespace {
// The screens that content/ adds, and its levels.
std::vector<std::string> ScreenNames() {
    std::vector<std::string> names{"level1", "level2", "level3"};
    for (const std::string& file : Engine::Folder::Files("content/Lua/Screens", ".lua"))
        names.push_back(Engine::Path::StemOf(file));
    return names;
}

struct Tours : testing::TestWithParam<std::string> {};

TEST_P(Tours, RunFromThePackageAndTakeAPicture) {
    const std::string base = Engine::Path::DataFolder();
    const Sample::Options options{
        .package = base + "/package", .data = base + "/data", .screen = GetParam(), .picture = base + "/picture.png"};
    Game::Packer::Run({"content", options.package, base + "/signing.key"});

    testing::internal::CaptureStdout();
    const bool isDone = Sample::Play(options);
    EXPECT_TRUE(isDone) << testing::internal::GetCapturedStdout();
    EXPECT_TRUE(Engine::File::Exists(options.picture));
}

INSTANTIATE_TEST_SUITE_P(, Tours, testing::ValuesIn(ScreenNames()), [](const auto& screen) { return screen.param; });
} // namespace
