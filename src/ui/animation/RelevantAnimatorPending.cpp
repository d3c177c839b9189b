#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/animation/RelevantAnimator.h"

REGISTER(Game::RelevantAnimator)
REGISTER(DelayPlayAnimation)

auto Game::RelevantAnimator::Play(const std::string&) -> void { NOT_BUILT("Play"); }

auto Game::RelevantAnimator::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::RelevantAnimator::Disabled() -> void { NOT_BUILT("Disabled"); }

Game::RelevantAnimatorMgr& Game::RelevantAnimatorMgr::Ins() {
    static RelevantAnimatorMgr instance;
    return instance;
}

auto Game::RelevantAnimatorMgr::Register(Game::RelevantAnimator&) -> void { NOT_BUILT("Register"); }

auto Game::RelevantAnimatorMgr::UnRegister(Game::RelevantAnimator&) -> void { NOT_BUILT("UnRegister"); }

auto Game::RelevantAnimatorMgr::Active(const std::string&, const std::string&) -> void { NOT_BUILT("Active"); }

auto DelayPlayAnimation::Play() -> void { NOT_BUILT("Play"); }

auto DelayPlayAnimation::Created() -> void { NOT_BUILT("Created"); }

auto DelayPlayAnimation::Started() -> void { NOT_BUILT("Started"); }

auto DelayPlayAnimation::Frame() -> void { NOT_BUILT("Frame"); }
