// Functions of the updaters and the developers' tools that scripts find in Game.Utils.
#include "game/utils/Utils.h"
#include "app/devtools/Gate.h"
#include "app/devtools/gm/ErrorLog.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/inspector/NetServer.h"
#include "app/devtools/panels/WwiseOptimize.h"
#include "app/devtools/recorder/qTrayInterface.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterDB.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "game/assets/Assets.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/package/BuildSettings.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/MessageBox.h"

namespace Game {
using Engine::Routine;
using Morvane::test::autotest::qTrayInterface;
using Update::BaseNode, Update::BuildBundleMgr, Update::EntryMgr, Update::UpdaterIntroduce;
using Done = Engine::Callback<void()>;

namespace {
constexpr int MaxMiniVersionAttempts = 5;

// Adds up the sizes of just those bundles of the chapter that still have to be downloaded, so 0
// means that nothing is missing.
std::int64_t BytesOfFirstChapter(const BuildBundleMgr& bundles) {
    const auto needed = bundles.GetAllNeedBundles(bundles.bundleStage->GetSceneNamesByName("chapter1"));
    std::int64_t bytes = 0;
    for (const auto& state : bundles.GetNeedDownloadBundles(needed)) bytes += state->size;
    return bytes;
}
} // namespace

// Patching

// Looks for a patch while the game is played.
static void CheckUpdate() { Map::current->Start(BaseNode::CheckUpdateOnEntryScene()); }

// Null while there is no entry flow; callers have to check.
static std::shared_ptr<BuildBundleMgr> GetBuildBundleMgr() {
    return EntryMgr::Ins ? EntryMgr::Ins->buildBundleMgr : nullptr;
}

// Offers to download the first chapter while playing, if any of it is missing. Every way ends in `pClick`.
static Routine tryUpdaterWhilePlaying(Done pClick) {
    // A failed download pauses by itself, for longer each time.
    const auto bundles = GetBuildBundleMgr();
    // Stops as soon as `minimal` is there, or after five attempts. Without a bundle manager the
    // loop is skipped, and the check of `bundles` comes first because it also tells that
    // EntryMgr::Ins exists.
    for (int attempt = 0; bundles && !EntryMgr::Ins->minimal && attempt < MaxMiniVersionAttempts; ++attempt) {
        bool isDone = false;
        co_await BaseNode::DownloadMiniVersionFiles(/*dontShowTip=*/false, isDone);
    }
    // Reached without `minimal` if all attempts have failed; the version file is then left alone.
    if (bundles && EntryMgr::Ins->minimal) co_await bundles->DownloadVersionFile();

    // Nothing can be compared without the remote state, so the player goes on without an offer.
    if (!bundles || !bundles->bundleStateAllRemote) {
        Logger::Error("bundleStateAllRemote is null => update end.");
        pClick();
    } else if (BytesOfFirstChapter(*bundles) < 1) {
        // Nothing is left to download, so no question is asked.
        pClick();
    } else {
        // Captures copies, because the routine is over by the time a button is pressed. The shared
        // pointer also keeps the manager alive until then.
        const auto download = [pClick, bundles] {
            // The caller goes on first, and the download then starts behind the game.
            pClick();
            bundles->downloadMgr->ChangeStageState("stage1", Update::BuildBundleDownloadMgr::EState::Downlonding);
        };
        // Asks whether to download while playing. Cancel calls `pClick` directly and confirm calls
        // it through `download`, so either button lets the caller go on.
        MessageBox::Dialog("提示", "是否开启边玩边下载呢？", "取消", pClick, "确定", download);
    }
}

// Calls `pClick` at once if the package has the feature switched off. Otherwise the routine calls
// it later, from a copy of its own, so the reference needn't outlive this call.
static void StartUpdaterWhilePlaying(const Done& pClick) {
    if (PackageInfo::IsOpenUpdaterWhilePlaying())
        Assets::ins->Start(tryUpdaterWhilePlaying(pClick));
    else
        pClick();
}

// The developers' tools. A package without them refuses to switch them on, to record, to upload and to be inspected.

static void SetGMEnabled(bool value) {
    // The gate is asked only when switching on; switching off needs no permission. A server start
    // ignores both.
    if (Online::FightConfig::IsServerStart() || (value && !DevTools::Allow("SetGMEnabled"))) return;

    // The package's flag has the opposite sense: enabling the tools clears it.
    if (PackageInfo::Instance) PackageInfo::Instance->disablegm = !value;
    // Created before SetActive, so that there is something to activate.
    if (value) GM::Create();
    GM::SetActive(value);
}

// Returns true only if both switches allow the tools and GM::Create has been called.
static bool TryOpenGM() {
    if (!GM::Open || !Utils::IsEnableGM()) return false;
    GM::Create();
    return true;
}

static void Qtray(bool isOpen, bool internet) {
    // Covers stopping too, since stopping here also uploads.
    if (!DevTools::Allow("Qtray")) return;
    if (!isOpen) {
        qTrayInterface::StopRecordAndUpload(/*compress=*/false, internet);
        return;
    }

    qTrayInterface::StartRecord({.gameID = std::string(BuildSettings::TestGameId),
                                 .version = Engine::Device::Facts().engineVersion,
                                 .profiler = true,
                                 .capture = true,
                                 .network = true,
                                 .resAnalyzer = true});
}

static void QtrayStopRecord(bool toUpload, bool compress, bool internet) {
    // Ending a recording without an upload needs no permission; only the upload asks the gate.
    if (!toUpload)
        qTrayInterface::StopRecord();
    else if (DevTools::Allow("QtrayStopRecord"))
        qTrayInterface::StopRecordAndUpload(compress, internet);
}

static void SetQtrayUploadIp(const std::string& ip, int port) {
    // A refused package keeps its upload address without telling the script.
    if (DevTools::Allow("SetQtrayUploadIp")) qTrayInterface::SetUploadIP(ip, port);
}

static void ActiveErrorLog(bool bOpen) { ErrorLog::Ins().SetOpen(bOpen); }

static void BindWwiseOptimize() {
    // The component is attached to the object of Assets, so that has to exist first.
    if (Assets::ins && DevTools::Allow("BindWwiseOptimize"))
        Utils::CheckandBindComponent<WwiseOptimize>(Assets::ins->Object(), /*bEnable=*/true);
}

// Adds these functions to what scripts see as Utils. MEMBERS takes the C++ names, so renaming a
// function here also renames it for scripts. IsUpdaterTipShow is added by hand because its
// function has another name, IsShow.
EXTEND_CLASS(Utils) {
    MEMBERS(Game, CheckUpdate, GetBuildBundleMgr, StartUpdaterWhilePlaying, tryUpdaterWhilePlaying, SetGMEnabled,
            TryOpenGM, Qtray, QtrayStopRecord, SetQtrayUploadIp, ActiveErrorLog, BindWwiseOptimize)
    MEMBERS(UpdaterDB, GetBuildVersion)
    MEMBERS(UpdaterIntroduce, IsReadIntroPv, IsReadIntroComics, SetReadIntroPv, SetReadIntroComics,
            UpdateIntroNewStatus)
    MEMBERS(RemoteDebugger::RemoteServer, BindRemoteDebuger)
    d.Member("IsUpdaterTipShow", &Update::UpdaterTip::IsShow);
}
} // namespace Game
