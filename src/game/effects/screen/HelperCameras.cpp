/*
 * Creates and destroys the cameras that effects render by hand, and finds the camera and the squad
 * that such effects go by.
 */
#include "game/effects/screen/HelperCameras.h"
#include "engine/scene/Scene.h"
#include "game/camera/FightingCamera.h"
#include "game/fight/level/GameMode.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game::HelperCameras {
Ref<Camera> New(std::string_view name, Color background) {
    const Ref<Camera> camera = Scene::New(name)->Add<Camera>();
    camera->SetEnabled(false);
    camera->clearing = Clearing::Color;
    camera->background = background;
    camera->hasHdr = camera->hasMultisampling = camera->hasOcclusionCulling = false;
    return camera;
}

void Destroy(const Ref<Camera>& camera) {
    if (!camera) return;
    // Whatever is in `target` is destroyed too, so a borrowed or shared texture must be taken out
    // of the camera first. The texture is reached through the camera and therefore goes before the
    // object.
    Scene::DestroyNow(camera->target);
    Scene::Destroy(camera->Object());
}

TextureFormat FormatOrDefault(TextureFormat wanted) {
    return Texture::IsSupported(wanted) ? wanted : TextureFormat::Default;
}

Ref<Camera> Top() { return Utils::FindTopCamera(static_cast<int>(Clearing::Sky)); }

Ref<SceneObject> SquadCentre() {
    // A level's mode can exist without its camera, so both are tested.
    return GameMode::instance && GameMode::instance->fightCamera ? GameMode::instance->fightCamera->playerTrans
                                                                 : nullptr;
}
} // namespace Game::HelperCameras
