#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/ComicCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/SoundCheck.h"
#include "app/startup/App.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/bundle/Resources.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/Lua.h"
#include "engine/text/Json.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "features/cafe/rhythm/GMusicLoader.h"
#include "features/cafe/room/config/RoomDiyConfig.h"
#include "game/assets/Assets.h"
#include "game/combat/skills/MagicTables.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/TableChecks.h"
#include "game/config/tables/TableReaders.h"
#include "game/effects/events/AnimatorMsgRegister.h"
#include "game/package/PackageInfo.h"

namespace Game::ContentCheck {
using namespace Engine;

namespace {
std::string folder;                 // the content, without a "/" behind
OrderedSet<std::string> readTables; // below Setting/

bool Exists(const std::string& name) { return File::Exists(folder + "/" + name); }

std::string ReadTable(std::string_view path) {
    constexpr std::string_view root = "Assets/_Game/Setting/";
    const std::string name(path.starts_with(root) ? path.substr(root.size()) : path);
    readTables.Add(name);
    return Exists("Setting/" + name) ? File::ReadText(folder + "/Setting/" + name) : "";
}

std::vector<std::string> ListTables(std::string_view subfolder) {
    return Folder::Files(folder + "/Setting/" + std::string(subfolder), "", Folder::Depth::Direct, Folder::Names::Bare);
}

// Compiles a script without running it.
bool CheckSyntax(const LuaFunction& compile, const std::string& name, const std::string& text) {
    const auto mistake = compile.Call<std::string>(text, name);
    if (!mistake.empty()) Log::Error(mistake);
    return mistake.empty();
}

bool CheckJson(const std::string& name, const std::string& text) {
    try {
        Json::Parse(text);
        return true;
    } catch (const Json::Error& error) {
        Log::Error(name + ": " + error.what());
        return false;
    }
}

// Returns false if a script can't be compiled or a JSON file not be read.
bool CheckFiles(const std::vector<std::string>& names) {
    bool isGood = true;
    Engine::Lua host;
    const auto compile = host.RunFor<LuaFunction>("return function(text, name)"
                                                  "    local compiled, message = load(text, '@' .. name)"
                                                  "    return compiled and '' or message "
                                                  "end",
                                                  "check");
    for (const std::string& name : names) {
        const std::string file = folder + "/" + name;
        if (name.ends_with(".lua")) isGood &= CheckSyntax(compile, name, File::ReadText(file));
        if (name.ends_with(".json")) isGood &= CheckJson(name, File::ReadText(file));
    }
    return isGood;
}

void StartSystems(const std::string& data) {
    Path::SetFolders({.data = data, .app = folder, .package = folder});
    App::UseBundle = false;
    PackageInfo::Instance = std::make_shared<PackageInfo>();
    PackageInfo::Instance->langType = LangType::en_US;
    Assets::Initialize(nullptr);
    TableText::SetSource(&ReadTable, &ListTables);

    const RoutineHandle start = Start(App::InitSystems());
    while (!start.Done()) Engine::App::Step(0);
    Settings::Save(); // before the folder is deleted
}

// The tables that the game reads when somebody enters a room or plays a song.
void ReadLaterTables() {
    RoomDiyTables().Load();
    GMusicLoader().Initialize();
}

// Checks the numbers of a table that only some screen or mode reads later. Its first row says what each column holds,
// its third one has the names.
void CheckNumbers(const std::string& name) {
    const std::vector<std::string> lines = File::ReadLines(folder + "/Setting/" + name);
    if (lines.size() < 3) return;

    const std::vector<std::string> types = Text::Split(lines[0], "\t");
    const std::vector<std::string> columns = Text::Split(lines[2], "\t");
    for (std::size_t line = 3; line < lines.size(); ++line) {
        const std::vector<std::string> cells = Text::Split(lines[line], "\t");
        for (std::size_t i = 0; i < std::min({types.size(), columns.size(), cells.size()}); ++i) {
            const std::string cell = Text::Trim(cells[i]);
            const bool fits = cell.empty() || (types[i] == "INT"     ? Text::Try<int>(cell).has_value()
                                               : types[i] == "FLOAT" ? Text::Try<float>(cell).has_value()
                                                                     : true);
            if (!fits) Logger::Error("{0}:{1}, {2}: \"{3}\" is no number", name, line + 1, columns[i], cell);
        }
    }
}

void CheckSkills() {
    struct Child {
        emSkillType type;
        std::string_view table;
        bool (*exists)(int id);
    };

    static const auto bullets = FileBulletInfoReader::LoadFile();
    static const auto ranges = FileRangeDamageInfoReader::LoadFile();
    static const auto bombings = FileBombingBaseInfoReader::LoadFile();
    const Child children[] = {
        {emSkillType::emKSKILL_TYPE_BULLET, FileBulletInfoReader::FilePath,
         [](int id) { return bullets.contains(id); }},
        {emSkillType::emKSKILL_TYPE_RANGE, FileRangeDamageInfoReader::FilePath,
         [](int id) { return ranges.contains(id); }},
        {emSkillType::emKSkILL_TYPE_BOMBING, FileBombingBaseInfoReader::FilePath,
         [](int id) { return bombings.contains(id); }},
    };
    const DomagicTb::Skills magic = DomagicTb::ToObject();
    for (const auto& [id, skill] : FileFightSkillBaseInfoReader::LoadFile()) {
        if (!magic.contains(skill->ClassName))
            Logger::Error("{0}: the ClassName \"{1}\" of skill {2} is in no file of Skill/Json/",
                          FileFightSkillBaseInfoReader::FilePath, skill->ClassName, id);
        const auto child = std::ranges::find(children, skill->SkillType, &Child::type);
        if (child != std::end(children) && !child->exists(skill->ChildID))
            Logger::Error("{0}: the ChildID {1} of skill {2} is no row of {3}", FileFightSkillBaseInfoReader::FilePath,
                          skill->ChildID, id, child->table);
    }
}

void CheckMaps() {
    for (const auto& [id, map] : FileMapBaseInfoReader::LoadFile()) {
        const std::string_view table = FileMapBaseInfoReader::FilePath;
        const bool isLevel = map->isFight() || map->isOnline(); // others may stand in their scene
        if (isLevel && !map->prefab.empty() && !Exists("Resources/Prefabs/Map/" + map->prefab))
            Logger::Error("{0}: map {1} names Prefabs/Map/{2}, which is missing", table, id, map->prefab);
    }
}

// Every language has the texts of the first one.
void CheckLanguages() {
    constexpr std::string_view texts = "Setting/Language/generate/";
    const auto keysOf = [&](const std::string& name) {
        OrderedSet<std::string> keys;
        for (const std::string& line : File::ReadLines(folder + "/" + std::string(texts) + name))
            keys.Add(line.substr(0, line.find('\t')));
        return keys;
    };

    std::vector<std::string> languages =
        Folder::Files(folder + "/" + std::string(texts), ".txt", Folder::Depth::Direct, Folder::Names::Bare);
    std::erase(languages, "lang.txt"); // says which language is the usual one
    for (const std::string& one : languages)
        for (const std::string& other : languages) {
            if (one == other) continue;
            const auto known = keysOf(other);
            for (const std::string& key : keysOf(one))
                if (!known.contains(key))
                    Logger::Error("Language/generate/{0} lacks the text \"{1}\", which {2} has", other, key, one);
        }
}

// Looks for the objects that a timeline moves in the prefab that plays it.
void CheckTimeline(const std::string& prefabFile, const std::string& timelineFile) {
    constexpr std::string_view resources = "Resources/";
    const auto prefab = Resources::Load<SceneObject>(Path::WithEnding(prefabFile.substr(resources.size()), ""));
    if (!prefab) return; // who loads it has said why

    const Text::Regex paths(R"rx("(?:object|parentName|gameobjctName|objectName|live2dParentName)": "([^"]+)")rx");
    int line = 0;
    for (const std::string& text : File::ReadLines(folder + "/" + timelineFile)) {
        ++line;
        for (const Text::Regex::Groups& path : paths.FindAll(text))
            if (!prefab->Child(path[1]))
                Logger::Error("{0}:{1}: there is no object \"{2}\" in {3}", timelineFile, line, path[1], prefabFile);
    }
}

void CheckTimelines(const std::vector<std::string>& names) {
    const Text::Regex director(R"rx("timeline": "([^"]+)")rx");
    for (const std::string& name : names) {
        if (!name.starts_with("Resources/Timeline/") || !name.ends_with(".prefab")) continue;
        const Text::Regex::Groups played = director.Find(File::ReadText(folder + "/" + name));
        if (!played.empty() && Exists("Resources/" + played[1])) CheckTimeline(name, "Resources/" + played[1]);
    }
}

// Logs the name in each match of the expression for which `exists` returns false.
void CheckNames(const std::string& name, const Text::Regex& uses, bool (*exists)(const std::string& used),
                std::string_view kind) {
    int line = 0;
    for (const std::string& text : File::ReadLines(folder + "/" + name)) {
        ++line;
        for (const Text::Regex::Groups& use : uses.FindAll(text))
            if (!exists(use[1])) Logger::Error("{0}:{1}: there is no {2} \"{3}\"", name, line, kind, use[1]);
    }
}

bool IsText(const std::string& key) { return !Localization::Get(key).empty(); }

bool IsAnimatorMessage(const std::string& name) {
    return TypeOf<AnimatorMsgRegister>().FindMethod("Event_" + name) != nullptr;
}
} // namespace

void Run(const std::string& content, const std::string& data) {
    folder = content;
    TableChecks::areOn = true;
    const std::vector<std::string> names = ContentFolder::FilesOf(content);
    if (!CheckFiles(names)) return; // the systems would only repeat it

    StartSystems(data);
    ReadLaterTables();
    TableChecks::areOn = false; // what follows reads some tables again
    CheckSkills();
    CheckMaps();
    NameCheck named(content, names);
    named.Run();
    ComicCheck::Run(named, content, names);
    SoundCheck::Run(content, names);
    CheckTimelines(names);
    CheckLanguages();

    const Text::Regex texts(R"(Localization\.Get\('([^']+)'\))");
    const Text::Regex messages(R"rx("msgFunction": "([^"]+)")rx");
    constexpr std::string_view tables = "Setting/";
    for (const std::string& name : names) {
        if (name.starts_with(tables) && name.ends_with(".txt") && !readTables.contains(name.substr(tables.size())))
            CheckNumbers(name.substr(tables.size()));
        if (name.ends_with(".lua")) CheckNames(name, texts, &IsText, "text");
        if (name.starts_with("Setting/AnimatorEvent/")) CheckNames(name, messages, &IsAnimatorMessage, "message");
    }
}
} // namespace Game::ContentCheck
