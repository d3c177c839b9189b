#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/ByteStream.h"
#include "engine/reflect/Describe.h"
#include "game/assets/bundles/IVersionControl.h"
#include "game/package/Dir.h"
#include <memory>

namespace Game::Update {
class BuildBundleMgr;

// The names of the files of new packages. All lie in the folder "Build/": shipped ones in the package, downloaded ones
// in the writable folder.
struct BuildBundleDef {
    static constexpr std::string_view Bundles = Dir::newStyleBundles;
    static constexpr std::string_view BundleStateName = "BundleState.bytes";
    static constexpr std::string_view RemoteBundleStateName = "RemoteBundleState.bytes";
    static constexpr std::string_view BundleStateFirst = "BundleStateAPK.json"; // what the package ships; not JSON
    static constexpr std::string_view BundleDependName = "BundleDepend.bytes";
    static constexpr std::string_view SceneToBundleIDName = "SceneToBundleID.bytes";
    static constexpr std::string_view BundleID = "bundleIds.bytes"; // JSON
    static constexpr std::string_view VersionFileName = "version.json";
    static constexpr std::string_view RemoteVersionFileName = "version_remote.json";
    static constexpr std::string_view StageName = "stages.json";

    static std::string Storage();   // the writable folder, with a "/" behind
    static std::string UpdateDir(); // the patch server's, likewise
    // Returns the path of a file in the writable folder. Throws if the name leads outside.
    static std::string PathOf(std::string_view name);
};

DEFINE_ENUM(FileType, int, AssetBundle, Package, Normal) // a package is a pack of several files
DEFINE_ENUM(FileState, int, None, Compress)
DEFINE_ENUM(BundleLoadState, int, Preload, NerverUnload, OnUnloadAsset, UnloadImmediately)
DEFINE_ENUM(BundleStorePos, int, StreamingAssets, PersistentDataPath, Building) // in the package, or downloaded
DEFINE_ENUM(BundleOption, int, None = 0, ExportUnpackage = 1, PublicUncompress = 2, NotSupportDLC = 4,
            NotSplitByScene = 8, ExportToStreamingAssets = 16, IsVersion = 32, MustExportToStreamingAssets = 64)

// A bundle of a new package: which file it is and where it lies.
struct BundleState {
    std::string bundleID;          // the file's name in its folder
    std::uint32_t crc = 0;         // of the file; 0 after a failed check
    std::uint32_t compressCrc = 0; // carried only
    int version = -1;              // carried only
    std::int64_t size = -1;
    std::int64_t unpackSize = -1; // not stored
    FileType fileType = FileType::AssetBundle;
    FileState fileState = FileState::None;
    BundleLoadState loadState = BundleLoadState::OnUnloadAsset;
    BundleStorePos storePos = BundleStorePos::StreamingAssets;
    int option = static_cast<int>(BundleOption::NotSupportDLC); // bits of BundleOption
    bool splitFromApk = false;

    bool Has(BundleOption wanted) const { return option & static_cast<int>(wanted); }

    bool ExportUnpackage() const { return Has(BundleOption::ExportUnpackage); }

    bool PublicUncompress() const { return Has(BundleOption::PublicUncompress); }

    bool NotSupportDLC() const { return loadState == BundleLoadState::Preload || Has(BundleOption::NotSupportDLC); }

    DESCRIBE(BundleState, (), bundleID, crc, compressCrc, version, size, unpackSize, fileType, fileState, loadState,
             storePos, option, splitFromApk, ExportUnpackage, PublicUncompress, NotSupportDLC)
};

// All bundles of a new package, and its manifest.
class BundleStateAll : public IVersionControl {
  public:
    using States = std::vector<std::shared_ptr<BundleState>>;

    Engine::OrderedMap<std::string, std::shared_ptr<BundleState>> allBundles; // the same records by name
    States lstBundleState;
    std::weak_ptr<BuildBundleMgr> mgr; // knows which assets are in which bundle

    void Init(States list);
    void AddBundle(std::shared_ptr<BundleState> state);           // ignored when its name is known
    void UpdateBundle(const std::shared_ptr<BundleState>& state); // who holds the old record sees the new values

    std::shared_ptr<BundleState> GetBundleStateByName(std::string_view name) const { return allBundles.Get(name); }

    std::string GetBundleNameByFileName(std::string_view path) const override;
    bool Lists(std::string_view path) const override;
    std::vector<std::string> GetBundleDependList(std::string_view name, std::string_view path) const override;
    std::int64_t GetBundleSize(std::string_view name) const override;

    bool ExistsBundle(std::string_view name) const override { return allBundles.contains(name); }

    int GetBundleCount() const override { return static_cast<int>(lstBundleState.size()); }

    Names GetBundleDependAll(std::string_view name, std::string_view path) const override;
    std::vector<std::string> GetAllDependBundleFromPath(std::string_view filePath) const;

    DESCRIBE(BundleStateAll, (), lstBundleState, GetBundleStateByName, GetAllDependBundleFromPath)
};

// The state file: number of records, format version, a mark and the CRC of the rest, 4 bytes each; then the records.
struct BundleStateListSeriallizer {
    // Returns false after a logged failure, which leaves the old file as it was.
    static bool SaveToBinaryFile(const BundleStateAll::States& list, const std::string& filename);
    static void SaveToStream(const BundleStateAll::States& list, Engine::ByteStream& stream);
    // Adds records to a file, or makes one. Returns false after a logged failure.
    static bool SaveAppendToFile(const BundleStateAll::States& list, const std::string& path);
    // Returns what was read before the first mistake, which is logged.
    static BundleStateAll::States LoadFromStram(Engine::ByteSource& stream);
    static bool CheckCRC(Engine::BytesView file); // files of old formats have none
};
} // namespace Game::Update
