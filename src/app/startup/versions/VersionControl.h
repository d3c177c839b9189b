#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "game/assets/bundles/IVersionControl.h"
#include <memory>
#include <mutex>
#include <optional>

namespace Engine {
class ByteSource;
}

namespace Game {
// A bundle as the manifest lists it.
struct BundleNode {
    // Two hashes are marks instead of checksums.
    static constexpr std::string_view Absent = "0"; // the file is missing or was never fetched
    static constexpr std::string_view Broken = "1"; // it must be fetched again although its group is optional

    std::int64_t size = 0;
    std::string hash;      // the file's CRC-32 in decimal
    std::vector<int> deps; // places in the manifest's list of names; -1 for one that it lacks
    int flag = 0;          // 0: always updated; else its optional group
    bool updated = false;  // the file lies in the data folder
    bool instream = false; // ships inside the package

    bool IsAbsent() const { return hash.empty() || hash == Absent; }

    void SetDeps(const std::vector<std::string>& names, const IVersionControl& manifest);

    DESCRIBE(BundleNode, (), size, hash, deps, flag, updated, instream)
};

struct PackFileInfo {
    int size = 0;         // bytes
    int count = 0;        // of its bundles; carried only
    bool isVoice = false; // the player may do without it
    std::string hash;     // the file's CRC-32 in decimal

    DESCRIBE(PackFileInfo, (), size, count, isVoice, hash)
};

// The packs in which a small package gets its bundles on the first run.
struct PackInfo {
    int count = 0;                                       // the last pack's number; the first one's is 0
    Engine::OrderedMap<std::string, PackFileInfo> files; // by KeyOf

    static std::string NameOf(int number); // "pack_3.pack"
    static std::string KeyOf(int number);  // "/pack/pack_3.pack"

    DESCRIBE(PackInfo, (), count, files)
};

// The manifest as "version.zip" holds it.
struct VersionControlOld {
    int version = 0;
    int buildVersion = 0;
    std::optional<PackInfo> packInfo;
    std::vector<std::string> bundles;
    Engine::OrderedMap<std::uint32_t, int> a2b;
    Engine::OrderedMap<std::string, BundleNode> abinfo;

    DESCRIBE(VersionControlOld, (), version, buildVersion, packInfo, bundles, a2b, abinfo)
};

// The manifest of an old-style package, "version.data": its bundles with their checksums, and which asset lies where.
//
// A worker may change it while the main thread loads assets through it. Every method holds the manifest's lock; whoever
// uses the fields or a record meanwhile takes it himself:
//
//     std::lock_guard guard(*local);
class VersionControl : public IVersionControl {
  public:
    using FileIds = std::vector<std::uint32_t>;

    static constexpr const char* FileName = "version.data";
    static constexpr const char* RemoteFileName = "remoteversion.data"; // the copy of the server's last one

    int version = 0;      // of the app's package; another one needs a new package
    int buildVersion = 0; // of the content
    std::optional<PackInfo> packInfo;
    std::vector<std::string> bundles;         // names, by index
    SimpleDictionary<std::uint32_t, int> a2b; // an asset's file id to its bundle's index
    SimpleDictionary<std::string, BundleNode> abinfo;
    SimpleDictionary<std::string, std::uint32_t> debug_a2b; // the paths whose ids were recorded
    SimpleDictionary<std::string, int> debug_bundles;       // the names that were added with a path, or alone

    void lock() const { mutex.lock(); }

    void unlock() const { mutex.unlock(); }

    // Reading. A file that is damaged or names a bundle outside the data folder changes nothing. The forms that return
    // a bool log the failure and return false; the stream's throws.
    bool InitFrom(Engine::BytesView bytes);
    bool InitFrom(const std::string& path); // a missing file isn't logged
    void InitFrom(Engine::ByteSource& stream);
    void InitFrom(const VersionControlOld& old);
    // Returns a new manifest, or null after a logged failure.
    static std::shared_ptr<VersionControl> FromBytes(Engine::BytesView bytes);
    // Returns the manifest of that folder, or an empty one.
    static std::shared_ptr<VersionControl> LoadFromDir(const std::string& dir);
    // Turns a "version.zip" in the data folder into "version.data".
    static void CheckOldVersion();

    // Writing. A failure is logged, returns false and leaves the old file as it was.
    Engine::Bytes ToBytes() const;
    bool SaveTo(const std::string& path) const;
    bool SaveToDir(const std::string& dir) const;
    bool SaveToStorage() const;

    // What the asset loader asks.
    std::string GetBundleNameByFileName(std::string_view fileName) const override;
    std::vector<std::string> GetBundleDependList(std::string_view bundleName, std::string_view filePath) const override;
    std::int64_t GetBundleSize(std::string_view name) const override;
    bool ExistsBundle(std::string_view bundleName) const override;
    int GetBundleCount() const override; // in fact the number of assets
    Names GetBundleDependAll(std::string_view name, std::string_view filePath) const override;
    Names GetBundleDependAll(std::string_view name, std::string_view filePath, Names rets) const;
    int GetBundleIdxByName(std::string_view bundleName) const override;
    void ToSimple() override;

    // An unknown name gives "0", null, 0 or nothing.
    std::string GetBundleHash(std::string_view name) const;
    static std::string GetBundleHash(const BundleNode* node);

    std::string GetBundleCRC(std::string_view name) const { return GetBundleHash(name); }

    BundleNode* GetBundleNode(std::string_view name) { return abinfo.Find(name); }

    const BundleNode* GetBundleNode(std::string_view name) const { return abinfo.Find(name); }

    std::vector<int> GetBundleDepend(std::string_view name) const;
    int GetUpdateFlag(std::string_view name) const;
    std::string GetBundleNameByIdx(int idx) const;
    // Returns the id of an asset's path; with `record`, the pair is kept in `debug_a2b`.
    std::uint32_t GetFileId(std::string_view file, bool record);
    std::string GetFileBundleName(std::string_view file);
    std::string GetFileBundleName(std::uint32_t fileId) const;
    // Returns the package's version and the build, such as "1.2.0.57".
    std::string GetVersionString() const;
    // Returns true for source art, which is never entered in `a2b`.
    static bool IsIgnore(std::string_view path);
    // Returns the ids of each bundle's assets.
    SimpleDictionary<std::string, FileIds> B2A() const;

    // Editing. An asset that has a bundle keeps it.
    void AddBundle(std::string_view bundle);
    void AddBundle(std::string_view file, std::string_view bundle);
    void AddBundle(std::uint32_t fileId, std::string_view bundle);
    void Remove(std::string_view bundleName, const FileIds& removea2bKeys); // its name stays in `bundles`
    void Replace(std::string_view bundleName, const FileIds& removea2bKeys, const FileIds& adda2bKeys, BundleNode node);
    // Takes over the other's `a2b` and `bundles`, so that its records can be copied into this one.
    void TakeIndexesOf(const VersionControl& other);

  private:
    int FindOrAppend(std::string_view bundle);

    mutable std::recursive_mutex mutex;
    mutable SimpleDictionary<std::string, std::vector<std::string>> dicDependCache;
};
} // namespace Game
