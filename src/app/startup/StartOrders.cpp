// The three orders in which the subsystems start: the client's, the room server's, and that of a scene on its own.
#include "app/devtools/build/ResAssets.h"
#include "app/devtools/gm/DebugEditor.h"
#include "app/devtools/gm/DevelopPanel.h"
#include "app/devtools/gm/ErrorLog.h"
#include "app/startup/App.h"
#include "app/startup/DataCenter.h"
#include "app/startup/MendrixLoader.h"
#include "app/startup/ProtoRegister.h"
#include "app/startup/SpriteLoader.h"
#include "app/startup/entry/NoticeNode.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/preview/PreviewCamera.h"
#include "features/preview/PreviewItemCamera.h"
#include "features/story/CartoonMgr.h"
#include "game/account/PhoneNotificaiton.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/FeatureManage.h"
#include "game/config/GameConfig.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GSetting.h"
#include "game/config/settings/Localization.h"
#include "game/effects/GameQualityManager.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/level/MultiGirlMissionManager.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/maps/Map.h"
#include "game/maps/MapLoader.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineStart.h"
#include "game/package/PackageInfo.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/Utils.h"

using Engine::NextFrame, Engine::Routine;
using Online::FightConfig;

namespace Game {
namespace {
// Runs at the head of the client's start and drops what an earlier start in the same process left
// behind, so that the loading steps after it build everything anew. After a second start,
// FeatureManage is a different instance.
void ClearEarlierRun() {
    // Listeners and timers are dropped only in the entry scene. A start from another scene keeps
    // the GlobalEvent listeners that are already registered.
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

// Each NextFrame() gives the frame back, so these steps are spread over four frames and do not
// hold up a single one.
Routine StartBasics() {
    Audio::Initialize();
    SoundManager::Initialize();
    co_await NextFrame();

    CanvasCamera::Initialize();
    BackgoundCamera::Initialize();
    // Configure runs directly before Logger in each of the three orders.
    Configure::Initialize();
    Logger::Initialize();
    co_await NextFrame();

    GSetting::Initialize();
    // The client passes true here, while a scene on its own passes false.
    Localization::Intialize(/*forceSingle=*/true);
    co_await NextFrame();

    Timer::Initialize();
    GameQualityManager::Intialize();
    co_await NextFrame();
}

// Loads one table after another: each co_await ends before the next step begins. ItemMgr follows
// GameConfig in all three orders.
Routine LoadTables() {
    co_await DataCenter::Ins().Init();

    Logger::Info("GameConfig.Initialize");
    // The routine runs on Assets::ins and is waited for here, so Assets has to exist before the
    // client's start gets this far. The server's order awaits the same routine directly.
    co_await Assets::ins->Start(GameConfig::Intialize());
    co_await NextFrame();

    Logger::Info("Live2DMgr.Initialize");
    Live2DMgr::Initialize();
    co_await NextFrame();

    Logger::Info("Player.Initialize");
    Player::Initialize();
    ItemMgr::Initialize();
    co_await NextFrame();

    // ClearEarlierRun has destroyed NpcDataMgr, DamageConfig and FeatureManage, so these checks
    // begin from nothing on a repeated start too.
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    co_await DropMgr::Initialize();
    co_await NextFrame();

    Logger::Info("FeatureManage.Initialize");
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

// Logs the name before the step runs, so after a hang or a crash the last name in the log is the
// step to look at. A plain function pointer takes a lambda only if it captures nothing; steps with
// arguments or an instance are wrapped in one.
void StartLogged(std::string_view name, void (*start)()) {
    Logger::Info(name);
    start();
}

// The routine is taken by value, so it lives in this coroutine's own frame while it is awaited and
// the caller may pass a temporary.
Routine RunLogged(std::string_view name, Routine routine) {
    Logger::Info(name);
    co_await routine;
}
} // namespace

Routine App::InitSystems() {
    ResAssets::Init();
    // Patches are read before the subsystems start, so a patched function already behaves as
    // patched during the rest of the start. The result is not used: a module without a patch does
    // not stop the client.
    MendrixLoader::InitPatchFile();
    ClearEarlierRun();

    // Each phase is awaited to its end, so the features start with the tables loaded.
    co_await StartBasics();
    co_await LoadTables();
    co_await StartFeatures();

    Lua::Initialize();
    Map::Initialize();
    co_await NextFrame();

    Logger::Info("ProtoRegister.Initialize");
    // Comes after the tables, Lua and Map, so that no message is routed by it while they are still
    // missing.
    ProtoRegister::Initialize();
    ErrorLog::Ins().Initialize();
    Logger::Info("Notification Init");
    PhoneNotificaiton::Init();
}

// The room server's order leaves out audio, localization, Live2D and the preview cameras, and it
// does not clear an earlier run.
Routine App::InitSubSystems4Server() {
    // A PackageInfo that is already there is kept; otherwise one with default values takes its
    // place.
    if (!PackageInfo::Instance) PackageInfo::Instance = std::make_shared<PackageInfo>();
    ResAssets::Init();
    Online::OnlineStart::InitOnlineConfig();
    GameQualityManager::Intialize();
    CanvasCamera::Initialize();
    co_await NextFrame();

    Configure::Initialize();
    Logger::Initialize();
    GSetting::Initialize();
    Timer::Initialize();
    Lua::Initialize();
    co_await NextFrame();

    co_await GameConfig::Intialize();
    ItemMgr::Initialize();
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    co_await DropMgr::Initialize();
    co_await FeatureManage::CheckAndInit();
    co_await NextFrame();

    Map::Initialize();
    // Only here does the debug editor depend on the GM switch; the other two orders create it each
    // time.
    if (Utils::IsEnableGM()) DebugEditor::Create();
    co_await NextFrame();

    // Set before the map is entered, so that code run from EnterGame already sees the start as
    // done.
    isInited = true;
    ProtoRegister::Initialize();
    // The map is entered last, when tables and messages are ready. Without a current map the start
    // ends here.
    if (Map::current) Map::current->EnterGame();
}
} // namespace Game

using namespace Game;
REGISTER(SpriteLoader)

void SpriteLoader::Created() {
    // Init runs on Assets::ins, so it is started from the callback and not straight after this
    // call.
    Assets::Initialize(
        nullptr, [] { Assets::ins->Start(Init()); }, /*moment=*/true);
}

// Has no NextFrame() between its steps, so only the awaited routines can give a frame back. It
// does without DataCenter, GSetting, NpcDataMgr, LevelChallenge and Map.
Routine SpriteLoader::Init() {
    StartLogged("SpriteAtlasMgr.Ins.InitAtlasRequested", [] { SpriteAtlasMgr::Ins->InitAtlasRequested(); });
    StartLogged("GameQualityManager.Intialize", GameQualityManager::Intialize);
    StartLogged("Audio.Initialize", Audio::Initialize);
    StartLogged("SoundManager.Initialize", SoundManager::Initialize);
    StartLogged("CanvasCamera.Initialize", CanvasCamera::Initialize);
    StartLogged("BackgoundCamera.Initialize", BackgoundCamera::Initialize);
    StartLogged("Configure.Initialize", Configure::Initialize);
    // The first eight names, this one included, are logged before Logger::Initialize has run.
    StartLogged("Logger.Initialize", Logger::Initialize);
    StartLogged("Localization.Intialize", [] { Localization::Intialize(/*forceSingle=*/false); });
    StartLogged("Timer.Initialize", Timer::Initialize);
    StartLogged("Lua.Initialize", Game::Lua::Initialize);
    co_await RunLogged("GameConfig.Intialize", GameConfig::Intialize());

    StartLogged("Live2DMgr.Initialize", Live2DMgr::Initialize);
    StartLogged("Player.Initialize", Player::Initialize);
    StartLogged("ItemMgr.Initialize", ItemMgr::Initialize);
    // Drops load before DamageConfig here but after it in the other two orders, so neither may
    // come to need the other.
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
