#pragma once
#include "engine/scene/Scene.h"

namespace Game {
// An asset that code has made, such as a copy of a material. It is destroyed when it is replaced, and with its owner.
template <class T>
class OwnedAsset {
  public:
    OwnedAsset() = default;

    OwnedAsset(OwnedAsset&& other) noexcept : asset(std::exchange(other.asset, nullptr)) {}

    ~OwnedAsset() { Reset(); }

    const Engine::Ref<T>& Reset(const Engine::Ref<T>& made = {}) {
        if (asset) Engine::Scene::DestroyNow(asset);
        return asset = made;
    }

    // Takes a copy of a shared asset; of null, nothing.
    const Engine::Ref<T>& CopyOf(const Engine::Ref<T>& shared) { return Reset(shared ? shared->Copy() : nullptr); }

    const Engine::Ref<T>& Get() const { return asset; }

    T* operator->() const { return asset.operator->(); }

    explicit operator bool() const { return static_cast<bool>(asset); }

  private:
    Engine::Ref<T> asset;
};
} // namespace Game
