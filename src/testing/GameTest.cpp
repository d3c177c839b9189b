/*
 * Gives each test its own content folder of links to the sample game, lays the test's files over
 * it and starts the game's services on it. The constructor makes and opens the folder; AddFile and
 * AddRow change it, which has to happen before a service reads the file. The Start methods then
 * choose the settings and run a startup routine to its end. Lua goes through Scripts, which starts
 * the script host if no service has.
 */
#include "testing/GameTest.h"
#include "app/sample/Client.h"
#include "app/sample/Quality.h"
#include "app/startup/App.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/GameConfig.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "game/effects/GameQualityManager.h"
#include "testing/Content.h"
#include <filesystem>

namespace Testing {
using namespace Engine;
namespace fs = std::filesystem;

namespace {
// Needs the PackageInfo that Content::UseFolder made in the constructor, and runs before the
// services so that they find the language set.
void ChooseSettings() {
    Game::PackageInfo::Instance->langType = Sample::ChosenLanguage();
    Sample::Quality::Choose();
}

// Each table is awaited before the next begins, and the script host comes last, when
// configuration, timers and tables are there for scripts to use.
Routine StartUsualServices() {
    using namespace Game;
    Configure::Initialize();
    Logger::Initialize();
    Localization::Intialize();
    Timer::Initialize();
    GameQualityManager::Intialize();
    SoundManager::Initialize();
    Audio::Initialize();
    co_await GameConfig::Intialize();
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    Game::Lua::Initialize();
}

void RunToEnd(Routine routine) {
    const RoutineHandle run = Start(std::move(routine));
    while (!run.Done()) Engine::App::Step(0);
    // A routine that failed is done as well, so only its state tells whether the services stand.
    if (run.State() != RoutineState::Finished) throw Error("The services did not start.");
}

// Makes a folder that shows another one's files and subfolders.
void FillWithLinks(const fs::path& folder, const fs::path& shown) {
    fs::create_directories(folder);
    // Links the direct entries only. A link to a folder already shows all that is below it, and
    // UnfoldLinks opens deeper levels when a file has to go there.
    for (const auto& entry : fs::directory_iterator(shown))
        fs::create_symlink(entry.path(), folder / entry.path().filename());
}

// Makes real folders of those links on the path that lead to folders, so that a file can be added there.
void UnfoldLinks(fs::path folder, const fs::path& path) {
    // For "Resources/Prefabs", Resources becomes a real folder of links, and then the link Prefabs
    // in it does too. Their neighbours stay links.
    for (const fs::path& name : path) {
        folder /= name;
        // Folders that are real already, or don't exist yet, are passed over, so the same path can
        // be unfolded twice.
        if (!fs::is_symlink(folder)) continue;
        // The target has to be read before the link goes. Removing the link leaves the folder that
        // it shows untouched.
        const fs::path shown = fs::read_symlink(folder);
        fs::remove(folder);
        FillWithLinks(folder, shown);
    }
}
} // namespace

GameTest::GameTest() : content(Path::DataFolder() + "/content") {
    // Links need the absolute path: a relative target would be looked up from the link's own
    // folder, not from the working directory.
    FillWithLinks(content, fs::absolute("content"));
    Content::UseFolder(content, Path::DataFolder() + "/data");
}

void GameTest::AddFile(const std::string& path, std::string_view text) {
    const std::string file = content + "/" + path;
    // Without this, the file would be written through a linked folder into the sample itself.
    UnfoldLinks(content, fs::path(path).parent_path());
    // Makes the folders that the sample doesn't have; UnfoldLinks only opens those that exist.
    Folder::Create(Path::FolderOf(file));
    File::Delete(file); // the link, so that the sample's own file stays as it is
    File::Write(file, text);
}

void GameTest::AddRow(const std::string& table, const std::vector<std::pair<std::string, std::string>>& cells) {
    const std::string path = "Setting/" + table;
    // Reads the test's own copy if there is one, so rows from earlier calls are kept.
    std::vector<std::string> lines = File::ReadLines(content + "/" + path);
    const std::string& key = cells.at(0).first;
    // The header is the last line that names the key column; lines of types and explanations stand above it.
    const auto header = std::find_if(lines.rbegin(), lines.rend(), [&](const std::string& line) {
        // Compares whole cells, so the key "Id" doesn't match a column "SkillId".
        return std::ranges::count(Text::Split(line, "\t"), key) > 0;
    });
    // A failure leaves this method only; the test goes on without the row.
    ASSERT_TRUE(header != lines.rend()) << table << " has no column " << key;

    std::vector<std::string> columns = Text::Split(*header, "\t");
    std::vector<std::string> row(columns.size());
    for (const auto& [name, value] : cells) {
        // A name that isn't found gives the index just past the end, where the new column goes.
        // With the columns Id and Name, the cells Id=900 and LifeTime=2 make the row "900", "",
        // "2". `columns` and `row` grow together, so the index fits both.
        const std::size_t column = std::ranges::find(columns, name) - columns.begin();
        if (column == columns.size()) {
            columns.push_back(name);
            row.emplace_back();
        }
        row[column] = value;
    }

    *header = Text::Join(columns, "\t");
    // Adding a line can move all of them and leave `header` dangling, so the header is written
    // back first.
    lines.push_back(Text::Join(row, "\t"));
    AddFile(path, Text::Join(lines, "\n") + "\n");
}

void GameTest::StartServices() {
    ChooseSettings();
    RunToEnd(StartUsualServices());
}

void GameTest::StartAllSystems() {
    ChooseSettings();
    RunToEnd(Game::App::InitSystems());
    // Reached only when the systems have started, since RunToEnd throws otherwise.
    Game::App::isInited = true;
}

void GameTest::StartServerSystems() {
    ChooseSettings();
    RunToEnd(Game::App::InitSubSystems4Server());
}

void GameTest::RunLua(std::string_view statements) { Scripts().Run(statements, "test"); }

Engine::Lua& GameTest::Scripts() {
    if (!Game::Lua::IsInit()) Game::Lua::Initialize();
    return *Game::Lua::lua;
}
} // namespace Testing
