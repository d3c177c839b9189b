#include "app/devtools/autotest/AutoTestGirl.h"
#include "app/devtools/build/Packer.h"
#include "app/devtools/gm/GM.h"
#include "app/sample/Play.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include <gmock/gmock.h>

namespace {
constexpr float RunSeconds = 10; // of the girl test, in place of three minutes

void ShortenRuns() { Game::AutoTestGirl::leftTime = std::min(Game::AutoTestGirl::leftTime, RunSeconds); }

const Engine::App::Stage shorten(Engine::App::Phase::Begin, &ShortenRuns);

struct AutomaticTests : testing::TestWithParam<std::pair<int, const char*>> {};

TEST_P(AutomaticTests, TellTheirResults) {
    const std::string base = Engine::Path::DataFolder();
    const auto& [type, result] = GetParam();
    const Sample::Options options{.package = base + "/package", .data = base + "/data", .test = type};
    Game::Packer::Run({"content", options.package, base + "/signing.key"});
    Game::GM::Open = true;

    testing::internal::CaptureStdout();
    const bool isDone = Sample::Play(options);
    const std::string output = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(isDone) << output;
    EXPECT_THAT(output, testing::HasSubstr(result));
    if (type == 4) EXPECT_TRUE(Engine::File::Exists(options.package + "/AutoTest/girl_test.txt"));
}

INSTANTIATE_TEST_SUITE_P(, AutomaticTests,
                         testing::Values(std::pair(1, "Log is done"), std::pair(2, "the log panel can be cleared."),
                                         std::pair(3, "Chapter 2: Won"), std::pair(4, "survival: Emi")));
} // namespace
