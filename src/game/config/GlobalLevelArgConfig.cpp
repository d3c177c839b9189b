#include "game/config/GlobalLevelArgConfig.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"

REGISTER(Game::GlobalLevelArgConfig)

namespace Game {
Engine::Ref<GlobalLevelArgConfig> GlobalLevelArgConfig::Ins;

void GlobalLevelArgConfig::Load() {
    if (const auto object = AssetCache::LoadOnly("Curve/GlobalLevelArgConfig.prefab"))
        object->SetName("GlobalLevelArgConfig");
}
} // namespace Game
