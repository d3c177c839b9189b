#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/tables/CsvFile.h"
#include <functional>

namespace Game {
// The register of tables of which the build makes generated assets. The game reads the texts of its tables, so no
// converter comes with it: a tool adds its own under the name that the register gives.
class ResAssets {
  public:
    struct ConfigFileInfo {
        std::string LastTime; // when the table was last written; empty until asked
    };

    using MakeAsset = std::function<void(const std::string& configPath, const std::string& savePath)>;

    static constexpr std::string_view infosPath = "Assets/Runtime/infos.txt";
    static std::string Source; // the folder of the tables, with a "/" behind
    static Engine::OrderedMap<std::string, MakeAsset> Converters;

    // By the table's path in that folder.
    static Engine::OrderedMap<std::string, ConfigFileInfo> infos;
    static Engine::OrderedMap<std::string, MakeAsset> MakeAssetTb;

    static void Init() {} // at the start of the game; there is nothing to do

    static void Register();
    // Converts every table into an asset below `root`. With `deleteTables`, only tables that have a copy there, which
    // goes once its asset is written.
    static void GenerateAllFiles(const std::string& root, bool deleteTables);

    static void GenerateAllFilesToSettingGen() { GenerateAllFiles("Assets/_Game/SettingGen/", true); }

    static void Check_CreatePath(const std::string& path);
    static void UpdateAndCheck();
    static std::vector<TypeInfo> GetColumnDescriptions(); // of the file at infosPath
};
} // namespace Game
