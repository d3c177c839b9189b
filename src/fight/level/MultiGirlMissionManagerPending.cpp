/*
 * Registers MultiGirlMonsterInfo and MultiGirlMissionManager and supplies the manager's method
 * bodies, which pass their own name to NOT_BUILT. The mission, level and wave methods do not call
 * one another or record progress, so the wave queries give the same false or empty answers at any
 * point.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/MultiGirlMissionManager.h"

REGISTER(Game::MultiGirlMonsterInfo)
REGISTER(Game::MultiGirlMissionManager)

auto Game::MultiGirlMissionManager::Instance() -> std::shared_ptr<Game::MultiGirlMissionManager> {
    NOT_BUILT("Instance");
    // This is null on each call, as no manager is created here, so a caller has to test the
    // pointer before using it.
    return {};
}

auto Game::MultiGirlMissionManager::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Game::MultiGirlMissionManager::StartMission(int) -> void { NOT_BUILT("StartMission"); }

auto Game::MultiGirlMissionManager::StartLevel(int) -> void { NOT_BUILT("StartLevel"); }

auto Game::MultiGirlMissionManager::StartWave() -> void { NOT_BUILT("StartWave"); }

auto Game::MultiGirlMissionManager::EndCurrentWave(bool) -> void { NOT_BUILT("EndCurrentWave"); }

auto Game::MultiGirlMissionManager::EndMission(bool, const std::string&) -> void { NOT_BUILT("EndMission"); }

auto Game::MultiGirlMissionManager::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::MultiGirlMissionManager::GetMonsterData(int) const -> std::shared_ptr<Game::MultiGirlMonsterInfo> {
    NOT_BUILT("GetMonsterData");
    return {};
}

// The three int references are outputs by type only: the parameters are unnamed, so the body
// cannot write them. A caller that starts with 5, 6, 7 still has 5, 6, 7 afterwards and has to go
// by the false result.
auto Game::MultiGirlMissionManager::GetBatchMonsterInfo(int&, int&, int&) -> bool {
    NOT_BUILT("GetBatchMonsterInfo");
    return {};
}

auto Game::MultiGirlMissionManager::GetMonsterElitSkill(int) const -> std::basic_string<char> {
    NOT_BUILT("GetMonsterElitSkill");
    return {};
}

auto Game::MultiGirlMissionManager::GetMonsterTarget() const -> ECharacterCamp {
    NOT_BUILT("GetMonsterTarget");
    // For an enum, {} is the value 0, whether or not an enumerator with that value exists.
    return {};
}

auto Game::MultiGirlMissionManager::GetCurrWaveMonsterIds() const -> std::vector<int> {
    NOT_BUILT("GetCurrWaveMonsterIds");
    return {};
}

auto Game::MultiGirlMissionManager::CheckCurrWaveEnd(int, const std::string&) -> bool {
    NOT_BUILT("CheckCurrWaveEnd");
    return {};
}

auto Game::MultiGirlMissionManager::IsAllDeath(const std::string&) -> bool {
    NOT_BUILT("IsAllDeath");
    return {};
}

auto Game::MultiGirlMissionManager::LogWaveTime() -> void { NOT_BUILT("LogWaveTime"); }
