#pragma once
#include "game/utils/RunState.h"

namespace Game {
// Lets scripts play the game by themselves.
class AutoTest {
  public:
    static constexpr bool& Open = RunState::isAutoTest;
};

// Tries every girl and weapon.
class AutoTestGirl {
  public:
    static constexpr bool& isAutoGirlTest = RunState::isAutoGirlTest;
};

// Plays levels one after another.
class AutoTestLevel {
  public:
    static constexpr bool& isPvpTest = RunState::isPvpTest;
};
} // namespace Game
