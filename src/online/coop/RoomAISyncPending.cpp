/*
 * Holds placeholder bodies for RoomAISync that pass their own name to NOT_BUILT and touch no
 * state.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/RoomAISync.h"

// If NOT_BUILT returns, the caller gets a default-constructed Ref, so test it before use.
auto Online::RoomAISync::Current() -> Engine::Ref<Online::RoomAISync> {
    NOT_BUILT("Current");
    return {};
}

auto Online::RoomAISync::OnEnterState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("OnEnterState"); }

auto Online::RoomAISync::GotoNextState(int) -> void { NOT_BUILT("GotoNextState"); }

auto Online::RoomAISync::FsmIdToState(int) const -> Engine::Ref<Engine::MachineState> {
    NOT_BUILT("FsmIdToState");
    return {};
}

auto Online::RoomAISync::Created() -> void { NOT_BUILT("Created"); }
