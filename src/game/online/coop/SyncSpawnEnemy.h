#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include <memory>
#include <string>

namespace Online {
// Repeats the spawns of the room server's Game_SpawnEnemyPvp actions on every client, under the same unit indexes. A
// spawn is known by the id of its level state and its number in the wave, from 1.
class SyncSpawnEnemy {
  public:
    using OnServerSpawnEnemey = Engine::Callback<void(int unitIndex)>;

    // Returns the fight's; null before the first fight.
    static std::shared_ptr<SyncSpawnEnemy> Get();

    // On the room server, records a spawn and shows the unit to the players; anywhere else, repeats it.
    void OnSpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIndex);
    void ClientSpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIndex);

    // Calls `cb` once, as soon as `spawnIndex` has the spawn. Throws if the spawn has a callback already.
    void RegisterSpawnEnemyCallBack(int stateIdx, int spawnIdx, OnServerSpawnEnemey cb);
    void TryExecCallBack();

    Engine::OrderedMap<std::string, int> spawnIndex; // unit indexes by "state-spawn"; the game itself enters none

  private:
    Engine::OrderedMap<std::string, OnServerSpawnEnemey> spawnCBs;
};
} // namespace Online
