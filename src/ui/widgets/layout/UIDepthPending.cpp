/*
 * Registers UIDepth, UI_Effect and SetLayers for reflection and defines their methods, each of
 * which passes its name to NOT_BUILT. No order or layer is kept or applied by these bodies.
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
#include "ui/widgets/layout/UIDepth.h"

REGISTER(Game::UIDepth)
REGISTER(Game::UI_Effect)
REGISTER(Game::SetLayers)

auto Game::UIDepth::SetOrder(int) -> void { NOT_BUILT("SetOrder"); }

// Both overloads pass the same text, so the name alone doesn't tell which of them was called.
auto Game::UIDepth::SetOrder(int, bool, bool) -> void { NOT_BUILT("SetOrder"); }

auto Game::UIDepth::UpdateOrder() -> void { NOT_BUILT("UpdateOrder"); }

auto Game::UIDepth::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_Effect::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SetLayers::SetThisLayer() -> void { NOT_BUILT("SetThisLayer"); }

auto Game::SetLayers::SetOrderLayer() -> void { NOT_BUILT("SetOrderLayer"); }

auto Game::SetLayers::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::SetLayers::Started() -> void { NOT_BUILT("Started"); }
