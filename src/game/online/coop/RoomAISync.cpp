/*
 * Keeps the level's state machines in step between the room server and its clients. When an action
 * enters a state on the server, RoomAIEnterState turns the state into an id and publishes it in
 * the room's status; on a client, GotoNextState turns the id back and switches the machine. Both
 * directions rely on indexToFsm, filled in Created, having the same order on all peers.
 */
#include "game/online/coop/RoomAISync.h"
#include "core/Logger.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/script/Game_Base.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/status/RoomStatus.h"
#include <algorithm>

namespace Online {
using namespace Engine;
using Game::GameMode, Game::Logger;
REGISTER(RoomAISync)

void RoomAISync::Created() { indexToFsm = Object()->All<StateMachine>(); }

Ref<RoomAISync> RoomAISync::Current() { return GameMode::instance ? GameMode::instance->roomAISync : nullptr; }

bool RoomAISync::CanRunState() { return !FightConfig::IsOnlineClient() || ForceServerCall; }

// The second state of the second machine, both at index 1, gets 1 << 16 | 1, which is 65537.
int RoomAISync::StateToStateId(const StateRef& state) const {
    if (!state) return NoState;

    const auto machine = std::ranges::find(indexToFsm, state->Machine());
    if (machine == indexToFsm.end()) return NoState;
    return GetStateUniqueId(static_cast<int>(machine - indexToFsm.begin()), state->Index());
}

// Undoes StateToStateId: 65537 gives machine 1, and 65537 - 65536 leaves index 1. NoState shifts
// to machine -1 and so gives null.
RoomAISync::StateRef RoomAISync::FsmIdToState(int id) const {
    const int machine = GetStateFSMId(id);
    if (machine < 0 || machine >= std::ssize(indexToFsm) || !indexToFsm[machine]) return nullptr;

    const auto& states = indexToFsm[machine]->States();
    // Can't be negative, as it equals the lower 16 bits of the id; only the upper end needs a
    // check.
    const int index = id - GetStateUniqueId(machine, 0);
    return index < std::ssize(states) ? states[index] : nullptr;
}

Ref<Action> RoomAISync::FindAction(int stateId, const Type& type) {
    const auto sync = Current();
    if (!sync) return nullptr;

    const StateRef state = sync->FsmIdToState(stateId);
    if (!state) {
        // The id may come from a peer, so this message goes through the limit on complaints.
        Complain("The level has no state with the id {0}.", stateId);
        return nullptr;
    }

    for (const auto& action : state->Actions())
        if (action->DynamicType().Is(type)) return action;
    Logger::Error("The level's {0} has no action {1}.", state->Describe(), type.Name());
    return nullptr;
}

void RoomAISync::RoomAIEnterState(const Action& action) {
    if (const auto sync = Current(); sync && FightConfig::IsServer()) sync->OnEnterState(action.State());
}

void RoomAISync::OnEnterState(const StateRef& state) {
    const int stateId = StateToStateId(state);
    if (stateId == NoState)
        Logger::Error("invalid state: {0}", state ? state->Name() : "");
    else
        Game::Fight::Ins->room->roomStatus->RoomAI().Update(stateId);
}

void RoomAISync::GotoNextState(int stateId) {
    const StateRef state = FsmIdToState(stateId);
    if (!state) {
        Logger::Error("GotoNextState Error. id={0}", stateId);
        return;
    }

    const Ref<StateMachine> machine = state->Machine();
    const StateRef active = machine->ActiveState();
    // Switching again would restart a state that is already running.
    if (active == state) return;

    // The old state's level actions are finished before the switch, while its list of active
    // actions still stands.
    for (const auto& action : active ? active->ActiveActions() : std::vector<Ref<Action>>())
        if (const auto levelAction = action.As<Game_Base>()) levelAction->FinishAction();

    // Must be set before Switch, since actions entered on a client ask CanRunState, which is false
    // there without it.
    const Game::ScopedValue ordered(ForceServerCall, true);
    machine->Switch(state);
}
} // namespace Online
