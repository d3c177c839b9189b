#pragma once

namespace Online {
// The room server's guards against a fight that never starts or never ends.
class ServerDebug {
  public:
    static void StartGameEndTimer();
};
} // namespace Online
