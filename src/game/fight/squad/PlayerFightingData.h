#pragma once
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/records/Types.h"
#include <array>
#include <memory>
#include <optional>
#include <string>

class SchoolPlayerCharacter;
class SchoolPlayerController;

namespace Game {
class CardGroup;
class CharacterCard;
struct CharacterCardItemBaseInfo;
class EquipItem;
class GirlInfo;
class GirlSkill;
class TeamFighting;
class WeaponItem;

// One girl, pet or assist girl that a player brings into a fight: her numbers, loadout, skills and look.
// It is filled before the squad spawns, and outlives the bodies that are made from it.
class PlayerFightingData : public std::enable_shared_from_this<PlayerFightingData> {
  public:
    using Sockets = Engine::OrderedMap<std::string, std::string>; // socket name to model path
    using Feature = Engine::OrderedMap<emEquipType, Sockets>;

    // Sets the unit up from this record.
    void BindController(const Engine::Ref<SchoolPlayerController>& con);
    // Computes the three damage rates: a girl below the level's combat power deals less and takes more.
    void UpdateDamageRate();
    void SetSkillTeamInfo(const std::shared_ptr<TeamFighting>& fighting);
    void EnterPlaying();
    void LeavePlaying();
    // Swaps the weapon and the passive skills that come with it. A dead girl's body follows when she is revived.
    void ChangeWeapon(const std::shared_ptr<WeaponItem>& item);
    // Adding a skill that is there already keeps its level.
    void AddOrRemoveOtherSkill(int id, int level, bool add);

    // She fights on her own: no formation, no input.
    bool DisableTeamAttr() const { return ForceAutoFight; }

    int RoleLevel() const;
    float weaponChargeRatio() const;
    float cardChargeRatio() const;
    std::array<int, 2> weaponSkills() const; // main, deputy

    bool bWeaponUseAmmo() const { return false; }

    std::string StrName() const;

    // These go to the bound unit.
    Engine::Ref<SchoolPlayerCharacter> character() const;
    int MaxHp() const;
    int CurrHp() const;
    void AddHPByPer(int nAddPer);
    void AddHP(int nAdd);
    void Resurrection(int nHpPer);

    // Returns the models that make up her look, by slot and socket. They are found on first use.
    const Feature& FeatureInfo();
    void RefreshFeature();
    void RefreshBody();
    void AddItemFeatureInfo(const std::shared_ptr<EquipItem>& item);
    // Returns the item's models by socket, or nothing if its slot has no sockets.
    std::optional<Sockets> GetItemInfo(const EquipItem& item) const;

    // The model ids of an outfit.
    void GetSuitInfo(int girlId, int suitId, int& body, int& hair, int& cloak) const;
    int GirlBodyModelId(int girlId, int suitId) const;
    int GirlHairModelId(int girlId, int suitId) const;
    int GirlCloakModelId(int girlId, int suitId) const;
    // Returns the girl's last card template with this outfit, or null.
    std::shared_ptr<CharacterCardItemBaseInfo> GetCardItemInfo(int girlId, int suitId) const;

    int Index = 0; // her place in the player's list of girls
    int GirlID = 0;
    int GirlLevel = 1;
    std::string Name;
    std::string FightIcon;

    bool IsPet = false;
    bool IsAssist = false;
    bool IsAssistBegin = false;
    bool IsAssistEnd = false;
    bool IsTeamMember = true; // stuck girls may blink to her
    bool ForceAutoFight = false;
    bool isHide = false; // she starts off the field

    int baseHitPoint = 0;
    int baseDefenceVal = 0;
    int baseWeaponDamage = 0;
    int baseShield = 0;
    int baseMoveSpeed = 0;
    int ZDL = 0; // combat power
    emAttributeType attributeType{};
    float monsterDamageAddRate = 1;
    float breakDamageAddRate = 1;
    float playerDamageAddRate = 1;
    std::optional<float> AutoAttackRadius; // in place of the weapon's
    std::optional<float> AutoAttackRadiusDist;

    std::shared_ptr<CardGroup> card;
    std::shared_ptr<CharacterCard> mainCard;
    std::shared_ptr<CharacterCard> captainCard;
    std::shared_ptr<WeaponItem> Weapon;
    bool needChangeWeapon = false; // the weapon changed while she was dead

    std::shared_ptr<GirlSkill> tacticalSkill1;
    std::shared_ptr<GirlSkill> tacticalSkill2; // the squad's move skill
    std::vector<SkillInfo> PassiveSkills;      // the weapon's, and perhaps the main card's first
    std::vector<SkillInfo> OtherSkills;
    int PassiveSkillId = 0;
    EPassiveSkillType PassiveSkillType{};

    std::optional<std::array<std::uint32_t, 3>> pvpSuit; // body, hair and cloak that an online player chose
    std::optional<int> mainCardModelId;                  // the outfit of the last RefreshFeature

    std::shared_ptr<GirlInfo> girlInfo;
    Engine::Ref<SchoolPlayerController> controller;

    DESCRIBE_CLASS(PlayerFightingData, ());

  private:
    int ControllerSlot() const;
    int SuitModelId(int CharacterCardItemBaseInfo::*model, std::string_view script, int girlId, int suitId) const;
    void WearSuit(int girlId, int suitId, int usualHair);
    void SetFirstSocket(emEquipType slot, const std::string& path);

    std::optional<Feature> featureInfo;
};
} // namespace Game
