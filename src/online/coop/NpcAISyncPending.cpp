/*
 * Holds the not-built bodies that concern an NPC's machine states. Each passes its name to
 * NOT_BUILT and moves no state, position or rotation.
 */
#include "engine/NotBuilt.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "online/coop/NpcAISync.h"

REGISTER(Online::NpcAISync)

auto Online::NpcAISync::OnEnterState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("OnEnterState"); }

auto Online::NpcAISync::FixState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("FixState"); }

auto Online::NpcAISync::GotoNextState(int, int, Engine::Vec3, Engine::Rotation) -> void { NOT_BUILT("GotoNextState"); }

// Takes the same arguments as GotoNextState, so the compiler cannot catch a mix-up of the two.
auto Online::NpcAISync::GotoState(int, int, Engine::Vec3, Engine::Rotation) -> void { NOT_BUILT("GotoState"); }

auto Online::NpcAISync::Created() -> void { NOT_BUILT("Created"); }

auto Online::NpcAISync::FindState(int) const -> Engine::Ref<Engine::MachineState> {
    NOT_BUILT("FindState");
    // An empty reference, whatever id is asked for.
    return {};
}

auto Online::NpcAISync::HasId(const Engine::Ref<Engine::MachineState>&) const -> bool {
    NOT_BUILT("HasId");
    return {};
}

auto Online::NpcAISync::TakeOver(int, Engine::Rotation) -> void { NOT_BUILT("TakeOver"); }
