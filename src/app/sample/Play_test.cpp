/*
 * Plays the whole sample game in two ways. SampleGame calls Sample::Play inside the test's process
 * and reads the captured console output, while TwoRuns starts the squad program as a process of
 * its own and reads the file that holds its output. Packages, keys, saved data and altered copies
 * of the content lie under the test's data folder. A test that plays from a package has to pack it
 * first; the others name a content folder.
 */
#include "app/devtools/build/Packer.h"
#include "app/sample/Languages.h"
#include "app/sample/Play.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include "testing/TestServer.h"
#include <filesystem>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {
struct SampleGame : testing::Test {
    const std::string base = Engine::Path::DataFolder();
    // Members are initialised in the order of their declaration, so `base` has to stay above the
    // options built from it.
    Sample::Options options{.package = base + "/package", .data = base + "/data"};

    // The packer reads `content` relative to the working directory, so the tests have to run where
    // that folder lies.
    void Pack() const { Game::Packer::Run({"content", options.package, base + "/signing.key"}); }

    // Plays with the current options and returns all that was written to the console meanwhile.
    // The capture ends before the check, so that a failure can show the text. A failed game
    // doesn't stop the test, which still gets the text to compare.
    std::string Told() {
        testing::internal::CaptureStdout();
        const bool hasEnded = Sample::Play(options);
        const std::string told = testing::internal::GetCapturedStdout();
        EXPECT_TRUE(hasEnded) << told;
        return told;
    }
};

TEST_F(SampleGame, WinsTheFirstLevelFromItsPackage) {
    Pack();
    const std::string told = Told();
    // Each piece is searched for in the whole output, so the loop proves that all were told, but
    // not in which order.
    for (const char* line :
         {"nothing to patch", "Logged in as mika", "Level 1: Rooftop", "Wave 3", "x Spitter", "Won after"})
        EXPECT_THAT(told, HasSubstr(line));
}

TEST_F(SampleGame, WinsTheSecondLevelFromItsFolderInAnotherLanguage) {
    options.level = 2;
    options.content = "content";
    options.language = Game::LangType::ja_JP;
    const std::string told = Told();
    for (const char* line : {"Level 2: 体育館", "1 x Vendor", "Won after"}) EXPECT_THAT(told, HasSubstr(line));
}

TEST_F(SampleGame, OffersTheLanguagesThatHaveTexts) {
    // Returns the error's message, or an empty text if the language is accepted. The search for
    // the list of languages then fails too, so a missing error doesn't go unnoticed.
    const auto complaint = [&](const std::string& language) -> std::string {
        try {
            Sample::LanguageNamed(language, options);
            return "";
        } catch (const Engine::Error& error) {
            return error.what();
        }
    };
    Pack();
    for (const char* content : {"", "content"}) {
        options.content = content;
        EXPECT_EQ(Sample::LanguageNamed("ja_JP", options), Game::LangType::ja_JP);
        EXPECT_THAT(complaint("ko_KR"), HasSubstr("There are: en_US, ja_JP.")) << content;
    }
}

// Korean players are first told why the game needs its permissions.
TEST_F(SampleGame, AnswersTheFirstQuestionWithoutAPerson) {
    const std::string texts = "/Setting/Language/generate/";
    options.content = base + "/korean";
    std::filesystem::copy("content", options.content, std::filesystem::copy_options::recursive);
    // A language is offered only if it has texts, and the content has none for ko_KR. The English
    // ones stand in, since the test needs the language to be accepted, not translated.
    Engine::File::Copy(options.content + texts + "en_US.txt", options.content + texts + "ko_KR.txt");
    options.language = Game::LangType::ko_KR;
    options.level = 9; // ends it after the login

    // The unknown level logs this error, which has to be announced before the game starts. Play's
    // result is ignored below, because such a level makes it false even after a good login.
    Testing::ExpectError("There is no level 9");
    testing::internal::CaptureStdout();
    Sample::Play(options);
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("Logged in as mika"));
}

// The first answer leads back to the question.
TEST_F(SampleGame, AnswersAComicWithoutAPerson) {
    options.content = base + "/question";
    std::filesystem::copy("content", options.content, std::filesystem::copy_options::recursive);
    // The question has two answers: `run` leads to section `start`, which asks again, and `wait`
    // leads to section `on`, which ends the story. A player who took the first answer each time
    // would go round forever, so the test passes only if another one gets chosen.
    Engine::File::Write(options.content + "/Setting/Cartoon/level/vendor.txt",
                        "section start\n"
                        "    story , , , -1   comic.morning.1 comic.morning.run,start comic.morning.wait,on\n"
                        "section on\n"
                        "    story , , , -1   comic.morning.2\n");
    // Replaces the waves of the first level by the story alone: BeginPlay enters Story, its end
    // enters End, and that reports success. Without a fight, the level can be won only by getting
    // through the comic.
    Engine::File::Write(options.content + "/Resources/Machines/Level/RooftopWaves.machine", R"({"states": [
        {"name": "Waiting", "on": {"BeginPlay": "Story"}},
        {"name": "Story", "actions": [{"type": "Game_Story", "StoryId": "level/vendor"}], "on": {"finished": "End"}},
        {"name": "End", "actions": [{"type": "Game_Ended", "reason": "GET_Success"}]}]})");
    EXPECT_THAT(Told(), HasSubstr("Won after"));
}

TEST_F(SampleGame, FailsForAnUnknownLevel) {
    options.level = 9;
    options.content = "content";
    Testing::ExpectError("There is no level 9");
    EXPECT_FALSE(Sample::Play(options));
}

TEST_F(SampleGame, GivesUpWithoutAPersonWhenThePatchServerFails) {
    // Answers each request with status 503. The server is a local of the test and so keeps running
    // until Play has returned.
    const Engine::TestServer server([](const auto&) { return Engine::TestServer::Reply{.status = 503}; });
    options.patchServer = server.Address();
    Pack();
    Testing::AllowError("Download mini version information failed");
    Testing::ExpectError("The patch can't go on");
    EXPECT_FALSE(Sample::Play(options));
}

TEST_F(SampleGame, GivesUpWithoutAPersonWhenTheLoginFails) {
    options.content = "content";
    // Normally nothing listens on port 1 of the own machine, so the connection is refused at once
    // and needs no server.
    options.gameServer = "127.0.0.1:1";
    Testing::ExpectError("The login has failed: The connection to the server is lost.");
    EXPECT_FALSE(Sample::Play(options));
}

TEST_F(SampleGame, GivesUpWithoutAPersonWhenAScriptIsBroken) {
    options.content = base + "/content";
    std::filesystem::copy("content", options.content, std::filesystem::copy_options::recursive);
    Engine::File::Write(options.content + "/Lua/Lobby.lua", "no script");
    Testing::ExpectError("Lobby.lua:1");
    EXPECT_FALSE(Sample::Play(options));
}

// The real program, as ./play runs it.
struct TwoRuns : testing::TestWithParam<const char*> {
    const std::string base = Engine::Path::DataFolder();
    const std::string content = base + "/content";

    // Puts the program in front of the given arguments and the package behind them, so that
    // callers name only what differs. The squad program has to lie beside the test program. The
    // output is read after the wait, when the program has written all of it, and is shown if the
    // exit code isn't 0.
    std::string Run(std::vector<std::string> command) const {
        command.insert(command.begin(), Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad");
        command.insert(command.end(), {"--package", base + "/package"});
        Engine::Process program(command, base + "/told.txt");
        const auto exitCode = program.Wait(std::chrono::minutes(3));
        const std::string told = Engine::File::ReadText(base + "/told.txt");
        EXPECT_EQ(exitCode, 0) << told;
        return told;
    }

    // Each call uses the same package and key, so a second call after a change to the content
    // makes a patch for the package that is there already.
    void Pack() const {
        Run({"pack", "--as-patch", "--style", GetParam(), "--content", content, "--key", base + "/key"});
    }

    // Both runs share one data folder. That is how the second finds what the first has downloaded.
    std::string Play() const { return Run({"--headless", "--data", base + "/data"}); }

    void Change(const std::string& file, std::string_view piece, std::string_view replacement) const {
        const std::string path = content + "/" + file;
        Engine::File::Write(path, Engine::Text::Replace(Engine::File::ReadText(path), piece, replacement));
    }
};

TEST_P(TwoRuns, PatchOnceAndPlayTheSameFight) {
    std::filesystem::copy("content", content, std::filesystem::copy_options::recursive);
    Pack();
    // One change is in a script and the other in a resource, so the first run shows both only if
    // the patch brings both kinds of file. `Won after` becomes `Triumph after` in the output.
    Change("Lua/LevelManager.lua", "'Won'", "'Triumph'");
    Change("Resources/Machines/Level/RooftopWaves.machine", "Wave 3", "Last wave");
    Pack();

    const std::string first = Play();
    for (const char* line : {"Patching: ", "Logged in as mika", "Last wave", "Triumph after"})
        ASSERT_THAT(first, HasSubstr(line));

    const std::string second = Play();
    EXPECT_THAT(second, HasSubstr("There is nothing to patch."));
    // The starts differ, as only the first run patches. From `Level 1` on the outputs must be
    // equal to the last letter, including the time after `Triumph after`, so the fight has to run
    // the same way each time.
    EXPECT_THAT(second, testing::EndsWith(first.substr(first.find("Level 1"))));
}

// The style becomes the end of the test's name, as in
// Styles/TwoRuns.PatchOnceAndPlayTheSameFight/new. GoogleTest allows only letters, digits and
// underscores there.
INSTANTIATE_TEST_SUITE_P(Styles, TwoRuns, testing::Values("new", "old"), [](const auto& style) { return style.param; });
} // namespace
