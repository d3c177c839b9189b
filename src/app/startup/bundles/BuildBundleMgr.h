#pragma once
#include "app/startup/bundles/BundleState.h"
#include "app/startup/bundles/BundleTables.h"
#include "app/startup/versions/VersionData.h"
#include "engine/routine/Routine.h"
#include <optional>

namespace Game::Update {
class BuildBundleDownload;
class BuildBundleDownloadMgr;
class BuildBundleStage;
class BuildBundleUpdater;

// The hub of a new-style package: knows which bundles there are here and on the server, and which of them an asset or
// a scene needs.
class BuildBundleMgr : public std::enable_shared_from_this<BuildBundleMgr> {
  public:
    using Names = std::vector<std::string>;

    BundleDepend depend;
    SceneIds bundleScene;
    BundleIds bundleIds;
    std::shared_ptr<BundleStateAll> bundleStateAll;       // what this device has; the asset loader's manifest
    std::shared_ptr<BundleStateAll> bundleStateAllRemote; // the server's; null until a version check has succeeded
    std::shared_ptr<BuildBundleStage> bundleStage;
    std::shared_ptr<BuildBundleDownloadMgr> downloadMgr;
    std::shared_ptr<BuildBundleUpdater> bundleUpdater;
    std::optional<VersionData> versionData; // of the stored tables
    bool needDownloadAPK = false;           // the server's content is for another package

    // Shipped files that the writable folder needs a copy of, by their path in both.
    static const Names ConstFiles;

    static std::shared_ptr<BuildBundleMgr> Create();

    // Reads the tables and the local state from the writable folder.
    void Init();
    // Forgets them, and stops the background download.
    void Clear();
    // Call it once a frame.
    void OnUpdate();
    std::shared_ptr<BuildBundleDownload> downloadHandler() const;

    // Reads a state file, without a path the local one. A missing file gives an empty set.
    static std::shared_ptr<BundleStateAll> LoadBundleStateAll(const std::string& path = "");
    void SaveBundleState() const;
    // Notes in the local state, in memory, that this bundle of the server now lies in the writable folder.
    void MarkDownloaded(const BundleState& remoteState);

    // The version check: fetches the server's version, stages, state and changed tables. It ends with
    // `bundleStateAllRemote` or `needDownloadAPK` set; while the server fails, it asks the player and starts again.
    Engine::Routine DownloadVersionFile();
    // Returns true if both versions list the file with the same CRC.
    static bool CheckVersionFile(std::string_view fileName, const std::optional<VersionData>& local,
                                 const std::optional<VersionData>& remote);

    // Returns the bundles of these scenes, with repeats; the second form replaces the content of a set by them.
    Names GetAllNeedBundles(const Names& scenes) const;
    void GetAllBundles(const Names& scenes, Engine::OrderedSet<std::string>& set) const;
    // Returns the server's records of those bundles that are missing or out of date, each once. Scripts may pass a list
    // of their own, which gets them too.
    BundleStateAll::States GetNeedDownloadBundles(const Names& bundles, BundleStateAll::States* states = nullptr) const;
    bool IsBundleNeedDownload(std::string_view bundleName) const;
    bool IsStageDownloadComplete(std::string_view stageName) const;

    Names GetAllNeedBundleByPath(std::string_view path) const;
    std::string GetBundleNameByPath(std::string_view filePath) const;

    bool Lists(std::string_view path) const { return depend.getBundleIDFromPath(path) >= 0; }

    DESCRIBE_CLASS(BuildBundleMgr, ()) {
        MEMBERS(BuildBundleMgr, depend, bundleScene, bundleIds, bundleStateAll, bundleStateAllRemote, bundleStage,
                downloadMgr, bundleUpdater, versionData, needDownloadAPK, ConstFiles, Init, SaveBundleState, OnUpdate,
                Clear, DownloadVersionFile, GetAllNeedBundles, IsBundleNeedDownload, IsStageDownloadComplete,
                GetAllBundles, GetAllNeedBundleByPath, GetBundleNameByPath)
        d.Member("LoadBundleStateAll", &BuildBundleMgr::LoadBundleStateAll, Engine::Defaults(std::string()));
        d.Member("GetNeedDownloadBundles", &BuildBundleMgr::GetNeedDownloadBundles, Engine::Defaults(nullptr));
        d.Property("downloadHandler", &BuildBundleMgr::downloadHandler);
    }

  private:
    class VersionCheck;

    BuildBundleMgr() = default;

    std::weak_ptr<VersionCheck> runningCheck;
};
} // namespace Game::Update
