/*
 * Gives PlayerFightingData bodies that neither read their arguments nor change the player. Each
 * method names itself to NOT_BUILT, then falls back to an empty value if one is due; FeatureInfo
 * throws instead, as it returns a reference. The type is also registered, with a member
 * description that lists nothing.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/PlayerFightingData.h"

auto Game::PlayerFightingData::BindController(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("BindController");
}

auto Game::PlayerFightingData::UpdateDamageRate() -> void { NOT_BUILT("UpdateDamageRate"); }

auto Game::PlayerFightingData::SetSkillTeamInfo(const std::shared_ptr<Game::TeamFighting>&) -> void {
    NOT_BUILT("SetSkillTeamInfo");
}

auto Game::PlayerFightingData::EnterPlaying() -> void { NOT_BUILT("EnterPlaying"); }

auto Game::PlayerFightingData::LeavePlaying() -> void { NOT_BUILT("LeavePlaying"); }

auto Game::PlayerFightingData::ChangeWeapon(const std::shared_ptr<Game::WeaponItem>&) -> void {
    NOT_BUILT("ChangeWeapon");
}

// Both leading ints have the same type, so swapping them still compiles; check the order at the
// call.
auto Game::PlayerFightingData::AddOrRemoveOtherSkill(int, int, bool) -> void { NOT_BUILT("AddOrRemoveOtherSkill"); }

auto Game::PlayerFightingData::RoleLevel() const -> int {
    NOT_BUILT("RoleLevel");
    return {};
}

auto Game::PlayerFightingData::weaponChargeRatio() const -> float {
    NOT_BUILT("weaponChargeRatio");
    return {};
}

auto Game::PlayerFightingData::cardChargeRatio() const -> float {
    NOT_BUILT("cardChargeRatio");
    return {};
}

// Both elements are 0. The size of a std::array is part of its type, so size() is 2 and empty() is
// false even here; look at the elements, not the size.
auto Game::PlayerFightingData::weaponSkills() const -> std::array<int, 2> {
    NOT_BUILT("weaponSkills");
    return {};
}

auto Game::PlayerFightingData::StrName() const -> std::basic_string<char> {
    NOT_BUILT("StrName");
    return {};
}

auto Game::PlayerFightingData::character() const -> Engine::Ref<SchoolPlayerCharacter> {
    NOT_BUILT("character");
    return {};
}

// Zero makes this unusable as a divisor: CurrHp() / MaxHp() would be the integer division 0 / 0,
// which is undefined behaviour. Test for 0 before computing a ratio.
auto Game::PlayerFightingData::MaxHp() const -> int {
    NOT_BUILT("MaxHp");
    return {};
}

auto Game::PlayerFightingData::CurrHp() const -> int {
    NOT_BUILT("CurrHp");
    return {};
}

auto Game::PlayerFightingData::AddHPByPer(int) -> void { NOT_BUILT("AddHPByPer"); }

// CurrHp does not change: after AddHP(50) it still gives 0. AddHPByPer and Resurrection leave it
// alone too.
auto Game::PlayerFightingData::AddHP(int) -> void { NOT_BUILT("AddHP"); }

auto Game::PlayerFightingData::Resurrection(int) -> void { NOT_BUILT("Resurrection"); }

auto Game::PlayerFightingData::FeatureInfo()
    -> const Engine::OrderedMap<emEquipType, Engine::OrderedMap<std::basic_string<char>, std::basic_string<char>>>& {
    NOT_BUILT("FeatureInfo");
    // Returning empty braces through a const reference would leave the caller holding a destroyed
    // temporary, so this path throws and never hands out a reference.
    throw std::logic_error("Game::PlayerFightingData::FeatureInfo is not built");
}

auto Game::PlayerFightingData::RefreshFeature() -> void { NOT_BUILT("RefreshFeature"); }

auto Game::PlayerFightingData::RefreshBody() -> void { NOT_BUILT("RefreshBody"); }

auto Game::PlayerFightingData::AddItemFeatureInfo(const std::shared_ptr<Game::EquipItem>&) -> void {
    NOT_BUILT("AddItemFeatureInfo");
}

auto Game::PlayerFightingData::GetItemInfo(const Game::EquipItem&) const
    -> std::optional<Engine::OrderedMap<std::basic_string<char>, std::basic_string<char>>> {
    NOT_BUILT("GetItemInfo");
    // Empty braces make an optional with no value, not an optional holding an empty map. Callers
    // must test it before dereferencing.
    return {};
}

// The results would leave through the three int references, which are not written here. A variable
// holding 7 before the call still holds 7 after it, and an uninitialised one stays uninitialised,
// so set them first.
auto Game::PlayerFightingData::GetSuitInfo(int, int, int&, int&, int&) const -> void { NOT_BUILT("GetSuitInfo"); }

auto Game::PlayerFightingData::GirlBodyModelId(int, int) const -> int {
    NOT_BUILT("GirlBodyModelId");
    return {};
}

auto Game::PlayerFightingData::GirlHairModelId(int, int) const -> int {
    NOT_BUILT("GirlHairModelId");
    return {};
}

auto Game::PlayerFightingData::GirlCloakModelId(int, int) const -> int {
    NOT_BUILT("GirlCloakModelId");
    return {};
}

auto Game::PlayerFightingData::GetCardItemInfo(int, int) const -> std::shared_ptr<Game::CharacterCardItemBaseInfo> {
    NOT_BUILT("GetCardItemInfo");
    return {};
}

auto Game::PlayerFightingData::ControllerSlot() const -> int {
    NOT_BUILT("ControllerSlot");
    return {};
}

// The first argument selects an int field of the card item record, so one lookup can serve several
// kinds of model id. The string_view does not own its text, which has to stay alive during the
// call.
auto Game::PlayerFightingData::SuitModelId(int Game::CharacterCardItemBaseInfo::*, std::basic_string_view<char>, int,
                                           int) const -> int {
    NOT_BUILT("SuitModelId");
    return {};
}

auto Game::PlayerFightingData::WearSuit(int, int) -> bool {
    NOT_BUILT("WearSuit");
    return {};
}

auto Game::PlayerFightingData::SetFirstSocket(emEquipType, const std::string&) -> void { NOT_BUILT("SetFirstSocket"); }

// Accepts any Reader type but passes it no members, so a reader comes back exactly as it went in.
template <class Reader>
void Game::PlayerFightingData::DescribeMembers(Reader&) {}

// Placed after DescribeMembers so that the template body is already visible to whatever the macro
// expands to.
REGISTER(Game::PlayerFightingData)
