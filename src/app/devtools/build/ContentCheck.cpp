#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/ComicCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/ScriptCheck.h"
#include "app/devtools/build/SoundCheck.h"
#include "app/startup/App.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/bundle/Resources.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/machine/StateMachine.h"
#include "engine/render/Material.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TreeFile.h"
#include "engine/script/Lua.h"
#include "engine/text/Json.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include "features/cafe/rhythm/GMusicLoader.h"
#include "features/cafe/room/config/RoomDiyConfig.h"
#include "game/assets/Assets.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/skills/MagicTables.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/JsonTable.h"
#include "game/config/tables/TableChecks.h"
#include "game/config/tables/TableReaders.h"
#include "game/effects/events/AnimatorMsgRegister.h"
#include "game/package/PackageInfo.h"

namespace Game::ContentCheck {
using namespace Engine;

namespace {
constexpr std::string_view SettingFolder = "Setting/";
constexpr std::string_view MagicTexts = "Language/ignore/MagicDes.txt";

std::string folder;                 // the content, without a "/" behind
OrderedSet<std::string> readTables; // below Setting/

std::string ResourceOf(const std::string& name) {
    constexpr std::string_view resources = "Resources/";
    return Path::WithEnding(name.substr(resources.size()), "");
}

Ref<SceneObject> LoadPrefab(const std::string& name) { return Resources::Load<SceneObject>(ResourceOf(name)); }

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

// Reads a table's rows as the game does when it needs them.
void ReadTable(const std::string& name, const ContentTable& described) {
    if (name.ends_with(".json")) {
        Temporary record(described.record());
        JsonTable::Fill(name, described.record(), record.At());
        return;
    }

    const CsvFile table = CsvFile::Load(name, described.rowsAboveNames);
    if (!described.key.empty()) {
        table.ReportRepeatedKeys(described.key);
        if (std::ranges::find(table.Keys(), described.key) == table.Keys().end())
            Logger::Error("{0} lacks the column \"{1}\"", name, described.key);
    }
    const std::string& first = table.Keys().empty() ? "" : table.Keys()[0];
    if (described.key.empty() && !first.empty() && !described.record().FindField(first))
        Logger::Error("{0}: the column \"{1}\" has no meaning here", name, first);

    const RecordReader reader(table, described.record());
    for (int row = 0; row < table.Count(); ++row) {
        Temporary record(described.record());
        reader.Read(row, record.At());
    }
}

// The tables that the game doesn't read at its start.
void ReadLaterTables(const std::vector<std::string>& names) {
    constexpr std::string_view languages = "Language/generate/??_??.txt";
    for (const std::string& name : names)
        if (name.size() == SettingFolder.size() + languages.size() && name.starts_with("Setting/Language/generate/"))
            LangAsset::LoadFile(name.substr(SettingFolder.size()));
    RoomDiyTables().Load();
    GMusicLoader().Initialize();
    for (const ContentTable* described : ContentTable::All())
        for (const std::string& name : names) {
            if (!name.starts_with(SettingFolder)) continue;
            const std::string table = name.substr(SettingFolder.size());
            if (NameCheck::Fits(described->where, table) && !readTables.contains(table)) ReadTable(table, *described);
        }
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
        if (isLevel && map->name().empty())
            Logger::Error("{0}: there is no text \"map.{1}.name\" for map {2}", table, map->i18n, id);
    }
}

void CheckMagicTexts() {
    const CsvFile table = CsvFile::Load(MagicTexts, 2);
    for (int row = 0; row < table.Count(); ++row)
        if (const auto name = table.Get<std::string>(row, "Name"); MagicDefine::Instance().GetIdFormString(name) < 0)
            Logger::Error("{0}:{1}: there is no effect \"{2}\"", MagicTexts, table.Line(row), name);
}

// Looks whether the row of types, if a table has one, knows them all.
void CheckTypes(const std::string& name) {
    static const OrderedSet<std::string> known{"INT",      "FLOAT",  "STR",     "BOOL",    "INTARR",
                                               "FLOATARR", "STRARR", "INTARR2", "VECTOR2", "VECTOR3",
                                               "VECTOR",   "MDTARR", "INT[]"};
    OrderedSet<std::string> unknown;
    std::size_t count = 0;
    const std::vector<std::string> lines = File::ReadLines(folder + "/" + name);
    for (const std::string& cell : Text::Split(lines.empty() ? "" : lines[0], "\t")) {
        const std::string type = Text::Trim(cell);
        if (type.empty()) continue;
        ++count;
        if (!known.contains(type)) unknown.Add(type);
    }
    if (unknown.size() == count) return; // it has no such row
    for (const std::string& type : unknown)
        Logger::Error("{0}:1: there is no type \"{1}\"{2}", name.substr(SettingFolder.size()), type,
                      NameCheck::Suggest(known, type));
}

// What is built into the app lies in no bundle, so that nobody has read it yet.
void ReadBuiltIn(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (!ContentFolder::IsBuiltIn(name)) continue;
        if (name.ends_with(".prefab")) LoadPrefab(name);
        if (name.ends_with(".mat")) Resources::Load<Material>(ResourceOf(name));
        if (!name.ends_with(".scene")) continue;

        Assembly asTemplate(true); // no hook runs
        TreeFile::ReadScene(File::ReadText(folder + "/" + name), name,
                            [](std::string_view path, const Type& wanted) { return Resources::Load(path, wanted); });
    }
}

// An event that one machine alone hears, that nothing in it sends, and that has nearly the name of a usual one, is
// that.
void CheckEvents(const std::vector<std::string>& names) {
    constexpr int Usual = 3; // uses
    const Text::Regex word(R"rx("(\w+)")rx");
    OrderedMap<std::string, int> heard, written;
    OrderedMap<std::string, std::string> machines;
    for (const std::string& name : names) {
        if (!name.ends_with(".machine")) continue;
        const std::string text = File::ReadText(folder + "/" + name);
        for (const Text::Regex::Groups& found : word.FindAll(text)) ++written[found[1]];
        const std::function<void(const Json::Node&)> listen = [&](const Json::Node& node) {
            for (const auto& [heardEvent, state] : node["on"].Fields()) {
                ++heard[heardEvent];
                machines[heardEvent] = name;
            }
            for (const Json::Node& state : node["states"].Items()) listen(state);
        };
        listen(Json::Parse(text));
    }
    for (const auto& [rare, machine] : machines)
        for (const auto& [usual, count] : heard)
            if (written.Get(rare) == 1 && count >= Usual && Text::Distance(rare, usual) == 1)
                Logger::Error("{0}: nothing sends the event \"{1}\"; did you mean \"{2}\"?", machine, rare, usual);
}

// Makes the actions of each state machine where it stands, so that they look for the objects that they name.
void CheckMachines(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (!name.ends_with(".prefab") || File::ReadText(folder + "/" + name).find("\"StateMachine\"") == name.npos)
            continue;
        if (const Ref<SceneObject> prefab = LoadPrefab(name))
            for (const Ref<StateMachine>& machine : prefab->AllBelow<StateMachine>(Include::Inactive))
                machine->States();
    }

    CheckEvents(names);
}

// A material may have any value, but one that resembles those that the painter shows is misspelt.
void CheckMaterials(const std::vector<std::string>& names) {
    const OrderedSet<std::string> usual{"_Color", "_MainTex", "_SrcColor", "_DstColor"};
    for (const std::string& name : names) {
        if (!name.ends_with(".mat")) continue;
        const Json::Node material = Json::Parse(File::ReadText(folder + "/" + name));
        for (const auto& [value, content] : material["values"].Fields())
            if (value.empty())
                Logger::Error("{0}: a value has no name", name);
            else if (!usual.contains(value))
                if (const std::string suggestion = NameCheck::Suggest(usual, value); !suggestion.empty())
                    Logger::Error("{0}: there is no value \"{1}\"{2}", name, value, suggestion);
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
    const auto prefab = LoadPrefab(prefabFile);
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

bool IsPrefab(const std::string& path) { return Exists("Resources/Prefabs/" + path + ".prefab"); }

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
    ReadLaterTables(names);
    TableChecks::areOn = false; // what follows reads some tables again
    CheckSkills();
    CheckMaps();
    CheckMagicTexts();
    ReadBuiltIn(names);
    CheckMachines(names);
    CheckMaterials(names);
    NameCheck named(content, names);
    named.Run();
    ComicCheck::Run(named, content, names);
    SoundCheck::Run(content, names);
    {
        Engine::Lua host;
        ScriptCheck::Run(host, named, content, names);
    }
    CheckTimelines(names);
    CheckLanguages();

    const Text::Regex texts(R"(Localization\.Get\('([^']+)'\))");
    CheckNames("Setting/Skill/SkillConfig.txt", Text::Regex(R"(= (Particle/\S+))"), &IsPrefab, "prefab");
    const Text::Regex messages(R"rx("msgFunction": "([^"]+)")rx");
    for (const std::string& name : names) {
        const bool isTable = name.starts_with(SettingFolder) && name.ends_with(".txt");
        if (isTable) CheckTypes(name);
        if (isTable && !readTables.contains(name.substr(SettingFolder.size())))
            CheckNumbers(name.substr(SettingFolder.size()));
        if (name.ends_with(".lua")) CheckNames(name, texts, &IsText, "text");
        if (name.starts_with("Setting/AnimatorEvent/")) CheckNames(name, messages, &IsAnimatorMessage, "message");
    }
}
} // namespace Game::ContentCheck
