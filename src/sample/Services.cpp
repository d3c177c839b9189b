#include "sample/Services.h"
#include "combat/skills/DamageConfig.h"
#include "combat/skills/NpcDataMgr.h"
#include "audio/Audio.h"
#include "audio/SoundManager.h"
#include "config/GameConfig.h"
#include "config/settings/Configure.h"
#include "config/settings/GameSetting.h"
#include "config/settings/Localization.h"
#include "core/GameEvent.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/Timer.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"

using namespace Game;

static LangType StoredLanguage() {
    return static_cast<LangType>(Engine::Settings::GetInt("language_type", static_cast<int>(LangType::en_US)));
}

// In the order of the game's own start-up, which will replace this and starts far more.
static Engine::Routine StartAll() {
    Configure::Initialize(); // reads "config.txt"
    Logger::Initialize();    // … where its level stands
    PackageInfo::Instance->langType = StoredLanguage();
    Localization::Intialize();
    Timer::Initialize(); // its object lives through all scenes and counts in their frames
    GameSetting::Init();
    SoundManager::Initialize();
    Audio::Initialize();
    co_await GameConfig::Intialize(); // the tables of Setting/, over several frames
    co_await NpcDataMgr::CheckAndInit();
    co_await DamageConfig::CheckAndInit();
    Lua::Initialize(); // runs Preload.lua
}

bool Services::Start() {
    const Engine::RoutineHandle start = Engine::Start(StartAll());
    while (!start.Done()) Engine::App::Step(0);
    return start.State() == Engine::RoutineState::Finished;
}

// The component of each map will do this.
void Services::Update() {
    GlobalEvent::updateEvent(); // delivers what was queued
    Lua::GC();
}
