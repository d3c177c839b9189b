#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include <vector>

class SchoolAIController;

namespace Engine {
class MachineState;
class StateMachine;
} // namespace Engine

namespace Online {
// Keeps a monster's state machine on the clients in step with that on the room server. A state is synchronised if one
// of its actions says IsSync; its id is its index in the machine. Other states and ids are ignored.
class NpcAISync : public Engine::Component {
  public:
    using StateRef = Engine::Ref<Engine::MachineState>;

    // The event with which a client's monster action leaves the next state to the server.
    static constexpr std::string_view OnWaitServer = "WaitServer";

    // On the room server, publish the entry into a state, or a correction within it.
    void OnEnterState(const StateRef& state);
    void FixState(const StateRef& state);

    // On a client, enters the state, even if it is the active one. The position has records of its own.
    void GotoNextState(int idx, int randomOffset, Engine::Vec3 position, Engine::Rotation rotation);
    // The same for a correction, which leaves the active state alone.
    void GotoState(int idx, int randomOffset, Engine::Vec3 position, Engine::Rotation rotation);

    void Created() override;

    static inline bool ForceServerCall = false; // a machine is being switched on the server's order

    DESCRIBE(NpcAISync, (Engine::Component), OnEnterState, FixState, GotoNextState, GotoState, ForceServerCall)

  private:
    StateRef FindState(int idx) const;
    bool HasId(const StateRef& state) const;
    void TakeOver(int randomOffset, Engine::Rotation rotation);
    void FinishActiveActions();
    void SwitchTo(const StateRef& state);

    Engine::Ref<SchoolAIController> controller;
    Engine::Ref<Engine::StateMachine> mainPms;
    std::vector<StateRef> idxToStates; // null where a state is not synchronised
};
} // namespace Online
