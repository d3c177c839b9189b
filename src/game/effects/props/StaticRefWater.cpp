/*
 * Makes a flat square of water and renders a mirror picture and a depth picture for it with two
 * helper cameras. Created finds a material and builds the square; the pictures wait until a camera
 * first draws the water. The mirror camera's target doubles as the sign that this is done, so
 * later draws return at once. Clear removes the cameras and with them that sign, after which the
 * next draw renders anew.
 */
#include "game/effects/props/StaticRefWater.h"
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"
#include "game/effects/screen/HelperCameras.h"

REGISTER(StaticRefWater)

using namespace Engine;
namespace HelperCameras = Game::HelperCameras;

// The default side of 128 metres gives a texture of 1024 by 1024 pixels.
constexpr int PixelsPerMetre = 8;
constexpr float MirrorFarMetres = 1'000'000;
// Measured from the camera: from 64 metres above the water, it reaches 36 metres below the
// surface.
constexpr float DepthFarMetres = 100;

void StaticRefWater::Created() {
    // The renderer's material replaces the one set in the field, even if it is null; in that case
    // the path is tried next.
    if (const auto renderer = Object()->Get<Renderer>()) m_sharedMaterial = renderer->SharedMaterial();
    if (!m_sharedMaterial && !m_MaterialPath.empty()) m_sharedMaterial = Resources::Load<Material>(m_MaterialPath);
    if (!m_sharedMaterial) return;
    // The mesh is built in metres, and Aim reckons with the same side without looking at the
    // scale. Any other scale would make the water and its picture differ in size.
    Object()->SetLocalScale(Vec3::One);
    CalculateGeometry();
}

// The component created this mesh itself, so it also has to destroy it.
void StaticRefWater::Destroyed() { Scene::DestroyNow(_mesh); }

bool StaticRefWater::CalculateGeometry() {
    if (!m_sharedMaterial) return true;
    if (!_mesh) _mesh = new Mesh("staticWater mesh");

    // A side of 128 puts the corners at -64 and 64. The division is in whole numbers, so an odd
    // side loses a metre.
    const auto half = static_cast<float>(mReflectionTexSize / 2);
    _mesh->SetVertices({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}});
    // v runs against z: it is 1 at the edge with the lowest z and 0 at the opposite one.
    _mesh->data.uv = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
    _mesh->SetTriangles({0, 1, 2, 2, 3, 0});
    Object()->GetOrAdd<MeshHolder>()->SetSharedMesh(_mesh);
    Object()->GetOrAdd<MeshRenderer>()->SetSharedMaterial(m_sharedMaterial);
    return true;
}

void StaticRefWater::Clear() {
    // The member is emptied in the same step, so the getter creates a new camera when it is next
    // asked.
    HelperCameras::Destroy(std::exchange(mReflectiveCamera, nullptr));
    HelperCameras::Destroy(std::exchange(mDepthCamera, nullptr));
}

Ref<Camera> StaticRefWater::GetReflectionCamera() {
    if (!mReflectiveCamera) mReflectiveCamera = HelperCameras::New("MirroCamera", Color::Black);
    return mReflectiveCamera;
}

Ref<Camera> StaticRefWater::GetDepthCamera() {
    if (!mDepthCamera) mDepthCamera = HelperCameras::New("DepthCamera", Color::Black);
    return mDepthCamera;
}

Ref<RenderTexture> StaticRefWater::GetReflectionTexture(int textureSize) const {
    return NewTexture("_MirrorReflTexture", textureSize);
}

Ref<RenderTexture> StaticRefWater::GetDepthTexture(int textureSize) const {
    return NewTexture("DepthTexture", textureSize);
}

Ref<RenderTexture> StaticRefWater::NewTexture(const std::string& name, int side) const {
    const int pixels = side * PixelsPerMetre;
    const Ref<RenderTexture> texture = new RenderTexture(pixels, pixels, /*depthBits=*/16);
    texture->SetName(name + std::to_string(InstanceId()));
    // The instance's number keeps the textures of several waters apart by name.
    return texture;
}

// Puts the camera `height` above the water, so that its near plane is exactly a square of it with this side.
void StaticRefWater::Aim(Camera& camera, float height, int side, float far) const {
    // A negative height puts the camera below the water, from where it looks up.
    camera.Object()->SetPosition(Object()->Position() + Vec3::Up * height);
    camera.Object()->LookAt(Object()->Position());
    camera.clearing = Clearing::Sky;
    // The near plane lies in the water's surface, so whatever is between the camera and the
    // surface is cut away.
    camera.near = std::abs(height);
    camera.far = far;
    camera.aspect = 1;
    // Twice the angle whose tangent is half the side over the distance. For a side of 128 at 64
    // metres that is 2 * 45 = 90 degrees.
    camera.fieldOfView = 2 * Atan2(static_cast<float>(side), 2 * camera.near) / Degree;
}

void StaticRefWater::BeforeDraw(Camera&) {
    if (mIsRendering || (mReflectiveCamera && mReflectiveCamera->target)) return;
    const auto renderer = Object()->Get<Renderer>();
    const Ref<Material> material = renderer ? renderer->SharedMaterial() : nullptr;
    const Ref<Camera> main = Camera::Main();
    // No target has been set by now, so a later draw tries again once there is a material and a
    // main camera.
    if (!material || !main) return;

    if (Quality::hasImageEffects) main->hasDepthTexture = true;
    // The getters create the cameras, so both calls must come before Aim, which gets the members
    // dereferenced.
    GetReflectionCamera()->target = GetReflectionTexture(mReflectionTexSize);
    GetDepthCamera()->target = GetDepthTexture(mDepthTexSize);
    Aim(*mReflectiveCamera, -mRefNearDistance, mReflectionTexSize, MirrorFarMetres);
    Aim(*mDepthCamera, mDepthNearDistance, mDepthTexSize, DepthFarMetres);

    // Raised before the first Render, because the helper cameras may draw water too and so come
    // back into this method.
    mIsRendering = true;
    Camera::invertsCulling = true;
    mReflectiveCamera->Render();
    // The switch is shared by all cameras, so it goes back before the depth camera, which needs no
    // mirroring, renders.
    Camera::invertsCulling = false;
    mDepthCamera->Render();
    mIsRendering = false;
    if (material->Has("_ReflectionTex")) material->SetTexture("_ReflectionTex", mReflectiveCamera->target);
}
