#include "app/devtools/build/AssetCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NameCheck.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/live2d/Live2DData.h"
#include "engine/machine/StateMachine.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TreeFile.h"
#include "engine/text/Json.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/timeline/FilmHeader.h"
#include <functional>

namespace Game::AssetCheck {
using namespace Engine;

namespace {
std::string folder; // the content, without a "/" behind

std::string ResourceOf(const std::string& name) {
    constexpr std::string_view resources = "Resources/";
    return Path::WithEnding(name.substr(resources.size()), "");
}

Ref<SceneObject> LoadPrefab(const std::string& name) { return Resources::Load<SceneObject>(ResourceOf(name)); }

bool Exists(const std::string& name) { return File::Exists(folder + "/" + name); }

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

// The game reads how a girl is drawn only when she is shown.
void ReadModels(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        if (name.starts_with("Resources/") && name.ends_with(".live2d"))
            if (const Ref<Live2DData> data = Resources::Load<Live2DData>(ResourceOf(name))) data->Model();
}

// An event that one machine alone hears, that no machine sends, and that has nearly the name of a usual one, is most
// likely that. A script may send it.
void CheckEvents(const std::vector<std::string>& names) {
    constexpr int Usual = 3; // uses
    const Text::Regex word(R"rx("(\w+)")rx");
    OrderedMap<std::string, int> heard, written;
    OrderedMap<std::string, std::string> machines;
    for (const std::string& name : names) {
        if (!name.ends_with(".machine")) continue;
        const std::string path = folder + "/" + name;
        for (const Text::Regex::Groups& found : word.FindAll(File::ReadText(path))) ++written[found[1]];
        const std::function<void(const Json::Node&)> listen = [&](const Json::Node& node) {
            for (const auto& [heardEvent, state] : node["on"].Fields()) {
                ++heard[heardEvent];
                machines[heardEvent] = name;
            }
            for (const Json::Node& state : node["states"].Items()) listen(state);
        };
        listen(ContentFolder::ReadJson(path));
    }
    for (const auto& [rare, machine] : machines)
        for (const auto& [usual, count] : heard)
            if (written.Get(rare) == 1 && count >= Usual && Text::Distance(rare, usual) == 1)
                Log::Hint(
                    Text::Format("{0}: nothing sends the event \"{1}\"; did you mean \"{2}\"?", machine, rare, usual));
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

// A material may have any value, but one that resembles those that the painter shows is most likely misspelt.
void CheckMaterials(const std::vector<std::string>& names) {
    const OrderedSet<std::string> usual{"_Color", "_MainTex", "_SrcColor", "_DstColor"};
    for (const std::string& name : names) {
        if (!name.ends_with(".mat")) continue;
        const Json::Node material = ContentFolder::ReadJson(folder + "/" + name);
        for (const auto& [value, content] : material["values"].Fields())
            if (value.empty())
                Logger::Error("{0}: a value has no name", name);
            else if (!usual.contains(value) && NameCheck::IsMisspelt(usual, value))
                Log::Hint(
                    Text::Format("{0}: there is no value \"{1}\"{2}", name, value, NameCheck::Suggest(usual, value)));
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

// The game shows nothing of a film that it can't read.
void CheckFilms(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (!name.ends_with(".mp4")) continue;
        Log::Guard(name, [&] {
            const Bytes film = File::ReadBytes(folder + "/" + name);
            FilmHeader header;
            while (!header.Done()) {
                const auto at = static_cast<std::size_t>(header.Wanted());
                if (at >= film.size()) throw Error("the film is cut off");
                header.Take(header.Wanted(), BytesView(film).subspan(at));
            }
            if (header.Track().pictures.empty()) throw Error("the film's pictures aren't H.264");
        });
    }
}

// Each girl in the sky of pledges has a comic, which is named after her number.
void CheckPledges(const std::vector<std::string>& names) {
    const Text::Regex story(R"rx("newGirlPlot": "([^"]+)")rx");
    const Text::Regex girls(R"rx("girlID": (\d+))rx");
    for (const std::string& name : names) {
        if (!name.ends_with(".scene")) continue;
        const std::string text = File::ReadText(folder + "/" + name);
        const Text::Regex::Groups named = story.Find(text);
        if (named.empty()) continue;
        for (const Text::Regex::Groups& girl : girls.FindAll(text)) {
            const std::string number = Text::Format("{0:D2}", Text::To<int>(girl[1]));
            const std::string comic = "Setting/Cartoon/" + Text::Replace(named[1], "?", number) + ".txt";
            if (!Exists(comic)) Logger::Error("{0}: the pledge of girl {1} lacks its comic {2}", name, girl[1], comic);
        }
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
} // namespace

void Run(const std::string& content, const std::vector<std::string>& files) {
    folder = content;
    ReadBuiltIn(files);
    ReadModels(files);
    CheckMachines(files);
    CheckMaterials(files);
    CheckTimelines(files);
    CheckFilms(files);
    CheckPledges(files);
}
} // namespace Game::AssetCheck
