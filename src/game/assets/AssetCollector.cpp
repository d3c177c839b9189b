/*
 * Keeps a record on disk of missing assets. AddAsset puts a path in a list in memory, SaveAssets
 * takes out what the files of earlier runs hold and writes the rest to a new JSON file, and the
 * list is emptied again, so the folder is the lasting memory. SetOpen switches the collector on or
 * off and Init picks the folder. MergeAllAssets joins the files of the runs into one total.
 */
#include "game/assets/AssetCollector.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "game/package/Dir.h"
#include "game/utils/RunState.h"
#include <algorithm>

namespace Game {
using namespace Engine;
REGISTER(AssetCollector, AssetStatisticAll)

std::optional<AssetCollector::Paths> AssetCollector::assets;
std::string AssetCollector::SavePath{DefaultPath};
bool AssetCollector::isOpen = false;

static bool Holds(const AssetCollector::Paths& paths, const std::string& path) {
    return std::ranges::find(paths, path) != paths.end();
}

std::string AssetCollector::Folder() { return Path::StaysBelow(SavePath) ? Dir::storage() + SavePath : ""; }

bool AssetCollector::IsOpen() { return isOpen && !RunState::IsServer(); }

void AssetCollector::SetOpen(bool value) {
    isOpen = value;
    // Init drops or creates the list according to `isOpen`, so the flag must be set first. It also
    // goes back to the default folder: any other folder has to be given to Init afterwards.
    Init("");
}

void AssetCollector::Init(std::string_view path) {
    assets.reset();
    if (!isOpen) return;

    assets.emplace();
    if (path.empty()) {
        Logger::Warn("缺失资源收集：保存路径为空，设置为默认值（Assets/_Game/AssetTemp/Checklist/）");
        path = DefaultPath;
    }
    SavePath = path;
}

void AssetCollector::AddAsset(const std::string& asset) {
    if (!IsOpen() || asset.empty()) return;
    if (!assets) Init("");
    if (Holds(*assets, asset)) return;

    assets->push_back(asset);
    SaveAssets();
    // A later call with the same path doesn't find it here; DistinctAssets then drops it by the
    // files.
    assets->clear();
}

void AssetCollector::RemoveAsset(const std::string& asset) {
    if (asset.empty()) return;
    if (assets && Holds(*assets, asset))
        assets->erase(std::ranges::find(*assets, asset));
    else
        Logger::Error("缺失资源收集：要移除的资源未添加");
}

void AssetCollector::Write(const std::string& name, const Paths& paths) {
    Log::Guard("AssetCollector", [&] {
        Engine::Folder::Create(Folder());
        Json::Node list = Json::Node::List();
        for (const std::string& path : paths) list.Add(path);
        File::Write(Folder() + name, Json::Write(Json::Node::Object({{"assets", list}}), {.indented = true}));
    });
}

void AssetCollector::SaveAssets() {
    if (!isOpen || !assets || assets->empty()) return;
    if (Folder().empty()) return Logger::Error("缺失资源收集：未设置保存路径");
    DistinctAssets();
    if (assets->empty()) return;

    const std::string first = "AssetCollection_" + Text::FormatDate(Date::Local(), "yyyy_MM_dd_HH_mm_ss_fff");
    std::string name = first;
    // A name that is taken gets a number: after X.json come X_2.json and X_3.json.
    for (int i = 2; File::Exists(Folder() + name + ".json"); ++i) name = first + "_" + std::to_string(i);
    Write(name + ".json", *assets);
}

void AssetCollector::DistinctAssets() {
    const auto all = ReadAllAssets();
    // Without a folder to read, `all` is none and the list stays as it is, so a first save isn't
    // held up.
    if (all && assets) std::erase_if(*assets, [&](auto& asset) { return Holds(*all, asset); });
}

static bool IsOfOneRun(const std::string& name) {
    // These files begin like those of a run and must be told apart, or ReadAllAssets would count
    // their paths as found by runs.
    constexpr std::string_view others[] = {"AssetCollection_total", "AssetCollection_ignore", "AssetCollection_all"};
    return name.starts_with("AssetCollection_") &&
           std::ranges::none_of(others, [&](std::string_view other) { return name.starts_with(other); });
}

std::optional<AssetCollector::Paths> AssetCollector::ReadAllAssets() {
    if (Folder().empty()) return {};
    if (!Engine::Folder::Exists(Folder())) {
        Logger::Error("缺失资源收集：目录不存在");
        return {};
    }

    Paths all;
    for (const std::string& file : Engine::Folder::Files(Folder(), ".json"))
        if (IsOfOneRun(Path::NameOf(file))) MergeAssets(file, all);
    return all;
}

// A missing file gives an empty list, so the first MergeAllAssets works without a total file.
static AssetCollector::Paths ReadPaths(const std::string& file) {
    if (!File::Exists(file)) return {};

    AssetCollector::Paths paths;
    Log::Guard(file, [&] {
        const auto node = Json::ParseRecord(File::ReadText(file));
        for (const auto& path : node["assets"].Items()) paths.push_back(path.As<std::string>());
    });
    return paths;
}

void AssetCollector::MergeAssets(const std::string& path, Paths& assetsDes) { MergeAssets(ReadPaths(path), assetsDes); }

void AssetCollector::MergeAssets(const Paths& assetsT, Paths& assetsDes) {
    if (assetsDes.empty()) {
        assetsDes = assetsT;
        return;
    }

    for (const std::string& path : assetsT)
        if (!Holds(assetsDes, path)) assetsDes.push_back(path);
}

void AssetCollector::RemoveIngore(Paths& assetsDes) {
    // Each entry removes the first match only; one that isn't in the list changes nothing.
    for (const std::string& path : ReadPaths(Folder() + "AssetCollection_ignore.json"))
        if (auto found = std::ranges::find(assetsDes, path); found != assetsDes.end()) assetsDes.erase(found);
}

void AssetCollector::MergeAllAssets() {
    auto all = ReadAllAssets();
    if (!all) return;

    // The old total is joined in before it is overwritten, so paths stay in it after their run's
    // file is deleted.
    MergeAssets(Folder() + "AssetCollection_total.json", *all);
    Write("AssetCollection_total.json", *all);
}
} // namespace Game
