/*
 * Puts together a girl's body with its animator and shows particle effects in step with her
 * animations. Init has to come first, as it stores the object that effects are copied under and
 * whose bones they are fixed to. OnBeginAnimation picks the effects for an animation, and Update
 * then shows each during its share of the playing time. Copies are kept by prefab path and used
 * again by later animations.
 */
#include "features/cafe/room/girls/RoomDiyPlayerModel.h"
#include "core/Logger.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "features/cafe/characters/NCafePlayerModel.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "game/assets/Assets.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/effects/GirlModel.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"

namespace Game {
namespace {
constexpr int FirstSuit = 0;

// Her first outfit normally has no pendant.
void PutOnPendant(const Engine::Ref<Engine::SceneObject>& girl, int girlId) {
    constexpr int PendantSocket = 2;
    const auto socket = FeatureManage::GetGirlSocketInfoById(PendantSocket);
    if (!socket) {
        Logger::Error("咖啡馆角色socketinfo为空角色id:{0}", girlId);
        return;
    }
    const auto feature = FeatureManage::GetDefaultFeature(girlId, FirstSuit);
    const auto* body = feature.Find(emEquipType::Body);
    // The path is empty if the feature has no body; then nothing is attached, without a note in
    // the log.
    const std::string path = body ? body->Get(socket->SocketName2) : "";
    if (path.empty()) return;
    GirlModel::Attach(girl, Assets::Load<Engine::SceneObject>(path, Assets::Way::Temp10), socket->SocketName2);
}
} // namespace

Engine::Ref<Engine::Animator> RoomDiyPlayerModel::Init(const ObjectPtr& girl, int girlId) {
    object = girl;
    const auto look = GirlLook::OfSuit(girlId, FirstSuit);
    const auto model = look ? GirlModel::Build(girl, *look) : std::nullopt;
    if (!model || !model->animator) return nullptr;

    const std::string path = NCafeConst::PlayerAnimatorPath(girlId);
    const auto controller = Assets::Load<Engine::AnimatorController>(path, Assets::Way::Temp10);
    if (!controller) {
        Logger::Error("RoomDiy: girl {0} has no animations at {1}", girlId, path);
        return nullptr;
    }
    model->animator->SetController(controller);
    // The hair has an animator of its own and gets the same controller as the body.
    if (model->hair) model->hair->SetController(controller);
    PutOnPendant(girl, girlId);
    girl->GetOrAdd<AnimatorEventHandler>()->LoadData(/*isReuseData=*/true);
    if (const auto skin = girl->Get<Engine::SkinnedMeshRenderer>()) skin->updatesWhileUnseen = true;
    return model->animator;
}

RoomDiyPlayerModel::ObjectPtr RoomDiyPlayerModel::ParticleOf(const std::string& path) {
    // A reference into the map, so the new copy is stored at once. If the prefab is missing, the
    // entry stays null and the next call tries again.
    ObjectPtr& own = dicParticles[path];
    const auto prefab = own ? nullptr : GirlsRooms().diyPool->GetActionParticle(path);
    if (prefab) own = Engine::Scene::Copy(prefab, {.parent = object});
    return own;
}

void RoomDiyPlayerModel::OnBeginAnimation(const std::string& name) {
    // Effects of the last animation are hidden before the list is cleared, since Update no longer
    // reaches them afterwards.
    for (const ItemState& state : particleStates)
        if (state.obj) state.obj->SetActive(false);
    particleStates.clear();
    for (const auto& [index, cfg] : GirlsRooms().tables.particles) {
        if (std::ranges::count(cfg->Actions, name) == 0) continue;
        const ObjectPtr effect = ParticleOf(cfg->Path);
        particleStates.push_back({effect, cfg});
        if (!effect) continue;
        // Stays hidden until Update finds that its time has come.
        effect->SetActive(false);
        // The parent is set first, because scale, position and angles are relative to it. If the
        // bone isn't found, the effect keeps the parent it had.
        if (const auto bone = Utils::SearchHierarchyForBone(object, cfg->Socket)) effect->SetParent(bone);
        effect->SetLocalScale(cfg->Scale);
        effect->SetLocalPosition(cfg->Position);
        effect->SetLocalAngles(cfg->Rotate);
    }
}

void RoomDiyPlayerModel::Update(float passes) {
    // Only the part within the present pass counts: 2.3 passes give 0.3, so an effect with the
    // times 0.2 and 0.5 is shown, in each pass anew.
    const float share = passes - std::floor(passes);
    for (const auto& [effect, cfg] : particleStates) {
        if (!effect) continue;
        const std::vector<float>& time = cfg->ShowTime;
        // Without exactly two times the effect is shown throughout.
        const bool isShown = time.size() != 2 || (share >= time[0] && share <= time[1]);
        if (effect->IsSwitchedOn() != isShown) effect->SetActive(isShown);
    }
}

// Only hiding needs work here: Update switches the present effects on again when their time comes.
void RoomDiyPlayerModel::SetActive(bool isShown) {
    if (isShown) return;
    for (const auto& [path, effect] : dicParticles)
        if (effect) effect->SetActive(false);
}
} // namespace Game
