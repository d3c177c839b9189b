/*
 * Passes the names of the two spawning methods to NOT_BUILT; the place given to them is not read.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/team/BattleTeamReadyStage.h"

auto Online::BattleTeamReadyStage::SpawnPlayer(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("SpawnPlayer");
}

auto Online::BattleTeamReadyStage::OccupySpawnPlayer(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("OccupySpawnPlayer");
}
