#pragma once
#include "startup/BundleState.h"
#include "startup/BundleTables.h"
#include <optional>

namespace Game::Update {
class BuildBundleDownload;

// A file of a version list.
struct FileInfo {
    std::string path;
    std::int64_t size = 0;
    std::uint32_t crc = 0;
    DESCRIBE(FileInfo, (), path, size, crc)
};

// "version.json" of new packages.
struct VersionData {
    int BaseVersion = 0, CurVersion = 0, VersionCode = 0;
    std::vector<FileInfo> files;
    DESCRIBE(VersionData, (), BaseVersion, CurVersion, VersionCode, files)

    const FileInfo* FindByName(std::string_view name) const;
};

// The hub of a new package: knows which bundles there are, and which of them an asset or a scene needs.
class BuildBundleMgr : public std::enable_shared_from_this<BuildBundleMgr> {
  public:
    BundleDepend depend;
    SceneIds bundleScene;
    BundleIds bundleIds;
    std::shared_ptr<BundleStateAll> bundleStateAll;       // the manifest for the asset loader
    std::optional<VersionData> versionData;               // the installed one
    std::shared_ptr<BuildBundleDownload> downloadHandler; // the running download, or null

    // Shipped files that the writable folder needs a copy of, by their path in both.
    static const std::vector<std::string> ConstFiles;

    void Init(); // reads them
    static std::shared_ptr<BundleStateAll> LoadBundleStateAll(const std::string& path = "");

    std::vector<std::string> GetAllNeedBundles(const std::vector<std::string>& scenes) const;
    std::vector<std::string> GetAllNeedBundleByPath(std::string_view path) const;
    std::string GetBundleNameByPath(std::string_view filePath) const;

    bool Lists(std::string_view path) const { return depend.getBundleIDFromPath(path) >= 0; }
};
} // namespace Game::Update
