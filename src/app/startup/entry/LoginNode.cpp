/*
 * Takes the player from the login map to the decision whether anything must be downloaded.
 * LoginNode loads the map and then reacts to calls: opening the screen starts DoLogin, which is
 * held until OnOtherLoginEnd, and OnLoginEnd moves the flow on to CheckUpdate. CheckUpdate fills a
 * PatchCheck and ends with a new-package tip, a jump to Update or a jump to UpdateEnd.
 */
#include "app/startup/entry/LoginNode.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "core/LogAlways.h"
#include "core/Lua.h"
#include "game/maps/Map.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/CrashUtils.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using Engine::Routine, Engine::Until;

namespace {
constexpr int LoginMapId = 1;

std::optional<int> MinimalBuild(const EntryMgr& flow) {
    if (PackageInfo::Instance->isNewCheckUpdate)
        return flow.serverminimal ? std::optional(flow.serverminimal->buildversion) : std::nullopt;
    return flow.minimal ? std::optional(flow.minimal->BuildVersion) : std::nullopt;
}

void LogCheck(const EntryMgr& flow, const PatchCheck& check) {
    const auto& local = flow.localVersion();
    LogAlways("minmal build version:{0}, local build version:{1}, check version apk url:{2} download size:{3} "
              "localVersion:{4}",
              MinimalBuild(flow), local ? std::optional(local->buildVersion) : std::nullopt, check.packageUrl,
              Utils::GetByteDesc2(check.bytes), local ? local->GetVersionString() : "");
}

Routine AskAndUpdate() {
    co_await UpdaterIntroduce::DownloadIntroJson();
    // The size is known only once the intro list has been downloaded, and it must be in the total
    // before the tip shows it.
    BaseNode::progress().NeedDownload += UpdaterIntroduce::GetNeedDownLoadSize();
    Engine::Log::Guard("UI.Close", [] { Lua::Call("UI.Close", "UI_Notice"); });
    co_await BaseNode::ShowDownloadTip();
    EntryMgr::Ins->Goto(ENodeType::Update);
}

Routine EndWithoutUpdate() {
    co_await Updater::EnumPersistenceWwiseByBundle(std::nullopt, /*changedState=*/false, /*canShowProgress=*/true);
    EntryMgr::Ins->Goto(ENodeType::UpdateEnd);
}
} // namespace

void LoginNode::OnEnter() {
    Loading::DontShowLoadingBG = true;
    Map::Load(LoginMapId);
}

void LoginNode::OnOpenUI_Login() {
    // The exchange tests and sets the flag in one step, so a screen that opens twice doesn't start
    // a second DoLogin. Nothing in this class clears the flag again.
    if (!std::exchange(isUIOpened, true)) EntryMgr::Ins->Start(EntryMgr::Guarded(DoLogin()));
}

void LoginNode::OnOtherLoginEnd() { isOtherFirstOk = true; }

void LoginNode::OnLoginEnd() { EntryMgr::Ins->Goto(ENodeType::CheckUpdate); }

Routine LoginNode::DoLogin() {
    CrashUtils::SetFaultwatchContext("updater-LoginNode");
    // Cleared before the script is called, because the script may answer during the call. Clearing
    // it afterwards would wipe out that answer, and the wait below would not end.
    isOtherFirstOk = false;
    Engine::Log::Guard("GameManager.CheckOtherFirst", [] { Lua::Call("GameManager.CheckOtherFirst"); });

    co_await Until([this] { return isOtherFirstOk; });
    Lua::Call("UI.Call", "UI_Login", "OnSecondLogin");
}

void CheckUpdate::OnEnter() {
    IsCheckUpdateOnEntryScene = false;
    EntryMgr::Ins->Start(EntryMgr::Guarded(DoCheck()));
}

Routine CheckUpdate::DoCheck() {
    CrashUtils::SetFaultwatchContext("updater-CheckUpdate");
    if (!PackageInfo::Instance->enableUpdate) {
        co_await EndWithoutUpdate();
        co_return;
    }

    PatchCheck check;
    co_await UpdateCheckStatus(check);
    LogCheck(*EntryMgr::Ins, check);

    // The order matters: a patch that is to be ignored fails the second test and reaches the
    // third, where IsIgnore() ends the flow without an update. An up-to-date old-style package
    // whose IsCheckCRC() is still false gets to the last branch and goes to Update although no
    // patch was found.
    if (check.result == PatchCheck::Result::NewPackage)
        ShowNewPackageTip(check.packageUrl);
    else if (check.result == PatchCheck::Result::Patch && !IsIgnore())
        co_await AskAndUpdate();
    else if (UpdaterDB::IsCheckCRC() || PackageInfo::Instance->isNewPack || IsIgnore())
        co_await EndWithoutUpdate();
    else
        EntryMgr::Ins->Goto(ENodeType::Update); // which checks all bundles
}
} // namespace Game::Update
