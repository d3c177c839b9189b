/*
 * Loads a material and keeps a copy; any request, even a failed one through Load, stops LoadOnce
 * from loading again.
 */
#include "game/effects/OwnedMaterial.h"
#include "game/assets/Assets.h"

namespace Game {
bool OwnedMaterial::Load(std::string_view path) {
    wasRequested = true;
    return static_cast<bool>(CopyOf(Assets::Load<Engine::Material>(path, Cache::Unload::Temp10)));
}

bool OwnedMaterial::LoadOnce(std::string_view path) {
    return !wasRequested && Assets::IsInit() ? Load(path) : static_cast<bool>(Get());
}
} // namespace Game
