#include "app/startup/patcher/Updater.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "core/LogAlways.h"
#include "core/events/GameEvent.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"

REGISTER(Game::Updater)

namespace Game {
using namespace Engine;
using namespace Update;

AvaliableUpdate Updater::avaliableUpdate;

Progress& Updater::downloadProgress() { return BaseNode::progress(); }

PackVoice& Updater::packVoice() { return *EntryMgr::Ins->packVoice; }

void Updater::Check(Completion onComplete) {
    status = Status::Checking;
    Create(std::move(onComplete));
}

void Updater::Continue() {
    if (!ins) return;

    status = Status::None;
    Create(ins->callback);
}

void Updater::Create(Completion onComplete) {
    Quit();
    error = UpdaterErrorCode::None;
    ins = Scene::New("UpdateProxy")->Add<Updater>();
    ins->callback = std::move(onComplete);
    ins->Start(EntryMgr::Guarded(ins->Run()));
}

void Updater::Quit() {
    if (!ins) return;

    ins->StopRoutines();
    Scene::Destroy(ins->Object());
}

void Updater::DestroyData() {
    ins = nullptr;
    checkBundleTimes = 0;
    avaliableUpdate.Clear();
}

void Updater::SkipUpdate() {
    if (!ins) return;

    LogAlways("skip update");
    ins->callback(EntryMgr::Ins->localVersion());
}

void Updater::SetAvaliableUpdateChooseResult(bool isDowndown) {
    avaliableUpdate.SetSelectResult(isDowndown);
    error = UpdaterErrorCode::None;
    status = Status::Downloading;
}

void Updater::DownloadIntroduce() {
    isDownIntroduceOk = false;
    if (ins) ins->Start(UpdaterIntroduce::Start([] { isDownIntroduceOk = true; }));
}

void Updater::OpenBGMusic(bool isPlay) {
    const auto& package = PackageInfo::Instance;
    if (!package || package->langType == LangType::ja_JP)
        GlobalEvent::dispatch(eEventName::OnUpdater_BGMusic, {isPlay});
}

void Updater::SetError(UpdaterErrorCode code) {
    hasFailed = true;
    status = Status::Error;
    error = code;
    UpdaterTip::Show(code, {this, [] { Continue(); }});
}

Routine Updater::Run() {
    if (UpdaterIntroduce::IsEnable()) {
        DownloadIntroduce();
        co_await Until([] { return isDownIntroduceOk; });
    }
    OpenBGMusic(true);
    while (EntryMgr::curType() == ENodeType::CheckUpdate || EntryMgr::curType() == ENodeType::UnpackTempFile)
        co_await NextFrame();

    UpdaterDB::SetCheckCRCOK(false);
    status = Status::LoadLoacalVersion;
    co_await BaseNode::RequireLocalVersion();
    if (PatchSteps::NeedsPacks()) co_await DoUnpack(UpdaterDB::Unpacked);
    if (hasFailed) co_return;

    status = Status::Checking;
    if (PackageInfo::Instance->enableUpdate) {
        co_await Patch();
        co_return;
    }

    status = Status::Done;
    progress = 1;
    co_await EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/true, /*canShowProgress=*/true);
    SkipUpdate();
}

Routine Updater::Patch() {
    if (Device::Facts().network == NetworkKind::None) {
        SetError(UpdaterErrorCode::NetworkNotAvailable);
        co_return;
    }

    status = Status::LoadRemoteVersion;
    progress = 0;
    const std::shared_ptr<VersionControl> local = EntryMgr::Ins->localVersion();
    co_await DownloadRemoteVersionFiles(local);
    if (hasFailed) co_return;

    co_await NextFrame();
    co_await CheckBundleCRC(local);
    if (hasFailed) {
        Continue();
        co_return;
    }

    EntryMgr::DestroyDownloadCache();
    Entry::SetProgressShow(false);
    co_await EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/true, /*canShowProgress=*/true);

    EntryMgr::DestroyDownloadCache();
    PatchSteps::EndUpdate(isChecked);
    status = Status::Done;
    progress = 1;
    callback(remoteVersion);
}

Routine Updater::DownloadRemoteBuild(RemoteBuild& remote) {
    co_await remote.Download();
    if (!remote.version) {
        SetError(remote.failure);
    } else if (remote.version->version != EntryMgr::Ins->localVersion()->version) {
        hasFailed = true;
        co_await BaseNode::EndForNewPackage();
    }
}

Routine Updater::DownloadRemoteVersionFiles(std::shared_ptr<VersionControl> localVersion) {
    RemoteBuild remote;
    co_await DownloadRemoteBuild(remote);
    if (hasFailed) co_return;

    remoteVersion = remote.version;
    EntryMgr::Ins->remoteVersion = remote.version;
    co_await CheckUpdate(localVersion);
    if (hasFailed) co_return;

    const bool isSaved = Write(VersionControl::RemoteFileName, remote.bytes) &&
                         PatchSteps::Install(*localVersion, *remoteVersion, avaliableUpdate);
    if (!isSaved) SetError(UpdaterErrorCode::DownloadFailed);
}

Routine Updater::CheckUpdate(std::shared_ptr<VersionControl> localVersion) {
    constexpr float ShareAfterReading = 0.1f;
    constexpr float ShareAfterComparing = 0.2f;
    constexpr std::int64_t MaxBytesPerRelease = 20 * 1024 * 1024; // before unused memory is given back

    status = Status::Calculating;
    progress = ShareAfterReading;
    downloadProgress().Clear();
    avaliableUpdate.Clear();
    const UpdaterCommon::Difference difference = PatchSteps::BeginUpdate(*localVersion, *remoteVersion);
    downloadProgress().NeedDownload = difference.needDownload;
    progress = ShareAfterComparing;

    const std::vector<UpdateFileInfo>& files = difference.needUpdate;
    if (!files.empty()) status = Status::Downloading;
    std::int64_t bytesSinceRelease = 0;
    for (int index = 0; const UpdateFileInfo& file : files) {
        const std::int64_t size = remoteVersion->GetBundleSize(file.fileName);
        co_await EnumDownloadBundles(file.fileName, size, file.hashKey);
        if (hasFailed) co_return;

        progress += (1 - ShareAfterComparing) / static_cast<float>(files.size());
        PatchSteps::RecordBundle(file.fileName, *localVersion, *remoteVersion);
        bytesSinceRelease += size;
        if (bytesSinceRelease > MaxBytesPerRelease) {
            co_await UnloadUnusedAssetsSync();
            bytesSinceRelease = 0;
        }
        if (index++ % PatchSteps::SaveInterval(files.size()) == 0) SaveLocalVersion();
    }
    avaliableUpdate.Init(difference.dicUpdateFlag, difference.dicUpdateSize);
}

Routine Updater::EnumDownloadBundles(std::string fileName, std::int64_t nBundleSize, std::string hash) {
    if (PatchSteps::IsStored(fileName, nBundleSize) && (!IsNeedUnpackMP4(fileName) || UnpackMP4FromBundle(fileName))) {
        downloadProgress().AlreadyDownload += nBundleSize;
        co_await NextFrame();
        co_return;
    }

    PatchRequest request(UpdateUrl(fileName), PatchRequest::Into::SharedBuffer);
    request.ShowIn(downloadProgress(), nBundleSize);
    co_await request.Send();

    const bool isStored = request.Use([&](BytesView bytes) { Store(fileName, bytes, hash); });
    downloadProgress().UpdateWww(nullptr, 0);
    if (!isStored) {
        Logger::Error("Download bundle {0} ... [Failed]. {1}", request.Url(), request.Error());
        SetError(UpdaterErrorCode::DownloadFailed);
        co_return;
    }

    Logger::Info("Download bundle {0} ... [Success].", request.Url());
    downloadProgress().AlreadyDownload += nBundleSize;
}

Routine Updater::CheckBundleCRC(std::shared_ptr<VersionControl> localVersion) {
    using PatchSteps::Health;
    if (++checkBundleTimes > PatchSteps::MaxChecks) co_return;

    status = Status::CheckBundleCRC;
    progress = 0;
    for (int checked = 0; auto& [name, node] : remoteVersion->abinfo) {
        const Health health = PatchSteps::CheckBundle(name, node, *localVersion, PatchSteps::Report::All);
        if (health == Health::Damaged) hasFailed = true;
        if (health == Health::NotChecked || ++checked % PatchSteps::BundlesPerPause != 0) continue;

        progress = static_cast<float>(checked) / static_cast<float>(remoteVersion->abinfo.Count());
        co_await NextFrame();
    }

    progress = 1;
    isChecked = !hasFailed;
}
} // namespace Game
