/*
 * Registers UIScanlineImage for reflection and defines its Enabled and Disabled methods. Both pass
 * their names to NOT_BUILT and change nothing on the image themselves.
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
#include "ui/widgets/materials/UIScanlineImage.h"

REGISTER(Game::UIScanlineImage)

auto Game::UIScanlineImage::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::UIScanlineImage::Disabled() -> void { NOT_BUILT("Disabled"); }
