/*
 * Puts one face on two kinds of players, so that callers needn't know which one a model has. The
 * animator wins wherever both exist; the skeleton, taken from the model's flat animation, is used
 * only without one. State queries return a small record that carries either the animator's state
 * or the skeleton itself, and its methods choose by whether the skeleton is set.
 */
#include "features/live2d/model/L2DAnimator.h"
#include "engine/reflect/Register.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DModel.h"

REGISTER(Game::L2DAnimator, Game::L2DAnimator::L2DAnimatorStateInfo)

namespace Game {
bool L2DAnimator::L2DAnimatorStateInfo::IsName(const std::string& name) const {
    return spine ? spine->Current() == name : baseAnimatorStateInfo.Is(name);
}

float L2DAnimator::L2DAnimatorStateInfo::length() const {
    if (!spine) return baseAnimatorStateInfo.length;
    // A skeleton that has no played time counts as length 0, which also keeps normalizedTime from
    // dividing by zero.
    return spine->PlayedTime() ? spine->Length(spine->Current()) : 0;
}

float L2DAnimator::L2DAnimatorStateInfo::normalizedTime() const {
    if (!spine) return baseAnimatorStateInfo.share;
    const float seconds = length();
    // Whole passes add up: 3 seconds into an animation of 2 seconds give 1.5.
    return seconds > 0 ? spine->PlayedTime().value_or(0) / seconds : 0;
}

L2DAnimator::L2DAnimator(AnimatorPtr animator, const Engine::Ref<Live2DModel>& model)
    : baseAnimator(std::move(animator)) {
    if (model && model->live2dAnimaton) spine = model->live2dAnimaton->skeleton;
}

void L2DAnimator::SetLogWarnings(bool value) const {
    if (baseAnimator) baseAnimator->SetWarnings(value);
}

void L2DAnimator::CallFunc(const Engine::Callback<void(AnimatorPtr)>& pCall,
                           const Engine::Callback<void(SkeletonPtr)>& pSpineCall) {
    if (baseAnimator) {
        pCall(baseAnimator);
        return;
    }
    if (!spine || !pSpineCall) return;
    // The callback's choice isn't known yet, so the fade from the present animation to each
    // possible next one is cleared. This must come before the call, or it would wipe out a fade
    // set there.
    if (!spine->Current().empty())
        for (const std::string& next : spine->Animations()) spine->SetFade(spine->Current(), next, 0);
    pSpineCall(spine);
}

bool L2DAnimator::enabled() const {
    if (baseAnimator) return baseAnimator->IsEnabled();
    return !spine || spine->IsEnabled();
}

L2DAnimator::L2DAnimatorStateInfo L2DAnimator::GetCurrentAnimatorStateInfo(int index) const {
    L2DAnimatorStateInfo info;
    if (baseAnimator)
        info.baseAnimatorStateInfo = baseAnimator->Current(index);
    else
        info.spine = spine;
    return info;
}
} // namespace Game
