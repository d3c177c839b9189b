#include "devtools/build/Packer.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "sample/Play.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {
struct SampleGame : testing::Test {
    const std::string base = Engine::Path::DataFolder();
    Sample::Options options{.seconds = 7, .package = base + "/package", .data = base + "/data"};
    std::string errors;
    Engine::Log::Listener listener{[this](std::string_view text, auto, Engine::Log::Kind kind) {
        if (kind != Engine::Log::Kind::Log && kind != Engine::Log::Kind::Warning) errors.append(text) += '\n';
    }};

    std::string Told() {
        testing::internal::CaptureStdout();
        const bool opened = Sample::Play(options);
        const std::string told = testing::internal::GetCapturedStdout();
        EXPECT_TRUE(opened);
        EXPECT_EQ(errors, "");
        return told;
    }
};

TEST_F(SampleGame, RunsFromItsPackage) {
    Game::Packer::Run({"content", options.package, base + "/signing.key"});
    const std::string told = Told();
    for (auto line : {"Panel shows \"Catch me if you can\".", "Panel shows \"Watch out: Puddle slime!\".",
                      "Monster changes from Hunt to Attack.", "Panel shows \"Got away: 1\"."})
        EXPECT_THAT(told, HasSubstr(line));
}

TEST_F(SampleGame, RunsFromItsFolderInAnotherLanguage) {
    options.content = "content";
    options.language = Game::LangType::ja_JP;
    const std::string told = Told();
    for (auto line : {"Panel shows \"水たまりスライムが追ってくる！\".", "Panel shows \"逃げた回数：1\"."})
        EXPECT_THAT(told, HasSubstr(line));
}
} // namespace
