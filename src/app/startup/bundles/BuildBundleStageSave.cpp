/*
 * Decides for the packer which content is downloaded in which stage, and writes that as the stage
 * file. SaveMapStages runs it all: SaveStage gathers names from a text file, the map table and the
 * resource folders, and SaveStageJson stores them in `scene` and on disk. The names are collected
 * in sets, so the sources may overlap. InitSize comes last, as it needs both those stored names
 * and the bundle records from InitBundleState.
 */
#include "app/startup/bundles/BuildBundleStage.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/TableReaders.h"
#include <algorithm>

namespace Game::Update {
using namespace Engine;

std::string BuildBundleStage::Configuration = "content/Build/";
std::string BuildBundleStage::Output = "content/Build/";
std::string BuildBundleStage::Content = "content/Resources/";

static const std::string FirstStage = "stage1";
static const std::string SecondStage = "stage2";

// SaveChapterOne takes maps up to this id and SaveMapInfo leaves "Chapter" maps up to it alone, so
// both must use the same bound.
constexpr int LastMapOfChapterOne = 13;
constexpr int LastChapterMap = 1000;
constexpr int UnstagedMap = 999;

void BuildBundleStage::SaveMapStages(const BundleStateAll::States* bundleStates, const SceneIdsReadable* ids) {
    BuildBundleStage stage;
    if (bundleStates) stage.InitBundleState(*bundleStates, ids);
    stage.SaveStage();
    if (ids) stage.InitSize();
}

void BuildBundleStage::InitBundleState(const BundleStateAll::States& bundleStates, const SceneIdsReadable* ids) {
    state.Init(bundleStates);
    sceneIds = ids ? *ids : SceneIdsReadable();
}

void BuildBundleStage::SaveStage() {
    Stages stages{{FirstStage, {}}, {SecondStage, {}}};
    if (const std::string list = Configuration + "StageOne.txt"; File::Exists(list))
        for (auto& name : File::ReadLines(list)) stages[FirstStage].Add(name);
    SaveChapterOne(stages);
    SaveGirlAndWeapon(stages);
    SaveL2d(stages);
    SaveMapInfo(stages);
    SaveStageJson(stages);
}

static auto LoadMaps() {
    auto maps = FileMapBaseInfoReader::LoadFile();
    Logger::Info("MapInfoSize: {0}", maps.size());
    return maps;
}

// A map goes in under two names, its scene in lower case and its id.
static void Add(OrderedSet<std::string>& stage, const MapInfo& map) {
    stage.Add(Text::Lower(map.scene));
    stage.Add(Text::Of(map.id));
}

void BuildBundleStage::SaveChapterOne(Stages& stages) {
    for (auto& [id, map] : LoadMaps()) {
        // Stopping here relies on the table giving its maps in ascending order of id.
        if (id > LastMapOfChapterOne) break;
        if (map->prefab.find("Level1") != std::string::npos) Add(stages[FirstStage], *map);
    }
}

void BuildBundleStage::SaveGirlAndWeapon(Stages& stages) {
    // The kind is cut from the file's stem, so "Girl12" is listed as "12".
    for (std::string_view kind : {"Girl", "Weapon"})
        for (auto& file : Folder::Files(Content + "Preload/" + std::string(kind) + "Resource", "", Folder::Depth::All))
            if (!file.ends_with("meta")) stages[FirstStage].Add(Text::Replace(Path::StemOf(file), kind, ""));
    stages[FirstStage].Add(GirlVoice);
    stages[FirstStage].Add("audio");
}

void BuildBundleStage::SaveL2d(Stages& stages) {
    // A folder "12" with a subfolder "3" gives the name "12_3".
    for (auto& girl : Folder::Subfolders(Content + "Live2D"))
        for (auto& suit : Folder::Subfolders(girl, Folder::Depth::Direct, Folder::Names::Bare))
            stages[FirstStage].Add(Path::NameOf(girl) + "_" + suit);
}

// The number in "Level12_03", or nullopt.
static std::optional<int> ChapterOf(const MapInfo& map) {
    // "Level12_03" becomes "12_03" and then "12". Without a "_", find returns npos and substr
    // keeps the whole rest. The test for an empty piece is needed because IsNum accepts one.
    const std::string rest = Text::Replace(map.prefab, "Level", "");
    const std::string piece = rest.substr(0, rest.find('_'));
    return piece.empty() || !BuildBundleStage::IsNum(piece) ? std::nullopt : Text::Try<int>(piece);
}

void BuildBundleStage::SaveMapInfo(Stages& stages) {
    for (auto& [id, map] : LoadMaps()) {
        if (id == UnstagedMap) continue;
        // The order of the cases matters: a map with "Hd" in its prefab goes to the first stage
        // whatever its type, and by its scene alone, without the id.
        if (map->prefab.find("Hd") != std::string::npos)
            stages[FirstStage].Add(Text::Lower(map->scene));
        else if (map->type == "Chapter") {
            // Only ids from 14 to 1000 get a chapter here. Map 20 with "Level2_01" goes to the
            // first stage, with "Level3_01" to the second; one whose prefab has no number goes to
            // neither.
            const auto chapter = id <= LastMapOfChapterOne || id > LastChapterMap ? std::nullopt : ChapterOf(*map);
            if (chapter) Add(stages[*chapter == 2 ? FirstStage : SecondStage], *map);
        } else if (map->type == "Online" || map->type == "Activity" || map->type == "Club")
            Add(stages[SecondStage], *map);
    }
}

void BuildBundleStage::SaveFile() const {
    Folder::Create(Output);
    File::Write(Output + std::string(FileName),
                Json::Write(scene, {.indented = true, .leaveOut = Json::LeaveOut::Defaults}));
}

void BuildBundleStage::SaveStageJson(const Stages& stages) {
    for (auto& [stage, names] : stages) scene.sceneLoadDatas[stage].assign(names.begin(), names.end());
    SaveFile();
    Logger::Info("stage.json is saved");
}

void BuildBundleStage::InitSize() {
    for (auto& [stage, names] : scene.sceneLoadDatas) {
        std::int64_t sum = 0;
        for (auto& name : names) {
            const auto bundles = sceneIds.GetBundlesByName(name);
            if (bundles.empty()) continue;
            // The set counts a bundle once for a name that lists it repeatedly: a, a and b with 10
            // and 5 bytes add 15.
            for (auto& bundle : OrderedSet<std::string>(bundles.begin(), bundles.end()))
                sum += state.GetBundleSize(bundle);
            // A stage gets a size only once one of its names has bundles, so otherwise it has no
            // entry rather than a zero.
            scene.bundleSize[stage] = sum;
        }
        SaveFile();
    }
}

bool BuildBundleStage::IsNum(std::string_view s) {
    // An empty string passes, while a sign or a space does not.
    return std::ranges::all_of(s, [](char c) { return c >= '0' && c <= '9'; });
}
} // namespace Game::Update
