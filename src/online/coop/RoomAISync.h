#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Action;
class MachineState;
} // namespace Engine

namespace Online {
// Makes the level's state machines on every client follow those of the room server. It sits on their object.
class RoomAISync : public Engine::Component {
  public:
    // The event with which a client's level action leaves the next state to the server.
    static constexpr std::string_view OnWaitServer = "WaitServer";

    // Returns true if a level action may run its logic here: on a client, only while the server's state is entered.
    static bool CanRunState();
    // On the room server, publishes the state that the action belongs to.
    static void RoomAIEnterState(const Engine::Action& action);

    // Returns the number by which peers know a state: its machine in the upper 16 bits, its index in the lower.
    int StateToStateId(const Engine::Ref<Engine::MachineState>& state) const;

    static inline bool ForceServerCall = false;

    DESCRIBE(RoomAISync, (Engine::Component), CanRunState)
};
} // namespace Online
