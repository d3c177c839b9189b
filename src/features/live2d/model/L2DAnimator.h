#pragma once
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton2D.h"

namespace Game {
class Live2DModel;

// Plays a model's motions, on an animator or else on a flat skeleton. With neither it does nothing.
class L2DAnimator {
  public:
    using AnimatorPtr = Engine::Ref<Engine::Animator>;
    using SkeletonPtr = Engine::Ref<Engine::Skeleton2D>;

    // What is playing.
    class L2DAnimatorStateInfo {
      public:
        bool IsName(const std::string& name) const;
        float length() const;         // seconds of one pass
        float normalizedTime() const; // passes, whole ones and the present one's share

        bool loops() const { return spine ? spine->Loops() : baseAnimatorStateInfo.loops; }

        Engine::StateInfo baseAnimatorStateInfo;
        SkeletonPtr spine;

        DESCRIBE_CLASS(L2DAnimatorStateInfo, ()) {
            MEMBERS(L2DAnimatorStateInfo, IsName)
            d.Property("length", &L2DAnimatorStateInfo::length);
            d.Property("normalizedTime", &L2DAnimatorStateInfo::normalizedTime);
        }
    };

    L2DAnimator(AnimatorPtr animator, const Engine::Ref<Live2DModel>& model);

    void SetLogWarnings(bool value) const;
    // Calls one of them. A skeleton then cuts to its next animation, unless the callback sets a fade.
    void CallFunc(const Engine::Callback<void(AnimatorPtr)>& pCall,
                  const Engine::Callback<void(SkeletonPtr)>& pSpineCall);
    bool enabled() const;
    L2DAnimatorStateInfo GetCurrentAnimatorStateInfo(int index) const;

    Engine::Ref<Engine::AnimatorController> runtimeAnimatorController() const {
        return baseAnimator ? baseAnimator->Controller() : nullptr;
    }

    AnimatorPtr baseAnimator;
    SkeletonPtr spine;

    DESCRIBE_CLASS(L2DAnimator, ()) {
        MEMBERS(L2DAnimator, baseAnimator, spine, CallFunc, GetCurrentAnimatorStateInfo)
        d.Property("enabled", &L2DAnimator::enabled);
        d.Property("runtimeAnimatorController", &L2DAnimator::runtimeAnimatorController);
    }
};
} // namespace Game
