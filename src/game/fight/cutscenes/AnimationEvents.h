#pragma once
#include "game/fight/cutscenes/ZvEvent.h"

namespace Engine {
class Animator;
} // namespace Engine

// Drives animators by the cut-scene's clock: each update shows the state at the event's share of its length.
class ZvDrivenAnimation : public ZvEvent {
  public:
    using AnimatorPtr = Engine::Ref<Engine::Animator>;

  protected:
    using ZvEvent::ZvEvent;

    void Begin(const AnimatorPtr& animator, const std::string& state);
    void Advance(const AnimatorPtr& animator, const std::string& state, float sinceFire);

    float lastTime = 0; // of the last update

    DESCRIBE(ZvDrivenAnimation, (ZvEvent))
};

// Plays the state that is named like a clip.
class ZvNormalAnimationEvent : public ZvDrivenAnimation {
  public:
    std::string targetPath; // only kept
    AnimatorPtr animator;
    std::string animationClip;

    void OnFire() override;
    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvNormalAnimationEvent, (ZvDrivenAnimation), targetPath, animator, animationClip)
};

// The same for the player.
class ZvPlayerAnimationEvent : public ZvDrivenAnimation {
  public:
    std::string animationClip;

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    AnimatorPtr animator;

    DESCRIBE(ZvPlayerAnimationEvent, (ZvDrivenAnimation), animationClip)
};

class ZvPlayerAnimationNameEvent : public ZvDrivenAnimation {
  public:
    AnimatorPtr animator;
    std::string animationClip; // the state moves only with one
    std::string animationClipName;

    void OnFire() override;
    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvPlayerAnimationNameEvent, (ZvDrivenAnimation), animator, animationClip, animationClipName)
};

// Plays a state on the affected object. Meanwhile nothing else moves the animator.
class ZvPlayAnimator : public ZvDrivenAnimation {
  public:
    std::string stateName;
    bool includeChildren = false;
    bool syncNormalizedTime = false;

    ZvPlayAnimator() : ZvDrivenAnimation(Reverts::AtBoth) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    std::vector<AnimatorPtr> animators;

    DESCRIBE(ZvPlayAnimator, (ZvDrivenAnimation), stateName, includeChildren, syncNormalizedTime)
};

// Gives the affected object another controller, with its animation events.
class ZvSetAnimatorController : public ZvEvent {
  public:
    std::string animatorControllerPath;
    std::string stateName;
    bool includeChildren = false;

    void OnFire() override;

    DESCRIBE(ZvSetAnimatorController, (ZvEvent), animatorControllerPath, stateName, includeChildren)
};

class ZvSetAnimatorTriggerEvent : public ZvEvent {
  public:
    std::string valueName;

    void OnFire() override;

    DESCRIBE(ZvSetAnimatorTriggerEvent, (ZvEvent), valueName)
};
