/*
 * Declares the cafe's start routine and its in-scene flag.
 */
#pragma once
#include "game/utils/RunState.h"

namespace Engine {
class Routine;
}

namespace Game {
// The cafe.
struct NCafeManager {
    // Another name for RunState's flag, not a copy: writing either changes both.
    static constexpr bool& InScene = RunState::isInCafe;

    static Engine::Routine OnInit();
};
} // namespace Game
