/*
 * Defines the methods of Game::LevelAchieve as bodies that pass their names to NOT_BUILT and hold
 * no counters. The first half receives events and figures from a level, the second half answers
 * queries, but nothing recorded through the former reaches the latter. Queries end in false, zero,
 * an empty string or container, or a null pointer. Init and Destroy neither set up nor release
 * anything, so no call order matters here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/results/LevelAchieve.h"

auto Game::LevelAchieve::Init() -> void { NOT_BUILT("Init"); }

auto Game::LevelAchieve::Destroy() -> void { NOT_BUILT("Destroy"); }

// Four ints in a row can be swapped without a compiler error. The result is false for all
// combinations, so no star condition counts as reached.
auto Game::LevelAchieve::IsReachStarGold(int, int, int, int) -> bool {
    NOT_BUILT("IsReachStarGold");
    return {};
}

auto Game::LevelAchieve::OnUseTacticalSkill() -> void { NOT_BUILT("OnUseTacticalSkill"); }

auto Game::LevelAchieve::OnUseSkill(int) -> void { NOT_BUILT("OnUseSkill"); }

auto Game::LevelAchieve::OnRecoveredBloodCount(int) -> void { NOT_BUILT("OnRecoveredBloodCount"); }

auto Game::LevelAchieve::TakeSpecialState(int, bool) -> void { NOT_BUILT("TakeSpecialState"); }

auto Game::LevelAchieve::StatisticalBossState(int, bool, bool) -> void { NOT_BUILT("StatisticalBossState"); }

// A raw, possibly null controller pointer with no ownership attached; the same goes for
// SetProKillCount, though that one takes the player controller type.
auto Game::LevelAchieve::OnBreakDown(SchoolBaseController*) -> void { NOT_BUILT("OnBreakDown"); }

// Leaves no trace for GetPickHp: passing 0.5 here and asking afterwards gives 0.0.
auto Game::LevelAchieve::OnPickHp(float) -> void { NOT_BUILT("OnPickHp"); }

auto Game::LevelAchieve::AddBossPickDrop() -> void { NOT_BUILT("AddBossPickDrop"); }

auto Game::LevelAchieve::OnPlayerDeath() -> void { NOT_BUILT("OnPlayerDeath"); }

// Likewise unconnected to its query. After CauseDamage(100), GetCauseDmg returns 0.
auto Game::LevelAchieve::CauseDamage(int) -> void { NOT_BUILT("CauseDamage"); }

auto Game::LevelAchieve::OnUpdateMaxKill(int) -> void { NOT_BUILT("OnUpdateMaxKill"); }

auto Game::LevelAchieve::KillMonsterBySkill() -> void { NOT_BUILT("KillMonsterBySkill"); }

auto Game::LevelAchieve::KillBoss() -> void { NOT_BUILT("KillBoss"); }

auto Game::LevelAchieve::KillElite() -> void { NOT_BUILT("KillElite"); }

auto Game::LevelAchieve::KillMonsterByAnyway() -> void { NOT_BUILT("KillMonsterByAnyway"); }

// Takes a value and returns nothing, while GetKillCount also takes an int. The two parameters are
// not shown to mean the same thing, so do not assume that the number given here is a key there.
auto Game::LevelAchieve::SetKillCount(int) -> void { NOT_BUILT("SetKillCount"); }

auto Game::LevelAchieve::SetKillMonsterCount(EAICharType, int) -> void { NOT_BUILT("SetKillMonsterCount"); }

auto Game::LevelAchieve::SetAttributeKillCount(emAttributeType) -> void { NOT_BUILT("SetAttributeKillCount"); }

auto Game::LevelAchieve::SetProKillCount(SchoolPlayerController*) -> void { NOT_BUILT("SetProKillCount"); }

auto Game::LevelAchieve::SetChallengeMonPoint(int) -> void { NOT_BUILT("SetChallengeMonPoint"); }

// Accepts an int although GetMonsterTotalHP returns a long, so a single amount is limited to the
// int range even where the total is wider.
auto Game::LevelAchieve::AddMonsterTotalHP(int) -> void { NOT_BUILT("AddMonsterTotalHP"); }

auto Game::LevelAchieve::AddBossTotalHP(int) -> void { NOT_BUILT("AddBossTotalHP"); }

auto Game::LevelAchieve::AddHostageTotalHP(int) -> void { NOT_BUILT("AddHostageTotalHP"); }

auto Game::LevelAchieve::SetBossLeftHp() -> void { NOT_BUILT("SetBossLeftHp"); }

auto Game::LevelAchieve::SetMonsterLeftHp() -> void { NOT_BUILT("SetMonsterLeftHp"); }

auto Game::LevelAchieve::SetPassWave(int) -> void { NOT_BUILT("SetPassWave"); }

// The list comes as a shared pointer, which can be null, so test it before reading. Taking it by
// const reference avoids a reference-count change, but the vector it leads to is still mutable and
// shared with the caller.
auto Game::LevelAchieve::SetEachWaveEnemy(const std::shared_ptr<std::vector<int>>&) -> void {
    NOT_BUILT("SetEachWaveEnemy");
}

auto Game::LevelAchieve::LowestHp() -> void { NOT_BUILT("LowestHp"); }

// Returns float despite the name, so compare it as a floating-point value; here it is 0.0.
auto Game::LevelAchieve::DashSkillCount(int) -> float {
    NOT_BUILT("DashSkillCount");
    return {};
}

auto Game::LevelAchieve::AllDamage() -> int {
    NOT_BUILT("AllDamage");
    return {};
}

auto Game::LevelAchieve::AllShieldDamage() -> int {
    NOT_BUILT("AllShieldDamage");
    return {};
}

auto Game::LevelAchieve::GetKillMonsterBySkill(int) -> int {
    NOT_BUILT("GetKillMonsterBySkill");
    return {};
}

auto Game::LevelAchieve::GetKillCount(int) -> int {
    NOT_BUILT("GetKillCount");
    return {};
}

auto Game::LevelAchieve::GetAttributeKillCount(emAttributeType) -> int {
    NOT_BUILT("GetAttributeKillCount");
    return {};
}

auto Game::LevelAchieve::GetProKillCount(int) -> int {
    NOT_BUILT("GetProKillCount");
    return {};
}

auto Game::LevelAchieve::GetKillMonsterCount() -> std::array<int, 20> {
    NOT_BUILT("GetKillMonsterCount");
    // Empty braces zero all 20 elements of the array; without them a local std::array<int, 20>
    // would hold indeterminate values. Valid indices run from 0 to 19, and at(20) throws
    // std::out_of_range. The array is returned by value, so changing it does not affect this
    // class.
    return {};
}

auto Game::LevelAchieve::GetKillCountByTime(float) -> int {
    NOT_BUILT("GetKillCountByTime");
    return {};
}

auto Game::LevelAchieve::GetMaxKill() -> int {
    NOT_BUILT("GetMaxKill");
    return {};
}

auto Game::LevelAchieve::GetKillBossCount() -> int {
    NOT_BUILT("GetKillBossCount");
    return {};
}

auto Game::LevelAchieve::GetKillEliteCount() -> int {
    NOT_BUILT("GetKillEliteCount");
    return {};
}

auto Game::LevelAchieve::GetAWKillMonsterCount() -> int {
    NOT_BUILT("GetAWKillMonsterCount");
    return {};
}

auto Game::LevelAchieve::GetChallengeMonPoint() -> int {
    NOT_BUILT("GetChallengeMonPoint");
    return {};
}

// Unsigned, so subtracting from the result can wrap: 0 minus 1 gives 4294967295 with a 32-bit
// unsigned int, not -1. Compare before subtracting.
auto Game::LevelAchieve::GetHostageTotalHp() -> unsigned int {
    NOT_BUILT("GetHostageTotalHp");
    return {};
}

// The width of long depends on the platform: 32 bits on 64-bit Windows, 64 bits on 64-bit Linux.
// The four monster and boss HP totals share this type, so avoid storing them in an int.
auto Game::LevelAchieve::GetMonsterTotalHP() -> long {
    NOT_BUILT("GetMonsterTotalHP");
    return {};
}

auto Game::LevelAchieve::GetMonsertLeftHp() -> long {
    NOT_BUILT("GetMonsertLeftHp");
    return {};
}

auto Game::LevelAchieve::GetBossTotalHP() -> long {
    NOT_BUILT("GetBossTotalHP");
    return {};
}

auto Game::LevelAchieve::GetBossLeftHp() -> long {
    NOT_BUILT("GetBossLeftHp");
    return {};
}

auto Game::LevelAchieve::GetPassWave() -> int {
    NOT_BUILT("GetPassWave");
    return {};
}

auto Game::LevelAchieve::GetEachWaveEnemy() -> std::optional<std::vector<int>> {
    NOT_BUILT("GetEachWaveEnemy");
    // An empty optional, which is different from an optional that holds an empty vector. Callers
    // can therefore tell that no list was set apart from a list with no waves, and need
    // has_value() before reading.
    return {};
}

auto Game::LevelAchieve::GetBreakDown() -> int {
    NOT_BUILT("GetBreakDown");
    return {};
}

auto Game::LevelAchieve::GetBossBreakDown() -> int {
    NOT_BUILT("GetBossBreakDown");
    return {};
}

auto Game::LevelAchieve::GetPickHp() -> float {
    NOT_BUILT("GetPickHp");
    return {};
}

auto Game::LevelAchieve::GetCauseDmg() -> int {
    NOT_BUILT("GetCauseDmg");
    return {};
}

auto Game::LevelAchieve::GetPlayerDeath() -> int {
    NOT_BUILT("GetPlayerDeath");
    return {};
}

// Gives 0.0, the same value a caller would see for a level whose time has run out.
auto Game::LevelAchieve::GetLevelLeftTime() -> float {
    NOT_BUILT("GetLevelLeftTime");
    return {};
}

// The boss and monster variants take the state as a plain int, so the compiler does not check that
// the number is a meaningful state.
auto Game::LevelAchieve::GetSpecifiedBossState(int) -> int {
    NOT_BUILT("GetSpecifiedBossState");
    return {};
}

auto Game::LevelAchieve::GetSpecifiedMonState(int) -> int {
    NOT_BUILT("GetSpecifiedMonState");
    return {};
}

auto Game::LevelAchieve::GetLocalTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("GetLocalTeam");
    // A null shared pointer; a caller that goes on to read the team has to test it first.
    return {};
}

auto Game::LevelAchieve::GetTeamMaxShield() -> int {
    NOT_BUILT("GetTeamMaxShield");
    return {};
}

auto Game::LevelAchieve::GetTeamCurrShield() -> int {
    NOT_BUILT("GetTeamCurrShield");
    return {};
}

// Zero here and in CurrHp. A caller forming a ratio must check this first, since integer division
// by zero is undefined, and convert to float, since 50 / 100 in ints is 0.
auto Game::LevelAchieve::MaxHp() -> int {
    NOT_BUILT("MaxHp");
    return {};
}

auto Game::LevelAchieve::CurrHp() -> int {
    NOT_BUILT("CurrHp");
    return {};
}

auto Game::LevelAchieve::GetGirlNum() -> int {
    NOT_BUILT("GetGirlNum");
    return {};
}

auto Game::LevelAchieve::AliveGirl() -> int {
    NOT_BUILT("AliveGirl");
    return {};
}

// False, and PetHPRate gives 0.0 alongside it, so the two answers agree.
auto Game::LevelAchieve::AlivePet() -> bool {
    NOT_BUILT("AlivePet");
    return {};
}

auto Game::LevelAchieve::PetHPRate() -> float {
    NOT_BUILT("PetHPRate");
    return {};
}

// IsAllHaveWeapon and IsHaveWeapon both answer false. A body that loops over members must decide
// what an empty team means, because an all-test over nothing is naturally true while an any-test
// is false.
auto Game::LevelAchieve::IsAllHaveWeapon(int) -> bool {
    NOT_BUILT("IsAllHaveWeapon");
    return {};
}

auto Game::LevelAchieve::IsHaveWeapon(int) -> bool {
    NOT_BUILT("IsHaveWeapon");
    return {};
}

auto Game::LevelAchieve::WeaponEverFire(int) -> bool {
    NOT_BUILT("WeaponEverFire");
    return {};
}

// The team is a raw pointer and may be null, unlike the professions tests below, which take no
// team at all.
auto Game::LevelAchieve::AllIsAttributeType(int, Game::TeamFighting*) -> bool {
    NOT_BUILT("AllIsAttributeType");
    return {};
}

auto Game::LevelAchieve::IsAttributeType(int, Game::TeamFighting*) -> bool {
    NOT_BUILT("IsAttributeType");
    return {};
}

auto Game::LevelAchieve::AllIsProType(int) -> bool {
    NOT_BUILT("AllIsProType");
    return {};
}

auto Game::LevelAchieve::IsProType(int) -> bool {
    NOT_BUILT("IsProType");
    return {};
}

auto Game::LevelAchieve::CheckGirlSuit(int, int) -> bool {
    NOT_BUILT("CheckGirlSuit");
    return {};
}

auto Game::LevelAchieve::GetHostage() -> int {
    NOT_BUILT("GetHostage");
    return {};
}

// Unsigned like the hostage total, so taking left from total is sound only while left does not
// exceed it.
auto Game::LevelAchieve::GetHostageLeftHP() -> unsigned int {
    NOT_BUILT("GetHostageLeftHP");
    return {};
}

// A float, where the left and total figures are unsigned ints; dividing those two directly would
// truncate, so convert one operand first.
auto Game::LevelAchieve::GetHostageHpper() -> float {
    NOT_BUILT("GetHostageHpper");
    return {};
}

// The four Check methods from here down return their text by value, so the caller owns it. Despite
// the shared prefix they differ from CheckGirlSuit, which returns bool.
auto Game::LevelAchieve::CheckDes(int) -> std::basic_string<char> {
    NOT_BUILT("CheckDes");
    return {};
}

auto Game::LevelAchieve::CheckAttributeType(int) -> std::basic_string<char> {
    NOT_BUILT("CheckAttributeType");
    return {};
}

auto Game::LevelAchieve::CheckSpecialState(int) -> std::basic_string<char> {
    NOT_BUILT("CheckSpecialState");
    return {};
}

auto Game::LevelAchieve::CheckSuit(int) -> std::basic_string<char> {
    NOT_BUILT("CheckSuit");
    return {};
}
