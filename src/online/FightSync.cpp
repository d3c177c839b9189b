/*
 * Sets up and tears down what an online fight shares. InitOnline and EndOnline work through static
 * calls alone and need no FightSync object, while each object constructed makes its own enemy
 * spawner and matinee helper.
 */
#include "online/FightSync.h"
#include "online/FightDebug.h"
#include "online/bigmap/PlayerStatusRegion.h"
#include "online/commands/DebugCommands.h"
#include "online/coop/FightRevive.h"
#include "online/coop/OnlineTagMgr.h"
#include "online/coop/SyncMatinee.h"
#include "online/coop/SyncSpawnEnemy.h"
#include "online/status/LocalCallServer.h"
#include "online/status/RoomStatus.h"

namespace Online {
FightSync::FightSync() : spawnEnemy(std::make_shared<SyncSpawnEnemy>()), skipMatinee(std::make_shared<SyncMatinee>()) {}

void FightSync::InitOnline() { OnlineTagMgr::Initialize(); }

// Clears state held by other classes, not by an instance, so that it does not carry over into the
// next fight.
void FightSync::EndOnline() {
    FightDebug::End();
    FightRevive::Reset();
    MessageServerError::Reset();
    LocalCallServer::OnDestroy();
    PlayerStatusRegion::Destroy();
    RoomStatusDestructible::Destory();
}
} // namespace Online
