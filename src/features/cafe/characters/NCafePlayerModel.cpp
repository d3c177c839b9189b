#include "features/cafe/characters/NCafePlayerModel.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/config/records/Features.h"
#include "game/effects/CharacterCustomization.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
REGISTER(NCafePlayerModel, NCafePlayerModel::ModelMode)

namespace {
using Node = Ref<SceneObject>;
using AnimatorRef = Ref<Animator>;

struct Part {
    std::string bone;
    std::string path; // empty if the outfit has none
};

Part PartOf(const FeatureManage::Feature& feature, emEquipType slot) {
    const auto* sockets = feature.Find(slot);
    return sockets && !sockets->empty() ? Part{sockets->begin()->first, sockets->begin()->second} : Part{};
}

// Returns null, with the given error, if there is no such prefab.
Node Make(const std::string& path, std::string_view error, int girlId) {
    const auto prefab = Assets::Load<SceneObject>(path, Cache::Unload::Temp10);
    if (prefab) return Scene::Copy(prefab);
    Logger::Error(error, girlId, path);
    return {};
}

// Puts a part on a bone of the girl. Without that bone the part ends.
AnimatorRef PutOn(const Node& girl, const std::string& bone, const Node& part) {
    const Node socket = Utils::SearchHierarchyForBone(girl, bone);
    if (!socket) {
        Logger::Error("NCafe: {0} has no bone \"{1}\" for {2}.", girl, bone, part);
        Scene::Destroy(part);
        return {};
    }
    Utils::ClearChild("", socket);
    Utils::SetParent(socket, part, /*bReset=*/true, /*bNotScale=*/false);
    part->SetActive(true);
    return part->Get<Animator>();
}

std::string FolderOf(const std::string& path) { return path.substr(0, path.find_last_of('/') + 1); }

Ref<AnimatorController> LoadController(const std::string& path, bool showError) {
    return Assets::Load<AnimatorController>(path, Cache::Unload::Temp10, showError);
}
} // namespace

NCafePlayerModel::AnimatorRef NCafePlayerModel::Init(const Node& obj, int id, int modelId, ModelMode mode) {
    if (!obj) return {};
    characterAnimator = obj->Get<Animator>();
    const bool isTraining = mode == ModelMode::Train && modelId >= 1;
    const int suitId = mode == ModelMode::Default || isTraining ? -1 : modelId;

    const auto feature = FeatureManage::GetDefaultFeature(id, suitId);
    const Part head = PartOf(feature, emEquipType::Head);
    Part body = PartOf(feature, emEquipType::Body);
    const Part hair = PartOf(feature, emEquipType::Hair);
    const Part cloak = PartOf(feature, emEquipType::Cloak);
    if (head.path.empty() || body.path.empty() || hair.path.empty()) return characterAnimator;
    if (isTraining) {
        if (const auto model = FeatureManage::GetModelInfoById(modelId))
            body.path = model->GetPath();
        else
            Logger::Error("[InitModel] 找不到模型信息, modelId={0}", modelId);
    }

    const Node headPart = Make(head.path, "咖啡馆加载角色头模型失败,妹子ID:{0} 资源路径:{1}", id);
    const Node bodyPart = Make(body.path, "咖啡馆加载角色身体模型失败,妹子ID:{0} 资源路径:{1}", id);
    const Node hairPart = Make(hair.path, "咖啡馆加载角色头发模型失败,妹子ID:{0} 资源路径:{1}", id);
    if (!headPart || !bodyPart || !hairPart) { // the old model stays
        for (const Node& part : {headPart, bodyPart, hairPart})
            if (part) Scene::Destroy(part);
        return characterAnimator;
    }

    for (const Node& old : obj->Children()) Scene::DestroyNow(old);
    Utils::SetParent(obj, headPart, /*bReset=*/true, /*bNotScale=*/false);
    if (const auto skeleton = headPart->Get<Animator>()) {
        if (characterAnimator) characterAnimator->SetAvatar(skeleton->Avatar());
        Scene::DestroyNow(skeleton);
    }
    obj->SetActive(true);
    CharacterCustomization::ComineMeshs(obj, headPart, bodyPart);
    Scene::Destroy(bodyPart);
    if (const auto skin = obj->Get<SkinnedMeshRenderer>()) skin->updatesWhileUnseen = true;

    hairAnimator = PutOn(obj, hair.bone, hairPart);
    cloakAnimator = {};
    if (const auto prefab =
            cloak.path.empty() ? Node() : Assets::Load<SceneObject>(cloak.path, Cache::Unload::Temp10, false))
        cloakAnimator = PutOn(obj, cloak.bone, Scene::Copy(prefab));
    SetControllers(id, modelId);

    obj->GetOrAdd<AnimatorEventHandler>()->LoadData(/*isReuseData=*/true);
    if (const auto face = obj->Get<PlayerExpression>()) {
        face->SetGirlIndex(id);
        face->SetSkinnedMeshRenderer(obj->Below<SkinnedMeshRenderer>());
    }
    return characterAnimator;
}

// The controllers lie beside those of the cafe, and are named after the girl.
void NCafePlayerModel::SetControllers(int girlId, int modelId) {
    constexpr int GirlWithPlainHair = 2;
    if (!characterAnimator) return;
    const AnimPath paths =
        FeatureManage::Instance().GetCafeAnimator(girlId, modelId >= 1 ? std::optional(modelId) : std::nullopt);
    const std::string name = Text::Format("NCafeGirl{0}_Animator", Text::PadLeft(std::to_string(girlId), 2, '0'));

    const std::string bodyPath = FolderOf(paths.bodyAnimator) + name + ".overrideController";
    if (const auto controller = LoadController(bodyPath, /*showError=*/true))
        characterAnimator->SetController(controller);
    else
        Logger::Error("NCafe: girl {0} has no animations at {1}.", girlId, bodyPath);

    const auto current = characterAnimator->Controller();
    if (!current) return;
    const auto dress = [&](const AnimatorRef& animator, const std::string& folder) {
        const std::string path = folder + current->Name() + "_H.overrideController";
        const auto controller = LoadController(path, /*showError=*/false);
        if (animator && controller) animator->SetController(controller);
        if (!controller) Logger::Warn("咖啡馆加载角色头发动画状态机失败,妹子ID:{0} 资源路径:{1}", girlId, path);
    };
    if (girlId != GirlWithPlainHair) dress(hairAnimator, FolderOf(paths.hairAnimator));
    if (cloakAnimator) dress(cloakAnimator, FolderOf(paths.cloakAnimator));
}
} // namespace Game
