/*
 * Turns an item's statistics into the names, values and icon paths that the screens show.
 * ShownAttributes drives both the plain attribute list and the comparison of two levels: each
 * entry is visited, the overload for its kind formats it, and an empty result drops the line. The
 * plain list reads the item's own GetEquipAttribute, while the comparison asks ItemMgr for the
 * statistics at two given level infos and so leaves the item's level alone. An attribute added to
 * the table therefore appears in both, at its place in the order.
 */
#include "engine/text/Text.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/settings/Localization.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/EquipItem.h"
#include <variant>

namespace Game {
using namespace Engine;

namespace {
// The percent sign multiplies by 100 and at most one decimal is kept, so 0.125 becomes 12.5%.
constexpr std::string_view Percentage = "{0:0.#%}";
constexpr std::string_view Decimal = "{0:0.##}";

// A whole-number attribute, and the factor on it if it has one.
struct WholeAttribute {
    std::string_view name;
    int EquipAttribute::*value;
    // Null means that the value is shown as it stands.
    float EquipAttribute::*factor = nullptr;

    int Scaled(const EquipAttribute& of) const {
        // The product is formed in float and then turned back into an int.
        return factor ? Cut(static_cast<float>(of.*value) * of.*factor) : of.*value;
    }
};

struct RateAttribute {
    std::string_view name;
    float EquipAttribute::*value;
    std::string_view format = Percentage;
    // Used by the comparison, while format serves the plain list. Power differs between them:
    // 1.254 reads 125% in the list and 125.4% in the comparison.
    std::string_view detailFormat = Percentage;
};

using Attribute = std::variant<WholeAttribute, RateAttribute>;

// In the order in which they are shown.
const Attribute ShownAttributes[] = {
    WholeAttribute{"Hp", &EquipAttribute::Hp, &EquipAttribute::HpRate},
    WholeAttribute{"ATK", &EquipAttribute::ATK, &EquipAttribute::AtkRate},
    WholeAttribute{"Defence", &EquipAttribute::Defence, &EquipAttribute::DefenceRate},
    WholeAttribute{"AmmoMax", &EquipAttribute::AmmoMax, &EquipAttribute::AmmoRate},
    WholeAttribute{"AmmoNum", &EquipAttribute::AmmoNum},
    RateAttribute{"Power", &EquipAttribute::Power, "{0:0%}"},
    RateAttribute{"Shield", &EquipAttribute::Shield},
    RateAttribute{"CritRate", &EquipAttribute::CritRate},
    RateAttribute{"CritDamage", &EquipAttribute::CritDamage},
    RateAttribute{"AntiCritRate", &EquipAttribute::AntiCritRate},
    RateAttribute{"AntiCritDamage", &EquipAttribute::AntiCritDamage},
    RateAttribute{"Treatment", &EquipAttribute::Treatment},
    RateAttribute{"DodgeRate", &EquipAttribute::DodgeRate},
    RateAttribute{"ATKSpeed", &EquipAttribute::ATKSpeed, Decimal, Decimal},
    RateAttribute{"BulletLifeTime", &EquipAttribute::BulletLifeTime, "{0:0.##s}"},
    WholeAttribute{"BulletLimitNum", &EquipAttribute::BulletLimitNum},
};

std::string_view NameOf(const Attribute& attribute) {
    // Works for both alternatives because each has a field called name; a further kind of
    // attribute would need one too.
    return std::visit([](const auto& one) { return one.name; }, attribute);
}

// These return nothing for a value that is not shown.
std::optional<std::string> ValueText(const WholeAttribute& attribute, const EquipAttribute& of, bool showAll) {
    const int value = attribute.Scaled(of);
    // A value below 1 becomes a dash in the full list and is dropped from the short one.
    if (value >= 1) return std::to_string(value);
    return showAll ? std::optional<std::string>("-") : std::nullopt;
}

std::optional<std::string> ValueText(const RateAttribute& attribute, const EquipAttribute& of, bool) {
    // A rate that is not positive is left out even from the full list, unlike a whole number. The
    // negated test also catches NaN.
    if (!(of.*attribute.value > 0)) return std::nullopt;
    return Text::Format(attribute.format, of.*attribute.value);
}

std::optional<UIDetalAttribute> Compare(const WholeAttribute& attribute, const EquipAttribute& a,
                                        const EquipAttribute& b) {
    const int first = attribute.Scaled(a);
    // The first side decides whether there is a line, so an attribute that only the second side
    // has does not appear.
    if (first <= 0) return std::nullopt;

    int second = b.*attribute.value;
    if (attribute.factor) {
        const float scaled = static_cast<float>(a.*attribute.value) * a.*attribute.factor;
        const float gainFactor = a.*attribute.factor - b.*attribute.factor + 1;
        // The second value is worked back from the first: the gain in the plain value, times
        // gainFactor, is taken off the unrounded product. With 100 against 80 and both factors 1,
        // this is 100 - 1 * 20 = 80. With factors 1.5 and 1, it is 150 - 1.5 * 20 = 120.
        second = Cut(scaled - gainFactor * static_cast<float>(a.*attribute.value - b.*attribute.value));
    }
    return UIDetalAttribute{.Val1 = std::to_string(first), .Val2 = std::to_string(second)};
}

std::optional<UIDetalAttribute> Compare(const RateAttribute& attribute, const EquipAttribute& a,
                                        const EquipAttribute& b) {
    if (!(a.*attribute.value > 0)) return std::nullopt;
    return UIDetalAttribute{.Val1 = Text::Format(attribute.detailFormat, a.*attribute.value),
                            .Val2 = Text::Format(attribute.detailFormat, b.*attribute.value)};
}

// Takes a copy, so the caller's info keeps its level; base power, rarity and passive levels carry
// over.
EquipLevelInfo AtLevelZero(EquipLevelInfo info) {
    info.Level = 0;
    return info;
}
} // namespace

std::string EquipItem::IconAttributeType_HUD() const {
    constexpr std::string_view FightIcon = "Assets/_Game/AssetBundle/Textures/UI/UI_Fight/fight_icon_{0}.png";
    switch (AttributeType()) {
    case emAttributeType::Body:
        return Text::Format(FightIcon, "bio");
    case emAttributeType::Machine:
        return Text::Format(FightIcon, "mech");
    case emAttributeType::Ghost:
        return Text::Format(FightIcon, "psi");
    default:
        // Other attribute types fall back to the template's ordinary icon.
        return IconAttributeType();
    }
}

std::string EquipItem::GetWeaponTypeIcon(int weaponType) const { return Info().GetWeaponTypeIcon(weaponType); }

std::string EquipItem::GetIconRoleType(int roleType) const {
    constexpr std::string_view RoleIcon = "UI/Common/common_profession_{0}.png";
    switch (static_cast<emRoleType>(roleType)) {
    case emRoleType::Attack:
        return Text::Format(RoleIcon, "attack");
    case emRoleType::Blast:
        return Text::Format(RoleIcon, "blast");
    case emRoleType::Shield:
        return Text::Format(RoleIcon, "shield");
    case emRoleType::Cure:
        return Text::Format(RoleIcon, "cure");
    // Any other number, including one outside the enum, gets the assist icon.
    default:
        return Text::Format(RoleIcon, "assist");
    }
}

std::string EquipItem::GetSkillDes(int skillId, int skillLevel) {
    // The description depends on Enchants, so they are rebuilt first. That makes this call change
    // the item, unlike the two helpers below, which use Enchants as they are.
    RefreshLevelInfo();
    return SkillData::GetSkillDescription(skillId, skillLevel, Enchants);
}

void EquipItem::AddSkillDescription(std::vector<SkillDesc>& list, int skillId, int skillLevel) const {
    if (skillId == 0) return;
    // A level below 1 is described as level 1, so a skill that has not been learnt still gets a
    // text.
    list.push_back(
        {SkillData::GetSkillName(skillId), SkillData::GetSkillDescription(skillId, std::max(skillLevel, 1), Enchants)});
}

void EquipItem::AddSkillDescriptionBySkill(std::vector<SkillDesc>& list, int skillId, int skillLevel) const {
    if (skillId == 0) return;
    list.push_back({SkillData::GetSkillName(skillId),
                    SkillData::GetSkillDescriptionBySkill(skillId, std::max(skillLevel, 1), Enchants)});
}

std::string EquipItem::GetPropertyShowName(std::string_view szName) const {
    // D() is read as a weapon type only for weapons; other items get Null and so keep the ordinary
    // label.
    const auto weaponType = GetItemType() == emItemType::Weapon ? static_cast<emWeaponType>(D()) : emWeaponType::Null;
    const bool takesAim = weaponType == emWeaponType::HJT || weaponType == emWeaponType::JJQ;
    // For these two weapon types the attack speed is labelled as preparation time. Other names
    // lead straight to their key, such as ui.Skill.Hp.
    if (takesAim && szName == "ATKSpeed") return Localization::Get("ui.Skill.AttackPrepareTime");
    return Localization::Get(Text::Format("ui.Skill.{0}", szName));
}

EquipItem::AttributeMap EquipItem::GetItemUIAttribute(bool showAll) {
    const EquipAttribute values = GetEquipAttribute();
    AttributeMap shown;
    for (const Attribute& attribute : ShownAttributes) {
        const std::string name(NameOf(attribute));
        // The virtual filter is asked only for the short list, and before any text is made.
        if (!showAll && !IsUISubAttribute(name)) continue;

        const auto text = std::visit([&](const auto& one) { return ValueText(one, values, showAll); }, attribute);
        if (text) shown[name] = {GetPropertyShowName(name), *text};
    }
    return shown;
}

std::vector<SkillDesc> EquipItem::GetItemUISubAttribute() {
    std::vector<SkillDesc> lines;
    for (const auto& [name, shown] : GetItemUIAttribute(/*showAll=*/false))
        lines.push_back({"UI/Common/win1029.png", Text::Format("{0}：{1}", shown.Key, shown.Value)});
    return lines;
}

std::vector<UIDetalAttribute> EquipItem::GetItemUIDetalAttribute() const {
    return GetItemUIDetalAttribute(GetLevelInfo(), AtLevelZero(GetLevelInfo()));
}

std::vector<UIDetalAttribute> EquipItem::GetItemMaxUIDetalAttribute() const {
    // Equals the comparison for the current level unless a derived class overrides
    // GetMaxLevelInfo.
    return GetItemUIDetalAttribute(GetMaxLevelInfo(), AtLevelZero(GetMaxLevelInfo()));
}

std::vector<UIDetalAttribute> EquipItem::GetItemUIDetalAttribute(const EquipLevelInfo& levelInfo1,
                                                                 const EquipLevelInfo& levelInfo2) const {
    const EquipAttribute first = ItemMgr::GetEquipAttribute(G(), D(), P(), L(), levelInfo1);
    const EquipAttribute second = ItemMgr::GetEquipAttribute(G(), D(), P(), L(), levelInfo2);

    std::vector<UIDetalAttribute> lines;
    for (const Attribute& attribute : ShownAttributes) {
        auto line = std::visit([&](const auto& one) { return Compare(one, first, second); }, attribute);
        if (!line) continue;
        // Compare fills in only the two values, because the label depends on the item.
        line->Name = GetPropertyShowName(NameOf(attribute));
        lines.push_back(std::move(*line));
    }
    return lines;
}
} // namespace Game
