#pragma once

namespace Game {
// The screen of a fight.
class UI_Fight {
  public:
    static void ClearOnOffFireState(); // the fire button is no longer held down, and the attack ends
};
} // namespace Game
