#pragma once

namespace Game {
// Lets scripts play the game by themselves.
class AutoTest {
  public:
    static inline bool Open = false; // an automated run is on
};

// Tries every girl and weapon.
class AutoTestGirl {
  public:
    static inline bool isAutoGirlTest = false;
};

// Plays levels one after another.
class AutoTestLevel {
  public:
    static inline bool isPvpTest = false;
};
} // namespace Game
