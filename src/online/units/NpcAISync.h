#pragma once
#include "engine/Object.h"

namespace Engine {
class MachineState;
}

namespace Online {
// Keeps a monster's state machine on the clients in step with that on the room server.
class NpcAISync {
  public:
    // The event with which a client's monster action leaves the next state to the server.
    static constexpr std::string_view OnWaitServer = "WaitServer";

    static inline bool ForceServerCall = false; // a machine is being switched on the server's order

    // On the room server, publish the entry into a synchronised state, or a correction within it.
    void OnEnterState(const Engine::Ref<Engine::MachineState>& state);
    void FixState(const Engine::Ref<Engine::MachineState>& state);
};
} // namespace Online
