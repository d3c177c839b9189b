/*
 * Carries components through their hooks and keeps the lists of those to be called in each step or
 * frame. Create, Wake, Rest and RunDestroyed test the flags and set their own before they call a
 * hook, so a hook that leads back to them doesn't run twice for one change. Wake enters a
 * component in the lists and Rest takes it out. Call logs what a hook throws, and the change goes
 * on.
 */
#include "engine/scene/Component.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(Component)

HookList HookList::step(0);
HookList HookList::frame(1);
HookList HookList::late(2);
static std::vector<Ref<Component>> toStart;

static void Call(Component& component, void (Component::*hook)(), const char* name) {
    try {
        (component.*hook)();
    } catch (...) {
        Log::Exception(std::string(name) + " of " + component.Describe());
    }
}

void HookList::Close() {
    std::erase(entries, nullptr);
    // [A, null, B] becomes [A, B] and B's slot goes from 2 to 1. A pass goes by index, so this has
    // to wait until it is over.
    for (std::size_t i = 0; i < entries.size(); ++i) entries[i]->slots[slot] = static_cast<std::int32_t>(i);
    gaps = 0;
}

void HookList::RunStarts() {
    for (std::size_t i = 0; i < toStart.size(); ++i) { // Started may add more
        Ref<Component> component = toStart[i];
        // A component switched off and on before its start is listed twice; started skips the
        // second entry. One that isn't running is dropped, and Wake lists it again.
        if (!component || !component->running || component->started || component->IsPendingDestroy()) continue;
        component->started = true;
        Call(*component, &Component::Started, "Started");
    }
    toStart.clear();
}

Component::~Component() = default;

std::string Component::Describe() const {
    std::string text = Engine::Object::Describe();
    return object ? text + " on " + object->Describe() : text;
}

bool Component::IsActive() const { return enabled && object && object->IsActive(); }

bool Component::IsPendingDestroy() const { return removed || (object && object->dying); }

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    if (!object || !object->standing) return;
    if (!value) return Rest();
    Create();
    // Created may have disabled the component again, so Wake tests enabled anew.
    Wake();
}

void Component::Create() {
    if (created || removed || ending || !object->IsActive()) return;
    created = true;
    Call(*this, &Component::Created, "Created");
}

void Component::Wake() {
    if (running || !created || !enabled || removed || ending || !object->IsActive()) return;
    running = true;
    JoinLists();
    Call(*this, &Component::Enabled, "Enabled");
}

void Component::Rest() {
    if (!running) return;
    running = false;
    Leave();
    Call(*this, &Component::Disabled, "Disabled");
}

void Component::RunDestroyed() {
    // Set first, so that the Disabled hook called by Rest can't wake the component again.
    ending = true;
    Rest();
    if (ended) return; // perhaps by its own hook
    ended = true;
    if (created) Call(*this, &Component::Destroyed, "Destroyed");
}

void Component::JoinLists() {
    if (IsPendingDestroy()) return;
    if (!started) toStart.push_back(this);
    if (hooks & StepHook) HookList::step.Add(*this);
    if (hooks & FrameHook) HookList::frame.Add(*this);
    if (hooks & LateHook) HookList::late.Add(*this);
}

void Component::Leave() {
    HookList::step.Remove(*this);
    HookList::frame.Remove(*this);
    HookList::late.Remove(*this);
}
} // namespace Engine
