// The version checks: whether there is anything to download, and how much.
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"

namespace Game::Update {
using namespace Engine;

namespace {
// What the server has said of its build, by whichever check the package uses.
struct ServerBuild {
    int number = 0;
    BundleCRCs protectedBundles;
};

ServerBuild KnownServerBuild() {
    const EntryMgr& flow = *EntryMgr::Ins;
    if (PackageInfo::Instance->isNewCheckUpdate)
        return flow.serverminimal ? ServerBuild{flow.serverminimal->buildversion, flow.serverminimal->crc}
                                  : ServerBuild{};
    return flow.minimal ? ServerBuild{flow.minimal->BuildVersion, flow.minimal->CRC} : ServerBuild{};
}

// At least one byte is counted, so that the update runs.
void FetchAgain(BundleNode& node) {
    node.hash = BundleNode::Absent;
    BaseNode::progress().NeedDownload += std::max<std::int64_t>(node.size, 1);
}

void FetchProtectedBundlesAgain(const BundleCRCs& bundles, VersionControl& local) {
    constexpr std::int64_t UnknownBundleBytes = 2 * 1024 * 1024;
    for (auto& [name, crc] : bundles) {
        if (BundleNode* node = local.GetBundleNode(name))
            FetchAgain(*node);
        else
            BaseNode::progress().NeedDownload += UnknownBundleBytes;
    }
}

// An interrupted patch leaves files that are newer than their records. If the server has taken that build back, the
// manifests don't differ in them. The check of all bundles comes after the login, which needs the protected ones.
void FetchWithdrawnBundlesAgain(const BundleCRCs& protectedBundles, VersionControl& local) {
    for (auto& [name, crc] : protectedBundles) {
        BundleNode* node = local.GetBundleNode(name);
        if (!node || node->hash != crc) continue;

        const std::string path = Path::Below(Dir::storage(), name);
        Log::Guard(name, [&] {
            if (File::Exists(path) && std::to_string(Crc32OfFile(path)) != node->hash) FetchAgain(*node);
        });
    }
}

// Without the signed list no downloaded bundle opens.
bool LacksSignedList(const VersionControl& local) {
    if (BundleTrust::HasList(Dir::storage())) return false;

    for (auto& [name, node] : local.abinfo) {
        const bool isDownloaded = node.updated && !node.IsAbsent() && !PatchSteps::IsSoundBundle(name);
        if (isDownloaded && File::Exists(Path::Below(Dir::storage(), BaseNode::StoredName(name)))) return true;
    }
    return false;
}

// The voice packs on offer are read from the copy of the server's manifest.
bool LacksServersManifest() try {
    const std::string copy = Dir::storage() + VersionControl::RemoteFileName;
    return !File::Exists(copy) || !BundleTrust::IsCurrent(VersionControl::FileName, Sha256OfFile(copy), Dir::storage());
} catch (const Error&) { // it can't be read

    return true;
}

// For a build that differs in optional bundles at most.
void InstallWithoutDownload(VersionControl& local, RemoteBuild& remote, const UpdaterCommon::Difference& difference) {
    Updater::avaliableUpdate.Init(difference.dicUpdateFlag, difference.dicUpdateSize);
    local.buildVersion = remote.version->buildVersion;
    LogAlways("basenode buildVersion:{0}", local.buildVersion);

    PatchSteps::CarryOverMarks(local, *remote.version);
    const bool isInstalled = UpdaterCommon::Write(VersionControl::RemoteFileName, remote.bytes) &&
                             PatchSteps::Install(local, *remote.version, Updater::avaliableUpdate);
    if (isInstalled && UpdaterDB::IsCheckCRC()) PatchSteps::ForgetEarlierBuilds();
}
} // namespace

Routine BaseNode::RunUntilDone(std::function<Routine(bool&)> request) {
    bool isDone = false;
    while (!isDone) co_await request(isDone);
}

Routine BaseNode::GetRemoteVersionFilesSize(PatchCheck& check) {
    RemoteBuild remote;
    failuresInARow = 0;
    while (!remote.version) {
        co_await remote.Download();
        if (remote.failure == UpdaterErrorCode::OutdatedServer)
            co_await UpdaterTip::WaitShow(remote.failure); // which no further try would change
        else if (!remote.version)
            co_await PauseAfterFailure(Asking::NowAndThen);
    }
    failuresInARow = 0;

    const std::shared_ptr<VersionControl> local = EntryMgr::Ins->localVersion();
    if (remote.version->version != local->version) {
        co_await GetDownloadApkurl(check);
        co_return;
    }

    Updater::avaliableUpdate.Clear();
    const auto difference = UpdaterCommon::GetVersionDifferent(*local, *remote.version, UpdaterDB::IsIgnoreUpdateFlag(),
                                                               /*synSameBundleDeps=*/false);
    if (!difference.needUpdate.empty()) {
        progress().NeedDownload = std::max<std::int64_t>(difference.needDownload, 1);
    } else {
        progress().NeedDownload = 0;
        if (remote.version->buildVersion != local->buildVersion)
            InstallWithoutDownload(*local, remote, difference);
        else
            UpdaterCommon::Write(VersionControl::RemoteFileName, remote.bytes);
    }
}

bool BaseNode::IsIgnore() {
    if (KnownServerBuild().number != 0) return false;

    if (const auto& local = EntryMgr::Ins->localVersion()) UpdaterDB::SetBuildVersion(local->GetVersionString());
    return true;
}

void BaseNode::CheckFileStatus() {
    const bool isVerbose = PackageInfo::Instance->openQtray;
    const OrderedSet<std::string> unpacked = BundleWwise::UnpackedBundles();
    VersionControl& local = *EntryMgr::Ins->localVersion();
    const std::lock_guard guard(local);
    for (auto& [name, node] : local.abinfo) {
        if (!node.updated) {
            if (isVerbose) Logger::Info("[ignore] check file status:{0}", name);
            continue;
        }
        const bool isDeclined = node.flag != 0 && node.IsAbsent();
        const bool isUnpacked = !BundleWwise::IsUseBundleWwise || unpacked.contains(name);
        if (isDeclined || (PatchSteps::IsSoundBundle(name) && isUnpacked)) continue;

        const std::string path = Path::Below(Dir::storage(), StoredName(name));
        const bool exists = File::Exists(path);
        if (isVerbose) Logger::Info("check file status:{0} - {1}", name, exists);
        if (exists && (node.size <= 0 || File::Length(path) == node.size)) continue;

        FetchAgain(node);
        Logger::Error("failed to checkFileStatus: {0}", name);
    }
}

std::int64_t BaseNode::CalcDownloadCount(const PackInfo& info) {
    PackVoice& voice = *EntryMgr::Ins->packVoice;
    voice.Clear();
    PatchSteps::CountPacks(info, voice, progress());
    return progress().NeedDownload;
}

Routine BaseNode::UpdateDownloadSizeNew(PatchCheck& check) {
    LogAlways("UpdateDownloadSizeNew");
    const std::shared_ptr<BuildBundleMgr> bundles = EntryMgr::Ins->buildBundleMgr;
    for (;;) {
        co_await bundles->DownloadVersionFile();
        if (bundles->needDownloadAPK) {
            co_await GetDownloadApkurl(check);
            co_return;
        }
        if (bundles->bundleStateAllRemote) break;

        SwitchUpdateServer();
        Logger::Error("bundleStateAllRemote is null => update end.");
        co_await PauseAfterFailure(Asking::NowAndThen);
    }

    const auto changed = bundles->downloadMgr->GetAllNeedUpdateBundles();
    std::int64_t bytes = 0;
    for (const auto& state : changed) bytes += state->size;
    LogAlways("bundleDownloadcount: {0} needdownload: {1}", changed.size(), bytes);
    progress().NeedDownload = bytes;
    failuresInARow = 0;
    co_await NextFrame();
}

Routine BaseNode::UpdateDownloadSize(PatchCheck& check) {
    check = {};
    co_await (PackageInfo::Instance->isNewPack ? UpdateDownloadSizeNew(check) : UpdateDownloadSizeOld(check));
    if (check.result == PatchCheck::Result::NewPackage) co_return;

    check.bytes = progress().NeedDownload;
    check.result = check.bytes > 0 ? PatchCheck::Result::Patch : PatchCheck::Result::UpToDate;
}

Routine BaseNode::UpdateDownloadSizeOld(PatchCheck& check) {
    co_await RequireLocalVersion();
    const std::shared_ptr<VersionControl> local = EntryMgr::Ins->localVersion();
    // A run that ended after the last pack, but before it could note so, goes on with the manifests.
    if (PatchSteps::NeedsPacks() && local->packInfo && CalcDownloadCount(*local->packInfo) > 0) {
        RemoteBuild remote; // packs for another app wouldn't be accepted
        co_await remote.Download();
        if (remote.version && remote.version->version != local->version) co_await GetDownloadApkurl(check);
        co_return;
    }

    const ServerBuild server = KnownServerBuild();
    Logger::Info("UpdateDownloadSize: {0} {1}", server.number, local->buildVersion);
    if (IsIgnore()) {
        progress().NeedDownload = 0;
        Logger::Info("skip update: {0}", server.number);
        co_return;
    }

    if (!UpdaterDB::IsCheckCRC()) FetchWithdrawnBundlesAgain(server.protectedBundles, *local);
    if (server.number != local->buildVersion) {
        co_await GetRemoteVersionFilesSize(check);
    } else {
        if (LacksSignedList(*local) || LacksServersManifest()) co_await GetRemoteVersionFilesSize(check);
        if (!IsCheckUpdateOnEntryScene) {
            if (!EntryMgr::IsCRCOK()) FetchProtectedBundlesAgain(server.protectedBundles, *local);
            CheckFileStatus();
        }
    }
}

Routine BaseNode::UpdateCheckStatus(PatchCheck& check) {
    check = {};
    const std::shared_ptr<PackageInfo> package = PackageInfo::Instance;
    if (!package->enableUpdate || !App::UseBundle) co_return;

    progress().NeedDownload = 0;
    if (package->isNewCheckUpdate) {
        bool isDone = false;
        for (int attempt = 1; !isDone; ++attempt)
            co_await DownloadVersionList(/*dontShowTip=*/attempt % MaxSilentFailures != 0, isDone);
        if (!package->enableUpdate || !EntryMgr::Ins->serverminimal) co_return;

        if (!IsCheckUpdateOnEntryScene) co_await RunUntilDone(DownloadCRCFile);
    } else {
        co_await RunUntilDone([](bool& isDone) { return DownloadMiniVersionFiles(/*dontShowTip=*/false, isDone); });
    }

    co_await UpdateDownloadSize(check);
}

Routine BaseNode::CheckUpdateOnEntryScene() {
    IsCheckUpdateOnEntryScene = true;
    PatchCheck check;
    co_await UpdateCheckStatus(check);

    if (check.result == PatchCheck::Result::NewPackage) {
        ShowNewPackageTip(check.packageUrl);
    } else if (check.result == PatchCheck::Result::Patch) {
        co_await ShowDownloadTip();
        EntryMgr::Ins->Goto(ENodeType::Update);
    }
}

Routine BaseNode::ShowDownloadTip() {
    switch (Device::Facts().network) {
    case NetworkKind::Local:
        if (!UpdaterThread::IsOptimizeWifiDownload()) co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkWiff);
        break;
    case NetworkKind::Carrier:
        co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkNotStable);
        break;
    case NetworkKind::None:
        co_await UpdaterTip::WaitShow(UpdaterErrorCode::NetworkNotAvailable);
        break;
    }
}

void BaseNode::ShowNewPackageTip(const std::string& packageUrl) {
    UpdaterTip::Show(UpdaterErrorCode::GotoDownloadApk, [packageUrl] {
        ShowNewPackageTip(packageUrl); // the game goes no further without it
        Device::OpenAddress(packageUrl);
    });
}

Routine BaseNode::EndForNewPackage() {
    PatchCheck check;
    co_await GetDownloadApkurl(check);
    ShowNewPackageTip(check.packageUrl);
}
} // namespace Game::Update
