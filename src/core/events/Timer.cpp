/*
 * Runs delayed calls from one list on a component that is kept across scenes, and steers the speed
 * of the game clock. Schedule gives a timer the next id and a due time on its own clock and
 * appends it, so the list stays sorted by id, which Find's binary search needs. Frame goes through
 * the list and runs what is due, while PhysicsStep moves the speed along a curve that SetTimeScale
 * has left. Before Initialize, adding a timer logs an error and gives 0, and deleting one does
 * nothing.
 */
#include "core/events/Timer.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/routine/CallDepth.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include <algorithm>

REGISTER(Game::Timer)

using Engine::Time;

namespace Game {
Engine::Ref<Timer> Timer::ins;
bool Timer::DontUpdateScale = false;

void Timer::Initialize() {
    if (ins) return;
    const auto proxy = Engine::Scene::New("TimerProxy");
    ins = proxy->Add<Timer>();
    Engine::Scene::Survive(proxy);
}

static float Clock(bool isReal) { return isReal ? Time::Real() : Time::Now(); }

std::uint32_t Timer::Schedule(float delay, Info info) {
    if (!ins) {
        Logger::Error("XTimer.Add must NOT be called before XTimer.Init");
        return 0;
    }
    info.id = ins->allocId++;
    info.next = Clock(info.bUseRealtime) + delay;
    ins->lstTimers.push_back(std::move(info));
    return ins->lstTimers.back().id;
}

std::uint32_t Timer::Add(float delay, const Proc& proc, bool bUseRealtime, bool dontDestroyOnLoad) {
    if (ins && delay <= 0) {
        // A callback that adds itself again without a delay would recurse without end; past the
        // depth limit the call is left out.
        const Engine::CallDepth depth("a timer without a delay");
        if (!depth.IsExceeded()) proc();
        return 0;
    }
    return Add(delay, 0.0f, proc, bUseRealtime, dontDestroyOnLoad);
}

std::uint32_t Timer::Add(float delay, float loop, const Proc& proc, bool bUseRealtime, bool dontDestroyOnLoad) {
    return Schedule(delay,
                    {.loop = loop, .bUseRealtime = bUseRealtime, .dontDestroyOnLoad = dontDestroyOnLoad, .proc = proc});
}

std::uint32_t Timer::Add(float gap, const Proc& proc, float loopTime, bool bUseRealtime, bool dontDestroyOnLoad) {
    // The callback needs its own timer's id before there is one. Nothing is scheduled between this
    // line and the Add below, so that timer gets just this id.
    const std::uint32_t id = ins ? ins->allocId : 0;
    const auto count = [proc, id, left = loopTime]() mutable {
        // With a count of 3, `left` is 3, 2 and 1 at the three calls; the fourth time it is 0 and
        // the timer is deleted, one gap after the last call.
        const bool isDue = left > 0;
        --left; // before the call, which may throw
        if (isDue)
            proc();
        else
            Delete(id);
    };
    return Add(gap, gap, Proc(count), bUseRealtime, dontDestroyOnLoad);
}

// The pointer holds until the list next changes.
Timer::Info* Timer::Find(std::uint32_t id) {
    const auto found = std::ranges::lower_bound(lstTimers, id, {}, &Info::id);
    return found != lstTimers.end() && found->id == id ? &*found : nullptr;
}

void Timer::Remove(std::uint32_t id) {
    Info* info = Find(id);
    if (!info) return;
    const Proc ending = std::move(info->proc); // what it holds may use the timers when it ends
    lstTimers.erase(lstTimers.begin() + (info - lstTimers.data()));
}

void Timer::Delete(std::uint32_t id) {
    if (ins) ins->Remove(id);
}

void Timer::ForceEnd(std::uint32_t id, bool bComplete) {
    const Info* info = ins ? ins->Find(id) : nullptr;
    if (!info) return;

    // A copy, because Delete takes the entry that `info` points to out of the list.
    const Proc last = info->proc;
    Delete(id); // first, so that a callback that ends its own timer runs once more, and not for ever
    if (bComplete) last();
}

void Timer::Drop(bool all) {
    std::vector<Info> dropped, kept;
    for (Info& info : lstTimers) {
        if (info.dontDestroyOnLoad && !all)
            kept.push_back(std::move(info));
        else
            dropped.push_back(std::move(info));
    }
    // Both parts keep their order, so the list is still sorted by id. The dropped callbacks end
    // with this method, when the list is whole again.
    lstTimers = std::move(kept);
    // Nobody else would bring the speed back.
    if (std::ranges::any_of(dropped, &Info::restoresScale)) Time::SetScale(1);
}

void Timer::ClearAll() {
    if (ins) ins->Drop(true);
}

// Slow motion ends with its map, too.
void Timer::OnDestroy() {
    if (!ins) return;
    ins->Drop(false);
    ins->timeScaleCurve.reset();
    DontUpdateScale = false;
    // Also ends a lasting speed, for which there is neither a timer nor a curve.
    Time::SetScale(1);
}

// From the last to the first. The calls may add and remove timers: new ones wait for the next frame, and none comes
// twice.
void Timer::Frame() {
    const float now = Time::Now(), real = Time::Real();
    // Falls to the id of the timer last looked at. Removals shift entries down: if timer 3 of 1,
    // 2, 3, 4 deletes timer 1, the next index holds 3 again, which is skipped, and then comes 2.
    std::uint32_t id = allocId;
    for (std::size_t i = lstTimers.size(); i-- > 0;) {
        if (i >= lstTimers.size() || lstTimers[i].id >= id) continue;
        Info& due = lstTimers[i];
        id = due.id;
        if (due.next > (due.bUseRealtime ? real : now)) continue;
        const Proc running = due.proc; // outlives a timer that ends itself
        Engine::Log::Guard("timer", [&] { running.Run(); });
        // Looked up anew, since the callback may have moved or removed the entry; the old place is
        // tried before the search.
        Info* info = i < lstTimers.size() && lstTimers[i].id == id ? &lstTimers[i] : Find(id);
        if (info && info->loop > 0 && running.Alive()) {
            // Due at 1 with a loop of 0.5 but called at 1.25, it is next due at 1.5, not 1.75.
            info->next += info->loop; // keeps its phase, also when it is late
        } else {
            Remove(id);
        }
    }
}

float Timer::GetTimeScale() { return Time::Scale(); }

void Timer::SetTimeScale(float _timeScale, float _recoverTime, bool bLerp, float _ChangeTimeRatio, bool IsUseRealTime) {
    DontUpdateScale = true;
    if (_recoverTime < 0) {
        const float current = Time::Scale();
        // At speed 0.5, asking for 2 with a negative time gives 1. From a speed above 1, a request
        // of 1 or more passes both returns and is set below.
        if (_timeScale < 1 || current == 1) return Time::SetScale(_timeScale);
        if (current < 1) return Time::SetScale(1);
    }
    if (!bLerp || _recoverTime <= 0) {
        Time::SetScale(_timeScale);
        if (_recoverTime > 0)
            Schedule(_recoverTime,
                     {.bUseRealtime = IsUseRealTime, .restoresScale = true, .proc = [] { SetTimeScale(1); }});
    } else if (ins) {
        // Points are time and speed: 0.3 over 2.5 s with a ratio of 0.2 gives (0, 1), (0.5, 0.3),
        // (2.5, 1). A ratio of 0 would put two points at time 0, so that curve starts at the slow
        // speed.
        ins->timeScaleCurve =
            _ChangeTimeRatio != 0
                ? Engine::Curve::Smooth({{0, 1}, {_recoverTime * _ChangeTimeRatio, _timeScale}, {_recoverTime, 1}})
                : Engine::Curve::Smooth({{0, _timeScale}, {_recoverTime, 1}});
        ins->elapesTime = 0;
        ins->IsUseRealTime_ = IsUseRealTime;
    }
}

void Timer::PhysicsStep() {
    if (DontUpdateScale || !timeScaleCurve) return;
    // On real time a step counts for more the slower the game runs: 0.02 s at speed 0.5 is 0.04 s.
    // The lower bound keeps the divisor away from 0.
    elapesTime += IsUseRealTime_ ? Time::StepLength() / std::max(Time::Scale(), 0.015f) : Time::StepLength();
    Time::SetScale(std::max(timeScaleCurve->At(elapesTime), 0.01f));
    if (elapesTime < timeScaleCurve->LastTime()) return;
    Time::SetScale(1);
    IsUseRealTime_ = false;
    timeScaleCurve.reset();
}
} // namespace Game
