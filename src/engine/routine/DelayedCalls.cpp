// Calls of a component's method by name, after some seconds of game time.
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include <algorithm>

namespace Engine {
namespace {
struct DelayedCall {
    Ref<Component> target;
    const Method* method; // null once it has finished
    double due;
    float interval;
};

// Allocated on first use and never freed, so the list still exists while statics are being
// destroyed.
std::vector<DelayedCall>& Calls() {
    static auto& calls = *new std::vector<DelayedCall>;
    return calls;
}

// An empty name matches every unfinished call of the component.
bool Fits(const DelayedCall& call, const Component& target, std::string_view name) {
    return call.method && call.target.Get() == &target && (name.empty() || call.method->name == name);
}

void RunDue() {
    auto& calls = Calls();
    double now = Time::PreciseNow();
    std::size_t known = calls.size(); // those added meanwhile wait for the next frame
    for (std::size_t i = 0; i < known; ++i) {
        if (!calls[i].method || calls[i].due > now) continue;
        // Copied out first: the method may add calls, which can move the whole vector. The loop
        // goes by index for the same reason.
        Ref<Component> target = calls[i].target;
        const Method& method = *calls[i].method;
        // Settled before the method runs, so that it can cancel its own repetition, and a single
        // call is no longer pending while it runs. The interval counts from the old due time: due
        // at 2.0 with an interval of 0.5 and run at 2.1, it is next due at 2.5. Each pass runs it
        // at most once, even if several intervals have gone by.
        if (calls[i].interval > 0 && target)
            calls[i].due += calls[i].interval;
        else
            calls[i].method = nullptr;
        if (!target) continue;
        Component& component = *target;
        try {
            Invoke(method, method.owner->fromObject(&component), {});
        } catch (...) {
            Log::Exception("delayed call " + std::string(method.name) + " of " + component.Describe());
        }
    }
    // Finished and cancelled calls are only marked until here, since erasing one sooner would
    // shift the indices of the loop.
    std::erase_if(calls, [](const DelayedCall& call) { return !call.method || !call.target; });
}

App::Stage runDue(App::Phase::DelayedCalls, &RunDue);
} // namespace

void Component::CallLater(std::string_view name, float seconds, float interval) {
    // Looked up now, so that a wrong name throws at the caller and not when the call is due.
    const Method* method = DynamicType().FindMethod(name);
    if (!method || method->MinArguments() > 0)
        throw Error(Describe() + " has no method \"" + std::string(name) + "\" without arguments.");
    // Without this, StopEverything would return before it cancels the call.
    busy = true;
    Calls().push_back({this, method, Time::PreciseNow() + seconds, interval});
}

bool Component::IsCallPending(std::string_view name) const {
    return std::ranges::any_of(Calls(), [&](const DelayedCall& call) { return Fits(call, *this, name); });
}

// Only marks them, because a method that RunDue is just calling may come here.
void Component::CancelCalls(std::string_view name) {
    for (DelayedCall& call : Calls())
        if (Fits(call, *this, name)) call.method = nullptr;
}

void Component::StopEverything() {
    if (!busy) return;
    StopRoutines();
    CancelCalls();
}

void SceneObject::StopEverything() {
    for (auto& component : Components()) // whoever waits for the end of a routine goes on at once
        if (component) component->StopEverything();
}
} // namespace Engine
