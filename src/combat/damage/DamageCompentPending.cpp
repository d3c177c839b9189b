/*
 * Defines the central unit class of the combat code: setup, hit points, skills, buffs, special
 * states and auto-casting. Apart from the empty constructor and destructor, each method reports
 * its name to NOT_BUILT and does nothing to the unit. Results by value are then value-initialised,
 * reference results end in std::logic_error, and output parameters keep what the caller put in
 * them. No method calls another, so setting something through one is not visible through its
 * getter.
 */
#include "combat/damage/AutoCast.h"
#include "combat/damage/BreakState.h"
#include "combat/damage/DamageCompent.h"
#include "combat/damage/SkillEnergyInfo.h"
#include "combat/damage/UnitParts.h"
#include "combat/units/SchoolBaseController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::DamageCompent)

Game::DamageCompent::DamageCompent() {}

// Defined in a source file that includes AutoCast.h: GetAutoCastList exposes a map of
// unique_ptr<AutoCast>, and destroying such a pointer requires the complete AutoCast type.
Game::DamageCompent::~DamageCompent() {}

// The controller and fighting data are raw pointers that are neither checked, dereferenced nor
// kept. InitBase and InitGirlSkill are not called from here.
auto Game::DamageCompent::InitGirl(SchoolBaseController*, int, int, Game::PlayerFightingData*) -> void {
    NOT_BUILT("InitGirl");
}

auto Game::DamageCompent::InitGirlSkill(Game::TeamFighting*, Game::PlayerFightingData*) -> void {
    NOT_BUILT("InitGirlSkill");
}

auto Game::DamageCompent::InitMonster(SchoolBaseController*, int, int) -> void { NOT_BUILT("InitMonster"); }

auto Game::DamageCompent::InitMonsterSkill() -> void { NOT_BUILT("InitMonsterSkill"); }

auto Game::DamageCompent::InitVehicle(SchoolBaseController*, int, int) -> void { NOT_BUILT("InitVehicle"); }

// The four leading ints are interchangeable to the compiler, so a swapped pair compiles without
// complaint.
auto Game::DamageCompent::InitWeaponShieldHealth(int, int, int, int, emAttributeType, EPawnMeshMaterialType) -> void {
    NOT_BUILT("InitWeaponShieldHealth");
}

auto Game::DamageCompent::TeamId() const -> int {
    NOT_BUILT("TeamId");
    return {};
}

auto Game::DamageCompent::CanAutoAim() const -> bool {
    NOT_BUILT("CanAutoAim");
    return {};
}

auto Game::DamageCompent::CollideRadius() const -> float {
    NOT_BUILT("CollideRadius");
    return {};
}

auto Game::DamageCompent::CurrPostion() const -> Engine::Vec3 {
    // This position does not follow the controller given to an Init method, so units queried here
    // all appear at the same value-initialised point and the distance between any two is 0.
    NOT_BUILT("CurrPostion");
    return {};
}

auto Game::DamageCompent::CurrForward() const -> Engine::Vec3 {
    // A value-initialised vector is not a unit direction; code that normalises it or builds a
    // rotation from it must handle zero length.
    NOT_BUILT("CurrForward");
    return {};
}

auto Game::DamageCompent::TransController() const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("TransController");
    return {};
}

auto Game::DamageCompent::MaxHitPoint() const -> int {
    // As a divisor this 0 is dangerous in integer arithmetic: current * 100 / 0 is undefined, so
    // callers need a check before forming a percentage.
    NOT_BUILT("MaxHitPoint");
    return {};
}

// No value is stored, so SetCurrHitPoint(50) does not change what IsAlive, currHpRate or
// currHpRateF return.
auto Game::DamageCompent::SetCurrHitPoint(int) -> void { NOT_BUILT("SetCurrHitPoint"); }

auto Game::DamageCompent::ServerHpSync(int) -> void { NOT_BUILT("ServerHpSync"); }

auto Game::DamageCompent::currHpRate() const -> int {
    // The int and float versions are separate bodies, and neither is converted from the other;
    // both give 0.
    NOT_BUILT("currHpRate");
    return {};
}

auto Game::DamageCompent::currHpRateF() const -> float {
    NOT_BUILT("currHpRateF");
    return {};
}

auto Game::DamageCompent::IsAlive() const -> bool {
    // False for each unit, including one just set up or passed through Resurrection. Code that
    // skips units which are not alive will skip them all.
    NOT_BUILT("IsAlive");
    return {};
}

auto Game::DamageCompent::AddHP(int, int) -> void { NOT_BUILT("AddHP"); }

auto Game::DamageCompent::AddHPByPer(int, int) -> void { NOT_BUILT("AddHPByPer"); }

auto Game::DamageCompent::Resurrection(int) -> void { NOT_BUILT("Resurrection"); }

auto Game::DamageCompent::Invincible() const -> bool {
    NOT_BUILT("Invincible");
    return {};
}

auto Game::DamageCompent::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

auto Game::DamageCompent::OnRemove() -> void { NOT_BUILT("OnRemove"); }

auto Game::DamageCompent::CostomSpeedReduce(float) const -> float {
    // The speed passed in is not returned: an input of 5.0 gives 0, not 5.0.
    NOT_BUILT("CostomSpeedReduce");
    return {};
}

auto Game::DamageCompent::GetRelation(const Game::DamageCompent*) const -> emCharacterRelation {
    // The zero value of emCharacterRelation comes back for any pointer, including null, since the
    // pointer is not read. It says nothing about how the two units stand to each other.
    NOT_BUILT("GetRelation");
    return {};
}

auto Game::DamageCompent::CheckRelation(int, const Game::DamageCompent*) const -> bool {
    NOT_BUILT("CheckRelation");
    return {};
}

// Overloaded with the int version below. std::nullopt or a scoped enum value selects this one,
// while an int selects the other; an unscoped enum would promote to int and select the other too.
auto Game::DamageCompent::FindPawnBySphere(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3, float,
                                           std::optional<emCharacterRelation>) const -> void {
    NOT_BUILT("FindPawnBySphere");
}

auto Game::DamageCompent::FindPawnBySphere(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3, float,
                                           int) const -> void {
    NOT_BUILT("FindPawnBySphere");
}

// The out vector is not emptied, so results from a previous search in the same buffer remain.
auto Game::DamageCompent::FindPawnByRect(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3, Engine::Vec3,
                                         float, float, std::optional<emCharacterRelation>) const -> void {
    NOT_BUILT("FindPawnByRect");
}

auto Game::DamageCompent::GetSkillMagic(int, int) -> std::shared_ptr<Game::FightSkillMagic> {
    // Null for each id and level, so test the pointer before reading magic data through it.
    NOT_BUILT("GetSkillMagic");
    return {};
}

auto Game::DamageCompent::AddSkillEnchant(int, int) -> void { NOT_BUILT("AddSkillEnchant"); }

auto Game::DamageCompent::RemoveSkillEnchant(int) -> void { NOT_BUILT("RemoveSkillEnchant"); }

auto Game::DamageCompent::IsSourceWeaponSkill(int, int&) const -> bool {
    // The int& output is not assigned. A caller that leaves its variable uninitialised and reads
    // it afterwards reads an indeterminate value; after a false result it should not be used.
    NOT_BUILT("IsSourceWeaponSkill");
    return {};
}

// Without the output argument this overload is chosen; it does not delegate to the one above.
auto Game::DamageCompent::IsSourceWeaponSkill(int) const -> bool {
    NOT_BUILT("IsSourceWeaponSkill");
    return {};
}

auto Game::DamageCompent::GetSkillCdRate(std::span<const int>) const -> float {
    // Multiplying a cooldown by this 0 removes it, for example 8 s * 0 = 0 s, where an unchanged
    // cooldown would need a factor of 1.
    NOT_BUILT("GetSkillCdRate");
    return {};
}

auto Game::DamageCompent::GetBulletLifeTime(float, std::span<const int>) const -> float {
    // The base time is not passed through: 3.0 with an empty span still gives 0.
    NOT_BUILT("GetBulletLifeTime");
    return {};
}

auto Game::DamageCompent::GetSkillCostAmmo(int, int) -> float {
    // Zero cost is independent of the ids given. Unlike GetBulletLifeTime, this method is not
    // const, so it cannot be called through a const unit.
    NOT_BUILT("GetSkillCostAmmo");
    return {};
}

// The two bools sit side by side and convert silently into each other's place, so their order has
// to be checked at the call.
auto Game::DamageCompent::ReduceSkillCD(float, bool, bool) -> void { NOT_BUILT("ReduceSkillCD"); }

auto Game::DamageCompent::AddSkillEnergy(int, float) -> void { NOT_BUILT("AddSkillEnergy"); }

auto Game::DamageCompent::GetSkillEnergyPre() -> float {
    NOT_BUILT("GetSkillEnergyPre");
    return {};
}

auto Game::DamageCompent::OnUseAmmo() -> void { NOT_BUILT("OnUseAmmo"); }

// The target may be null, and position and rotation may each be std::nullopt; being optionals,
// they keep "not given" apart from a zero vector or rotation. None of them is forwarded to
// CastBulletStorm or CastDamageSkill.
auto Game::DamageCompent::CastSkill(int, int, Game::DamageCompent*, std::optional<Engine::Vec3>, bool,
                                    std::optional<Engine::Rotation>) -> void {
    NOT_BUILT("CastSkill");
}

auto Game::DamageCompent::CastBulletStorm(int, int, Game::DamageCompent*, std::optional<Engine::Vec3>) -> void {
    NOT_BUILT("CastBulletStorm");
}

// The two unsigned shorts narrow from int: 70000 arrives as 70000 - 65536 = 4464.
auto Game::DamageCompent::CallSummon(int, int, unsigned short, unsigned short, Engine::Vec3) -> void {
    NOT_BUILT("CallSummon");
}

auto Game::DamageCompent::AutoRemoveSubSKillOnChangeWeapon() -> void { NOT_BUILT("AutoRemoveSubSKillOnChangeWeapon"); }

auto Game::DamageCompent::AutoRemoveSubSKillOnDeath() -> void { NOT_BUILT("AutoRemoveSubSKillOnDeath"); }

auto Game::DamageCompent::AddMineExplodeDamByTime(float) -> void { NOT_BUILT("AddMineExplodeDamByTime"); }

auto Game::DamageCompent::RequestRemoveBullet(int) -> bool {
    NOT_BUILT("RequestRemoveBullet");
    return {};
}

auto Game::DamageCompent::currBombInfo() const -> const Game::BombingInfo* {
    // The raw pointer is null and const, so the caller owns nothing and must test it before
    // reading.
    NOT_BUILT("currBombInfo");
    return {};
}

auto Game::DamageCompent::CastDamageSkill(int, int, Game::DamageCompent*, float, int, std::optional<Engine::Vec3>)
    -> emAtcResult {
    // The emAtcResult returned is the zero value and is not the outcome of an attack. DoTakeDamage
    // is not called, so the target loses no hit points.
    NOT_BUILT("CastDamageSkill");
    return {};
}

// With ten parameters, several of them optional and several plain ints, argument order is the main
// hazard at the call. The attacker is a raw pointer and is not dereferenced, and OnDeathMoment is
// not reached from here.
auto Game::DamageCompent::DoTakeDamage(Game::DamageCompent*, int, emAtcResult, int, std::optional<emAttributeType>,
                                       bool, std::optional<emDamageAnim>, std::optional<Engine::Vec3>, float, int)
    -> void {
    NOT_BUILT("DoTakeDamage");
}

auto Game::DamageCompent::OnDeathMoment(Game::DamageCompent*, int) -> void { NOT_BUILT("OnDeathMoment"); }

auto Game::DamageCompent::CheckDamageNumLimit(int, int, int) -> bool {
    // False is returned without counting, so repeated calls with the same arguments give the same
    // answer.
    NOT_BUILT("CheckDamageNumLimit");
    return {};
}

auto Game::DamageCompent::AddEnergyShieldIndex(int) -> void { NOT_BUILT("AddEnergyShieldIndex"); }

auto Game::DamageCompent::RemoveEnergyShieldIndex(int) -> void { NOT_BUILT("RemoveEnergyShieldIndex"); }

// No state is added, so HasStateSkill stays false and GetStateSkillLayer stays 0 for the same id
// afterwards.
auto Game::DamageCompent::AddSkillState(int, int, Game::DamageCompent*, bool) -> void { NOT_BUILT("AddSkillState"); }

auto Game::DamageCompent::RemoveStateSkillEffect(int, bool) -> void { NOT_BUILT("RemoveStateSkillEffect"); }

// The pointer is to a const unit and is not read, so null and non-null calls behave alike.
auto Game::DamageCompent::RemoveAllSkillState(const Game::DamageCompent*) -> void { NOT_BUILT("RemoveAllSkillState"); }

auto Game::DamageCompent::RemoveTeamBuff(int) -> void { NOT_BUILT("RemoveTeamBuff"); }

auto Game::DamageCompent::AutoRemoveBuffByChangeWeapon() -> void { NOT_BUILT("AutoRemoveBuffByChangeWeapon"); }

auto Game::DamageCompent::CheckAllStateNode() -> void { NOT_BUILT("CheckAllStateNode"); }

auto Game::DamageCompent::HasStateSkill(int) const -> bool {
    NOT_BUILT("HasStateSkill");
    return {};
}

auto Game::DamageCompent::GetStateSkillLayer(int) const -> int {
    NOT_BUILT("GetStateSkillLayer");
    return {};
}

auto Game::DamageCompent::GetStateTime(int) const -> float {
    // Zero remaining time and GetStateTotalTime's zero total make a progress ratio 0 / 0, which is
    // NaN in floating point; check the total before dividing.
    NOT_BUILT("GetStateTime");
    return {};
}

auto Game::DamageCompent::GetStateTotalTime(int) const -> float {
    NOT_BUILT("GetStateTotalTime");
    return {};
}

auto Game::DamageCompent::CheckExistActiveBuff() const -> bool {
    NOT_BUILT("CheckExistActiveBuff");
    return {};
}

auto Game::DamageCompent::GetBuffLst() const -> std::vector<Game::KUIBuffNode> {
    // Returned by value, so the caller owns the vector. It is empty, and looping over it is fine
    // while front() is not.
    NOT_BUILT("GetBuffLst");
    return {};
}

auto Game::DamageCompent::AddWeaponAttribute(int, int, bool) -> void { NOT_BUILT("AddWeaponAttribute"); }

auto Game::DamageCompent::UseItemAttribute(int, int, bool) -> void { NOT_BUILT("UseItemAttribute"); }

auto Game::DamageCompent::GetChangeDamageBySelfBuffInfo(int, int) -> Game::ChangeDamageBySelfBuffInfo& {
    NOT_BUILT("GetChangeDamageBySelfBuffInfo");
    // A modifiable reference is expected, so changes made by the caller would have to land in a
    // lasting object. There is none to bind to here, and {} would not compile, so the body throws.
    throw std::logic_error("Game::DamageCompent::GetChangeDamageBySelfBuffInfo is not built");
}

auto Game::DamageCompent::GetAddATKBySelfBuff() const -> float {
    // As an addend this 0 leaves attack unchanged, but a caller that multiplies by it ends up with
    // 0. GetDamageBySelfBuff returns the same value.
    NOT_BUILT("GetAddATKBySelfBuff");
    return {};
}

auto Game::DamageCompent::GetDamageBySelfBuff() const -> float {
    NOT_BUILT("GetDamageBySelfBuff");
    return {};
}

auto Game::DamageCompent::RefreshAura() -> void { NOT_BUILT("RefreshAura"); }

auto Game::DamageCompent::LeaveSpiritLink() -> void { NOT_BUILT("LeaveSpiritLink"); }

auto Game::DamageCompent::HasSpecialState(int) const -> bool {
    // Takes a plain int, while GetSpecialState takes emSpecialState, so the two cannot always be
    // given the same expression without a cast.
    NOT_BUILT("HasSpecialState");
    return {};
}

auto Game::DamageCompent::GetSpecialState(emSpecialState) const -> const Game::KNpcSpecialState& {
    NOT_BUILT("GetSpecialState");
    // HasSpecialState returns false and does not throw, so testing it first keeps a caller away
    // from this exception.
    throw std::logic_error("Game::DamageCompent::GetSpecialState is not built");
}

auto Game::DamageCompent::GetSpstTime(int) const -> float {
    NOT_BUILT("GetSpstTime");
    return {};
}

auto Game::DamageCompent::GetLastSpstTotalTime(int) const -> float {
    NOT_BUILT("GetLastSpstTotalTime");
    return {};
}

// The duration is not kept and DoAddSpecialState is not called, so GetSpstTime still gives 0
// afterwards.
auto Game::DamageCompent::AddSpecialState(emSpecialState, int, float, Game::DamageCompent*, int) -> void {
    NOT_BUILT("AddSpecialState");
}

auto Game::DamageCompent::DoAddSpecialState(emSpecialState, float, Game::DamageCompent*, int, bool) -> void {
    NOT_BUILT("DoAddSpecialState");
}

auto Game::DamageCompent::RemoveSpecialState(emSpecialState, bool) -> void { NOT_BUILT("RemoveSpecialState"); }

auto Game::DamageCompent::DoVoodoo(int) -> void { NOT_BUILT("DoVoodoo"); }

auto Game::DamageCompent::RemoveVoodoo() -> void { NOT_BUILT("RemoveVoodoo"); }

// Nothing is inserted for this id, so a later DoAutoCast does not find it and GetAutoSKillCD
// reports 0.
auto Game::DamageCompent::AddAutoSkill(int, int) -> void { NOT_BUILT("AddAutoSkill"); }

auto Game::DamageCompent::RemoveAutoSkill(int) -> void { NOT_BUILT("RemoveAutoSkill"); }

auto Game::DamageCompent::ClearAutoCastCastCount(int) -> void { NOT_BUILT("ClearAutoCastCastCount"); }

// Both unit pointers have the same type, so exchanging them compiles; neither is checked or used
// in this body.
auto Game::DamageCompent::DoAutoCast(emAutoSKillType, Game::DamageCompent*, int, Game::DamageCompent*) -> void {
    NOT_BUILT("DoAutoCast");
}

auto Game::DamageCompent::GetAutoSKillCD(int, int) const -> float {
    // A cooldown of 0 reads the same for an id that was never added as for one that is ready, so
    // it does not prove that the skill exists.
    NOT_BUILT("GetAutoSKillCD");
    return {};
}

auto Game::DamageCompent::GetAutoCastList() const -> const Engine::OrderedMap<int, std::unique_ptr<Game::AutoCast>>& {
    NOT_BUILT("GetAutoCastList");
    // The map holds unique_ptr values and cannot be copied, which is why access is by const
    // reference and why there is no copy to return in its place.
    throw std::logic_error("Game::DamageCompent::GetAutoCastList is not built");
}

// Separate from OnFixedUpdate: neither calls the other, and SyncPosition is not triggered from
// here.
auto Game::DamageCompent::OnOnlineFixedUpdate() -> void { NOT_BUILT("OnOnlineFixedUpdate"); }

auto Game::DamageCompent::SyncPosition() -> void { NOT_BUILT("SyncPosition"); }

auto Game::DamageCompent::InitBase(SchoolBaseController*, int, int) -> void { NOT_BUILT("InitBase"); }

// The elapsed time is not applied to any state, and OnFixedUpdate does not lead into this method.
auto Game::DamageCompent::StepLiving(float) -> void { NOT_BUILT("StepLiving"); }
