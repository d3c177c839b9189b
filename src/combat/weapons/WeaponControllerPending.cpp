/*
 * Registers Game::WeaponController for reflection and defines methods that hand their own name to
 * NOT_BUILT and do no other work. One of them is a coroutine, the rest are plain calls.
 */
#include "combat/weapons/WeaponController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::WeaponController)

auto Game::WeaponController::Play(const std::string&) -> void { NOT_BUILT("Play"); }

auto Game::WeaponController::UpdateAnimatorEvent() -> void { NOT_BUILT("UpdateAnimatorEvent"); }

auto Game::WeaponController::AnimatorSenderBool(const std::string&, bool) -> void { NOT_BUILT("AnimatorSenderBool"); }

auto Game::WeaponController::Started() -> void { NOT_BUILT("Started"); }

auto Game::WeaponController::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::WeaponController::Disabled() -> void { NOT_BUILT("Disabled"); }

// The co_return makes this a coroutine even though it waits for nothing. A call creates an
// Engine::Routine, and that type decides whether the body runs at once or on the first resume.
auto Game::WeaponController::EnumGetPlayerController() -> Engine::Routine {
    NOT_BUILT("EnumGetPlayerController");
    co_return;
}
