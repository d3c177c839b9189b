#pragma once
#include "engine/scene/SceneObject.h"
#include "game/config/FeatureManage.h"

namespace Engine {
class Animator;
class AnimatorController;
} // namespace Engine

namespace Game {
// The animations of a girl's model in the cafe: the paths of its controllers.
struct NCafeConst {
    static std::string HairAnimatorPath(int girlId);
    static std::string CloakAnimatorPath(int girlId);
    static std::string PlayerAnimatorPath(int girlId);
    DESCRIBE(NCafeConst, (), HairAnimatorPath, CloakAnimatorPath, PlayerAnimatorPath)
};

// The body of a girl in the cafe: her outfit's parts, with the cafe's animations. Building it again replaces the old
// one; if a part is missing, that stays.
class NCafePlayerModel {
  public:
    // None: her current outfit, or that of a model. Default: her first one. Train: that one with the model's body.
    DEFINE_NESTED_ENUM(ModelMode, int, None = -1, Default, Train)

    using Node = Engine::Ref<Engine::SceneObject>;
    using AnimatorRef = Engine::Ref<Engine::Animator>;

    // Returns the animator of the girl's object.
    AnimatorRef Init(const Node& obj, int id, int modelId, ModelMode mode);

    const AnimatorRef& GetHeadAnimator() const { return hairAnimator; } // moves the hair, in spite of its name

    const AnimatorRef& GetCloakAnimator() const { return cloakAnimator; }

    DESCRIBE(NCafePlayerModel, (), Init, GetHeadAnimator, GetCloakAnimator)

  private:
    void SetControllers(int girlId, int modelId);

    AnimatorRef characterAnimator;
    AnimatorRef hairAnimator;
    AnimatorRef cloakAnimator;
};
} // namespace Game
