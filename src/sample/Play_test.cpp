/*
 * Plays the sample as a whole through Sample::Play and judges it by its result and by the text it
 * writes to the console.
 */
#include "devtools/build/Packer.h"
#include "engine/io/File.h"
#include "sample/Play.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {
struct SampleGame : testing::Test {
    const std::string base = Engine::Path::DataFolder();
    Sample::Options options{.package = base + "/package", .data = base + "/data"};

    // EXPECT_TRUE doesn't stop the test, so the text is returned after a failure too and the
    // caller's own checks still run.
    std::string Told() {
        testing::internal::CaptureStdout();
        const bool hasEnded = Sample::Play(options);
        const std::string told = testing::internal::GetCapturedStdout();
        EXPECT_TRUE(hasEnded) << told;
        return told;
    }
};

TEST_F(SampleGame, WinsTheFirstLevel) {
    // A relative path, so the tests must run from the directory that holds "content". It takes
    // precedence over the package path set in the fixture.
    options.content = "content";
    const std::string told = Told();
    // Each text is searched for on its own, so their order isn't tested.
    for (const char* line : {"Level 1: Rooftop", "Wave 3", "x Spitter", "Won after"})
        EXPECT_THAT(told, HasSubstr(line));
}

TEST_F(SampleGame, WinsTheSecondLevelFromItsFolderInAnotherLanguage) {
    options.level = 2;
    options.content = "content";
    options.language = Game::LangType::ja_JP;
    const std::string told = Told();
    for (const char* line : {"Level 2: 体育館", "1 x Vendor", "Won after"}) EXPECT_THAT(told, HasSubstr(line));
}

TEST_F(SampleGame, FailsForAnUnknownLevel) {
    options.level = 9;
    options.content = "content";
    // Announced before the call, since Play logs the error while it runs.
    Testing::ExpectError("There is no level 9");
    EXPECT_FALSE(Sample::Play(options));
}
} // namespace
