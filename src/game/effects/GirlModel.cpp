/*
 * Assembles a character from separate head, body, hair and cloak prefabs. A GirlLook names the
 * parts and sockets, taken either from a suit or from the girl's usual models with a card's laid
 * over them. GirlModel::Build loads the parts, replaces the girl's children, merges the body's
 * meshes and hangs hair and cloak on bones. PutOnStage prepares the girl's face and layer for
 * display.
 */
#include "game/effects/GirlModel.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/config/records/Items.h"
#include "game/effects/CharacterCustomization.h"
#include "game/utils/Extension.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using ObjectPtr = GirlModel::ObjectPtr;

namespace {
// An empty path gives null without a load, so a look without a cloak causes no error.
ObjectPtr LoadGirlPart(const std::string& path, bool showError) {
    return path.empty() ? nullptr : Assets::Load<SceneObject>(path, Assets::Way::Temp10, showError);
}

// Returns the first socket of a slot and what hangs there.
std::pair<std::string, std::string> FirstSocket(const FeatureManage::Feature& feature, emEquipType slot) {
    const auto* sockets = feature.Find(slot);
    return sockets && !sockets->empty() ? *sockets->begin() : std::pair<const std::string, std::string>();
}

// An id of 0 or less leaves the path alone. That lets OfCard lay a card over the usual look: a
// card with only a hair model changes just the hair.
void Choose(std::string& path, int modelId) {
    if (modelId > 0) path = FeatureManage::GetGetModelInfoPathById(modelId);
}
} // namespace

std::optional<GirlLook> GirlLook::OfSuit(int girlId, int suitId) {
    const FeatureManage::Feature feature = FeatureManage::GetDefaultFeature(girlId, suitId);
    GirlLook look;
    look.head = FirstSocket(feature, emEquipType::Head).second;
    look.body = FirstSocket(feature, emEquipType::Body).second;
    std::tie(look.hairSocket, look.hair) = FirstSocket(feature, emEquipType::Hair);
    std::tie(look.cloakSocket, look.cloak) = FirstSocket(feature, emEquipType::Cloak);
    // The cloak is left out of this check because a look may do without one.
    if (look.head.empty() || look.body.empty() || look.hair.empty()) return std::nullopt;
    return look;
}

std::optional<GirlLook> GirlLook::OfCard(int girlId, const CharacterCardItemBaseInfo* card) {
    const auto usual = FeatureManage::GetGirlDefaultFeatureById(girlId);
    if (!usual) return std::nullopt;

    GirlLook look;
    Choose(look.head, usual->HeadModel);
    Choose(look.body, usual->BodyModel);
    Choose(look.hair, usual->HairModel);
    Choose(look.cloak, usual->CloakModel);
    if (card) {
        Choose(look.body, card->BodyModel);
        Choose(look.hair, card->HairModel);
        Choose(look.cloak, card->CloakModel);
    }
    if (const auto socket = FeatureManage::GetGirlSocketInfoById(static_cast<int>(emEquipType::Cloak)))
        look.cloakSocket = socket->SocketName1;
    return look;
}

std::optional<GirlModel> GirlModel::Build(const ObjectPtr& girl, const GirlLook& look) {
    const ObjectPtr headPrefab = LoadGirlPart(look.head, /*showError=*/true);
    const ObjectPtr bodyPrefab = LoadGirlPart(look.body, /*showError=*/true);
    const ObjectPtr hairPrefab = LoadGirlPart(look.hair, /*showError=*/true);
    // All required parts are loaded before anything is destroyed, so a failed build leaves the
    // girl as she was.
    if (!headPrefab || !bodyPrefab || !hairPrefab) return std::nullopt;

    // Removed at once, or the search for bones in Attach could still come upon the old model's.
    for (const ObjectPtr& old : girl->Children()) Scene::DestroyNow(old);

    GirlModel model{.head = Scene::Copy(headPrefab)};
    model.animator = PutHead(girl, model.head);
    const ObjectPtr body = Scene::Copy(bodyPrefab);
    CharacterCustomization::ComineMeshs(girl, model.head, body);
    // The copy only supplies meshes for the merge and isn't kept in the model.
    Scene::DestroyNow(body);

    const auto animatorOf = [](const ObjectPtr& part) { return part ? part->Get<Animator>() : nullptr; };
    model.hair = animatorOf(Attach(girl, hairPrefab, look.hairSocket));
    model.cloak = animatorOf(Attach(girl, LoadGirlPart(look.cloak, /*showError=*/false), look.cloakSocket));
    return model;
}

void GirlModel::PutOnStage(const ObjectPtr& girl, int girlId) {
    const auto face = girl->GetOrAdd<PlayerExpression>();
    face->SetGirlIndex(girlId);
    face->SetSkinnedMeshRenderer(girl->Get<SkinnedMeshRenderer>());
    Utils::setLayer(girl, Layers::ShowModel);
}

GirlModel::AnimatorPtr GirlModel::PutHead(const ObjectPtr& girl, const ObjectPtr& head) {
    const AnimatorPtr animator = girl->GetOrAdd<Animator>();
    if (!head) return animator;

    Utils::SetParent(girl, head, /*bReset=*/true, /*bNotScale=*/false);
    // The head's avatar moves to the girl's animator and the head's own animator goes, which
    // leaves the girl's to do the animating.
    if (const auto own = head->Get<Animator>()) {
        animator->SetAvatar(own->Avatar());
        Scene::DestroyNow(own);
    }
    return animator;
}

ObjectPtr GirlModel::Attach(const ObjectPtr& girl, const ObjectPtr& prefab, const std::string& socket) {
    if (!prefab) return nullptr;

    const ObjectPtr bone = FindBone(girl, socket);
    // A missing bone costs only this part: Build still succeeds, with a null animator for it.
    if (!bone) {
        Logger::Error("{0} has no bone \"{1}\" for {2}.", girl, socket, prefab);
        return nullptr;
    }
    const ObjectPtr part = Scene::Copy(prefab);
    Utils::SetParent(bone, part, /*bReset=*/true, /*bNotScale=*/false);
    return part;
}
} // namespace Game
