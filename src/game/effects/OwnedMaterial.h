#pragma once
#include "engine/render/Material.h"
#include "game/ui/widgets/OwnedAsset.h"

namespace Game {
// A component's private copy of the material at an asset path.
class OwnedMaterial : public OwnedAsset<Engine::Material> {
  public:
    // Replaces the copy by one of the material at this path. Returns false, and leaves it null, if that can't be
    // loaded.
    bool Load(std::string_view path);

    // Loads it at the first call after the asset loader has started; a failed load isn't repeated. Returns true if
    // there is a copy.
    bool LoadOnce(std::string_view path);

  private:
    bool wasRequested = false;
};
} // namespace Game
