#include "app/devtools/build/Release.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/startup/bundles/StoredJson.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "app/startup/voice/BatchUpdateInfo.h"
#include "app/startup/voice/BundleWwise.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/Console.h"
#include "engine/io/Hash.h"
#include "game/maps/ScenePath.h"

namespace Game {
using namespace Engine;

constexpr std::string_view TableFolder = "Assets/_Game/SettingGen/";
constexpr std::string_view SoundRoot = "Assets/_Game/WwiseData/";

// Returns the tables that the build makes, by path.
static OrderedMap<std::string, std::string> SceneTablesOf(const ContentFolder& content) {
    ScenePath paths;
    Json::Node::Members inBundles;
    for (const auto& [path, asset] : content.Assets()) {
        if (!path.ends_with(".scene")) continue;
        paths.sceneToPaths[Path::StemOf(path)] = path;
        inBundles[path] = 0;
    }

    Json::Node builtIn = Json::Node::List();
    for (const std::string& file : content.AppFiles())
        if (file.ends_with(".scene")) builtIn.Add(file);

    const auto bundleScene = Json::Node::Object(
        {{"dicBundleScene", Json::Node::Object(std::move(inBundles))}, {"buildinPkgScenes", builtIn}});
    return {{std::string(TableFolder) + "Map/ScenePath.txt", Json::Write(paths)},
            {std::string(TableFolder) + "BundleScene.txt", Json::Write(bundleScene)}};
}

Release Release::Of(const ContentFolder& content, int version) {
    Release release{version};
    for (auto name : {"lua.u", "shaders.u", "first_shader.u", "setting.u"}) release.bundles[name]; // even when empty
    for (const auto& [path, asset] : content.Assets()) release.bundles[asset.bundle].assets.push_back(path);
    const auto made = SceneTablesOf(content);
    for (const auto& [path, text] : made)
        if (!content.Assets().contains(path)) release.bundles["setting.u"].assets.push_back(path);

    std::size_t done = 0;
    for (auto& [name, bundle] : release.bundles) {
        BundleWriter writer(name);
        OrderedSet<std::string> needs;
        for (const std::string& path : bundle.assets) {
            if (!content.Assets().contains(path)) {
                writer.Add(path, Text::BytesOf(made.at(path)));
                continue;
            }
            writer.Add(path, content.Packed(path));
            for (const std::string& need : content.BundlesOf(path))
                if (need != name) needs.Add(need);
        }

        bundle.bytes = writer.Finish();
        bundle.needs.assign(needs.begin(), needs.end());
        Engine::App::WriteProgress(Text::Format("Packing: {0} of {1} ", ++done, release.bundles.size()));
    }
    return release;
}

static Release::Bundle SoundBundle(const std::string& name, std::string_view file, BytesView bytes, int updateFlag) {
    const std::string path = std::string(SoundRoot).append(file).append(BundleWwise::WwiseBytesSuffix);
    BundleWriter writer(name);
    writer.Add(path, bytes);
    return {.bytes = writer.Finish(), .assets = {path}, .updateFlag = updateFlag};
}

static OrderedSet<std::string> OptionalBanksOf(const ContentFolder& content) {
    const auto config = ReadStoredJson<BatchUpdateInfo>(content.Path() + "/Setting/Audio/SoundBatchUpdate.json");
    OrderedSet<std::string> keys;
    for (const auto& [id, batch] : config.value_or(BatchUpdateInfo()).dicInfo)
        if (batch)
            for (const std::string& key : batch->paths) keys.Add(Text::Lower(key));
    return keys;
}

void Release::AddSoundBundles(const ContentFolder& content) {
    const OrderedSet<std::string> optional = OptionalBanksOf(content);
    BundleWwise::StreamPath record{std::string(SoundRoot)};
    for (const std::string& file : content.SoundBanks()) {
        const Bytes bytes = File::ReadBytes(content.SoundFolder() + file);
        const std::string key = Path::WithEnding(file, "");
        const std::string name =
            Text::Lower(std::string(BundleWwise::BankBundleFolder) + key).append(BundleWwise::BundleSuffix);
        const int flag = optional.contains(Text::Lower(key)) ? AvaliableUpdate::VoiceFlag : 0;

        bundles[name] = SoundBundle(name, file, bytes, flag);
        record.path[key] = Text::HexLower(Md5(bytes));
        record.wwiseInfos[key] = {record.path[key], std::uint32_t(bytes.size()), std::uint32_t(flag), {file}};
    }

    const std::string name = BundleWwise::GetRecordPathBundleName();
    bundles[name] = SoundBundle(name, BundleWwise::RecordWwiseFileName, Text::BytesOf(Json::Write(record)), 0);
}

std::string Release::ListedPath(const std::string& path) {
    const std::size_t nameAt = path.rfind('/') + 1;
    return path.ends_with(".json") ? path.substr(0, nameAt) + Text::Lower(path.substr(nameAt)) : path;
}
} // namespace Game
