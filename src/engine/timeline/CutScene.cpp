/*
 * Moves a cut-scene's time forth and back and calls the hooks of the events on the way. Update and
 * SkipTo both end in MoveTo, which first undoes what lies after the new moment, then fires and
 * ends events in order of time, and last processes those still running. Hooks may themselves play,
 * stop or skip the scene. The counter `moves` shows this: it rises with each such move, and a loop
 * that finds it changed gives up, since the newer move has already done the work.
 */
#include "engine/timeline/CutScene.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include <algorithm>

namespace Engine {
REGISTER(CutSceneTimeline, CutSceneEvent, CutScene)

Ref<CutScene> CutSceneEvent::Sequence() const { return Object()->Above<CutScene>(); }

Ref<CutSceneTimeline> CutSceneEvent::Timeline() const { return Object()->Above<CutSceneTimeline>(); }

Ref<SceneObject> CutSceneEvent::AffectedObject() const {
    const auto timeline = Timeline();
    return timeline ? timeline->affected : nullptr;
}

void CutSceneEvent::SetAffectedObject(const Ref<SceneObject>& object) const {
    if (const auto timeline = Timeline()) timeline->affected = object;
}

// The list is built once and rebuilt by Play, so events added later are missed until then. Callers
// that run hooks hold a copy of the shared pointer, because a hook that calls Play replaces the
// list under them.
const std::shared_ptr<const CutScene::Events>& CutScene::Known(bool anew) const {
    if (events && !anew) return events;
    auto found = Object()->AllBelow<CutSceneEvent>(Include::Inactive);
    // A cut-scene below this one has events of its own.
    std::erase_if(found, [&](const auto& event) { return event->fireTime < 0 || event->Sequence().Get() != this; });
    // Stable, so that events of the same time keep the order in which they were found; MoveTo
    // fires them in that order.
    std::ranges::stable_sort(found, {}, [](const auto& event) { return event->fireTime; });
    return events = std::make_shared<const Events>(std::move(found));
}

std::vector<Ref<CutScene>> CutScene::Children() const {
    auto below = Object()->AllBelow<CutScene>(Include::Inactive);
    std::erase(below, Ref<CutScene>(const_cast<CutScene*>(this)));
    return below;
}

float CutScene::Length() const {
    if (length >= 0) return length;
    double last = 0;
    // An event without a length has -1 there and would end before it fires: with a time of 3,
    // End() is 2. The larger of the two counts, here 3.
    for (const auto& event : *Known())
        if (event) last = std::max(last, std::max<double>(event->fireTime, event->End()));
    return static_cast<float>(last);
}

void CutScene::Play() {
    Known(true);
    if (std::exchange(ended, false)) {
        now = 0;
        // Raised before the hooks run, as in Stop and MoveTo, so that Run compares with the number
        // of this move.
        ++moves;
        // Known events have times from 0 on, so -1 undoes each one that was fired. If a hook moves
        // the scene meanwhile, this call leaves the mode to it.
        if (!Undo(-1)) return;
    }
    mode = Mode::Playing;
    Enlist();
}

void CutScene::Pause() {
    if (mode == Mode::Playing) mode = Mode::Paused;
}

void CutScene::Stop() {
    mode = Mode::Stopped;
    now = 0;
    ended = false;
    const auto move = ++moves;
    const auto held = Known();
    for (std::size_t i = held->size(); i-- > 0 && moves == move;) {
        const Ref<CutSceneEvent> event = (*held)[i];
        // The event is set back before its hook runs, so a hook that plays the scene again finds
        // it waiting. Events that are already over get OnStop too; those that never fired don't.
        if (event &&
            std::exchange(event->progress, CutSceneEvent::Progress::Waiting) != CutSceneEvent::Progress::Waiting)
            Run(*event, [&] { event->OnStop(); });
    }
}

// Leaves `moves` as it is, so a hook that calls this doesn't break off the move under way.
void CutScene::SetRunningTime(float seconds) { now = seconds, ended = false; }

void CutScene::SetFinished(Callback<void(Ref<CutScene>)> handler) {
    whenFinished.Clear();
    whenFinished.Add(std::move(handler));
}

// Works in a stopped scene as well, and leaves the mode alone.
void CutScene::SkipTo(float time) {
    ended = false;
    MoveTo(std::clamp(time, 0.0f, Length()));
}

void CutScene::Update(float seconds) {
    if (mode == Mode::Stopped) return;
    const Mode before = mode;
    // MoveTo raises the counter by one; a higher number afterwards means that a hook has moved the
    // scene.
    const auto move = moves + 1;
    const double end = Length();
    MoveTo(std::clamp(now + double(seconds) * rate, 0.0, end));
    // A scene that runs backwards doesn't end, even when it stands at its end.
    if (moves != move || mode != before || IsPendingDestroy() || now < end || rate < 0) return;
    // Set before the handlers are called, so that one of them can start the scene over with Play.
    mode = Mode::Stopped;
    ended = true;
    whenFinished(this);
    if (destroysAtEnd) Scene::Destroy(Object());
}

// Returns whether the scene still stands where the caller has moved it.
template <class Hook>
bool CutScene::Run(CutSceneEvent& event, Hook hook) {
    const auto move = moves;
    try {
        hook();
    } catch (...) {
        Log::Exception(event.Describe());
    }
    return moves == move && !IsPendingDestroy();
}

bool CutScene::Undo(double after) {
    const auto held = Known();
    for (std::size_t i = held->size(); i-- > 0;) { // the last one first
        const Ref<CutSceneEvent> event = (*held)[i];
        if (!event || event->progress == CutSceneEvent::Progress::Waiting) continue;
        // Going back to 0.75, an event at 1 is undone, while one from 0.5 to 1.5 that was over
        // runs again without a second OnFire.
        if (event->fireTime > after) {
            event->progress = CutSceneEvent::Progress::Waiting;
            if (!Run(*event, [&] { event->OnUndo(); })) return false;
        } else if (event->End() > after)
            event->progress = CutSceneEvent::Progress::Running;
    }
    return true;
}

void CutScene::MoveTo(double to) {
    using enum CutSceneEvent::Progress;
    now = to;
    ++moves;
    if (!Undo(to)) return;
    const auto held = Known();
    for (;;) { // firing and ending in the order of their moments
        Ref<CutSceneEvent> next;
        double moment = to;
        for (const auto& event : *held) {
            if (!event || event->progress == Over) continue;
            const bool ends = event->progress == Running;
            const double at = ends ? event->End() : event->fireTime;
            // At the same moment an end goes before a firing, so one event is finished before the
            // next takes over. `moment` starts at the target, so what is due exactly then still
            // counts.
            if (at < moment || (at == moment && (!next || (ends && next->progress == Waiting)))) {
                next = event;
                moment = at;
            }
        }
        if (!next) break;
        const bool fires = next->progress == Waiting;
        next->progress = fires && next->length > 0 ? Running : Over;
        // An event whose end has been reached is processed once at its full length before OnEnd,
        // however far the time leaps, so its last state is applied.
        if (fires) {
            if (!Run(*next, [&] { next->OnFire(); })) return;
        } else if (!Run(*next, [&] { next->OnProcess(next->length); }) || !Run(*next, [&] { next->OnEnd(); }))
            return;
    }
    for (const auto& event : *held)
        if (event && event->progress == Running &&
            !Run(*event, [&] { event->OnProcess(static_cast<float>(to - event->fireTime)); }))
            return;
}
} // namespace Engine
