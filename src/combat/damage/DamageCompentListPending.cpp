/*
 * Defines the unit list so that each method reports its name to NOT_BUILT and stores or finds
 * nothing. Lookups give a null shared_ptr, the count gives 0, and the overlap queries return
 * without writing to the vectors passed to them. Instance cannot supply an object and throws.
 */
#include "combat/damage/DamageCompentList.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::DamageCompentList::Instance() -> Game::DamageCompentList& {
    NOT_BUILT("Instance");
    // A non-const reference cannot be formed from {}, so there is no neutral value to return. Any
    // expression of the form Instance().X() therefore stops here, before X runs.
    throw std::logic_error("Game::DamageCompentList::Instance is not built");
}

auto Game::DamageCompentList::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::DamageCompentList::Add(const std::shared_ptr<Game::DamageCompent>&) -> void { NOT_BUILT("Add"); }

// The unsigned short holds 0 to 65535; a larger int passed for it wraps, for example 65536 becomes
// 0. The index is not recorded, so FindByIndex does not see it.
auto Game::DamageCompentList::AddByServer(const std::shared_ptr<Game::DamageCompent>&, unsigned short) -> void {
    NOT_BUILT("AddByServer");
}

auto Game::DamageCompentList::Remove(const std::shared_ptr<Game::DamageCompent>&) -> void { NOT_BUILT("Remove"); }

auto Game::DamageCompentList::FindByIndex(unsigned short) const -> std::shared_ptr<Game::DamageCompent> {
    NOT_BUILT("FindByIndex");
    return {};
}

auto Game::DamageCompentList::FindByMonsterId(int) const -> std::shared_ptr<Game::DamageCompent> {
    // Null is the answer for each id, which a caller cannot distinguish from an id that was never
    // added.
    NOT_BUILT("FindByMonsterId");
    return {};
}

auto Game::DamageCompentList::FindNearestTarget(const Game::DamageCompent&, Engine::Vec3, int,
                                                emCharacterRelation) const -> std::shared_ptr<Game::DamageCompent> {
    NOT_BUILT("FindNearestTarget");
    return {};
}

// The vector is an output passed by reference and is left exactly as it came in. If it already
// held two controllers it still holds two, so its size after the call is not a number of matches.
auto Game::DamageCompentList::GetControllerByBatchID(std::vector<Engine::Ref<SchoolAIController>>&,
                                                     std::basic_string_view<char>) const -> void {
    NOT_BUILT("GetControllerByBatchID");
}

// A string_view does not own its characters, so the text must outlive the call. The 0 is not taken
// from GetControllerByBatchID.
auto Game::DamageCompentList::GetControllerCountByBatchID(std::basic_string_view<char>) const -> int {
    NOT_BUILT("GetControllerCountByBatchID");
    return {};
}

auto Game::DamageCompentList::OverlapCamp(std::vector<Engine::Ref<SchoolBaseController>>&, ECharacterCamp) const
    -> void {
    NOT_BUILT("OverlapCamp");
}

// Old contents of the vector are not cleared, so a reused buffer keeps its earlier entries after
// this call.
auto Game::DamageCompentList::OverlapSphere(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3, float,
                                            bool) const -> void {
    NOT_BUILT("OverlapSphere");
}

auto Game::DamageCompentList::OverlapAnnular(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3, float,
                                             float) const -> void {
    NOT_BUILT("OverlapAnnular");
}

auto Game::DamageCompentList::OverlapSector(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3,
                                            Engine::Vec3, float, float) const -> void {
    NOT_BUILT("OverlapSector");
}

// Unlike OverlapSector, this query takes a trailing int after the two floats, so the two argument
// lists cannot be exchanged.
auto Game::DamageCompentList::OverlapRect(std::vector<std::shared_ptr<Game::DamageCompent>>&, Engine::Vec3,
                                          Engine::Vec3, float, float, int) const -> void {
    NOT_BUILT("OverlapRect");
}

auto Game::DamageCompentList::IsIgnore(const Game::DamageCompent&) -> bool {
    // False means the unit is not reported as ignored, whatever its state.
    NOT_BUILT("IsIgnore");
    return {};
}

auto Game::DamageCompentList::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

// The vector and the unit are both taken by non-const reference, yet neither is modified.
auto Game::DamageCompentList::SkillAddTeamTarget(int, std::vector<std::shared_ptr<Game::DamageCompent>>&,
                                                 Game::DamageCompent&, bool) -> void {
    NOT_BUILT("SkillAddTeamTarget");
}

auto Game::DamageCompentList::List(const std::shared_ptr<Game::DamageCompent>&, unsigned short) -> void {
    NOT_BUILT("List");
}
