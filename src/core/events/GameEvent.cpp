#include "core/events/GameEvent.h"
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include <thread>

REGISTER(Game::GlobalEvent)

namespace Game {
void GameEvent::AddEvent(EventKey key, const GameEventHandler& handler, bool isUseOnce) {
    auto& handlers = mEventDic.GetOrAdd(key);
    if (!handlers) handlers = std::make_shared<Handlers>();
    if (std::ranges::find(*handlers, handler) != handlers->end()) return;
    handlers->push_back(handler);
    if (isUseOnce && !mUseOnceEventDic.ContainsKey(key)) mUseOnceEventDic.Add(key, handler);
}

void GameEvent::RemoveEvent(EventKey key, const GameEventHandler& handler) {
    const GameEventHandler gone = handler; // it may stand in the list itself
    if (const auto* handlers = mEventDic.Find(key)) {
        const auto found = std::ranges::find(**handlers, gone);
        if (found != (*handlers)->end()) {
            if (walks) removed.push_back(std::move(*found));
            (*handlers)->erase(found);
        }
    }
    if (const auto* once = mUseOnceEventDic.Find(key); once && *once == gone) mUseOnceEventDic.Remove(key);
}

void GameEvent::RemoveEvent(EventKey key) {
    mEventDic.Remove(key);
    mUseOnceEventDic.Remove(key);
}

void GameEvent::RemoveEvent() {
    mEventDic.Clear();
    mUseOnceEventDic.Clear();
}

// Returns where a walk goes on behind a handler that stood at `place`. It may have removed itself, or others before it.
static std::size_t PlaceAfter(const GameEventHandler& handler, std::size_t place,
                              const std::vector<GameEventHandler>& handlers) {
    const std::size_t end = std::min(place + 1, handlers.size());
    for (std::size_t i = end; i-- > 0;)
        if (handlers[i] == handler) return i + 1;
    return std::min(place, handlers.size());
}

// By position over the living list.
void GameEvent::Walk(EventKey key, auto&& deliver) {
    const auto* found = mEventDic.Find(key);
    if (!found) return;
    const std::shared_ptr<Handlers> handlers = *found;

    struct Under {
        GameEvent& bus;

        explicit Under(GameEvent& b) : bus(b) { ++bus.walks; }

        ~Under() {
            if (--bus.walks == 0) Handlers().swap(bus.removed);
        }
    } const walk(*this);

    for (std::size_t i = 0; i < handlers->size();) {
        const GameEventHandler* once = mUseOnceEventDic.Count() ? mUseOnceEventDic.Find(key) : nullptr;
        if (once && *once == (*handlers)[i]) {
            const GameEventHandler handler = *once;
            deliver(handler);
            RemoveEvent(key, handler);
            if (i < handlers->size() && (*handlers)[i] == handler) ++i; // the event was removed meanwhile
        } else {
            const GameEventHandler current = (*handlers)[i];
            deliver(current);
            i = PlaceAfter(current, i, *handlers);
        }
    }
}

void GameEvent::DispatchEvent(EventKey key, const EventArguments& arguments) {
    Walk(key, [&](const GameEventHandler& handler) { handler.Run(arguments); });
}

void GameEvent::DispatchAsyncEvent(EventKey key, const EventArguments& arguments) {
    Walk(key, [&](const GameEventHandler& handler) { mAsyncEventList.push_back({handler, arguments}); });
}

void GameEvent::UpdateEvent() {
    for (std::size_t queued = mAsyncEventList.size(); queued > 0 && !mAsyncEventList.empty(); --queued) {
        const GameEventInfo info = std::move(mAsyncEventList.front());
        mAsyncEventList.pop_front();
        info.eventHandler(info.args);
    }
}

void GameEvent::DispatchThreadEvent(EventKey key, const Engine::Value& argument) {
    Walk(key, [&](const GameEventHandler& handler) {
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
