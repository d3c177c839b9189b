/*
 * Creates the two per-fight helpers for spawns and cut-scenes, and starts and ends online play
 * through static state that belongs to no FightSync object.
 */
#include "game/online/FightSync.h"
#include "game/online/FightDebug.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/coop/OnlineTagMgr.h"
#include "game/online/coop/SyncMatinee.h"
#include "game/online/coop/SyncSpawnEnemy.h"
#include "game/online/status/LocalCallServer.h"
#include "game/online/status/RoomStatus.h"

namespace Online {
// Both members are const pointers, so they are filled here and stay the same until the fight's
// object goes.
FightSync::FightSync() : spawnEnemy(std::make_shared<SyncSpawnEnemy>()), skipMatinee(std::make_shared<SyncMatinee>()) {}

void FightSync::InitOnline() { OnlineTagMgr::Initialize(); }

void FightSync::EndOnline() {
    FightDebug::End();
    FightRevive::Reset();
    MessageServerError::Reset();
    LocalCallServer::OnDestroy();
    PlayerStatusRegion::Destroy();
    RoomStatusDestructible::Destory();
}
} // namespace Online
