/*
 * Supplies linkable bodies for ScreenPointerEffect, where a call passes its method name to
 * NOT_BUILT and pool creation also returns a value-initialised reference.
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
#include "ui/dialogs/ScreenPointerEffect.h"

REGISTER(Game::ScreenPointerEffect)

auto Game::ScreenPointerEffect::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::ScreenPointerEffect::ShowEff(Engine::Vec2) -> void { NOT_BUILT("ShowEff"); }

auto Game::ScreenPointerEffect::Created() -> void { NOT_BUILT("Created"); }

auto Game::ScreenPointerEffect::Frame() -> void { NOT_BUILT("Frame"); }

// A string_view does not own its characters, so the caller's buffer must outlive the call, and the
// text need not end in a null character.
auto Game::ScreenPointerEffect::CreatePool(const std::string&, const Engine::Ref<Engine::SceneObject>&,
                                           std::basic_string_view<char>) -> Engine::Ref<Game::Pool> {
    NOT_BUILT("CreatePool");
    return {};
}

// TouchInfo is a non-const reference, so a caller must supply an existing object, not a temporary.
auto Game::ScreenPointerEffect::ShowBurst(Game::ScreenPointerEffect::TouchInfo&, Engine::Vec2) -> void {
    NOT_BUILT("ShowBurst");
}

auto Game::ScreenPointerEffect::Place(const Engine::Ref<Engine::SceneObject>&, Engine::Vec2) const -> void {
    NOT_BUILT("Place");
}

auto Game::ScreenPointerEffect::Free(Game::ScreenPointerEffect::TouchInfo&) -> void { NOT_BUILT("Free"); }
