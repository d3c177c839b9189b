/*
 * Gives SyncSpawnEnemy placeholder bodies that keep no data between calls and only pass their name
 * to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/SyncSpawnEnemy.h"

auto Online::SyncSpawnEnemy::Get() -> std::shared_ptr<Online::SyncSpawnEnemy> {
    NOT_BUILT("Get");
    return {};
}

auto Online::SyncSpawnEnemy::OnSpawnEnemy(int, int, unsigned short) -> void { NOT_BUILT("OnSpawnEnemy"); }

auto Online::SyncSpawnEnemy::ClientSpawnEnemy(int, int, unsigned short) -> void { NOT_BUILT("ClientSpawnEnemy"); }

// The parameters are unnamed, so the callback is neither stored here nor run, and TryExecCallBack
// has nothing from this call to work on.
auto Online::SyncSpawnEnemy::RegisterSpawnEnemyCallBack(int, int, Engine::Callback<void(int)>) -> void {
    NOT_BUILT("RegisterSpawnEnemyCallBack");
}

auto Online::SyncSpawnEnemy::TryExecCallBack() -> void { NOT_BUILT("TryExecCallBack"); }
