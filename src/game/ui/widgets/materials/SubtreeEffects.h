#pragma once
#include "game/ui/widgets/OwnedAsset.h"
#include "game/ui/widgets/materials/GraphicSwap.h"

namespace Engine {
class Canvas;
}

// Effects on all graphics below an object, for as long as they are enabled. Changed fields show in the next frame; set
// `UpdateImmediately` when the graphics are others.

namespace Game {
// Greys images and texts out.
class UIGreyEffect : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> Mat;
    float GreyFactor = 1;
    bool IncludeChildren = true;
    bool UpdateImmediately = true;
    std::vector<Engine::Ref<Engine::SceneObject>> GreyException; // their graphics are left alone

    void ResetMaterial() { oldMaterial.Restore(); }

    void Enabled() override;
    void Frame() override;

    void Disabled() override { ResetMaterial(); }

  private:
    OwnedAsset<Engine::Material> material;
    MaterialSwap oldMaterial;

    DESCRIBE(UIGreyEffect, (Engine::Component), Mat, GreyFactor, IncludeChildren, UpdateImmediately, GreyException,
             ResetMaterial)
};

// Gives images and texts one colour.
class UIColorEffect : public Engine::Component {
  public:
    Engine::Color _Color = Engine::Color::White;
    bool IncludeChildren = true;
    bool UpdateImmediately = true;
    std::vector<Engine::Ref<Engine::SceneObject>> ColorException; // their graphics are left alone

    void ResetColor() { oldColor.Restore(); }

    void Enabled() override;
    void Frame() override;

    void Disabled() override { ResetColor(); }

  private:
    Engine::Color _oldColor; // the one that was applied last
    ColorSwap oldColor;

    DESCRIBE(UIColorEffect, (Engine::Component), _Color, IncludeChildren, UpdateImmediately, ColorException, ResetColor)
};
} // namespace Game

// Shows images, raw images and texts through a soft mask over a rectangle of the screen, in grey if wanted.
class UISpriteMaskAlpha : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> Mat;
    Engine::Ref<Engine::Texture> texMask;
    Engine::Ref<Engine::UiRect> MaskRect;
    bool IncludeChildren = true;
    bool UpdateImmediately = true;
    bool UseGrey = false;
    float GreyFactor = 1;
    std::vector<Engine::Ref<Engine::SceneObject>> GreyException; // their graphics get the opposite of `UseGrey`

    void AddGray(const Engine::Ref<Engine::SceneObject>& object);
    void RemoveGray(const Engine::Ref<Engine::SceneObject>& object);
    // Returns the mask's lower left corner and its size, in pixels.
    Engine::Vec4 CalcMaskRect() const;

    void ResetMaterial() { oldMaterial.Restore(); }

    void Enabled() override;
    void Frame() override;

    void Disabled() override { ResetMaterial(); }

  private:
    bool MakeMaterials();
    void AssignMaterials();

    Game::OwnedAsset<Engine::Material> material;
    Game::OwnedAsset<Engine::Material> otherMat; // for the exceptions
    Game::MaterialSwap oldMaterial;

    DESCRIBE(UISpriteMaskAlpha, (Engine::Component), Mat, texMask, MaskRect, IncludeChildren, UpdateImmediately,
             UseGrey, GreyFactor, GreyException, AddGray, RemoveGray, CalcMaskRect, ResetMaterial)
};
