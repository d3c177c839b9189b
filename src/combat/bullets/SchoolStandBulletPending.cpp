/*
 * Defines three standing bullet types whose methods report their name to NOT_BUILT and do no area,
 * homing or detonation work. Results returned by value are false or zero, while both GetHitPawn
 * versions throw because they return references. SetAreaOn leaves nothing for IsActing to read,
 * and no fixed update reaches Beat or Creep.
 */
#include "combat/bullets/SchoolStandBullet.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolStandBullet)
REGISTER(Game::SchoolDragonBullet)
REGISTER(Game::SchoolTriggerStandBullet)

auto Game::SchoolStandBullet::moveSpeed() const -> float {
    // With a speed of 0, distance over any time is 0, and a time computed as distance / speed is
    // not finite for a non-zero distance.
    NOT_BUILT("moveSpeed");
    return {};
}

auto Game::SchoolStandBullet::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolStandBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolStandBullet::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolStandBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

auto Game::SchoolStandBullet::DealDamageCheck(const Engine::Ref<SchoolBaseController>&) -> bool {
    NOT_BUILT("DealDamageCheck");
    return {};
}

auto Game::SchoolStandBullet::Created() -> void { NOT_BUILT("Created"); }

auto Game::SchoolStandBullet::GetHitPawn() -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("GetHitPawn");
    // The caller is promised a reference to an existing vector, and this body has none to offer,
    // so it leaves by exception and not with a dangling reference to a temporary.
    throw std::logic_error("Game::SchoolStandBullet::GetHitPawn is not built");
}

auto Game::SchoolStandBullet::IsActing() const -> bool {
    NOT_BUILT("IsActing");
    return {};
}

auto Game::SchoolStandBullet::CalcRange() -> void { NOT_BUILT("CalcRange"); }

auto Game::SchoolStandBullet::Creep(Game::DamageCompent&) -> void { NOT_BUILT("Creep"); }

auto Game::SchoolStandBullet::FindHoming(Game::DamageCompent&) -> void { NOT_BUILT("FindHoming"); }

auto Game::SchoolStandBullet::Beat(Game::DamageCompent&) -> void { NOT_BUILT("Beat"); }

auto Game::SchoolStandBullet::CastCarrySkill(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("CastCarrySkill");
}

auto Game::SchoolStandBullet::SetAreaOn(bool) -> void { NOT_BUILT("SetAreaOn"); }

// The collider is const here, while the moving bullet's doTrigger takes it as non-const, so the
// two signatures are not interchangeable.
auto Game::SchoolStandBullet::doTrigger(const Engine::Collider&) -> void { NOT_BUILT("doTrigger"); }

// A span does not own its ints: the caller's array has to stay alive for the length of the call.
// Empty and filled spans both give false.
auto Game::SchoolStandBullet::TryDetonate(std::span<const int>) -> bool {
    NOT_BUILT("TryDetonate");
    return {};
}

auto Game::SchoolDragonBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolDragonBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

auto Game::SchoolDragonBullet::GetHitPawn() -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("GetHitPawn");
    // The text names SchoolDragonBullet, which separates this failure from the one thrown by the
    // SchoolStandBullet version.
    throw std::logic_error("Game::SchoolDragonBullet::GetHitPawn is not built");
}

auto Game::SchoolTriggerStandBullet::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolTriggerStandBullet::CustomFixedUpdate() -> void { NOT_BUILT("CustomFixedUpdate"); }

auto Game::SchoolTriggerStandBullet::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::SchoolTriggerStandBullet::CheckDefend(const Game::SchoolBulletBase&) const -> bool {
    // The bullet passed in is not examined and DefendsAgainst is not consulted; both answer false
    // independently.
    NOT_BUILT("CheckDefend");
    return {};
}

auto Game::SchoolTriggerStandBullet::DefendsAgainst(const Engine::Ref<SchoolBaseController>&) const -> bool {
    NOT_BUILT("DefendsAgainst");
    return {};
}
