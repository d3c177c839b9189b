/*
 * Forwards play, update and parameter calls to a list of animators gathered below one root object.
 * The list is filled by InitAnimatorRoot, or by GetAnimators when it is empty; the other calls use
 * it as it stands and do nothing while it is empty. A separate component takes over the clock of
 * its own animator.
 */
#include "game/effects/events/AnimatorsSender.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"

using namespace Engine;
REGISTER(AnimatorUpdateControl)

namespace Game {
void AnimatorsSender::InitAnimatorRoot(const Ref<SceneObject>& root) {
    objRoot = root;
    InitAnimators();
}

void AnimatorsSender::InitAnimators() {
    // Without a root the earlier list stays.
    if (objRoot) animators = objRoot->AllBelow<Animator>(Include::Inactive);
}

const AnimatorsSender::Animators& AnimatorsSender::GetAnimators() {
    if (animators.empty()) InitAnimators();
    return animators;
}

void AnimatorsSender::Play(std::string_view animName) { Play(Animation::Hash(animName)); }

void AnimatorsSender::Play(int animHash) {
    for (const auto& animator : animators)
        if (animator) animator->Play(animHash, /*layer=*/0, /*start=*/0);
}

void AnimatorsSender::Update(float deltaTime) {
    for (const auto& animator : animators)
        if (animator) animator->Update(deltaTime);
}

void AnimatorsSender::AnimatorSenderBool(std::string_view animName, bool isEnable) {
    AnimatorSenderBool(Animation::Hash(animName), isEnable);
}

void AnimatorsSender::AnimatorSenderBool(int animHash, bool isEnable) {
    for (const auto& animator : animators) {
        if (!animator || !animator->Controller()) continue;

        const AnimatorGraph& graph = *animator->Controller()->Graph();
        const int index = graph.FindParameter(animHash);
        if (index < 0) continue;

        const std::string& name = graph.parameters[index].name;
        // The old value must be compared before SetBool, or every animator would seem to have it
        // already and restart.
        if (animator->Bool(name) == isEnable) animator->Play(animator->Current().pathHash, /*layer=*/0, /*start=*/0);
        animator->SetBool(name, isEnable);
    }
}
} // namespace Game

void AnimatorUpdateControl::Created() {
    animator = Object()->Get<Animator>();
    if (animator) animator->SetEnabled(false);
}

void AnimatorUpdateControl::Frame() {
    // The exchange counts skipped time once: with 0.5 skipped and frames of 0.02, this one
    // advances by 0.52 and the next by 0.02.
    if (animator) animator->Update(std::exchange(_sumSkippedTime, 0) + Time::Delta());
}
