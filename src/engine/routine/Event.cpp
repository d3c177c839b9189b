/*
 * Keeps an event's listeners in a list that is copied when it is changed while shared. A raise
 * holds the list too, so adding or removing meanwhile changes a new copy, and the raise goes on
 * through the old one.
 */
#include "engine/routine/Event.h"

namespace Engine {
bool EventBase::Any() const { return listeners && std::ranges::any_of(*listeners, &CallbackBase::Alive); }

void EventBase::AddListener(CallbackBase listener) {
    if (!listener) return;

    // Before the list grows, it loses the listeners whose object is destroyed.
    auto& list = ListToChange();
    // Done only when the list is full, so an add with room left doesn't have to go through it.
    if (list.size() == list.capacity()) std::erase_if(list, [](const CallbackBase& one) { return !one.Alive(); });
    list.push_back(std::move(listener));
}

void EventBase::RemoveListener(const CallbackBase& listener) {
    if (!listeners) return;
    const auto found = std::ranges::find_if(*listeners, [&](const CallbackBase& one) { return one.Equals(listener); });
    if (found == listeners->end()) return;

    // An index, because ListToChange may replace the vector that the iterator belongs to.
    const auto index = found - listeners->begin();
    auto& list = ListToChange();
    list.erase(list.begin() + index);
}

std::vector<CallbackBase>& EventBase::ListToChange() {
    if (!listeners)
        listeners = std::make_shared<std::vector<CallbackBase>>();
    else if (listeners.use_count() > 1)
        listeners = std::make_shared<std::vector<CallbackBase>>(*listeners);
    return *listeners;
}
} // namespace Engine
