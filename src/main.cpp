// The program: plays the game, serves a room, runs a whole match on this machine, or packs the game's content.
#include "app/devtools/ToolServer.h"
#include "app/devtools/autotest/AutoTest.h"
#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/Packer.h"
#include "app/devtools/gm/GM.h"
#include "app/sample/Languages.h"
#include "app/sample/Play.h"
#include "app/sample/Tour.h"
#include "app/sample/match/Match.h"
#include "app/sample/match/RoomServer.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/io/Memory.h"
#include "engine/loudspeaker/Loudspeaker.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/window/Window.h"
#include "game/config/tables/TableChecks.h"
#include <CLI/CLI.hpp>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using Game::LangType;

namespace {
// 96 << 20 is 96 MiB, or 100,663,296 bytes. RunGame prepares it only when the game is played by
// hand.
constexpr std::size_t GameMemoryBytes = 96 << 20; // of a fight with its comic

// A variable that is set but empty counts as unset. So does an empty HOME, whose place the current
// folder takes. With HOME=/home/me and no XDG_DATA_HOME, DataHome() gives
// /home/me/.local/share/squad; with XDG_DATA_HOME=/data it gives /data/squad.
std::string HomeFolder(const char* variable, std::string_view usual) {
    if (const char* set = std::getenv(variable); set && *set) return std::string(set) + "/squad";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".").append(usual) + "/squad";
}

// Holds the data folders of all packages.
std::string DataHome() { return HomeFolder("XDG_DATA_HOME", "/.local/share"); }

// Returns the data folder of a package that was given none. Each package has one of its own, since a player's downloads
// fit only the package that fetched them.
std::string DataFolderOf(const std::string& package) {
    constexpr std::size_t MaxName = 200;
    // The path is made absolute and normal first, so that "game" and "./game" lead to one folder.
    // substr(1) drops the leading slash: "build/game", started in /home/me, becomes
    // "home-me-build-game".
    std::string name = std::filesystem::absolute(package).lexically_normal().string().substr(1);
    std::ranges::replace(name, '/', '-');
    // Cuts from the front: a name of 250 bytes loses its first 50, and the end, which holds the
    // package's own folder, stays.
    if (name.size() > MaxName) name.erase(0, name.size() - MaxName);
    return DataHome() + "/" + name;
}

// Lets an option take one of these words, in place of its value. The help shows them.
template <class T>
void OfferChoices(CLI::Option& option, const std::map<std::string, T>& choices) {
    std::vector<std::string> words;
    for (const auto& [word, value] : choices) words.push_back(word);

    // CLI11 takes an empty answer as consent and any other as the error to show. The word is
    // replaced before CLI11 converts it, so "team" reaches the option as "103". The choices are
    // captured by copy because this runs during parsing, when the caller's map is gone.
    const auto translate = [choices](std::string& word) -> std::string {
        const auto choice = choices.find(word);
        if (choice == choices.end()) return "There is no choice \"" + word + "\".";
        word = std::to_string(static_cast<int>(choice->second));
        return "";
    };
    // std::map keeps its words sorted, so the help shows coop|points|royale|team for the modes.
    option.transform(CLI::Validator(translate, /*validator_desc=*/""))->type_name(Text::Join(words, "|"));
}

// Returns what is wrong with the name of a folder, or an empty string.
std::string CheckFolderName(const std::string& name) { return name.empty() ? "It needs the name of a folder." : ""; }

// What the command line asks for.
struct CommandLine {
    // The key lies outside the data folder, which the game may empty and players may pass on.
    Game::Packer::Job job{.key = HomeFolder("XDG_CONFIG_HOME", "/.config") + "/signing.key"};
    // job has to stay declared before game, since members are initialised in that order and game
    // copies its package from job. After that the two are separate: pack's --package changes job,
    // the main one changes game.
    Sample::Options game{.package = job.package};
    Sample::Match::Options match;
    std::string language; // its name; empty is that of the last time
    std::array<int, 2> size{Screen::Width(), Screen::Height()};
    bool isHeadless = false;
    bool isServer = false;
};

// Parsing writes straight into commandLine and into the statics of GM and ToolServer, so
// commandLine must still exist when `line` is parsed.
void AddGameOptions(CLI::App& line, CommandLine& commandLine) {
    Sample::Options& game = commandLine.game;

    line.add_flag("--headless", commandLine.isHeadless, "lets the game play by itself, without a window");
    // The range holds for width and height alike: --size 1280,720 passes, --size 100,720 is
    // refused.
    line.add_option("--size", commandLine.size, "the width and height of the window or picture, in pixels")
        ->capture_default_str()
        ->delimiter(',')
        ->check(CLI::Range(180, 8192));
    line.add_option("--level", game.level, "the level to play, in place of the menu; without a window, the first")
        ->check(CLI::Range(1, 99));
    line.add_option(
        "--screen", game.screen,
        "the screen to open after the login; without a window, its tour is played: level1 and so on for each level, " +
            Text::Join(Sample::ScreenFiles::Names(), ", "));
    line.add_option("--seed", game.seed, "picks the random table: the same seed gives the same fight")
        ->capture_default_str();
    line.add_option("--language", commandLine.language, "the language of all texts from now on, such as en_US");
    line.add_option("--picture", game.picture, "saves a frame of the fight or the screen as this PNG file");
    // Takes the content folder of a fresh packing job, the one that "pack" reads by default. The
    // lambda captures the reference `game`, which stands for commandLine.game and so is still
    // valid when parsing calls it.
    line.add_flag_callback(
        "--unpacked", [&] { game.content = Game::Packer::Job().content; },
        "reads content/ as it stands, in place of the packed bundles");
    line.add_option("--content", game.content, "the same with another folder");
    line.add_option("--package", game.package, "the folder with the packed game")
        ->capture_default_str()
        ->check(CheckFolderName);
    line.add_option("--data", game.data,
                    "the folder for what the game writes, in place of the package's own in " + DataHome());
    line.add_option("--patch-server", game.patchServer, "the address of a patch server, in place of a local one");
    line.add_option("--game-server", game.gameServer, "HOST:PORT of a game server, in place of a local one");
    line.add_option("--account", game.account, "the account to log in with, in place of the last one");

    const auto dev = line.add_flag("--dev", Game::GM::Open, "shows the developers' tools; docs/devtools.md tells more");
    // needs(dev) refuses --gm without --dev. The check wants the capitals and the space: "CL
    // KillAll()" passes, "cl KillAll()" doesn't.
    line.add_option("--gm", Game::GM::startCommand, "runs this developers' command once the fight has begun")
        ->needs(dev)
        ->check([](const std::string& text) {
            return text.starts_with("CL ") ? "" : "A command begins with \"CL \", as in --gm \"CL KillAll()\".";
        });
    line.add_option("--listen", Game::ToolServer::address,
                    "lets tools connect on this address, 127.0.0.1 if none is given")
        ->expected(0, 1)
        ->default_str("127.0.0.1");
    line.add_option("--join", game.joinLevel, "asks the game server for a match in this online level");
    line.add_flag("--short", game.isShort, "shortens online matches, as suits those that nobody plays");
    line.add_flag("--tcp", game.isTcp, "lets online fights use TCP instead of UDP");
    line.add_flag("--server", commandLine.isServer,
                  "serves one room; its KEY=VALUE words are listed in docs/online.md");
}

CLI::App* AddMatchCommand(CLI::App& line, Sample::Match::Options& options) {
    // The numbers go into options.level: --mode team sets it to 103.
    const std::map<std::string, int> modes{{"coop", 1}, {"royale", 100}, {"team", 103}, {"points", 104}};
    auto* match = line.add_subcommand("match", "Runs an online match on this machine, with a process for each peer.");
    // Lets the main options stand behind the word as well: in "match --short", match doesn't know
    // --short and hands it up to `line`.
    match->fallthrough();
    OfferChoices(*match->add_option("--mode", options.level, "\"points\" is a team fight for capture points"), modes);
    match->add_option("--players", options.players, "how many clients play; robots take the other seats")
        ->capture_default_str()
        ->check(CLI::Range(1, 20));
    return match;
}

// Unlike match, pack has --content and --package of its own, which fill the job. Put before the
// word "pack", the same names fill the game's options and leave the job as it is.
CLI::App* AddPackCommand(CLI::App& line, Game::Packer::Job& job) {
    const std::map<std::string, Game::Packer::Style> styles{
        {"new", Game::Packer::Style::New}, {"old", Game::Packer::Style::Old}, {"small", Game::Packer::Style::Small}};

    auto* pack = line.add_subcommand("pack", "Packs the content into bundles, unless nothing has changed.");
    pack->add_option("--content", job.content, "the folder to pack")->capture_default_str();
    pack->add_option("--package", job.package, "the folder that it goes to")
        ->capture_default_str()
        ->check(CheckFolderName);
    // The command line wins over SQUAD_SIGNING_KEY, and that wins over the default path from
    // CommandLine.
    pack->add_option("--key", job.key, "the file of the signing key, which is made when there is none")
        ->envname("SQUAD_SIGNING_KEY")
        ->capture_default_str();
    OfferChoices(*pack->add_option("--style", job.style,
                                   "new: bundle states and stages; old: one manifest; small: old, with packs"),
                 styles);
    pack->add_flag("--as-patch", job.asPatch, "keeps the app, so that it gets changed content from the patch server");
    pack->add_flag("--release", job.isRelease, "makes a package for players, in which no developers' tool works");
    pack->add_flag("--anew", job.anew, "packs in any case");
    return pack;
}

// The engine, the room server and the automatic tests read their own words.
void RefuseUnknown(const std::vector<std::string>& words, bool isServer) {
    // The parser lets unknown words through, so a mistyped option is caught here. With --server,
    // "NAME=5" passes but "--NAME=5" doesn't. Without it, "type=1" passes only after --dev, so
    // parsing must have set GM::Open before this call.
    for (const std::string& word : words) {
        const bool isEngines = word.starts_with("--device.") || word.starts_with("--input.");
        const bool isServers = isServer && !word.starts_with('-') && word.find('=') != word.npos;
        const bool isTests = Game::GM::Open && (word.starts_with("type=") || word.starts_with("account="));
        if (!isEngines && !isServers && !isTests)
            throw Error("There is no option \"" + word + "\"; --help lists them.");
    }
}

// Runs a match whose processes read the same content as this one.
bool RunMatch(Sample::Match::Options match, const Sample::Options& game) {
    // match came by value, so what is filled in here leaves the options of the command line as
    // they were.
    match.program = game.Program();
    match.firstPlayer = {"--size", std::to_string(Screen::Width()), std::to_string(Screen::Height())};
    if (game.language != LangType::None) match.firstPlayer.push_back(Text::Format("--language={0}", game.language));
    match.folder = game.data + "/match";
    // Taken before the match is made, and held until Finish() has returned.
    const File::FolderLock lock(match.folder); // a second match would empty the logs and data of the first
    Sample::Match::UseTables(game.content, game.package);
    match.isTcp = game.isTcp;
    match.isByHand = game.isByHand;
    match.picture = game.picture;
    match.hasTools = Game::GM::Open;
    match.toolCommand = Game::GM::startCommand;
    App::QuitOnSignals();
    return Sample::Match(match, App::WriteLine).Finish();
}

bool RunGame(const Sample::Options& game) {
    // Harmless entries, and warnings of what isn't built, are shown only if "config.txt" asks for more than errors.
    // Hints are for authors, whom packing has told them, too.
    Log::SetPrintFilter([](Log::Kind kind) {
        // The level is looked up for each message, so a later change of it takes effect without a
        // new filter. At the level Error, which main sets, failures pass, and hints while the
        // table checks are on.
        return Log::IsFailure(kind) || (Log::IsHint() && Game::TableChecks::areOn) ||
               Game::Logger::GetLevel() > static_cast<int>(Game::Logger::Level::Error);
    });
    // Replaces the filter above, so that a test prints failures only, whatever the level.
    if (game.test != 0) Log::SetPrintFilter(Log::IsFailure); // the results stand out

    // Locals end in reverse order: the loudspeaker, the window, then the lock. The folder thus
    // stays locked until both are gone.
    const File::FolderLock lock(game.data); // two copies would mix their downloads and settings
    std::optional<Window> window;
    std::optional<Loudspeaker> loudspeaker;
    // A game that plays by itself skips all of this and leaves both optionals empty.
    if (game.isByHand) {
        PrepareMemory(GameMemoryBytes);
        window.emplace("Squad");
        loudspeaker.emplace();
    }
    return Sample::Play(game);
}
} // namespace

// The try encloses the whole body, so a std::exception thrown in it, such as that of
// RefuseUnknown, ends as a line of text and exit code 1.
int main(int count, char** values) try {
    File::OutliveSizeLimits();
    std::error_code error;
    // Given an error code, current_path() answers an empty path in place of throwing. DataFolderOf
    // needs the current folder later to make a relative package absolute.
    if (std::filesystem::current_path(error).empty())
        throw Error("The folder in which the program was started is gone.");

    CommandLine commandLine;
    // Set before parsing, so that the tools stay closed unless --dev opens them.
    Game::GM::Open = false;
    CLI::App line{"Plays the sample game in a window, or by itself where there is no display."};
    AddGameOptions(line, commandLine);
    const CLI::App* match = AddMatchCommand(line, commandLine.match);
    const CLI::App* pack = AddPackCommand(line, commandLine.job);
    // Unknown words must get through the parser, because RefuseUnknown can judge them only once
    // the flags are known.
    line.allow_extras()->footer("Facts of the device are set by --device.NAME=VALUE and --input.NAME=VALUE.");
    // The macro returns from main by itself on --help or a wrong option.
    CLI11_PARSE(line, count, values);

    // Has to wait for parsing, since the folder depends on --package.
    if (commandLine.game.data.empty()) commandLine.game.data = DataFolderOf(commandLine.game.package);
    RefuseUnknown(line.remaining(), commandLine.isServer);
    App::SetArguments(count, values);
    Game::Logger::SetLevel(static_cast<int>(Game::Logger::Level::Error)); // until "config.txt" says more
    // A subcommand is true when its word was given. Packing returns before the settings of
    // language, screen and test.
    if (*pack) {
        commandLine.job.check = &Game::ContentCheck::Run;
        Game::Packer::Run(commandLine.job);
        return 0;
    }

    App::OutliveReaders(); // no fight ends because its log isn't read
    Sample::Options& game = commandLine.game;
    if (commandLine.isServer) return Sample::RunRoomServer(game) ? 0 : 1;

    if (!commandLine.language.empty()) game.language = Sample::LanguageNamed(commandLine.language, game);
    // Without --seed, the match keeps the seed of its own options and doesn't take the game's
    // default.
    if (line.count("--seed") > 0) commandLine.match.seed = game.seed;
    Screen::SetResolution(commandLine.size[0], commandLine.size[1]);
    if (Game::GM::Open) game.test = Game::AutoTest::AskedType();
    // Four things must hold together: no --headless, no --picture, no test, and a display. If one
    // is missing, RunGame opens no window.
    game.isByHand = !commandLine.isHeadless && game.picture.empty() && game.test == 0 && Window::IsDisplayAvailable();
    return (*match ? RunMatch(commandLine.match, game) : RunGame(game)) ? 0 : 1;
} catch (const std::exception& error) {

    // The locals of main are already destroyed here, so the handler can use nothing but the error.
    App::WriteLine(error.what());
    return 1;
}
