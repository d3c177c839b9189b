#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/timeline/ScenePlayer.h"
#include <memory>
#include <vector>

namespace Engine {
class CutScene;

// A row of events, which stand on the objects below it, and the object that they act on.
class CutSceneTimeline : public Component {
  public:
    Ref<SceneObject> affected;
    DESCRIBE(CutSceneTimeline, (Component), affected)
};

// Something that happens in a cut-scene. An error in a hook doesn't stop the scene.
class CutSceneEvent : public Component {
  public:
    float fireTime = -1, length = -1; // seconds; an event without a time never comes, one without a length only fires

    virtual void OnFire() {} // once, at its time

    virtual void OnProcess(float sinceFire) {} // on each update while it runs

    virtual void OnEnd() {} // its length is over

    virtual void OnStop() {} // the cut-scene is stopped

    virtual void OnUndo() {} // the cut-scene goes back before it

    Ref<CutScene> Sequence() const;
    Ref<CutSceneTimeline> Timeline() const;
    Ref<SceneObject> AffectedObject() const;                      // the timeline's, or null
    void SetAffectedObject(const Ref<SceneObject>& object) const; // for all later events of the timeline, too

  private:
    friend class CutScene;
    enum class Progress : std::uint8_t { Waiting, Running, Over } progress = Progress::Waiting;

    double End() const { return double(fireTime) + length; }
    DESCRIBE(CutSceneEvent, (Component), fireTime, length)
};

// A cut-scene of a level: timelines stand below it, events below these, each a component.
//
//     {"name": "Intro", "components": [{"type": "CutScene", "length": 6}], "children": [
//       {"name": "Boss", "components": [{"type": "CutSceneTimeline", "affected": "/Boss"}], "children": [
//         {"name": "Roar", "components": [{"type": "ZvPlayAnimator", "fireTime": 0.5, "length": 2,
//          "stateName": "roar"}]}]}]}
class CutScene : public ScenePlayer {
  public:
    void Play(); // goes on after a pause, and starts over after the end
    void Pause();
    void Stop(); // back to the start
    using Component::Stop;

    bool IsPlaying() const override { return mode == Mode::Playing; }

    float Length() const; // without an authored one, until the last event is over

    float RunningTime() const { return static_cast<float>(now); }

    void SetRunningTime(float seconds); // events between the two moments come with the next update

    float Rate() const { return rate; }

    void SetRate(float value) { rate = value; }

    std::vector<Ref<CutScene>> Children() const;

    void Update(float seconds); // by hand, unless it is stopped; 0 applies the present moment
    // Fires and runs every event on the way, or undoes those that were fired later. A time beyond the end applies all
    // the rest, and the next update ends the cut-scene.
    void SkipTo(float time);

    Event<void(Ref<CutScene>)> whenFinished;                 // at its end only
    void SetFinished(Callback<void(Ref<CutScene>)> handler); // in place of all others
    bool destroysAtEnd = false;                              // its object

  protected:
    void Advance(double seconds, double) override { Update(static_cast<float>(seconds)); }

  private:
    enum class Mode : std::uint8_t { Stopped, Playing, Paused };
    using Events = std::vector<Ref<CutSceneEvent>>;
    const std::shared_ptr<const Events>& Known(bool anew = false) const; // by time
    void MoveTo(double to);
    bool Undo(double after); // false when a hook has moved the scene itself
    template <class Hook>
    bool Run(CutSceneEvent& event, Hook hook);

    float length = -1, rate = 1;
    double now = 0;
    Mode mode = Mode::Stopped;
    bool ended = false;
    std::uint32_t moves = 0;
    mutable std::shared_ptr<const Events> events;

    DESCRIBE_CLASS(CutScene, (ScenePlayer)) {
        MEMBERS(CutScene, length, rate, destroysAtEnd, Play, Pause, Length, RunningTime, SetRunningTime, Rate, SetRate,
                Children, Update, SkipTo)
        d.Member("Stop", Overload<void()>(&CutScene::Stop));
        d.Member("whenFinished", &CutScene::whenFinished, NotSaved);
    }
};
} // namespace Engine
