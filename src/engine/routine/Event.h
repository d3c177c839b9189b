#pragma once
#include "engine/io/Log.h"
#include "engine/routine/Callback.h"
#include <algorithm>
#include <vector>

namespace Engine {
template <class Signature>
class Event;

// Calls its listeners in the order added; one that was added twice is called twice. Listeners may add and remove
// themselves and others meanwhile, which counts from the next raise on. Those whose object is destroyed are skipped,
// and an error in one is logged and doesn't keep the others from running.
template <class R, class... A>
class Event<R(A...)> {
  public:
    using Listener = Callback<R(A...)>;

    void Add(Listener listener) {
        if (!listener) return;
        auto& own = Own();
        if (own.size() == own.capacity()) // before the list grows, it loses those whose object has ended
            std::erase_if(own, [](const Listener& one) { return !one.Alive(); });
        own.push_back(std::move(listener));
    }

    template <class T, class F>
    void Add(T&& object, F function) {
        Add(Listener(std::forward<T>(object), std::move(function)));
    }

    void Remove(const Listener& listener) { // one equal entry; none does nothing
        if (!listeners) return;
        auto found = std::ranges::find(*listeners, listener);
        if (found == listeners->end()) return;
        auto index = found - listeners->begin();
        Own().erase(Own().begin() + index);
    }

    template <class T, class F>
    void Remove(T&& object, F function) {
        Remove(Listener(std::forward<T>(object), std::move(function)));
    }

    void Clear() { listeners.reset(); }

    bool Any() const { return listeners && std::ranges::any_of(*listeners, &Listener::Alive); }

    // Answers what the last listener answered.
    R operator()(A... arguments) const {
        auto raised = listeners; // a fixed copy: whoever changes the list meanwhile makes a new one
        if constexpr (std::is_void_v<R>) {
            if (raised)
                for (const Listener& listener : *raised)
                    Log::Guard("event listener", [&] { listener.Run(arguments...); });
        } else {
            R answer{};
            if (raised)
                for (const Listener& listener : *raised)
                    if (listener.Alive()) Log::Guard("event listener", [&] { answer = listener.Run(arguments...); });
            return answer;
        }
    }

    // For callers that need every answer.
    std::vector<Listener> Listeners() const { return listeners ? *listeners : std::vector<Listener>(); }

    static const struct EventAccess* EventAccessOf();

  private:
    std::vector<Listener>& Own() {
        if (!listeners)
            listeners = std::make_shared<std::vector<Listener>>();
        else if (listeners.use_count() > 1)
            listeners = std::make_shared<std::vector<Listener>>(*listeners);
        return *listeners;
    }

    std::shared_ptr<std::vector<Listener>> listeners;
};

// Events seen from code that works by type.
struct EventAccess {
    const Type& (*listener)(); // the callback's type
    void (*add)(void* event, const void* callback);
    void (*remove)(void* event, const void* callback);
    void (*clear)(void* event);
    void (*raise)(const void* event, Call& call);
};
} // namespace Engine
