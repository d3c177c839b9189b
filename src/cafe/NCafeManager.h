#pragma once

namespace Game {
// The cafe.
struct NCafeManager {
    static inline bool InScene = false; // its scene is loaded
};
} // namespace Game
