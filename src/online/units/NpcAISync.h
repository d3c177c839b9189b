#pragma once

namespace Online {
// Keeps a monster's state machine on the clients in step with that on the room server.
class NpcAISync {
  public:
    static inline bool ForceServerCall = false; // a machine is being switched on the server's order
};
} // namespace Online
