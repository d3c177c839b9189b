#pragma once
#include "engine/math/Plane.h"
#include "engine/scene/SceneObject.h"
#include "game/effects/OwnedMaterial.h"
#include "game/effects/props/NCafeAreaType.h"

// On a camera: renders the scene mirrored across a plane after every frame. Shaders find the picture as
// "_ReflectionTex", with "_ReflectionRange" and the keyword "_ReceiveReflection".
class CameraRealtimeReflection : public Engine::Component {
  public:
    static constexpr float RoadOffset = -0.25f;
    static constexpr int UsualLayers = 0x00414901;

    // Its up axis is the plane's normal. If it is null, the squad stands on the plane.
    Engine::Ref<Engine::SceneObject> surface;
    std::string matRefPath = "Assets/FastShadow/Materials/ReflectionCaster.mat";
    int reflectionLayerMask = UsualLayers;
    float surfaceOffset = RoadOffset; // metres from the surface to the plane, along the normal
    float intensity = 0.1f;

    // Moves the plane to the floor of a part of the cafe.
    void SetsurfaceOffset(Game::NCafeAreaType area);

    static Engine::Matrix CalculateReflectionMatrix(const Engine::Plane& plane);

    // Returns the projection with its near plane replaced by a plane in camera space.
    static Engine::Matrix CalculateObliqueMatrix(Engine::Matrix projection, const Engine::Plane& clipPlane);

    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

  private:
    void CreateReflectionCamera();
    Engine::Routine ObjectBeingRendered_(Engine::Vec3 point, Engine::Vec3 normal);
    void Mirror(const Engine::Camera& source, Engine::Vec3 point, Engine::Vec3 normal);
    void RenderPasses();

    Game::OwnedMaterial matRef; // its shader draws the characters
    Engine::Ref<Engine::Camera> reflectionCamera;

    DESCRIBE(CameraRealtimeReflection, (Engine::Component), surface, matRefPath, reflectionLayerMask, surfaceOffset,
             intensity, SetsurfaceOffset)
};
