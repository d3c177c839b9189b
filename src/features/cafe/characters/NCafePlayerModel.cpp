/*
 * Builds the visible body of a girl and gives her body, hair and cloak their cafe animations. Init
 * chooses a look, swaps its body for training, has it built on her object and then calls
 * SetControllers. The body's controller goes first there, because the files for hair and cloak are
 * named after it. The animators kept here are those that NCafeGirl drives together with the
 * body's.
 */
#include "features/cafe/characters/NCafePlayerModel.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/config/records/Features.h"
#include "game/effects/GirlModel.h"
#include "game/effects/events/AnimatorEventHandler.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeConst, NCafePlayerModel, NCafePlayerModel::ModelMode)

namespace {
// The slash is kept: "a/b/c.x" gives "a/b/". Without a slash, npos + 1 wraps to 0 and the result
// is empty.
std::string FolderOf(const std::string& path) { return path.substr(0, path.find_last_of('/') + 1); }

Ref<AnimatorController> LoadController(const std::string& path, bool showError) {
    return Assets::Load<AnimatorController>(path, Cache::Unload::Temp10, showError);
}
} // namespace

std::string NCafeConst::HairAnimatorPath(int girlId) {
    return FeatureManage::Instance().GetCafeAnimator(girlId).hairAnimator;
}

std::string NCafeConst::CloakAnimatorPath(int girlId) {
    return FeatureManage::Instance().GetCafeAnimator(girlId).cloakAnimator;
}

std::string NCafeConst::PlayerAnimatorPath(int girlId) {
    return FeatureManage::Instance().GetCafeAnimator(girlId).bodyAnimator;
}

NCafePlayerModel::AnimatorRef NCafePlayerModel::Init(const Node& obj, int id, int modelId, ModelMode mode) {
    if (!obj) return {};
    characterAnimator = obj->Get<Animator>();
    const bool isTraining = mode == ModelMode::Train && modelId >= 1;
    // Training starts from suit -1, as Default does, and only the body is exchanged below. Train
    // with a model below 1 isn't training here, and uses that number as a suit.
    auto look = GirlLook::OfSuit(id, mode == ModelMode::Default || isTraining ? -1 : modelId);
    if (!look) return characterAnimator;
    if (isTraining) {
        if (const auto model = FeatureManage::GetModelInfoById(modelId))
            look->body = model->GetPath();
        else
            Logger::Error("[InitModel] 找不到模型信息, modelId={0}", modelId);
    }

    const auto model = GirlModel::Build(obj, *look);
    if (!model) return characterAnimator; // the old one stays
    // The three animators change only once a build has succeeded, so after a failure they still
    // belong to the body that stays. SetControllers needs the new ones.
    characterAnimator = model->animator;
    hairAnimator = model->hair;
    cloakAnimator = model->cloak;
    if (const auto skin = obj->Get<SkinnedMeshRenderer>()) skin->updatesWhileUnseen = true;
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
    // Girl 7 gives "NCafeGirl07_Animator". Only the folder of the configured path is used, and
    // this name replaces its file.
    const std::string name = Text::Format("NCafeGirl{0}_Animator", Text::PadLeft(std::to_string(girlId), 2, '0'));

    const std::string bodyPath = FolderOf(paths.bodyAnimator) + name + ".overrideController";
    if (const auto controller = LoadController(bodyPath, /*showError=*/true))
        characterAnimator->SetController(controller);
    else
        Logger::Error("NCafe: girl {0} has no animations at {1}.", girlId, bodyPath);

    // It is read back from the animator, so if the load above failed, the controller that was
    // there before gives the name for hair and cloak.
    const auto current = characterAnimator->Controller();
    if (!current) return;
    const auto dress = [&](const AnimatorRef& animator, const std::string& folder) {
        const std::string path = folder + current->Name() + "_H.overrideController";
        // A missing file is tolerated: it gives a warning, and the part keeps the controller it
        // has.
        const auto controller = LoadController(path, /*showError=*/false);
        if (animator && controller) animator->SetController(controller);
        if (!controller) Logger::Warn("咖啡馆加载角色头发动画状态机失败,妹子ID:{0} 资源路径:{1}", girlId, path);
    };
    if (girlId != GirlWithPlainHair) dress(hairAnimator, FolderOf(paths.hairAnimator));
    // Testing the animator first spares a girl without a cloak the load and its warning.
    if (cloakAnimator) dress(cloakAnimator, FolderOf(paths.cloakAnimator));
}
} // namespace Game
