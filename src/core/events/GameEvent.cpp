/*
 * Keeps a list of numbered handlers for each event key and delivers events at once, through a
 * queue or on new threads. All three ways go through Walk, which picks the handlers and differs
 * only in what it is told to do with each. Queued deliveries wait until UpdateEvent runs them.
 */
#include "core/events/GameEvent.h"
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <thread>

REGISTER(Game::GlobalEvent)

namespace Game {
void GameEvent::AddEvent(EventKey key, const GameEventHandler& handler, bool isUseOnce) {
    auto& registrations = mEventDic.GetOrAdd(key);
    if (!registrations) registrations = std::make_shared<Registrations>();
    // A handler already in the list is ignored, even if it is now registered with another
    // isUseOnce.
    if (std::ranges::find(*registrations, handler, &Registration::handler) != registrations->end()) return;

    const bool hasUseOnce = std::ranges::any_of(*registrations, &Registration::isUseOnce);
    // Numbers only rise and new entries go to the end, so each list stays sorted, as the search in
    // Walk requires. A second use-once handler of the same event is kept for good.
    registrations->push_back({++newest, handler, isUseOnce && !hasUseOnce});
}

void GameEvent::RemoveEvent(EventKey key, const GameEventHandler& handler) {
    const auto* registrations = mEventDic.Find(key);
    if (!registrations) return;
    const GameEventHandler gone = handler; // it may stand in the list itself
    const auto found = std::ranges::find(**registrations, gone, &Registration::handler);
    if (found != (*registrations)->end()) (*registrations)->erase(found);
}

void GameEvent::RemoveEvent(EventKey key) { mEventDic.Remove(key); }

void GameEvent::RemoveEvent() { mEventDic.Clear(); }

// Handlers come and go meanwhile, so each step looks for the next number, up to the newest of the beginning.
void GameEvent::Walk(EventKey key, auto&& deliver) {
    const auto* found = mEventDic.Find(key);
    if (!found) return;
    // Holding the list keeps it alive when a handler removes the whole event; the walk then
    // finishes over it.
    const std::shared_ptr<Registrations> registrations = *found;
    const std::uint64_t last = newest;

    for (std::uint64_t number = 0;;) {
        // With numbers 4, 7 and 9, and 7 just delivered, this finds 9, even if 7 or 4 has been
        // removed meanwhile.
        const auto next = std::ranges::upper_bound(*registrations, number, {}, &Registration::number);
        if (next == registrations->end() || next->number > last) return;

        // A copy, because a handler that adds another can make the vector move its elements.
        const Registration current = *next;
        number = current.number;
        deliver(current.handler);
        if (current.isUseOnce) std::erase_if(*registrations, [&](const auto& r) { return r.number == number; });
    }
}

void GameEvent::DispatchEvent(EventKey key, const EventArguments& arguments) {
    Walk(key, [&](const GameEventHandler& handler) { handler.Run(arguments); });
}

void GameEvent::DispatchAsyncEvent(EventKey key, const EventArguments& arguments) {
    // A use-once handler is used up here, when it is queued, and not when it runs.
    Walk(key, [&](const GameEventHandler& handler) { mAsyncEventList.push_back({handler, arguments}); });
}

void GameEvent::UpdateEvent() {
    // The size is taken once, so deliveries queued by these handlers wait for the next call. The
    // check for empty is needed because a handler may call ClearAll.
    for (std::size_t queued = mAsyncEventList.size(); queued > 0 && !mAsyncEventList.empty(); --queued) {
        // Taken off the queue before it runs, so a handler that throws is not called again for the
        // same delivery.
        const GameEventInfo info = std::move(mAsyncEventList.front());
        mAsyncEventList.pop_front();
        info.eventHandler(info.args);
    }
}

void GameEvent::DispatchThreadEvent(EventKey key, const Engine::Value& argument) {
    Walk(key, [&](const GameEventHandler& handler) {
        // The detached thread may outlast this call, so it owns copies of the handler and the
        // argument.
        std::thread([handler, argument] {
            Engine::Log::Guard("event handler", [&] { handler({argument}); });
        }).detach();
    });
}

void GameEvent::ClearAll() {
    mAsyncEventList.clear();
    RemoveEvent();
}

GlobalEvent& GlobalEvent::inst() {
    static auto& instance = *new GlobalEvent; // handlers may outlive everything that they'd need to end
    return instance;
}

void GlobalEvent::AddLuaEvent(eEventName name, const GameEventHandler& handler) {
    if (!handler) return Logger::Error("AddLuaEvent Failed! Invalid Handler");
    inst().AddEvent(name, handler);
}
} // namespace Game
