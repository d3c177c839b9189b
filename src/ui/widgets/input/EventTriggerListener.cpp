/*
 * Registers the listener and defines Clear, which clears fourteen events.
 */
#include "ui/widgets/input/EventTriggerListener.h"
#include "engine/reflect/Register.h"

REGISTER(Game::EventTriggerListener)

namespace Game {
void EventTriggerListener::Clear() {
    // Two loops, as the pointers differ in type. An event left out of both keeps its handlers.
    for (PointerEvent* event : {&onPointerClick, &onPointerDown, &onPointerUp, &onPointerEnter, &onPointerExit,
                                &onBeginDrag, &onDrag, &onDrop, &onEndDrag, &onScroll})
        event->Clear();
    for (BaseEvent* event : {&onSelect, &onDeselect, &onSubmit, &onMove}) event->Clear();
}
} // namespace Game
