#pragma once
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
class Action;
class MachineState;
class StateMachine;
} // namespace Engine

namespace Online {
// Makes the level's state machines on every client follow those of the room server. It sits on their object. Peers know
// a state by an id: its machine's place on that object in the upper 16 bits, its own index in the lower.
class RoomAISync : public Engine::Component {
  public:
    using StateRef = Engine::Ref<Engine::MachineState>;

    // The event with which a client's level action leaves the next state to the server.
    static constexpr std::string_view OnWaitServer = "WaitServer";
    static constexpr int NoState = -1;

    static int GetStateUniqueId(int machine, int stateIndex) { return stateIndex | machine << MachineShift; }

    static int GetStateFSMId(int stateId) { return stateId >> MachineShift; }

    // Returns the running level's; null offline, and in a level without state machines.
    static Engine::Ref<RoomAISync> Current();
    // Returns true if a level action may run its logic here: on a client, only while the server's state is entered.
    static bool CanRunState();
    // On the room server, publishes the state that the action belongs to.
    static void RoomAIEnterState(const Engine::Action& action);

    // Returns the first such action in a state of the running level. Logs an error and returns null if the level lacks
    // either; without a RoomAISync it just returns null.
    template <class T>
    static Engine::Ref<T> FindAction(int stateId) {
        return FindAction(stateId, Engine::TypeOf<T>()).template As<T>();
    }

    // Publishes a state.
    void OnEnterState(const StateRef& state);
    // On a client, switches a machine to the state that the server has entered.
    void GotoNextState(int stateId);

    // Return NoState, or null, for a state that isn't one of the level's.
    int StateToStateId(const StateRef& state) const;
    StateRef FsmIdToState(int id) const;

    void Created() override;

    static inline bool ForceServerCall = false; // a machine is being switched on the server's order

    DESCRIBE(RoomAISync, (Engine::Component), GetStateUniqueId, GetStateFSMId, CanRunState, OnEnterState, GotoNextState,
             StateToStateId, FsmIdToState, ForceServerCall)

  private:
    static constexpr int MachineShift = 16;

    static Engine::Ref<Engine::Action> FindAction(int stateId, const Engine::Type& type);

    std::vector<Engine::Ref<Engine::StateMachine>> indexToFsm;
};
} // namespace Online
