/*
 * Runs one session of the rhythm game at a time: it loads the song and the stage, switches off the
 * scene's main camera and drives the Lua screen by name. Begin opens a session, Replay restarts
 * the stage inside it, OnEnd closes it but keeps the inactive stage for the next Begin, and
 * OnDestroy removes the stage too. curConfig doubles as the mark of an open session: Begin sets
 * it, and both closing methods set it to null.
 */
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "features/cafe/rhythm/GMusicSceneRoot.h"
#include "game/assets/Assets.h"

namespace Game {
using Engine::SceneLight;

template <class Reader>
void GMiniMusicMgr::DescribeMembers(Reader& d) {
    MEMBERS(GMiniMusicMgr, loader, sceneRoot, curConfig, LongpressInterval, IsRecord, StartPlayTime, Get, Initializa,
            Begin, Replay, OnEnd, OnDestroy, BackupGlobalColor, RestoreGlobalColor, GetComboScore, NewMusicList,
            GetAllMusic)
}

REGISTER(GMiniMusicMgr)
SCRIPT_LIMITS(GMiniMusicMgr).NotNull({"loader"});

namespace {
constexpr const char* Screen = "UI_GMiniMusic";

void CallScreen(const char* function) { Lua::Call("UI.Call", Screen, function); }

void GoToMain() { CallScreen("GotoMain"); }
} // namespace

std::shared_ptr<GMiniMusicMgr> GMiniMusicMgr::Get() {
    static const auto manager = std::make_shared<GMiniMusicMgr>();
    return manager;
}

int GMiniMusicMgr::TicksOf(float duration) {
    constexpr float MaxTicks = 100'000; // scripts set both numbers
    // Written as negations so that NaN is caught as well as zero and negative numbers; such a note
    // counts as one tick.
    if (!(duration > 0) || !(LongpressInterval > 0)) return 1;
    // The first tick falls on the note's start, hence the + 1: 0.5 s at an interval of 0.15 gives
    // 3 + 1 = 4. The cap comes before the cast, because casting a float too large for an int is
    // undefined.
    return static_cast<int>(std::min(duration / LongpressInterval, MaxTicks)) + 1;
}

void GMiniMusicMgr::Initializa() {
    if (!loader) loader = std::make_shared<GMusicLoader>();
}

bool GMiniMusicMgr::LoadStage() {
    if (sceneRoot) return true;
    const auto prefab = Assets::Load<Engine::SceneObject>(
        "Assets/_Game/AssetBundle/Prefabs/NCafe/MiniGame/GMiniMusic.prefab", Assets::Way::Temp10);
    if (!prefab) return false;
    sceneRoot = Engine::Scene::Copy(prefab)->Get<GMusicSceneRoot>();
    if (!sceneRoot) Logger::Error("【MusicGame】the stage has no GMusicSceneRoot.");
    return static_cast<bool>(sceneRoot);
}

void GMiniMusicMgr::StartStage(bool hasOpening) {
    sceneRoot->OnBegin(curConfig, hasOpening ? Done(&GoToMain) : Done());
}

void GMiniMusicMgr::Begin(int id, const Done& pBeginPlay, const Done& pEndPlay) {
    Initializa();
    loader->Initialize();
    const Song song = loader->FindSong(id);
    if (!song) return;
    // Skipped while a song is open, as the current colours may then be the stage's and would
    // overwrite the scene's.
    if (!curConfig) BackupGlobalColor();
    if (!LoadStage()) return;

    const auto camera = Engine::Camera::Main();
    // If the main camera is the stage's own, or there is none, mainCamera keeps what an earlier
    // Begin stored, so OnEnd can still switch that one on.
    if (camera && camera != sceneRoot->sceneCamera) {
        mainCamera = camera;
        mainCamera->SetEnabled(false);
    }
    onEndPlay = pEndPlay;
    sceneRoot->Object()->SetActive(true);
    song->Load();
    curConfig = song;

    const bool hasOpening = StartPlayTime <= 0;
    StartStage(hasOpening);
    if (pBeginPlay) pBeginPlay();
    Lua::Call("UI.Open", Screen, song);
    CallScreen("Begin");
    // With an opening, the stage was given GoToMain as its callback. Without one, it is called
    // here, after the screen has been opened and told to begin.
    if (!hasOpening) GoToMain();
}

void GMiniMusicMgr::Replay(int id) {
    if (!curConfig || !sceneRoot) return;
    const Song song = id == 0 ? curConfig : loader->FindSong(id);
    if (!song) return;
    // The stage is ended before it starts again. The camera, the colours and the end callback stay
    // as Begin left them.
    sceneRoot->OnEnd();
    song->Load();
    curConfig = song;
    StartStage(/*hasOpening=*/true);
    CallScreen("Begin");
}

void GMiniMusicMgr::OnEnd() {
    if (const auto camera = std::exchange(mainCamera, {})) camera->SetEnabled(true);
    curConfig = nullptr;
    // Taken out of the member before it is called, so that a further OnEnd finds it empty and
    // can't call it twice.
    const Done done = std::exchange(onEndPlay, {});
    if (sceneRoot) {
        sceneRoot->OnEnd();
        sceneRoot->Object()->SetActive(false);
    }
    backup.reset();
    if (done) done();
    Lua::Call("UI.Close", Screen);
}

// Unlike OnEnd, this drops the end callback without calling it.
void GMiniMusicMgr::OnDestroy() {
    if (sceneRoot) {
        sceneRoot->OnEnd();
        Engine::Scene::Destroy(sceneRoot->Object());
    }
    RestoreGlobalColor();
    backup.reset();
    sceneRoot = nullptr;
    mainCamera = nullptr;
    onEndPlay = {};
    curConfig = nullptr;
}

void GMiniMusicMgr::BackupGlobalColor() { backup = {SceneLight::ambient, SceneLight::fog}; }

// Keeps the backup, so it can be called repeatedly. Once the backup is reset it does nothing,
// which is why OnDestroy calls it before the reset.
void GMiniMusicMgr::RestoreGlobalColor() {
    if (!backup) return;
    SceneLight::ambient = backup->ambient;
    SceneLight::fog = backup->fog;
}

int GMiniMusicMgr::GetComboScore(int id) {
    Initializa();
    loader->Initialize();
    return loader->GetComboScore(id);
}

void GMiniMusicMgr::GetAllMusic(std::vector<Song>& list) {
    Initializa();
    loader->Initialize();
    // A list that is handed in again would otherwise hold each song twice. The entries are the
    // loader's own songs, not copies.
    list.clear();
    for (const auto& [id, song] : loader->LoadAllConfig()) list.push_back(song);
}
} // namespace Game
