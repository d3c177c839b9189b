#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Material;
class Mesh;
class RenderTexture;
} // namespace Engine

// Makes its object a square of water. The reflection is rendered once, when a camera first draws the water, and kept
// until the component is disabled; the material gets it as "_ReflectionTex".
class StaticRefWater : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> m_sharedMaterial; // used if the object has no renderer
    std::string m_MaterialPath;                     // a built-in resource, used if there is no other material
    float mRefNearDistance = 64;                    // metres from the water down to the mirror camera
    int mReflectionTexSize = 128;                   // the water's side in metres; the texture has 8 pixels for each
    float mDepthNearDistance = 64;                  // metres from the water up to the depth camera
    int mDepthTexSize = 128;

    // Builds the square, if there is a material. Always returns true.
    bool CalculateGeometry();

    // Each returns one of the two cameras, which is created on first use.
    Engine::Ref<Engine::Camera> GetReflectionCamera();
    Engine::Ref<Engine::Camera> GetDepthCamera();

    // Each returns a new texture for a square with this side, in metres.
    Engine::Ref<Engine::RenderTexture> GetReflectionTexture(int textureSize) const;
    Engine::Ref<Engine::RenderTexture> GetDepthTexture(int textureSize) const;

    // Destroys the cameras and their textures.
    void Clear();

    void Created() override;
    void BeforeDraw(Engine::Camera& camera) override;

    void Disabled() override { Clear(); }

    void Destroyed() override;

  private:
    Engine::Ref<Engine::RenderTexture> NewTexture(const std::string& name, int side) const;
    void Aim(Engine::Camera& camera, float height, int side, float far) const;

    static inline bool mIsRendering = false; // keeps one water's cameras from setting off another's
    Engine::Ref<Engine::Camera> mReflectiveCamera;
    Engine::Ref<Engine::Camera> mDepthCamera;
    Engine::Ref<Engine::Mesh> _mesh;

    DESCRIBE(StaticRefWater, (Engine::Component), m_sharedMaterial, m_MaterialPath, mRefNearDistance,
             mReflectionTexSize, mDepthNearDistance, mDepthTexSize, CalculateGeometry, GetReflectionCamera,
             GetDepthCamera, GetReflectionTexture, GetDepthTexture, Clear)
};
