#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/damage/DamageTypes.h"
#include <string>

class SchoolPlayerController;

namespace Game {
class TeamFighting;

// What one girl has dealt, taken and been healed in a level. Damage includes what shields took.
struct PlayerStatisticInfo {
    // The values of a SkillInfo's `skillType`. Reports and scripts compare them.
    struct Label {
        static constexpr std::string_view Weapon = "武器普攻", WeaponPassive = "武器被动", Tactical = "主动技能",
                                          Other = "其他", Rebound = "反弹", Heal = "治疗", AutoShield = "护盾自动回复",
                                          Shield = "护盾回复";
    };

    struct SkillInfo {
        int skillId = 0;
        int castCount = 0; // casts, heals or rebounded hits
        int totalDamage = 0;
        int totalHeal = 0;
        int totalPower = 0; // currPower, once for each hit
        int currPower = 0;  // of the latest cast, in thousandths
        std::string skillType;
        std::string skillName;

        DESCRIBE(SkillInfo, (), skillId, castCount, totalDamage, totalHeal, totalPower, currPower, skillType, skillName)
    };

    int id = 0; // her unit index
    std::string girlName;
    bool isShow = false;

    int totalDamage = 0;
    int weaponDamage = 0;
    int maxWeaponDamage = 0;
    int fireCount = 0; // weapon hits
    int weaponPassiveDamage = 0;
    int skillDamage = 0;
    int breakDamage = 0;
    int killMonsters = 0;

    int totalInjured = 0;
    int totalShieldInjured = 0;
    int jyInjured = 0; // by elite monsters
    int DeathNum = 0;

    int totalHeal = 0; // hit points and shield
    int totalOverflowHeal = 0;
    int totalHpRecover = 0;
    int totalHpOverflow = 0;
    int totalAuShield = 0; // the shield's own recovery
    int totalShieldEcAutoRecover = 0;
    int totalShieldEcAutoOverflow = 0;

    Engine::OrderedMap<int, SkillInfo> skills;

    // Returns her record of the skill, if there is one.
    std::optional<SkillInfo> GetSkillInfo(int skillid) const;

    // ---- Reports (DamageStatisticReports.cpp)

    std::string toStr() const;
    // Returns "id-name-damage-casts-power‰" for each skill but the weapon's attack, joined by "|".
    std::string GetSkillDamageDataStr() const;
    // Returns "id-name-healing-casts" for each skill, summed over the girls and joined by "|".
    static std::string GetSkillHealDataStr(const std::vector<std::shared_ptr<PlayerStatisticInfo>>& infos);
    // Returns her skills' power in percent for each of `time` seconds.
    float GetSPower(float time) const;
    int GetTacticalSkillDamage() const;

    DESCRIBE_CLASS(PlayerStatisticInfo, ()) {
        MEMBERS(PlayerStatisticInfo, id, girlName, isShow, totalDamage, weaponDamage, maxWeaponDamage, fireCount,
                weaponPassiveDamage, skillDamage, breakDamage, killMonsters, totalInjured, totalShieldInjured,
                jyInjured, DeathNum, totalHeal, totalOverflowHeal, totalHpRecover, totalHpOverflow, totalAuShield,
                totalShieldEcAutoRecover, totalShieldEcAutoOverflow, skills)
        MEMBERS(PlayerStatisticInfo, GetSkillInfo, toStr, GetSkillDamageDataStr, GetSkillHealDataStr, GetSPower,
                GetTacticalSkillDamage)
    }
};

// The special states that a monster has been under, for the developer tools.
struct MonsterStatisticInfo {
    struct SpecalStateInfo {
        int skillId = 0;
        float time = 0; // seconds under it
        int count = 0;  // times it was put on
        emSpecialState stateType{};
        std::string launcherGDPL; // the launching girl's main card; else empty

        DESCRIBE(SpecalStateInfo, (), skillId, time, count, stateType, launcherGDPL)
    };

    struct StateData {
        emSpecialState stateType{};
        float avgTime = 0; // seconds each time
        float rate = 0;    // share of the monsters' lives

        DESCRIBE(StateData, (), stateType, avgTime, rate)
    };

    std::weak_ptr<DamageCompent> dmgCom;
    float bornTime = 0;
    float dieTime = 0;
    Engine::OrderedMap<int, SpecalStateInfo> stateInfo; // by skill

    float GetLiveTime() const { return dieTime - bornTime; }

    // Returns one record for each state that the card `gdpl` has put on these monsters.
    static std::vector<StateData> GetPersonal(std::string_view gdpl, const std::vector<MonsterStatisticInfo>& infos);

    DESCRIBE_CLASS(MonsterStatisticInfo, ()) {
        MEMBERS(MonsterStatisticInfo, bornTime, dieTime, stateInfo, GetPersonal)
        d.Property("GetLiveTime", &MonsterStatisticInfo::GetLiveTime);
    }
};

// The running level's totals over all girls of all players.
struct AllPlayersInfo {
    int totalDamage() const;
    int weaponDamage() const;
    int weaponPassiveDamage() const;
    int skillDamage() const;
    int totalInjured() const;
    int totalHeal() const;
    int totalJyInjured() const;
    std::string toStr() const;

    DESCRIBE_CLASS(AllPlayersInfo, ()) {
        MEMBERS(AllPlayersInfo, toStr)
        d.Property("totalDamage", &AllPlayersInfo::totalDamage);
        d.Property("weaponDamage", &AllPlayersInfo::weaponDamage);
        d.Property("weaponPassiveDamage", &AllPlayersInfo::weaponPassiveDamage);
        d.Property("skillDamage", &AllPlayersInfo::skillDamage);
        d.Property("totalInjured", &AllPlayersInfo::totalInjured);
        d.Property("totalHeal", &AllPlayersInfo::totalHeal);
        d.Property("totalJyInjured", &AllPlayersInfo::totalJyInjured);
    }
};

// The fight statistics of one level, by girl. The game mode owns it. Feeds do nothing before Init, or for units
// without a record; their pointers may be null.
class DamageStatistic {
  public:
    using Girl = std::shared_ptr<PlayerStatisticInfo>;
    using Squad = std::vector<Girl>;   // in member order
    using Squads = std::vector<Squad>; // in room order

    static constexpr int ReboundSkillId = -5;

    // Returns the running level's statistics; null outside a level.
    static std::shared_ptr<DamageStatistic> Ins();
    float gameUsedTime() const;

    // Starts the records of all squads afresh.
    void Init();
    // Starts one squad's records afresh after its girls have changed; `index` counts from 0.
    void ResetPlayerByIdx(int index);
    // Between these two, every feed is also counted in `limits`.
    void Begin();
    void End();

    AllPlayersInfo allPlayers;
    Squads players;
    std::vector<MonsterStatisticInfo> monsters; // the developer tools add them
    Squads limits;
    bool isEnableLimit = false;      // a window is open
    bool isLimited = false;          // one has been opened
    std::optional<float> limitBegin; // game time of the window's first and last damage
    std::optional<float> limitEnd;

    // ---- Feeds

    // `power` is in thousandths.
    void OnCastSkill(SchoolBaseController* player, int skillId, int power);
    void OnTakeDamage(SchoolBaseController* launcher, SchoolBaseController* target, int skillId,
                      const OnTakeDamageInfo& info);
    void OnTakeBreakDamage(SchoolBaseController* launcher, int value);
    void OnAddHp(SchoolPlayerController* player, int value, int overflow, int skillId);
    // Counts the gain once on every member.
    void OnAddShield(TeamFighting& team, int value, int overflow, int skillId, bool isAuto);
    void OnDeath(SchoolPlayerController* player);
    void OnKillMonster(SchoolPlayerController* player);
    // A `time` of 0 means that the state begins; any other, that it has lasted that much longer.
    void OnMonsterAddSpecalState(const DamageCompent& one, emSpecialState stateType, float time, int skillId,
                                 const DamageCompent* launcher);
    void FindMonsterSetDie(const DamageCompent& dmg);

    // ---- Queries

    // `index` counts from 1.
    int GetTotalDamage(int index) const;
    // Returns each squad's share of all damage in percent; nothing before any damage.
    std::vector<float> GetDamageRank() const;
    // Sums the casts of a skill. A dash is cast by all girls at once, so it gives the largest count.
    static int GetSkillCastCount(const Squad& list, int skillId);

    // These return null if there is no such girl. The first two look in the first squad.
    static Girl GetGirlInfoByIdx(int idx);
    static Girl GetGirlInfoById(int id);
    static Girl GetGirlInfoByIdx(std::uint8_t playerIdx, int girlIdx); // `playerIdx` counts from 1

    // Sums over one squad, and over several.
    static int GetTotalDamage(const Squad& list);
    static int GetWeaponDamage(const Squad& list);
    static int GetWeaponPassiveDamage(const Squad& list);
    static int GetSkillDamage(const Squad& list);
    static int GetTotalInjured(const Squad& list);
    static int GetTotalHeal(const Squad& list);
    static int GetJyInjured(const Squad& list);
    static int GetTotalMonsterKillCount(const Squad& list);
    static int GetAllTotalDamage(const Squads& lists);
    static int GetAllWeaponDamage(const Squads& lists);
    static int GetAllWeaponPassiveDamage(const Squads& lists);
    static int GetAllSkillDamage(const Squads& lists);
    static int GetAllTotalInjured(const Squads& lists);
    static int GetAllTotalHeal(const Squads& lists);
    static int GetAllTotalJyInjured(const Squads& lists);
    static int GetAllTotalMonsterKillCount(const Squads& lists);

  private:
    // Calls `change` for the unit's record, and for its record of the open window.
    template <class Change>
    void Update(int unitIndex, const Change& change);

    DESCRIBE_CLASS(DamageStatistic, ()) {
        MEMBERS(DamageStatistic, Init, ResetPlayerByIdx, Begin, End, allPlayers, players, limits, isEnableLimit,
                isLimited, limitBegin, limitEnd, GetDamageRank, GetSkillCastCount, GetGirlInfoById, GetWeaponDamage,
                GetWeaponPassiveDamage, GetSkillDamage, GetTotalInjured, GetTotalHeal, GetJyInjured,
                GetTotalMonsterKillCount, GetAllTotalDamage, GetAllWeaponDamage, GetAllWeaponPassiveDamage,
                GetAllSkillDamage, GetAllTotalInjured, GetAllTotalHeal, GetAllTotalJyInjured,
                GetAllTotalMonsterKillCount)
        d.Member("GetTotalDamage", Engine::Overload<int(int) const>(&DamageStatistic::GetTotalDamage));
        d.Member("GetTotalDamage", Engine::Overload<int(const Squad&)>(&DamageStatistic::GetTotalDamage));
        d.Member("GetGirlInfoByIdx", Engine::Overload<Girl(int)>(&DamageStatistic::GetGirlInfoByIdx));
        d.Member("GetGirlInfoByIdx", Engine::Overload<Girl(std::uint8_t, int)>(&DamageStatistic::GetGirlInfoByIdx));
        d.Property("Ins", &DamageStatistic::Ins);
        d.Property("gameUsedTime", &DamageStatistic::gameUsedTime);
    }
};
} // namespace Game
