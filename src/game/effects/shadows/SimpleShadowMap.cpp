/*
 * Keeps a parallel light camera near the squad and renders it at the end of each frame. LateFrame
 * creates the camera once material, main camera and squad are there, gives it a texture, moves it
 * along with the top camera and publishes its matrix. The keyword is on only from the creation of
 * a light camera, and Destroyed switches it off again.
 */
#include "game/effects/shadows/SimpleShadowMap.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "game/effects/screen/HelperCameras.h"

REGISTER(SimpleShadowMap)

using namespace Engine;
namespace HelperCameras = Game::HelperCameras;

// The keyword is global, so it is reset until there is a light camera.
void SimpleShadowMap::Created() { Shader::SetKeyword("_ReceiveShadow", false); }

void SimpleShadowMap::Destroyed() {
    Shader::SetKeyword("_ReceiveShadow", false);
    HelperCameras::Destroy(_lightCamera);
    Scene::DestroyNow(rt);
}

Ref<Camera> SimpleShadowMap::CreateLightCamera() {
    const Ref<Camera> camera = HelperCameras::New("Shadow Camera", Color::White);
    camera->layers = static_cast<int>(Layers::Mask({"Pawn", "Monster", "Moveable"}));
    camera->isParallel = true;
    Shader::SetKeyword("_ReceiveShadow", true);
    return camera;
}

Ref<RenderTexture> SimpleShadowMap::CreateTextureFor(Camera& cam) {
    // The default of 8 shows 16 metres on 1024 pixels, 64 for each metre. The size is chosen only
    // when the texture is made.
    const int pixels = orthographicSize >= 10 ? 2048 : 1024;
    Scene::DestroyNow(rt);
    rt = new RenderTexture(pixels, pixels, /*depthBits=*/0, HelperCameras::FormatOrDefault(TextureFormat::R8));
    cam.target = rt;
    Shader::Globals().SetTexture("_ShadowTexture", rt);
    return rt;
}

void SimpleShadowMap::PlaceLightCamera(const SceneObject& eye, const SceneObject& player) {
    SceneObject& light = *_lightCamera->Object();
    light.SetParent(eye.Parent());
    // The offset is in world axes and doesn't turn with the player. The default (1, 5, 2) is about
    // 5.5 metres long, well within the clip planes.
    light.SetPosition(player.Position() + lightLocalPosition2Player);
    light.LookAt(player.Position(), eye.Up());
}

void SimpleShadowMap::LateFrame() {
    Shader::Globals().SetFloat("_ShadowIntensity", intensity);
    if (!shadowCasterMat.LoadOnce(shadowCasterMatPath)) return;

    const Ref<Camera> main = Camera::Main();
    const Ref<SceneObject> player = HelperCameras::SquadCentre();
    // The light is placed by the squad only when created; afterwards it moves with its parent. A
    // camera destroyed with that parent is replaced here.
    if (!_lightCamera && main && player) {
        _lightCamera = CreateLightCamera();
        PlaceLightCamera(*main->Object(), *player);
    }

    const Ref<Camera> top = HelperCameras::Top();
    if (!_lightCamera || !top) return;

    if (!_lightCamera->target) CreateTextureFor(*_lightCamera);
    _lightCamera->halfHeight = orthographicSize;
    _lightCamera->near = nearClipPlane;
    _lightCamera->far = farClipPlane;
    SceneObject& light = *_lightCamera->Object();
    if (top == main) {
        // Noted in each such frame, so the last offset is at hand when another camera takes the
        // top.
        lightLocalPosition2MainCamera = main->Object()->ToLocal(light.Position());
    } else {
        light.SetParent(top->Object());
        // Half the noted offset: (2, 0, 6) becomes (1, 0, 3) in the top camera's space.
        light.SetLocalPosition(lightLocalPosition2MainCamera * 0.5f);
    }

    // Computed after the light has been moved, so that it matches the picture rendered at the end
    // of this frame.
    Shader::Globals().SetMatrix("_WorldToShadow",
                                Camera::DeviceProjection(_lightCamera->Projection()) * _lightCamera->WorldToCamera());
    Start(LightCameraRender());
}

Routine SimpleShadowMap::LightCameraRender() {
    co_await EndOfFrame();
    // Tested again, as either may have been destroyed since LateFrame.
    if (_lightCamera && shadowCasterMat) _lightCamera->Render(shadowCasterMat->Shader());
}
