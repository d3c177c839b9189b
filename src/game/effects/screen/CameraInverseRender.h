#pragma once
#include "engine/render/ImageEffect.h"
#include "game/effects/OwnedMaterial.h"

// Passes a camera's picture through a material, which is loaded in the first frame. Until then, and if the load fails,
// the picture stays as it is.
class CameraMaterialRender : public Engine::ImageEffect {
  public:
    std::string matPath;
    bool updateMat = false; // `matPath` is loaded again in the next frame

    void Frame() override;
    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;

  protected:
    explicit CameraMaterialRender(std::string path) : matPath(std::move(path)) {}

    Game::OwnedMaterial mat;

    DESCRIBE(CameraMaterialRender, (Engine::ImageEffect), matPath, updateMat)
};

// Inverts the picture, unless it is given another material.
class CameraInverseRender : public CameraMaterialRender {
  public:
    CameraInverseRender() : CameraMaterialRender("Assets/FastShadow/Materials/ImageInverse.mat") {}

    // Tweens a float of the material over `duration` seconds. The whole part of `ease` is an Engine::Ease.
    void DoGradual(const std::string& paramName, float from, float to, float duration, float ease);

    DESCRIBE(CameraInverseRender, (CameraMaterialRender), DoGradual)
};

// Brightens the picture.
class CameraLightenRender : public CameraMaterialRender {
  public:
    CameraLightenRender() : CameraMaterialRender("Assets/FastShadow/Materials/ImageLighten.mat") {}

    // The factor is 0, and can't be set, while there is no material.
    void SetLightenFactor(float f);
    float GetLightenFactor() const;

    DESCRIBE(CameraLightenRender, (CameraMaterialRender), SetLightenFactor, GetLightenFactor)
};
