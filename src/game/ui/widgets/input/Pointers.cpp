/*
 * Keeps the record of a press so that a widget can ask later where its finger is, and passes a
 * cell's drag on to the lists it was given when the drag began.
 */
#include "game/ui/widgets/input/Pointers.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"

using namespace Engine;

namespace Game {
void HeldPointer::Press(const PointerPtr& data) {
    record = data;
    pressPosition = Position();
    isHeld = true;
}

Vec2 HeldPointer::Position() const { return record ? record->position : Input::Pointer(); }

void ScrollRelay::Begin(std::initializer_list<Ref<ScrollView>> lists, const PointerPtr& data) {
    dragged = lists;
    for (const Ref<ScrollView>& list : lists)
        if (list) list->OnBeginDrag(data);
}

// By index: a list that scrolls may hide the cell, which ends the drag.
void ScrollRelay::Drag(const PointerPtr& data) const {
    for (std::size_t i = 0; i < dragged.size(); ++i)
        if (const Ref<ScrollView> list = dragged[i]) list->OnDrag(data);
}

void ScrollRelay::End(const PointerPtr& data) {
    // The member is emptied before the calls, so a second End finds nothing left to end.
    for (const Ref<ScrollView>& list : std::exchange(dragged, {}))
        if (list) list->OnEndDrag(data);
}
} // namespace Game
