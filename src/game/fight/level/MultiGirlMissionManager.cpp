/*
 * Runs the waves of a mission and keeps notes on its progress. StartMission resets the notes and
 * enters the first wave, whose batches GetBatchMonsterInfo hands out one at a time.
 * CheckCurrWaveEnd counts the kills down, and when the wave is finished EndCurrentWave enters the
 * next one or ends the level, telling GameMode by an event. Wave lookups depend on CurrId and
 * CurrWave, so both must be set before StartWave. The single shared instance loads the table on
 * first use.
 */
#include "game/fight/level/MultiGirlMissionManager.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/config/GameConfig.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/utils/Utils.h"
#include <numeric>

namespace Game {
using namespace Engine;
REGISTER(MultiGirlMissionManager, MultiGirlMissionNotes, MultiGirlMonsterInfo)

namespace {
// The player's task value that is set while a run is in progress.
constexpr int RunTaskGroup = 9;
constexpr int RunTaskId = 1;

// The places in a batch.
enum BatchField { MonsterField, CountField, EliteField };

std::shared_ptr<MultiGirlMissionManager> instance;

// {101, 5} is complete, as the elite id may be left out; {101} is not.
bool IsIncomplete(const std::vector<int>& batch) { return batch.size() <= CountField; }

// Returns the rows in the table's order, without the batches that cannot be spawned.
std::vector<std::shared_ptr<MultiGirlMonsterInfo>> LoadWaves() {
    GameConfig::ReadMapTabFile<MultiGirlMonsterInfo>("Cooperate/MultiGirlMonster");
    const GameConfig::MapRows* rows = GameConfig::getMapConfig<MultiGirlMonsterInfo>();
    if (!rows) return {};

    std::vector<std::shared_ptr<MultiGirlMonsterInfo>> waves;
    for (const auto& [id, row] : *rows) {
        const auto& wave = waves.emplace_back(GameConfig::getMapItem<MultiGirlMonsterInfo>(id));
        // Dropping these batches here lets the rest of the class read the monster and the count
        // without testing the size.
        if (std::erase_if(wave->MonsterCombines, IsIncomplete) > 0)
            Logger::Error("Mission {0}, wave {1}: a batch needs a monster and a count.", wave->Id, wave->WaveId);
    }
    return waves;
}
} // namespace

// These notes span several missions of one run, so StartMission clears them only when a new run
// begins. Those of ForgetMission are cleared each time.
void MultiGirlMissionNotes::ForgetRun() {
    logStartTime = Time::Now();
    logEndTime = 0;
    maxAttack = maxHp = maxDef = 0;
    logLevelUseTime.clear();
    logGirlDead.clear();
    saveGirlHealth.clear();
    saveGirlMaxHealth.clear();
}

void MultiGirlMissionNotes::ForgetMission() {
    logChangeGirlCount = 0;
    logLevelGirlDead.clear();
    logDamageTotal.clear();
    logSelfDamageTotal.clear();
    logGirlData.clear();
}

std::shared_ptr<MultiGirlMissionManager> MultiGirlMissionManager::Instance() {
    if (instance) return instance;

    instance = std::make_shared<MultiGirlMissionManager>();
    instance->waves = LoadWaves();
    return instance;
}

// The next call of Instance builds a new manager and reads the table again. Whoever still holds
// the old pointer keeps the old manager and its state.
void MultiGirlMissionManager::Destroy() { instance = nullptr; }

void MultiGirlMissionManager::StartMission(int chapId) {
    // Without a player the mission counts as a new run.
    const bool isNewRun = !Player::me || Player::me->GetTask(RunTaskGroup, RunTaskId) == 0;
    if (isNewRun) {
        PassTime = 0;
        ForgetRun();
    }
    logWaveTime.clear();
    ForgetMission();
    StartLevel(chapId);
}

void MultiGirlMissionManager::StartLevel(int chapId) {
    CurrId = chapId;
    CurrWave = 1;
    isCurrLevelEnd = false;
    StartWave();

    const auto monstersOfWaves = std::make_shared<std::vector<int>>();
    for (const auto& wave : waves) {
        if (wave->Id != chapId) continue;
        // One sum per wave, in the table's order: batches {101, 5} and {102, 3} give 8.
        int& sum = monstersOfWaves->emplace_back(0);
        for (const auto& batch : wave->MonsterCombines) sum += batch[CountField];
    }
    LevelAchieve::SetEachWaveEnemy(monstersOfWaves);
}

// If the wave has no row, the level becomes 0 and there are no batches, so nothing is left over
// from the wave before.
void MultiGirlMissionManager::StartWave() {
    const auto wave = GetMonsterData(CurrWave);
    currMonsterBatchId = 0;
    currMonsterLevel = wave ? wave->MonterComLevel : 0;
    currMonsterCombine = wave ? wave->MonsterCombines : std::vector<std::vector<int>>();

    lastMonsters.clear();
    // A monster may appear in several batches, so the counts add up: {101, 5}, {102, 3}, {101, 2}
    // give 7 of 101 and 3 of 102.
    for (const auto& batch : currMonsterCombine) lastMonsters[batch[MonsterField]] += batch[CountField];
}

// A failure only clears CurrId, and the wave number and the notes stay. After the last wave,
// isCurrLevelEnd keeps a further success from logging a time or sending "EndWave" again.
void MultiGirlMissionManager::EndCurrentWave(bool bSuccess) {
    if (!bSuccess) {
        Clear();
        return;
    }

    LevelAchieve::SetPassWave(CurrWave);
    if (isCurrLevelEnd) return;
    PassTime = Time::Now();
    LogWaveTime();

    // Wave ids must run on from 1 without gaps: with waves 1, 2 and 4 the level ends after 2.
    if (!GetMonsterData(CurrWave + 1)) {
        isCurrLevelEnd = true;
        GameMode::FsmSendEvent("EndWave");
        return;
    }
    ++CurrWave;
    StartWave();
    // The number in the event is that of the wave just finished, so entering wave 2 sends
    // "StartWave1". It goes out after StartWave, so a handler already finds the new batches.
    GameMode::FsmSendEvent(Text::Format("StartWave{0}", CurrWave - 1));
}

void MultiGirlMissionManager::EndMission(bool, const std::string&) { LogWaveTime(); }

void MultiGirlMissionManager::Clear() { CurrId = 0; }

void MultiGirlMissionManager::LogWaveTime() {
    if (CurrWave < std::ssize(logWaveTime)) return;
    // Stores only the time since the previous entry, because the entries add up to the clock at
    // the last one. Logging at 30 and then at 75 seconds adds 30 and 45.
    logWaveTime.push_back(Time::Now() - std::accumulate(logWaveTime.begin(), logWaveTime.end(), 0.0f));
}

std::shared_ptr<MultiGirlMonsterInfo> MultiGirlMissionManager::GetMonsterData(int wave) const {
    const auto row =
        std::ranges::find_if(waves, [&](const auto& one) { return one->Id == CurrId && one->WaveId == wave; });
    return row == waves.end() ? nullptr : *row;
}

// Each call moves on to the next batch until StartWave resets the position. eliteId is left
// untouched if the batch names none, and all three are when it returns false, so callers should
// set them beforehand.
bool MultiGirlMissionManager::GetBatchMonsterInfo(int& monsterId, int& monsterCount, int& eliteId) {
    if (currMonsterBatchId >= currMonsterCombine.size()) return false;

    const std::vector<int>& batch = currMonsterCombine[currMonsterBatchId++];
    monsterId = batch[MonsterField];
    monsterCount = batch[CountField];
    if (batch.size() > EliteField) eliteId = batch[EliteField];
    return true;
}

// The first number of a set is the elite id and the rest are its skills: {7, 3001, 3002} gives
// "3001,3002," for id 7, with the comma at the end. The first matching set wins.
std::optional<std::string> MultiGirlMissionManager::GetMonsterElitSkill(int eliteId) const {
    const auto wave = GetMonsterData(CurrWave);
    if (!wave) return std::nullopt;

    for (const std::vector<int>& set : wave->SetEliteSkill) {
        if (set.size() < 2 || set[0] != eliteId) continue;
        std::string skills;
        for (const int skill : std::span(set).subspan(1)) skills += Text::Format("{0},", skill);
        return skills;
    }
    return std::nullopt;
}

ECharacterCamp MultiGirlMissionManager::GetMonsterTarget() const {
    const auto wave = GetMonsterData(CurrWave);
    return wave && wave->Target != 0 ? ECharacterCamp::ECP_Hostage : ECharacterCamp::ECP_Player;
}

// Covers the whole wave, including batches already handed out, with each id once in order of first
// appearance.
std::vector<int> MultiGirlMissionManager::GetCurrWaveMonsterIds() const {
    std::vector<int> ids;
    for (const auto& batch : currMonsterCombine)
        if (!Utils::IsContains(ids, batch[MonsterField])) ids.push_back(batch[MonsterField]);
    return ids;
}

bool MultiGirlMissionManager::CheckCurrWaveEnd(int killMonID, const std::string& batchId) {
    // An entry is erased when its count runs out, so an empty map means that all the wave's
    // monsters have been reported. An id that is not in the map changes nothing.
    if (int* left = lastMonsters.Find(killMonID); left && --*left < 1) lastMonsters.erase(killMonID);
    // Even with all kills counted, a living enemy of this batch keeps the wave open, and only a
    // later call can end it.
    if (!lastMonsters.empty() || !IsAllDeath(batchId)) return false;

    EndCurrentWave(/*bSuccess=*/true);
    return true;
}

// Monsters that belong to another camp do not count, and a batch without any monsters counts as
// dead.
bool MultiGirlMissionManager::IsAllDeath(const std::string& batchId) {
    std::vector<Ref<SchoolAIController>> monsters;
    DamageCompentList::Instance().GetControllerByBatchID(monsters, batchId);
    return std::ranges::none_of(monsters, [](const auto& monster) {
        return monster->CharacterCamp() == ECharacterCamp::ECP_Enemy && monster->IsAlive();
    });
}
} // namespace Game
