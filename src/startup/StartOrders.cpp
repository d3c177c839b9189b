// The three orders in which the subsystems start: the client's, the room server's, and that of a scene on its own.
#include "account/PhoneNotificaiton.h"
#include "account/Player.h"
#include "assets/Assets.h"
#include "assets/SpriteAtlasMgr.h"
#include "audio/Audio.h"
#include "audio/SoundManager.h"
#include "cafe/NCafeManager.h"
#include "camera/CanvasCamera.h"
#include "camera/PreviewCamera.h"
#include "combat/skills/DamageConfig.h"
#include "combat/skills/NpcDataMgr.h"
#include "config/DataCenter.h"
#include "config/FeatureManage.h"
#include "config/GameConfig.h"
#include "config/settings/Configure.h"
#include "config/settings/GSetting.h"
#include "config/settings/Localization.h"
#include "core/GameEvent.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/Timer.h"
#include "devtools/GM.h"
#include "devtools/build/ResAssets.h"
#include "effects/GameQualityManager.h"
#include "engine/reflect/Register.h"
#include "fight/drops/DropMgr.h"
#include "fight/level/LevelChallenge.h"
#include "fight/level/MultiGirlMissionManager.h"
#include "items/catalogue/ItemMgr.h"
#include "live2d/Live2DMgr.h"
#include "live2d/Live2DRTRenderer.h"
#include "net/ProtoRegister.h"
#include "online/FightConfig.h"
#include "online/OnlineStart.h"
#include "startup/App.h"
#include "startup/MendrixLoader.h"
#include "startup/PackageInfo.h"
#include "startup/SpriteLoader.h"
#include "startup/entry/NoticeNode.h"
#include "startup/maps/Map.h"
#include "startup/maps/MapLoader.h"
#include "story/CartoonMgr.h"
#include "utils/Utils.h"

using Engine::NextFrame, Engine::Routine;
using Online::FightConfig;

namespace Game {
namespace {
// Drops what an earlier run in the same process left in the static managers, so that InitSystems
// can run again. It has to come before they start: after LoadTables it would destroy the fresh
// tables.
void ClearEarlierRun() {
    // Quality, event listeners and timers are dropped only on the way through the entry scene; a
    // start from elsewhere keeps them.
    if (Update::NoticeNode::IsEntryScene()) {
        GameQualityManager::Destroy();
        GlobalEvent::Clear();
        Timer::ClearAll();
    }

    FeatureManage::Destroy();
    DamageConfig::Destroy();
    GameConfig::Destroy();
    NpcDataMgr::Destroy();
    Live2DMgr::UnloadAll();
    DevelopPanel::Destroy();
    MapLoader::Destroy();
    DataCenter::Ins().Destroy();
    MultiGirlMissionManager::Destroy();
    CartoonMgr::CleanData();
    FightConfig::DestroyAllConfig();
}

// Starts what needs no tables. Each wait for the next frame hands control back, which spreads the
// work over several frames instead of one long stall.
Routine StartBasics() {
    Audio::Initialize();
    SoundManager::Initialize();
    co_await NextFrame();

    CanvasCamera::Initialize();
    BackgoundCamera::Initialize();
    // Before the Logger, whose level stands in the configuration.
    Configure::Initialize();
    Logger::Initialize();
    co_await NextFrame();

    GSetting::Initialize();
    Localization::Intialize(/*forceSingle=*/true);
    co_await NextFrame();

    Timer::Initialize();
    GameQualityManager::Intialize();
    co_await NextFrame();
}

// Loads one table after another: each co_await goes on only when that load is over. The names are
// logged ahead of their steps, so if the start hangs, the log's last line narrows down where.
Routine LoadTables() {
    co_await DataCenter::Ins().Init();

    Logger::Info("GameConfig.Initialize");
    // This routine is handed to Assets::ins to run, so the asset loader must exist before
    // InitSystems begins. The loads of NpcDataMgr and the others are awaited directly.
    co_await Assets::ins->Start(GameConfig::Intialize());
    co_await NextFrame();

    Logger::Info("Live2DMgr.Initialize");
    Live2DMgr::Initialize();
    co_await NextFrame();

    Logger::Info("Player.Initialize");
    Player::Initialize();
    ItemMgr::Initialize();
    co_await NextFrame();

    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    co_await DropMgr::Initialize();
    co_await NextFrame();

    Logger::Info("FeatureManage.Initialize");
    // The last of the tables in all three orders; keep it behind the others when adding one.
    co_await FeatureManage::CheckAndInit();
    co_await NextFrame();
}

Routine StartFeatures() {
    Logger::Info("PreviewCamera.Initialize");
    PreviewCamera::Initialize();
    PreviewItemCamera::Initialize();
    co_await NextFrame();

    Logger::Info("DebugEditor.Initialize");
    DebugEditor::Create();
    co_await NextFrame();

    Logger::Info("Live2DRTRenderer LevelChallenge.Initialize");
    Live2DRTRenderer::Initialize();
    LevelChallenge::Initialize();
    co_await NextFrame();

    co_await Assets::ins->Start(NCafeManager::OnInit());
}

// Logs first, so that the name is in the log even if the step never returns. The plain function
// pointer takes only functions and lambdas without captures, which is why calls on an object or
// with an argument are wrapped in a lambda.
void StartLogged(std::string_view name, void (*start)()) {
    Logger::Info(name);
    start();
}

// A coroutine copies the string_view but not its text, so the text must outlive the routine; the
// literals passed by SpriteLoader::Init do. The routine is taken by value and thus lives in this
// frame until it ends.
Routine RunLogged(std::string_view name, Routine routine) {
    Logger::Info(name);
    co_await routine;
}
} // namespace

// The client's full order: clean up, basics, tables, features, and only then scripts and maps,
// which can count on all of these. Unlike InitSubSystems4Server, it neither sets isInited nor
// enters the map.
Routine App::InitSystems() {
    ResAssets::Init();
    MendrixLoader::InitPatchFile();
    ClearEarlierRun();

    co_await StartBasics();
    co_await LoadTables();
    co_await StartFeatures();

    Lua::Initialize();
    Map::Initialize();
    co_await NextFrame();

    Logger::Info("ProtoRegister.Initialize");
    ProtoRegister::Initialize();
    ErrorLog::Ins().Initialize();
    Logger::Info("Notification Init");
    PhoneNotificaiton::Init();
}

// The room server's order, which also runs in builds other than the server's. A server build
// leaves out the canvas camera and the scripts, so no later step may depend on either of them.
Routine App::InitSubSystems4Server() {
    // This order can run without the entry flow, which would have loaded the settings. The
    // defaults of PackageInfo then stand in; an instance that is already there is kept.
    if (!PackageInfo::Instance) PackageInfo::Instance = std::make_shared<PackageInfo>();
    ResAssets::Init();
    Online::OnlineStart::InitOnlineConfig();
    GameQualityManager::Intialize();
    if (!FightConfig::IsServerBuild()) CanvasCamera::Initialize();
    co_await NextFrame();

    Configure::Initialize();
    Logger::Initialize();
    GSetting::Initialize();
    Timer::Initialize();
    if (!FightConfig::IsServerBuild()) Lua::Initialize();
    co_await NextFrame();

    co_await GameConfig::Intialize();
    ItemMgr::Initialize();
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    co_await DropMgr::Initialize();
    co_await FeatureManage::CheckAndInit();
    co_await NextFrame();

    Map::Initialize();
    // Only with the developer features on, whereas the other two orders create it unconditionally.
    if (Utils::IsEnableGM()) DebugEditor::Create();
    co_await NextFrame();

    // Set before the map is entered, so that a call of App::Start from here on enters the map
    // instead of the entry flow. If there is no current map yet, the check below skips it, and a
    // map that comes later gets in through App::Start.
    isInited = true;
    ProtoRegister::Initialize();
    if (Map::current) Map::current->EnterGame();
}
} // namespace Game

using namespace Game;
REGISTER(SpriteLoader)

void SpriteLoader::Created() {
    // Init runs from the callback because it needs Assets::ins, both to run on and for its own
    // steps.
    Assets::Initialize(
        nullptr, [] { Assets::ins->Start(Init()); }, /*moment=*/true);
}

// The order for a scene on its own. It cleans up nothing and never waits for a frame between
// steps, so all steps between two co_awaits run in one go. NpcDataMgr, GSetting, LevelChallenge
// and Map are not started, so nothing added here may rely on them.
Routine SpriteLoader::Init() {
    StartLogged("SpriteAtlasMgr.Ins.InitAtlasRequested", [] { SpriteAtlasMgr::Ins->InitAtlasRequested(); });
    StartLogged("GameQualityManager.Intialize", GameQualityManager::Intialize);
    StartLogged("Audio.Initialize", Audio::Initialize);
    StartLogged("SoundManager.Initialize", SoundManager::Initialize);
    StartLogged("CanvasCamera.Initialize", CanvasCamera::Initialize);
    StartLogged("BackgoundCamera.Initialize", BackgoundCamera::Initialize);
    StartLogged("Configure.Initialize", Configure::Initialize);
    StartLogged("Logger.Initialize", Logger::Initialize);
    StartLogged("Localization.Intialize", [] { Localization::Intialize(/*forceSingle=*/false); });
    StartLogged("Timer.Initialize", Timer::Initialize);
    // Scripts start ahead of GameConfig here and in InitSubSystems4Server, but after it in
    // InitSystems. What runs at this point must therefore not read the tables.
    StartLogged("Lua.Initialize", Lua::Initialize);
    co_await RunLogged("GameConfig.Intialize", GameConfig::Intialize());

    StartLogged("Live2DMgr.Initialize", Live2DMgr::Initialize);
    StartLogged("Player.Initialize", Player::Initialize);
    StartLogged("ItemMgr.Initialize", ItemMgr::Initialize);
    co_await RunLogged("DropMgr.Initialize", DropMgr::Initialize());
    co_await RunLogged("DamageConfig.CheckAndInit", DamageConfig::CheckAndInit());
    co_await RunLogged("FeatureManage.CheckAndInit", FeatureManage::CheckAndInit());

    StartLogged("PreviewCamera.Initialize", PreviewCamera::Initialize);
    StartLogged("PreviewItemCamera.Initialize", PreviewItemCamera::Initialize);
    StartLogged("DebugEditor.Create", DebugEditor::Create);
    StartLogged("Live2DRTRenderer.Initialize", Live2DRTRenderer::Initialize);
    co_await RunLogged("NCafeManager.OnInit", NCafeManager::OnInit());

    StartLogged("ProtoRegister.Initialize", ProtoRegister::Initialize);
    StartLogged("ErrorLog.Initialize", [] { ErrorLog::Ins().Initialize(); });
}
