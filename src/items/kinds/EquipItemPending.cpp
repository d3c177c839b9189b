/*
 * Defines the members of EquipItem and one of EquipLevelInfo. Each hands its name to NOT_BUILT,
 * then returns a default where a value is due: 0, false, null, an empty string or an empty
 * container. Nothing is written to the item, so SetLevel, SetLevelInfo and EnterMax have no effect
 * on what the getters say. Lists passed in to be filled come back unchanged.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/kinds/EquipItem.h"

auto Game::EquipLevelInfo::UI_ZDL() const -> int {
    NOT_BUILT("UI_ZDL");
    return {};
}

auto Game::EquipItem::Init(unsigned int, unsigned int, unsigned int, unsigned int) -> void { NOT_BUILT("Init"); }

auto Game::EquipItem::TemplateInfo() const -> std::shared_ptr<Game::EquipItemBaseInfo> {
    NOT_BUILT("TemplateInfo");
    return {};
}

auto Game::EquipItem::SocketModel1() const -> int {
    NOT_BUILT("SocketModel1");
    return {};
}

auto Game::EquipItem::SocketModel2() const -> int {
    NOT_BUILT("SocketModel2");
    return {};
}

auto Game::EquipItem::SetLevel(int) -> void { NOT_BUILT("SetLevel"); }

auto Game::EquipItem::SetBreakthroughLevel(int) -> void { NOT_BUILT("SetBreakthroughLevel"); }

auto Game::EquipItem::RefreshLevelInfo() -> void { NOT_BUILT("RefreshLevelInfo"); }

// A copy by value: editing the result leaves the item alone, and a change has to go back through
// SetLevelInfo.
auto Game::EquipItem::GetLevelInfo() const -> Game::EquipLevelInfo {
    NOT_BUILT("GetLevelInfo");
    return {};
}

// The optional accepts a plain EquipLevelInfo as well as std::nullopt, so any body here must allow
// for an empty one before reading it.
auto Game::EquipItem::SetLevelInfo(const std::optional<Game::EquipLevelInfo>&) -> void { NOT_BUILT("SetLevelInfo"); }

auto Game::EquipItem::EnterMax() -> void { NOT_BUILT("EnterMax"); }

auto Game::EquipItem::QuitMax() -> void { NOT_BUILT("QuitMax"); }

auto Game::EquipItem::BaseZDL() const -> int {
    NOT_BUILT("BaseZDL");
    return {};
}

auto Game::EquipItem::UI_ZDL() const -> int {
    NOT_BUILT("UI_ZDL");
    return {};
}

auto Game::EquipItem::NeedExp() const -> int {
    NOT_BUILT("NeedExp");
    return {};
}

auto Game::EquipItem::GetNeedExp(int) const -> int {
    NOT_BUILT("GetNeedExp");
    return {};
}

// Unsigned, while GetNeedExp returns int. Subtracting from it wraps: 0u - 1 is 4294967295 and not
// -1.
auto Game::EquipItem::GetLevelNeedExp(int) const -> unsigned int {
    NOT_BUILT("GetLevelNeedExp");
    return {};
}

auto Game::EquipItem::OnPutOn(const Engine::Ref<SchoolBaseController>&, bool) -> void { NOT_BUILT("OnPutOn"); }

auto Game::EquipItem::OnTakeOff(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("OnTakeOff"); }

// Adds nothing to the caller's list and does not clear it.
auto Game::EquipItem::CountSKills(std::vector<SkillInfo>&) -> void { NOT_BUILT("CountSKills"); }

// The name is a negative, so the false returned here reads as sealed for every id.
auto Game::EquipItem::IsNotSealEnchant(int) const -> bool {
    NOT_BUILT("IsNotSealEnchant");
    return {};
}

// An empty string, not null, so callers test it with empty().
auto Game::EquipItem::IconAttributeType_HUD() const -> std::basic_string<char> {
    NOT_BUILT("IconAttributeType_HUD");
    return {};
}

auto Game::EquipItem::GetWeaponTypeIcon(int) const -> std::basic_string<char> {
    NOT_BUILT("GetWeaponTypeIcon");
    return {};
}

auto Game::EquipItem::GetIconRoleType(int) const -> std::basic_string<char> {
    NOT_BUILT("GetIconRoleType");
    return {};
}

auto Game::EquipItem::GetSkillDes(int, int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillDes");
    return {};
}

// Takes a view but returns a string that owns its text, so the result outlives the argument.
auto Game::EquipItem::GetPropertyShowName(std::basic_string_view<char>) const -> std::basic_string<char> {
    NOT_BUILT("GetPropertyShowName");
    return {};
}

// Not const, although it only returns a fresh map, so a const item can't call it.
auto Game::EquipItem::GetItemUIAttribute(bool) -> Engine::OrderedMap<std::basic_string<char>, Game::SkillDesc> {
    NOT_BUILT("GetItemUIAttribute");
    return {};
}

auto Game::EquipItem::GetItemUISubAttribute() -> std::vector<Game::SkillDesc> {
    NOT_BUILT("GetItemUISubAttribute");
    return {};
}

auto Game::EquipItem::GetItemUIDetalAttribute() const -> std::vector<Game::UIDetalAttribute> {
    NOT_BUILT("GetItemUIDetalAttribute");
    return {};
}

auto Game::EquipItem::GetItemMaxUIDetalAttribute() const -> std::vector<Game::UIDetalAttribute> {
    NOT_BUILT("GetItemMaxUIDetalAttribute");
    return {};
}

// Chosen by its two level arguments; the overload without any is the one above. Neither level is
// read, so equal and different levels give the same empty list.
auto Game::EquipItem::GetItemUIDetalAttribute(const Game::EquipLevelInfo&, const Game::EquipLevelInfo&) const
    -> std::vector<Game::UIDetalAttribute> {
    NOT_BUILT("GetItemUIDetalAttribute");
    return {};
}

auto Game::EquipItem::ApplyAllSkills() -> void { NOT_BUILT("ApplyAllSkills"); }

// The list is not indexed, so an empty one yields 0 just as a full one does.
auto Game::EquipItem::AtLevel(const std::vector<int>&) const -> int {
    NOT_BUILT("AtLevel");
    return {};
}

// Const covers the item only: the list is a plain reference and could still be written to.
auto Game::EquipItem::AddSkillDescription(std::vector<Game::SkillDesc>&, int, int) const -> void {
    NOT_BUILT("AddSkillDescription");
}

auto Game::EquipItem::AddSkillDescriptionBySkill(std::vector<Game::SkillDesc>&, int, int) const -> void {
    NOT_BUILT("AddSkillDescriptionBySkill");
}
