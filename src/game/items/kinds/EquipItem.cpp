/*
 * Keeps a piece of equipment in step with its level and hands its skills and enchants to the unit
 * that wears it. Setting a different level or breakthrough level calls the virtual
 * RefreshLevelInfo, which here only empties the two lists; an override can refill AllSkills and
 * then call ApplyAllSkills to derive the enchants and statistics. OnPutOn and OnTakeOff work from
 * those lists, so they must be up to date by then. The preview of the maximum level uses the same
 * path, by setting the level and later setting it back.
 */
#include "game/items/kinds/EquipItem.h"
#include "core/Capped.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/tables/TableNumbers.h"
#include "game/items/catalogue/ItemMgr.h"

namespace Game {
using namespace Engine;

namespace {
// Bounds the loop in GetLevelNeedExp, whatever target level a caller passes.
constexpr int MaxLevels = 1000;
constexpr int PassiveLevelPowerType = 6; // the column of the rarity table

// The list is one model, or pairs of a threshold and the model from that threshold on.
int ChooseSocketModel(const std::vector<int>& models, int rarity) {
    if (models.size() == 1) return models[0];

    // Stays 0 for an empty list or a rarity below the first threshold.
    int chosen = 0;
    // Thresholds must ascend, as the loop stops at the first one above rarity + 1. With
    // 1,70,3,71,5,72 and rarity 2, the thresholds 1 and 3 are within 3 but 5 is not, so the result
    // is 71. A last threshold without a model is ignored.
    for (std::size_t i = 0; i + 1 < models.size() && models[i] <= rarity + 1; i += 2) chosen = models[i + 1];
    return chosen;
}
} // namespace

template <class Reader>
void EquipItem::DescribeMembers(Reader& d) {
    using Details = std::vector<UIDetalAttribute>;
    MEMBERS(EquipItem, CurrExp, SyncRate, RefitNum, BarrelGuid, AmmoGuid, SightGuid, GripGuid, AllSkills, Enchants)
    MEMBERS(EquipItem, RefreshLevelInfo, GetLevelInfo, GetMaxLevelInfo, SetLevelInfo, EnterMax, QuitMax, GetNeedExp,
            GetLevelNeedExp, GetLevelAfterAddExp, GetLevelExpInfoAfterAddExp, OnPutOn, OnTakeOff, CountSKills, Seal,
            Unseal, IsNotSealSkill, IsNotSealEnchant)
    MEMBERS(EquipItem, GetWeaponTypeIcon, GetIconRoleType, GetSkillDes, GetSkillDescription, GetEquipAttribute,
            IsUISubAttribute, GetPropertyShowName, GetItemUISubAttribute, GetItemMaxUIDetalAttribute)
    PROPERTIES(EquipItem, TemplateInfo, AttributeType, Rarity, ExpType, SocketModel1, SocketModel2, BaseZDL, UI_ZDL,
               NeedExp, bSealed, IconAttributeType, IconAttributeType_HUD)
    d.Property("Level", &EquipItem::Level, &EquipItem::SetLevel);
    d.Property("BreakthroughLevel", &EquipItem::BreakthroughLevel, &EquipItem::SetBreakthroughLevel);
    // A member pointer carries no default arguments, so the default of showAll is repeated here
    // and must match the header.
    d.Member("GetItemUIAttribute", &EquipItem::GetItemUIAttribute, Defaults(true));
    d.Member("GetItemUIDetalAttribute", Overload<Details() const>(&EquipItem::GetItemUIDetalAttribute));
    d.Member("GetItemUIDetalAttribute", Overload<Details(const EquipLevelInfo&, const EquipLevelInfo&) const>(
                                            &EquipItem::GetItemUIDetalAttribute));
}

REGISTER(EquipItem, EquipLevelInfo, EquipLevelExpInfo)

int EquipLevelInfo::UI_ZDL() const {
    int power = BaseZDL;
    // Passive levels of 2 and 3 add five times the table's value for this rarity. Without passive
    // levels the power is just BaseZDL.
    for (const int level : PassiveSkillLevel) power += level * ItemMgr::GetItemRarityExp(Rarity, PassiveLevelPowerType);
    return power;
}

void EquipItem::Init(Part g, Part d, Part p, Part l) {
    BaseItem::Init(g, d, p, l);
    // Written directly and followed by an unconditional refresh, because SetLevel(1) would skip
    // the refresh on an item that is already at level 1.
    level = 1;
    RefreshLevelInfo();
}

std::shared_ptr<EquipItemBaseInfo> EquipItem::TemplateInfo() const {
    return std::static_pointer_cast<EquipItemBaseInfo>(itemTemplate);
}

int EquipItem::SocketModel1() const { return ChooseSocketModel(Info().SocketModel1, Rarity()); }

int EquipItem::SocketModel2() const { return ChooseSocketModel(Info().SocketModel2, Rarity()); }

void EquipItem::SetLevel(int value) {
    // The new level is stored before the refresh runs, so the refresh already sees it.
    if (std::exchange(level, value) != value) RefreshLevelInfo();
}

void EquipItem::SetBreakthroughLevel(int value) {
    if (std::exchange(breakLevel, value) != value) RefreshLevelInfo();
}

// The seal stays: it has taken skills off a unit, which only Unseal gives back.
void EquipItem::RefreshLevelInfo() {
    AllSkills.clear();
    Enchants.clear();
}

void EquipItem::ApplyAllSkills() {
    // A skill is applied with the enchants gathered up to that point, its own included but not
    // those of later skills, so the order of AllSkills can matter. UseEquipMagic must not change
    // AllSkills while this loop runs over it.
    for (const SkillInfo& skill : AllSkills) {
        ItemMgr::AddItemEnchant(Enchants, skill.Id, skill.Level);
        UseEquipMagic(skill.Id, skill.Level, Enchants);
    }
}

int EquipItem::AtLevel(const std::vector<int>& perLevel) const {
    return TableNumbers::ArrValue2IntbyLevel(perLevel, level);
}

EquipLevelInfo EquipItem::GetLevelInfo() const { return {.BaseZDL = BaseZDL(), .Level = level, .Rarity = Rarity()}; }

void EquipItem::SetLevelInfo(const std::optional<EquipLevelInfo>& info) {
    if (info)
        SetLevel(info->Level);
    else
        Log::Error("the parameter 'levelInfo' can not be null.");
}

void EquipItem::EnterMax() {
    // A second call must not overwrite the saved level with the maximum one, or QuitMax could not
    // return to the real level.
    if (levelBeforePreview) return;
    levelBeforePreview = GetLevelInfo();
    SetLevelInfo(GetMaxLevelInfo());
}

void EquipItem::QuitMax() {
    // The saved level is emptied as it is read, so a repeated QuitMax does nothing and EnterMax
    // can start a new preview.
    if (levelBeforePreview) SetLevelInfo(std::exchange(levelBeforePreview, std::nullopt));
}

int EquipItem::BaseZDL() const { return AtLevel(Info().BaseZDL); }

int EquipItem::UI_ZDL() const { return GetLevelInfo().UI_ZDL(); }

int EquipItem::NeedExp() const { return ItemMgr::GetItemExp(level, ExpType()); }

int EquipItem::GetNeedExp(int atLevel) const {
    const auto row = ItemMgr::GetExpInfo(atLevel);
    return row ? row->GetNeedExp(ExpType()) : 0;
}

std::uint32_t EquipItem::GetLevelNeedExp(int targetLevel) const {
    std::int64_t missing = -std::int64_t{CurrExp};
    // The difference is taken in 64 bits, since two distant ints could overflow. A target at or
    // below the current level gives no steps.
    const int levels = std::clamp(Capped(std::int64_t{targetLevel} - level), 0, MaxLevels);
    // Sums the rows of the levels to be reached, not that of the current one. At level 1 with 50
    // experience, a target of 3 adds the rows of levels 2 and 3; if they total 370, 320 is
    // missing.
    for (int i = 1; i <= levels; ++i) missing += GetNeedExp(level + i);
    return static_cast<std::uint32_t>(std::max<std::int64_t>(missing, 0));
}

void EquipItem::OnPutOn(const Ref<SchoolBaseController>& owner, bool bReflash) {
    // Comes before the owner check, so the item is rebuilt even when there is no unit.
    if (bReflash) RefreshLevelInfo();
    if (!owner) return;

    // Copies, since a skill that takes effect may refresh the item.
    for (const auto& [enchantId, enchantLevel] : EnchantMap(Enchants))
        if (IsNotSealEnchant(enchantId)) owner->AddSkillEnchant(enchantId, enchantLevel);
    for (const SkillInfo& skill : std::vector(AllSkills))
        if (IsNotSealSkill(skill.Id)) owner->AddItemAttribute(skill.Id, skill.Level);
}

void EquipItem::OnTakeOff(const Ref<SchoolBaseController>& owner) {
    if (!owner) return;

    // The seal is not consulted and the lists are not refreshed: whatever they hold now is
    // withdrawn, including entries that OnPutOn withheld.
    for (const auto& [enchantId, enchantLevel] : EnchantMap(Enchants)) owner->RemoveSkillEnchant(enchantId);
    for (const SkillInfo& skill : std::vector(AllSkills)) owner->RemoveItemAttribute(skill.Id, skill.Level);
}

void EquipItem::CountSKills(std::vector<SkillInfo>& outSkills) {
    RefreshLevelInfo();
    outSkills.insert(outSkills.end(), AllSkills.begin(), AllSkills.end());
}

bool EquipItem::IsNotSealEnchant(int enchantId) const {
    // An enchant is withheld only if the item is sealed, the passive enchants have been collected
    // and the id is among them.
    return !bSealed() || !PassiveSkillEnchants || std::ranges::count(*PassiveSkillEnchants, enchantId) == 0;
}
} // namespace Game
