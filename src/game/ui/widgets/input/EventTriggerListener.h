/*
 * Turns the event functions that a UI object's trigger overrides into events to which code and
 * scripts can add functions. One table, EVENTS, is expanded twice: RELAY makes an event and its
 * override from each row, and MEMBER describes the same event for scripts. When something happens,
 * the override first calls the added functions and then the base class, which serves the
 * template's entries. The macros are undefined again after use, so they don't leak into files that
 * include this one.
 */
#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/EventTrigger.h"

namespace Game {
// Hands the events of a UI object to whoever adds a function: scripts above all. Each goes on to the entries that the
// object's template has for it.
class EventTriggerListener : public Engine::EventTrigger {
  public:
    using PointerEvent = Engine::Event<void(std::shared_ptr<Engine::PointerData>)>;
    using BaseEvent = Engine::Event<void(std::shared_ptr<Engine::UiEventData>)>;

    static Engine::Ref<EventTriggerListener> Get(const Engine::Ref<Engine::SceneObject>& object) { // made when missing
        return object->GetOrAdd<EventTriggerListener>();
    }

    void Clear(); // removes all functions

// A row gives the event's name, the type of its field and the data that the overridden function
// takes. Most rows repeat the pairing of field and data, but Move takes AxisEventData and still
// hands it to its functions as UiEventData, so the one type must convert to the other.
#define EVENTS(EVENT)                                                                                                  \
    EVENT(PointerClick, PointerEvent, PointerData)                                                                     \
    EVENT(PointerDown, PointerEvent, PointerData)                                                                      \
    EVENT(PointerUp, PointerEvent, PointerData)                                                                        \
    EVENT(PointerEnter, PointerEvent, PointerData)                                                                     \
    EVENT(PointerExit, PointerEvent, PointerData)                                                                      \
    EVENT(BeginDrag, PointerEvent, PointerData)                                                                        \
    EVENT(Drag, PointerEvent, PointerData)                                                                             \
    EVENT(Drop, PointerEvent, PointerData)                                                                             \
    EVENT(EndDrag, PointerEvent, PointerData)                                                                          \
    EVENT(Scroll, PointerEvent, PointerData)                                                                           \
    EVENT(Select, BaseEvent, UiEventData)                                                                              \
    EVENT(Deselect, BaseEvent, UiEventData)                                                                            \
    EVENT(Submit, BaseEvent, UiEventData)                                                                              \
    EVENT(Move, BaseEvent, AxisEventData)
// For the row Drag this makes the field `onDrag` and the override OnDrag. Without the call of the
// base class, entries made in the template would fall silent as soon as an object has a listener.
#define RELAY(name, Event, Data)                                                                                       \
    Event on##name;                                                                                                    \
    void On##name(const std::shared_ptr<Engine::Data>& data) override {                                                \
        on##name(data);                                                                                                \
        EventTrigger::On##name(data);                                                                                  \
    }
    EVENTS(RELAY)
#undef RELAY

    DESCRIBE_CLASS(EventTriggerListener, (Engine::EventTrigger)) {
        // The events follow from the table, so a new row is described without a change here. Their
        // names are joined from two literals: "on" and "Drag" become "onDrag".
        MEMBERS(EventTriggerListener, Get, Clear)
#define MEMBER(name, Event, Data) d.Member("on" #name, &EventTriggerListener::on##name, Engine::NotSaved);
        EVENTS(MEMBER)
#undef MEMBER
    }

#undef EVENTS
};
} // namespace Game
