#pragma once
#include "engine/Object.h"

namespace Engine {
class Material;
}

namespace Game {
// A component's private copy of a material asset. It is destroyed with its owner.
class OwnedMaterial {
  public:
    OwnedMaterial() = default;
    OwnedMaterial(const OwnedMaterial&) = delete;
    OwnedMaterial& operator=(const OwnedMaterial&) = delete;
    ~OwnedMaterial();

    // Replaces the copy by one of the material at this path. Returns false, and leaves it null, if that can't be
    // loaded.
    bool Load(std::string_view path);

    // Loads it at the first call after the asset loader has started; a failed load isn't repeated. Returns true if
    // there is a copy.
    bool LoadOnce(std::string_view path);

    const Engine::Ref<Engine::Material>& Get() const { return copy; }

    Engine::Material* operator->() const;

    explicit operator bool() const { return static_cast<bool>(copy); }

  private:
    Engine::Ref<Engine::Material> copy;
    bool wasRequested = false;
};
} // namespace Game
