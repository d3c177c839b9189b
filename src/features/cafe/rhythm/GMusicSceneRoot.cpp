/*
 * Puts a song's dancers on their stands, lights the stage, and plays cut-scenes that borrow the
 * scene camera. OnBegin clears the former song through OnEnd, gets the dancers from the cache in
 * LoadPlayer, and starts either the dance or an opening cut-scene that leads to it. Later calls
 * such as OnUpdate and PlayActionEnd reach the dancers through ForEachShown, so they affect just
 * those switched on. PlayCutScene, WatchCG and StopCG share `currentCG` and `watcher`, which hold
 * one cut-scene at a time. Created must have saved the camera's place before a cut-scene moves it,
 * because ResetCamera puts it back there.
 */
#include "features/cafe/rhythm/GMusicSceneRoot.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"

using namespace Engine;

namespace Game {
template <class Reader>
void GMusicSceneRoot::DescribeMembers(Reader& d) {
    MEMBERS(GMusicSceneRoot, Position1, Position2, Position3, sceneCamera, colorAmbient, colorFog, OnBegin, OnEnd,
            OnComplete, OnUpdate, LoadPlayer, Destroy, PlayActionReady, PlayActionGame, PlayActionEnd, PlayAnimation,
            PlayCG, StopCG, ResetCamera)
    d.Member("players", &GMusicSceneRoot::players, NotSaved);
}

REGISTER(GMusicSceneRoot)

namespace {
constexpr int CutSceneSound = 6205;
constexpr std::size_t PlayerValues = 5; // girl, model, and three actions

} // namespace

void GMusicSceneRoot::Created() {
    if (!sceneCamera) return;
    const Node camera = sceneCamera->Object();
    initCameraRoot = camera->Parent();
    initCameraPositon = camera->LocalPosition();
    initCameraRotation = camera->LocalRotation();
}

void GMusicSceneRoot::Destroyed() {
    StopCutSceneSound();
    watcher.Stop();
    if (currentCG) AssetCache::Free(std::exchange(currentCG, {}));
}

void GMusicSceneRoot::OnBegin(const GMusicLoader::Song& cfg, const Done& onBegin) {
    if (!cfg) throw Error("There is no song to begin.");
    // This comes before the light is set, since OnEnd restores the global colours and would undo
    // it.
    OnEnd();
    SceneLight::ambient = colorAmbient;
    SceneLight::fog = {.isOn = true, .mode = FogMode::Linear, .color = colorFog, .start = 25, .end = 70};

    const auto loader = GMiniMusicMgr::Get()->loader;
    for (std::size_t i = 0; i < cfg->Players.size(); ++i) {
        const std::vector<int>& row = cfg->Players[i];
        // A row that is too short is passed over, but its number still counts: if the second of
        // three rows is short, the others stand at 1 and 3.
        if (row.size() < PlayerValues) continue;
        const Player player = LoadPlayer(row[0], row[1], row[2]);
        player->actionGame = row[2];
        // The cache key covers the girl, the model and row[2], but not the ready and end actions,
        // so a dancer kept from an earlier song has to get these anew.
        player->actionReady = row[3];
        player->actionEnd = row[4];
        player->Begin(Stand(static_cast<int>(i) + 1), loader);
    }

    if (!onBegin) {
        ResetCamera();
        PlayActionGame();
        return;
    }
    constexpr int Openings = 6;
    PlayActionReady();
    PlayCutSceneSound();
    // `onBegin` runs only if the cut-scene reaches its end. When OnEnd or another cut-scene comes
    // first, StopCG stops the watcher and the callback is dropped.
    PlayCutScene("CG_Start", "musicstart" + std::to_string(Random::Int(1, Openings + 1)), {this, [this, onBegin] {
                                                                                               ResetCamera();
                                                                                               PlayActionGame();
                                                                                               onBegin();
                                                                                           }});
}

void GMusicSceneRoot::OnEnd() {
    // This must come before the dancers are switched off: SetPaused skips hidden ones, which would
    // then keep speed 0 into the next song.
    SetPaused(false);
    StopCutSceneSound();
    GMiniMusicMgr::Get()->RestoreGlobalColor();
    StopCG();
    for (const auto& [key, player] : players)
        if (player) player->Object()->SetActive(false);
}

void GMusicSceneRoot::OnComplete() {
    PlayActionEnd();
    PlayCutSceneSound();
    PlayCutScene("CG_End", "start", {this, &GMusicSceneRoot::ResetCamera});
}

void GMusicSceneRoot::PlayCutSceneSound() {
    StopCutSceneSound();
    audioCGID = Audio::PlaySound(CutSceneSound, Object());
}

void GMusicSceneRoot::StopCutSceneSound() {
    // The id is cleared in the same step, so a second call does nothing; 0 means that no sound is
    // held.
    if (const auto id = std::exchange(audioCGID, 0)) Audio::StopSound(static_cast<Audio::PlayingId>(id));
}

// The map also keeps dancers of earlier songs. OnEnd switched those off, so the switch tells who
// belongs to the present song.
void GMusicSceneRoot::ForEachShown(auto function) const {
    for (const auto& [key, player] : players)
        if (player && player->Object()->IsSwitchedOn()) function(*player);
}

void GMusicSceneRoot::OnUpdate(float time) {
    ForEachShown([time](GMusicPlayer& player) { player.OnUpdate(time); });
}

void GMusicSceneRoot::SetPaused(bool isPaused) {
    const auto setPaused = [isPaused](const Node& object) {
        // Resuming sets the speed to 1, whatever it was before the pause.
        for (const auto& animator : object->AllBelow<Animator>()) animator->SetSpeed(isPaused ? 0.0f : 1.0f);
    };
    ForEachShown([&](const GMusicPlayer& player) { setPaused(player.Object()); });
    if (currentCG) setPaused(currentCG);
}

// Makes a dancer under the stage the first time a key is asked for, and returns the same one
// afterwards. Girl 3, model 12 and action 7 give "3_12_7". Two rows of a song with the same three
// numbers therefore share one dancer, and the later row decides where it stands.
GMusicSceneRoot::Player GMusicSceneRoot::LoadPlayer(int girlId, int modelId, int actionId) {
    if (!GMiniMusicMgr::Get()) throw Error("The music game isn't open.");
    Player& player = players[Text::Format("{0}_{1}_{2}", girlId, modelId, actionId)];
    if (player) return player;
    const Node object = Engine::Scene::New("player");
    object->SetParent(Object());
    player = object->Add<GMusicPlayer>();
    player->Init(girlId, modelId, actionId, GMiniMusicMgr::Get()->loader);
    return player;
}

GMusicSceneRoot::Node GMusicSceneRoot::Stand(int index) const {
    Node stand;
    if (index >= 1 && index <= 3)
        stand = std::array{Position1, Position2, Position3}[static_cast<std::size_t>(index - 1)];
    // The fourth and fifth stands have no fields of their own. They are looked up by name beside
    // Position3, so index 4 needs a sibling called "Pos4".
    const bool isBeside = (index == 4 || index == 5) && Position3 && Position3->Parent();
    if (isBeside) stand = Position3->Parent()->Child("Pos" + std::to_string(index));
    return stand ? stand : Object();
}

void GMusicSceneRoot::Destroy() {
    // The map is emptied before the first object goes, so a later LoadPlayer builds new dancers
    // and finds no destroyed ones.
    for (const auto& [key, player] : std::exchange(players, {}))
        if (player) Engine::Scene::Destroy(player->Object());
}

void GMusicSceneRoot::PlayActionReady() {
    ForEachShown([](GMusicPlayer& player) { player.PlayAction(player.actionReady, GMiniMusicMgr::Get()->loader); });
}

void GMusicSceneRoot::PlayActionGame() {
    ForEachShown([](GMusicPlayer& player) { player.PlayAction(player.actionGame, GMiniMusicMgr::Get()->loader); });
}

void GMusicSceneRoot::PlayActionEnd() {
    ForEachShown([](GMusicPlayer& player) { player.PlayAction(player.actionEnd, GMiniMusicMgr::Get()->loader); });
}

void GMusicSceneRoot::PlayAnimation(int girlIdx, const std::string& controller, const std::string& animation,
                                    float endTime) {
    ForEachShown([&](GMusicPlayer& player) {
        if (player.girlId != girlIdx) return;
        // An end time of 0 or less leaves the dancer's earlier limit as it is.
        if (endTime > 0) player.waitForPlayActionGame = endTime;
        player.PlayAnimation(controller, animation);
    });
}

void GMusicSceneRoot::PlayCG(const std::string& name, const std::string& animation) {
    PlayCutScene(name, animation, {this, &GMusicSceneRoot::ResetCamera});
}

void GMusicSceneRoot::PlayCutScene(const std::string& name, const std::string& animation, const Done& onEnd) {
    StopCG();
    const std::string path = Text::Format("Assets/_Game/AssetBundle/Prefabs/NCafe/MiniGame/{0}.prefab", name);
    currentCG = AssetCache::Alloc(path, AssetType::Prefab, Object()->Position(), Object()->Rotation());
    // Without a "root_cam" child the camera isn't moved, and the cut-scene plays in front of the
    // usual view.
    const Node place = currentCG ? currentCG->Child("root_cam") : Node();
    if (place && sceneCamera) {
        const Node camera = sceneCamera->Object();
        camera->SetParent(place, Keep::Local);
        camera->SetLocalPosition({});
        camera->SetLocalRotation(Rotation::FromAngles(0, 180, 0));
    }
    if (const auto animator = currentCG ? currentCG->Get<Animator>() : Ref<Animator>())
        animator->Play(animation.empty() ? "start" : animation, Animator::AnyLayer, /*start=*/0);
    watcher = Start(WatchCG(onEnd));
}

// A cut-scene without an animator is over at once.
Routine GMusicSceneRoot::WatchCG(Done onEnd) {
    const auto animator = currentCG ? currentCG->Get<Animator>() : Ref<Animator>();
    // The wait comes before the first check, so `onEnd` runs a frame later at the earliest, when
    // PlayCutScene has already stored `watcher`.
    do co_await NextFrame();
    while (animator && animator->Current().share < 1);
    StopCG();
    // The cut-scene is gone by now, so the callback may start another one without having it
    // stopped here.
    if (onEnd) onEnd();
}

void GMusicSceneRoot::StopCG() {
    watcher.Stop();
    if (!currentCG) return;
    ResetCamera(); // it must not go along
    AssetCache::Free(std::exchange(currentCG, {}));
}

void GMusicSceneRoot::ResetCamera() {
    if (!sceneCamera) return;
    const Node camera = sceneCamera->Object();
    // The saved position and rotation are relative to this parent and would put the camera
    // elsewhere under another.
    camera->SetParent(initCameraRoot, Keep::Local);
    camera->SetLocalPosition(initCameraPositon);
    camera->SetLocalRotation(initCameraRotation);
}
} // namespace Game
