#pragma once
#include "engine/routine/Event.h"
#include "engine/timeline/ScenePlayer.h"
#include "engine/timeline/Timeline.h"

namespace Engine {
DEFINE_ENUM(PlayState, int, Stopped, Paused, Playing)

// Plays a timeline on the objects of a prefab, on whose root it stands.
class Director : public ScenePlayer {
  public:
    const Ref<Engine::Timeline>& Timeline() const { return timeline; }

    void SetTimeline(const Ref<Engine::Timeline>& value) { timeline = value; } // counts from the next start on

    void Play(); // from the start, or on after a pause
    void Pause();
    void Resume();
    // Everything has ended when the call returns: all graph-stop hooks first, then the notice.
    void Stop();
    using Component::Stop;

    PlayState State() const { return state; }

    bool IsPlaying() const override { return state == PlayState::Playing; }

    double Length() const { return timeline ? timeline->length : 0; }

    double Time() const { return time; }

    void SetTime(double seconds); // shown in the next frame; clips on the way don't play

    Event<void(Ref<Director>)> whenPlayed, whenPaused, whenStopped;

    void Disabled() override { Stop(); }

  protected:
    void Advance(double seconds, double) override;

  private:
    struct Part {
        std::shared_ptr<TimelineBehaviour> behaviour;
        double start;
        bool playing = false;
    };

    struct Graph { // of one run
        std::vector<Part> parts;
    };

    void Build();
    void Enter(Part& part);
    void Leave(Part& part);

    Ref<Engine::Timeline> timeline;
    PlayState state = PlayState::Stopped;
    double time = 0, shown = 0; // `shown` in the last frame
    bool moved = false;         // the time is to be shown as it is
    std::shared_ptr<Graph> graph;

    DESCRIBE_CLASS(Director, (ScenePlayer)) {
        MEMBERS(Director, timeline, Play, Pause, Resume, State, Length, Time, SetTime)
        d.Member("Stop", Overload<void()>(&Director::Stop));
        d.Member("whenPlayed", &Director::whenPlayed, NotSaved);
        d.Member("whenPaused", &Director::whenPaused, NotSaved);
        d.Member("whenStopped", &Director::whenStopped, NotSaved);
    }
};
} // namespace Engine
