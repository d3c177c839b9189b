/*
 * Moves objects of a comic to a layer that an extra camera draws, and brings them back when the
 * effect ends. Ordinary objects become children of the "Root" child, while girls keep their parent
 * and are remembered in a list; the two together record what has to go back. The back layer also
 * draws into a texture of its own, which an image in the comic can show. The base's Created must
 * run before the other methods, because they use the root it finds without a check.
 */
#include "features/story/effects/EffectLayers.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/effects/CartoonEffects.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/StageObject.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Layers.h"

using namespace Engine;

REGISTER(Game::Cartoon::UI_CartoonEffectBase, Game::Cartoon::UI_CartoonEffect, Game::Cartoon::UI_CartoonEffectBack)

namespace Game::Cartoon {
constexpr int PictureWidth = 1280;

void UI_CartoonEffectBase::Created() { selfRt = Object()->Child("Root"); }

// The camera sees nothing but this layer, from where the interface's camera stands: so objects keep their places.
void UI_CartoonEffectBase::TakeLayer() const {
    // Runs again for each attached object, so the camera takes over the present place and size of
    // the interface's camera each time. Without that camera it still gets the layer mask but stays
    // where it is.
    const int layer = Engine::Layers::Number(GetLayerName());
    selfRt->SetLayerBelow(layer);
    if (!effectCamera) return;
    effectCamera->layers = static_cast<int>(Engine::Layers::MaskOf(layer));
    const auto& camera = CanvasCamera::Camera();
    if (!camera) return;
    effectCamera->Object()->SetPosition(camera->Object()->Position());
    effectCamera->Object()->SetRotation(camera->Object()->Rotation());
    effectCamera->halfHeight = camera->halfHeight;
}

void UI_CartoonEffectBase::AttachObject(const ObjectPtr& object) {
    if (!object) return;
    TakeLayer();
    // Girls change their layer through CartoonObjects and go into the list, since they won't be
    // found among the children of the root later.
    if (StageObject(object).girl) {
        CartoonObjects::SetLayer(object, GetLayerName());
        live2dObjs.push_back(object);
        return;
    }
    object->SetLayerBelow(Engine::Layers::Number(GetLayerName()));
    object->SetParent(selfRt, Keep::World);
}

void UI_CartoonEffectBase::BackObjects(const ObjectPtr& oRoot) {
    for (const ObjectPtr& object : selfRt->Children()) {
        object->SetLayerBelow(Game::Layers::UI);
        object->SetParent(oRoot, Keep::World);
    }
    // The exchange empties the list before the loop, so a second call finds no girls to return.
    for (const ObjectPtr& girl : std::exchange(live2dObjs, {})) CartoonObjects::SetLayer(girl, "UI");
}

void UI_CartoonEffectBase::EnableCamera(bool enable) const {
    if (effectCamera) effectCamera->SetEnabled(enable);
}

void UI_CartoonEffectBase::ShowObjects(bool show) const {
    for (const ObjectPtr& object : selfRt->Children()) object->SetActive(show);
    // A girl is not a child of this root and may be gone while she is still listed.
    for (const ObjectPtr& girl : live2dObjs)
        if (girl) girl->SetActive(show);
}

void UI_CartoonEffectBase::EffectEnd(const ObjectPtr& oRoot) {
    EnableCamera(false);
    BackObjects(oRoot);
    // The effect components are looked up on the front layer's camera whichever layer ends, so
    // ending the back layer removes them too.
    if (!UI_CartoonEffect::Ins || !UI_CartoonEffect::Ins->effectCamera) return;
    const ObjectPtr camera = UI_CartoonEffect::Ins->effectCamera->Object();
    Scene::Destroy(camera->Get<CartoonBlack>());
    Scene::Destroy(camera->Get<CartoonBlur>());
    Scene::Destroy(camera->Get<CartoonDiss>());
}

void UI_CartoonEffect::Created() {
    UI_CartoonEffectBase::Created();
    Ins = this;
}

void UI_CartoonEffectBack::Created() {
    UI_CartoonEffectBase::Created();
    Ins = this;
    // Keeps the screen's shape at a fixed width; multiplying first keeps the integer division
    // exact enough. A screen of 1920x1080 gives 1080 * 1280 / 1920 = 720, one of 2400x1080 gives
    // 576.
    const int height = Screen::Height() * PictureWidth / Screen::Width();
    renderTexture = RenderTexture::Temporary(PictureWidth, height, 0);
    if (effectCamera) effectCamera->target = renderTexture;
}

void UI_CartoonEffectBack::Destroyed() {
    // The camera must let go of the texture before it is given back, or it would go on drawing
    // into one that others may get.
    if (effectCamera) effectCamera->target = nullptr;
    if (renderTexture) RenderTexture::GiveBack(renderTexture);
}

void UI_CartoonEffectBack::SetRenderMode(RenderMode mode) const {
    if (!effectCamera) return;
    // Normal leaves the colours already in the target; the other mode wipes them to transparent
    // black, so only the layer's own objects show in the picture.
    effectCamera->clearing = mode == RenderMode::Normal ? Clearing::Depth : Clearing::Color;
    effectCamera->background = {0, 0, 0, 0};
}

void UI_CartoonEffectBack::CreateImageObject(int order) {
    const ObjectPtr image = CartoonObjects::LoadTexture({});
    if (!image) return;
    CartoonObjects::SetSize(image, {1280, 720});
    image->Get<RawImage>()->SetTexture(renderTexture);
    if (const auto depth = image->Get<UIDepth>()) depth->SetOrder(order);
    // The old image goes only after its successor is complete. If loading fails, the method has
    // returned above and the old one stays.
    CartoonObjects::Delete(std::exchange(_imgObj, image));
}

void UI_CartoonEffectBack::EffectEnd(const ObjectPtr& oRoot) {
    UI_CartoonEffectBase::EffectEnd(oRoot);
    CartoonObjects::Delete(std::exchange(_imgObj, nullptr));
}
} // namespace Game::Cartoon
