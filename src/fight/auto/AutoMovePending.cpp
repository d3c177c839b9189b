/*
 * Gives the members of AutoMove bodies that pass their own name to NOT_BUILT. The movement calls
 * leave the object as it is, and the queries return empty values: false, 0, a default point, an
 * empty Ref or no point at all. No member calls another, so the order of calls makes no difference
 * here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "fight/auto/AutoMove.h"

// The team member isn't stored, so the members keep whatever their own declarations give them.
Game::AutoMove::AutoMove(const Engine::Ref<Game::TeamMember>&) {}

// The callback is neither called nor kept, so a caller that waits for it to continue gets no
// signal from here.
auto Game::AutoMove::MoveTo(const std::vector<Engine::Ref<Engine::SceneObject>>&, bool, const Engine::Callback<void()>&)
    -> void {
    NOT_BUILT("MoveTo");
}

auto Game::AutoMove::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::AutoMove::UpdateLeaderMove(bool, bool) -> void { NOT_BUILT("UpdateLeaderMove"); }

auto Game::AutoMove::UpdateNormalMove(const Engine::Ref<Engine::SceneObject>&, bool) -> void {
    NOT_BUILT("UpdateNormalMove");
}

auto Game::AutoMove::UpdateAssistMove(bool, Game::TeamFighting&) -> void { NOT_BUILT("UpdateAssistMove"); }

auto Game::AutoMove::Agent() const -> Engine::Ref<Engine::NavigationAgent> {
    NOT_BUILT("Agent");
    return {};
}

auto Game::AutoMove::isLeader() const -> bool {
    NOT_BUILT("isLeader");
    return {};
}

// The result is 0, a mask without a single bit set.
auto Game::AutoMove::mask() -> unsigned int {
    NOT_BUILT("mask");
    return {};
}

auto Game::AutoMove::Position() const -> Engine::Vec3 {
    NOT_BUILT("Position");
    return {};
}

auto Game::AutoMove::ProbeStart() const -> Engine::Vec3 {
    NOT_BUILT("ProbeStart");
    return {};
}

auto Game::AutoMove::Follow() -> bool {
    NOT_BUILT("Follow");
    return {};
}

auto Game::AutoMove::WalkRoute() -> void { NOT_BUILT("WalkRoute"); }

auto Game::AutoMove::WalkToRandomPoint() -> void { NOT_BUILT("WalkToRandomPoint"); }

auto Game::AutoMove::GotoNextNode() -> bool {
    NOT_BUILT("GotoNextNode");
    return {};
}

auto Game::AutoMove::GotoNode(int) -> void { NOT_BUILT("GotoNode"); }

// Gives 0, not a negative number, so a caller can't tell it from an index of 0.
auto Game::AutoMove::CheckBetterNode() const -> int {
    NOT_BUILT("CheckBetterNode");
    return {};
}

auto Game::AutoMove::UpdatePathPoints() -> void { NOT_BUILT("UpdatePathPoints"); }

auto Game::AutoMove::OnPathPointReached() -> void { NOT_BUILT("OnPathPointReached"); }

// False for every goal, the same answer that Detour and IsBlocked give.
auto Game::AutoMove::CheckMove(Engine::Vec3, Game::AutoMove::Goal) -> bool {
    NOT_BUILT("CheckMove");
    return {};
}

auto Game::AutoMove::Detour(Engine::Vec3) -> bool {
    NOT_BUILT("Detour");
    return {};
}

auto Game::AutoMove::SteerAlong(Engine::Vec3) -> void { NOT_BUILT("SteerAlong"); }

auto Game::AutoMove::BoxCast(Engine::Vec3, Engine::Vec3, float) const -> bool {
    NOT_BUILT("BoxCast");
    return {};
}

auto Game::AutoMove::IsBlocked(Engine::Vec3, Engine::Vec3) const -> bool {
    NOT_BUILT("IsBlocked");
    return {};
}

// The braces make an empty optional, not a point at the origin; has_value() is false.
auto Game::AutoMove::FindMiddlePoint(Engine::Vec3, Engine::Vec3) const -> std::optional<Engine::Vec3> {
    NOT_BUILT("FindMiddlePoint");
    return {};
}

auto Game::AutoMove::ReFindNearestNode() -> bool {
    NOT_BUILT("ReFindNearestNode");
    return {};
}
