/*
 * Turns the input of a frame into pointers for UI: one for each touch, or the mouse alone when
 * nothing touches, so the result is never empty.
 */
#include "engine/ui/PointerInput.h"
#include "engine/input/Input.h"

namespace Engine {
std::vector<PointerInput> PointersOfFrame() {
    std::vector<PointerInput> all;
    // The cast needs the touch phases to be numbered like those of PointerInput.
    for (const Touch& touch : Input::Touches())
        all.push_back({touch.finger, touch.position, static_cast<PointerInput::Phase>(touch.phase)});
    if (!all.empty()) return all;
    // A press and a release within one frame count as Began.
    auto phase = Input::PointerDown()   ? PointerInput::Began
                 : Input::PointerUp()   ? PointerInput::Ended
                 : Input::PointerHeld() ? PointerInput::Moved
                                        : PointerInput::Hovering;
    return {{.position = Input::Pointer(), .phase = phase, .wheel = Input::Wheel()}};
}
} // namespace Engine
