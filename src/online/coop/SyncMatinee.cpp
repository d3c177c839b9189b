/*
 * Routes a request to skip a cut-scene, which is known by the index of its level state. OnSkip
 * picks the way out by role: an online client writes the index into its own player's status, any
 * other process into the room's global status. ServerSkip and ClientSkip look up the cut-scene
 * action of that state and skip it, differing only in the sCall flag.
 */
#include "online/coop/SyncMatinee.h"
#include "fight/level/Fight.h"
#include "fight/script/Game_PlayMatinee.h"
#include "online/FightConfig.h"
#include "online/FightSync.h"
#include "online/coop/RoomAISync.h"
#include "online/room/BaseRoom.h"
#include "online/room/RoomPlayer.h"
#include "online/status/GlobalStatus.h"
#include "online/status/LocalStatus.h"

namespace Online {
using Game::Fight;

// Null when the fight has no sync object; Fight::Ins itself must be set before the call.
std::shared_ptr<SyncMatinee> SyncMatinee::Get() { return Fight::Ins->sync ? Fight::Ins->sync->skipMatinee : nullptr; }

// On a client the request is dropped silently while there is no local player or the player has no
// localStatus.
void SyncMatinee::OnSkip(int stateIdx) {
    if (!FightConfig::IsOnlineClient())
        Fight::Ins->room->globalStatus->MatineeSkip(stateIdx);
    else if (const auto player = Fight::GetLocalPlayer(); player && player->localStatus)
        player->localStatus->localStatusSkipCG().Update(stateIdx);
}

// An index for which no such action is found is ignored.
void SyncMatinee::ServerSkip(int stateIdx) {
    if (const auto cutScene = RoomAISync::FindAction<Game_PlayMatinee>(stateIdx)) cutScene->OnlineSkip(/*sCall=*/false);
}

void SyncMatinee::ClientSkip(int stateIdx) {
    if (const auto cutScene = RoomAISync::FindAction<Game_PlayMatinee>(stateIdx)) cutScene->OnlineSkip(/*sCall=*/true);
}
} // namespace Online
