#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/animation/CameraFadeIn.h"

REGISTER(StateMachine::Actions::CameraFadeIn)

auto StateMachine::Actions::CameraFadeIn::Reset() -> void { NOT_BUILT("Reset"); }

auto StateMachine::Actions::CameraFadeIn::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto StateMachine::Actions::CameraFadeIn::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto StateMachine::Actions::CameraFadeIn::OnExit() -> void { NOT_BUILT("OnExit"); }

auto StateMachine::Actions::CameraFadeIn::OnGui() -> void { NOT_BUILT("OnGui"); }

auto StateMachine::Actions::CameraFadeIn::Init() -> void { NOT_BUILT("Init"); }
