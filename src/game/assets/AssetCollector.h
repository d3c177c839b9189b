#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Writes down the paths of missing assets, each once, in JSON files of a folder.
class AssetCollector {
  public:
    using Paths = std::vector<std::string>;
    static constexpr std::string_view DefaultPath = "Assets/_Game/AssetTemp/Checklist/";

    static std::optional<Paths> assets; // not yet saved
    static std::string SavePath;        // within the writable folder; ends with "/"

    static bool IsOpen(); // never on the room server
    static void SetOpen(bool value);
    static void Init(std::string_view path);
    static void AddAsset(const std::string& asset);
    static void RemoveAsset(const std::string& asset);
    static void SaveAssets();
    static void DistinctAssets(); // drops what earlier files have
    static std::optional<Paths> ReadAllAssets();
    static void MergeAssets(const std::string& path, Paths& assetsDes); // of a file
    static void MergeAssets(const Paths& assetsT, Paths& assetsDes);
    static void RemoveIngore(Paths& assetsDes);
    static void MergeAllAssets();

    DESCRIBE_CLASS(AssetCollector, ()) {
        MEMBERS(AssetCollector, SavePath, Init, AddAsset, RemoveAsset, SaveAssets, DistinctAssets, MergeAllAssets)
        d.Property("IsOpen", &AssetCollector::IsOpen, &AssetCollector::SetOpen);
    }

  private:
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
    static constexpr std::string_view Root = "Assets/_Game/AssetBundle/Prefabs/",
                                      SavePath = AssetCollector::DefaultPath, Dest = "Assets/_Game/AssetTemp/Prefabs/",
                                      IgnoreName = "_ignore.json", PathAllList = "_all.json";
    Info info;

    void Check(const Engine::Ref<Engine::Object>&) {} // the tools' own

    DESCRIBE_CLASS(AssetStatisticAll, (Engine::Component)) {}
};
} // namespace Game
