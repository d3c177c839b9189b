#pragma once

namespace Online {
// The room server's guard against a fight that never starts.
class ServerDebug {
  public:
    // Lets the fight begin after a while without the players who are still loading.
    static void StartGameEndTimer();
};
} // namespace Online
