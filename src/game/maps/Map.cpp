/*
 * Keeps the table of all maps and the map that is current, and runs a map from the creation of its
 * component on. Initialize fills the table and binds the handlers, so it has to come before
 * lookups and events. Created then makes the component current with the row in loadingInfo, and
 * EnterGame leads over several frames to onEnter. The static getters read the current map's row
 * and have a fallback for when there is none.
 */
#include "game/maps/Map.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "game/Hooks.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/assets/PreloadAsset.h"
#include "game/assets/RecordAsset.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/TableReaders.h"
#include "game/effects/events/AnimatorEventData.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/net/ReConnection.h"
#include "game/online/ServerMap.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(Map)

Ref<Map> Map::current;
Ref<Map> Map::preMap;
std::shared_ptr<MapInfo> Map::loadingInfo;
Map::Handler Map::onLoading;
Map::Handler Map::onEnter;
Map::Handler Map::onLeave;
Map::Handler Map::onPass;
Map::Handler Map::onFailed;
Map::Handler Map::onReady;

namespace {
constexpr int TestMapId = 4;
constexpr float ScreenCheckSeconds = 0.5f;

// Both binding and releasing go through this list, so a new handler has to be entered here to take
// part in either.
constexpr std::pair<Map::Handler*, std::string_view> Handlers[] = {
    {&Map::onLoading, "Map.OnLoading"}, {&Map::onEnter, "Map.OnEnter"},   {&Map::onLeave, "Map.OnLeave"},
    {&Map::onPass, "Map.OnPass"},       {&Map::onFailed, "Map.OnFailed"}, {&Map::onReady, "Map.OnReady"}};

OrderedMap<int, std::shared_ptr<MapInfo>> allMap;

// Null without a map and also for a map that has no row yet, so the getters need one test for
// both.
const MapInfo* CurrentInfo() { return Map::current ? Map::current->info.get() : nullptr; }

bool IsOfType(std::string_view type) { return CurrentInfo() && CurrentInfo()->type == type; }

void EnsureEventSystem() {
    if (EventSystem::Current()) return;
    const auto object = Scene::New("EventSystem");
    object->Add<EventSystem>();
    object->Add<InputModule>();
}
} // namespace

void Map::Initialize() {
    allMap = FileMapBaseInfoReader::LoadFile();
    InitLuaCB();
    if (!current) return;

    // A scene name alone may fit several rows, so the prefab's file name must also equal the name
    // of the map's object. The first match wins; without one, info stays as it was.
    for (const auto& [id, row] : allMap) {
        if (row->scene == Scene::Active()->Name() && Path::StemOf(row->prefab) == current->Object()->Name()) {
            current->info = row;
            return;
        }
    }
}

void Map::InitLuaCB() {
    if (RunState::IsServer()) {
        // Clears all six handlers first, so on a server onLeave, onPass and onFailed stay empty.
        ReleaseLuaCB();
        onLoading = &ServerMap::OnLoading;
        onEnter = &ServerMap::OnEnter;
        onReady = &ServerMap::OnReady;
        return;
    }
    for (const auto& [handler, function] : Handlers) *handler = Lua::GetInPath<Handler>(function);
}

void Map::ReleaseLuaCB() {
    for (const auto& [handler, function] : Handlers) *handler = {};
}

void Map::InitSingle() {
    // A map that came through Load has its row already and has had its onLoading; only one without
    // a row gets both here.
    if (!current || current->info) return;
    current->info = Find(TestMapId);
    onLoading(current->info);
    Logger::Info("直接运行关卡");
}

std::shared_ptr<MapInfo> Map::Find(int mapId) { return allMap.Get(mapId); }

int Map::id() { return CurrentInfo() ? CurrentInfo()->id : -1; }

int Map::musicId() { return CurrentInfo() ? CurrentInfo()->music : -1; }

std::string Map::scene() { return CurrentInfo() ? CurrentInfo()->scene : ""; }

std::string Map::type() { return CurrentInfo() ? CurrentInfo()->type : ""; }

std::string Map::mapName() { return CurrentInfo() ? CurrentInfo()->name() : ""; }

bool Map::isFight() { return CurrentInfo() && CurrentInfo()->isFight(); }

bool Map::isOnline() { return CurrentInfo() && CurrentInfo()->isOnline(); }

bool Map::isMain() { return CurrentInfo() && CurrentInfo()->isMain(); }

bool Map::isStoryChapter() { return IsOfType("StoryChapter"); }

bool Map::isLogin() { return IsOfType("Login"); }

int Map::loadingId() { return loadingInfo ? loadingInfo->id : -1; }

void Map::SetDisableMusic(bool value) {
    if (value == disableMusicTemp) return;
    disableMusicTemp = value;
    // Switching off stops nothing that is playing; it only makes StartMusic pause later. Switching
    // on needs a current map with a track, as musicId is -1 without one.
    if (!value && musicId() > 0) Audio::PlayMusic(musicId());
}

void Map::OnButtonClickPhoneBack() { Lua::Call("GameManager.OnPhoneBack"); }

void Map::QuitGame() { Login::NRVQuitGame(); }

// Returns before the map is entered: the routine needs further frames to reach onEnter.
void Map::EnterGame() { Start(EnterSequence()); }

void Map::ReadyGame() { onReady(info); }

void Map::PassGame() { onPass(info); }

void Map::FailedGame() { onFailed(info); }

Routine Map::EnterSequence() {
    Utils::ClearRawImageCache();
    AnimatorEventData::ClearEventDatas();
    co_await NextFrame();

    // DecideMusic sets the flag during the load. It is used up here, so it spares the music for
    // one entry only.
    if (!std::exchange(ignoreMusic, false)) StartMusic();
    if (info && info->type == "Gacha") Preload();
    EnsureEventSystem();
    SoundManager::UnloadIdleBanks();
    co_await NextFrame();

    if (CanvasCamera::Bloom) CanvasCamera::Bloom->SetEnabled(false);
    if (!onEnter && isFight()) Logger::Error("Map {0} cannot start: there is no function Map.OnEnter.", info->id);
    onEnter(info);
}

void Map::StartMusic() {
    // Track 0 means a map without music, so what was playing fades out instead of running on.
    if (!info || info->music == 0 || disableMusicTemp)
        Audio::PauseMusic({}, MusicFadeSeconds);
    else
        Audio::PlayMusic(info->music);
}

// Loads what scripts have listed since the load began, and then what the animation events of those prefabs need.
void Map::Preload() {
    RecordAsset::SetRecordEnable(false);
    // Shared with the callback, which keeps the list alive for as long as the handler holds on to
    // it.
    const auto needed = std::make_shared<std::vector<std::string>>();
    AnimatorEventHandler::SetLoadInAwake(true);
    AnimatorEventHandler::SetCallbackPreloadPaths(
        [needed](const std::vector<std::string>& paths) { needed->insert(needed->end(), paths.begin(), paths.end()); });

    for (const std::string& path : info->preload->Get(TLoadType::Object))
        Assets::Load<Engine::Object>(path, Assets::Way::WithScene);
    Assets::Preload(info->preload->Get(TLoadType::Template));

    // The callback goes before the list is loaded, so that `needed` cannot grow while
    // Assets::Preload reads it.
    AnimatorEventHandler::SetLoadInAwake(false);
    AnimatorEventHandler::SetCallbackPreloadPaths({});
    if (!needed->empty()) Assets::Preload(*needed);
    RecordAsset::SetRecordEnable(true);
    info->preload->Clear();
}

void Map::Created() {
    // Has to come first, as the next line overwrites the old map.
    preMap = current;
    current = this;
    // Null if no load came before, as when a scene is started on its own; Initialize or InitSingle
    // can then supply the row.
    info = loadingInfo;
    AssetCache::Init();
    Hooks::calls->StartMap();
    Utils::InitScreenOrientation();
}

void Map::PhysicsStep() {
    // Without a row there is neither a screen check nor a Lua collection.
    if (!info) return;
    if (info->id >= 1) CheckScreenSize();
    Lua::GC();
}

void Map::CheckScreenSize() {
    if (Time::Real() - lastCheckTime < ScreenCheckSeconds) return;

    const bool hasChanged = PreHeight != Screen::Height() || PreWidth != Screen::Width();
    // The sizes start at -1, so the first check only records them and does not count as a change.
    if (PreHeight > 0 && PreWidth > 0 && hasChanged) Lua::Call("GM.RefreshScrennRate");
    PreHeight = Screen::Height();
    PreWidth = Screen::Width();
    lastCheckTime = Time::Real();
}

void Map::Frame() {
    Hooks::calls->StepLive2D();
    Hooks::calls->StepDeveloperTools();
    // The back action is a Lua function, so the key is ignored until Lua is up.
    if (Input::KeyDown(static_cast<int>(Key::Escape)) && Lua::IsInit()) OnButtonClickPhoneBack();
    if (Input::KeyDown(static_cast<int>(Key::Home))) Logger::Error("get key down home success");
}

void Map::LateFrame() {
    Hooks::calls->PoseLive2D();
    UNet::ReConnection::CheckReConnect();
}

void Map::Paused(bool pause) {
    // Scripts hear nothing of a pause before there is a player or once the game is quitting.
    if (!Player::me || Utils::IsApplyExitGame) return;
    if (!pause) UNet::ReConnection::LastActiveGameTime = Time::Now();
    Lua::Call("GameManager.OnApplicationPause", pause);
}
} // namespace Game
