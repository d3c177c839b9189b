/*
 * Registers the shield, fixed arrow and taunt bullets and defines their start, contact and removal
 * hooks. The hooks report their names through NOT_BUILT and track no units, so a contact that
 * begins leaves nothing to undo when it ends. The shield's two queries return 0 and an empty
 * pointer.
 */
#include "combat/bullets/PlacedBullets.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolEnergyShieldBullet)
REGISTER(Game::SchoolFixedArrowBullet)
REGISTER(Game::SchoolTauntBullet)

auto Game::SchoolEnergyShieldBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolEnergyShieldBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolEnergyShieldBullet::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Game::SchoolEnergyShieldBullet::ContactEnded(Engine::Collider&) -> void { NOT_BUILT("ContactEnded"); }

// The amount is not read, and the result is 0 for 10 damage as for 1000. No shield strength is
// lowered.
auto Game::SchoolEnergyShieldBullet::TakeDamage(int) -> int {
    NOT_BUILT("TakeDamage");
    return {};
}

// The pointer is empty for every collider, so callers must test it before reaching the unit. The
// contact hooks above do not call this.
auto Game::SchoolEnergyShieldBullet::ProtectedUnit(const Engine::Collider&) const
    -> std::shared_ptr<Game::DamageCompent> {
    NOT_BUILT("ProtectedUnit");
    return {};
}

auto Game::SchoolFixedArrowBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolFixedArrowBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

// Does not call Rotate, so a physics step leaves the arrow's angle as it was.
auto Game::SchoolFixedArrowBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

auto Game::SchoolFixedArrowBullet::Rotate(float) -> void { NOT_BUILT("Rotate"); }

auto Game::SchoolTauntBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolTauntBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

// Nothing is released here, and the two hooks that receive a collider or an enemy keep neither.
auto Game::SchoolTauntBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolTauntBullet::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

// The enemy arrives as a const reference to a Ref, so no copy of the handle is made for the call.
auto Game::SchoolTauntBullet::onBornEnemyHandle(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("onBornEnemyHandle");
}
