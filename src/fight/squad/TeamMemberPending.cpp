/*
 * Gives TeamMember bodies with no movement, skill or revive behaviour. Each names itself to
 * NOT_BUILT, then returns 0, false or an empty-braced value where one is due. No method calls
 * another or records anything, so starting a revive does not lead to the later revive steps, and
 * every query answers the same for every member.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/TeamMember.h"

// Returns a Ref instead of filling in the object silently, so callers are meant to go on with the
// result; it is empty here and needs a check.
auto Game::TeamMember::Init(const std::shared_ptr<Game::TeamFighting>&,
                            const std::shared_ptr<Game::PlayerFightingData>&, const Engine::Ref<Engine::SceneObject>&)
    -> Engine::Ref<Game::TeamMember> {
    NOT_BUILT("Init");
    return {};
}

auto Game::TeamMember::IsAlive() const -> bool {
    NOT_BUILT("IsAlive");
    return {};
}

// IsAlive and IsDead both give false, so !IsAlive() is true while IsDead() is not. Code that mixes
// the two tests can take different branches for the same member.
auto Game::TeamMember::IsDead() const -> bool {
    NOT_BUILT("IsDead");
    return {};
}

auto Game::TeamMember::IsLeader() const -> bool {
    NOT_BUILT("IsLeader");
    return {};
}

auto Game::TeamMember::IsPet() const -> bool {
    NOT_BUILT("IsPet");
    return {};
}

auto Game::TeamMember::CanControllerPlayer() const -> bool {
    NOT_BUILT("CanControllerPlayer");
    return {};
}

// Every member gets 0, which is also a valid first index. Used as a key, two members would share
// one slot and the second would overwrite the first.
auto Game::TeamMember::GetIdInTeam() const -> int {
    NOT_BUILT("GetIdInTeam");
    return {};
}

auto Game::TeamMember::IsSurvivorIndexMax() const -> bool {
    NOT_BUILT("IsSurvivorIndexMax");
    return {};
}

auto Game::TeamMember::SetAutoController(bool) -> void { NOT_BUILT("SetAutoController"); }

auto Game::TeamMember::ReflashAutoSkill(unsigned int) -> void { NOT_BUILT("ReflashAutoSkill"); }

auto Game::TeamMember::RefreshUnderfooting() -> void { NOT_BUILT("RefreshUnderfooting"); }

auto Game::TeamMember::SetTank(Game::TeamFighting&) -> void { NOT_BUILT("SetTank"); }

auto Game::TeamMember::Position() const -> Engine::Vec3 {
    NOT_BUILT("Position");
    return {};
}

// A plain Vec3 converts to the optional by itself, and std::nullopt passes no point. The result is
// 0, so a test such as distance < 5 succeeds for any target.
auto Game::TeamMember::GetDistance(std::optional<Engine::Vec3>, bool) const -> float {
    NOT_BUILT("GetDistance");
    return {};
}

auto Game::TeamMember::GetMoveDir(Engine::Vec3) const -> Engine::Vec3 {
    NOT_BUILT("GetMoveDir");
    return {};
}

// Guard against 0 before dividing by this: a travel time of GetDistance / GetSpeed would be 0.0 /
// 0.0, which is NaN in IEEE floating point, and comparisons such as < or > with NaN are false.
auto Game::TeamMember::GetSpeed() const -> float {
    NOT_BUILT("GetSpeed");
    return {};
}

auto Game::TeamMember::MoveTo(Engine::Vec3) -> void { NOT_BUILT("MoveTo"); }

auto Game::TeamMember::SetMoveDirection(Engine::Vec3) -> void { NOT_BUILT("SetMoveDirection"); }

auto Game::TeamMember::UpdateTeamMemberVector() -> void { NOT_BUILT("UpdateTeamMemberVector"); }

auto Game::TeamMember::CheckMoveToTarget(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("CheckMoveToTarget");
}

auto Game::TeamMember::AutoMove(float) -> void { NOT_BUILT("AutoMove"); }

auto Game::TeamMember::DoMove(Engine::Vec3, bool) -> void { NOT_BUILT("DoMove"); }

auto Game::TeamMember::IsLockState() const -> bool {
    NOT_BUILT("IsLockState");
    return {};
}

// The result is false on each call, so a caller that repeats until it gets true would not leave
// its loop.
auto Game::TeamMember::MoveToCenterPositionImmediate(bool) -> bool {
    NOT_BUILT("MoveToCenterPositionImmediate");
    return {};
}

auto Game::TeamMember::SetReturnToRank(bool) -> void { NOT_BUILT("SetReturnToRank"); }

auto Game::TeamMember::SetMoveFirst(bool) -> void { NOT_BUILT("SetMoveFirst"); }

auto Game::TeamMember::SetAttackStart(Engine::Vec3) -> void { NOT_BUILT("SetAttackStart"); }

auto Game::TeamMember::SetAttackEnd(Engine::Vec3) -> void { NOT_BUILT("SetAttackEnd"); }

auto Game::TeamMember::UpdateAttack() -> void { NOT_BUILT("UpdateAttack"); }

auto Game::TeamMember::SetMainSyncVersion(int) -> void { NOT_BUILT("SetMainSyncVersion"); }

// Remains 0 after SetMoveSyncVersion(4), so comparing versions through this getter shows no
// change.
auto Game::TeamMember::move_syncVersion() const -> int {
    NOT_BUILT("move_syncVersion");
    return {};
}

auto Game::TeamMember::SetMoveSyncVersion(int) -> void { NOT_BUILT("SetMoveSyncVersion"); }

auto Game::TeamMember::RepairSkill() -> void { NOT_BUILT("RepairSkill"); }

auto Game::TeamMember::ShieldBreak() -> void { NOT_BUILT("ShieldBreak"); }

auto Game::TeamMember::UpdateSafeState(float) -> void { NOT_BUILT("UpdateSafeState"); }

auto Game::TeamMember::Revive() -> void { NOT_BUILT("Revive"); }

auto Game::TeamMember::OnlineRevive(bool) -> void { NOT_BUILT("OnlineRevive"); }

auto Game::TeamMember::CancelReviveSteps() -> void { NOT_BUILT("CancelReviveSteps"); }

// A plain Vec3 has no way to say "no position", so the caller cannot tell a missing revive point
// from a real one.
auto Game::TeamMember::GetRevivePosById() const -> Engine::Vec3 {
    NOT_BUILT("GetRevivePosById");
    return {};
}

auto Game::TeamMember::CheckReviveOver() -> void { NOT_BUILT("CheckReviveOver"); }

auto Game::TeamMember::ReviveClear() -> void { NOT_BUILT("ReviveClear"); }

auto Game::TeamMember::NeedRescueTime() -> float {
    NOT_BUILT("NeedRescueTime");
    return {};
}

auto Game::TeamMember::AddBot() -> void { NOT_BUILT("AddBot"); }

// The other member is const, so only this member could be pushed away through that parameter,
// never the other.
auto Game::TeamMember::KeepDistanceFrom(const Game::TeamMember&, int) -> void { NOT_BUILT("KeepDistanceFrom"); }

auto Game::TeamMember::TryUnstick() -> bool {
    NOT_BUILT("TryUnstick");
    return {};
}

auto Game::TeamMember::StartRepairWait() -> void { NOT_BUILT("StartRepairWait"); }

auto Game::TeamMember::AnnounceTeamFightRevive() -> void { NOT_BUILT("AnnounceTeamFightRevive"); }

auto Game::TeamMember::ReviveAtRevivePoint() -> void { NOT_BUILT("ReviveAtRevivePoint"); }

// The step must be a non-static, non-const TeamMember method with no arguments and a void result.
// OnlineRevive does not fit because it takes a bool, nor does TryUnstick, which returns one. The
// step is not stored or called here, so it does not run after the delay.
auto Game::TeamMember::ReviveStepLater(float, void (Game::TeamMember::*)()) -> void { NOT_BUILT("ReviveStepLater"); }

auto Game::TeamMember::Reappear() -> void { NOT_BUILT("Reappear"); }

auto Game::TeamMember::CastAfterReviveSkill() -> void { NOT_BUILT("CastAfterReviveSkill"); }
