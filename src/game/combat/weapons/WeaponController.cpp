/*
 * Passes the animation requests of the girl above a weapon model on to the model's animators.
 * Enabling starts a search for her that ends in a subscription, and disabling undoes both. A
 * request has an effect only while the model is switched on and after it has started.
 */
#include "game/combat/weapons/WeaponController.h"
#include "engine/animation/AnimatorController.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorsSender.h"

REGISTER(Game::WeaponController)

namespace Game {
namespace {
constexpr float LookupIntervalSeconds = 0.05f;
}

void WeaponController::Play(const std::string& animationName) {
    if (!isOn || !sender) return;
    sender->Play(Engine::Animation::Hash(animationName));
    UpdateAnimatorEvent();
}

void WeaponController::UpdateAnimatorEvent() {
    if (!eventHandler) eventHandler = Object()->Get<AnimatorEventHandler>();
    if (!eventHandler || !sender) return;

    // A step of zero time lets the animators take up the new state at once, so the handler works
    // on that state within this frame.
    sender->Update(0);
    eventHandler->UpdateAnimatorLayers();
}

void WeaponController::AnimatorSenderBool(const std::string& animationName, bool isEnable) {
    if (sender) sender->AnimatorSenderBool(animationName, isEnable);
}

void WeaponController::Started() {
    sender = std::make_shared<AnimatorsSender>();
    sender->InitAnimatorRoot(Object());
}

void WeaponController::Enabled() { Start(EnumGetPlayerController()); }

void WeaponController::Disabled() {
    if (playCtrl) playCtrl->callWeaponAnimator.Remove(this, &WeaponController::Play);
    playCtrl = nullptr;
    // Otherwise a model disabled during the search could still subscribe later.
    StopRoutines();
}

Engine::Routine WeaponController::EnumGetPlayerController() {
    while (!Object()->Above<SchoolPlayerController>()) co_await Engine::Seconds(LookupIntervalSeconds);

    playCtrl = Object()->Above<SchoolPlayerController>();
    playCtrl->callWeaponAnimator.Add(this, &WeaponController::Play);
}
} // namespace Game
