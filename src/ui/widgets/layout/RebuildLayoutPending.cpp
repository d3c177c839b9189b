/*
 * Registers RebuildLayout for reflection and defines its three methods, which pass their names to
 * NOT_BUILT.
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
#include "ui/widgets/layout/RebuildLayout.h"

REGISTER(Game::RebuildLayout)

auto Game::RebuildLayout::Begin(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("Begin"); }

auto Game::RebuildLayout::Process() -> Engine::Routine {
    NOT_BUILT("Process");
    // This co_return makes Process a coroutine, so its Routine comes from the call itself and not
    // from a return statement.
    co_return;
}

auto Game::RebuildLayout::Foreach(const Engine::SceneObject&, int) -> int {
    NOT_BUILT("Foreach");
    return {};
}
