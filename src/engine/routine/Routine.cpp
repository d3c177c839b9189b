#include "engine/routine/Routine.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include <algorithm>
#include <unordered_map>

namespace Engine {
using Runs = std::vector<std::shared_ptr<RoutineRun>>;

struct RoutineQueues {
    Runs frames, ends, asking;
    Runs timed;                           // a heap, the earliest first
    std::unordered_map<int, Runs> hosted; // by the host's id
    std::uint64_t order = 0;

    static bool Later(const std::shared_ptr<RoutineRun>& a, const std::shared_ptr<RoutineRun>& b) {
        return a->due != b->due ? a->due > b->due : a->order > b->order;
    }

    void ResumeFrames() {
        int now = Time::Frame();
        Runs due = std::exchange(frames, {});
        for (auto& run : due) {
            if (run->state != RoutineState::Running) continue;
            if (run->frame > now)
                frames.push_back(std::move(run));
            else
                run->Resume();
        }
        due.clear();
        if (frames.empty()) frames.swap(due); // keeps the room
    }

    void ResumeTimed() {
        Runs early; // began to wait in this very frame
        double now = Time::PreciseNow();
        while (!timed.empty() && timed.front()->due <= now) {
            std::ranges::pop_heap(timed, Later);
            auto run = std::move(timed.back());
            timed.pop_back();
            if (run->state != RoutineState::Running) continue;
            if (run->frame > Time::Frame())
                early.push_back(std::move(run));
            else
                run->Resume();
        }
        for (auto& run : early) AddTimed(std::move(run));
    }

    void AddTimed(std::shared_ptr<RoutineRun> run) {
        timed.push_back(std::move(run));
        std::ranges::push_heap(timed, Later);
    }

    void ResumeAsking() {
        for (auto& run : std::exchange(asking, {})) {
            if (run->state != RoutineState::Running) continue;
            bool ready = false, asked = Log::Guard("a routine's condition", [&] { ready = run->ready(run->awaited); });
            if (!asked)
                run->End(RoutineState::Failed);
            else if (ready)
                run->Resume();
            else
                asking.push_back(std::move(run));
        }
    }

    void ResumeEnds() {
        for (auto& run : std::exchange(ends, {}))
            if (run->state == RoutineState::Running) run->Resume();
    }
};

static RoutineQueues& Queues() {
    static RoutineQueues& queues = *new RoutineQueues; // routines may end after all statics
    return queues;
}
static App::Stage resume(App::Phase::Routines, [] {
    Queues().ResumeFrames();
    Queues().ResumeTimed();
    Queues().ResumeAsking();
});
static App::Stage resumeEnds(App::Phase::EndOfFrame, [] { Queues().ResumeEnds(); });

RoutineState RoutineHandle::State() const { return run ? run->state : RoutineState::None; }
void RoutineHandle::Stop() {
    if (run) run->Stop();
}

RoutineHandle Start(Routine routine) { return RoutineHandle(RoutineRun::Begin(std::move(routine), {}, {})); }

std::shared_ptr<RoutineRun> RoutineRun::Begin(Routine routine, Ref<Component> host, std::string_view name) {
    auto run = std::make_shared<RoutineRun>();
    if (!routine) {
        run->state = RoutineState::Finished;
        return run;
    }
    if (routine.frame.promise().run) throw Error("This routine has been started before.");
    routine.frame.promise().run = run.get();
    run->leaf = routine.frame;
    run->routine = std::move(routine);
    run->name = name;
    if (host) {
        run->host = host;
        host->busy = true;
        Queues().hosted[host.Id()].push_back(run);
    }
    run->Resume();
    return run;
}

void RoutineRun::Resume() noexcept {
    auto self = shared_from_this(); // it may end and be forgotten on the way
    executing = true;
    std::exchange(leaf, nullptr).resume();
    executing = false;
    if (state != RoutineState::Running) {
        routine = {}; // stopped by itself: it ran on to its next wait
        return;
    }
    if (!routine.frame.done()) return;
    std::exception_ptr error = routine.frame.promise().error;
    if (error)
        Log::Guard("routine " + name + (host ? " of " + host->Describe() : ""), [&] { std::rethrow_exception(error); });
    End(error ? RoutineState::Failed : RoutineState::Finished);
}

void RoutineRun::End(RoutineState how) {
    if (state != RoutineState::Running) return;
    auto self = shared_from_this();
    state = how;
    if (host.Id()) {
        auto& hosted = Queues().hosted;
        auto found = hosted.find(host.Id());
        if (found != hosted.end() && std::erase(found->second, self) && found->second.empty()) hosted.erase(found);
    }
    if (!executing) routine = {};
    for (auto& other : std::exchange(waiting, {}))
        if (other->state == RoutineState::Running) other->Resume();
}

void RoutineRun::Stop() { End(RoutineState::Stopped); }

void RoutineRun::StopAll(const Component& host, std::string_view name) {
    auto found = Queues().hosted.find(host.InstanceId());
    if (found == Queues().hosted.end()) return;
    for (auto& run : Runs(found->second))
        if (name.empty() || run->name == name) run->Stop();
}

void RoutineRun::WaitFrames(std::coroutine_handle<> l, int count) {
    leaf = l;
    frame = Time::Frame() + count;
    Queues().frames.push_back(shared_from_this());
}

void RoutineRun::WaitSeconds(std::coroutine_handle<> l, float seconds) {
    leaf = l;
    frame = Time::Frame() + 1;
    due = Time::PreciseNow() + seconds;
    order = ++Queues().order;
    Queues().AddTimed(shared_from_this());
}

void RoutineRun::WaitForEndOfFrame(std::coroutine_handle<> l) {
    leaf = l;
    Queues().ends.push_back(shared_from_this());
}

void RoutineRun::WaitUntil(std::coroutine_handle<> l, Ready question, void* about) {
    leaf = l;
    ready = question;
    awaited = about;
    Queues().asking.push_back(shared_from_this());
}

void RoutineRun::WaitForEnd(std::coroutine_handle<> l, RoutineRun& other) {
    leaf = l;
    other.waiting.push_back(shared_from_this());
}

RoutineHandle Component::Start(Routine routine) {
    if (!object || !object->IsActive() || dying) {
        Log::Warning("No routine can start on " + Describe() + ": it isn't active.");
        return {};
    }
    return RoutineHandle(RoutineRun::Begin(std::move(routine), this, {}));
}

RoutineHandle Component::Start(std::string_view operation) {
    if (!object || !object->IsActive() || dying) return Start(Routine());
    Value routine = Invoke(*this, operation);
    auto* begun = routine.Get<Routine>();
    if (!begun) throw Error("\"" + std::string(operation) + "\" of " + Describe() + " isn't a routine.");
    return RoutineHandle(RoutineRun::Begin(*begun, this, operation));
}

void Component::Stop(std::string_view operation) { RoutineRun::StopAll(*this, operation); }
void Component::StopRoutines() { RoutineRun::StopAll(*this); }
} // namespace Engine
