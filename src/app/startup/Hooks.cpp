/*
 * Fills the table of functions through which code that knows only the Hooks type reaches the
 * startup, developer and feature code. Most entries point straight at an existing function; the
 * small functions here add a condition, combine two calls or adapt a signature. The table is a
 * compile-time constant, and the last definition publishes its address.
 */
#include "game/Hooks.h"
#include "app/devtools/autotest/AutoTestGirl.h"
#include "app/devtools/autotest/AutoTestLevel.h"
#include "app/devtools/gm/ErrorLog.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/gm/LogPanel.h"
#include "app/devtools/gm/WriteLog.h"
#include "app/devtools/panels/ImageStatistic.h"
#include "app/devtools/panels/Profiler.h"
#include "app/devtools/panels/UI_PvpDebug.h"
#include "app/startup/App.h"
#include "app/startup/DataCenter.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/FixRecordJson.h"
#include "features/cafe/net/NCafeNetController.h"
#include "features/live2d/Live2DMgr.h"
#include "features/story/CartoonMgr.h"
#include "game/package/PackageInfo.h"
#include "game/utils/RunState.h"

namespace Game {
using Update::EntryMgr, Update::UpdaterTip;

namespace {
Engine::Routine VerifyDownloads() {
    if (EntryMgr::IsOpenUpdaterWhilePlaying() && EntryMgr::Ins) co_await EntryMgr::Ins->VerifyDownloads();
}

// The version checks fetch what differs from its record.
void FetchBundleAgain(const std::string& name) {
    const auto& entry = EntryMgr::Ins;
    if (!entry || !PackageInfo::Instance || RunState::IsServer()) return;

    if (PackageInfo::Instance->isNewPack) {
        const auto& bundles = *entry->buildBundleMgr;
        const auto state = bundles.bundleStateAll ? bundles.bundleStateAll->GetBundleStateByName(name) : nullptr;
        // A CRC of 0 marks the bundle for fetching. If it was 77, it becomes 0 and the states are
        // saved; a second report finds 0 and returns without writing the file again.
        if (!state || std::exchange(state->crc, 0) == 0) return;
        bundles.SaveBundleState();
    } else if (const auto& manifest = entry->localVersion()) {
        // The lock is held until the manifest is saved, so no other thread that takes it sees one
        // of the two fields changed without the other, and the file gets both.
        const std::lock_guard guard(*manifest);
        BundleNode* node = manifest->GetBundleNode(name);
        if (!node || node->IsAbsent()) return;
        node->updated = true; // so that the check looks for it in the data folder
        node->hash = BundleNode::Absent;
        manifest->SaveToStorage();
    }
}

void EndScene() { DataCenter::Ins().OnBeginLoadScene(); }

void SendErrors() { ErrorLog::Ins().Update(); }

void CountCommand(int command) {
    constexpr float UsualCost = 0.001f; // nobody measures them
    // As each command is entered at the same cost, the figures tell how often it came, not how
    // long it took.
    if (Profiler::isOpen) Profiler::Statistics4cs(command, UsualCost);
}

void WriteCommandCounts() { WriteLog::WriteProfilerLog("Pvp_profiler.txt"); }

void LeaveLevel() {
    AutoTestLevel::WriteLog();
    AutoTestGirl::OnLeaveLevel();
}

void CheckScreen(const Engine::Ref<Engine::SceneObject>& ui) {
    ImageStatistic::CheckAllImages(ui);
    RaycastTargetStatistic::CheckRaycast(ui);
}
} // namespace

// Designated initializers have to follow the order in which Hooks declares its members, so a new
// hook goes to the matching place here.
static constexpr Hooks calls{
    .StartMap = App::Start,
    .VerifyDownloads = VerifyDownloads,
    .CheckBundleCRC = EntryMgr::CheckBundleCRC,
    .OnDamagedBundle = UpdaterTip::TellDamage,
    .FetchBundleAgain = FetchBundleAgain,
    .GetCRCValue = EntryMgr::GetCRCValue,
    .GetBuildVersion = UpdaterDB::GetBuildVersion,
    .FixRecordJson = FixRecordJson,

    .EndScene = EndScene,
    .StepLive2D = Live2DMgr::CustomUpdate,
    .PoseLive2D = Live2DMgr::CustomLateUpdate,
    .PreloadLive2D = Live2DMgr::PreloadHidden,
    .IsComicPlaying = CartoonMgr::IsPlaying,
    .OnLogin = NCafeNetController::OnLogin,

    .StartDeveloperTools = GM::Initialize,
    .StepDeveloperTools = SendErrors,
    .ClearCommandCounts = Profiler::Init,
    .WriteCommandCounts = WriteCommandCounts,
    .CountCommand = CountCommand,
    .CountReceivedBytes = UI_PvpDebug::AddBytes,
    .CheckPicture = ImageStatistic::CheckAllImages,
    .CheckScreen = CheckScreen,
    .ShowPing = UI_PvpDebug::OnPingRsp,
    .LeaveLevel = LeaveLevel,
    .ShowServerLog = LogPanel::OnLogCallback,
};

// The variable exists for its initializer, which sets Hooks::calls during static initialization.
// The order among source files is unspecified, so static initializers elsewhere can't count on the
// hooks.
[[maybe_unused]] static const Hooks* const filled = Hooks::calls = &calls;
} // namespace Game
