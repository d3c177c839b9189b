#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/items/kinds/BaseItem.h"
#include <map>
#include <optional>

class SchoolBaseController;

namespace Game {
// What an item's combat power is computed from.
struct EquipLevelInfo {
    int BaseZDL = 0;
    int Level = 0;
    int Rarity = 0;
    std::vector<int> PassiveSkillLevel;

    int UI_ZDL() const;

    DESCRIBE_CLASS(EquipLevelInfo, ()) {
        MEMBERS(EquipLevelInfo, BaseZDL, Level, Rarity, PassiveSkillLevel)
        d.Property("UI_ZDL", &EquipLevelInfo::UI_ZDL);
    }
};

struct EquipLevelExpInfo {
    int Level = 0;
    int CurrentExp = 0;
    int NeedExp = 0;

    DESCRIBE(EquipLevelExpInfo, (), Level, CurrentExp, NeedExp)
};

// An item that a girl takes into battle. Its skills, enchants and statistics follow from its level and are rebuilt by
// RefreshLevelInfo.
class EquipItem : public BaseItem {
  public:
    using EnchantMap = std::map<int, int>;                           // enchant id to level
    using AttributeMap = Engine::OrderedMap<std::string, SkillDesc>; // attribute to shown name and value

    using BaseItem::BaseItem;

    void Init(Part g, Part d, Part p, Part l) override;
    std::shared_ptr<EquipItemBaseInfo> TemplateInfo() const;

    emAttributeType AttributeType() const { return Info().AttributeType; }

    int Rarity() const { return Info().Rarity; }

    int ExpType() const { return Info().ExpType; }

    // Return the id of the model that hangs on the first or second socket; it may depend on the rarity.
    int SocketModel1() const;
    int SocketModel2() const;

    // Levels. Setting another level or breakthrough level refreshes the item.
    int Level() const { return level; }

    void SetLevel(int value);

    int BreakthroughLevel() const { return breakLevel; }

    void SetBreakthroughLevel(int value);
    virtual void RefreshLevelInfo();

    // Applies one of the item's skills to its statistics, during a refresh.
    virtual void UseEquipMagic(int skillId, int skillLevel, const EnchantMap& enchants) {}

    virtual EquipLevelInfo GetLevelInfo() const;

    virtual EquipLevelInfo GetMaxLevelInfo() const { return GetLevelInfo(); }

    // Takes only the level over. Logs an error if there is no info.
    void SetLevelInfo(const std::optional<EquipLevelInfo>& info);
    // Begin and end the preview of the maximum level.
    void EnterMax();
    void QuitMax();

    // Combat power.
    int BaseZDL() const;
    virtual int UI_ZDL() const;

    // Experience. Without a row for the level, NeedExp returns -1 and GetNeedExp 0.
    int NeedExp() const;
    int GetNeedExp(int atLevel) const;
    // Returns the experience that is still missing to reach a level.
    std::uint32_t GetLevelNeedExp(int targetLevel) const;

    int GetLevelAfterAddExp(int) const { return 0; }

    EquipLevelExpInfo GetLevelExpInfoAfterAddExp(int) const { return {}; }

    // Gives the unit the item's enchants and skills, except those that a seal withholds.
    virtual void OnPutOn(const Engine::Ref<SchoolBaseController>& owner, bool bReflash);
    virtual void OnTakeOff(const Engine::Ref<SchoolBaseController>& owner);
    // Refreshes the item and appends its skills to the list.
    void CountSKills(std::vector<SkillInfo>& outSkills);

    // A seal switches the passive skills off. Only weapons can be sealed.
    virtual void Seal(const Engine::Ref<SchoolBaseController>& owner) {}

    virtual void Unseal(const Engine::Ref<SchoolBaseController>& owner) {}

    bool bSealed() const { return nSealed > 0; }

    virtual bool IsNotSealSkill(int skillId) const { return true; }

    bool IsNotSealEnchant(int enchantId) const;

    // What the screens show (EquipItemDisplay.cpp).
    std::string IconAttributeType() const { return Info().IconAttributeType(); }

    std::string IconAttributeType_HUD() const;
    std::string GetWeaponTypeIcon(int weaponType) const;
    std::string GetIconRoleType(int roleType) const;
    std::string GetSkillDes(int skillId, int skillLevel);

    virtual std::vector<SkillDesc> GetSkillDescription() { return {}; }

    virtual EquipAttribute GetEquipAttribute() { return {}; }

    virtual bool IsUISubAttribute(std::string_view attName) const { return true; }

    std::string GetPropertyShowName(std::string_view szName) const;
    // Without `showAll`, main attributes and those of value 0 are left out.
    AttributeMap GetItemUIAttribute(bool showAll = true);
    std::vector<SkillDesc> GetItemUISubAttribute();
    // Compare the attributes at two levels; by default the current or maximum one with level 0.
    std::vector<UIDetalAttribute> GetItemUIDetalAttribute() const;
    std::vector<UIDetalAttribute> GetItemMaxUIDetalAttribute() const;
    std::vector<UIDetalAttribute> GetItemUIDetalAttribute(const EquipLevelInfo& levelInfo1,
                                                          const EquipLevelInfo& levelInfo2) const;

    // Whoever changes these refreshes the item afterwards.
    int CurrExp = 0;
    int SyncRate = 0;
    int RefitNum = 0;
    int BarrelGuid = 0;
    int AmmoGuid = 0;
    int SightGuid = 0;
    int GripGuid = 0;

    std::vector<SkillInfo> AllSkills;
    EnchantMap Enchants;
    std::optional<std::vector<int>> PassiveSkillEnchants; // collected by the first refresh

    DESCRIBE_CLASS(EquipItem, (BaseItem));

  protected:
    // Collects the enchants of AllSkills and applies each skill with UseEquipMagic.
    void ApplyAllSkills();
    // Returns the value of a per-level array of the template at the item's level.
    int AtLevel(const std::vector<int>& perLevel) const;
    // Append the skill's name and description; nothing for skill 0.
    void AddSkillDescription(std::vector<SkillDesc>& list, int skillId, int skillLevel) const;
    void AddSkillDescriptionBySkill(std::vector<SkillDesc>& list, int skillId, int skillLevel) const;

    int nSealed = 0;

  private:
    const EquipItemBaseInfo& Info() const { return static_cast<const EquipItemBaseInfo&>(*itemTemplate); }

    int level = 0;
    int breakLevel = 0;
    std::optional<EquipLevelInfo> levelBeforePreview;
};
} // namespace Game
