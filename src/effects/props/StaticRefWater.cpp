/*
 * Builds a flat square of water and gives its material a picture of the surroundings, taken once
 * and not every frame. Created finds the material and makes the mesh; the first BeforeDraw that
 * finds a material and a main camera makes two helper cameras and renders each once. The
 * reflective camera also serves as the sign that this is done, until Clear removes it.
 */
#include "effects/props/StaticRefWater.h"
#include "effects/screen/HelperCameras.h"
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"

REGISTER(StaticRefWater)

using namespace Engine;
namespace HelperCameras = Game::HelperCameras;

constexpr int PixelsPerMetre = 8;

void StaticRefWater::Created() {
    if (const auto renderer = Object()->Get<Renderer>()) m_sharedMaterial = renderer->SharedMaterial();
    // The path counts only when the renderer brings no material of its own.
    if (!m_sharedMaterial && !m_MaterialPath.empty()) m_sharedMaterial = Resources::Load<Material>(m_MaterialPath);
    if (!m_sharedMaterial) return;
    // The mesh is measured in metres, as is the square that the cameras take in, so a local scale
    // would pull the two apart.
    Object()->SetLocalScale(Vec3::One);
    CalculateGeometry();
}

// The mesh was made here with `new`, and what code made, code destroys.
void StaticRefWater::Destroyed() { Scene::DestroyNow(_mesh); }

bool StaticRefWater::CalculateGeometry() {
    if (!m_sharedMaterial) return true;
    // A repeated call fills the same mesh again instead of leaving an old one behind.
    if (!_mesh) _mesh = new Mesh("staticWater mesh");

    // The square is centred on the object: a size of 20 gives corners at -10 and 10.
    const auto half = static_cast<float>(mReflectionTexSize / 2);
    _mesh->SetVertices({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}});
    _mesh->data.uv = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
    // Two triangles that share the diagonal from corner 0 to corner 2.
    _mesh->SetTriangles({0, 1, 2, 2, 3, 0});
    Object()->GetOrAdd<MeshHolder>()->SetSharedMesh(_mesh);
    Object()->GetOrAdd<MeshRenderer>()->SetSharedMaterial(m_sharedMaterial);
    return true;
}

// Both members become null, so the next BeforeDraw makes new cameras and takes new pictures.
void StaticRefWater::Clear() {
    HelperCameras::Destroy(std::exchange(mReflectiveCamera, nullptr));
    HelperCameras::Destroy(std::exchange(mDepthCamera, nullptr));
}

// Returns a camera `height` above the water whose near plane is exactly a square of it with this side.
Ref<Camera> StaticRefWater::NewCamera(std::string_view name, const std::string& textureName, float height, int side,
                                      float far) const {
    const Ref<Camera> camera = HelperCameras::New(name, Color::Black);
    camera->Object()->SetPosition(Object()->Position() + Vec3::Up * height);
    camera->Object()->LookAt(Object()->Position());
    camera->clearing = Clearing::Sky;
    // The height may be negative, for a camera below the water, but a near distance must be
    // positive.
    camera->near = std::abs(height);
    camera->far = far;
    camera->aspect = 1;
    // Half the side over the near distance is the tangent of half the angle. With side 10 and near
    // 5, Atan2(10, 10) is 45 degrees, so the field of view is 90 and spans 10 metres at the near
    // plane.
    camera->fieldOfView = 2 * Atan2(static_cast<float>(side), 2 * camera->near) / Degree;

    // A side of 16 metres gives 128 pixels.
    const int pixels = side * PixelsPerMetre;
    camera->target = new RenderTexture(pixels, pixels, /*depthBits=*/16);
    // The id keeps the textures of several waters apart by name.
    camera->target->SetName(textureName + std::to_string(InstanceId()));
    return camera;
}

void StaticRefWater::BeforeDraw(Camera&) {
    // mIsRendering stops a draw of this water by its own helper cameras from starting over.
    if (mIsRendering || mReflectiveCamera) return;
    const auto renderer = Object()->Get<Renderer>();
    const Ref<Material> material = renderer ? renderer->SharedMaterial() : nullptr;
    const Ref<Camera> main = Camera::Main();
    if (!material || !main) return;

    if (Quality::hasImageEffects) main->hasDepthTexture = true;
    mReflectiveCamera =
        NewCamera("MirroCamera", "_MirrorReflTexture", -mRefNearDistance, mReflectionTexSize, 1'000'000);
    mDepthCamera = NewCamera("DepthCamera", "DepthTexture", mDepthNearDistance, mDepthTexSize, 100);

    mIsRendering = true;
    // A mirrored picture turns the winding of triangles round. The flag is static and holds for
    // all cameras, so it must be reset before the depth camera renders.
    Camera::invertsCulling = true;
    mReflectiveCamera->Render();
    Camera::invertsCulling = false;
    mDepthCamera->Render();
    mIsRendering = false;
    if (material->Has("_ReflectionTex")) material->SetTexture("_ReflectionTex", mReflectiveCamera->target);
}
