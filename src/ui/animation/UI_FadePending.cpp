/*
 * Gives the UI_Fade methods bodies the linker can resolve, in which a call does nothing but pass
 * its method name to NOT_BUILT, and names the type to REGISTER at namespace scope.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/animation/UI_Fade.h"

REGISTER(Game::UI_Fade)

auto Game::UI_Fade::Init() -> void { NOT_BUILT("Init"); }

auto Game::UI_Fade::Display(bool) -> void { NOT_BUILT("Display"); }

auto Game::UI_Fade::UpdateColor(Engine::Color) -> void { NOT_BUILT("UpdateColor"); }

auto Game::UI_Fade::Frame() -> void { NOT_BUILT("Frame"); }
