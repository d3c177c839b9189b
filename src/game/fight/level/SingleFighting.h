#pragma once
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include <memory>
#include <optional>
#include <vector>

class SchoolPlayerController;
enum class MonsterStrengthType : int;

namespace Game {
class CardGroup;
class CharacterCard;
class EquipSolution;
class PlayerFightingData;

// The level's pet when it fights as a monster.
struct PetNpcData {
    int PetNpcId = 0;                         // its monster template
    MonsterStrengthType PetStrengthType{701}; // emMS_School2_Normal
    int PetLevel = 0;
    Engine::OrderedMap<int, int> skillDic; // levels by battle skill

    DESCRIBE(PetNpcData, (), PetNpcId, PetStrengthType, PetLevel, skillDic)
};

// Builds the fight data of the local player's squad before a level, acts on that squad during it, and holds the
// battle-wide tuning values. The list is the local room player's `fightData`: the girls, then the pet, then the assist
// girls.
class SingleFighting {
  public:
    static constexpr int MoveSkillId = 20068; // the squad's dash, every girl's second tactical skill

    static std::shared_ptr<SingleFighting> Ins; // never null

    static inline int Level1_0 = 999;                  // the map of the first tutorial level
    static inline bool CloseLevelSuppress = false;     // break damage ignores the girls' `breakDamageAddRate`
    static inline bool isStorageFullAutoShoot = false; // a charging weapon fires by itself when full
    static inline bool ignoresFormations = false;      // set by test drivers that build the squad themselves
    static inline int TeamMaxEnergy = 100;
    static inline float TimeChargeEnergy = 0.4f; // energy a second for each unit of the recovery rate
    static inline float HitChargeEnergy = 300;   // hit energy for one point of skill energy, in hundredths
    static inline std::optional<MonsterStrengthType> strengthType;
    static inline std::shared_ptr<PetNpcData> petNpcData;

    int totalZDL = 0; // the summed power of the girls built since the last formation was read

    // ---- Building the squad (SingleFighting.cpp)

    // Builds the squad from the player's current formation, or from "team.txt" when that gives no girl. Offline it sets
    // up the fight first, so call it only after the level's scene has been loaded.
    void InitFightingData(std::uint32_t petGuid, bool isAutoPet);
    void InitFightingDataFixedFormation(int nFixedFormationId);
    // Returns the data of one girl, or null when the group has no main card or no weapon.
    std::shared_ptr<PlayerFightingData> InitPlayerFightData(const std::shared_ptr<CardGroup>& group, int index,
                                                            std::shared_ptr<CharacterCard> captainCard);
    // The same without her power, refit buffs and the skills of her deputy cards.
    static std::shared_ptr<PlayerFightingData> BasicFightData(const std::shared_ptr<CardGroup>& group, int index,
                                                              std::shared_ptr<CharacterCard> captainCard);
    void AddAssistData(const std::shared_ptr<CardGroup>& card, bool isDebug);
    // Builds the squad from "team.txt", or from "offline.txt" for the first level.
    void TestFightingData(bool isFirstLevel);
    void TestTeamMemberData(const std::string& path);
    // Adds the player's pet as a girl or as `petNpcData`, as its row says.
    void TestPetData(std::uint32_t petGuid, bool isAutoPet);
    // Drops the local player's list.
    static void OnDestroy();

    // How many formation slots become girls, and the largest squad that the battle prepares for.
    static int FightingDataCount();
    static int MaxFightingDataCount();
    // A type below 1 means none.
    static void SetMonsterStrengthType(int type);
    // Returns true and sets both values if this monster template is the level's pet.
    static bool IsPetNpc(int monTempId, int& petLevel, int& petStrength);
    // Returns true if the template is the level's pet and knows the skill. `skillLevel` is 0 otherwise.
    static bool GetPetSkillLevel(int monTempId, int skillId, int& skillLevel);

    // Returns true for the maps that teach the game.
    static bool IsNewHandLevel(int id) { return id == 999 || id == 1999 || id == 2002; }

    // Mixes the player's id and experience for scripts. It proves nothing and must never serve as a credential.
    static std::uint64_t MixRoleID_EX();

    static bool IsAndroid() { return false; }

    // ---- The squad during the level (SingleFightingSquad.cpp)

    // The player's settings; writing them also tells the local squad.
    static std::uint32_t AutoSkill();
    static void SetAutoSkill(std::uint32_t value);
    static bool TankMode();
    static void SetTankMode(bool value);

    // While a skill button is held, the leader's weapon hides its target effect.
    static bool isSkillPointDown() { return skillPointDown; }

    static void SetIsSkillPointDown(bool value);

    static float GetSkillEnergyRate();
    static void UseSkillEnergy(int spendEnergy);
    // Gives the leader `nEnergy` points and the share `energyRate` of her maximum, as an energy pack does.
    static void AddSkillEnergy(int nEnergy, float energyRate);
    // Heals every living girl by per cent of her maximum, as a health pack does.
    static void AddHPByPer(int perHP);
    static int GetKillCount();

    int RealFightingCount() const;

    bool CanSwitchGirl() const { return true; }

    // Switches to the first living girl, preferring one whose cool-down is over. Returns false if there is none.
    bool AutoChangePlayer();
    // Both leave assist girls out.
    bool HavePlayerDead() const;
    int PlayerDeadCount() const;
    void AddPassiveSkills(int _id, int _level);
    void AddPassiveSkillsToGirl(int _id, int _level, int girlId);
    // With `bPre` the values are per cent of the maximum.
    void SetHitPoint(const std::vector<int>& points, bool bPre);
    void SetHitShield(int shield, bool bPre);
    // Forgets that the girls' weapons have fired.
    void ResetWeaponAttack();
    void BindController(const Engine::Ref<SchoolPlayerController>& contro);

    DESCRIBE_CLASS(SingleFighting, ()) {
        MEMBERS(SingleFighting, Ins, Level1_0, CloseLevelSuppress, isStorageFullAutoShoot, TeamMaxEnergy,
                TimeChargeEnergy, HitChargeEnergy, strengthType, petNpcData, totalZDL)
        d.Property("FightingDataCount", &SingleFighting::FightingDataCount);
        d.Property("MaxFightingDataCount", &SingleFighting::MaxFightingDataCount);
        d.Property("RealFightingCount", &SingleFighting::RealFightingCount);
        d.Property("AutoSkill", &SingleFighting::AutoSkill, &SingleFighting::SetAutoSkill);
        d.Property("TankMode", &SingleFighting::TankMode, &SingleFighting::SetTankMode);
        d.Property("isSkillPointDown", &SingleFighting::isSkillPointDown, &SingleFighting::SetIsSkillPointDown);
        d.Member("InitFightingData", &SingleFighting::InitFightingData, Engine::Defaults(0u, false));
        d.Member("AddAssistData", &SingleFighting::AddAssistData, Engine::Defaults(false));
        MEMBERS(SingleFighting, InitFightingDataFixedFormation, TestFightingData, TestTeamMemberData, TestPetData,
                OnDestroy, SetMonsterStrengthType, IsPetNpc, GetPetSkillLevel, IsNewHandLevel, MixRoleID_EX, IsAndroid)
        MEMBERS(SingleFighting, GetSkillEnergyRate, UseSkillEnergy, AddSkillEnergy, AddHPByPer, GetKillCount,
                CanSwitchGirl, AutoChangePlayer, HavePlayerDead, PlayerDeadCount, AddPassiveSkills,
                AddPassiveSkillsToGirl, SetHitPoint, SetHitShield, ResetWeaponAttack, BindController)
    }

  private:
    void BuildFromFormation(const std::shared_ptr<EquipSolution>& formation);
    void CompleteSquad(std::uint32_t petGuid, bool isAutoPet);

    static inline bool skillPointDown = false;
};
} // namespace Game
