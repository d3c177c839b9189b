#include "engine/ui/EventTrigger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(EventTrigger, EventTrigger::Entry)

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
