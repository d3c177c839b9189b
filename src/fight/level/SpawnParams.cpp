/*
 * Registers AIData::FSpawnEnemyParam with the engine's reflection, from one source file.
 */
#include "fight/level/SpawnParams.h"
#include "engine/reflect/Register.h"

REGISTER(AIData::FSpawnEnemyParam)
