#pragma once
#include "core/SimpleDictionary.h"
#include "core/events/EventName.h"
#include "engine/reflect/Type.h" // for arguments of any type
#include "engine/routine/Callback.h"
#include <deque>
#include <memory>
#include <vector>

namespace Game {
using EventArguments = std::vector<Engine::Value>;
using GameEventHandler = Engine::Callback<void(const EventArguments&)>;

// A value of any enumeration; those of two enumerations are never the same.
class EventKey {
  public:
    template <class Enum>
        requires std::is_enum_v<Enum>
    EventKey(Enum e) : enumeration(&Tag<Enum>), value(static_cast<int>(e)) {}

    bool operator==(const EventKey&) const = default;

    std::uint64_t Hash() const { return static_cast<std::uint32_t>(value); }

  private:
    template <class Enum>
    static inline char Tag = 0; // its address tells the enumerations apart
    const void* enumeration;
    int value;
};

// Handlers by event. Main thread only. Adding a handler twice counts once; an error in a handler ends the dispatch and
// reaches whoever dispatched.
class GameEvent {
  public:
    // A use-once handler goes after its first delivery. An event has one at a time: a second one stays for good.
    void AddEvent(EventKey key, const GameEventHandler& handler, bool isUseOnce = false);
    void RemoveEvent(EventKey key, const GameEventHandler& handler);
    void RemoveEvent(EventKey key);
    void RemoveEvent(); // all handlers; what is queued stays

    bool HasEvent(EventKey key) const { return mEventDic.ContainsKey(key); } // also when all its handlers have gone

    // Calls the handlers in the order added. Those added meanwhile hear only the next event.
    void DispatchEvent(EventKey key, const EventArguments& arguments);
    // Queues one delivery a handler for the next UpdateEvent.
    void DispatchAsyncEvent(EventKey key, const EventArguments& arguments);
    void UpdateEvent();
    // Calls each handler on a thread of its own, with the one argument. They must leave everything alone that belongs
    // to the main thread.
    void DispatchThreadEvent(EventKey key, const Engine::Value& argument);
    void ClearAll();

  private:
    struct Registration {
        std::uint64_t number; // running, over all events
        GameEventHandler handler;
        bool isUseOnce;
    };

    using Registrations = std::vector<Registration>; // by number

    struct GameEventInfo {
        GameEventHandler eventHandler;
        EventArguments args;
    };

    void Walk(EventKey key, auto&& deliver);

    // A walk holds on to its list, whatever the handlers remove.
    SimpleDictionary<EventKey, std::shared_ptr<Registrations>> mEventDic;
    std::deque<GameEventInfo> mAsyncEventList;
    std::uint64_t newest = 0; // registration's number
};

// The bus on which every subject, and the scripts, tell what has changed.
class GlobalEvent : public GameEvent {
  public:
    static GlobalEvent& inst();

    static void AddLuaEvent(eEventName name, const GameEventHandler& handler);

    static void RemoveLuaEvent(eEventName name, const GameEventHandler& handler) { inst().RemoveEvent(name, handler); }

    static void RemoveAllEvent(eEventName name) { inst().RemoveEvent(name); }

    static void DispatchLuaEvent(eEventName name, const EventArguments& arguments = {}) {
        inst().DispatchEvent(name, arguments);
    }

    static void Clear() { inst().ClearAll(); }

    static void add(EventKey key, const GameEventHandler& handler, bool isUseOnce = false) {
        inst().AddEvent(key, handler, isUseOnce);
    }

    static void remove(EventKey key, const GameEventHandler& handler) { inst().RemoveEvent(key, handler); }

    static void remove(EventKey key) { inst().RemoveEvent(key); }

    static void remove() { inst().RemoveEvent(); }

    static void dispatch(EventKey key, const EventArguments& arguments = {}) { inst().DispatchEvent(key, arguments); }

    static void dispatchAsync(EventKey key, const EventArguments& arguments = {}) {
        inst().DispatchAsyncEvent(key, arguments);
    }

    static bool hasEvent(EventKey key) { return inst().HasEvent(key); }

    static void updateEvent() { inst().UpdateEvent(); }

    DESCRIBE_CLASS(GlobalEvent, ()) {
        MEMBERS(GlobalEvent, AddLuaEvent, RemoveLuaEvent, RemoveAllEvent, Clear)
        d.Member("DispatchLuaEvent", &GlobalEvent::DispatchLuaEvent, Engine::Defaults(EventArguments()));
        d.Property("inst", &GlobalEvent::inst);
    }
};
} // namespace Game
