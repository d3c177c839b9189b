#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Writes down the paths of missing assets, each once, in JSON files of a folder: "AssetCollection_" and the time for
// each run, "AssetCollection_total.json" for all of them, and "AssetCollection_ignore.json" for those to leave out.
class AssetCollector {
  public:
    using Paths = std::vector<std::string>;
    static constexpr std::string_view DefaultPath = "Assets/_Game/AssetTemp/Checklist/";

    static std::optional<Paths> assets; // not yet saved; none while the collector is off
    static std::string SavePath;        // within the writable folder; ends with "/"

    // Returns true while it collects: never on the room server.
    static bool IsOpen();
    static void SetOpen(bool value);
    // Starts anew in that folder; in the default one without a path.
    static void Init(std::string_view path);

    static void AddAsset(const std::string& asset);
    static void RemoveAsset(const std::string& asset);
    static void SaveAssets();
    // Drops the assets that earlier files have.
    static void DistinctAssets();

    // Returns what all runs have found; none without a folder.
    static std::optional<Paths> ReadAllAssets();
    // Add to `assetsDes` what it lacks of a file, or of other paths.
    static void MergeAssets(const std::string& path, Paths& assetsDes);
    static void MergeAssets(const Paths& assetsT, Paths& assetsDes);
    static void RemoveIngore(Paths& assetsDes);
    // Writes the total file anew.
    static void MergeAllAssets();

    DESCRIBE_CLASS(AssetCollector, ()) {
        MEMBERS(AssetCollector, SavePath, Init, AddAsset, RemoveAsset, SaveAssets, DistinctAssets, MergeAllAssets)
        d.Property("IsOpen", &AssetCollector::IsOpen, &AssetCollector::SetOpen);
    }

  private:
    // Returns the whole path of SavePath; an empty one if that leaves the writable folder.
    static std::string Folder();
    static void Write(const std::string& name, const Paths& paths);

    static bool isOpen;
};

// The asset paths that a statistics run has seen.
class AssetStatisticAll : public Engine::Component {
  public:
    struct Info {
        Engine::OrderedSet<std::string> assets;

        void Add(const std::string& path) { assets.Add(path); }

        bool Contain(const std::string& path) const { return assets.contains(path); }
    };

    static inline bool Open = false;
    static inline Engine::Ref<AssetStatisticAll> ins;
    static constexpr std::string_view Root = "Assets/_Game/AssetBundle/Prefabs/";
    static constexpr std::string_view SavePath = AssetCollector::DefaultPath;
    static constexpr std::string_view Dest = "Assets/_Game/AssetTemp/Prefabs/";
    static constexpr std::string_view IgnoreName = "_ignore.json";
    static constexpr std::string_view PathAllList = "_all.json";

    Info info;

    void Check(const Engine::Ref<Engine::Object>&) {} // the tools' own

    DESCRIBE_CLASS(AssetStatisticAll, (Engine::Component)) {}
};
} // namespace Game
