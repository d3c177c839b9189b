#pragma once
#include "engine/Object.h"

namespace Engine {
// A texture, mesh, material, sound clip …: made by `new`, by code or from a bundle, and shared by all who refer to it.
// It lives until Scene::DestroyNow, or until it is unloaded. What code made, code destroys.
class Asset : public Object {
  public:
    const std::string& Name() const { return name; }

    void SetName(std::string value) { name = std::move(value); }

    std::string Describe() const override;

    // Whether any reference exists apart from the caller's own ones. Unloading unused assets ends what nothing holds.
    bool IsHeld(int ownReferences = 0) const { return References() > ownReferences; }

    // The bytes of its pixels, vertices, samples … that its description doesn't show; for the profiler.
    virtual std::size_t PayloadSize() const { return 0; }

  protected:
    explicit Asset(std::string assetName = {}) : name(std::move(assetName)) {}

  private:
    std::string name;

    DESCRIBE_CLASS(Asset, (Object)) { d.Property("name", &Asset::Name, &Asset::SetName); }
};
} // namespace Engine
