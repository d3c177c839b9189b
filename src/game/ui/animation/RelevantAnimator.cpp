/*
 * Plays one state on a whole group of animators found by name, and switches an animator on after a
 * delay. An enabled component enters the manager's map under its object's name, and Active looks
 * that name up. The delay component stands apart and counts down by itself, frame by frame.
 */
#include "game/ui/animation/RelevantAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

REGISTER(Game::RelevantAnimator, DelayPlayAnimation)

using namespace Engine;

namespace Game {
void RelevantAnimator::Play(const std::string& state) {
    if (const auto animator = Object()->Get<Animator>()) animator->Play(state);
}

void RelevantAnimator::Enabled() { RelevantAnimatorMgr::Ins().Register(*this); }

void RelevantAnimator::Disabled() { RelevantAnimatorMgr::Ins().UnRegister(*this); }

RelevantAnimatorMgr& RelevantAnimatorMgr::Ins() {
    static RelevantAnimatorMgr instance;
    return instance;
}

void RelevantAnimatorMgr::Register(RelevantAnimator& relevant) {
    // Must come before `group` changes, since the old entry is found by that name; it also
    // prevents duplicates.
    UnRegister(relevant);
    relevant.group = relevant.Object()->Name();
    GetController(relevant.group).push_back(relevant);
}

void RelevantAnimatorMgr::UnRegister(RelevantAnimator& relevant) {
    std::erase(GetController(relevant.group), &relevant);
}

void RelevantAnimatorMgr::Active(const std::string& name, const std::string& state) {
    // Walks a copy, so a member that registers or unregisters meanwhile can't invalidate the loop.
    for (const Ref<RelevantAnimator>& member : Group(GetController(name)))
        if (member) member->Play(state);
}
} // namespace Game

void DelayPlayAnimation::Created() {
    if (!anim) anim = Object()->Get<Animator>();
    if (anim) anim->SetBool(animParam, false);
    delay = bRandom ? Random::Float(0, delayTime) : delayTime;
}

void DelayPlayAnimation::Started() {
    if (delay <= 0) Play();
}

void DelayPlayAnimation::Frame() {
    // Keeps Play from running again each frame once the delay is used up.
    if (delay <= 0) return;
    delay -= Time::Delta();
    if (delay <= 0) Play();
}

void DelayPlayAnimation::Play() {
    if (anim) anim->SetBool(animParam, true);
}
