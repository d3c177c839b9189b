#include "engine/ui/EventTrigger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(EventTrigger, EventTrigger::Entry)

// The operation takes as many of the values as it has parameters.
static void Run(Component& component, std::string_view name, std::span<const Value> values) {
    const Type& type = component.DynamicType();
    if (const Operation* operation = type.FindOperation(name)) {
        auto count = std::min(values.size(), operation->parameters.size());
        Invoke(*operation, operation->owner->fromObject(&component), values.first(count));
    }
}

void RunCalls(const std::vector<AuthoredCall>& calls, std::span<const Value> values) {
    for (const AuthoredCall& call : std::vector(calls)) { // they may change the list
        if (call.argument || values.empty()) {
            call();
            continue;
        }
        std::vector<Ref<Component>> receivers{call.target.As<Component>()};
        if (auto object = call.target.As<SceneObject>()) receivers = object->Components();
        for (auto& receiver : receivers)
            if (receiver) Log::Guard(call.operation, [&] { Run(*receiver, call.operation, values); });
    }
}

void EventTrigger::Add(UiEventKind kind, Callback<void(std::shared_ptr<UiEventData>)> callback) {
    Entry& entry = entries.emplace_back();
    entry.kind = kind;
    entry.callback.Add(std::move(callback));
}

void EventTrigger::Run(UiEventKind kind, const std::shared_ptr<UiEventData>& data) {
    std::vector<Entry> present; // they may change the list, or destroy this component
    for (const Entry& entry : entries)
        if (entry.kind == kind) present.push_back(entry);
    for (const Entry& entry : present) {
        RunCalls(entry.calls, std::array{Value(data)});
        entry.callback(data);
    }
}
} // namespace Engine
