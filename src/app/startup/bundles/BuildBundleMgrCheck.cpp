// The version check of a new-style package.
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/bundles/StoredJson.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/PatchRequest.h"
#include "core/LogAlways.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;
using Def = BuildBundleDef;

// One attempt. It begins with the signed list, since the server may have got a new release after the last one.
class BuildBundleMgr::VersionCheck {
  public:
    bool hasFailed = false;
    UpdaterErrorCode failure = UpdaterErrorCode::DownloadFailed; // what to tell the player then

    explicit VersionCheck(std::shared_ptr<BuildBundleMgr> owner) : mgr(std::move(owner)) {}

    Routine Run() try {
        co_await Fetch(BundleTrust::FileName, Staged(BundleTrust::FileName));
        co_await Fetch(Def::VersionFileName, Staged(Def::VersionFileName));
        if (!hasFailed) hasFailed = !Log::Guard("the server's version", [&] { ProveVersion(); });
        if (hasFailed) co_return;

        if (mgr->needDownloadAPK) co_return;

        co_await Fetch(Def::StageName, Def::StageName);
        if (hasFailed) co_return;

        mgr->bundleStage->Load();
        mgr->downloadMgr->Load();
        const bool isNewVersion = mgr->versionData->CurVersion != remote->CurVersion;
        if (isNewVersion || !IsStored(Def::BundleStateName, Def::RemoteBundleStateName))
            co_await Fetch(Def::BundleStateName, Def::RemoteBundleStateName);
        co_await UpdateTables();
        if (hasFailed) co_return;

        TakeRemoteVersion();
        DropDamagedBundles();
        co_await AdoptStoredBundles();
        if (isNewVersion) RestartRunningStage();
        co_await NextFrame();
    } catch (const std::exception&) {

        Log::Exception("the version check");
        hasFailed = true;
    }

  private:
    enum class Fetched { NotYet, Stored, Dropped, Failed };

    // Does nothing once a file has failed.
    Routine Fetch(std::string_view name, std::string_view storedName) {
        const auto result = std::make_shared<Fetched>(Fetched::Dropped);
        while (!hasFailed && *result == Fetched::Dropped) { // a stage that starts meanwhile empties the queue
            *result = Fetched::NotYet;
            const auto onEnd = [result](bool isComplete) { *result = isComplete ? Fetched::Stored : Fetched::Dropped; };
            const auto onFail = [result] { *result = Fetched::Failed; };
            mgr->downloadHandler()->Push(std::string(name), std::string(storedName), /*crc=*/0, /*size=*/0, onEnd,
                                         onFail);

            while (*result == Fetched::NotYet) co_await NextFrame();
            hasFailed = *result == Fetched::Failed;
        }
    }

    // Reads the version and takes the signed list over, unless the server's content is for another package.
    void ProveVersion() try {
        const std::string path = Def::PathOf(Staged(Def::VersionFileName));
        const BundleTrust::Offer offer(File::ReadBytes(Def::PathOf(Staged(BundleTrust::FileName))), Def::Storage());
        offer.Check(Def::VersionFileName, File::ReadBytes(path));
        File::Move(path, Def::PathOf(Def::RemoteVersionFileName));
        remote = ReadStoredJson<VersionData>(Def::PathOf(Def::RemoteVersionFileName));
        if (!remote) throw Error("it can't be read");

        mgr->needDownloadAPK = !mgr->versionData || mgr->versionData->VersionCode != remote->VersionCode;
        if (!mgr->needDownloadAPK) offer.Accept();
    } catch (const BundleTrust::OutdatedList&) {

        failure = UpdaterErrorCode::OutdatedServer;
        throw;
    }

    static bool IsStored(std::string_view name, std::string_view storedName) try {
        const std::string path = Def::PathOf(storedName);
        return File::Exists(path) && BundleTrust::IsCurrent(name, Sha256OfFile(path), Def::Storage());
    } catch (const Error&) { // then it is fetched

        return false;
    }

    static std::string Staged(std::string_view table) { return "__update_temp/" + std::string(table); }

    // The tables name bundles by number, so none replaces its old one before all have come.
    Routine UpdateTables() {
        std::vector<std::string_view> changed;
        for (const std::string_view table : {Def::BundleDependName, Def::SceneToBundleIDName, Def::BundleID})
            if (!CheckVersionFile(table, mgr->versionData, remote) || !IsStored(table, table)) changed.push_back(table);

        for (const std::string_view table : changed) co_await Fetch(table, Staged(table));
        if (hasFailed) co_return;

        for (const std::string_view table : changed) File::Move(Def::PathOf(Staged(table)), Def::PathOf(table));
        for (const std::string_view table : changed) Reload(table);
    }

    void Reload(std::string_view table) const {
        const std::string path = Def::PathOf(table);
        if (table == Def::BundleDependName) {
            BundleDepend::LoadDepend(path, mgr->depend.bundledepend);
        } else if (table == Def::SceneToBundleIDName) {
            mgr->bundleScene = {};
            SceneIds::LoadBinaryFile(mgr->bundleScene.list, path);
        } else {
            mgr->bundleIds.LoadBundles(path);
        }
    }

    void TakeRemoteVersion() const {
        mgr->bundleStateAllRemote = LoadBundleStateAll(Def::PathOf(Def::RemoteBundleStateName));
        mgr->bundleStateAllRemote->mgr = mgr;
        mgr->versionData = remote;

        const std::string path = Def::PathOf(Def::VersionFileName);
        Log::Guard(path, [&] { Utils::SaveObject(path, *remote); }); // without it, the next check fetches a little more
    }

    // The game can't start without these, so it mustn't be the asset loader that first finds them damaged.
    static void DropDamagedBundles() {
        for (const std::string& name : NoticeNode::CheckBundles) {
            const std::string path = Def::PathOf(name);
            if (File::Exists(path) && BundleTrust::IsDamaged(name, Def::Storage())) File::Delete(path);
        }
    }

    // Enters the bundles that had arrived when the app was closed, but were not yet in the saved state.
    Routine AdoptStoredBundles() {
        bool isChanged = false;
        for (const auto& state : BundleStateAll::States(mgr->bundleStateAllRemote->lstBundleState)) {
            const std::string path = Def::PathOf(state->bundleID);
            if (!mgr->IsBundleNeedDownload(state->bundleID) || !File::Exists(path) || File::Length(path) != state->size)
                continue;

            if (!mgr->downloadMgr->CheckBundleValid(*state, /*unpack=*/true)) {
                mgr->MarkDownloaded(*state);
                isChanged = true;
            }
            co_await NextFrame();
        }
        if (isChanged) mgr->SaveBundleState();
    }

    // Its queue holds files of the last version, which the server no longer has.
    void RestartRunningStage() const {
        const auto download = mgr->downloadHandler();
        if (!download->IsRunningStage(download->downloadingStageName())) return;

        download->Destroy();
        mgr->downloadMgr->UpdateDownloadStatus();
    }

    const std::shared_ptr<BuildBundleMgr> mgr;
    std::optional<VersionData> remote;
};

Routine BuildBundleMgr::DownloadVersionFile() {
    LogAlways("DownloadVersionFile");
    const auto self = shared_from_this();
    while (!runningCheck.expired()) co_await NextFrame(); // two would write the same files

    for (;;) {
        const auto check = std::make_shared<VersionCheck>(self);
        runningCheck = check;
        co_await check->Run();
        if (!check->hasFailed) co_return;

        SwitchUpdateServer();
        co_await UpdaterTip::WaitShow(check->failure);
    }
}

bool BuildBundleMgr::CheckVersionFile(std::string_view fileName, const std::optional<VersionData>& local,
                                      const std::optional<VersionData>& remote) {
    const FileInfo* ours = local ? local->FindByName(fileName) : nullptr;
    const FileInfo* theirs = remote ? remote->FindByName(fileName) : nullptr;
    return ours && theirs && ours->crc == theirs->crc;
}
} // namespace Game::Update
