/*
 * Loads a shared material, keeps a copy of it for one owner, and destroys that copy when it is
 * replaced or the owner goes.
 */
#include "effects/OwnedMaterial.h"
#include "assets/Assets.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"

namespace Game {
OwnedMaterial::~OwnedMaterial() { Engine::Scene::DestroyNow(copy); }

bool OwnedMaterial::Load(std::string_view path) {
    // Set before the outcome is known, so that LoadOnce doesn't repeat a failed load.
    wasRequested = true;
    Engine::Scene::DestroyNow(copy);
    const auto shared = Assets::Load<Engine::Material>(path, Cache::Unload::Temp10);
    copy = shared ? shared->Copy() : nullptr;
    return static_cast<bool>(copy);
}

bool OwnedMaterial::LoadOnce(std::string_view path) {
    // Until the assets are ready wasRequested stays false, so a later call tries again.
    return !wasRequested && Assets::IsInit() ? Load(path) : static_cast<bool>(copy);
}

// Needs a copy to be there; test the object first.
Engine::Material* OwnedMaterial::operator->() const { return &*copy; }
} // namespace Game
