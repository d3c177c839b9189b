#pragma once
#include "startup/versions/VersionData.h"
#include "startup/bundles/BundleState.h"
#include "startup/bundles/BundleTables.h"
#include <optional>

namespace Game::Update {
class BuildBundleDownload;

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
