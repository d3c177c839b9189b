#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Engine {
class Live2DDrawable;
class Texture;
} // namespace Engine

namespace Game {
// The textures of a model. They are loaded when she is shown, and can be freed while she is hidden.
class Live2DTextures : public Engine::Component {
  public:
    using TexturePtr = Engine::Ref<Engine::Texture>;

    std::string GetTextureRoot() const;                   // their folder
    TexturePtr GetTexture(const std::string& path) const; // null while it isn't loaded
    bool IsLoaded() const;                                // at least one is
    void InitTextures();                                  // learns their names
    void ReloadTextures();                                // loads what is missing, and shows it
    void UpdateTextures();                                // gives each drawable its texture, and clothes their material
    void UpdateSpineBone();
    void UnLoadTextures(bool needUpdateTexture);

  private:
    void UpdateClothes();

    Engine::OrderedMap<std::string, TexturePtr> textures; // by path

    DESCRIBE(Live2DTextures, (Engine::Component), GetTextureRoot, GetTexture, InitTextures, ReloadTextures,
             UpdateTextures, UpdateSpineBone, UnLoadTextures)
};

// Shows another texture in place of one during parts of a motion.
class Live2DTextureReplace : public Live2DRowEffect<Live2D::Replace> {
  public:
    Live2DTextureReplace() : Live2DRowEffect(&Live2D::MotionCfg::lstReplace) {}

    bool HasReplaced() const { return currentTextureId >= 0; }

    void Enabled() override; // takes back what a row without reset has left

  private:
    void Begin(const Live2D::Replace& row) override;
    void End(const Live2D::Replace& row) override;
    void Restore(int textureId);
    void ReplaceOnSkeleton(bool isBack);

    int currentTextureId = -1;

    DESCRIBE(Live2DTextureReplace, (Live2DEffectBase), HasReplaced)
};

// Shows a written text on the model, from its part of the motion on until the motion ends.
class Live2DTextTexture : public Live2DRowEffect<Live2D::TextTexure> {
  public:
    Live2DTextTexture() : Live2DRowEffect(&Live2D::MotionCfg::lstTexs) {}

    void EndPlay() override;

  private:
    void Begin(const Live2D::TextTexure& row) override;

    void End(const Live2D::TextTexure&) override {}

    void Apply(const Live2D::TextTexure& row);

    int textureIdx = -1; // that is covered

    DESCRIBE(Live2DTextTexture, (Live2DEffectBase))
};
} // namespace Game
