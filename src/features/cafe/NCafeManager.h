#pragma once

namespace Engine {
class Routine;
}

namespace Game {
// The cafe.
struct NCafeManager {
    static inline bool InScene = false; // its scene is loaded

    static Engine::Routine OnInit();
};
} // namespace Game
