/*
 * Registers the damage statistics types and defines their methods as bodies that report to
 * NOT_BUILT and keep no figures. The event methods of DamageStatistic, such as OnTakeDamage and
 * OnDeath, store nothing, so the totals, ranks and per-player lookups do not reflect earlier
 * events. Queries end in a value-initialised result: zero for numbers, empty for strings and
 * containers, and null for shared pointers.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/results/DamageStatistic.h"

// These lines stand at global scope, so each type is written with its full path, including the
// nested SkillInfo. MonsterStatisticInfo has a method defined below but no line in this list.
REGISTER(Game::PlayerStatisticInfo)
REGISTER(Game::PlayerStatisticInfo::SkillInfo)
REGISTER(Game::AllPlayersInfo)
REGISTER(Game::DamageStatistic)

auto Game::PlayerStatisticInfo::GetSkillInfo(int) const -> std::optional<Game::PlayerStatisticInfo::SkillInfo> {
    NOT_BUILT("GetSkillInfo");
    // An empty optional, not a SkillInfo filled with zeros. Callers must check has_value() first,
    // because value() throws std::bad_optional_access on it.
    return {};
}

auto Game::PlayerStatisticInfo::toStr() const -> std::basic_string<char> {
    NOT_BUILT("toStr");
    return {};
}

auto Game::PlayerStatisticInfo::GetSkillDamageDataStr() const -> std::basic_string<char> {
    NOT_BUILT("GetSkillDamageDataStr");
    return {};
}

// Works from a list passed in, not from the current object alone. The elements are shared pointers
// and can be null, so any loop over them has to check each before use.
auto Game::PlayerStatisticInfo::GetSkillHealDataStr(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&)
    -> std::basic_string<char> {
    NOT_BUILT("GetSkillHealDataStr");
    return {};
}

auto Game::PlayerStatisticInfo::GetSPower(float) const -> float {
    NOT_BUILT("GetSPower");
    // Result is 0.0 whatever the argument, so a caller that divides by it must guard against zero.
    return {};
}

auto Game::PlayerStatisticInfo::GetTacticalSkillDamage() const -> int {
    NOT_BUILT("GetTacticalSkillDamage");
    return {};
}

// Takes the monsters by value in a vector, in contrast to the shared pointers used for players,
// and returns a new vector of StateData. The name is a view, valid only as long as the caller's
// text.
auto Game::MonsterStatisticInfo::GetPersonal(std::basic_string_view<char>,
                                             const std::vector<Game::MonsterStatisticInfo>&)
    -> std::vector<Game::MonsterStatisticInfo::StateData> {
    NOT_BUILT("GetPersonal");
    return {};
}

// The accessors from totalDamage to totalJyInjured each yield zero on their own. None is computed
// from another, so totalDamage is not a sum of the weapon and skill figures here.
auto Game::AllPlayersInfo::totalDamage() const -> int {
    NOT_BUILT("totalDamage");
    return {};
}

auto Game::AllPlayersInfo::weaponDamage() const -> int {
    NOT_BUILT("weaponDamage");
    return {};
}

auto Game::AllPlayersInfo::weaponPassiveDamage() const -> int {
    NOT_BUILT("weaponPassiveDamage");
    return {};
}

auto Game::AllPlayersInfo::skillDamage() const -> int {
    NOT_BUILT("skillDamage");
    return {};
}

auto Game::AllPlayersInfo::totalInjured() const -> int {
    NOT_BUILT("totalInjured");
    return {};
}

auto Game::AllPlayersInfo::totalHeal() const -> int {
    NOT_BUILT("totalHeal");
    return {};
}

auto Game::AllPlayersInfo::totalJyInjured() const -> int {
    NOT_BUILT("totalJyInjured");
    return {};
}

auto Game::AllPlayersInfo::toStr() const -> std::basic_string<char> {
    NOT_BUILT("toStr");
    return {};
}

auto Game::DamageStatistic::Ins() -> std::shared_ptr<Game::DamageStatistic> {
    NOT_BUILT("Ins");
    // A null shared pointer, created afresh on each call with no instance cached. Callers must
    // test the result before using -> on it; dereferencing null is undefined.
    return {};
}

auto Game::DamageStatistic::gameUsedTime() const -> float {
    NOT_BUILT("gameUsedTime");
    // Yields 0.0. Code that derives a rate per second from it has to handle zero: 500 damage over
    // 0.0 seconds gives infinity in IEEE floating point.
    return {};
}

auto Game::DamageStatistic::Init() -> void { NOT_BUILT("Init"); }

auto Game::DamageStatistic::ResetPlayerByIdx(int) -> void { NOT_BUILT("ResetPlayerByIdx"); }

auto Game::DamageStatistic::Begin() -> void { NOT_BUILT("Begin"); }

auto Game::DamageStatistic::End() -> void { NOT_BUILT("End"); }

// The controller arrives as a raw pointer, which expresses no ownership and can be null. Do not
// keep it beyond the call without knowing how long the controller lives.
auto Game::DamageStatistic::OnCastSkill(SchoolBaseController*, int, int) -> void { NOT_BUILT("OnCastSkill"); }

// Two parameters of the same pointer type stand side by side, so exchanging them compiles
// silently. Check the declaration for which is which before adding a call.
auto Game::DamageStatistic::OnTakeDamage(SchoolBaseController*, SchoolBaseController*, int, const OnTakeDamageInfo&)
    -> void {
    NOT_BUILT("OnTakeDamage");
}

auto Game::DamageStatistic::OnTakeBreakDamage(SchoolBaseController*, int) -> void { NOT_BUILT("OnTakeBreakDamage"); }

auto Game::DamageStatistic::OnAddHp(SchoolPlayerController*, int, int, int) -> void { NOT_BUILT("OnAddHp"); }

// The team is a reference, so a caller must have a real object; there is no null case as with the
// pointer parameters. Three ints follow in a row, and the compiler will not notice if they are
// swapped.
auto Game::DamageStatistic::OnAddShield(Game::TeamFighting&, int, int, int, bool) -> void { NOT_BUILT("OnAddShield"); }

auto Game::DamageStatistic::OnDeath(SchoolPlayerController*) -> void { NOT_BUILT("OnDeath"); }

auto Game::DamageStatistic::OnKillMonster(SchoolPlayerController*) -> void { NOT_BUILT("OnKillMonster"); }

// The first DamageCompent is a reference and must exist, while the last is a pointer and so may be
// null; check it before use.
auto Game::DamageStatistic::OnMonsterAddSpecalState(const Game::DamageCompent&, emSpecialState, float, int,
                                                    const Game::DamageCompent*) -> void {
    NOT_BUILT("OnMonsterAddSpecalState");
}

auto Game::DamageStatistic::FindMonsterSetDie(const Game::DamageCompent&) -> void { NOT_BUILT("FindMonsterSetDie"); }

// This overload is const and so needs an instance. The other GetTotalDamage takes a list of player
// records, and both give NOT_BUILT the same string, so the report does not tell them apart.
auto Game::DamageStatistic::GetTotalDamage(int) const -> int {
    NOT_BUILT("GetTotalDamage");
    return {};
}

auto Game::DamageStatistic::GetDamageRank() const -> std::vector<float> {
    NOT_BUILT("GetDamageRank");
    // Empty, so there is no first place to read; check the size before indexing by player.
    return {};
}

auto Game::DamageStatistic::GetSkillCastCount(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&, int)
    -> int {
    NOT_BUILT("GetSkillCastCount");
    return {};
}

auto Game::DamageStatistic::GetGirlInfoByIdx(int) -> std::shared_ptr<Game::PlayerStatisticInfo> {
    NOT_BUILT("GetGirlInfoByIdx");
    // Null, which callers must be able to treat as no such player. The lookup by id ends the same
    // way.
    return {};
}

auto Game::DamageStatistic::GetGirlInfoById(int) -> std::shared_ptr<Game::PlayerStatisticInfo> {
    NOT_BUILT("GetGirlInfoById");
    return {};
}

// Chosen over the one-argument form by argument count. The first parameter is an unsigned char, so
// an int passed there is reduced modulo 256: 256 arrives as 0 and 257 as 1, selecting a different
// entry without an error.
auto Game::DamageStatistic::GetGirlInfoByIdx(unsigned char, int) -> std::shared_ptr<Game::PlayerStatisticInfo> {
    NOT_BUILT("GetGirlInfoByIdx");
    return {};
}

// The figures from here to GetTotalMonsterKillCount are asked of a given list of player records.
// The list is const, but the pointers in it lead to non-const records, so constness does not
// protect the records themselves from change.
auto Game::DamageStatistic::GetTotalDamage(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetTotalDamage");
    return {};
}

auto Game::DamageStatistic::GetWeaponDamage(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetWeaponDamage");
    return {};
}

auto Game::DamageStatistic::GetWeaponPassiveDamage(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&)
    -> int {
    NOT_BUILT("GetWeaponPassiveDamage");
    return {};
}

auto Game::DamageStatistic::GetSkillDamage(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetSkillDamage");
    return {};
}

auto Game::DamageStatistic::GetTotalInjured(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetTotalInjured");
    return {};
}

auto Game::DamageStatistic::GetTotalHeal(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetTotalHeal");
    return {};
}

auto Game::DamageStatistic::GetJyInjured(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&) -> int {
    NOT_BUILT("GetJyInjured");
    return {};
}

auto Game::DamageStatistic::GetTotalMonsterKillCount(const std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>&)
    -> int {
    NOT_BUILT("GetTotalMonsterKillCount");
    return {};
}

// From here on the argument is a list of lists of player records. The result is zero without
// visiting the inner lists or calling GetTotalDamage on them; an empty outer list and a filled one
// give the same answer.
auto Game::DamageStatistic::GetAllTotalDamage(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllTotalDamage");
    return {};
}

auto Game::DamageStatistic::GetAllWeaponDamage(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllWeaponDamage");
    return {};
}

auto Game::DamageStatistic::GetAllWeaponPassiveDamage(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllWeaponPassiveDamage");
    return {};
}

auto Game::DamageStatistic::GetAllSkillDamage(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllSkillDamage");
    return {};
}

auto Game::DamageStatistic::GetAllTotalInjured(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllTotalInjured");
    return {};
}

// Passed by const reference because copying the nested lists would copy each shared pointer and
// adjust its reference count.
auto Game::DamageStatistic::GetAllTotalHeal(const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&)
    -> int {
    NOT_BUILT("GetAllTotalHeal");
    return {};
}

auto Game::DamageStatistic::GetAllTotalJyInjured(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllTotalJyInjured");
    return {};
}

// A plain int like the other combined figures, so totals over several lists share the range of a
// single list's total.
auto Game::DamageStatistic::GetAllTotalMonsterKillCount(
    const std::vector<std::vector<std::shared_ptr<Game::PlayerStatisticInfo>>>&) -> int {
    NOT_BUILT("GetAllTotalMonsterKillCount");
    return {};
}
