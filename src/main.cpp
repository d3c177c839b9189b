// The program: plays the game, serves a room, runs a whole match on this machine, or packs the game's content.
#include "core/Logger.h"
#include "devtools/build/Packer.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/window/Window.h"
#include "sample/Play.h"
#include "sample/match/Match.h"
#include "sample/match/RoomServer.h"
#include <CLI/CLI.hpp>
#include <cstdlib>

using namespace Engine;
using Game::LangType;

static std::string HomeFolder(const char* variable, std::string_view usual) {
    if (const char* set = std::getenv(variable); set && *set) return std::string(set) + "/squad";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".").append(usual) + "/squad";
}

// Lets an option take one of these words, in place of its value.
template <class T>
static CLI::Validator OneOf(const std::map<std::string, T>& choices) {
    const auto translate = [choices](std::string& word) -> std::string {
        const auto choice = choices.find(word);
        if (choice == choices.end()) return "There is no choice \"" + word + "\".";
        word = std::to_string(static_cast<int>(choice->second));
        return "";
    };
    return {translate, /*validator_desc=*/""};
}

// Runs a match whose processes read the same content as this one.
static bool RunMatch(Sample::Match::Options match, const Sample::Options& game) {
    match.program = {Process::OwnProgram(),
                     game.content.empty() ? "--package=" + game.package : "--content=" + game.content};
    match.folder = game.data + "/match";
    match.isTcp = game.isTcp;
    match.isByHand = game.isByHand;
    match.picture = game.picture;
    App::QuitOnSignals();
    return Sample::Match(match, App::WriteLine).Finish();
}

int main(int count, char** values) {
    // The key lies outside the data folder, whose files scripts may read.
    Game::Packer::Job job{.key = HomeFolder("XDG_CONFIG_HOME", "/.config") + "/signing.key"};
    Sample::Options game{.package = job.package, .data = HomeFolder("XDG_DATA_HOME", "/.local/share")};
    const std::map<std::string, LangType> languages{{"en_US", LangType::en_US}, {"ja_JP", LangType::ja_JP}};
    const std::map<std::string, Game::Packer::Style> styles{
        {"new", Game::Packer::Style::New}, {"old", Game::Packer::Style::Old}, {"small", Game::Packer::Style::Small}};

    bool isHeadless = false;
    bool isServer = false;
    std::array size{Screen::Width(), Screen::Height()};

    CLI::App line{"Plays the sample game in a window, or by itself where there is no display."};
    line.add_flag("--headless", isHeadless, "lets the game play by itself, without a window");
    line.add_option("--size", size, "the width and height of the window or picture, in pixels")
        ->capture_default_str()
        ->check(CLI::Range(180, 8192));
    line.add_option("--level", game.level, "the level to play, in place of the menu; without a window, the first")
        ->check(CLI::Range(1, 99));
    line.add_option("--seed", game.seed, "picks the random table: the same seed gives the same fight")
        ->capture_default_str();
    line.add_option("--language", game.language, "the language of all texts from now on: en_US or ja_JP")
        ->transform(OneOf(languages));
    line.add_option("--picture", game.picture, "saves a frame from the middle of the fight as this PNG file");
    line.add_flag_callback(
        "--unpacked", [&] { game.content = job.content; },
        "reads content/ as it stands, in place of the packed bundles");
    line.add_option("--content", game.content, "the same with another folder");
    line.add_option("--package", game.package, "the folder with the packed game")->capture_default_str();
    line.add_option("--data", game.data, "the folder for what the game writes")->capture_default_str();
    line.add_option("--patch-server", game.patchServer, "the address of a patch server, in place of a local one");
    line.add_option("--game-server", game.gameServer, "HOST:PORT of a game server, in place of a local one");
    line.add_option("--account", game.account, "the account to log in with")->capture_default_str();

    line.add_option("--join", game.joinLevel, "asks the game server for a match in this online level");
    line.add_flag("--tcp", game.isTcp, "lets online fights use TCP instead of UDP");
    line.add_flag("--server", isServer, "serves one room; its KEY=VALUE words are listed in docs/online.md");

    Sample::Match::Options matchOptions;
    const std::map<std::string, int> modes{{"coop", 1}, {"royale", 100}, {"team", 103}, {"points", 104}};
    auto* match = line.add_subcommand("match", "Runs an online match on this machine, with a process for each peer.");
    match->fallthrough();
    match->add_option("--mode", matchOptions.level, "coop, team, points (a team fight for capture points) or royale")
        ->transform(OneOf(modes));
    match->add_option("--players", matchOptions.players, "how many clients play; robots take the other seats")
        ->capture_default_str()
        ->check(CLI::Range(1, 20));

    auto* pack = line.add_subcommand("pack", "Packs the content into bundles, unless nothing has changed.");
    pack->add_option("--content", job.content, "the folder to pack")->capture_default_str();
    pack->add_option("--package", job.package, "the folder that it goes to")->capture_default_str();
    pack->add_option("--key", job.key, "the file of the signing key, which is made when there is none")
        ->envname("SQUAD_SIGNING_KEY")
        ->capture_default_str();
    pack->add_option("--style", job.style, "new: bundle states and stages; old: one manifest; small: old, with packs")
        ->transform(OneOf(styles));
    pack->add_flag("--as-patch", job.asPatch, "keeps the app, so that it gets changed content from the patch server");
    pack->add_flag("--anew", job.anew, "packs in any case");
    line.allow_extras()->footer("Facts of the device are set by --device.NAME=VALUE and --input.NAME=VALUE.");
    CLI11_PARSE(line, count, values);
    for (const std::string& extra : line.remaining())
        if (!extra.starts_with("--device.") && !extra.starts_with("--input.") &&
            !(isServer && extra.find('=') != extra.npos && !extra.starts_with('-'))) {
            App::WriteLine("There is no option \"" + extra + "\"; --help lists them.");
            return 1;
        }

    try {
        App::SetArguments(count, values);
        Game::Logger::SetLevel(static_cast<int>(Game::Logger::Level::Error)); // until "config.txt" says more
        if (*pack) {
            Game::Packer::Run(job);
            return 0;
        }

        if (isServer) return Sample::RunRoomServer(game) ? 0 : 1;

        // Remarks and warnings about what isn't built are shown only if "config.txt" asks for more than errors.
        Log::SetPrintFilter([](Log::Kind kind) {
            return Log::IsFailure(kind) || Game::Logger::GetLevel() > static_cast<int>(Game::Logger::Level::Error);
        });
        Screen::SetResolution(size[0], size[1]);
        game.isByHand = !isHeadless && game.picture.empty() && Window::IsDisplayAvailable();
        if (*match) return RunMatch(matchOptions, game) ? 0 : 1;

        std::optional<Window> window;
        if (game.isByHand) window.emplace("Squad");
        return Sample::Play(game) ? 0 : 1;
    } catch (const std::exception& error) {
        App::WriteLine(error.what());
        return 1;
    }
}
