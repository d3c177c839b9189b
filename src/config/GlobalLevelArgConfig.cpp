/*
 * Loads a prefab through AssetCache and names the resulting object; a null result is passed over
 * silently. Ins is defined here, but Load itself doesn't assign it.
 */
#include "config/GlobalLevelArgConfig.h"
#include "assets/AssetCache.h"
#include "engine/reflect/Register.h"

REGISTER(Game::GlobalLevelArgConfig)

namespace Game {
Engine::Ref<GlobalLevelArgConfig> GlobalLevelArgConfig::Ins;

void GlobalLevelArgConfig::Load() {
    if (const auto object = AssetCache::LoadOnly("Curve/GlobalLevelArgConfig.prefab"))
        object->SetName("GlobalLevelArgConfig");
}
} // namespace Game
