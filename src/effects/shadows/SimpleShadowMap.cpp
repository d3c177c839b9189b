/*
 * Renders the casters of shadows from a light camera into a texture that shaders read through
 * global values. LateFrame makes that camera once a main camera and a player exist, updates its
 * settings and matrix, and starts a routine that renders at the end of the frame. The keyword
 * _ReceiveShadow is on only from the making of the camera until this component is destroyed.
 */
#include "effects/shadows/SimpleShadowMap.h"
#include "effects/screen/HelperCameras.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Layers.h"

REGISTER(SimpleShadowMap)

using namespace Engine;
namespace HelperCameras = Game::HelperCameras;

void SimpleShadowMap::Created() { Shader::SetKeyword("_ReceiveShadow", false); }

void SimpleShadowMap::Destroyed() {
    // The keyword is global and would outlast this component, leaving shaders to look for a shadow
    // texture nobody updates.
    Shader::SetKeyword("_ReceiveShadow", false);
    HelperCameras::Destroy(_lightCamera);
}

void SimpleShadowMap::CreateLightCamera(const SceneObject& eye, const SceneObject& player) {
    _lightCamera = HelperCameras::New("Shadow Camera", Color::White);
    _lightCamera->layers = static_cast<int>(Layers::Mask({"Pawn", "Monster", "Moveable"}));
    _lightCamera->isParallel = true;

    SceneObject& light = *_lightCamera->Object();
    light.SetParent(eye.Parent());
    light.SetPosition(player.Position() + lightLocalPosition2Player);
    light.LookAt(player.Position(), eye.Up());

    // The size is half the height of the view: 10 covers 20 metres with 2048 pixels, about 102 per
    // metre. The choice is made once; a later change of size alters the view but not the texture.
    const int pixels = orthographicSize >= 10 ? 2048 : 1024;
    _lightCamera->target =
        new RenderTexture(pixels, pixels, /*depthBits=*/0, HelperCameras::FormatOrDefault(TextureFormat::R8));
    Shader::Globals().SetTexture("_ShadowTexture", _lightCamera->target);
    Shader::SetKeyword("_ReceiveShadow", true);
}

void SimpleShadowMap::LateFrame() {
    Shader::Globals().SetFloat("_ShadowIntensity", intensity);
    // Without the caster material there is nothing to render with, so no camera is made either.
    if (!shadowCasterMat.LoadOnce(shadowCasterMatPath)) return;

    const Ref<Camera> main = Camera::Main();
    const Ref<SceneObject> player = HelperCameras::SquadCentre();
    if (!_lightCamera && main && player) CreateLightCamera(*main->Object(), *player);
    const Ref<Camera> top = HelperCameras::Top();
    if (!_lightCamera || !top) return;

    _lightCamera->halfHeight = orthographicSize;
    _lightCamera->near = nearClipPlane;
    _lightCamera->far = farClipPlane;
    SceneObject& light = *_lightCamera->Object();
    // While the main camera is on top, the light's place relative to it is noted each frame. Under
    // another top camera the light hangs at half that offset: (0, 8, -4) becomes (0, 4, -2).
    if (top == main) {
        lightLocalPosition2MainCamera = main->Object()->ToLocal(light.Position());
    } else {
        light.SetParent(top->Object());
        light.SetLocalPosition(lightLocalPosition2MainCamera * 0.5f);
    }

    // Read from right to left: world to light camera first, then its projection in the form the
    // device uses.
    Shader::Globals().SetMatrix("_WorldToShadow",
                                Camera::DeviceProjection(_lightCamera->Projection()) * _lightCamera->WorldToCamera());
    Start(LightCameraRender());
}

Routine SimpleShadowMap::LightCameraRender() {
    co_await EndOfFrame();
    // The camera may have been destroyed during the wait, hence the second test.
    if (_lightCamera) _lightCamera->Render(shadowCasterMat->Shader());
}
