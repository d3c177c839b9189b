#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/AssetCheck.h"
#include "app/devtools/build/ComicCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/ScriptCheck.h"
#include "app/devtools/build/SoundCheck.h"
#include "app/devtools/build/TableCheck.h"
#include "app/startup/App.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "core/text/TableText.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/script/Lua.h"
#include "engine/text/Json.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GSetting.h"
#include "game/config/tables/TableChecks.h"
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

// Runs the room server's first script as the server does, before the tables are read. A game without matches may lack
// it. Only one state at a time is watched for endless loops, so this one ends before the client's begins.
void RunServerScript() {
    if (!Exists("Lua/PreloadServer.lua")) return;

    Configure::Initialize();
    GSetting::Initialize();
    Timer::Initialize();
    Engine::App::SetServer(true);
    try {
        Game::Lua::Initialize();
    } catch (const std::exception& mistake) {
        Log::Error(mistake.what());
    }
    Engine::App::SetServer(false);
    delete std::exchange(Game::Lua::lua, nullptr);
}

void StartSystems(const std::string& data) {
    Path::SetFolders({.data = data, .app = folder, .package = folder});
    App::UseBundle = false;
    PackageInfo::Instance = std::make_shared<PackageInfo>();
    PackageInfo::Instance->langType = LangType::en_US;
    Assets::Initialize(nullptr);
    TableText::SetSource(&ReadTable, &ListTables);
    // "config.txt" may ask for more, such as a script's own warnings, which are no mistakes.
    Logger::readConfiguredLevel = [] { return static_cast<int>(Logger::Level::Error); };

    RunServerScript();
    const RoutineHandle start = Start(App::InitSystems());
    while (!start.Done()) Engine::App::Step(0);
    Settings::Save(); // before the folder is deleted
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

bool IsPrefab(const std::string& path) { return Exists("Resources/Prefabs/" + path + ".prefab"); }

bool IsAnimatorMessage(const std::string& name) {
    return TypeOf<AnimatorMsgRegister>().FindMethod("Event_" + name) != nullptr;
}
} // namespace

void Run(const std::string& content, const std::string& data) {
    folder = content;
    TableChecks::areOn = true;
    const std::vector<std::string> names = ContentFolder::FilesOf(content);
    const bool canBeRead = CheckFiles(names);
    if (!TableCheck::AreSavedWell(content, names) || !canBeRead) return; // the systems would only repeat it

    StartSystems(data);
    TableCheck::ReadOthers(names, readTables);
    TableChecks::areOn = false; // what follows reads some tables again
    TableCheck::Run(content, names, readTables);
    AssetCheck::Run(content, names);
    NameCheck named(content, names);
    named.Run();
    ComicCheck::Run(named, content, names);
    SoundCheck::Run(content, names);
    ScriptCheck::Run(named, content, names);

    CheckNames("Setting/Skill/SkillConfig.txt", Text::Regex(R"(= ([A-Za-z]+/\S+))"), &IsPrefab, "prefab");
    const Text::Regex messages(R"rx("msgFunction": "([^"]+)")rx");
    for (const std::string& name : names)
        if (name.starts_with("Setting/AnimatorEvent/")) CheckNames(name, messages, &IsAnimatorMessage, "message");
}
} // namespace Game::ContentCheck
