/*
 * Gives TeamFighting bodies that leave the team untouched. Each one names itself to NOT_BUILT and,
 * if a result is due, returns an empty value: 0, false, a null shared_ptr, an empty Ref, vector or
 * optional. None of them calls another, so Update does not lead to MoveMembers or ShieldWork, and
 * SpawnPlayer does not go through SpawnMember. Arguments are unnamed and therefore ignored.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/TeamFighting.h"

auto Game::TeamFighting::Begin() -> void { NOT_BUILT("Begin"); }

// Takes the whole list of fighters and yields one PlayerCenter handle, whereas SpawnMember takes a
// single fighter and yields nothing. The handle is empty here, so check it before use.
auto Game::TeamFighting::SpawnPlayer(const std::vector<std::shared_ptr<Game::PlayerFightingData>>&,
                                     const Engine::Ref<Engine::SceneObject>&, int) -> Engine::Ref<Game::PlayerCenter> {
    NOT_BUILT("SpawnPlayer");
    return {};
}

auto Game::TeamFighting::End() -> void { NOT_BUILT("End"); }

auto Game::TeamFighting::Update(float) -> void { NOT_BUILT("Update"); }

auto Game::TeamFighting::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Game::TeamFighting::LateUpdate() -> void { NOT_BUILT("LateUpdate"); }

// The pointer is null, so a chained call such as GetLocalTeam()->Begin() has no object to work on;
// test the result first.
auto Game::TeamFighting::GetLocalTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("GetLocalTeam");
    return {};
}

auto Game::TeamFighting::IsLocalTeam() const -> bool {
    NOT_BUILT("IsLocalTeam");
    return {};
}

// The index is not checked: 0, -1 and 99 all give the same empty Ref.
auto Game::TeamFighting::GetMember(int) const -> Engine::Ref<Game::TeamMember> {
    NOT_BUILT("GetMember");
    return {};
}

auto Game::TeamFighting::GetMemberCardGroup(int) const -> std::shared_ptr<Game::CardGroup> {
    NOT_BUILT("GetMemberCardGroup");
    return {};
}

// Returns a new vector by value, so a caller may reorder or trim it without affecting the team.
// Loops over it run zero times here.
auto Game::TeamFighting::GetAliveMemberList() const -> std::vector<Engine::Ref<Game::TeamMember>> {
    NOT_BUILT("GetAliveMemberList");
    return {};
}

auto Game::TeamFighting::SetAutoController(bool) -> void { NOT_BUILT("SetAutoController"); }

// Overload that names the team explicitly. The number of arguments alone decides which version is
// called.
auto Game::TeamFighting::SetAutoController(bool, const std::shared_ptr<Game::TeamFighting>&) -> void {
    NOT_BUILT("SetAutoController");
}

auto Game::TeamFighting::IgnoreGirlsCollision(bool) -> void { NOT_BUILT("IgnoreGirlsCollision"); }

auto Game::TeamFighting::SetServerSpeed(float) -> void { NOT_BUILT("SetServerSpeed"); }

auto Game::TeamFighting::TelePortation(Engine::Vec3) -> void { NOT_BUILT("TelePortation"); }

auto Game::TeamFighting::SetMoveDirection(Engine::Vec3) -> void { NOT_BUILT("SetMoveDirection"); }

auto Game::TeamFighting::ResetVector() -> void { NOT_BUILT("ResetVector"); }

auto Game::TeamFighting::ResetFirstMove() -> void { NOT_BUILT("ResetFirstMove"); }

auto Game::TeamFighting::UpdateCenterPosition() -> void { NOT_BUILT("UpdateCenterPosition"); }

auto Game::TeamFighting::UpdateTeamTarget() -> void { NOT_BUILT("UpdateTeamTarget"); }

auto Game::TeamFighting::UpdateCameraTarget() -> void { NOT_BUILT("UpdateCameraTarget"); }

// The bool argument is a request and the bool result a separate answer: passing true still returns
// false.
auto Game::TeamFighting::FormationOpenAndClose(bool) -> bool {
    NOT_BUILT("FormationOpenAndClose");
    return {};
}

// Hands back a SceneObject, while FindNearestMember hands back a TeamMember, so the two results
// are not interchangeable.
auto Game::TeamFighting::GetNearestTarget() const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetNearestTarget");
    return {};
}

auto Game::TeamFighting::FindNearestMember(Engine::Vec3) const -> Engine::Ref<Game::TeamMember> {
    NOT_BUILT("FindNearestMember");
    return {};
}

auto Game::TeamFighting::GetAliveGirlForward() const -> Engine::Vec3 {
    NOT_BUILT("GetAliveGirlForward");
    return {};
}

auto Game::TeamFighting::SetAttackStart(Engine::Vec3) -> void { NOT_BUILT("SetAttackStart"); }

auto Game::TeamFighting::SetAttackEnd(Engine::Vec3) -> void { NOT_BUILT("SetAttackEnd"); }

// An optional lets "no point" differ from a real point at the origin. Empty braces give the
// no-value case, so test before dereferencing.
auto Game::TeamFighting::DragingConverge(Engine::Vec3) const -> std::optional<Engine::Vec3> {
    NOT_BUILT("DragingConverge");
    return {};
}

// False means a caller that asks before firing is not held back by this check.
auto Game::TeamFighting::ForbiddenShot() const -> bool {
    NOT_BUILT("ForbiddenShot");
    return {};
}

auto Game::TeamFighting::ChangeBullet(float, int) -> void { NOT_BUILT("ChangeBullet"); }

// The last argument is optional, so passing std::nullopt states that there is no 2D value, which
// is different from passing (0, 0). The two bools before it are easy to swap unnoticed.
auto Game::TeamFighting::FireSkill(const std::shared_ptr<Game::GirlSkill>&, bool, bool, std::optional<Engine::Vec2>)
    -> bool {
    NOT_BUILT("FireSkill");
    return {};
}

auto Game::TeamFighting::NotifyBeginUseSkill(int) -> void { NOT_BUILT("NotifyBeginUseSkill"); }

auto Game::TeamFighting::MoveSkill() -> void { NOT_BUILT("MoveSkill"); }

auto Game::TeamFighting::IsSkillMoving() const -> bool {
    NOT_BUILT("IsSkillMoving");
    return {};
}

auto Game::TeamFighting::ChangeMoveSkillCDRate() -> void { NOT_BUILT("ChangeMoveSkillCDRate"); }

auto Game::TeamFighting::GetSuppressStatus(int) const -> bool {
    NOT_BUILT("GetSuppressStatus");
    return {};
}

// Takes one state, while the overload below takes a list. With braces, one element matches this
// version exactly, so TeamHaveState({a}, team) lands here, while TeamHaveState({a, b}, team) picks
// the vector version.
auto Game::TeamFighting::TeamHaveState(emSpecialState, const std::shared_ptr<Game::TeamFighting>&) -> bool {
    NOT_BUILT("TeamHaveState");
    return {};
}

auto Game::TeamFighting::TeamHaveState(const std::vector<emSpecialState>&, const std::shared_ptr<Game::TeamFighting>&)
    -> bool {
    NOT_BUILT("TeamHaveState");
    return {};
}

// A rate of 0 adds nothing however long the interval: 0 * 0.5 is still 0.
auto Game::TeamFighting::GetEnergyRecoverySpeed() const -> float {
    NOT_BUILT("GetEnergyRecoverySpeed");
    return {};
}

auto Game::TeamFighting::SetCurrShield(float) -> void { NOT_BUILT("SetCurrShield"); }

auto Game::TeamFighting::ShieldWork(float) -> void { NOT_BUILT("ShieldWork"); }

auto Game::TeamFighting::CheckShieldBreak() -> void { NOT_BUILT("CheckShieldBreak"); }

auto Game::TeamFighting::ChangeShieldRateByDamage() -> void { NOT_BUILT("ChangeShieldRateByDamage"); }

auto Game::TeamFighting::DeathShield(const Engine::Ref<SchoolPlayerController>&) -> void { NOT_BUILT("DeathShield"); }

auto Game::TeamFighting::AddShieldAuto(float, int) -> void { NOT_BUILT("AddShieldAuto"); }

auto Game::TeamFighting::AddShieldEcAuto(float, int) -> void { NOT_BUILT("AddShieldEcAuto"); }

// Returns nothing, so a caller cannot learn how much was added; GainShield has the same parameter
// but returns an int.
auto Game::TeamFighting::AddShield(float) -> void { NOT_BUILT("AddShield"); }

// Stays 0 after SetCurrShield, AddShield or GainShield, since none of them stores an amount.
auto Game::TeamFighting::GetTotalLiveActualShield() const -> float {
    NOT_BUILT("GetTotalLiveActualShield");
    return {};
}

auto Game::TeamFighting::GetForbiddenHPArgment() const -> float {
    NOT_BUILT("GetForbiddenHPArgment");
    return {};
}

auto Game::TeamFighting::OnGirlDeath(const Engine::Ref<Game::TeamMember>&) -> void { NOT_BUILT("OnGirlDeath"); }

auto Game::TeamFighting::OnGirlRevive(const Engine::Ref<Game::TeamMember>&) -> void { NOT_BUILT("OnGirlRevive"); }

// The callback has the shape of a yes/no test on a member, but it is not run here. Anything a
// caller does inside it has no effect, and the false result says nothing about the members.
auto Game::TeamFighting::ChangeLeader(const Engine::Callback<bool(const Engine::Ref<Game::TeamMember>&)>&) -> bool {
    NOT_BUILT("ChangeLeader");
    return {};
}

auto Game::TeamFighting::MaxTeamRemainTime() -> float {
    NOT_BUILT("MaxTeamRemainTime");
    return {};
}

auto Game::TeamFighting::SetMemberEnabled(const Engine::Ref<Game::TeamMember>&, bool, bool) -> void {
    NOT_BUILT("SetMemberEnabled");
}

// Takes the Ref by value, unlike its neighbours, so the method owns a copy of the handle and
// reassigning it would not alter the caller's.
auto Game::TeamFighting::ChangeModel(Engine::Ref<Game::TeamMember>, bool, bool) -> void { NOT_BUILT("ChangeModel"); }

auto Game::TeamFighting::AddMember(const std::shared_ptr<Game::PlayerFightingData>&) -> Engine::Ref<Game::TeamMember> {
    NOT_BUILT("AddMember");
    return {};
}

auto Game::TeamFighting::HidenSelf(bool, bool, bool, int) -> void { NOT_BUILT("HidenSelf"); }

auto Game::TeamFighting::HidenWeapon(bool, bool) -> void { NOT_BUILT("HidenWeapon"); }

auto Game::TeamFighting::OnEnterTeamTrigger(const Engine::Ref<Game::GameTrigger>&) -> void {
    NOT_BUILT("OnEnterTeamTrigger");
}

auto Game::TeamFighting::OnDealTeamTriggerEvent(const Engine::Ref<Game::GameTrigger>&) -> void {
    NOT_BUILT("OnDealTeamTriggerEvent");
}

// Being const, this cannot change ordinary members of the team; the new object is available only
// through the returned Ref, which is empty here.
auto Game::TeamFighting::NewGirlObject(const Engine::Ref<Engine::SceneObject>&, int, int) const
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("NewGirlObject");
    return {};
}

auto Game::TeamFighting::NewUnderfooting(const Engine::Ref<Engine::SceneObject>&) const
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("NewUnderfooting");
    return {};
}

// The two ints at the end share a type, so their order rests on the caller alone.
auto Game::TeamFighting::SpawnMember(const std::shared_ptr<Game::PlayerFightingData>&,
                                     const Engine::Ref<Engine::SceneObject>&, int, int) -> void {
    NOT_BUILT("SpawnMember");
}

auto Game::TeamFighting::EquipMembers() -> void { NOT_BUILT("EquipMembers"); }

auto Game::TeamFighting::ShareMoveSkillCharges() -> void { NOT_BUILT("ShareMoveSkillCharges"); }

auto Game::TeamFighting::InitLocalTeam() -> void { NOT_BUILT("InitLocalTeam"); }

auto Game::TeamFighting::InitAutoController() -> void { NOT_BUILT("InitAutoController"); }

auto Game::TeamFighting::InitLocalInfo() -> void { NOT_BUILT("InitLocalInfo"); }

auto Game::TeamFighting::SetBattleBornPlace(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("SetBattleBornPlace");
}

auto Game::TeamFighting::UpdateHpRings() -> void { NOT_BUILT("UpdateHpRings"); }

// Takes the member by plain reference, which cannot be null, so a caller holding a Ref must make
// sure it refers to a live object before dereferencing it.
auto Game::TeamFighting::StepMember(Game::TeamMember&, float) -> void { NOT_BUILT("StepMember"); }

auto Game::TeamFighting::CenterPosition() const -> Engine::Vec3 {
    NOT_BUILT("CenterPosition");
    return {};
}

// False for every team, so code that moves a team only when this holds will leave it standing.
auto Game::TeamFighting::DecidesMovement() const -> bool {
    NOT_BUILT("DecidesMovement");
    return {};
}

auto Game::TeamFighting::MoveMembers(float, bool) -> void { NOT_BUILT("MoveMembers"); }

auto Game::TeamFighting::SteerAsOne(Engine::Vec3) -> void { NOT_BUILT("SteerAsOne"); }

auto Game::TeamFighting::ChooseFirstMover(Engine::Vec3) -> void { NOT_BUILT("ChooseFirstMover"); }

// Returns a SceneObject handle and no distance; a caller needing the length has to compute it from
// positions.
auto Game::TeamFighting::FarthestFrom(Engine::Vec3) const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("FarthestFrom");
    return {};
}

auto Game::TeamFighting::KeepsAutomaticAim() const -> bool {
    NOT_BUILT("KeepsAutomaticAim");
    return {};
}

auto Game::TeamFighting::FinishReload(float, int) -> void { NOT_BUILT("FinishReload"); }

auto Game::TeamFighting::TryResetShield() -> bool {
    NOT_BUILT("TryResetShield");
    return {};
}

auto Game::TeamFighting::RegenerateShield(float) -> void { NOT_BUILT("RegenerateShield"); }

auto Game::TeamFighting::GainShield(float) -> int {
    NOT_BUILT("GainShield");
    return {};
}

// Does not affect TeamMember::IsLeader, which goes on answering false for the member passed in.
auto Game::TeamFighting::SetLeader(const Engine::Ref<Game::TeamMember>&) -> void { NOT_BUILT("SetLeader"); }

auto Game::TeamFighting::ShowLeaderMoveSkill() -> void { NOT_BUILT("ShowLeaderMoveSkill"); }

auto Game::TeamFighting::RemoveMember(const Engine::Ref<Game::TeamMember>&) -> void { NOT_BUILT("RemoveMember"); }
