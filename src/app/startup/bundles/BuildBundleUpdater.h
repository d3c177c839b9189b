#pragma once
#include "app/startup/bundles/BundleState.h"
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"

namespace Game::Update {
// The patch of a new-style package, at start-up and in the foreground: brings the bundles of all stages that the player
// has asked for up to the server's state, and checks each of them.
class BuildBundleUpdater : public std::enable_shared_from_this<BuildBundleUpdater> {
  public:
    static constexpr int MaxAttempts = 3;

    explicit BuildBundleUpdater(std::weak_ptr<BuildBundleMgr> owner) : buildMgr(std::move(owner)) {}

    // Starts the pass. `endCall` runs when all files are good, or after the last attempt.
    void CheckUpdate(Engine::Callback<void()> endCall);
    // Returns true if the stored file has this CRC, or there is none and the package ships one that has.
    bool CheckFileCRC(const std::string& fileName, std::uint32_t hash) const;
    // Shows the updater's dialog. No download starts until the player has closed it.
    void SetError(UpdaterErrorCode code);

    DESCRIBE(BuildBundleUpdater, (), CheckUpdate)

  private:
    Engine::Routine Run(std::shared_ptr<BuildBundleMgr> mgr, Engine::Callback<void()> endCall);
    Engine::Routine DownloadMissing(std::shared_ptr<BuildBundleMgr> mgr);
    Engine::Routine EnumDownloadBundles(std::shared_ptr<BuildBundleMgr> mgr, BundleState state);
    Engine::Routine LookForNewRelease();
    Engine::Routine CheckFiles(std::shared_ptr<BuildBundleMgr> mgr, std::vector<std::string> names);

    std::weak_ptr<BuildBundleMgr> buildMgr;
    std::shared_ptr<BundleStateAll> stateFirstAPK; // the bundles that the package ships
    Engine::RoutineHandle pass;
    bool showTips = false;
    bool isCheckOk = false;     // of the last attempt
    bool hasNewRelease = false; // the server has got one since the version check
};
} // namespace Game::Update
