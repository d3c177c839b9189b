#pragma once

namespace Game {
// Lets scripts play the game by themselves.
class AutoTest {
  public:
    static inline bool Open = false; // an automated run is on
};
} // namespace Game
