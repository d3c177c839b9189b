#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/reflect/Describe.h"
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Online {
struct TeamFightConfigLevelUpExp;

// The rules of team fights: the section "Pvp2" of config.txt and the tables below Pvp/TeamFight/.
class TeamFightConfig {
  public:
    static constexpr int ChoosableWeapons = 5;

    using LevelUpExp = TeamFightConfigLevelUpExp;

    // The skills that one weapon offers at one player level. An offer travels as one value: id << 16 | skill level.
    struct SkillCfg {
        static int GetSkillID(int id, int level);
        static void GetSkillIdAndLevel(int value, int& id, int& level);

        int GetSkillCount() const { return static_cast<int>(Skills.size()); }

        std::string GetSkillName(int index) const;
        // Appends every offer to `offers`, and adds those that a player can choose only once to `unique`.
        void AddSkillToList(std::vector<int>& offers, Engine::OrderedSet<int>& unique) const;
        // Appends the offers that stay on offer at later levels.
        void AddCarriedToList(std::vector<int>& offers) const;

        int Level = 0;
        std::vector<std::vector<int>> Skills; // each is id, level and perhaps a kind: 1 carried over, 2 unique

        DESCRIBE(SkillCfg, (), Level, Skills, GetSkillID, GetSkillIdAndLevel, GetSkillCount, GetSkillName)
    };

    struct WeaponCfg {
        std::shared_ptr<SkillCfg> GetSkillCfg(int level) const { return skills.Get(level); }

        std::string GetWeaponName() const;
        std::string GetWeaponIconPath() const;

        std::vector<int> weaponGDPL; // at least four numbers
        Engine::OrderedMap<int, std::shared_ptr<SkillCfg>> skills;

        DESCRIBE(WeaponCfg, (), weaponGDPL, skills, GetSkillCfg, GetWeaponName, GetWeaponIconPath)
    };

    // A row of item_type.txt.
    struct ItemTypeData {
        int Type = 0;
        int ID = 0; // the skill that the picker casts
        std::string Path;

        DESCRIBE(ItemTypeData, (), Type, ID, Path)
    };

    // A row of drop_item.txt.
    struct DropItemData {
        int Time = 0; // second of the fighting stage
        int Type = 0;
        std::vector<int> Num; // the count, or the least and the most

        DESCRIBE(DropItemData, (), Time, Type, Num)
    };

    // A row of random_skills.txt. It drops at its time or at its number of kills, whichever comes first.
    struct RandomSkill {
        struct SkillData {
            int skillId = 0;
            int weight = 0;
            std::uint8_t index = 0; // its place in the row, by which clients know it

            DESCRIBE(SkillData, (), skillId, weight, index)
        };

        const std::vector<SkillData>& GetSkills() const { return skills; }

        int KillCount = 0; // of both teams together
        int Time = 0;
        std::vector<SkillData> skills;

        DESCRIBE(RandomSkill, (), KillCount, Time, skills, GetSkills)
    };

    using RandomSkills = Engine::OrderedMap<int, std::shared_ptr<RandomSkill>>; // by KillCount

    static TeamFightConfig& Ins();

    // Loads everything, unless it has been loaded since the last Clear.
    void Init();
    void Clear();

    int WeaponCount() const { return static_cast<int>(weapons.size()); }

    // These use the weapons of the room's type, and return null or nothing for an index outside the list.
    std::shared_ptr<SkillCfg> GetSkillCfg(int weaponIndex, int level) const;
    std::string GetWeaponName(int index) const;
    std::string GetWeaponIcon(int index) const;
    std::optional<std::vector<int>> GetWeaponGDPL(int index) const;

    // Returns the experience needed to reach a level from the one below; 0 if there is no such level.
    int GetLevelUpExp(int level) const;

    std::shared_ptr<RandomSkill> GetRandomSkill(int key) const { return randomSkills.Get(key); }

    const RandomSkills& GetAllRandomSkill() const { return randomSkills; }

    static std::shared_ptr<ItemTypeData> GetItemTypeData(int type);
    // Replaces the content of `rows` by the drops of that second.
    static void GetDropItemConfig(int second, std::vector<std::shared_ptr<DropItemData>>& rows);
    // Returns the bonus for a player's longest run of kills. A run between two steps gets the last bonus.
    static int GetKillMaxScore(int longestStreak);

    static inline int cfg_kill_score = 1;
    static inline std::vector<int> cfg_kill_score_multi; // pairs of streak and bonus
    static inline int cfg_damage_max = 1;                // damage that counts at most
    static inline int cfg_damage_score = 1;              // points for that much
    static inline float cfg_damage_score_per = 0;
    static inline float cfg_survival_score = 1; // for each second of the longest life
    static inline int cfg_max_valid_surivival_time = 1;
    static inline int cfg_kd_score = 1;
    static inline int cfg_mvp_score = 1;
    static inline int cfg_win_score = 1;
    static inline int cfg_death_wait_time = 3; // seconds from a death to the revival
    static inline int team_kill_count = 0;     // kills of one team that end a fight about kills
    static inline std::string cfg_skill_model; // the prefab of a dropped skill
    static inline int cfg_total_ammo = 0;
    static inline std::array<int, ChoosableWeapons + 1> cfg_weapon_ammo{}; // for a shot; [0] before a weapon is chosen

    DESCRIBE_CLASS(TeamFightConfig, ());

  private:
    const WeaponCfg* FindWeapon(int index) const;

    std::vector<WeaponCfg> weapons;
    std::vector<WeaponCfg> occupyWeapons; // the same, with the skills of fights for capture points
    Engine::OrderedMap<int, std::shared_ptr<LevelUpExp>> levelups;
    Engine::OrderedMap<int, std::shared_ptr<ItemTypeData>> itemTypes;
    std::vector<std::shared_ptr<DropItemData>> lstDropItems;
    RandomSkills randomSkills;
};
} // namespace Online
