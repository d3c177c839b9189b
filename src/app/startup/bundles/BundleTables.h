#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "game/assets/bundles/IVersionControl.h"
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class ByteStream;
}

// The tables by which a new package finds the bundles of an asset or scene. They name bundles by number.
namespace Game::Update {
// Returns the bundle of a script or table, which no table need list. Any other path is logged and gives an empty name.
std::string FixedBundleOf(std::string_view path);

// "bundleIds.bytes": the bundles' names by number, as JSON.
class BundleIds {
  public:
    std::vector<std::string> bundles;

    void LoadBundles(const std::string& path);
    void Init(std::vector<std::string> names);
    std::string GetBundleNameByIdx(int idx) const; // empty for an unknown number

    int GetBundleIdxByName(std::string_view name) const { return name2Idx.Get(name, -1); }

    std::vector<std::string> GetBundleNamesByIds(const std::vector<int>& ids) const; // unknown numbers are skipped

    DESCRIBE(BundleIds, (), bundles, GetBundleNameByIdx, GetBundleIdxByName, GetBundleNamesByIds)

  private:
    Engine::OrderedMap<std::string, int> name2Idx;
};

// "BundleDepend.bytes": for each asset the bundle that holds it, and all bundles that it needs.
class BundleDepend {
  public:
    struct Data {
        int bundle = -1;
        std::vector<int> bundleDepends;
    };

    using Map = Engine::OrderedMap<std::uint32_t, Data>; // by KeyOf(path)
    Map bundledepend;

    static std::uint32_t KeyOf(std::string_view path);
    static void LoadDepend(const std::string& fileName, Map& lst); // adds to the map
    // False, and a line in the log, when it can't be written or a number has more than 16 bits; the old file stays.
    static bool SaveDepend(const std::string& fileName, const Map& lst);
    std::vector<int> getDependIDsFromPath(std::string_view path) const;
    int getBundleIDFromPath(std::string_view path) const; // -1 for an unknown one

    DESCRIBE(BundleDepend, (), getDependIDsFromPath, getBundleIDFromPath)
};

// "SceneToBundleID.bytes": all bundles of a scene, or of another name under which content is downloaded.
class SceneIds {
  public:
    using Map = Engine::OrderedMap<std::string, std::vector<int>>;
    Map list;

    static void LoadBinaryFile(Map& lst, const std::string& path); // adds to the map; a missing file has nothing
    static bool Save(const Map& lst, const std::string& filename); // as SaveDepend
    static void SaveToStream(const Map& lst, Engine::ByteStream& stream);
    void LoadFromStream(const std::string& path); // the JSON form

    std::vector<int> GetBundlesByName(std::string_view name) const { return list.Get(name); }

    DESCRIBE(SceneIds, (), list, GetBundlesByName)
};

// The same with the bundles' names, for building.
class SceneIdsReadable {
  public:
    Engine::OrderedMap<std::string, std::vector<std::string>> list;

    void LoadFromStream(const std::string& path);

    std::vector<std::string> GetBundlesByName(std::string_view name) const { return list.Get(name); }

    DESCRIBE(SceneIdsReadable, (), list)
};

// BundleDepend with paths and names, as JSON, for building.
class BuildDepend : public IVersionControl {
  public:
    struct Data {
        std::string name;             // of the bundle that holds the asset
        std::vector<std::string> dep; // the bundles that it needs

        DESCRIBE(Data, (), name, dep)
    };

    Engine::OrderedMap<std::string, Data> depList; // by the asset's path

    void LoadFromStream(const std::string& path);

    std::vector<std::string> GetAllDependBundleFromPath(std::string_view filePath) const {
        return depList.Get(filePath).dep;
    }

    std::string GetBundleNameByFileName(std::string_view filePath) const override;
    std::vector<std::string> GetBundleDependList(std::string_view bundleName, std::string_view path) const override;
    Names GetBundleDependAll(std::string_view bundleName, std::string_view filePath) const override;

    DESCRIBE(BuildDepend, (), depList)
};
} // namespace Game::Update
