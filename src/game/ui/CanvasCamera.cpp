/*
 * Makes the cameras of the interface from prefabs: one that draws panels, one for the background,
 * and one for each effect. The first two are made once and marked to survive scene changes. Effect
 * cameras aren't; they are kept by prefab path in the shared map `loaded` and take themselves out
 * of it when destroyed. ShowPanel and the two blur switches do nothing until the matching
 * Initialize has succeeded, and Clear drops what belongs to the ending scene.
 */
#include "game/ui/CanvasCamera.h"
#include "engine/input/Input.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(CanvasCamera, BackgoundCamera, UIEffectCamera)

constexpr float EffectCameraHeight = 10000;
// Effect cameras stand in a row high above the scene, at x = 0, 20, 40 and so on, so that one
// doesn't film its neighbour's effect.
constexpr float EffectCameraSpacing = 20;

// Returns the camera of a prefab that outlives the scenes, or null.
static Ref<Camera> MakeLastingCamera(const std::string& name) {
    const auto object = Panels::Instantiate("Camera/" + name + ".prefab");
    if (!object) return {};

    object->SetName(name);
    Scene::Survive(object);
    return object->Get<Camera>();
}

void CanvasCamera::Initialize() {
    // A prefab that couldn't be made leaves camera null, so a later call tries again.
    if (camera) return;

    camera = MakeLastingCamera("CanvasCamera");
    if (!camera) return;

    camera->Object()->SetPosition({});
    BlurCamera = Panels::Part<Engine::Camera>(camera->Object(), "BlurCamera");
    Bloom = camera->Object()->Get<BloomEffect>();
}

void CanvasCamera::Clear() {
    // Runs while root is still set, so handlers can still reach the old scene's interface.
    BeforeClear();
    root = nullptr;
    ret.clear();
}

Ref<SceneObject> CanvasCamera::Root() {
    // The search by name is done once; the result is kept until Clear.
    if (!root) root = Scene::Find("UI");
    if (!root) root = Scene::New("UI");
    return root;
}

void CanvasCamera::ShowPanel(const Ref<SceneObject>& panel) {
    const auto canvas = panel ? panel->Get<Canvas>() : nullptr;
    if (!canvas || !camera) return;

    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::Camera);
    Utils::setLayer(panel, Layers::UI);
}

float CanvasCamera::ScreenAspectRatio() { return Screen::Size().x / Screen::Size().y; }

bool CanvasCamera::IsPointerOverUI() { return EventSystem::IsPointerOverUi(); }

void CanvasCamera::SetBlurCameraEnabled(bool enable) {
    if (BlurCamera) BlurCamera->SetEnabled(enable);
}

const std::vector<UiHit>& CanvasCamera::GetPointedObject() {
    EventSystem::Cast(Input::Pointer(), ret);
    return ret;
}

void BackgoundCamera::Initialize() {
    if (!Camera) Camera = MakeLastingCamera("BackgroundCamera");
}

void BackgoundCamera::Blur(bool show) {
    if (!Camera) return;
    if (const auto blur = Camera->Object()->Get<BlurEffect>()) blur->SetEnabled(show);
}

void UIEffectCamera::Spawn(const std::string& effect, float x, float y, float scale, float order) {
    // A known effect is only moved, scaled and given a new depth; neither prefab is made again.
    if (const auto known = loaded.Get(effect)) {
        known->Show(x, y, scale, order);
        return;
    }

    const auto object = Panels::Instantiate("Camera/UIEffectCamera.prefab");
    if (!object) return;

    object->SetName("eff[" + Path::StemOf(effect) + "]");
    object->SetPosition({positionX, EffectCameraHeight, 0});
    // Moves on only for a new camera, so showing a known effect again uses up no place.
    positionX += EffectCameraSpacing;

    const auto camera = object->Get<UIEffectCamera>();
    // Init must come before Show: it ends by hiding the object, and Show turns it on. Both rely on
    // Created having set anchor and renderCamera.
    camera->Init(effect);
    camera->Show(x, y, scale, order);
    loaded[effect] = camera;
}

// The cameras are hidden and not destroyed, so Spawn can show them again at little cost.
void UIEffectCamera::HideAll() {
    for (const auto& [path, camera] : loaded)
        if (camera && camera->IsActive()) camera->Object()->SetActive(false);
}

void UIEffectCamera::Created() {
    renderCamera = Object()->Get<Engine::Camera>();
    anchor = Object()->Child(0);
}

void UIEffectCamera::Init(const std::string& path) {
    // Kept because Destroyed needs the map's key to remove this camera.
    id = path;
    if (const auto effect = Panels::Instantiate(path)) {
        Utils::SetParent(anchor, effect, /*bReset=*/true, /*bNotScale=*/false);
        Utils::setLayer(effect, Layers::UIEffect);
    }
    Object()->SetActive(false);
}

void UIEffectCamera::Show(float x, float y, float scale, float order) {
    anchor->SetLocalPosition({x, y, 1});
    anchor->SetLocalScale(Vec3::One * scale);
    renderCamera->depth = order;
    Object()->SetActive(true);
}

void UIEffectCamera::Destroyed() {
    loaded.erase(id);
    // The row starts anew only when no camera is left. If the one at 0 goes while another stands
    // at 20, the next still takes 40, so it can't land on a place in use.
    if (loaded.empty()) positionX = 0;
}
} // namespace Game
