/*
 * Loads a girl below ModelRoot, either as a flat skeleton or as a Live2D model, and passes
 * motions, order, place and visibility on to the one it holds. Load picks the kind from the config
 * and then applies the remembered Order and Scale. The setters skip a figure that is null, so they
 * can be called before loading or after a load that failed.
 */
#include "features/live2d/views/ShowConcertModel.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLoader.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"
#include <algorithm>

using namespace Engine;

REGISTER(Game::ShowConcertModel)

namespace Game {
void ShowConcertModel::Created() {
    if (!AutoLoad) return;
    Load();
    if (!DefaultAnimation.empty()) Play(DefaultAnimation);
}

void ShowConcertModel::Load() {
    if (Live2DConfig::IsMadeWith2DAnimation(GirlId, SuitId))
        LoadSpine();
    else
        LoadLive2D();
    SetOrder(Order);
    SetScale(Scale);
    ResetLocalPosition();
}

// A material that couldn't be loaded leaves the figure unusable.
bool ShowConcertModel::IsSpineBroken() const {
    // No figure or no renderer counts as not broken.
    const auto renderer = spine ? spine->Object()->Below<HeldMeshRenderer>() : nullptr;
    return renderer && std::ranges::any_of(renderer->SharedMaterials(), [](const Ref<Material>& material) {
               constexpr std::string_view broken = "InternalErrorShader";
               return !material || !material->Shader() || material->Name().find(broken) != std::string::npos ||
                      material->Shader()->Name().find(broken) != std::string::npos;
           });
}

void ShowConcertModel::LoadSpine() {
    // A broken figure is destroyed and its member emptied, so that the next test loads a new one.
    // An intact figure is used again. The test is true only when spine is set.
    if (IsSpineBroken()) Scene::DestroyNow(std::exchange(spine, nullptr)->Object());
    if (!spine) {
        const auto prefab = Assets::Load<SceneObject>(Live2DMgr::GetPath(GirlId, SuitId, ""), Assets::Way::Temp10);
        if (!prefab) return;
        const auto object = Scene::Copy(prefab, {.parent = ModelRoot});
        spine = Utils::CheckandBindComponent<Live2DAnimation>(object, /*bEnable=*/true);
        Utils::setLayer(object, Layers::UI);
    }
    ResetLocalScale();
}

void ShowConcertModel::LoadLive2D() {
    live2d = Live2DMgr::Preload(GirlId, SuitId, /*forceNew=*/false);
    if (!live2d) return;
    live2d->SetIsDisableUpdatePosition(true);
    live2d->SetParent(ModelRoot);
    live2d->SetActiveSelf(true);
}

void ShowConcertModel::Play(const std::string& motion) {
    if (live2d) live2d->Play(motion, 0.3f);
    if (spine) spine->Play(motion);
}

void ShowConcertModel::SetOrder(int order) {
    // Remembered even without a figure, so that the next Load can apply it.
    Order = order;
    if (live2d) live2d->SetOrderInLayer(order);
    if (spine) spine->SetOrder(order);
}

void ShowConcertModel::SetScale(float scale) {
    Scale = scale;
    // The scale goes on the root and not on the figure. ResetLocalScale sets the figure itself to
    // 1, so a Scale of 2 isn't applied twice.
    if (ModelRoot) ModelRoot->SetLocalScale(Vec3::One * scale);
}

void ShowConcertModel::ResetLocalPosition() {
    if (live2d) live2d->SetLocalPosition({});
    if (spine) spine->Object()->SetLocalPosition({});
}

void ShowConcertModel::ResetLocalScale() {
    if (live2d) live2d->SetLocalScale(Vec3::One);
    if (spine) spine->Object()->SetLocalScale(Vec3::One);
}

void ShowConcertModel::SetShow(bool active) {
    if (live2d) live2d->SetActiveSelf(active);
    if (spine) spine->Object()->SetActive(active);
}
} // namespace Game
