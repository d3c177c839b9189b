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
    const Operation* operation; // null once it has finished
    double due;
    float interval;
};

std::vector<DelayedCall>& Calls() {
    static auto& calls = *new std::vector<DelayedCall>;
    return calls;
}

bool Fits(const DelayedCall& call, const Component& target, std::string_view name) {
    return call.operation && call.target.Get() == &target && (name.empty() || call.operation->name == name);
}

void RunDue() {
    auto& calls = Calls();
    double now = Time::PreciseNow();
    std::size_t known = calls.size(); // those added meanwhile wait for the next frame
    for (std::size_t i = 0; i < known; ++i) {
        if (!calls[i].operation || calls[i].due > now) continue;
        Ref<Component> target = calls[i].target;
        const Operation& operation = *calls[i].operation;
        if (calls[i].interval > 0 && target)
            calls[i].due += calls[i].interval;
        else
            calls[i].operation = nullptr;
        if (!target) continue;
        Component& component = *target;
        try {
            Invoke(operation, operation.owner->fromObject(&component), {});
        } catch (...) {
            Log::Exception("delayed call " + std::string(operation.name) + " of " + component.Describe());
        }
    }
    std::erase_if(calls, [](const DelayedCall& call) { return !call.operation || !call.target; });
}

App::Stage runDue(App::Phase::Routines, &RunDue);
} // namespace

void Component::CallLater(std::string_view name, float seconds, float interval) {
    const Operation* operation = DynamicType().FindOperation(name);
    if (!operation || operation->Least() > 0)
        throw Error(Describe() + " has no operation \"" + std::string(name) + "\" without arguments.");
    busy = true;
    Calls().push_back({this, operation, Time::PreciseNow() + seconds, interval});
}

bool Component::IsCallPending(std::string_view name) const {
    return std::ranges::any_of(Calls(), [&](const DelayedCall& call) { return Fits(call, *this, name); });
}

void Component::CancelCalls(std::string_view name) {
    for (DelayedCall& call : Calls())
        if (Fits(call, *this, name)) call.operation = nullptr;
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
