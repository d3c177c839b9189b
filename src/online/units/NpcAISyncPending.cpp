/*
 * Passes both names to NOT_BUILT; neither the machine state nor ForceServerCall is touched.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/NpcAISync.h"

auto Online::NpcAISync::OnEnterState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("OnEnterState"); }

auto Online::NpcAISync::FixState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("FixState"); }
