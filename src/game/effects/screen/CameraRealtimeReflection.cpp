/*
 * Renders the scene mirrored across a plane into a texture that shaders read as a global. In each
 * frame LateFrame chooses the plane, creates the second camera if there is none yet, and starts a
 * routine. At the end of the frame the routine gives that camera the mirrored view of the topmost
 * camera and draws the passes, with fog and culling changed just for that time. The keyword is on
 * for as long as the component exists.
 */
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/SceneLight.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Layers.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/screen/HelperCameras.h"

REGISTER(CameraRealtimeReflection)

using namespace Engine;
using Game::GameQualityManager;
namespace HelperCameras = Game::HelperCameras;

void CameraRealtimeReflection::SetsurfaceOffset(Game::NCafeAreaType area) {
    using enum Game::NCafeAreaType;
    surfaceOffset = area == Dorm ? 0.78f : area == Rest ? 0.4f : -0.04f;
}

// Subtracts twice the product of the plane's parts from the identity, which needs a normal of
// length 1. For the plane y = 0.5 the normal is (0, 1, 0) and the distance -0.5, so the second row
// becomes (0, -1, 0, 1): a point at y = 2 lands at -2 + 1 = -1.
Matrix CameraRealtimeReflection::CalculateReflectionMatrix(const Plane& plane) {
    const std::array parts{plane.normal.x, plane.normal.y, plane.normal.z, plane.distance};
    Matrix mirror = Matrix::Identity;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) mirror(row, column) -= 2 * parts[row] * parts[column];
    return mirror;
}

Matrix CameraRealtimeReflection::CalculateObliqueMatrix(Matrix projection, const Plane& clipPlane) {
    const auto sign = [](float value) { return float((value > 0) - (value < 0)); };
    const Vec3 normal = clipPlane.normal;
    // The corner of the far plane on the side that the normal points to, taken back from clip
    // space to camera space. A part of the normal that is 0 picks the middle of that axis.
    const Vec4 farCorner = projection.Inverse() * Vec4{sign(normal.x), sign(normal.y), 1, 1};
    const float scale = 2 / (Dot(normal, farCorner.XYZ()) + clipPlane.distance * farCorner.w);

    const std::array parts{normal.x, normal.y, normal.z, clipPlane.distance};
    // Replaces the depth row. A point on the clip plane gets 0 - w, which is the near limit. At
    // the far corner the scaled plane gives 2 and w is 1, so the depth is 1, the far limit.
    for (int column = 0; column < 4; ++column) projection(2, column) = parts[column] * scale - projection(3, column);
    return projection;
}

void CameraRealtimeReflection::Created() { Shader::SetKeyword("_ReceiveReflection", true); }

void CameraRealtimeReflection::Destroyed() {
    Shader::SetKeyword("_ReceiveReflection", false);
    HelperCameras::Destroy(reflectionCamera);
}

void CameraRealtimeReflection::LateFrame() {
    // Set before the early returns, so shaders follow `intensity` even in frames without a new
    // reflection.
    Shader::Globals().SetFloat("_ReflectionRange", intensity);
    const Ref<Camera> camera = Object()->Get<Camera>();
    if (!camera || !camera->IsEnabled() || !matRef.LoadOnce(matRefPath)) return;

    const Ref<SceneObject> anchor = surface ? surface : HelperCameras::SquadCentre();
    if (!anchor) return;
    if (!reflectionCamera) CreateReflectionCamera();
    const Vec3 normal = surface ? surface->Up() : Vec3::Up;
    // The plane is fixed here, before the wait. With the default offset of -0.25 it lies 0.25
    // below the anchor along the normal.
    Start(ObjectBeingRendered_(anchor->Position() + normal * surfaceOffset, normal));
}

void CameraRealtimeReflection::CreateReflectionCamera() {
    // Read just once, when the camera is created: a later change of quality doesn't resize the
    // texture.
    const int pixels = GameQualityManager::IsReflectionFullSize() ? 1024 : 512;
    reflectionCamera = HelperCameras::New("Reflection Camera", Color::Black);
    reflectionCamera->target =
        new RenderTexture(pixels, pixels, /*depthBits=*/16, HelperCameras::FormatOrDefault(TextureFormat::Rgb565));
    Shader::Globals().SetTexture("_ReflectionTex", reflectionCamera->target);
}

// Takes the vectors by value, because the routine goes on after the call that started it has
// returned.
Routine CameraRealtimeReflection::ObjectBeingRendered_(Vec3 point, Vec3 normal) {
    co_await EndOfFrame();
    const Ref<Camera> source = HelperCameras::Top();
    // Checked after the wait, during which either camera may have gone. A view exactly parallel to
    // the plane is skipped.
    if (!source || !reflectionCamera || Dot(source->Object()->Forward(), normal) == 0) co_return;

    Mirror(*source, point, normal);
    const bool hadFog = std::exchange(SceneLight::fog.isOn, false);
    // Mirroring reverses the winding of triangles, so without this the front faces would be
    // culled. This setting and the fog are global, and both are put back before other cameras
    // render.
    Camera::invertsCulling = true;
    RenderPasses();
    Camera::invertsCulling = false;
    SceneLight::fog.isOn = hadFog;
}

void CameraRealtimeReflection::Mirror(const Camera& source, Vec3 point, Vec3 normal) {
    const Matrix mirror = CalculateReflectionMatrix(Plane::Through(point, normal));
    // World points are mirrored first and then seen from the source camera.
    const Matrix view = source.WorldToCamera() * mirror;
    reflectionCamera->worldToCamera = view;
    // The mirror plane, moved into camera space, serves as the near plane. It cuts away what lies
    // between the mirrored camera and the surface and would otherwise cover the reflection.
    reflectionCamera->projection = CalculateObliqueMatrix(
        source.Projection(), Plane::Through(view.Point(point), view.Direction(normal).Normalized()));

    const Vec3 angles = source.Object()->Angles();
    reflectionCamera->Object()->SetPosition(mirror.Point(source.Object()->Position()));
    reflectionCamera->Object()->SetAngles({-angles.x, angles.y, angles.z});
}

void CameraRealtimeReflection::RenderPasses() {
    const auto layersOf = [](std::initializer_list<std::string_view> names) {
        return static_cast<int>(Layers::Mask(names));
    };
    Camera& camera = *reflectionCamera;

    camera.clearing = Clearing::Color;
    // While `reflectionLayerMask` equals UsualLayers, the inverted part cancels out and at most
    // the two named layers remain. A layer outside UsualLayers is drawn once it is added to the
    // mask.
    camera.layers = (~UsualLayers | layersOf({"Default", "Destructible"})) & reflectionLayerMask;
    camera.Render();

    // Nothing is cleared from here on, so the characters and effects are drawn over the scenery of
    // the first pass.
    camera.clearing = Clearing::Nothing;
    camera.layers = layersOf({"Pawn", "Monster", "CoffeePlayer", "Moveable"}) & reflectionLayerMask;
    camera.Render(matRef->Shader());

    if (!GameQualityManager::IsReflectionEffect()) return;
    // The effects follow the quality setting alone, not `reflectionLayerMask`.
    camera.layers = layersOf({"Effect"});
    camera.Render();
}
