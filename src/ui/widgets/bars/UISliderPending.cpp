/*
 * Registers UISlider with the engine's reflection and defines four of its methods. Each hands its
 * own name to NOT_BUILT and does nothing else, so SetValue leaves its argument unread.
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
#include "ui/widgets/bars/UISlider.h"

REGISTER(Game::UISlider)

auto Game::UISlider::SetValue(float) -> void { NOT_BUILT("SetValue"); }

auto Game::UISlider::Reset() -> void { NOT_BUILT("Reset"); }

auto Game::UISlider::UpdtePos() -> void { NOT_BUILT("UpdtePos"); }

auto Game::UISlider::Frame() -> void { NOT_BUILT("Frame"); }
