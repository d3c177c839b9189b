#include "app/startup/bundles/BuildBundleUpdater.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/PatchRequest.h"
#include "core/LogAlways.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;
using Def = BuildBundleDef;
REGISTER(BuildBundleUpdater)

namespace {
constexpr std::size_t ChecksPerFrame = 20;
constexpr std::string_view TempFileName = "__update_temp/update.data";

// Takes a bundle of any size into a temporary file, which replaces the stored bundle only if it is the right one.
class BundleSink : public DownloadSink {
  public:
    std::string error; // why the last bytes were refused

    explicit BundleSink(const BundleState& state) : name(state.bundleID), maxBytes(state.size) {
        Folder::Create(Path::FolderOf(temporary));
        file = File::Stream(temporary, File::Mode::Create);
    }

    bool ReceiveData(BytesView data) override try {
        if (maxBytes >= 0 && file.Position() + std::ssize(data) > maxBytes) throw Error("it is longer than announced");
        file.Write(data);
        return true;
    } catch (const std::exception& problem) {

        error = problem.what();
        return false;
    }

    void Store() {
        file.Close();
        BundleTrust::CheckFile(name, temporary, Def::Storage());
        Logger::Info("Write file: {0}, size: {1}", name, File::Length(temporary));
        Folder::Create(Path::FolderOf(Def::PathOf(name)));
        File::Move(temporary, Def::PathOf(name));
    }

  private:
    const std::string name;
    const std::int64_t maxBytes;
    const std::string temporary = Def::PathOf(TempFileName);
    File::Stream file;
};

// Makes one try, and sets `error` unless the bundle is stored then.
Routine Fetch(std::string url, BundleState state, std::shared_ptr<std::string> error) try {
    const auto sink = std::make_shared<BundleSink>(state);
    const auto request = Utils::HandlerVantroWebRequest(url, nullptr);
    request->SetSink(sink);
    request->SetIdleTimeout(MyWebClient::timeout);
    Updater::downloadProgress().UpdateWww(request, state.size);
    co_await Utils::WaitVantroWebSendRequest(request, {}, {});

    Updater::downloadProgress().UpdateWww(nullptr, 0);
    *error = sink->error.empty() || request->HttpError() ? request->ErrorText() : sink->error;
    if (error->empty()) sink->Store();
} catch (const std::exception& problem) {

    *error = problem.what();
}

// Returns true if the writable folder holds no bundle of an earlier version, as it may for a stage that was given up.
bool HasOnlyCurrentBundles(const BuildBundleMgr& mgr) {
    return mgr.bundleStateAllRemote && std::ranges::none_of(mgr.bundleStateAll->lstBundleState, [&](const auto& state) {
               return state->storePos == BundleStorePos::PersistentDataPath &&
                      mgr.IsBundleNeedDownload(state->bundleID);
           });
}
} // namespace

void BuildBundleUpdater::CheckUpdate(Callback<void()> endCall) {
    showTips = false;
    hasNewRelease = false;
    if (!stateFirstAPK) stateFirstAPK = BuildBundleMgr::LoadBundleStateAll(Def::PathOf(Def::BundleStateFirst));
    LogAlways(" BuildBundleUpdater ");

    pass.Stop();
    if (auto mgr = buildMgr.lock())
        pass = Assets::ins->Start(EntryMgr::Guarded(Run(std::move(mgr), std::move(endCall))));
}

Routine BuildBundleUpdater::Run(std::shared_ptr<BuildBundleMgr> mgr, Callback<void()> endCall) {
    const auto keepAlive = shared_from_this();
    isCheckOk = false;
    for (int attempt = 1; attempt <= MaxAttempts && !isCheckOk; ++attempt) {
        co_await DownloadMissing(mgr);
        while (std::exchange(hasNewRelease, false)) {
            co_await mgr->DownloadVersionFile();
            if (mgr->needDownloadAPK) {
                co_await BaseNode::EndForNewPackage();
                co_return;
            }
            co_await DownloadMissing(mgr);
        }

        const auto withRepeats = mgr->downloadMgr->GetAllDownloadedBundles();
        const OrderedSet<std::string> names(withRepeats.begin(), withRepeats.end());
        co_await CheckFiles(mgr, {names.begin(), names.end()});
    }

    mgr->SaveBundleState();
    if (isCheckOk && HasOnlyCurrentBundles(*mgr)) BundleTrust::Commit(Def::Storage());
    while (showTips) co_await NextFrame();
    endCall();
}

Routine BuildBundleUpdater::DownloadMissing(std::shared_ptr<BuildBundleMgr> mgr) {
    Updater::downloadProgress().Clear();
    Updater::status = Updater::Status::Downloading;

    const BundleStateAll::States states = mgr->downloadMgr->GetAllNeedUpdateBundles();
    for (const auto& state : states) Updater::downloadProgress().NeedDownload += state->size;
    for (const auto& state : states) {
        co_await EnumDownloadBundles(mgr, *state);
        if (hasNewRelease) co_return;
    }
}

// A new release replaces the files that the pass is asking for, so that no further try could succeed.
Routine BuildBundleUpdater::LookForNewRelease() {
    PatchRequest request(UncachedUrl(BundleTrust::FileName, DrawUrlNumber()));
    co_await request.Send();
    request.Use([&](BytesView list) {
        hasNewRelease = !std::ranges::equal(list, File::ReadBytes(Def::PathOf(BundleTrust::FileName)));
    });
}

Routine BuildBundleUpdater::EnumDownloadBundles(std::shared_ptr<BuildBundleMgr> mgr, BundleState state) {
    const std::string url = UpdateUrl(state.bundleID);
    const auto error = std::make_shared<std::string>();
    while (showTips) co_await NextFrame();
    for (;;) {
        co_await Fetch(url, state, error);
        if (error->empty()) break;

        Logger::Error("Download bundle {0} ... [Failed]. {1}", url, *error);
        co_await LookForNewRelease();
        if (hasNewRelease) co_return;

        SetError(UpdaterErrorCode::DownloadFailed);
        while (showTips) co_await NextFrame();
    }
    Logger::Info("Download bundle {0} ... [Success].", url);
    Updater::downloadProgress().AlreadyDownload += state.size;

    const bool isUsable = state.fileType != FileType::Package ||
                          BuildBundlePack::UnpackFile(Def::PathOf(state.bundleID), mgr->downloadMgr->AudioStoragePath);
    if (isUsable)
        mgr->MarkDownloaded(state);
    else
        SetError(UpdaterErrorCode::CantWrite);
}

Routine BuildBundleUpdater::CheckFiles(std::shared_ptr<BuildBundleMgr> mgr, std::vector<std::string> names) {
    Updater::status = Updater::Status::CheckBundleCRC;
    Updater::progress = 0;

    isCheckOk = true;
    for (std::size_t i = 1; i <= names.size(); ++i) {
        if (i % ChecksPerFrame == 0) {
            Updater::progress = static_cast<float>(i) / static_cast<float>(names.size());
            co_await NextFrame();
        }

        const std::string& name = names[i - 1];
        const auto state = mgr->bundleStateAll ? mgr->bundleStateAll->GetBundleStateByName(name) : nullptr;
        if (!state) {
            Logger::Error("check crc error. can not find bundle state:{0}", name);
            isCheckOk = false;
        } else if (!CheckFileCRC(name, state->crc)) {
            state->crc = 0; // so the next attempt downloads it
            isCheckOk = false;
        }
    }
}

bool BuildBundleUpdater::CheckFileCRC(const std::string& fileName, std::uint32_t hash) const {
    const std::string path = Def::PathOf(fileName);
    if (!File::Exists(path)) {
        LogAlways("CheckCRC 需要判断是否在首包中");
        const auto shipped = stateFirstAPK ? stateFirstAPK->GetBundleStateByName(fileName) : nullptr;
        if (shipped && shipped->crc == hash) return true;

        Logger::Error("check crc error. can not find file:{0}", fileName);
        return false;
    }

    std::uint32_t crc = 0;
    if (!Log::Guard(path, [&] { crc = Crc32OfFile(path); })) return false;
    if (crc != hash) Logger::Error("check crc error. file:{0} crc:{1}-{2}", fileName, crc, hash);
    return crc == hash;
}

void BuildBundleUpdater::SetError(UpdaterErrorCode code) {
    showTips = true;
    UpdaterTip::Show(code, {weak_from_this(), [this] { showTips = false; }});
}
} // namespace Game::Update
