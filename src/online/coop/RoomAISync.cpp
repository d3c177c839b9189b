/*
 * Decides by role whether level logic may run: freely unless this process is an online client, and
 * there only while the shared flag ForceServerCall is set. State entry is acted on only by the
 * server.
 */
#include "online/coop/RoomAISync.h"
#include "engine/NotBuilt.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "online/FightConfig.h"

namespace Online {
REGISTER(RoomAISync)

bool RoomAISync::CanRunState() { return !FightConfig::IsOnlineClient() || ForceServerCall; }

// Does nothing when the process isn't the server, so a caller needn't test the role first.
void RoomAISync::RoomAIEnterState(const Engine::Action&) {
    if (FightConfig::IsServer()) NOT_BUILT("numbers the level's states, and publishes the one that is entered");
}

int RoomAISync::StateToStateId(const Engine::Ref<Engine::MachineState>&) const {
    return NOT_BUILT("numbers a state of the level's machines");
}
} // namespace Online
