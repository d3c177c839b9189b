/*
 * Registers the listener with its two event types, under names that scripts can use to make
 * events, and empties its events.
 */
#include "game/ui/widgets/input/EventTriggerListener.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"

REGISTER(Game::EventTriggerListener)

using Engine::AddAlias, Engine::TypeOf;

namespace Game {
[[maybe_unused]] static const bool hasAliases =
    AddAlias("Game.EventTriggerListener.PointerEvent", TypeOf<EventTriggerListener::PointerEvent>()) &&
    AddAlias("Game.EventTriggerListener.BaseEvent", TypeOf<EventTriggerListener::BaseEvent>());

void EventTriggerListener::Clear() {
    // The header's table of events isn't available here, so an event added there must be added to
    // these lists too.
    for (PointerEvent* event : {&onPointerClick, &onPointerDown, &onPointerUp, &onPointerEnter, &onPointerExit,
                                &onBeginDrag, &onDrag, &onDrop, &onEndDrag, &onScroll})
        event->Clear();
    for (BaseEvent* event : {&onSelect, &onDeselect, &onSubmit, &onMove}) event->Clear();
}
} // namespace Game
