/*
 * Finds the shared places for models on the canvas camera's object and offers the previews the
 * basic steps on them: loading, moving, turning, hiding and emptying. Created has to run before
 * the other methods that use the anchor or the cache.
 */
#include "features/preview/PreviewStage.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/assets/Assets.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

REGISTER(Game::PreviewStage)

namespace Game {
using namespace Engine;
using ObjectPtr = PreviewStage::ObjectPtr;

void PreviewStage::Created() {
    previewCamera = Object()->Get<Engine::Camera>();
    anchor = Object()->Child("Anchor");
    // SetStageActive uses both children untested, so the scene must have them; the rotator may be
    // missing, and Rotate then does nothing.
    cache = Object()->Child("Cache");
    rotator = anchor ? anchor->Get<CircleRotate>() : nullptr;
}

void PreviewStage::Rotate(bool isRotating) {
    if (rotator) rotator->SetEnabled(isRotating);
}

void PreviewStage::MoveAnchor(Vec3 offset, float duration, const Action& onFinish) {
    if (duration > 0) {
        Tween::MoveLocal(anchor, offset, duration).OnComplete(onFinish);
        // The tween calls `onFinish` at its end; going on would call it at once and make the
        // anchor jump.
        return;
    }
    anchor->SetLocalPosition(offset);
    onFinish();
}

void PreviewStage::SetStageActive(bool isActive) {
    anchor->SetActive(isActive);
    cache->SetActive(isActive);
}

ObjectPtr PreviewStage::LoadModel(const std::string& path, const ObjectPtr& parent) {
    // An empty path counts as a failed load, without asking for an asset.
    const ObjectPtr prefab = path.empty() ? nullptr : Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    if (!prefab) return nullptr;

    return Scene::Copy(prefab, {.parent = parent});
}

ObjectPtr PreviewStage::AddModel(const std::string& path, const ObjectPtr& parent) {
    const ObjectPtr model = LoadModel(path, parent);
    if (model) Utils::setLayer(model, Layers::ShowModel);
    return model;
}

void PreviewStage::DestroyChildren(const ObjectPtr& parent) {
    for (const ObjectPtr& child : parent->Children()) Scene::DestroyNow(child);
}
} // namespace Game
