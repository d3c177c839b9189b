#include "app/devtools/build/NewStyle.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/Release.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionData.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/text/Json.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/TableReaders.h"

namespace Game::NewStyle {
using namespace Engine;
using namespace Update;
using Def = BuildBundleDef;

namespace {
// The name in the first stage for all bundles that no stage would reach otherwise, such as scripts and tables.
const std::string Common = "common";

void Check(bool isWritten) {
    if (!isWritten) throw Error("The package can't be written."); // the log has said why
}

// One folder with all files; the package's and the server's differ only in where the states say the bundles lie.
class Layout {
  public:
    Layout(const Release& from, const ContentFolder& source, std::string target, BundleStorePos place)
        : release(from), content(source), folder(std::move(target)), storePos(place) {}

    void Write() {
        WriteBundles();
        WriteSoundPacks();
        WriteStates();
        WriteDependencies();
        NameBundlesOfScenes();
        WriteStages();
        WriteScenes();
        WriteVersion();
    }

  private:
    std::string In(std::string_view name) const { return std::string(folder).append(name); }

    void AddState(const std::string& name, FileType type) {
        const std::int64_t size = File::Length(In(name));
        states.push_back(std::make_shared<BundleState>(BundleState{.bundleID = name,
                                                                   .crc = Crc32OfFile(In(name)),
                                                                   .version = release.version,
                                                                   .size = size,
                                                                   .fileType = type,
                                                                   .storePos = storePos}));
    }

    void WriteBundles() {
        for (const auto& [name, bundle] : release.bundles) {
            Folder::Create(Path::FolderOf(In(name)));
            File::Write(In(name), bundle.bytes);
            AddState(name, FileType::AssetBundle);
        }
    }

    // Voices lie in a folder for each language.
    void WriteSoundPacks() {
        OrderedMap<std::string, std::vector<std::string>> groups;
        for (const std::string& file : content.SoundBanks())
            groups[Path::FolderOf(file).empty() ? "audio" : std::string(BuildBundleStage::GirlVoice)].push_back(file);

        for (auto& [group, files] : groups) {
            const std::string name = group + ".pack";
            BuildBundlePack::Pack(files, name, content.SoundFolder(), folder);
            File::Delete(In(name + ".manifest"));
            AddState(name, FileType::Package);
            scenes.list[group] = {name};
        }
    }

    void WriteStates() {
        std::vector<std::string> names;
        for (const auto& state : states) names.push_back(state->bundleID);
        ids.Init(std::move(names));
        File::Write(In(Def::BundleID), Json::Write(ids, {.indented = true}));

        Check(BundleStateListSeriallizer::SaveToBinaryFile(states, In(Def::BundleStateName)));
        if (storePos == BundleStorePos::StreamingAssets)
            File::Copy(In(Def::BundleStateName), In(Def::BundleStateFirst));
    }

    std::vector<int> Numbers(const std::vector<std::string>& names) const {
        std::vector<int> numbers;
        for (const std::string& name : names) numbers.push_back(ids.GetBundleIdxByName(name));
        return numbers;
    }

    void WriteDependencies() const {
        BundleDepend::Map depend;
        for (const auto& [name, bundle] : release.bundles)
            for (const std::string& path : bundle.assets) {
                BundleDepend::Data data{ids.GetBundleIdxByName(name)};
                if (content.Assets().contains(path)) data.bundleDepends = Numbers(content.BundlesOf(path));
                std::erase(data.bundleDepends, data.bundle);
                if (!depend.try_emplace(BundleDepend::KeyOf(path), std::move(data)).second)
                    throw Error("The asset " + path + " needs another name: its key is taken.");
            }

        for (const auto& [path, asset] : content.Assets()) {
            const BundleDepend::Data data = depend.at(BundleDepend::KeyOf(path));
            depend.try_emplace(BundleDepend::KeyOf(Release::ListedPath(path)), data);
        }
        Check(BundleDepend::SaveDepend(In(Def::BundleDependName), depend));
    }

    // A scene goes by its name in lower case, a map by its id.
    void NameBundlesOfScenes() {
        for (const auto& [path, asset] : content.Assets())
            if (path.ends_with(".scene")) scenes.list[Text::Lower(Path::StemOf(path))] = content.BundlesOf(path);

        for (const auto& [id, map] : FileMapBaseInfoReader::LoadFile()) {
            OrderedSet<std::string> all;
            for (const std::string& name : scenes.GetBundlesByName(Text::Lower(map->scene))) all.Add(name);
            const std::string root = "Assets/_Game/AssetBundle/Prefabs/Map/" + map->prefab + ".prefab";
            if (content.Assets().contains(root))
                for (const std::string& name : content.BundlesOf(root)) all.Add(name);
            if (!all.empty()) scenes.list[Text::Of(id)].assign(all.begin(), all.end());
        }
    }

    void WriteStages() {
        BuildBundleStage::Configuration = content.Path() + "/Build/";
        BuildBundleStage::Content = content.Path() + "/Resources/";
        BuildBundleStage::Output = folder;
        BuildBundleStage stages;
        stages.SaveStage();

        std::vector<std::string> unreached = ids.bundles;
        for (const auto& [stage, names] : stages.scene.sceneLoadDatas)
            for (const std::string& name : names)
                for (const std::string& bundle : scenes.GetBundlesByName(name)) std::erase(unreached, bundle);
        scenes.list[Common] = std::move(unreached);
        stages.scene.sceneLoadDatas["stage1"].push_back(Common);

        stages.InitBundleState(states, &scenes);
        stages.InitSize();
    }

    void WriteScenes() const {
        SceneIds::Map numbers;
        for (const auto& [name, bundles] : scenes.list) numbers[name] = Numbers(bundles);
        Check(SceneIds::Save(numbers, In(Def::SceneToBundleIDName)));
    }

    void WriteVersion() const {
        VersionData data{release.version, release.version, release.versionCode};
        for (auto name : {Def::BundleDependName, Def::SceneToBundleIDName, Def::BundleID, Def::BundleStateName})
            data.files.push_back({std::string(name), File::Length(In(name)), Crc32OfFile(In(name))});
        File::Write(In(Def::VersionFileName), Json::Write(data, {.indented = true}));
    }

    const Release& release;
    const ContentFolder& content;
    const std::string folder;
    const BundleStorePos storePos;
    BundleStateAll::States states;
    BundleIds ids;
    SceneIdsReadable scenes;
};
} // namespace

void Write(const Release& release, const ContentFolder& content, const std::string& shippedFolder,
           const std::string& serverRoot) {
    const std::string served = serverRoot + std::string(Release::BundleFolder);
    Update::ResIntroduce::Save(served); // the entry flow asks for the list before each patch
    Layout(release, content, shippedFolder, BundleStorePos::StreamingAssets).Write();
    Layout(release, content, served, BundleStorePos::PersistentDataPath).Write();

    // What the two kinds of version check ask for first. No bundle of this style is scrambled, so neither has CRCs.
    const Json::Node noCrcs = Json::Node::Object();
    const std::string minimal =
        Json::Write(Json::Node::Object({{"BuildVersion", release.version}, {"PathPrefix", ""}, {"CRC", noCrcs}}));
    File::Write(serverRoot + "miniVersion.json", minimal);
    File::Write(serverRoot + std::string(Release::PlatformFolder) + "miniVersion.json", minimal);
    File::Write(served + "versioncrc.json", Json::Write(Json::Node::Object({{"CRC", noCrcs}})));

    // A game of the old style that is led here learns from it that there is a new app.
    VersionControl manifest;
    manifest.version = release.versionCode;
    File::Write(served + std::string(VersionControl::FileName), manifest.ToBytes());
}
} // namespace Game::NewStyle
