#pragma once

namespace Game {
// Keeps touches away from the screen for a while.
class Blocking {
  public:
    static inline bool IsReconn = false; // a reconnection is under way

    static void Show(float time, bool bForceHideMask); // seconds of real time
    static void Hide();
};
} // namespace Game
