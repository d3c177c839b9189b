/*
 * Runs a timeline as a graph of parts, one for each behaviour that a clip yields, and calls their
 * hooks as time passes over them. Play builds a new graph, Advance enters, prepares, processes and
 * leaves the parts in each frame, and Stop takes the graph down, also when the end is reached.
 * Hooks and listeners may call back into the director. The loops therefore hold their own pointer
 * to the graph, and those of Play and Advance go on only while it is the current one.
 */
#include "engine/timeline/Director.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(Director)

template <class Hook>
static void Call(const TimelineBehaviour& behaviour, Hook hook) {
    // The typeid of the reference gives the behaviour's actual class, which labels the hook in the
    // log.
    Log::Guard(DemangledName(typeid(behaviour)), hook);
}

void Director::Build() {
    graph = std::make_shared<Graph>();
    // Without a timeline the list is empty: the run then has no parts and a length of 0.
    for (const auto& track : timeline ? timeline->tracks : std::vector<Ref<TimelineTrack>>()) {
        const Ref<SceneObject> bound = track->object.empty() ? nullptr : Object()->Child(track->object);
        // The clips of such a track are still made; their behaviours have nothing bound.
        if (!bound && !track->object.empty())
            Log::Warning(Describe() + ": there is no object \"" + track->object + "\" for a track.");
        for (const auto& clip : track->clips)
            Log::Guard(clip->Describe(), [&] {
                const auto behaviour = track->Make(*clip);
                if (!behaviour) return;
                behaviour->length = clip->length;
                behaviour->clip = clip;
                behaviour->director = this;
                behaviour->owner = Object();
                behaviour->bound = bound;
                graph->parts.push_back({behaviour, clip->start});
            });
    }
}

void Director::Play() {
    if (state == PlayState::Paused) return Resume();
    if (state == PlayState::Playing || !IsActive()) return;
    Build();
    state = PlayState::Playing;
    time = 0;
    // Before any clip, so that one starting at 0 counts as passed in the first frame even if its
    // length is 0.
    shown = -1;
    moved = true;
    Enlist();
    // A hook may stop the director or start it anew. The copy keeps the parts alive, and the
    // comparison spares the old ones further start hooks.
    const auto run = graph;
    for (Part& part : run->parts)
        if (graph == run) Call(*part.behaviour, [&] { part.behaviour->OnGraphStart(); });
    if (graph == run) whenPlayed(this);
}

void Director::Pause() {
    if (state != PlayState::Playing) return;
    state = PlayState::Paused;
    const auto run = graph;
    // Parts are left, not ended: when the director goes on, Advance enters those around the
    // present time again, with a second OnPlay.
    for (Part& part : run->parts) Leave(part);
    if (state == PlayState::Paused) whenPaused(this);
}

void Director::Resume() {
    if (state != PlayState::Paused) return;
    state = PlayState::Playing;
    Enlist(); // the clips go on in the next frame
    whenPlayed(this);
}

void Director::Stop() {
    if (state == PlayState::Stopped) return;
    state = PlayState::Stopped;
    // Taken away before the hooks run. A hook that calls Stop returns at once, and one that calls
    // Play builds a graph of its own while this loop finishes the old one.
    const auto run = std::exchange(graph, nullptr);
    for (Part& part : run->parts) Leave(part);
    for (Part& part : run->parts) Call(*part.behaviour, [&] { part.behaviour->OnGraphStop(); });
    for (Part& part : run->parts) Call(*part.behaviour, [&] { part.behaviour->OnDestroy(); });
    whenStopped(this); // may already start the next run
}

void Director::Enter(Part& part) {
    part.playing = true;
    Call(*part.behaviour, [&] { part.behaviour->OnPlay(); });
}

void Director::Leave(Part& part) {
    // The flag falls before the hook is called, so each OnPlay is answered by one OnPause, even if
    // the hook itself stops the director.
    if (std::exchange(part.playing, false)) Call(*part.behaviour, [&] { part.behaviour->OnPause(); });
}

// With `shown` at the same value, no clip start lies between the last frame and this one.
void Director::SetTime(double seconds) { time = shown = std::clamp(seconds, 0.0, Length()), moved = true; }

// The first frame shows the start itself. A clip that lies between two frames is played as well.
void Director::Advance(double seconds, double) {
    if (!std::exchange(moved, false)) time = std::min(time + seconds, Length());
    const double before = std::exchange(shown, time);
    const auto run = graph;
    // Copied so that a hook that calls SetTime changes the next frame and not the rest of this
    // one.
    const double now = time;
    const auto goesOn = [&] { return graph == run && state == PlayState::Playing; };
    const auto each = [&](auto work) {
        for (Part& part : run->parts)
            if (goesOn()) work(part, *part.behaviour);
    };
    // The end is left out: of two clips that meet at 1.0, the second one is in at that moment.
    const auto isIn = [&](const Part& part) { return part.start <= now && now < part.start + part.behaviour->length; };
    each([&](Part& part, TimelineBehaviour& behaviour) {
        // Between frames at 1.0 and 1.5, a clip from 1.1 to 1.2 is never in, but its start was
        // passed. It is entered, processed at its full length of 0.1 and left, all in this frame.
        const bool passed = part.start > before && part.start <= now;
        behaviour.localTime = std::clamp(now - part.start, 0.0, behaviour.length);
        if (!part.playing && (isIn(part) || passed)) Enter(part);
    });
    // A pass of its own, so that the playing parts are prepared before the first of them is
    // processed.
    each([&](Part& part, TimelineBehaviour& behaviour) {
        if (part.playing) Call(behaviour, [&] { behaviour.OnPrepare(); });
    });
    each([&](Part& part, TimelineBehaviour& behaviour) {
        if (part.playing) Call(behaviour, [&] { behaviour.OnProcess(); });
    });
    // Comes after processing, so that a clip whose end was reached is shown once more at its full
    // length.
    each([&](Part& part, TimelineBehaviour&) {
        if (part.playing && !isIn(part)) Leave(part);
    });
    if (goesOn() && now >= Length()) Stop();
}
} // namespace Engine
