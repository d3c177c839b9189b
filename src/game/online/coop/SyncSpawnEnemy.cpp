/*
 * Repeats the server's enemy spawns on the clients and holds callbacks that wait for a spawn's
 * unit index. The server records a spawn in the global status; elsewhere the wave's action creates
 * the enemy directly. Waiting callbacks are tried only when one is registered or TryExecCallBack
 * is called, so filling spawnIndex alone triggers nothing.
 */
#include "game/online/coop/SyncSpawnEnemy.h"
#include "engine/text/Text.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/FightSync.h"
#include "game/online/coop/Game_SpawnEnemyPvp.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/status/GlobalStatus.h"

namespace Online {
using Game::Fight;

std::shared_ptr<SyncSpawnEnemy> SyncSpawnEnemy::Get() {
    return Fight::Ins->sync ? Fight::Ins->sync->spawnEnemy : nullptr;
}

void SyncSpawnEnemy::OnSpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIndex) {
    if (!FightConfig::IsServer()) {
        ClientSpawnEnemy(stateIdx, spawnIdx, dmgIndex);
        return;
    }

    BaseRoom& room = *Fight::Ins->room;
    room.globalStatus->SpawnEnemy(stateIdx, spawnIdx, dmgIndex);
    room.OnSpawnNpc(dmgIndex);
}

void SyncSpawnEnemy::ClientSpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIndex) {
    if (const auto wave = RoomAISync::FindAction<Game_SpawnEnemyPvp>(stateIdx))
        wave->CallCreateEnemy(spawnIdx, dmgIndex);
}

void SyncSpawnEnemy::RegisterSpawnEnemyCallBack(int stateIdx, int spawnIdx, OnServerSpawnEnemey cb) {
    // Must match the keys of spawnIndex: spawn 2 of state 65537 is "65537-2".
    const std::string key = Engine::Text::Format("{0}-{1}", stateIdx, spawnIdx);
    if (!spawnCBs.try_emplace(key, std::move(cb)).second)
        throw Engine::Error("The spawn " + key + " has a callback already.");
    // The index may be known already, in which case the callback runs before this method returns.
    TryExecCallBack();
}

void SyncSpawnEnemy::TryExecCallBack() {
    // A callback may register the next one.
    for (const auto& [key, callback] : std::exchange(spawnCBs, {})) {
        // A callback whose spawn is still unknown goes back to waiting.
        if (const int* unitIndex = spawnIndex.Find(key))
            callback(*unitIndex);
        else
            spawnCBs.try_emplace(key, callback);
    }
}
} // namespace Online
