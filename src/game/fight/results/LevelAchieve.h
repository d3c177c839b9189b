#pragma once
#include "game/config/records/Types.h"
#include "game/fight/monsters/AIData.h"
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class SchoolBaseController;
class SchoolPlayerController;

namespace Game {
class TeamFighting;

// The counters behind a level's stars and result screens. Some outlive the level, so that its result screen can still
// read them; Init starts those afresh.
//
// A state key is an emSpecialState, or an emDOTstate + 11. ForbiddenWeapon, whose number is that of bleeding, counts
// under ForbiddenWeaponKey.
class LevelAchieve {
  public:
    static constexpr int ForbiddenWeaponKey = 17;

    static inline float LowestShieldRate = 1; // of the squad's shield in this level

    // The game mode calls these when it is created and destroyed.
    static void Init();
    static void Destroy();

    // Returns true if star condition `id` holds. docs/combat.md lists the conditions; none uses `arg3`.
    static bool IsReachStarGold(int id, int arg1 = 0, int arg2 = 0, int arg3 = 0);

    // ---- Feeds

    static void OnUseTacticalSkill();
    static void OnUseSkill(int Energy);
    static void OnRecoveredBloodCount(int nAdd);
    // A girl, or a monster, has got a special state; without `isState`, damage over time.
    static void TakeSpecialState(int state, bool isState);
    static void StatisticalBossState(int type, bool isState, bool isBoss);
    static void OnBreakDown(SchoolBaseController* con);
    static void OnPickHp(float hp);
    static void AddBossPickDrop();
    static void OnPlayerDeath();
    static void CauseDamage(int causeDmg);
    static void OnUpdateMaxKill(int n);
    static void KillMonsterBySkill();
    static void KillBoss();
    static void KillElite();
    static void KillMonsterByAnyway();
    static void SetKillCount(int weaponType);
    static void SetKillMonsterCount(AIData::EAICharType type, int templateId);
    static void SetAttributeKillCount(emAttributeType type);
    static void SetProKillCount(SchoolPlayerController* con);
    static void SetChallengeMonPoint(int monId);
    static void AddMonsterTotalHP(int hp);
    static void AddBossTotalHP(int hp);
    static void AddHostageTotalHP(int hp);
    // Add up the hit points that are left: of the bosses, and of all units including the squad.
    static void SetBossLeftHp();
    static void SetMonsterLeftHp();
    static void SetPassWave(int wave);
    // The list is shared: what its owner changes later counts.
    static void SetEachWaveEnemy(const std::shared_ptr<std::vector<int>>& each);
    // Notes the lowest health of any girl; called every frame.
    static void LowestHp();
    // Counts a dash when `i` is -1. Returns the dashes so far.
    static float DashSkillCount(int i);

    // ---- Counters

    static int AllDamage();
    static int AllShieldDamage();
    static int GetKillMonsterBySkill(int Max);
    static int GetKillCount(int weaponType);
    static int GetAttributeKillCount(emAttributeType type);
    static int GetProKillCount(int type);
    // By the monster's attribute type; bosses ten further.
    static std::array<int, 20> GetKillMonsterCount();
    // Returns the most deaths that followed one death within `delta` seconds.
    static int GetKillCountByTime(float delta);
    static int GetMaxKill();
    static int GetKillBossCount();
    static int GetKillEliteCount();
    static int GetAWKillMonsterCount();
    static int GetChallengeMonPoint();
    static std::uint32_t GetHostageTotalHp();
    static std::int64_t GetMonsterTotalHP();
    static std::int64_t GetMonsertLeftHp();
    static std::int64_t GetBossTotalHP();
    static std::int64_t GetBossLeftHp();
    static int GetPassWave();
    static std::optional<std::vector<int>> GetEachWaveEnemy();
    static int GetBreakDown();
    static int GetBossBreakDown();
    static float GetPickHp();
    static int GetCauseDmg();
    static int GetPlayerDeath();
    static float GetLevelLeftTime();
    static int GetSpecifiedBossState(int type);
    static int GetSpecifiedMonState(int type);

    // ---- The local squad without its assist girl (LevelAchieveSquad.cpp)

    static std::shared_ptr<TeamFighting> GetLocalTeam();
    static int GetTeamMaxShield();
    static int GetTeamCurrShield();
    static int MaxHp();
    static int CurrHp();
    static int GetGirlNum();
    static int AliveGirl();
    static bool AlivePet();
    static float PetHPRate(); // thousandths
    static bool IsAllHaveWeapon(int WeaponType);
    static bool IsHaveWeapon(int WeaponType);
    // Returns true if a weapon of another type has attacked.
    static bool WeaponEverFire(int WeaponType);
    static bool AllIsAttributeType(int AttributeType, TeamFighting* team = nullptr);
    static bool IsAttributeType(int AttributeType, TeamFighting* team = nullptr);
    static bool AllIsProType(int proType);
    static bool IsProType(int proType);
    // Returns true if at least `num` girls wear that suit.
    static bool CheckGirlSuit(int num, int type);

    // The living hostages: their number and their hit points.
    static int GetHostage();
    static std::uint32_t GetHostageLeftHP();
    // Returns the first one's health in thousandths: 0 if all have died, 1000 in a level without hostages.
    static float GetHostageHpper();

    // ---- Localised names for the texts of star conditions; empty for an unknown id

    static std::string CheckDes(int id); // weapon types
    static std::string CheckAttributeType(int id);
    static std::string CheckSpecialState(int id); // state keys
    static std::string CheckSuit(int id);

    DESCRIBE_CLASS(LevelAchieve, ()) {
        MEMBERS(LevelAchieve, LowestShieldRate, Init, Destroy, OnUseTacticalSkill, OnUseSkill, OnRecoveredBloodCount,
                TakeSpecialState, StatisticalBossState, OnBreakDown, OnPickHp, AddBossPickDrop, OnPlayerDeath,
                CauseDamage, OnUpdateMaxKill, KillMonsterBySkill, KillBoss, KillElite, KillMonsterByAnyway,
                SetKillCount, SetKillMonsterCount, SetAttributeKillCount, SetProKillCount, SetChallengeMonPoint,
                AddMonsterTotalHP, AddBossTotalHP, AddHostageTotalHP, SetBossLeftHp, SetMonsterLeftHp, SetPassWave,
                SetEachWaveEnemy, LowestHp, DashSkillCount)
        MEMBERS(LevelAchieve, GetKillMonsterBySkill, GetKillCount, GetAttributeKillCount, GetProKillCount,
                GetKillMonsterCount, GetKillCountByTime, GetMaxKill, GetKillBossCount, GetKillEliteCount,
                GetAWKillMonsterCount, GetChallengeMonPoint, GetHostageTotalHp, GetMonsterTotalHP, GetMonsertLeftHp,
                GetBossTotalHP, GetBossLeftHp, GetPassWave, GetEachWaveEnemy, GetBreakDown, GetBossBreakDown, GetPickHp,
                GetCauseDmg, GetPlayerDeath, GetLevelLeftTime, GetSpecifiedBossState, GetSpecifiedMonState)
        MEMBERS(LevelAchieve, GetLocalTeam, GetTeamMaxShield, GetTeamCurrShield, MaxHp, CurrHp, GetGirlNum, AliveGirl,
                AlivePet, PetHPRate, IsAllHaveWeapon, IsHaveWeapon, WeaponEverFire, AllIsProType, IsProType,
                CheckGirlSuit, GetHostage, GetHostageLeftHP, GetHostageHpper, CheckDes, CheckAttributeType,
                CheckSpecialState, CheckSuit)
        d.Member("IsReachStarGold", &LevelAchieve::IsReachStarGold, Engine::Defaults(0, 0, 0));
        d.Member("AllIsAttributeType", &LevelAchieve::AllIsAttributeType, Engine::Defaults(nullptr));
        d.Member("IsAttributeType", &LevelAchieve::IsAttributeType, Engine::Defaults(nullptr));
        d.Property("AllDamage", &LevelAchieve::AllDamage);
        d.Property("AllShieldDamage", &LevelAchieve::AllShieldDamage);
    }
};
} // namespace Game
