/*
 * Plays one timeline prefab at a time and puts the game back in order afterwards. Play ends the
 * running timeline, loads the new one, hides the world, quiets the sound and starts the director.
 * Stop merely stops the director; the clean-up hangs on the director's whenStopped signal, which
 * calls OnStoped.
 */
#include "features/story/timeline/TimelineMgr.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "features/live2d/Live2DMgr.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/utils/Layers.h"

using namespace Engine;

REGISTER(Game::TimelineMgr)

namespace Game {
namespace {
constexpr std::string_view Folder = "Assets/_Game/AssetBundle/Timeline/";
constexpr float MusicFade = 1; // seconds
constexpr float CameraDepth = 10;
constexpr float CanvasDistance = 50;
} // namespace

const std::shared_ptr<TimelineMgr>& TimelineMgr::Ins() {
    // Allocated and never deleted, so the manager is still there while other static objects are
    // destroyed at exit.
    static const auto& one = *new std::shared_ptr(std::make_shared<TimelineMgr>());
    return one;
}

int TimelineMgr::Layer() { return Layers::MP4; }

void TimelineMgr::Play(const std::string& path, const Done& pBeginPlay, const Done& pEndPlay) {
    // Comes first, so the previous timeline's end callback has run before anything of the new one
    // is loaded.
    Stop();
    // "Test.prefab" is looked for in Folder, while a path that begins with "Assets" is taken as it
    // is.
    const std::string full = path.starts_with("Assets") ? path : std::string(Folder) + path;
    const ObjectPtr scene = AssetCache::Alloc(full, AssetType::Object);
    const auto director = scene ? scene->Get<Director>() : nullptr;
    if (!director) {
        Logger::Error("can not play timeline: {0}", full);
        AssetCache::Free(scene);
        if (pEndPlay) pEndPlay();
        return;
    }

    AddUICamera(scene);
    camera.Blank();
    Audio::StopAllSound(/*isContainBGM=*/false);
    Audio::PauseMusic(/*owner=*/nullptr, MusicFade);
    Live2DMgr::SetOpenRenderTexture(false); // the timeline draws girls on its own layers
    scene->SetParent(nullptr);

    currentPlayableDirector = director;
    // A cached prefab may bring back the same director; removing first keeps it at one call per
    // stop.
    director->whenStopped.Remove(Ins(), &TimelineMgr::OnStoped);
    director->whenStopped.Add(Ins(), &TimelineMgr::OnStoped);
    onEndPlay = pEndPlay;
    if (pBeginPlay) pBeginPlay();
    Time::SetScale(1);
    director->Play();
}

void TimelineMgr::Stop() {
    if (currentPlayableDirector) currentPlayableDirector->Stop();
}

// Runs within the director's own stop, also when its object is destroyed.
void TimelineMgr::OnStoped(Ref<Director> director) {
    if (currentPlayableDirector != director) return;
    // Cleared before the clean-up, so a Stop during it does nothing.
    currentPlayableDirector = nullptr;
    Audio::StopAllSound(/*isContainBGM=*/false);
    Audio::DestroyMusic(director->Object());
    pool->Reset();
    AssetCache::Free(director->Object());
    Time::SetScale(1);
    camera.Restore();
    Audio::ResumeMusic(/*owner=*/nullptr, MusicFade);
    // Emptied before the call, because the callback may itself call Play, which stores a new one.
    if (const Done ended = std::exchange(onEndPlay, {})) ended();
}

void TimelineMgr::AddUICamera(const ObjectPtr& obj) {
    const auto canvas = obj->Below<Canvas>();
    if (!canvas || canvas->Mode() == CanvasMode::Camera) return;
    // Beside the canvas: that follows its camera.
    const ObjectPtr eye = Scene::New("Camera", canvas->Object()->Parent());
    // The camera's step back equals the plane distance set below, so the two cancel out.
    eye->SetLocalPosition({0, 0, -CanvasDistance});
    const auto added = eye->Add<Camera>();
    added->clearing = Clearing::Depth;
    added->isParallel = true;
    added->halfHeight = 5;
    added->depth = CameraDepth;
    canvas->SetPlaneDistance(CanvasDistance);
    canvas->SetCamera(added);
    canvas->SetMode(CanvasMode::Camera);
}
} // namespace Game
