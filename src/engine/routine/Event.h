#pragma once
#include "engine/io/Log.h"
#include "engine/routine/CallDepth.h"
#include "engine/routine/Callback.h"
#include <algorithm>
#include <vector>

namespace Engine {
// The part of an Event that doesn't depend on its signature, so that it is compiled only once.
class EventBase {
  public:
    void Clear() { listeners.reset(); }

    // Returns true if there is a listener whose object still exists.
    bool Any() const;

  protected:
    void AddListener(CallbackBase listener);
    void RemoveListener(const CallbackBase& listener);

    // Shared with the raises that are under way: whoever changes the list meanwhile makes a new one.
    std::shared_ptr<std::vector<CallbackBase>> listeners;

  private:
    std::vector<CallbackBase>& ListToChange();
};

template <class Signature>
class Event;

// Calls its listeners in the order added; one that was added twice is called twice. Listeners may add and remove
// themselves and others meanwhile, which counts from the next raise on. Those whose object is destroyed are skipped,
// and an error in one is logged and doesn't keep the others from running.
template <class R, class... A>
class Event<R(A...)> : public EventBase {
  public:
    using Listener = Callback<R(A...)>;

    void Add(Listener listener) { AddListener(std::move(listener)); }

    template <class T, class F>
    void Add(T&& object, F function) {
        Add(Listener(std::forward<T>(object), std::move(function)));
    }

    // Removes one equal listener, if there is one.
    void Remove(const Listener& listener) { RemoveListener(listener); }

    template <class T, class F>
    void Remove(T&& object, F function) {
        Remove(Listener(std::forward<T>(object), std::move(function)));
    }

    // Calls the listeners and returns the last one's result.
    R operator()(A... arguments) const {
        if constexpr (std::is_void_v<R>) {
            ForEach([&](const CallbackBase& listener) { Listener::RunOf(listener, arguments...); });
        } else {
            R result{};
            ForEach([&](const CallbackBase& listener) {
                if (listener.Alive()) result = Listener::RunOf(listener, arguments...);
            });
            return result;
        }
    }

    // Returns a copy of the list, for callers that need every listener's result.
    std::vector<Listener> Listeners() const {
        std::vector<Listener> all(listeners ? listeners->size() : 0);
        for (std::size_t i = 0; i < all.size(); ++i) static_cast<CallbackBase&>(all[i]) = (*listeners)[i];
        return all;
    }

    static const struct EventAccess* EventAccessOf();

  private:
    void ForEach(auto call) const {
        if (!listeners) return;
        const CallDepth depth("an event");
        if (depth.IsExceeded()) return;

        const auto raised = listeners;
        for (const CallbackBase& listener : *raised) Log::Guard("event listener", [&] { call(listener); });
    }
};

// How code that knows types only at run time reaches an event.
struct EventAccess {
    const Type& (*listener)(); // the callback's type
    void (*add)(void* event, const void* callback);
    void (*remove)(void* event, const void* callback);
    void (*clear)(void* event);
    void (*raise)(const void* event, Call& call);
};
} // namespace Engine
