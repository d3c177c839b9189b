/*
 * Plays animator states in step with a cut-scene: OnFire starts a state, and OnProcess moves it on
 * by the time since the firing. ZvDrivenAnimation holds the shared part: Begin starts the state
 * and resets lastTime, Advance places it and steps the animator. ZvPlayAnimator does its own
 * stepping, because it serves several animators, and keeps them disabled until Revert. The
 * controller and trigger events do all their work in OnFire.
 */
#include "game/fight/cutscenes/AnimationEvents.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"
#include <cmath>

using namespace Engine;
using Game::Logger;

REGISTER(ZvDrivenAnimation, ZvNormalAnimationEvent, ZvPlayerAnimationEvent, ZvPlayerAnimationNameEvent, ZvPlayAnimator,
         ZvSetAnimatorController, ZvSetAnimatorTriggerEvent)

namespace {
constexpr int BaseLayer = 0;

// Returns the animators of an event's object; nothing, and logs it, if there are none.
std::vector<Ref<Animator>> AnimatorsOf(const CutSceneEvent& event, bool includeChildren) {
    const auto object = event.AffectedObject();
    std::vector<Ref<Animator>> animators;
    if (object && includeChildren) animators = object->AllBelow<Animator>();
    if (object && !includeChildren && object->Get<Animator>()) animators.push_back(object->Get<Animator>());
    if (animators.empty()) Logger::Error("{0}: the object has no animator", event.Describe());
    return animators;
}

bool CanPlay(const Ref<Animator>& animator) { return animator && animator->Controller(); }

// Returns whether both are there, and logs which one isn't.
bool HasBoth(const Ref<Animator>& animator, const std::string& clip) {
    if (!animator) Logger::Error("动画控制器没有");
    if (animator && clip.empty()) Logger::Error("动画片段没有");
    return animator && !clip.empty();
}
} // namespace

void ZvDrivenAnimation::Begin(const AnimatorPtr& animator, const std::string& state) {
    animator->Play(state, BaseLayer);
    lastTime = 0;
}

void ZvDrivenAnimation::Advance(const AnimatorPtr& animator, const std::string& state, float sinceFire) {
    // With a length of 2, a time of 0.5 gives position 0.25; without a length the position is 1,
    // the end of the state.
    animator->Play(state, BaseLayer, length > 0 ? sinceFire / length : 1);
    // The exchange stores the new time and yields the old one: calls at 0.5 and then 0.75 step the
    // animator by 0.25.
    animator->Update(sinceFire - std::exchange(lastTime, sinceFire));
}

void ZvNormalAnimationEvent::OnFire() {
    if (HasBoth(animator, animationClip)) Begin(animator, animationClip);
}

void ZvNormalAnimationEvent::OnProcess(float sinceFire) {
    // A missing animator or clip is logged at each update, while an animator without a controller
    // is passed over silently.
    if (!animator || animationClip.empty())
        Logger::Error("没找到动画控制器或者动画");
    else if (CanPlay(animator))
        Advance(animator, animationClip, sinceFire);
}

// The animator is looked up below the player at each firing and kept for OnProcess, which does
// nothing while there is none.
void ZvPlayerAnimationEvent::OnFire() {
    const ObjectPtr player = PlayerObject();
    if (!player) return;
    animator = player->Below<Animator>();
    if (HasBoth(animator, animationClip)) Begin(animator, animationClip);
}

void ZvPlayerAnimationEvent::OnProcess(float sinceFire) {
    if (animator && !animationClip.empty()) Advance(animator, animationClip, sinceFire);
}

void ZvPlayerAnimationNameEvent::OnFire() {
    if (animator) Begin(animator, animationClipName);
}

void ZvPlayerAnimationNameEvent::OnProcess(float sinceFire) {
    // `animationClip` is only a switch here; the state that plays is `animationClipName`.
    if (animator && !animationClip.empty()) Advance(animator, animationClipName, sinceFire);
}

void ZvPlayAnimator::OnFire() {
    if (!Object()->IsActive()) {
        Logger::Error("ZvPlayAnimator's activeInHierarchy is false");
        return;
    }
    if (stateName.empty()) {
        Logger::Error("{0}: the animation's name is missing", Describe());
        return;
    }
    animators = AnimatorsOf(*this, includeChildren);
    for (const auto& animator : animators) {
        // An animator without a controller stays in the list, but OnProcess and Revert pass it
        // over by the same check.
        if (!CanPlay(animator)) continue;
        Begin(animator, stateName);
        animator->SetEnabled(false); // only this event moves it now
    }
    if (!animators.empty()) SetPending();
}

void ZvPlayAnimator::OnProcess(float sinceFire) {
    for (const auto& animator : animators) {
        if (!CanPlay(animator)) continue;
        // Without `syncNormalizedTime` the state is not placed by its share of the length; it just
        // runs on by the time passed.
        if (syncNormalizedTime) animator->Play(stateName, BaseLayer, length > 0 ? sinceFire / length : 1);
        animator->Update(sinceFire - lastTime);
    }
    // Set after the loop so that all animators get the same step. Advance renews lastTime at once,
    // which would leave a step of 0 for the second animator.
    lastTime = sinceFire;
}

// They go on from where the event would have left them.
void ZvPlayAnimator::Revert() {
    // Stopped at 1.5 of a length of 2, the animators are moved on by the remaining 0.5; at or past
    // the end nothing is left.
    const float left = length > 0 && lastTime < length ? length - std::fmod(lastTime, length) : 0;
    // Taking the list away makes a second call find nothing to do.
    for (const auto& animator : std::exchange(animators, {})) {
        if (!CanPlay(animator)) continue;
        if (left > 0) animator->Update(left);
        animator->SetEnabled(true);
    }
}

void ZvSetAnimatorController::OnFire() {
    const auto animators = AnimatorsOf(*this, includeChildren);
    if (animators.empty()) return;
    // Only the first animator gets the controller, even with `includeChildren`.
    const auto& animator = animators[0];
    animator->SetController(nullptr); // so that the same one starts anew, too
    animator->SetController(
        Game::AssetCache::LoadObject<AnimatorController>(animatorControllerPath, Game::AssetCache::ObjectRef::Always));
    // The animator may sit on a child, so the event handler is bound to the animator's own object
    // and not to the affected one.
    const ObjectPtr object = animator->Object();
    Game::Utils::CheckandBindComponent<AnimatorEventHandler>(object, /*bEnable=*/true)->LoadData(/*isReuseData=*/true);
    // Comes after SetController, since the state has to be played by the new controller.
    if (!stateName.empty()) animator->Play(stateName, BaseLayer);
    Logger::Info("ZvSetAnimatorController success {0} -> {1}", AffectedObject()->Name(), animatorControllerPath);
}

void ZvSetAnimatorTriggerEvent::OnFire() {
    const auto object = AffectedObject();
    const auto animator = object ? object->Get<Animator>() : nullptr;
    if (!animator || valueName.empty())
        Logger::Warn("{0}: {1}", Describe(), animator ? "the trigger's name is missing" : "there is no animator");
    else
        animator->SetTrigger(valueName);
}
