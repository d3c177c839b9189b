// What scripts reach of the start-up, the updaters and the developers' tools.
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
#include "engine/io/Settings.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"
#include "game/audio/AudioPlayer.h"
#include "game/audio/SoundManager.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/package/BuildSettings.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Routine;
using Morvane::test::autotest::qTrayInterface;
using Update::BaseNode, Update::BuildBundleMgr, Update::EntryMgr, Update::UpdaterIntroduce;

namespace {
constexpr int MaxMiniVersionAttempts = 5;

// The settings hold the version that was read, not a yes or no. If 2 is stored and PVVersion
// becomes 3, the intro counts as unread again.
bool IsIntroRead(const char* key) { return Engine::Settings::GetInt(key) == UpdaterIntroduce::PVVersion; }

void SetIntroRead(const char* key) {
    Engine::Settings::SetInt(key, UpdaterIntroduce::PVVersion);
    // Written out at once, so the mark doesn't depend on a later save.
    Engine::Settings::Save();
}

// If bundles of 300 and 200 bytes are still to be downloaded, the result is 500; those already
// present add nothing.
std::int64_t BytesOfFirstChapter(const BuildBundleMgr& bundles) {
    const auto needed = bundles.GetAllNeedBundles(bundles.bundleStage->GetSceneNamesByName("chapter1"));
    std::int64_t bytes = 0;
    for (const auto& state : bundles.GetNeedDownloadBundles(needed)) bytes += state->size;
    return bytes;
}
} // namespace

// Patching

void Utils::CheckUpdate() { Map::current->Start(BaseNode::CheckUpdateOnEntryScene()); }

std::string Utils::GetBuildVersion() { return UpdaterDB::GetBuildVersion(); }

bool Utils::IsUpdaterTipShow() { return Update::UpdaterTip::IsShow(); }

bool Utils::IsOpenUpdaterWhilePlaying() { return EntryMgr::IsOpenUpdaterWhilePlaying(); }

// Null before the entry flow exists, which tryUpdaterWhilePlaying relies on to skip the download.
std::shared_ptr<BuildBundleMgr> Utils::GetBuildBundleMgr() {
    return EntryMgr::Ins ? EntryMgr::Ins->buildBundleMgr : nullptr;
}

// `pClick` runs either right here or at some later point in the routine, so callers mustn't count
// on it having run when this returns.
void Utils::StartUpdaterWhilePlaying(const Done& pClick) {
    if (IsOpenUpdaterWhilePlaying())
        Assets::ins->Start(tryUpdaterWhilePlaying(pClick));
    else
        pClick();
}

// Takes `pClick` by value because the routine outlives the call that starts it; a reference could
// dangle after the first co_await.
Routine Utils::tryUpdaterWhilePlaying(Done pClick) {
    // A failed download pauses by itself, for longer each time.
    const auto bundles = GetBuildBundleMgr();
    // Up to five attempts, ending early once `minimal` is set. EntryMgr::Ins may be dereferenced
    // here because `bundles` is null without it.
    for (int attempt = 0; bundles && !EntryMgr::Ins->minimal && attempt < MaxMiniVersionAttempts; ++attempt) {
        // The flag is static, so it is cleared before each attempt to keep an earlier result from
        // carrying over.
        BaseNode::IsStateOK = false;
        co_await BaseNode::DownloadMiniVersionFiles(/*dontShowTip=*/false);
    }
    // Skipped if `minimal` is still missing after the last attempt.
    if (bundles && EntryMgr::Ins->minimal) co_await bundles->DownloadVersionFile();

    // Covers both a missing manager and a missing remote state. The error is logged, but the
    // caller still goes on.
    if (!bundles || !bundles->bundleStateAllRemote) {
        Logger::Error("bundleStateAllRemote is null => update end.");
        pClick();
    } else if (BytesOfFirstChapter(*bundles) < 1) {
        // The chapter is complete, so the player isn't asked.
        pClick();
    } else {
        // Held by the dialog after this routine has ended, hence the copies of `pClick` and of the
        // shared pointer.
        const auto download = [pClick, bundles] {
            pClick();
            bundles->downloadMgr->ChangeStageState("stage1", Update::BuildBundleDownloadMgr::EState::Downlonding);
        };
        // Either button ends in `pClick`; only the confirming one also sets "stage1" downloading.
        MessageBox::Dialog("提示", "是否开启边玩边下载呢？", "取消", pClick, "确定", download);
    }
}

// The intro

bool Utils::IsReadIntroPv() { return IsIntroRead(UpdaterIntroduce::PVKey); }

bool Utils::IsReadIntroComics() { return IsIntroRead(UpdaterIntroduce::PVComicsKey); }

void Utils::SetReadIntroPv() { SetIntroRead(UpdaterIntroduce::PVKey); }

void Utils::SetReadIntroComics() { SetIntroRead(UpdaterIntroduce::PVComicsKey); }

void Utils::UpdateIntroNewStatus() { UpdaterIntroduce::GetBtnPosition(); }

// The developers' tools

void Utils::SetGMEnabled(bool value) {
    // Enabling needs the gate's permission, disabling doesn't, and a server start leaves
    // everything as it is.
    if (Online::FightConfig::IsServerStart() || (value && !DevTools::Allow("SetGMEnabled"))) return;

    if (PackageInfo::Instance) PackageInfo::Instance->disablegm = !value;
    // Switching off doesn't create the tools just to hide them.
    if (value) GM::Create();
    GM::SetActive(value);
}

bool Utils::TryOpenGM() {
    // Open and IsEnableGM must both hold, or nothing is created and the script gets false.
    if (!GM::Open || !IsEnableGM()) return false;
    GM::Create();
    return true;
}

void Utils::Qtray(bool isOpen, bool internet) {
    // Asked for both directions, because the stop in this method uploads what was recorded.
    if (!DevTools::Allow("Qtray")) return;
    if (!isOpen) {
        qTrayInterface::StopRecordAndUpload(/*compress=*/false, internet);
        return;
    }

    // The recording is filed under the test game's id and the engine's version, with all four
    // kinds of data switched on.
    qTrayInterface::StartRecord({.gameID = std::string(BuildSettings::TestGameId),
                                 .version = Engine::Device::Facts().engineVersion,
                                 .profiler = true,
                                 .capture = true,
                                 .network = true,
                                 .resAnalyzer = true});
}

void Utils::QtrayStopRecord(bool toUpload, bool compress, bool internet) {
    // A plain stop is open to every package; a stop with an upload has to pass the gate.
    if (!toUpload)
        qTrayInterface::StopRecord();
    else if (DevTools::Allow("QtrayStopRecord"))
        qTrayInterface::StopRecordAndUpload(compress, internet);
}

void Utils::SetQtrayUploadIp(const std::string& ip, int port) {
    if (DevTools::Allow("SetQtrayUploadIp")) qTrayInterface::SetUploadIP(ip, port);
}

// Without package info the answer is false.
bool Utils::IsOpenQtray() { return PackageInfo::Instance && PackageInfo::Instance->openQtray; }

void Utils::BindRemoteDebuger() {
    // Needs the object of Assets to attach the server to, and the gate's permission. The message
    // below is therefore logged only after the component has been bound.
    if (!Assets::ins || !DevTools::Allow("BindRemoteDebuger")) return;
    CheckandBindComponent<RemoteDebugger::RemoteServer>(Assets::ins->Object(), /*bEnable=*/true);
    Engine::Log::Warning("BindRemoteDebuger success.");
}

void Utils::ActiveErrorLog(bool bOpen) { ErrorLog::Ins().SetOpen(bOpen); }

// The flag says that the check is closed, so true switches it off.
void Utils::OpenAndCloseLightingCheck(bool bVal) { SchoolLightning::isCloseCheck = bVal; }

// Sound

void Utils::RestoreWwiseRender() {
    // An uninitialized sound engine is left alone, without even the warning in the log.
    if (!Engine::Sound::IsInitialized()) return;
    Logger::Warn("RestoreWwiseRender");
    // Woken first, so that the render that follows isn't asked of a suspended engine.
    Engine::Sound::Wake();
    Engine::Sound::Render();
}

void Utils::BindWwiseOptimize() {
    if (Assets::ins && DevTools::Allow("BindWwiseOptimize"))
        CheckandBindComponent<WwiseOptimize>(Assets::ins->Object(), /*bEnable=*/true);
}

// One static flag, shared by all animator event handlers.
void Utils::SetEnableAnimatorWwise(bool enable) { AnimatorEventHandler::EnableAnimatorWwise = enable; }

bool Utils::GetEnableAnimatorWwise() { return AnimatorEventHandler::EnableAnimatorWwise; }

void Utils::SeekLoginBGM() {
    // Read before Destroy at the end, which drops the object that the position comes from.
    const float position = StartGameBGM::GetSeekPosition();
    // Seeks only if there is a position to carry over and some music is playing; of several, the
    // first is taken.
    if (const auto musics = Audio::GetIsPlayingMusics(); position > 0 && !musics.empty()) {
        // Adds the length of one frame: from 12 seconds, with a frame of 0.02, the music goes on
        // at 12.02.
        SoundManager::SeekAudioPosition(musics.front(), position + Engine::Time::Delta());
        Engine::Sound::DeliverCallbacks();
    }
    // Runs even if nothing was sought, so the start music doesn't stay behind.
    StartGameBGM::Destroy();
}
} // namespace Game
