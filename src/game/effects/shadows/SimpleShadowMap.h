#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/effects/OwnedMaterial.h"

namespace Engine {
class RenderTexture;
}

// On the main camera: renders the units around the squad, as seen from the light, into a small texture. Shaders find it
// as "_ShadowTexture", with "_WorldToShadow", "_ShadowIntensity" and the keyword "_ReceiveShadow".
class SimpleShadowMap : public Engine::Component {
  public:
    std::string shadowCasterMatPath = "Assets/FastShadow/Materials/ShadowCaster.mat";
    Engine::Vec3 lightLocalPosition2Player{1, 5, 2};
    float orthographicSize = 8; // half the height of the light's view, in metres
    float nearClipPlane = 0.3f;
    float farClipPlane = 20;
    float intensity = 0.3f;

    // Returns a new camera that sees the units and renders only when told, and tells shaders to receive shadows.
    Engine::Ref<Engine::Camera> CreateLightCamera();

    // Replaces the shadow texture by a new one that fits orthographicSize, and makes `cam` render into it.
    Engine::Ref<Engine::RenderTexture> CreateTextureFor(Engine::Camera& cam);

    void LoadMaterial() { shadowCasterMat.Load(shadowCasterMatPath); }

    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

  private:
    void PlaceLightCamera(const Engine::SceneObject& eye, const Engine::SceneObject& player);
    Engine::Routine LightCameraRender();

    Engine::Vec3 lightLocalPosition2MainCamera; // noted while the main camera is the top one
    Engine::Ref<Engine::Camera> _lightCamera;
    Engine::Ref<Engine::RenderTexture> rt; // outlives a light camera that is destroyed with its parent
    Game::OwnedMaterial shadowCasterMat;

    DESCRIBE(SimpleShadowMap, (Engine::Component), shadowCasterMatPath, lightLocalPosition2Player, orthographicSize,
             nearClipPlane, farClipPlane, intensity, CreateLightCamera, CreateTextureFor, LoadMaterial)
};
