/*
 * Connects actions to the machine that runs them, and lets data write an event as a bare string.
 * Sending and looking up the object are passed on to the machine; without one they do nothing or
 * give null.
 */
#include "engine/machine/Action.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(MachineEvent, EventTarget, Action)

// Data and tools see an event as its name.
static const Json::Form eventForm{[](const Type&, const void* event, Json::LeaveOut) {
                                      return Json::Node(static_cast<const MachineEvent*>(event)->name);
                                  },
                                  [](const Json::Node& node, const Type&, void* event) {
                                      static_cast<MachineEvent*>(event)->name = node.As<std::string>();
                                  }};
// Only the call matters: it sets the form during static initialization, and the variable is there
// to make it run.
[[maybe_unused]] static const bool hasForm = Json::SetForm(typeid(MachineEvent), eventForm);

void Action::Finish() {
    // An idle action stays idle, so finishing it before its state is entered leaves no mark.
    if (progress == Progress::Running) progress = Progress::Finished;
}

void Action::Send(std::string_view event) {
    if (machine) machine->Send(event);
}

void Action::Send(const EventTarget& target, std::string_view event) {
    if (machine) machine->Send(target, event);
}

std::shared_ptr<const DelayedEvent> Action::SendLater(std::string_view event, float seconds,
                                                      const EventTarget& target) {
    return machine ? machine->SendLater(event, seconds, target) : nullptr;
}

Ref<SceneObject> Action::Object() const { return machine ? machine->Object() : nullptr; }

Ref<SceneObject> Action::ObjectOr(const Bindable<Ref<SceneObject>>& given) const {
    // A parameter that is set to null gives null, not the machine's own object.
    return given.IsSet() ? given.Get() : Object();
}

std::string Action::Describe() const {
    std::string text = ::Engine::Object::Describe();
    if (state) text += " in " + state->Describe();
    return machine ? text + " of " + machine->Describe() : text;
}
} // namespace Engine
