#pragma once
#include <memory>

namespace Online {
class SyncMatinee;
class SyncSpawnEnemy;

// What keeps the level's spawns and cut-scenes in step on all peers. Each fight has one.
class FightSync {
  public:
    FightSync();

    // Prepares the battle tags of an online fight.
    static void InitOnline();
    // Releases what the records and commands of an online fight share.
    static void EndOnline();

    const std::shared_ptr<SyncSpawnEnemy> spawnEnemy;
    const std::shared_ptr<SyncMatinee> skipMatinee;
};
} // namespace Online
