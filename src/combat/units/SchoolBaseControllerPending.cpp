/*
 * Registers the controller types and defines the SchoolBaseController members for life cycle,
 * health, weapons, skills, targeting, bullets, movement, effects and floating messages. Their
 * bodies pass their name to NOT_BUILT, read no argument and change no state, so a setter has no
 * effect on its getter. Those with a result return a value-initialised one, except where a
 * reference is due: there a std::logic_error is thrown. The bodies do not call one another, so an
 * event such as OnTakeDamage does not lead on to OnDeath, and callbacks passed in are not run.
 */
#include "combat/units/SchoolBaseController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolBaseController)
REGISTER(SchoolPoisonController)

auto SchoolBaseController::Created() -> void { NOT_BUILT("Created"); }

auto SchoolBaseController::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolBaseController::Disabled() -> void { NOT_BUILT("Disabled"); }

auto SchoolBaseController::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

auto SchoolBaseController::Reset() -> void { NOT_BUILT("Reset"); }

auto SchoolBaseController::Clear() -> void { NOT_BUILT("Clear"); }

auto SchoolBaseController::OnGameModeDestroy() -> void { NOT_BUILT("OnGameModeDestroy"); }

auto SchoolBaseController::InitMonster(int, int) -> void { NOT_BUILT("InitMonster"); }

auto SchoolBaseController::InitMonsterSkill() -> void { NOT_BUILT("InitMonsterSkill"); }

auto SchoolBaseController::InitVehicle(int, int) -> void { NOT_BUILT("InitVehicle"); }

// The shared_ptrs come by const reference, so the call itself adds no owner. Nothing is stored
// either, and the fighting data lives just as long as its other holders keep it.
auto SchoolBaseController::InitGirl(int, int, int, const std::shared_ptr<Game::PlayerFightingData>&,
                                    const std::shared_ptr<Game::TeamFighting>&) -> void {
    NOT_BUILT("InitGirl");
}

auto SchoolBaseController::ChangeGirl(int) -> void { NOT_BUILT("ChangeGirl"); }

auto SchoolBaseController::RefreshAuraTime(int) -> void { NOT_BUILT("RefreshAuraTime"); }

// The pointer carries no ownership and is null here, also for a unit whose damageCom was set by
// DamageCompentInit. Check it before use, and do not keep it beyond the life of the unit.
auto SchoolBaseController::GetDamageCom(const Engine::Ref<SchoolBaseController>&) -> Game::DamageCompent* {
    NOT_BUILT("GetDamageCom");
    return {};
}

auto SchoolBaseController::Index() const -> unsigned short {
    NOT_BUILT("Index");
    return {};
}

auto SchoolBaseController::baseCharacter() const -> const Engine::Ref<SchoolCharacterBase>& {
    NOT_BUILT("baseCharacter");
    // The return type is a reference to a Ref, so not even an empty Ref can be returned without an
    // object that outlives the call. The exception takes its place, and callers cannot test for
    // null.
    throw std::logic_error("SchoolBaseController::baseCharacter is not built");
}

auto SchoolBaseController::characterController() const -> const Engine::Ref<Engine::CharacterMover>& {
    NOT_BUILT("characterController");
    // Throws for the same reason as baseCharacter: a local empty Ref would leave the caller with a
    // dangling reference.
    throw std::logic_error("SchoolBaseController::characterController is not built");
}

auto SchoolBaseController::SetCollideRadius() -> void { NOT_BUILT("SetCollideRadius"); }

auto SchoolBaseController::SetOnlineStatus(SchoolBaseController::OnlineStatus, bool) -> void {
    NOT_BUILT("SetOnlineStatus");
}

// Answers false for whichever status is asked, including one just passed to SetOnlineStatus with
// true.
auto SchoolBaseController::GetOnlineStatus(SchoolBaseController::OnlineStatus) const -> bool {
    NOT_BUILT("GetOnlineStatus");
    return {};
}

// The damage record is mutable here, while the shield, death and notify handlers below take it as
// const. This is the one of the four through which the caller's record may be changed, so do not
// assume it is the same after the call.
auto SchoolBaseController::OnTakeDamage(OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolBaseController::OnWeaponShieldTakeDamage(const OnTakeDamageInfo&, float) -> void {
    NOT_BUILT("OnWeaponShieldTakeDamage");
}

// Three ints in a row can be swapped without a compile error, so follow the order in the
// declaration.
auto SchoolBaseController::OnAddHP(int, int, int) -> void { NOT_BUILT("OnAddHP"); }

auto SchoolBaseController::OnDeath(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnDeath"); }

auto SchoolBaseController::NotifyDeath(const OnTakeDamageInfo&) -> void { NOT_BUILT("NotifyDeath"); }

auto SchoolBaseController::OnResurrection() -> void { NOT_BUILT("OnResurrection"); }

auto SchoolBaseController::AddHp(int) -> void { NOT_BUILT("AddHp"); }

auto SchoolBaseController::AddHPByPer(int) -> void { NOT_BUILT("AddHPByPer"); }

// The value is not kept, so CurrHitPoint still answers 0 afterwards.
auto SchoolBaseController::SetCurrHitPoint(int) -> void { NOT_BUILT("SetCurrHitPoint"); }

auto SchoolBaseController::Resurrection(int) -> void { NOT_BUILT("Resurrection"); }

// Frozen, Paralysis, Stun and Chaos are not const, unlike HasSpecialState, so they cannot be
// called through a const controller.
auto SchoolBaseController::Frozen() -> bool {
    NOT_BUILT("Frozen");
    return {};
}

auto SchoolBaseController::Paralysis() -> bool {
    NOT_BUILT("Paralysis");
    return {};
}

auto SchoolBaseController::Stun() -> bool {
    NOT_BUILT("Stun");
    return {};
}

auto SchoolBaseController::Chaos() -> bool {
    NOT_BUILT("Chaos");
    return {};
}

auto SchoolBaseController::HasSpecialState(emSpecialState) const -> bool {
    NOT_BUILT("HasSpecialState");
    return {};
}

auto SchoolBaseController::DoVoodoo(bool, int) -> void { NOT_BUILT("DoVoodoo"); }

// The answer is false without a look at hit points, so a branch for dead units is the one taken.
auto SchoolBaseController::IsAlive() const -> bool {
    NOT_BUILT("IsAlive");
    return {};
}

auto SchoolBaseController::IsDestructible() const -> bool {
    NOT_BUILT("IsDestructible");
    return {};
}

// The braces give the enum value 0, which need not be a named camp. Do not use it as proof that a
// camp was set.
auto SchoolBaseController::CharacterCamp() const -> ECharacterCamp {
    NOT_BUILT("CharacterCamp");
    return {};
}

auto SchoolBaseController::SetCharacterCamp(ECharacterCamp) -> void { NOT_BUILT("SetCharacterCamp"); }

// Returns 0, and an integer division by 0 is undefined. Guard a calculation such as current * 100
// / max before using this as the divisor.
auto SchoolBaseController::MaxHitPoint() const -> int {
    NOT_BUILT("MaxHitPoint");
    return {};
}

auto SchoolBaseController::CurrHitPoint() const -> int {
    NOT_BUILT("CurrHitPoint");
    return {};
}

auto SchoolBaseController::BaseHitPoint() const -> int {
    NOT_BUILT("BaseHitPoint");
    return {};
}

auto SchoolBaseController::AddUltHitPoint() const -> int {
    NOT_BUILT("AddUltHitPoint");
    return {};
}

// This rate is a float while CurrHpRate is an int, so the two cannot be exchanged without checking
// the scale and the loss of fractions.
auto SchoolBaseController::HitPointRate() const -> float {
    NOT_BUILT("HitPointRate");
    return {};
}

auto SchoolBaseController::CurrHpRate() const -> int {
    NOT_BUILT("CurrHpRate");
    return {};
}

auto SchoolBaseController::GetHealthPercent() const -> float {
    NOT_BUILT("GetHealthPercent");
    return {};
}

// A speed of 0 used as a divisor gives infinity in IEEE float arithmetic, so a travel time of 10 /
// speed would not be a usable number.
auto SchoolBaseController::MoveSpeed() const -> float {
    NOT_BUILT("MoveSpeed");
    return {};
}

auto SchoolBaseController::BeginFireTime() const -> float {
    NOT_BUILT("BeginFireTime");
    return {};
}

// The time is not stored, and BeginFireTime goes on returning 0.
auto SchoolBaseController::SetBeginFireTime(float) -> void { NOT_BUILT("SetBeginFireTime"); }

auto SchoolBaseController::SetStandTime(float) -> void { NOT_BUILT("SetStandTime"); }

auto SchoolBaseController::PawnMeshMaterialType() const -> EPawnMeshMaterialType {
    NOT_BUILT("PawnMeshMaterialType");
    return {};
}

auto SchoolBaseController::WeaponShieldMeshMaterialType() const -> EPawnMeshMaterialType {
    NOT_BUILT("WeaponShieldMeshMaterialType");
    return {};
}

// The result is unsigned, so a comparison with a negative marker such as -1 converts that marker
// to 4294967295 when int has 32 bits.
auto SchoolBaseController::CurrWeaponGuid() const -> unsigned int {
    NOT_BUILT("CurrWeaponGuid");
    return {};
}

auto SchoolBaseController::CurrWeaponType() const -> emWeaponType {
    NOT_BUILT("CurrWeaponType");
    return {};
}

auto SchoolBaseController::CurrWeaponAllDamage() const -> int {
    NOT_BUILT("CurrWeaponAllDamage");
    return {};
}

auto SchoolBaseController::CurrAtkAddVal() const -> int {
    NOT_BUILT("CurrAtkAddVal");
    return {};
}

auto SchoolBaseController::DefenceValue() const -> int {
    NOT_BUILT("DefenceValue");
    return {};
}

auto SchoolBaseController::StrengthLevel() const -> int {
    NOT_BUILT("StrengthLevel");
    return {};
}

// As a multiplier, 0 removes whatever it scales; as a divisor, it gives infinity or NaN. Callers
// need to treat 0 as a possible rate.
auto SchoolBaseController::AtkSpeedRate() const -> float {
    NOT_BUILT("AtkSpeedRate");
    return {};
}

auto SchoolBaseController::AmmoPackageRate() const -> float {
    NOT_BUILT("AmmoPackageRate");
    return {};
}

auto SchoolBaseController::HpPackageRate() const -> float {
    NOT_BUILT("HpPackageRate");
    return {};
}

auto SchoolBaseController::DropHpPro() const -> float {
    NOT_BUILT("DropHpPro");
    return {};
}

// This flag and the ones for taunt, ammunition and evasion return false, so the branch for a unit
// without the property is taken.
auto SchoolBaseController::IsSpiritLink() const -> bool {
    NOT_BUILT("IsSpiritLink");
    return {};
}

auto SchoolBaseController::IgnoreTaunt() const -> bool {
    NOT_BUILT("IgnoreTaunt");
    return {};
}

auto SchoolBaseController::bUnlimitAmmo() const -> bool {
    NOT_BUILT("bUnlimitAmmo");
    return {};
}

auto SchoolBaseController::NoEvade() const -> bool {
    NOT_BUILT("NoEvade");
    return {};
}

auto SchoolBaseController::EvadeRecoverRate() const -> float {
    NOT_BUILT("EvadeRecoverRate");
    return {};
}

// Both currBreak and maxBreak are 0 here. Their quotient 0 / 0 is NaN in float arithmetic, and
// comparisons such as "ratio >= 1" are then false, so test the maximum first.
auto SchoolBaseController::currBreak() const -> float {
    NOT_BUILT("currBreak");
    return {};
}

auto SchoolBaseController::maxBreak() const -> float {
    NOT_BUILT("maxBreak");
    return {};
}

auto SchoolBaseController::addBreakRate() const -> float {
    NOT_BUILT("addBreakRate");
    return {};
}

auto SchoolBaseController::isBreak() const -> bool {
    NOT_BUILT("isBreak");
    return {};
}

// A reduction of 0 and a missing reduction look alike, since the result has no separate way to say
// "not in that state".
auto SchoolBaseController::GetBreakDamageReduce() const -> float {
    NOT_BUILT("GetBreakDamageReduce");
    return {};
}

auto SchoolBaseController::GetSkillEnergyRate() const -> float {
    NOT_BUILT("GetSkillEnergyRate");
    return {};
}

auto SchoolBaseController::UseSkillEnergy(int) -> void { NOT_BUILT("UseSkillEnergy"); }

// CheckGirlDead and AliveGirl both answer false for the same index, so one must not be used as the
// negation of the other.
auto SchoolBaseController::CheckGirlDead(int) const -> bool {
    NOT_BUILT("CheckGirlDead");
    return {};
}

auto SchoolBaseController::AliveGirl(int) const -> bool {
    NOT_BUILT("AliveGirl");
    return {};
}

// The index is not checked, and -1 gets the same 0 as a valid index. A result of 0 therefore says
// nothing about whether the girl exists.
auto SchoolBaseController::GetMaxHp(int) const -> int {
    NOT_BUILT("GetMaxHp");
    return {};
}

auto SchoolBaseController::GetCurrHp(int) const -> int {
    NOT_BUILT("GetCurrHp");
    return {};
}

auto SchoolBaseController::GetGirlHpPer(int) const -> float {
    NOT_BUILT("GetGirlHpPer");
    return {};
}

auto SchoolBaseController::GetGirlSkillEnergyPer(int) const -> float {
    NOT_BUILT("GetGirlSkillEnergyPer");
    return {};
}

// Returns an owned string, empty here, so the caller may keep it without regard to the unit's
// lifetime.
auto SchoolBaseController::GetSpstUiInfo(int) const -> std::basic_string<char> {
    NOT_BUILT("GetSpstUiInfo");
    return {};
}

auto SchoolBaseController::GetDamageFieldInfo(std::basic_string_view<char>) const -> std::basic_string<char> {
    NOT_BUILT("GetDamageFieldInfo");
    return {};
}

auto SchoolBaseController::UseWeaponCritInfo(int, float, bool) -> void { NOT_BUILT("UseWeaponCritInfo"); }

auto SchoolBaseController::SetWeaponInfo(float, emWeaponType, unsigned int) -> void { NOT_BUILT("SetWeaponInfo"); }

auto SchoolBaseController::SetMoveSpeedPercent(int, bool) -> void { NOT_BUILT("SetMoveSpeedPercent"); }

// The weapon and item functions share the parameter list (int, int), so calling the wrong one
// compiles without complaint.
auto SchoolBaseController::AddWeaponAttribute(int, int) -> void { NOT_BUILT("AddWeaponAttribute"); }

auto SchoolBaseController::AddItemAttribute(int, int) -> void { NOT_BUILT("AddItemAttribute"); }

// No attribute is recorded by AddItemAttribute, so removing one that was not added has no effect
// either.
auto SchoolBaseController::RemoveItemAttribute(int, int) -> void { NOT_BUILT("RemoveItemAttribute"); }

auto SchoolBaseController::AddSkillEnchant(int, int) -> void { NOT_BUILT("AddSkillEnchant"); }

// Removal names the enchantment alone, without its level. The tests show the pairing:
// AddSkillEnchant(1, 5) is undone by RemoveSkillEnchant(1).
auto SchoolBaseController::RemoveSkillEnchant(int) -> void { NOT_BUILT("RemoveSkillEnchant"); }

// The position and rotation are optional, so "no position given" stays distinct from the origin
// (0, 0, 0). Use has_value for the test, not a comparison with zero.
auto SchoolBaseController::CastSkill(int, int, const Engine::Ref<SchoolBaseController>&, std::optional<Engine::Vec3>,
                                     bool, std::optional<Engine::Rotation>) -> void {
    NOT_BUILT("CastSkill");
}

auto SchoolBaseController::TestSkill(int, int, std::optional<Engine::Vec3>) -> void { NOT_BUILT("TestSkill"); }

// The shared_ptr is taken by value, so the function holds its own share during the call. As
// nothing is stored, that share is released on return, and a caller that moved in the last one
// loses the object.
auto SchoolBaseController::StartCastMulSKill(std::shared_ptr<CastMulSKillInfo>) -> void {
    NOT_BUILT("StartCastMulSKill");
}

auto SchoolBaseController::CastWeaponSpecialSkill(int, int) -> void { NOT_BUILT("CastWeaponSpecialSkill"); }

// The message is empty whatever skill is asked about, so an empty text alone does not prove that
// the cast is allowed.
auto SchoolBaseController::CastWeaponSpecialSkillErrMsg(int) const -> std::basic_string<char> {
    NOT_BUILT("CastWeaponSpecialSkillErrMsg");
    return {};
}

// Not const, although it returns a cost, so a caller that holds a const unit cannot ask for it.
auto SchoolBaseController::GetSkillCostAmmo(int, int) -> float {
    NOT_BUILT("GetSkillCostAmmo");
    return {};
}

auto SchoolBaseController::CheckDamageTimeLimit(int, int, int) const -> bool {
    NOT_BUILT("CheckDamageTimeLimit");
    return {};
}

// Returns false for whichever type is passed, including the zero value returned by
// SkillData::GetSkillValidType.
auto SchoolBaseController::CheckSkillValidType(emSkillValidType) const -> bool {
    NOT_BUILT("CheckSkillValidType");
    return {};
}

auto SchoolBaseController::AddSkillState(int, int) -> void { NOT_BUILT("AddSkillState"); }

auto SchoolBaseController::RemoveStateSkillEffect(int) -> void { NOT_BUILT("RemoveStateSkillEffect"); }

// Stays false after AddSkillState, since that call records no state.
auto SchoolBaseController::HasStateSkill(int) const -> bool {
    NOT_BUILT("HasStateSkill");
    return {};
}

auto SchoolBaseController::GetStateTime(int) const -> float {
    NOT_BUILT("GetStateTime");
    return {};
}

// DispelSkill and DispelOneSkill take the same two ints, so the compiler will not notice if one is
// called for the other.
auto SchoolBaseController::DispelSkill(int, int) -> void { NOT_BUILT("DispelSkill"); }

auto SchoolBaseController::DispelOneSkill(int, int) -> void { NOT_BUILT("DispelOneSkill"); }

auto SchoolBaseController::DoDispelSkill(int) -> void { NOT_BUILT("DoDispelSkill"); }

auto SchoolBaseController::OnChangeWeapon(emWeaponType) -> void { NOT_BUILT("OnChangeWeapon"); }

auto SchoolBaseController::OnGetHpPackage() -> void { NOT_BUILT("OnGetHpPackage"); }

auto SchoolBaseController::OnGetAmmoPackage() -> void { NOT_BUILT("OnGetAmmoPackage"); }

// The vehicle or passenger comes as a const reference to a Ref, which can be empty, so a body that
// uses it must check it first.
auto SchoolBaseController::OnGetOnVehicle(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("OnGetOnVehicle");
}

auto SchoolBaseController::OnGetOffVehicle(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("OnGetOffVehicle");
}

auto SchoolBaseController::OnUseAmmo() -> void { NOT_BUILT("OnUseAmmo"); }

auto SchoolBaseController::OnStartEvade(int) -> void { NOT_BUILT("OnStartEvade"); }

auto SchoolBaseController::OnEvade(int) -> void { NOT_BUILT("OnEvade"); }

// A member of the nested cUseCount, so "this" is one counter and not the unit. A nested class has
// no link to its enclosing object unless one is passed in or stored.
auto SchoolBaseController::cUseCount::Refresh(int) -> int {
    NOT_BUILT("Refresh");
    return {};
}

auto SchoolBaseController::SkillCountdown(int, float) -> void { NOT_BUILT("SkillCountdown"); }

// Takes a single int and is const, unlike the function of the same name in SkillData, which takes
// the level and a controller as well. The two are separate and do not forward to each other.
auto SchoolBaseController::GetSkillCD(int) const -> float {
    NOT_BUILT("GetSkillCD");
    return {};
}

auto SchoolBaseController::RemoveSkillCD(int) -> void { NOT_BUILT("RemoveSkillCD"); }

auto SchoolBaseController::ClearCD() -> void { NOT_BUILT("ClearCD"); }

auto SchoolBaseController::RecordSkillUseCount(int, float) -> void { NOT_BUILT("RecordSkillUseCount"); }

// Not const, while GetSkillCD above is, so reading the use count through a const unit does not
// compile.
auto SchoolBaseController::GetSkillUseCount(int) -> int {
    NOT_BUILT("GetSkillUseCount");
    return {};
}

auto SchoolBaseController::UpdateCurrUseCount(int) -> int {
    NOT_BUILT("UpdateCurrUseCount");
    return {};
}

auto SchoolBaseController::GetCurrCD(int) const -> float {
    NOT_BUILT("GetCurrCD");
    return {};
}

// Returns a float that can mean a point in time or a span of time, and 0 does not tell them apart.
// Check the unit before combining it with GetCurrCD.
auto SchoolBaseController::GetNextCanCastTime(int) -> float {
    NOT_BUILT("GetNextCanCastTime");
    return {};
}

// Arguments are (int, float), the reverse of SetSkillInfo's (float, int). Numbers convert
// implicitly, so a swap compiles, and 1.5 passed as the int becomes 1.
auto SchoolBaseController::ChangeSkillUseCountCDTime(int, float) -> void { NOT_BUILT("ChangeSkillUseCountCDTime"); }

auto SchoolBaseController::SetSkillInfo(float, int) -> void { NOT_BUILT("SetSkillInfo"); }

auto SchoolBaseController::SetMoveSkillCD(int, float) -> void { NOT_BUILT("SetMoveSkillCD"); }

// Takes a share of the counter by value and lets it go on return. If the caller moved in the last
// share, the counter is destroyed here.
auto SchoolBaseController::SetMoveSkill(std::shared_ptr<SchoolBaseController::cUseCount>) -> void {
    NOT_BUILT("SetMoveSkill");
}

// The result is a reference to a const vector, so the list must live outside the call. A caller
// that wants to keep the units past a later search should copy them.
auto SchoolBaseController::FindPawnBySphere(Engine::Vec3, float, ECharacterCamp, bool)
    -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("FindPawnBySphere");
    throw std::logic_error("SchoolBaseController::FindPawnBySphere is not built");
}

// Both FindPawnBySphere overloads pass the same name and throw the same message, so the text does
// not show which was called. This one takes an optional relation, so "no relation" can be
// expressed.
auto SchoolBaseController::FindPawnBySphere(Engine::Vec3, float, std::optional<emCharacterRelation>, bool, bool)
    -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("FindPawnBySphere");
    throw std::logic_error("SchoolBaseController::FindPawnBySphere is not built");
}

auto SchoolBaseController::FindPawnBySkillId(int, Engine::Vec3, float, bool, bool)
    -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("FindPawnBySkillId");
    // Throws because a reference to a local empty vector would dangle. Callers cannot treat
    // "nobody found" and this exit alike unless they catch the exception.
    throw std::logic_error("SchoolBaseController::FindPawnBySkillId is not built");
}

// Two positions and two floats follow each other, so swapping within a pair compiles and would
// describe a different rectangle.
auto SchoolBaseController::FindPawnByRect(Engine::Vec3, Engine::Vec3, float, float, std::optional<emCharacterRelation>)
    -> const std::vector<Engine::Ref<SchoolBaseController>>& {
    NOT_BUILT("FindPawnByRect");
    throw std::logic_error("SchoolBaseController::FindPawnByRect is not built");
}

auto SchoolBaseController::CheckSkillHitRange(const Engine::Ref<SchoolBaseController>&, int, int) const -> bool {
    NOT_BUILT("CheckSkillHitRange");
    return {};
}

// CheckDistance and CheckAngle have the same parameter types, so a distance passed to the angle
// check goes unnoticed by the compiler.
auto SchoolBaseController::CheckDistance(const Engine::Ref<SchoolBaseController>&, float) const -> bool {
    NOT_BUILT("CheckDistance");
    return {};
}

auto SchoolBaseController::CheckAngle(const Engine::Ref<SchoolBaseController>&, float) const -> bool {
    NOT_BUILT("CheckAngle");
    return {};
}

auto SchoolBaseController::HasWeaponShield(Engine::Vec3) const -> bool {
    NOT_BUILT("HasWeaponShield");
    return {};
}

// The two IsCanAttack overloads differ in the type held by the Ref, a scene object or a
// controller. The static type at the call picks the overload, not what the object is at run time.
auto SchoolBaseController::IsCanAttack(const Engine::Ref<Engine::SceneObject>&) const -> bool {
    NOT_BUILT("IsCanAttack");
    return {};
}

auto SchoolBaseController::IsCanAttack(const Engine::Ref<SchoolBaseController>&) const -> bool {
    NOT_BUILT("IsCanAttack");
    return {};
}

auto SchoolBaseController::PriorityDistence() const -> float {
    NOT_BUILT("PriorityDistence");
    return {};
}

auto SchoolBaseController::IsAroundLocalPlayer() const -> bool {
    NOT_BUILT("IsAroundLocalPlayer");
    return {};
}

// Not const and answers false for the object passed in, so a caller that gates its work on this
// skips it.
auto SchoolBaseController::CanRunAI(const Engine::Ref<Engine::SceneObject>&) -> bool {
    NOT_BUILT("CanRunAI");
    return {};
}

// Neither callback is called, so code that continues from them does not run. A caller must not
// depend on a bullet having been handed to the first callback when this returns.
auto SchoolBaseController::SpawnBullet(
    const std::shared_ptr<Game::BulletBaseInfo>&,
    const Engine::Callback<void(const Engine::Ref<Game::SchoolBulletBase>&)>&, int, std::optional<Engine::Vec3>,
    std::optional<Engine::Rotation>,
    const Engine::Callback<void(std::optional<Engine::Vec3>, std::optional<Engine::Rotation>)>&) -> void {
    NOT_BUILT("SpawnBullet");
}

// The forced position, rotation and float are not kept, so ClearForceSpawnBulletInfo has nothing
// to undo and may be called without a preceding set.
auto SchoolBaseController::SetForceSpawnBulletInfo(Engine::Vec3, Engine::Rotation, float) -> void {
    NOT_BUILT("SetForceSpawnBulletInfo");
}

auto SchoolBaseController::ClearForceSpawnBulletInfo() -> void { NOT_BUILT("ClearForceSpawnBulletInfo"); }

auto SchoolBaseController::GetSpawnBulletPoint(int, bool) const -> Engine::Vec3 {
    NOT_BUILT("GetSpawnBulletPoint");
    return {};
}

// Here the bool comes first, whereas GetSpawnBulletPoint takes the int first. The types convert
// silently: passing (2, true) compiles as (true, 1), so the index 2 is lost.
auto SchoolBaseController::GetSpawnBulletRotation(bool, int) const -> Engine::Rotation {
    NOT_BUILT("GetSpawnBulletRotation");
    return {};
}

// Shares the (bool, int) order with GetSpawnBulletRotation, not that of GetSpawnBulletPoint.
auto SchoolBaseController::GetSpawnBulletForward(bool, int) const -> Engine::Vec3 {
    NOT_BUILT("GetSpawnBulletForward");
    return {};
}

// Yields a default-made Ref, so check that it holds an object before reading a position from it.
auto SchoolBaseController::GetSpawnBulletTransform(int) const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetSpawnBulletTransform");
    return {};
}

// The vector is value-initialised and not taken from the unit's rotation. Check its length before
// normalising, as a zero vector has no direction.
auto SchoolBaseController::GetAtkForward() const -> Engine::Vec3 {
    NOT_BUILT("GetAtkForward");
    return {};
}

auto SchoolBaseController::Fire(bool, int) -> void { NOT_BUILT("Fire"); }

// The lifetime passed in is not handed back: a base of 3 seconds gives 0, and assigning the result
// over the base loses it.
auto SchoolBaseController::GetBulletLifeTime(float, std::span<const int>) const -> float {
    NOT_BUILT("GetBulletLifeTime");
    return {};
}

auto SchoolBaseController::ChangeBulletLifeTime(float, int) const -> float {
    NOT_BUILT("ChangeBulletLifeTime");
    return {};
}

// Returns a number, not a hit flag, so 0 could be read as a distance of zero or as no hit.
auto SchoolBaseController::RangeDamageRayTest(Engine::Vec3, Engine::Vec3, float, int) const -> float {
    NOT_BUILT("RangeDamageRayTest");
    return {};
}

auto SchoolBaseController::SetOnlineEraseBulRat(int, int) -> void { NOT_BUILT("SetOnlineEraseBulRat"); }

// Takes no argument and returns nothing, so it would depend on what SetOnlineEraseBulRat left in
// the unit, and that call stores nothing.
auto SchoolBaseController::UseOnlineEraseBulRat() -> void { NOT_BUILT("UseOnlineEraseBulRat"); }

auto SchoolBaseController::SetOnlineNotCostAmmoRate(int, int) -> void { NOT_BUILT("SetOnlineNotCostAmmoRate"); }

auto SchoolBaseController::UseOnlineNotCostAmmoRate() -> void { NOT_BUILT("UseOnlineNotCostAmmoRate"); }

// The callback is not called and no object is returned, so a caller gets no handle to a summoned
// unit from this call.
auto SchoolBaseController::Summon(int, int, Engine::Vec3, Engine::Rotation,
                                  const Engine::Callback<void(const Engine::Ref<Engine::SceneObject>&)>&,
                                  unsigned short) -> void {
    NOT_BUILT("Summon");
}

// Returns a value-initialised position, not the start point passed in, so using it as a
// destination ignores where the unit stands.
auto SchoolBaseController::GetForwardPosition(Engine::Vec3, Engine::Vec3, float) const -> Engine::Vec3 {
    NOT_BUILT("GetForwardPosition");
    return {};
}

// The vector is a required argument here, while the target is a Ref that may be empty. BlinkTo
// takes just the position and Blink2Target just the target.
auto SchoolBaseController::Blink(const Game::BlinkBaseInfo&, Engine::Vec3, const Engine::Ref<SchoolBaseController>&)
    -> void {
    NOT_BUILT("Blink");
}

auto SchoolBaseController::BlinkTo(const Game::BlinkBaseInfo&, Engine::Vec3) -> void { NOT_BUILT("BlinkTo"); }

auto SchoolBaseController::Blink2Target(const Game::BlinkBaseInfo&, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("Blink2Target");
}

// The rotation comes by value, so a later change to the caller's copy does not reach the call.
auto SchoolBaseController::BeRepeled(float, float, Engine::Rotation, bool) -> void { NOT_BUILT("BeRepeled"); }

auto SchoolBaseController::DoMove(float, Engine::Vec3) -> void { NOT_BUILT("DoMove"); }

auto SchoolBaseController::SetConveyorSpeed(int, int) -> void { NOT_BUILT("SetConveyorSpeed"); }

// Stays false after SetConveyorSpeed, which stores no speed.
auto SchoolBaseController::IsOnConveyor() const -> bool {
    NOT_BUILT("IsOnConveyor");
    return {};
}

// A float, an int and two bools stand in a row and convert into one another without an error.
// Count the arguments against the declaration when changing a call, because a shifted list may
// still compile.
auto SchoolBaseController::AddShowEffect(const std::string&, float, const std::string&, bool, float, int, bool, bool,
                                         std::optional<Engine::Rotation>) -> void {
    NOT_BUILT("AddShowEffect");
}

auto SchoolBaseController::RemoveShowEffect(const std::string&, bool) -> void { NOT_BUILT("RemoveShowEffect"); }

// Answers false even after AddShowEffect with the same name, so using it as a guard does not
// prevent a second add.
auto SchoolBaseController::ContainShowEffect(const std::string&) const -> bool {
    NOT_BUILT("ContainShowEffect");
    return {};
}

auto SchoolBaseController::HideAllEffect() -> void { NOT_BUILT("HideAllEffect"); }

auto SchoolBaseController::ShowAllEffect() -> void { NOT_BUILT("ShowAllEffect"); }

auto SchoolBaseController::RefreshAllEffect() -> void { NOT_BUILT("RefreshAllEffect"); }

auto SchoolBaseController::RemoveAllEffect() -> void { NOT_BUILT("RemoveAllEffect"); }

auto SchoolBaseController::RemoveEquipEff(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("RemoveEquipEff");
}

// The socket name is matched against nothing and an empty Ref is returned, so attaching an effect
// to the result needs a check first.
auto SchoolBaseController::GetEffParentSoceket(std::basic_string_view<char>) const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetEffParentSoceket");
    return {};
}

// The optional position and rotation let a caller leave them open without passing the origin or a
// zero rotation, which are valid values in their own right.
auto SchoolBaseController::ShowShortEff(const std::string&, std::optional<Engine::Vec3>, float, const std::string&,
                                        float, std::optional<Engine::Rotation>, float,
                                        const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("ShowShortEff");
}

auto SchoolBaseController::ShowIntervalEff(const std::string&, float, const std::string&, float, float) -> void {
    NOT_BUILT("ShowIntervalEff");
}

auto SchoolBaseController::ShowUIEff(const std::string&, std::optional<Engine::Vec3>, float) -> void {
    NOT_BUILT("ShowUIEff");
}

auto SchoolBaseController::AllSkillLoadProps(int) -> void { NOT_BUILT("AllSkillLoadProps"); }

auto SchoolBaseController::AddHeadImage(const std::string&) -> void { NOT_BUILT("AddHeadImage"); }

auto SchoolBaseController::RemoveHeadImage(const std::string&) -> void { NOT_BUILT("RemoveHeadImage"); }

auto SchoolBaseController::SetTargetEffectShow(bool) -> void { NOT_BUILT("SetTargetEffectShow"); }

auto SchoolBaseController::ClearTargetEffect() -> void { NOT_BUILT("ClearTargetEffect"); }

auto SchoolBaseController::CameraShakeById(int) -> void { NOT_BUILT("CameraShakeById"); }

// The shake record may be null, as it is when it comes from NpcDataMgr::GetCameraShakeInfo, so a
// body that reads it must check first.
auto SchoolBaseController::CameraShakeByInfo(const std::shared_ptr<CameraShakeInfo>&, std::optional<Engine::Vec3>)
    -> void {
    NOT_BUILT("CameraShakeByInfo");
}

auto SchoolBaseController::FakeMotion(const std::shared_ptr<FakeMotionInfo>&) -> void { NOT_BUILT("FakeMotion"); }

auto SchoolBaseController::NotifyPlayRelevantAnimator(const std::string&) -> void {
    NOT_BUILT("NotifyPlayRelevantAnimator");
}

auto SchoolBaseController::ShowFloatingMsg(const std::string&, Game::HUDFloatType,
                                           const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("ShowFloatingMsg");
}

// Takes the damage record as const, so showing a number cannot alter the damage that is later
// applied.
auto SchoolBaseController::AddDamageFloatingInfo(const OnTakeDamageInfo&) -> void {
    NOT_BUILT("AddDamageFloatingInfo");
}

auto SchoolBaseController::AddMissFloatingInfo(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("AddMissFloatingInfo");
}

auto SchoolBaseController::AddIgnoreFloatingInfo(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("AddIgnoreFloatingInfo");
}

auto SchoolBaseController::AddIgnoreSpstFloatingInfo(const Engine::Ref<SchoolBaseController>&, emSpecialState) -> void {
    NOT_BUILT("AddIgnoreSpstFloatingInfo");
}

// ResistSpstFloatingInfo and ImmuneSpstFloatingInfo have identical parameters, so using the wrong
// one shows up on screen and not at compile time.
auto SchoolBaseController::ResistSpstFloatingInfo(const Engine::Ref<SchoolBaseController>&, emSpecialState, int)
    -> void {
    NOT_BUILT("ResistSpstFloatingInfo");
}

auto SchoolBaseController::ImmuneSpstFloatingInfo(const Engine::Ref<SchoolBaseController>&, emSpecialState, int)
    -> void {
    NOT_BUILT("ImmuneSpstFloatingInfo");
}

// The three functions for dot messages, add, resist and immune, also share one parameter list with
// two adjacent ints, so both the choice of function and the order of the ints need care.
auto SchoolBaseController::AddDotFloatingInfo(const Engine::Ref<SchoolBaseController>&, int, int) -> void {
    NOT_BUILT("AddDotFloatingInfo");
}

auto SchoolBaseController::ResistDotFloating(const Engine::Ref<SchoolBaseController>&, int, int) -> void {
    NOT_BUILT("ResistDotFloating");
}

auto SchoolBaseController::ImmuneDotFloating(const Engine::Ref<SchoolBaseController>&, int, int) -> void {
    NOT_BUILT("ImmuneDotFloating");
}

auto SchoolBaseController::AddFloatingWithCD(const Engine::Ref<SchoolBaseController>&, const std::string&) -> void {
    NOT_BUILT("AddFloatingWithCD");
}

auto SchoolBaseController::AddCastSkillFloating(const std::string&) -> void { NOT_BUILT("AddCastSkillFloating"); }

auto SchoolBaseController::ShowBufFloat(int, bool) -> void { NOT_BUILT("ShowBufFloat"); }

auto SchoolBaseController::SkillReadyFloating() -> void { NOT_BUILT("SkillReadyFloating"); }

// Not const, so it is open to a body that records the time of the message as well as checking it.
// With false returned, a caller that waits for true shows no message.
auto SchoolBaseController::CheckFloatingMsgCD(const std::string&, float) -> bool {
    NOT_BUILT("CheckFloatingMsgCD");
    return {};
}

auto SchoolBaseController::CheckFloatingCDbySkill(int, const std::string&) -> bool {
    NOT_BUILT("CheckFloatingCDbySkill");
    return {};
}

auto SchoolBaseController::RemoveFromDicFloating(int) -> void { NOT_BUILT("RemoveFromDicFloating"); }

// Leaves damageCom as DamageCompentInit set it, so the component lives on until the unit or
// another assignment releases it.
auto SchoolBaseController::DropDamageCom() -> void { NOT_BUILT("DropDamageCom"); }

// A raw pointer can say "no girl" with null, and it does so for whichever index is passed. It
// gives no ownership, so do not delete it.
auto SchoolBaseController::GirlAt(int) const -> Game::DamageCompent* {
    NOT_BUILT("GirlAt");
    return {};
}

auto SchoolBaseController::TryCastMulSKill() -> void { NOT_BUILT("TryCastMulSKill"); }

// Const, yet the returned pointer is to a non-const counter, so a caller could change a counter
// through a const unit. Null means there is none.
auto SchoolBaseController::FindUseCount(int) const -> SchoolBaseController::cUseCount* {
    NOT_BUILT("FindUseCount");
    return {};
}

// Returns a reference where FindUseCount returns a pointer, so it cannot report "none" and throws
// instead.
auto SchoolBaseController::AddFullUseCount(int) -> SchoolBaseController::cUseCount& {
    NOT_BUILT("AddFullUseCount");
    throw std::logic_error("SchoolBaseController::AddFullUseCount is not built");
}

// Returns no list, and the optional camp can be left out, which differs from passing the camp with
// value 0.
auto SchoolBaseController::AppendFoundUnits(std::optional<ECharacterCamp>, bool) -> void {
    NOT_BUILT("AppendFoundUnits");
}

auto SchoolBaseController::UpdateConveyor() -> void { NOT_BUILT("UpdateConveyor"); }

auto SchoolBaseController::UpdatePushBack() -> void { NOT_BUILT("UpdatePushBack"); }

// Leaves shown effects as they are, so a caller cannot take its return as a sign that effect
// objects were given back.
auto SchoolBaseController::ReleaseUnheldEffects() -> void { NOT_BUILT("ReleaseUnheldEffects"); }

auto SchoolBaseController::FreeShownEffects() -> void { NOT_BUILT("FreeShownEffects"); }
