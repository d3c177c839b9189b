#pragma once
#include "engine/math/Vec.h"
#include <vector>

namespace Engine {
// A finger or the mouse in one frame, as UI sees it.
struct PointerInput {
    enum Phase { Began, Moved, Stationary, Ended, Cancelled, Hovering }; // the last one is a mouse without a press

    int pointer = -1; // the finger's number; -1 is the mouse
    Vec2 position;    // in pixels
    Phase phase = Hovering;
    float wheel = 0;
};

std::vector<PointerInput> PointersOfFrame();
} // namespace Engine
