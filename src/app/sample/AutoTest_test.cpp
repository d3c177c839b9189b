/*
 * Plays the sample's automatic tests as a whole and judges them by Play's result and by what they
 * print. One suite packs the content and runs each type of test from that package. The other runs
 * a menu script whose first case is broken, to see that the second still gets its turn. A stage
 * that is added at the app's beginning cuts the girl test short.
 */
#include "app/devtools/autotest/AutoTestGirl.h"
#include "app/devtools/build/Packer.h"
#include "app/devtools/gm/GM.h"
#include "app/sample/Play.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include "testing/Log.h"
#include <filesystem>
#include <gmock/gmock.h>

namespace {
constexpr float RunSeconds = 10; // of the girl test, in place of three minutes

// The minimum never lengthens a run that is already shorter.
void ShortenRuns() { Game::AutoTestGirl::leftTime = std::min(Game::AutoTestGirl::leftTime, RunSeconds); }

// Lives at namespace scope, so it is in place before a test starts the app.
const Engine::App::Stage shorten(Engine::App::Phase::Begin, &ShortenRuns);

std::pair<bool, std::string> PlayAndListen(const Sample::Options& options) {
    Game::GM::Open = true;
    testing::internal::CaptureStdout();
    // The result is stored first, so that the output is read only after the run has printed
    // everything.
    const bool isDone = Sample::Play(options);
    return {isDone, testing::internal::GetCapturedStdout()};
}

struct AutomaticTests : testing::TestWithParam<std::pair<int, const char*>> {};

TEST_P(AutomaticTests, TellTheirResults) {
    const std::string base = Engine::Path::DataFolder();
    const auto& [type, result] = GetParam();
    const Sample::Options options{.package = base + "/package", .data = base + "/data", .test = type};
    // Has to come before the run, which plays from this package and not from the content folder.
    Game::Packer::Run({"content", options.package, base + "/signing.key"});

    const auto [isDone, output] = PlayAndListen(options);
    EXPECT_TRUE(isDone) << output;
    EXPECT_THAT(output, testing::HasSubstr(result));
    // Type 4 also leaves a file in the package folder, besides its printed line.
    if (type == 4) EXPECT_TRUE(Engine::File::Exists(options.package + "/AutoTest/girl_test.txt"));
}

INSTANTIATE_TEST_SUITE_P(, AutomaticTests,
                         testing::Values(std::pair(1, "the panel Log has been touched"),
                                         std::pair(2, "the log panel can be cleared."), std::pair(3, "Chapter 2: Won"),
                                         std::pair(4, "Survival: the squad of Kiri")));

TEST(TestCases, GoOnAfterAFailure) {
    const std::string base = Engine::Path::DataFolder(), content = base + "/content";
    // The menu is overwritten in a copy, so the content that other tests use stays as it is.
    std::filesystem::copy("content", content, std::filesystem::copy_options::recursive);
    Engine::File::Write(content + "/Setting/AutoTest/Menu.txt", "{\n target first\n leap high\n see UI_None\n}\n"
                                                                "{\n target second\n see UI_Main\n}\n");
    Testing::ExpectError("AutoTest/Menu.txt, line 3, \"leap high\": There is no command");

    const auto [isDone, output] = PlayAndListen({.content = content, .data = base + "/data", .test = 2});
    EXPECT_FALSE(isDone);
    EXPECT_THAT(output, testing::HasSubstr("Case failed: first. Its errors are in "));
    EXPECT_THAT(output, testing::HasSubstr("Case passed: second."));
}
} // namespace
