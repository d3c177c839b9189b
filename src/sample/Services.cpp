/*
 * Starts the sample's services in two stages and delivers their events. Each stage is a routine
 * that lists its steps in order, and RunToEnd drives it by stepping the app, so callers get a
 * plain blocking call with a bool. Start must come before StartBattle, which relies on the
 * configuration and the tables of the first stage. After that, Update belongs in each frame.
 */
#include "sample/Services.h"
#include "audio/Audio.h"
#include "audio/SoundManager.h"
#include "camera/CanvasCamera.h"
#include "combat/skills/DamageConfig.h"
#include "combat/skills/NpcDataMgr.h"
#include "config/FeatureManage.h"
#include "config/GameConfig.h"
#include "config/settings/Configure.h"
#include "config/settings/GSetting.h"
#include "config/settings/GameSetting.h"
#include "config/settings/Localization.h"
#include "core/GameEvent.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/Timer.h"
#include "effects/GameQualityManager.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "fight/drops/DropMgr.h"
#include "fight/level/LevelChallenge.h"
#include "items/catalogue/ItemMgr.h"
#include "startup/App.h"
#include "startup/maps/Map.h"

using namespace Game;

// The setting holds the number of the enumerator, so inserting a language in the middle of
// LangType would change what stored settings mean. With nothing stored, it is en_US.
static LangType StoredLanguage() {
    return static_cast<LangType>(Engine::Settings::GetInt("language_type", static_cast<int>(LangType::en_US)));
}

// In the order of the game's own start-up, which will replace this and starts far more.
// What suits the software painter, which runs no shaders: simple shadows, no post-processing, 60 frames a second.
static void ChooseQuality() {
    using Quality = GameQualityManager;
    GameSetting& settings = GameSetting::Instance();
    settings.SetGameQualitySetting(static_cast<int>(Quality::QualityLevel::Custom));
    settings.SetGameQualitySetting_Resolution(static_cast<int>(Quality::QualitySH::HD));
    settings.SetGameQualitySetting_FrameRate(static_cast<int>(Quality::QualitySH::HD));
    settings.SetGameQualitySetting_Effect(static_cast<int>(Quality::QualityEffect::HIGH));
    settings.SetGameQualitySetting_Reflection(false);
    settings.SetGameQualitySetting_Shadow(false);
    settings.SetGameQualitySetting_PostProcess(false);
}

static Engine::Routine StartAll() {
    Configure::Initialize(); // reads "config.txt"
    Logger::Initialize();    // … where its level stands
    // PackageInfo::Instance must exist by now, as it is used without a check.
    PackageInfo::Instance->langType = StoredLanguage();
    Localization::Intialize();
    Timer::Initialize(); // its object lives through all scenes and counts in their frames
    GameSetting::Init();
    ChooseQuality();
    GameQualityManager::Intialize();
    SoundManager::Initialize();
    Audio::Initialize();
    co_await GameConfig::Intialize(); // the tables of Setting/, over several frames
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    Lua::Initialize(); // runs Preload.lua
}

// Audio, SoundManager, NpcDataMgr and DamageConfig were started by StartAll already, so their
// initialisers have to bear a second call.
static Engine::Routine StartBattleServices() {
    Audio::Initialize();
    SoundManager::Initialize();
    CanvasCamera::Initialize();
    GSetting::Initialize();
    ItemMgr::Initialize();
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    co_await DropMgr::Initialize();
    co_await FeatureManage::CheckAndInit();
    LevelChallenge::Initialize();
    Map::Initialize();
    // Comes last, so that App::Start enters a map only when everything above is ready. If an
    // earlier step fails, the flag stays as it was.
    App::isInited = true;
}

// Steps of 0 seconds let the routine go on from frame to frame without moving game time. Done
// alone doesn't tell success from failure, hence the look at the state.
static bool RunToEnd(Engine::Routine routine) {
    const Engine::RoutineHandle run = Engine::Start(std::move(routine));
    while (!run.Done()) Engine::App::Step(0);
    return run.State() == Engine::RoutineState::Finished;
}

bool Services::Start() { return RunToEnd(StartAll()); }

bool Services::StartBattle() { return RunToEnd(StartBattleServices()); }

void Services::Update() { GlobalEvent::updateEvent(); }
