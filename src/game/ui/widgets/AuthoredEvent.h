#pragma once
#include "engine/reflect/Type.h" // for arguments of any type
#include "engine/routine/Event.h"
#include "engine/tween/AuthoredCall.h"

namespace Game {
// An event of a widget that both a panel file and code can listen to. The authored calls run first.
//
//     {"type": "Game.LongPressButton", "onFinish": {"calls": [{"target": "/Shop", "method": "Buy"}]}}
//     button.onFinish:Add(function(count) … end)
//
// Each list of argument types is registered in AuthoredEvent.cpp.
template <class... A>
class AuthoredEvent {
  public:
    using Listener = Engine::Callback<void(A...)>;

    std::vector<Engine::AuthoredCall> calls;

    AuthoredEvent() = default;
    AuthoredEvent(AuthoredEvent&&) noexcept = default;
    AuthoredEvent& operator=(AuthoredEvent&&) noexcept = default;

    // Listeners belong to the one object that they were added to, so a copy gets the authored calls only.
    AuthoredEvent(const AuthoredEvent& other) : calls(other.calls) {}

    AuthoredEvent& operator=(const AuthoredEvent& other) {
        if (this != &other) *this = AuthoredEvent(other);
        return *this;
    }

    void Add(Listener listener) { listeners.Add(std::move(listener)); }

    void Remove(const Listener& listener) { listeners.Remove(listener); }

    // Removes the listeners that code has added; the authored calls stay.
    void Clear() { listeners.Clear(); }

    void Invoke(A... arguments) const {
        const Engine::Event<void(A...)> raised = listeners; // an authored call may destroy the widget
        if (!calls.empty()) {
            const Engine::Value values[] = {Engine::Value(arguments)..., Engine::Value()};
            Engine::RunCalls(calls, {values, sizeof...(A)});
        }
        raised(arguments...);
    }

    void operator()(A... arguments) const { Invoke(arguments...); }

  private:
    Engine::Event<void(A...)> listeners;

    DESCRIBE(AuthoredEvent, (), calls, Add, Remove, Clear, Invoke)
};
} // namespace Game
