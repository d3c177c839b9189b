/*
 * Switches two detail objects by the current effect quality; one that is not set is passed over.
 */
#include "game/effects/props/ParticleLOD.h"
#include "engine/reflect/Register.h"
#include "game/effects/GameQualityManager.h"

REGISTER(ParticleLOD)

void ParticleLOD::Enabled() {
    if (LOD_M) LOD_M->SetActive(!Game::GameQualityManager::IsEffectLow());
    if (LOD_H) LOD_H->SetActive(Game::GameQualityManager::IsEffectHD());
}
