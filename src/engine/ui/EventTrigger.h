#pragma once
#include "engine/routine/Event.h"
#include "engine/tween/AuthoredCall.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiPart.h"

namespace Engine {
// Handles every kind of event, and runs the entries of that kind. Derived classes run their own functions first.
#define ENGINE_UI_BASE(Kind, function, Data) , public Handles##Kind

class EventTrigger : public UiPart ENGINE_UI_EVENTS(ENGINE_UI_BASE) {
#undef ENGINE_UI_BASE
  public:
    struct Entry {
        UiEventKind kind = UiEventKind::Enter;
        std::vector<AuthoredCall> calls;
        Event<void(std::shared_ptr<UiEventData>)> callback;

        DESCRIBE_CLASS(Entry, ()) {
            MEMBERS(Entry, kind, calls)
            d.Member("callback", &Entry::callback, NotSaved);
        }
    };

    std::vector<Entry> entries;
    void Add(UiEventKind kind, Callback<void(std::shared_ptr<UiEventData>)> callback); // in an entry of its own

#define ENGINE_UI_OVERRIDE(Kind, function, Data)                                                                       \
    void function(const std::shared_ptr<Data>& data) override { Run(UiEventKind::Kind, data); }
    ENGINE_UI_EVENTS(ENGINE_UI_OVERRIDE)
#undef ENGINE_UI_OVERRIDE

  private:
    void Run(UiEventKind kind, const std::shared_ptr<UiEventData>& data);

    DESCRIBE_CLASS(EventTrigger, (UiPart)) {
        MEMBERS(EventTrigger, entries, Add)
#define ENGINE_UI_MEMBER(Kind, function, Data) d.Member(#function, &EventTrigger::function);
        ENGINE_UI_EVENTS(ENGINE_UI_MEMBER)
#undef ENGINE_UI_MEMBER
    }
};
} // namespace Engine
