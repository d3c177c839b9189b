/*
 * Lets routines go on at fixed points of the frame. A wait puts the run into a list together with
 * its innermost coroutine; the stages below take it out and resume it until its next wait. Begin
 * takes one hold on the run, which passes from list to list and is given back after the end. A run
 * that ends while its code is on the stack goes into `ended` and is cleared once it has suspended,
 * because its frame can't be destroyed before. Clearing logs its error, lets go of the frame and
 * resumes those who wait for it.
 */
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
struct RoutineQueues {
    using Waiter = RoutineRun::Waiter;

    struct Counted : Waiter {
        int frame; // the first one to go on in
    };

    struct Timed : Counted {
        double due;
        std::uint64_t order;

        // Reversed, since the standard heap keeps the largest on top. With equal due times the
        // smaller order, thus the earlier wait, comes out first.
        bool operator<(const Timed& other) const { return due != other.due ? due > other.due : order > other.order; }
    };

    struct Asking : Waiter {
        RoutineRun::Ready ready;
        // Points to the awaiter inside the coroutine's frame, so it may be asked only while the
        // run is running.
        void* awaited;
    };

    // A routine that is stopped leaves these two lists at once, the others when its turn comes.
    std::vector<Waiter> next; // went on waiting for the next frame in this one
    std::vector<Waiter> due;  // … in the last one
    std::vector<Counted> counted;
    std::vector<Timed> timed; // a heap, the earliest first
    std::vector<Asking> asking;
    std::vector<Waiter> ends;
    std::vector<RoutineRun*> ended; // while they were executing
    bool anyEnded = false;
    std::unordered_map<int, std::vector<RoutineRun*>> hosted; // by the host's id
    std::uint64_t order = 0;
    RoutineRun* current = nullptr;

    void ResumeNext() {
        constexpr std::ptrdiff_t ahead = 8; // thousands of them don't fit into the cache
        Waiter* const end = due.data() + due.size();
        // Plain pointers stay valid, as new waits go into `next` and not into this list.
        for (Waiter* waiter = due.data(); waiter != end; ++waiter) {
            if (end - waiter > ahead) __builtin_prefetch(waiter[ahead].leaf.address());
            if (!waiter->run) continue;
            // Taken out before it resumes. Otherwise Leave could find this used entry after the
            // run was stopped and had begun to wait in `counted`, for instance, and the hold would
            // be given back twice.
            current = std::exchange(waiter->run, nullptr);
            waiter->leaf.resume();
            if (anyEnded) [[unlikely]]
                ClearEnded();
        }
        current = nullptr;
        due.clear();
    }

    void AddEnded(RoutineRun* run) {
        ended.push_back(run);
        anyEnded = true;
    }

    void ClearEnded() {
        current = nullptr;
        for (std::size_t i = 0; i < ended.size(); ++i) {
            RoutineRun* run = ended[i];
            // It has resumed another run and is still on the stack; an outer call clears it later.
            if (run->executing) continue;
            // Removed before Clear, which may resume others and so change `ended`. The index steps
            // back because the next entry has moved up; at 0 it wraps round, and ++i makes it 0
            // again.
            ended.erase(ended.begin() + std::ptrdiff_t(i--));
            run->Clear();
        }
        anyEnded = !ended.empty();
    }

    bool Leave(RoutineRun* run) {
        for (auto* list : {&next, &due})
            for (Waiter& waiter : *list)
                if (waiter.run == run) {
                    // Not erased, because ResumeNext may be going through the list. The caller has
                    // to drop the hold.
                    waiter.run = nullptr;
                    return true;
                }
        return false;
    }

    // For the other lists: returns whether the routine still runs. A stopped one leaves its list here.
    static bool Runs(const Waiter& waiter) {
        if (waiter.run->state == RoutineState::Running) return true;
        waiter.run->Drop();
        return false;
    }

    void ResumeCounted() {
        // Taken out as a whole, so that those who wait again join a new list and aren't met in
        // this pass.
        for (const Counted& waiter : std::exchange(counted, {})) {
            if (!Runs(waiter)) continue;
            if (waiter.frame > Time::Frame())
                counted.push_back(waiter);
            else
                waiter.run->Resume(waiter.leaf);
        }
    }

    void ResumeTimed() {
        std::vector<Timed> early; // began to wait in this very frame
        double now = Time::PreciseNow();
        while (!timed.empty() && timed.front().due <= now) {
            std::pop_heap(timed.begin(), timed.end());
            const Timed waiter = timed.back();
            timed.pop_back();
            if (!Runs(waiter)) continue;
            // A routine that waits for Seconds(0) during this loop can be due at once, but its
            // frame is the next one. Without this check it could be resumed here over and over.
            if (waiter.frame > Time::Frame())
                early.push_back(waiter);
            else
                waiter.run->Resume(waiter.leaf);
        }
        for (const Timed& waiter : early) AddTimed(waiter);
    }

    void AddTimed(const Timed& waiter) {
        timed.push_back(waiter);
        std::push_heap(timed.begin(), timed.end());
    }

    void ResumeAsking() {
        for (const Asking& waiter : std::exchange(asking, {})) {
            if (!Runs(waiter)) continue;
            waiter.run->executing = true; // its condition may end it, but not take its memory away
            const bool ready = waiter.ready(waiter.awaited);
            waiter.run->executing = false;
            if (anyEnded) ClearEnded();
            // The condition may have stopped its own run. ClearEnded has then let go of the frame,
            // but the hold of this list is given back only here.
            if (!Runs(waiter)) continue;
            if (ready)
                waiter.run->Resume(waiter.leaf);
            else
                asking.push_back(waiter);
        }
    }

    void ResumeEnds() {
        for (const Waiter& waiter : std::exchange(ends, {}))
            if (Runs(waiter)) waiter.run->Resume(waiter.leaf);
    }
};

static RoutineQueues& queues = *new RoutineQueues; // never destroyed: routines may end after all statics
std::vector<RoutineRun::Waiter>& RoutineRun::next = queues.next;
// Waits that begin before the Routines phase of this frame go into the new `next`, so they aren't
// resumed in the frame in which they began.
static App::Stage begin(App::Phase::Begin, [] { queues.due.swap(queues.next); });
static App::Stage resume(App::Phase::Routines, [] {
    queues.ResumeNext();
    queues.ResumeCounted();
    queues.ResumeTimed();
    queues.ResumeAsking();
});
static App::Stage resumeEnds(App::Phase::EndOfFrame, [] { queues.ResumeEnds(); });

RoutineHandle Start(Routine routine) { return RoutineRun::Begin(std::move(routine), {}, {}); }

RoutineHandle RoutineRun::Begin(Routine routine, Ref<Component> host, std::string_view name) {
    auto* run = new RoutineRun;
    // Keeps the run alive if it ends in its first Resume, and frees it if Claim throws.
    RoutineHandle handle(run);
    if (!routine) {
        run->state = RoutineState::Finished;
        return handle;
    }
    Claim(routine, *run);
    run->routine = std::move(routine);
    run->name = name;
    if (host) {
        run->host = host;
        host->busy = true;
        queues.hosted[host.Id()].push_back(run);
    }
    run->Hold();
    run->Resume(run->routine.frame);
    return handle;
}

void RoutineRun::Claim(const Routine& routine, RoutineRun& run) {
    // Copies of a Routine share the frame, so a copy of a started one is refused too.
    RoutineRun*& owner = routine.frame.promise().run;
    if (owner) throw Error("This routine has been started before.");
    owner = &run;
}

void RoutineRun::Resume(std::coroutine_handle<> leaf) {
    RoutineRun* outer = std::exchange(queues.current, this);
    bool outerWas = outer && std::exchange(outer->executing, true);
    leaf.resume();
    // Comes while the outer run is still marked as executing, so that its frame isn't destroyed
    // under its running code.
    if (queues.anyEnded) queues.ClearEnded();
    if (outer) outer->executing = outerWas;
    queues.current = outer;
}

void RoutineRun::Over() {
    // A run that has come to its end waits in no list, so Clear must drop the hold itself.
    over = true;
    if (!std::exchange(ending, true)) queues.AddEnded(this);
}

void RoutineRun::End(RoutineState how) {
    if (state != RoutineState::Running) return;
    state = how;
    // A run that only waits has no code on the stack and can be cleared at once.
    if (queues.current != this && !executing) return Clear();
    if (!std::exchange(ending, true)) queues.AddEnded(this); // it runs on to its next wait
}

void RoutineRun::Clear() {
    RoutineHandle self(this);
    if (state == RoutineState::Running) {
        // Still running here means that it reached its end by itself, since End sets the state
        // first.
        std::exception_ptr error = routine.frame.promise().error;
        state = error ? RoutineState::Failed : RoutineState::Finished;
        if (error) {
            std::string place = "routine " + std::string(name) + (host ? " of " + host->Describe() : "");
            Log::Guard(place, [&] { std::rethrow_exception(error); });
        }
    }
    if (host.Id()) {
        auto found = queues.hosted.find(host.Id());
        if (found != queues.hosted.end() && std::erase(found->second, this) && found->second.empty())
            queues.hosted.erase(found);
    }
    // In the other lists the hold stays until Runs finds the run stopped.
    if (over || queues.Leave(this)) Drop();
    routine = {};
    if (!waiting) return;
    auto others = std::exchange(waiting, nullptr);
    for (const Waiter& other : *others)
        if (RoutineQueues::Runs(other)) other.run->Resume(other.leaf);
}

void RoutineRun::StopAll(const Component& host, std::string_view name) {
    auto found = queues.hosted.find(host.InstanceId());
    if (found == queues.hosted.end()) return;
    // Stopping takes runs out of the hosted list and may remove the list itself, so they are
    // gathered first, and the handles keep them alive.
    std::vector<RoutineHandle> all;
    for (RoutineRun* run : found->second)
        if (name.empty() || run->name == name) all.emplace_back(run);
    for (auto& run : all) run.Stop();
}

void RoutineRun::WaitFrames(std::coroutine_handle<> leaf, int count) {
    // Frames(3) awaited in frame 10 goes on in frame 13.
    queues.counted.push_back({{leaf, this}, Time::Frame() + count});
}

void RoutineRun::WaitSeconds(std::coroutine_handle<> leaf, float seconds) {
    // At least one frame passes, even with 0 seconds.
    queues.AddTimed({{{leaf, this}, Time::Frame() + 1}, Time::PreciseNow() + seconds, ++queues.order});
}

void RoutineRun::WaitForEndOfFrame(std::coroutine_handle<> leaf) { queues.ends.push_back({leaf, this}); }

void RoutineRun::WaitUntil(std::coroutine_handle<> leaf, Ready ready, void* awaited) {
    queues.asking.push_back({{leaf, this}, ready, awaited});
}

void RoutineRun::WaitForEnd(std::coroutine_handle<> leaf, RoutineRun& other) {
    if (&other == this) throw Error("A routine can't wait for its own end.");
    if (!other.waiting) other.waiting = std::make_unique<std::vector<Waiter>>();
    other.waiting->push_back({leaf, this});
}

RoutineHandle Component::Start(Routine routine) {
    if (!object || !object->IsActive() || IsPendingDestroy()) {
        Log::Warning("No routine can start on " + Describe() + ": it isn't active.");
        return {};
    }
    return RoutineRun::Begin(std::move(routine), this, {});
}

RoutineHandle Component::Start(std::string_view method) {
    // Checked before the method is invoked; the empty routine only brings the warning and an empty
    // handle.
    if (!object || !object->IsActive() || IsPendingDestroy()) return Start(Routine());
    Value routine = Invoke(*this, method);
    auto* begun = routine.Get<Routine>();
    if (!begun) throw Error("\"" + std::string(method) + "\" of " + Describe() + " isn't a routine.");
    // The name is the described method's, because the run keeps only a view and the caller's text
    // may be gone later.
    return RoutineRun::Begin(*begun, this, DynamicType().FindMethod(method)->name);
}

void Component::Stop(std::string_view method) { RoutineRun::StopAll(*this, method); }

void Component::StopRoutines() { RoutineRun::StopAll(*this); }
} // namespace Engine
