#pragma once
#include "engine/timeline/Director.h"
#include "features/story/stage/WorldState.h"
#include "features/story/timeline/TimelinePool.h"

namespace Game {
// Plays authored scenes, one at a time: prefabs with a Director on their root, whose timelines consist of the clips in
// TimelineClips.h.
//
//     Game.TimelineMgr.Ins:Play('Story/Intro.prefab', nil, function() … end)
class TimelineMgr {
  public:
    using Done = Engine::Callback<void()>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static const std::shared_ptr<TimelineMgr>& Ins();
    static int Layer(); // on which films and timelines are drawn

    std::shared_ptr<TimelinePool> pool = std::make_shared<TimelinePool>();
    Engine::Ref<Engine::Director> currentPlayableDirector; // null while nothing plays

    // Plays a prefab; a short path begins below "Timeline/". `pBeginPlay` runs right before it starts, `pEndPlay` when
    // everything is as it was before. A prefab that can't be played is logged, and ends at once.
    void Play(const std::string& path, const Done& pBeginPlay, const Done& pEndPlay);
    void Stop();

    void Reset() { Stop(); }

    void DestroyAll() {} // only for the scripts

    // Gives the first canvas below the object a camera of its own, unless it has one.
    void AddUICamera(const ObjectPtr& obj);

    int cullingMask() const { return camera.Layers(); }

    void SetCullingMask(int value) { camera.SetLayers(value); }

  private:
    void OnStoped(Engine::Ref<Engine::Director> director);

    Done onEndPlay;
    BlankedCamera camera;

    DESCRIBE_CLASS(TimelineMgr, ()) {
        MEMBERS(TimelineMgr, pool, currentPlayableDirector, Stop, Reset, DestroyAll, AddUICamera)
        d.Member("Play", &TimelineMgr::Play, Engine::Defaults(Done(), Done()));
        d.Property("Ins", &TimelineMgr::Ins);
        d.Property("Layer", &TimelineMgr::Layer);
        d.Property("cullingMask", &TimelineMgr::cullingMask, &TimelineMgr::SetCullingMask);
    }
};
} // namespace Game
