#pragma once
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "features/story/script/Command.h"
#include "game/effects/OwnedMaterial.h"

namespace Engine {
class Renderer;
}

namespace Game::Cartoon {
// Copies of a renderer's materials, made for its first fade in a comic. They go when the comic ends.
class FadedMaterials {
  public:
    struct Faded {
        Engine::Ref<Engine::Material> material;
        float alpha = 0; // before the first fade

        float Share() const;
        void SetShare(float share) const; // of that alpha
    };

    // Returns those that can fade.
    static std::vector<Faded> Of(const Engine::Ref<Engine::Renderer>& renderer);
    // Gives all renderers their own materials back.
    static void Clear();
};

// Holds the material by which an image shows only a part of itself.
class CroppedMaterial : public Engine::Component {
  public:
    // Returns the object's own copy; null if the material can't be loaded.
    static Engine::Ref<Engine::Material> Of(const ObjectPtr& object);

  private:
    OwnedMaterial material;

    DESCRIBE(CroppedMaterial, (Engine::Component))
};
} // namespace Game::Cartoon
