#pragma once
#include "core/InDataFolder.h"
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Records which atlases and pictures the screens load, and refuses those that a configuration file blocks for a scene,
// which shows what a missing atlas would do. Switching it off writes the records to two tables.
class ImageStatistic {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    struct ImageInfo {
        std::string PicName;
        std::string AtlasName;
        std::string RefPrefab;
        std::string RefComponent;
        std::string SenceName; // not compared

        bool operator==(const ImageInfo& other) const;

        DESCRIBE(ImageInfo, (), SenceName, PicName, AtlasName, RefPrefab, RefComponent)
    };

    static bool IsOpen() { return isOpen; }

    static void SetIsOpen(bool value);

    // Paths are relative to the folder in which the program runs.
    static void SetSavePath(const std::string& path) { savePath = path; }

    static void SetErrPath(const std::string& path) { errPath = path; }

    static void SetConfPath(const std::string& path);

    static void Initialize();
    // Records a load, and returns true if it is to be refused. Returns false while the statistics are off.
    static bool CheckAllImages(std::string_view atlas, std::string_view picName);
    // Notes that a screen was shown; always returns false.
    static bool CheckAllImages(const ObjectPtr& ui);
    // Returns true if anything was written.
    static bool SaveAll();

    // Returns the names from below "UI" down to the object, joined with "/".
    static std::string GetLayer(const ObjectPtr& object);
    static std::string GetAtlasName(std::string_view path);

    DESCRIBE_CLASS(ImageStatistic, ()) {
        MEMBERS(ImageStatistic, Initialize, SaveAll, GetLayer, GetAtlasName)
        d.Property("IsOpen", &ImageStatistic::IsOpen, &ImageStatistic::SetIsOpen);
        d.Property(
            "SavePath", +[] { return savePath; }, &InDataFolder<&ImageStatistic::SetSavePath>::Run);
        d.Property(
            "ErrPath", +[] { return errPath; }, &InDataFolder<&ImageStatistic::SetErrPath>::Run);
        d.Property(
            "ConfPath", +[] { return confPath; }, &ImageStatistic::SetConfPath);
        d.Member("CheckAllImages",
                 Engine::Overload<bool(std::string_view, std::string_view)>(&ImageStatistic::CheckAllImages));
        d.Member("CheckAllImages", Engine::Overload<bool(const ObjectPtr&)>(&ImageStatistic::CheckAllImages));
    }

  private:
    using Images = std::vector<ImageInfo>;
    using BlockedAtlases = SimpleDictionary<std::string, std::string>; // by the name of a scene or screen

    static void ReadConf();
    static bool Check(const std::string& file, std::string_view atlas);
    static void NoteScene();
    static bool SaveRecord(const std::string& path, Images& list);

    static inline bool isOpen = false;
    static inline Images images;
    static inline Images errors;
    static inline BlockedAtlases prefabConfigs;
    static inline BlockedAtlases vantroConfigs;
    static inline std::string savePath = "Assets/_Game/Editor/Setting/images.txt";
    static inline std::string errPath = "Assets/_Game/Editor/Setting/errors.txt";
    static inline std::string confPath = "Assets/_Game/Editor/Setting/config.txt";
    static inline std::string lastSName;
    static inline std::vector<std::string> loadPrefab; // screens seen in the present scene
};

// Logs an error for each screen that has more parts that take hits than a table allows.
class RaycastTargetStatistic {
  public:
    static bool IsOpen() { return isOpen; }

    static void SetIsOpen(bool value);
    static void SetUIConfigPath(const std::string& path);
    static void Initialize();
    static void CheckRaycast(const Engine::Ref<Engine::SceneObject>& ui);

    DESCRIBE_CLASS(RaycastTargetStatistic, ()) {
        MEMBERS(RaycastTargetStatistic, Initialize, CheckRaycast)
        d.Property("IsOpen", &RaycastTargetStatistic::IsOpen, &RaycastTargetStatistic::SetIsOpen);
        d.Property(
            "UIConfigPath", +[] { return uiConfigPath; }, &RaycastTargetStatistic::SetUIConfigPath);
    }

  private:
    static void ReadLimit(const std::vector<std::string>& cells, std::size_t column);

    static inline bool isOpen = false;
    static inline SimpleDictionary<std::string, int> raycastTargetCnt; // the limits, by the screen's name
    static inline std::string uiConfigPath = "Assets/_Game/Setting/uiconfig.txt";
};
} // namespace Game
