/*
 * Registers the bullet socket and gives its effect, spawn and frame hooks bodies that report their
 * names through NOT_BUILT. No hook calls another or keeps the references it receives.
 */
#include "combat/bullets/AddBulletSocket.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(AddBulletSocket)

auto AddBulletSocket::OnAddEffect(const Engine::Ref<SchoolBaseController>&, const Engine::Ref<Engine::SceneObject>&)
    -> void {
    NOT_BUILT("OnAddEffect");
}

// Takes the same pair of references as OnAddEffect but does not call DoRemove.
auto AddBulletSocket::OnRemoveEff(const Engine::Ref<SchoolBaseController>&, const Engine::Ref<Engine::SceneObject>&)
    -> void {
    NOT_BUILT("OnRemoveEff");
}

auto AddBulletSocket::DoAdd(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("DoAdd"); }

// Unlike DoAdd it gets no controller, and DoAdd keeps none for it.
auto AddBulletSocket::DoRemove() -> void { NOT_BUILT("DoRemove"); }

auto AddBulletSocket::OnSpawnBullet(int) -> void { NOT_BUILT("OnSpawnBullet"); }

auto AddBulletSocket::Frame() -> void { NOT_BUILT("Frame"); }
