/*
 * Passes the skipping of a cut-scene between the clients and the room server. A client's OnSkip
 * writes its vote to its local status, while elsewhere OnSkip writes the decision to the global
 * status; ServerSkip and ClientSkip apply what arrives to the scene's action, if the state has
 * one.
 */
#include "game/online/coop/SyncMatinee.h"
#include "game/fight/level/Fight.h"
#include "game/fight/script/Game_PlayMatinee.h"
#include "game/online/FightConfig.h"
#include "game/online/FightSync.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/LocalStatus.h"

namespace Online {
using Game::Fight;

std::shared_ptr<SyncMatinee> SyncMatinee::Get() { return Fight::Ins->sync ? Fight::Ins->sync->skipMatinee : nullptr; }

// A client without a local player or local status drops the vote silently.
void SyncMatinee::OnSkip(int stateIdx) {
    if (!FightConfig::IsOnlineClient())
        Fight::Ins->room->globalStatus->MatineeSkip(stateIdx);
    else if (const auto player = Fight::GetLocalPlayer(); player && player->localStatus)
        player->localStatus->localStatusSkipCG().Update(stateIdx);
}

void SyncMatinee::ServerSkip(int stateIdx) {
    if (const auto cutScene = RoomAISync::FindAction<Game_PlayMatinee>(stateIdx)) cutScene->OnlineSkip(/*sCall=*/false);
}

void SyncMatinee::ClientSkip(int stateIdx) {
    if (const auto cutScene = RoomAISync::FindAction<Game_PlayMatinee>(stateIdx)) cutScene->OnlineSkip(/*sCall=*/true);
}
} // namespace Online
