#pragma once
#include "engine/math/Vec.h"
#include <vector>

namespace Engine {
// A finger or the mouse in one frame, as the event system sees it.
struct PointerInput {
    enum Phase { Began, Moved, Stationary, Ended, Cancelled, Hovering }; // the last one is a mouse without a press
    int pointer = -1;                                                    // the finger's number; -1 is the mouse
    Vec2 position;                                                       // in pixels
    Phase phase = Hovering;
    Vec2 scroll;
    int button = 0;
};
// Those of this frame. Whoever drives the app puts them here before the frame begins.
std::vector<PointerInput>& PointersOfFrame();
} // namespace Engine
