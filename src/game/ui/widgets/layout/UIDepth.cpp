/*
 * Applies sorting orders and layers to objects. UIDepth writes its order either to a canvas, which
 * it adds if needed, or to the renderers; UI_Effect first makes sure that its effect exists and
 * then runs the same step. SetLayers works separately, through Utils.
 */
#include "game/ui/widgets/layout/UIDepth.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/config/settings/GSetting.h"
#include "game/utils/Utils.h"

REGISTER(Game::UIDepth, Game::UI_Effect, Game::SetLayers)

using namespace Engine;

namespace Game {
// An effect that isn't on a canvas yet gets one of its own, and stays where it is in the world.
static Ref<Canvas> CanvasFor(SceneObject& object) {
    if (const auto own = object.Get<Canvas>()) return own;

    // Taken before the canvas is added, and written back once it is in world mode, so that the
    // change of mode can't move the object.
    const Vec3 position = object.Position(), scale = object.LocalScale();
    const Rotation rotation = object.Rotation();
    const auto canvas = object.Add<Canvas>();
    // Inside another canvas the new one is merely nested and needs no mode of its own.
    if (canvas->Outermost() != canvas) return canvas;
    canvas->SetMode(CanvasMode::World);
    object.SetPosition(position);
    object.SetRotation(rotation);
    object.SetLocalScale(scale);
    return canvas;
}

void UIDepth::SetOrder(int value) { SetOrder(value, isUI, overrideSorting); }

void UIDepth::SetOrder(int value, bool ui, bool overrides) {
    order = value;
    isUI = ui;
    overrideSorting = overrides;
    UpdateOrder();
}

void UIDepth::UpdateOrder() {
    NeedUpdate = false;
    if (isUI) {
        const Ref<Canvas> canvas = CanvasFor(*Object());
        canvas->overridesSorting = overrideSorting;
        canvas->sortingOrder = order;
        return;
    }

    for (const Ref<Renderer>& renderer : Object()->AllBelow<Renderer>()) renderer->sortingOrder = order;
    // Left over from a time when isUI was set; the renderers carry the order now.
    if (const auto canvas = Object()->Get<Canvas>()) Scene::Destroy(canvas);
}

void UIDepth::Frame() {
    if (NeedUpdate) UpdateOrder();
}

void UI_Effect::OnStart() {
    // OnStart runs repeatedly, so an effect that exists is reused.
    if (!eff) eff = GSetting::ShowEffect(effectId, Object());
    if (!eff) return;
    eff->SetLocalPosition({});
    eff->SetLocalScale(Vec3::One);
    // Comes last, so that the new effect's renderers get the order too.
    UIDepth::OnStart();
}

void SetLayers::SetThisLayer() { Utils::ChangeLayer(Object(), prefabLayer, isContainChild); }

void SetLayers::SetOrderLayer() {
    Utils::SetSpriteRenderAddOrderInLayer(Object(), prefabAddOrderLayer, isContainChild);
}

void SetLayers::Enabled() {
    SetThisLayer();
    // Later activations set only the layer; adding again would raise the order each time.
    if (!std::exchange(wasEnabled, true)) SetOrderLayer();
}

void SetLayers::Started() {
    SetThisLayer();
    SetOrderLayer();
}
} // namespace Game
