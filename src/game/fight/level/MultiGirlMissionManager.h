#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Types.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Cooperate/MultiGirlMonster: one wave of a mission.
struct MultiGirlMonsterInfo {
    int Id = 0;                                    // the mission
    int WaveId = 0;                                // from 1
    std::vector<std::vector<int>> MonsterCombines; // batches: monster, count, and perhaps an elite id
    int MonterComLevel = 0;
    std::vector<std::vector<int>> EliteSkills;
    std::vector<std::vector<int>> SetEliteSkill; // an elite id and its skills
    int Target = 0;                              // other than 0: the monsters attack hostages first
    int MonsterWave = 0;

    DESCRIBE(MultiGirlMonsterInfo, (), Id, WaveId, MonsterCombines, MonterComLevel, EliteSkills, SetEliteSkill, Target,
             MonsterWave)
};

// What the mission's scripts note down. Only scripts read it.
struct MultiGirlMissionNotes {
    // Of a run of several missions.
    float logStartTime = 0;
    float logEndTime = 0;
    int maxAttack = 0;
    int maxHp = 0;
    int maxDef = 0;
    std::vector<float> logLevelUseTime;
    std::vector<std::string> logGirlDead;
    std::map<int, int> saveGirlHealth;
    std::map<int, int> saveGirlMaxHealth;

    // Of one mission.
    int logChangeGirlCount = 0;
    std::vector<std::string> logLevelGirlDead;
    std::map<int, int> logDamageTotal;
    std::map<int, int> logSelfDamageTotal;
    std::map<int, std::string> logGirlData;

    // Kept until a script changes them.
    bool bNextMission = false;
    int star = 0;
    int weaponpower = 0;
    int modulelevel = 0;
    std::string starGDPL = "0";
    std::string weaponpowerGDPL = "0";
    std::string modulelevelGDPL = "0";

    void ForgetRun();
    void ForgetMission();

    DESCRIBE(MultiGirlMissionNotes, (), logStartTime, logEndTime, maxAttack, maxHp, maxDef, logLevelUseTime,
             logGirlDead, saveGirlHealth, saveGirlMaxHealth, logChangeGirlCount, logLevelGirlDead, logDamageTotal,
             logSelfDamageTotal, logGirlData, bNextMission, star, weaponpower, modulelevel, starGDPL, weaponpowerGDPL,
             modulelevelGDPL)
};

// Runs a level whose monsters come in waves from a table. It hands the batches of the current wave to the spawn action,
// counts their deaths, and sends "StartWave1", "StartWave2", … and at last "EndWave" to the level's state machines.
class MultiGirlMissionManager : public MultiGirlMissionNotes {
  public:
    int CurrId = 0;   // the mission
    int CurrWave = 0; // from 1
    int currMonsterLevel = 0;
    float PassTime = 0;             // game time at which the last wave was passed
    std::vector<float> logWaveTime; // seconds for each passed wave

    // Creates the manager and loads its table at the first call after a Destroy.
    static std::shared_ptr<MultiGirlMissionManager> Instance();
    static void Destroy();

    void StartMission(int chapId);
    void StartLevel(int chapId);
    void StartWave();
    void EndCurrentWave(bool bSuccess);
    void EndMission(bool bWin, const std::string& luaCallBack);
    void Clear();

    // Returns the row of a wave of the current mission, or null.
    std::shared_ptr<MultiGirlMonsterInfo> GetMonsterData(int wave) const;
    // Hands out the wave's next batch; `eliteId` stays as it is when the batch has none. Returns false when all are
    // out.
    bool GetBatchMonsterInfo(int& monsterId, int& monsterCount, int& eliteId);
    // Returns the skills of an elite id as "501,502,"; empty when the wave lists none.
    std::optional<std::string> GetMonsterElitSkill(int eliteId) const;
    ECharacterCamp GetMonsterTarget() const;
    std::vector<int> GetCurrWaveMonsterIds() const;
    // Counts a monster that is about to die. Returns true if that has ended the wave.
    bool CheckCurrWaveEnd(int killMonID, const std::string& batchId);
    // Returns true when no enemy of the batch lives.
    static bool IsAllDeath(const std::string& batchId);

    DESCRIBE_CLASS(MultiGirlMissionManager, (MultiGirlMissionNotes)) {
        d.Property("Instance", &MultiGirlMissionManager::Instance);
        MEMBERS(MultiGirlMissionManager, CurrId, CurrWave, currMonsterLevel, PassTime, logWaveTime, Destroy,
                StartMission, StartLevel, StartWave, EndCurrentWave, EndMission, Clear, GetMonsterData,
                GetBatchMonsterInfo, GetMonsterElitSkill, GetMonsterTarget, GetCurrWaveMonsterIds, CheckCurrWaveEnd,
                IsAllDeath)
    }

  private:
    void LogWaveTime();

    std::vector<std::shared_ptr<MultiGirlMonsterInfo>> waves; // of all missions
    std::vector<std::vector<int>> currMonsterCombine;
    std::size_t currMonsterBatchId = 0;
    Engine::OrderedMap<int, int> lastMonsters; // still to be killed, by monster
    bool isCurrLevelEnd = false;
};
} // namespace Game
