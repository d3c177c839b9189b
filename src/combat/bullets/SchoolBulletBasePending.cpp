/*
 * Supplies linkable definitions for the base bullet class that carry no bullet behaviour. Every
 * SchoolBulletBase method passes its own name to NOT_BUILT and touches no member, parameter or
 * list. Where control gets past that marker, a void method simply ends, a method returning by
 * value hands back a value-initialised result, and the two returning a vector by reference throw
 * std::logic_error. No method calls another, so these bodies share no state and impose no call
 * order. The nested WeaponOfShot differs: its constructor and destructor are empty and carry no
 * marker.
 */
#include "combat/bullets/SchoolBulletBase.h"
#include "combat/girls/SchoolPlayerController.h"
#include "config/records/Bullets.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// These lines stand at namespace scope, outside any function, so no method below has to be called
// for them to take effect.
REGISTER(Game::SubBullet)
REGISTER(Game::SchoolBulletBase)

auto Game::SchoolBulletBase::GetOrAdd(Engine::SceneObject&, emBulletMoveType) -> Engine::Ref<Game::SchoolBulletBase> {
    // Neither the scene object nor the move type is read, so nothing is looked up or attached. The
    // Ref that follows the marker is value-initialised and does not refer to the object passed in.
    NOT_BUILT("GetOrAdd");
    return {};
}

// False comes back whatever is passed, and the Ref is not kept, so an add has no effect on
// BulletCount or FindInBulletList.
auto Game::SchoolBulletBase::AddToBulletList(const Engine::Ref<Game::SchoolBulletBase>&) -> bool {
    NOT_BUILT("AddToBulletList");
    return {};
}

auto Game::SchoolBulletBase::RemoveFromBulletList(const Engine::Ref<Game::SchoolBulletBase>&) -> void {
    NOT_BUILT("RemoveFromBulletList");
}

// The number is the constant 0, not the size of a list: three calls to AddToBulletList followed by
// this one still give 0.
auto Game::SchoolBulletBase::BulletCount() -> int {
    NOT_BUILT("BulletCount");
    return {};
}

auto Game::SchoolBulletBase::FindInBulletList(int) -> Engine::Ref<Game::SchoolBulletBase> {
    NOT_BUILT("FindInBulletList");
    return {};
}

// Neither the controller nor the int takes part in the result, so two different pairs of arguments
// cannot be told apart by what comes back.
auto Game::SchoolBulletBase::FindBullet(const Engine::Ref<SchoolBaseController>&, int)
    -> Engine::Ref<Game::SchoolBulletBase> {
    NOT_BUILT("FindBullet");
    return {};
}

auto Game::SchoolBulletBase::RequestRemoveBullet(const Engine::Ref<SchoolBaseController>&, int) -> bool {
    NOT_BUILT("RequestRemoveBullet");
    return {};
}

auto Game::SchoolBulletBase::OverlapSector(Engine::Vec3, Engine::Vec3, float, float)
    -> const std::vector<Engine::Ref<Game::SchoolBulletBase>>& {
    // The result is a reference, so a plain default cannot stand in for it: returning {} would tie
    // it to a temporary vector that is gone once the call ends. Throwing means the caller never
    // holds such a reference.
    NOT_BUILT("OverlapSector");
    throw std::logic_error("Game::SchoolBulletBase::OverlapSector is not built");
}

auto Game::SchoolBulletBase::OverlapRect(Engine::Vec3, Engine::Vec3, float, float)
    -> const std::vector<Engine::Ref<Game::SchoolBulletBase>>& {
    NOT_BUILT("OverlapRect");
    // The message carries the qualified method name, so a handler that prints what() can tell this
    // query from OverlapSector.
    throw std::logic_error("Game::SchoolBulletBase::OverlapRect is not built");
}

auto Game::SchoolBulletBase::Init() -> void { NOT_BUILT("Init"); }

auto Game::SchoolBulletBase::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolBulletBase::_Destroy() -> void { NOT_BUILT("_Destroy"); }

auto Game::SchoolBulletBase::EndBullet() -> void { NOT_BUILT("EndBullet"); }

// The optional separates "no position" (std::nullopt) from the point (0, 0, 0). Neither is
// recorded, and DoSetLandingPos is not reached from here.
auto Game::SchoolBulletBase::SetLandingPos(std::optional<Engine::Vec3>) -> void { NOT_BUILT("SetLandingPos"); }

auto Game::SchoolBulletBase::DoSetLandingPos(std::optional<Engine::Vec3>) -> void { NOT_BUILT("DoSetLandingPos"); }

auto Game::SchoolBulletBase::AddMoveDirOffsetAngle(float) -> void { NOT_BUILT("AddMoveDirOffsetAngle"); }

auto Game::SchoolBulletBase::Frozen(float) -> void { NOT_BUILT("Frozen"); }

auto Game::SchoolBulletBase::PutOnRoad() -> void { NOT_BUILT("PutOnRoad"); }

auto Game::SchoolBulletBase::FindRoadPosition(Engine::Vec3) -> Engine::Vec3 {
    // The input point does not come back unchanged: whatever position is passed, the result is the
    // same value-initialised Vec3. A caller that assigns it straight to a position loses the old
    // one.
    NOT_BUILT("FindRoadPosition");
    return {};
}

auto Game::SchoolBulletBase::ReflashScale(bool) -> void { NOT_BUILT("ReflashScale"); }

auto Game::SchoolBulletBase::SetCollideRadius() -> void { NOT_BUILT("SetCollideRadius"); }

auto Game::SchoolBulletBase::DeltaTime() const -> float {
    // A step of 0 makes any product with it vanish, for example a speed of 12 gives 12 * 0 = 0
    // distance. Dividing by it yields infinity or NaN, not a usable rate.
    NOT_BUILT("DeltaTime");
    return {};
}

auto Game::SchoolBulletBase::CheckColliderTag(const Engine::Ref<SchoolBaseController>&, const Engine::Collider&)
    -> bool {
    NOT_BUILT("CheckColliderTag");
    return {};
}

// This overload and the Collider one below pass the same text to NOT_BUILT, so that text alone
// does not say which of them was reached. Both report false.
auto Game::SchoolBulletBase::DealDamage(const Engine::Ref<SchoolBaseController>&, bool) -> bool {
    NOT_BUILT("DealDamage");
    return {};
}

auto Game::SchoolBulletBase::DealDamage(const Engine::Collider&, bool) -> bool {
    NOT_BUILT("DealDamage");
    return {};
}

auto Game::SchoolBulletBase::OnHitObstruct(const Engine::Ref<Engine::Collider>&) -> void { NOT_BUILT("OnHitObstruct"); }

auto Game::SchoolBulletBase::ShowHitObstructEff(const Engine::Ref<Engine::Collider>&) -> void {
    NOT_BUILT("ShowHitObstructEff");
}

auto Game::SchoolBulletBase::ShowEff(EPawnMeshMaterialType, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("ShowEff");
}

// Passing strings selects this overload, and passing a mesh material selects the one above. The
// last argument may be std::nullopt, which is distinct from a position at the origin.
auto Game::SchoolBulletBase::ShowEff(const std::string&, const std::string&, const Engine::Ref<SchoolBaseController>&,
                                     std::optional<Engine::Vec3>) -> void {
    NOT_BUILT("ShowEff");
}

auto Game::SchoolBulletBase::SaveDamageAttribute() -> void { NOT_BUILT("SaveDamageAttribute"); }

auto Game::SchoolBulletBase::UseDamageAttribute() -> void { NOT_BUILT("UseDamageAttribute"); }

auto Game::SchoolBulletBase::DelayUseDamageAttribute() -> void { NOT_BUILT("DelayUseDamageAttribute"); }

auto Game::SchoolBulletBase::RecoverDamageAttribute() -> void { NOT_BUILT("RecoverDamageAttribute"); }

auto Game::SchoolBulletBase::TryGetMagicValues(int) const -> std::span<const int> {
    // The span is empty: a range-for over it runs zero times, but front() or [0] on it is
    // undefined, so callers must check empty() first.
    NOT_BUILT("TryGetMagicValues");
    return {};
}

auto Game::SchoolBulletBase::DoRepel(Game::DamageCompent&) -> void { NOT_BUILT("DoRepel"); }

auto Game::SchoolBulletBase::bindParentBsSpeed() const -> std::optional<float> {
    // An empty optional is not a speed of 0. value_or(5.0f) on it gives 5, while dereferencing it
    // without a check is undefined.
    NOT_BUILT("bindParentBsSpeed");
    return {};
}

auto Game::SchoolBulletBase::Created() -> void { NOT_BUILT("Created"); }

auto Game::SchoolBulletBase::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SchoolBulletBase::Destroyed() -> void { NOT_BUILT("Destroyed"); }

// Both parameters are unnamed and the body is empty, so constructing this object does nothing to
// the bullet it receives.
Game::SchoolBulletBase::WeaponOfShot::WeaponOfShot(Game::SchoolBulletBase&,
                                                   Game::SchoolBulletBase::WeaponOfShot::Swap) {}

// Nothing is put back when the object leaves scope, which agrees with the constructor having
// swapped nothing.
Game::SchoolBulletBase::WeaponOfShot::~WeaponOfShot() {}

auto Game::SchoolBulletBase::LauncherCombat() const -> std::shared_ptr<Game::DamageCompent> {
    // The shared_ptr is null, so its result has to be tested before any use of ->.
    NOT_BUILT("LauncherCombat");
    return {};
}

auto Game::SchoolBulletBase::HasMagic(int) const -> bool {
    NOT_BUILT("HasMagic");
    return {};
}

auto Game::SchoolBulletBase::MoveParam(unsigned long, float) const -> float {
    // The float argument is not handed back as a fallback: MoveParam(2, 1.5f) gives 0, not 1.5.
    NOT_BUILT("MoveParam");
    return {};
}

auto Game::SchoolBulletBase::MoveBy(Engine::Vec3) -> void { NOT_BUILT("MoveBy"); }

auto Game::SchoolBulletBase::TurnAboutUp(float) -> void { NOT_BUILT("TurnAboutUp"); }

auto Game::SchoolBulletBase::CanHit(const Engine::Ref<SchoolBaseController>&) const -> bool {
    NOT_BUILT("CanHit");
    return {};
}

auto Game::SchoolBulletBase::SceneryHitEffect(const Engine::Ref<Engine::Collider>&) const
    -> std::pair<std::basic_string<char>, std::basic_string<char>> {
    // Both strings of the pair are empty, so a caller tests first.empty() and second.empty()
    // separately, there being no null form of the pair.
    NOT_BUILT("SceneryHitEffect");
    return {};
}

auto Game::SchoolBulletBase::LeavePlacedBullets() -> void { NOT_BUILT("LeavePlacedBullets"); }

auto Game::SchoolBulletBase::CastDestroySkills() -> void { NOT_BUILT("CastDestroySkills"); }

auto Game::SchoolBulletBase::ReadMagic(Game::DamageCompent&) -> float {
    NOT_BUILT("ReadMagic");
    return {};
}

auto Game::SchoolBulletBase::ReadSize() -> void { NOT_BUILT("ReadSize"); }

auto Game::SchoolBulletBase::ReadSubBullets() -> void { NOT_BUILT("ReadSubBullets"); }

auto Game::SchoolBulletBase::TurnByMagic(Game::DamageCompent&) -> void { NOT_BUILT("TurnByMagic"); }

auto Game::SchoolBulletBase::PullIntoBlackHole(Game::DamageCompent&) -> void { NOT_BUILT("PullIntoBlackHole"); }

auto Game::SchoolBulletBase::Grow() -> void { NOT_BUILT("Grow"); }

auto Game::SchoolBulletBase::CastSubBullets(Game::DamageCompent&) -> void { NOT_BUILT("CastSubBullets"); }

auto Game::SchoolBulletBase::UpdateSize() -> void { NOT_BUILT("UpdateSize"); }

auto Game::SchoolBulletBase::HidePartsForDelay() -> void { NOT_BUILT("HidePartsForDelay"); }

auto Game::SchoolBulletBase::ShowHiddenParts() -> void { NOT_BUILT("ShowHiddenParts"); }

// The shared_ptr arrives by const reference and is not stored, so the call adds no owner and does
// not prolong the storm's life.
auto Game::SchoolBulletBase::Bind2ParentBs(const std::shared_ptr<BulletStorm>&) -> void { NOT_BUILT("Bind2ParentBs"); }

auto Game::SchoolBulletBase::UpdateBindParentBs() -> void { NOT_BUILT("UpdateBindParentBs"); }

auto Game::SchoolBulletBase::BindParentBsSpawnRota(const BulletStorm&) -> void { NOT_BUILT("BindParentBsSpawnRota"); }

auto Game::SchoolBulletBase::TryCastBindStorm() -> void { NOT_BUILT("TryCastBindStorm"); }

auto Game::SchoolBulletBase::ClearBindStorm() -> void { NOT_BUILT("ClearBindStorm"); }
