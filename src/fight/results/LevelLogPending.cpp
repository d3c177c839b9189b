/*
 * Gives LevelLog and PlayerList callable bodies that keep no battle statistics. Each body first
 * names itself to NOT_BUILT; where a result is due and control gets past that macro, empty braces
 * supply it: 0, false, a null pointer, or an empty string or vector. The parameters are unnamed,
 * so no body can read its arguments, and nothing travels from the event methods or setters to the
 * getters. Callers must not expect a value given to one method to come back from another.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/results/LevelLog.h"

auto Game::LevelLog::Init() -> void { NOT_BUILT("Init"); }

auto Game::LevelLog::severInit() -> void { NOT_BUILT("severInit"); }

auto Game::LevelLog::Destroy() -> void { NOT_BUILT("Destroy"); }

// False is also the answer an empty log would give, so a caller that tests this first takes its
// no-data branch and need not touch the getters below.
auto Game::LevelLog::HasData() -> bool {
    NOT_BUILT("HasData");
    return {};
}

auto Game::LevelLog::GameEnd(Game::emGameEndType) -> void { NOT_BUILT("GameEnd"); }

// The first argument is an unsigned char, as in the other events down to OnUpdateMaxKill. An int
// passed there is reduced modulo 256: 256 arrives as 0 and -1 arrives as 255, so a negative
// "nobody" marker would look like a real index.
auto Game::LevelLog::OnDamage(unsigned char, int, int) -> void { NOT_BUILT("OnDamage"); }

// Takes one more int than OnDamage and OnHeal. The ints share a type, so the compiler accepts them
// in the wrong order without complaint.
auto Game::LevelLog::OnHurt(unsigned char, int, int, int) -> void { NOT_BUILT("OnHurt"); }

auto Game::LevelLog::OnHeal(unsigned char, int, int) -> void { NOT_BUILT("OnHeal"); }

auto Game::LevelLog::OnShieldRecover(unsigned char, int, int, bool) -> void { NOT_BUILT("OnShieldRecover"); }

auto Game::LevelLog::OnUseSkill(unsigned char, int, int) -> void { NOT_BUILT("OnUseSkill"); }

// The damage record is borrowed by const reference for the length of the call; keeping it beyond
// the event would need a copy.
auto Game::LevelLog::OnKillMonster(unsigned char, const Game::DamageCompent&) -> void { NOT_BUILT("OnKillMonster"); }

auto Game::LevelLog::OnBreakDown(unsigned char) -> void { NOT_BUILT("OnBreakDown"); }

auto Game::LevelLog::OnPickHp(unsigned char, float) -> void { NOT_BUILT("OnPickHp"); }

auto Game::LevelLog::OnPlayerDeath(unsigned char) -> void { NOT_BUILT("OnPlayerDeath"); }

auto Game::LevelLog::OnUpdateMaxKill(unsigned char, int) -> void { NOT_BUILT("OnUpdateMaxKill"); }

auto Game::LevelLog::OnUpdateFps(int) -> void { NOT_BUILT("OnUpdateFps"); }

auto Game::LevelLog::SwitchGirl(int, int) -> void { NOT_BUILT("SwitchGirl"); }

auto Game::LevelLog::BeginLoading() -> void { NOT_BUILT("BeginLoading"); }

auto Game::LevelLog::OnSceneLoadingEnd() -> void { NOT_BUILT("OnSceneLoadingEnd"); }

auto Game::LevelLog::OnPreloadEnd() -> void { NOT_BUILT("OnPreloadEnd"); }

// The card group sits between the two ints here, but comes last in InitOnlineFightingData, which
// also starts with an unsigned char. Passing the shared_ptr by const reference leaves its use
// count alone; only a copy would prolong the group's life.
auto Game::LevelLog::InitFightingData(int, const std::shared_ptr<Game::CardGroup>&, int) -> void {
    NOT_BUILT("InitFightingData");
}

auto Game::LevelLog::InitOnlineFightingData(unsigned char, int, const std::shared_ptr<Game::CardGroup>&) -> void {
    NOT_BUILT("InitOnlineFightingData");
}

// The result is a null shared_ptr whatever the index, so test it before dereferencing.
auto Game::LevelLog::GetGirl(int) -> std::shared_ptr<Game::LevelLog::GirlInfo> {
    NOT_BUILT("GetGirl");
    return {};
}

// Zero agrees with GetGirl returning null: a loop from 0 to this count runs no passes and never
// asks for an entry.
auto Game::LevelLog::GetGirlCount() -> int {
    NOT_BUILT("GetGirlCount");
    return {};
}

auto Game::LevelLog::GetPlayerBreakDownTimes() -> int {
    NOT_BUILT("GetPlayerBreakDownTimes");
    return {};
}

auto Game::LevelLog::LevelTime() -> int {
    NOT_BUILT("LevelTime");
    return {};
}

auto Game::LevelLog::LevelType() -> int {
    NOT_BUILT("LevelType");
    return {};
}

// The argument is not stored: SetLevelType(3) leaves LevelType() at 0.
auto Game::LevelLog::SetLevelType(int) -> void { NOT_BUILT("SetLevelType"); }

// Returns a string by value. Keep it in a variable before taking c_str() or a string_view, because
// the temporary dies at the end of the full expression.
auto Game::LevelLog::LevelId() -> std::basic_string<char> {
    NOT_BUILT("LevelId");
    return {};
}

auto Game::LevelLog::SetLevelId(const std::string&) -> void { NOT_BUILT("SetLevelId"); }

auto Game::LevelLog::CompleteType() const -> int {
    NOT_BUILT("CompleteType");
    return {};
}

auto Game::LevelLog::TotalDamage() const -> int {
    NOT_BUILT("TotalDamage");
    return {};
}

// Leaves TotalDamage() unchanged: after SetTotalDamage(500) the getter still gives 0. The HP,
// shield and hurt setters below behave the same way.
auto Game::LevelLog::SetTotalDamage(int) -> void { NOT_BUILT("SetTotalDamage"); }

auto Game::LevelLog::TotalHpDamage() const -> int {
    NOT_BUILT("TotalHpDamage");
    return {};
}

auto Game::LevelLog::SetTotalHpDamage(int) -> void { NOT_BUILT("SetTotalHpDamage"); }

// Answers on its own and is not worked out as TotalDamage minus TotalHpDamage; the three fit
// together only because 0 - 0 = 0.
auto Game::LevelLog::TotalShieldDamage() const -> int {
    NOT_BUILT("TotalShieldDamage");
    return {};
}

auto Game::LevelLog::SetTotalShieldDamage(int) -> void { NOT_BUILT("SetTotalShieldDamage"); }

auto Game::LevelLog::SetTotalHurt(int) -> void { NOT_BUILT("SetTotalHurt"); }

auto Game::LevelLog::BattleGroupId() const -> int {
    NOT_BUILT("BattleGroupId");
    return {};
}

auto Game::LevelLog::SemiDuration() const -> int {
    NOT_BUILT("SemiDuration");
    return {};
}

auto Game::LevelLog::AutoDuration() const -> int {
    NOT_BUILT("AutoDuration");
    return {};
}

auto Game::LevelLog::GraphicsSetting() const -> int {
    NOT_BUILT("GraphicsSetting");
    return {};
}

auto Game::LevelLog::MyPower() const -> int {
    NOT_BUILT("MyPower");
    return {};
}

auto Game::LevelLog::SystemHardware() const -> std::basic_string<char> {
    NOT_BUILT("SystemHardware");
    return {};
}

// Each call builds a new vector. Taking begin() from one call and end() from another gives
// iterators of two different containers, so store the result before looping over it.
auto Game::LevelLog::lstFps() const -> std::vector<int> {
    NOT_BUILT("lstFps");
    return {};
}

auto Game::LevelLog::SetLstFps(const std::vector<int>&) -> void { NOT_BUILT("SetLstFps"); }

// The mean is handed out as text, unlike the int samples of lstFps, so arithmetic on it needs
// parsing first.
auto Game::LevelLog::MeanFPS() const -> std::basic_string<char> {
    NOT_BUILT("MeanFPS");
    return {};
}

auto Game::LevelLog::LoadTime() const -> std::basic_string<char> {
    NOT_BUILT("LoadTime");
    return {};
}

auto Game::LevelLog::TotalHurt() const -> int {
    NOT_BUILT("TotalHurt");
    return {};
}

auto Game::LevelLog::TotalHeal() const -> int {
    NOT_BUILT("TotalHeal");
    return {};
}

auto Game::LevelLog::TotalAuShield() const -> int {
    NOT_BUILT("TotalAuShield");
    return {};
}

auto Game::LevelLog::TotalSkShield() const -> int {
    NOT_BUILT("TotalSkShield");
    return {};
}

auto Game::LevelLog::SkillCast() const -> int {
    NOT_BUILT("SkillCast");
    return {};
}

auto Game::LevelLog::UltimateSkillCast() const -> int {
    NOT_BUILT("UltimateSkillCast");
    return {};
}

auto Game::LevelLog::AddRoleTime(int) -> void { NOT_BUILT("AddRoleTime"); }

// This and the other player figures below are const member functions, not data members, which
// matters for what PlayerList::Sum can accept.
auto Game::PlayerList::player::RescueTimes() const -> int {
    NOT_BUILT("RescueTimes");
    return {};
}

auto Game::PlayerList::player::BeRescuedTimes() const -> int {
    NOT_BUILT("BeRescuedTimes");
    return {};
}

auto Game::PlayerList::player::PayReviveTimes() const -> int {
    NOT_BUILT("PayReviveTimes");
    return {};
}

auto Game::PlayerList::player::SemiDuration() const -> int {
    NOT_BUILT("SemiDuration");
    return {};
}

auto Game::PlayerList::player::AutoDuration() const -> int {
    NOT_BUILT("AutoDuration");
    return {};
}

auto Game::PlayerList::player::BattleGroupId() const -> int {
    NOT_BUILT("BattleGroupId");
    return {};
}

auto Game::PlayerList::player::GraphicsSetting() const -> int {
    NOT_BUILT("GraphicsSetting");
    return {};
}

auto Game::PlayerList::player::OfflineTime() const -> int {
    NOT_BUILT("OfflineTime");
    return {};
}

auto Game::PlayerList::player::SystemHardware() const -> std::basic_string<char> {
    NOT_BUILT("SystemHardware");
    return {};
}

auto Game::PlayerList::player::killCount() const -> int {
    NOT_BUILT("killCount");
    return {};
}

auto Game::PlayerList::player::MeanFPS() const -> std::basic_string<char> {
    NOT_BUILT("MeanFPS");
    return {};
}

auto Game::PlayerList::player::LoadTime() const -> std::basic_string<char> {
    NOT_BUILT("LoadTime");
    return {};
}

auto Game::PlayerList::init() -> void { NOT_BUILT("init"); }

// No range check is made: a negative or too large index gives the same null pointer as any other,
// with no exception.
auto Game::PlayerList::Item(int) const -> std::shared_ptr<Game::PlayerList::player> {
    NOT_BUILT("Item");
    return {};
}

// Does not affect Item: reading the same index afterwards still gives null.
auto Game::PlayerList::SetItem(int, const std::shared_ptr<Game::PlayerList::player>&) -> void { NOT_BUILT("SetItem"); }

// The callback is never invoked, so totals a caller gathers inside it keep their starting values.
// Its argument is a shared_ptr by value, which gives the callback its own share of ownership.
auto Game::PlayerList::Foreach(const Engine::Callback<void(std::shared_ptr<Game::PlayerList::player>)>&) const -> void {
    NOT_BUILT("Foreach");
}

// The argument selects which int field of player to add up, so one method can serve several
// columns. It must point to a data member; a method such as killCount() does not fit the type. The
// result is 0, the sum of an empty list.
auto Game::PlayerList::Sum(int Game::PlayerList::player::*) const -> int {
    NOT_BUILT("Sum");
    return {};
}
