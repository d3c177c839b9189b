#include "app/startup/patcher/UpdateNode.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleUpdater.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BatchUpdate.h"
#include "core/LogAlways.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "features/live2d/config/Live2DConfig.h"
#include "game/account/Login.h"
#include "game/assets/Assets.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/maps/Map.h"
#include "game/net/ReConnection.h"
#include "game/package/PackageInfo.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/CrashUtils.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

void UpdateNode::OnEnter() {
    constexpr int EntryMap = 0;
    CrashUtils::SetFaultwatchContext("updater-UpdateNode");
    Loading::DontShowLoadingBG = true;
    if (!NoticeNode::IsStartUpdate && Map::id() != EntryMap) Map::Load(EntryMap);
    EntryMgr::Ins->Start(EntryMgr::Guarded(DoEnter()));
}

Routine UpdateNode::DoEnter() {
    while (!Entry::Ins) co_await NextFrame();
    LogAlways("stage UpdateNode");
    Entry::TryShowIntro();
    Timer::Initialize();
    Live2DConfig::InitEncrypt();

    co_await RunUpdater();
    Entry::SetProgressShow(true);
    co_await NextFrame();

    TearDown();
    LogAlways("stage3");
    co_await OpenAssets();
    co_await App::InitSystems();
    LuaUtils::PreloadAtlas("UI_Loading");
    co_await NextFrame();

    Utils::IsUpdated = true;
    EntryMgr::Ins->Goto(ENodeType::UpdateEnd);
}

Routine UpdateNode::RunUpdater() {
    const auto updateOk = std::make_shared<bool>(false);
    if (PackageInfo::Instance->isNewPack) {
        BuildBundleMgr& bundles = *EntryMgr::Ins->buildBundleMgr;
        bundles.Clear();
        bundles.Init();
        bundles.bundleUpdater->CheckUpdate([updateOk] { *updateOk = true; });
    } else {
        co_await RequireLocalVersion();
        const auto takeVersion = [updateOk](std::shared_ptr<VersionControl> version) {
            *updateOk = true;
            if (version) EntryMgr::Ins->ExpectBundlesOf(*version);
            EntryMgr::Ins->SetLocalVersion(std::move(version));
        };
        if (EntryMgr::IsOpenUpdaterThread())
            EntryMgr::Ins->updateThread->Begin(progress().NeedDownload, takeVersion);
        else
            Updater::Check(takeVersion);
    }
    while (!*updateOk) co_await NextFrame();
}

void UpdateNode::TearDown() {
    Updater::Quit();
    Assets::Destroy();
    Loading::Destroy();
    SpriteAtlasMgr::Ins->ClearAll();
    UnloadAllAssetBundles();
    Login::DeleteKeepAliveTimer();
}

Routine UpdateNode::OpenAssets() {
    const EntryMgr& flow = *EntryMgr::Ins;
    std::shared_ptr<IVersionControl> manifest = flow.localVersion();
    if (PackageInfo::Instance->isNewPack) manifest = flow.buildBundleMgr->bundleStateAll;

    const auto initAssetOk = std::make_shared<bool>(false);
    Assets::Initialize(
        manifest, [initAssetOk] { *initAssetOk = true; }, /*moment=*/false);
    while (!*initAssetOk) co_await NextFrame();
}

void UpdateNode::UnloadAllAssetBundles() {
    const bool keepsBackground = EntryMgr::IsOpenUpdaterThread();
    for (const Ref<Bundle>& bundle : Bundle::AllOpen()) {
        if (keepsBackground && bundle->Name() == UpdaterIntroduce::NameBGPic)
            bundleEntryBG = bundle;
        else
            bundle->Unload(/*withObjects=*/true);
    }
}

void UpdateNode::DestroyTempData() {
    if (const Ref<Bundle> bundle = std::exchange(bundleEntryBG, nullptr)) {
        Logger::Warn("destroy temp bundle: {0}", bundle->Name());
        bundle->Unload(/*withObjects=*/true);
    }
}

void UpdateEndNode::OnEnter() {
    CrashUtils::SetFaultwatchContext("updater-UpdateEndNode");
    Logger::Info("UpdateEndNode");

    BatchUpdate::Destroy();
    UpdaterIntroduce::DestroyAll();
    EntryMgr::DestroyDownloadCache();
    Login::CreateKeepAliveTimer(0);
    UNet::ReConnection::Reset();
    EntryMgr::Ins->updateThread->Destroy();
    IsCheckUpdateOnEntryScene = false;
    Assets::ToSimpleDictionary();
    EntryMgr::DestroyData();

    if (std::exchange(NoticeNode::IsStartUpdate, false) || std::exchange(EntryMgr::Ins->isCheckResource, false))
        EntryMgr::Ins->Goto(ENodeType::Login);
    else
        Lua::Call("PlayerLogic.OnRealUpdateEnd");
}
} // namespace Game::Update
