/*
 * Defines the members of CardGroup. Apart from the constructor, each one hands its name to
 * NOT_BUILT and then, if it returns something, gives back the default of its type. No body calls
 * another, so totals are not derived from their parts, and setters leave nothing behind for
 * getters to find. The defaults still agree with each other: counts are 0, lists are empty and
 * membership tests are false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/formations/CardGroup.h"

// Makes no NOT_BUILT call, unlike the rest, so groups can be created; the constructor of
// EquipSolution makes three of them. Both pointers are taken by value and dropped on return, so
// the group keeps neither the card nor the weapon alive.
Game::CardGroup::CardGroup(std::shared_ptr<Game::CharacterCard>, std::shared_ptr<Game::WeaponItem>) {}

auto Game::CardGroup::GetMainAttack() const -> int {
    NOT_BUILT("GetMainAttack");
    return {};
}

auto Game::CardGroup::GetDeputyAttack() const -> int {
    NOT_BUILT("GetDeputyAttack");
    return {};
}

auto Game::CardGroup::GetWeaponAttack() const -> int {
    NOT_BUILT("GetWeaponAttack");
    return {};
}

auto Game::CardGroup::GetRuneAttack() const -> int {
    NOT_BUILT("GetRuneAttack");
    return {};
}

// A fixed 0, not a sum: a change to GetMainAttack, GetDeputyAttack, GetWeaponAttack or
// GetRuneAttack does not reach this total by itself.
auto Game::CardGroup::GetTotalAttack() const -> int {
    NOT_BUILT("GetTotalAttack");
    return {};
}

auto Game::CardGroup::GetMainDefence() const -> int {
    NOT_BUILT("GetMainDefence");
    return {};
}

auto Game::CardGroup::GetDeputyDefence() const -> int {
    NOT_BUILT("GetDeputyDefence");
    return {};
}

auto Game::CardGroup::GetWeaponDefence() const -> int {
    NOT_BUILT("GetWeaponDefence");
    return {};
}

auto Game::CardGroup::GetRuneDefence() const -> int {
    NOT_BUILT("GetRuneDefence");
    return {};
}

// Stands apart from the four defence getters above in the same way, and must be changed along with
// them.
auto Game::CardGroup::GetTotalDefence() const -> int {
    NOT_BUILT("GetTotalDefence");
    return {};
}

auto Game::CardGroup::GetMainHp() const -> int {
    NOT_BUILT("GetMainHp");
    return {};
}

auto Game::CardGroup::GetDeputyHp() const -> int {
    NOT_BUILT("GetDeputyHp");
    return {};
}

auto Game::CardGroup::GetWeaponHp() const -> int {
    NOT_BUILT("GetWeaponHp");
    return {};
}

auto Game::CardGroup::GetRuneHp() const -> int {
    NOT_BUILT("GetRuneHp");
    return {};
}

auto Game::CardGroup::GetTotalHp() const -> int {
    NOT_BUILT("GetTotalHp");
    return {};
}

auto Game::CardGroup::GetMainShield() const -> int {
    NOT_BUILT("GetMainShield");
    return {};
}

auto Game::CardGroup::GetDeputyShield() const -> int {
    NOT_BUILT("GetDeputyShield");
    return {};
}

auto Game::CardGroup::GetWeaponShield() const -> int {
    NOT_BUILT("GetWeaponShield");
    return {};
}

auto Game::CardGroup::GetRuneShield() const -> int {
    NOT_BUILT("GetRuneShield");
    return {};
}

auto Game::CardGroup::GetTotalShield() const -> int {
    NOT_BUILT("GetTotalShield");
    return {};
}

auto Game::CardGroup::GetMoveSpeed() const -> int {
    NOT_BUILT("GetMoveSpeed");
    return {};
}

// The braces give 0.0f. The rates are float while the attack, defence, hp and shield getters
// return int, so mixing them in one sum turns it into float.
auto Game::CardGroup::GetGirlBreakRate() const -> float {
    NOT_BUILT("GetGirlBreakRate");
    return {};
}

auto Game::CardGroup::GetTotalCritRate() const -> float {
    NOT_BUILT("GetTotalCritRate");
    return {};
}

auto Game::CardGroup::GetTotalCritDamageRate() const -> float {
    NOT_BUILT("GetTotalCritDamageRate");
    return {};
}

auto Game::CardGroup::GetTotalHitRate() const -> float {
    NOT_BUILT("GetTotalHitRate");
    return {};
}

auto Game::CardGroup::GetTotalRestrainRate() const -> float {
    NOT_BUILT("GetTotalRestrainRate");
    return {};
}

auto Game::CardGroup::GetTotalRecoverRate() const -> float {
    NOT_BUILT("GetTotalRecoverRate");
    return {};
}

auto Game::CardGroup::GetTotalDodgeRate() const -> float {
    NOT_BUILT("GetTotalDodgeRate");
    return {};
}

// Null for every index, negative ones included, as no range is checked.
auto Game::CardGroup::GetDeputyCharacterCard(int) const -> std::shared_ptr<Game::CharacterCard> {
    NOT_BUILT("GetDeputyCharacterCard");
    return {};
}

// The overload without an index returns the whole list by value. It is empty, so looping over it
// is fine but reading element 0 is undefined behaviour.
auto Game::CardGroup::GetDeputyCharacterCard() const -> std::vector<std::shared_ptr<Game::CharacterCard>> {
    NOT_BUILT("GetDeputyCharacterCard");
    return {};
}

// The card comes by const reference and is not copied, so its owner count stays as it was.
auto Game::CardGroup::SetDeputyCharacterCard(int, const std::shared_ptr<Game::CharacterCard>&) -> void {
    NOT_BUILT("SetDeputyCharacterCard");
}

auto Game::CardGroup::RemoveFromDeputyCard(const std::shared_ptr<Game::CharacterCard>&) -> void {
    NOT_BUILT("RemoveFromDeputyCard");
}

auto Game::CardGroup::Covering(int) -> void { NOT_BUILT("Covering"); }

auto Game::CardGroup::RemoveAllDeputyCard() -> void { NOT_BUILT("RemoveAllDeputyCard"); }

// Gives 0 and not a negative number, so the result alone can't tell a first place from a card that
// isn't there. Ask IsInDeputyCards first, which returns false.
auto Game::CardGroup::GetDeputyIdx(const std::shared_ptr<Game::CharacterCard>&) const -> int {
    NOT_BUILT("GetDeputyIdx");
    return {};
}

auto Game::CardGroup::IsInDeputyCards(const std::shared_ptr<Game::CharacterCard>&) const -> bool {
    NOT_BUILT("IsInDeputyCards");
    return {};
}

auto Game::CardGroup::GirlIsInDeputyCards(int) const -> bool {
    NOT_BUILT("GirlIsInDeputyCards");
    return {};
}

auto Game::CardGroup::WeaponTypeIsInDeputyCards(int) const -> bool {
    NOT_BUILT("WeaponTypeIsInDeputyCards");
    return {};
}

auto Game::CardGroup::AttributeTypeIsInDeputyCards(emAttributeType) const -> bool {
    NOT_BUILT("AttributeTypeIsInDeputyCards");
    return {};
}

auto Game::CardGroup::ProTypeIsInDeputyCards(int) const -> bool {
    NOT_BUILT("ProTypeIsInDeputyCards");
    return {};
}

// 0 matches the size of the list from GetDeputyCharacterCard; keep the two in step.
auto Game::CardGroup::GetDeputyCardNum() const -> int {
    NOT_BUILT("GetDeputyCardNum");
    return {};
}

auto Game::CardGroup::GetRuneItem(int) const -> std::shared_ptr<Game::RuneItem> {
    NOT_BUILT("GetRuneItem");
    return {};
}

// Overloaded like GetDeputyCharacterCard: an index asks for one rune, no argument for a list that
// the caller owns.
auto Game::CardGroup::GetRuneItem() const -> std::vector<std::shared_ptr<Game::RuneItem>> {
    NOT_BUILT("GetRuneItem");
    return {};
}

auto Game::CardGroup::SetRuneItem(int, const std::shared_ptr<Game::RuneItem>&) -> void { NOT_BUILT("SetRuneItem"); }

auto Game::CardGroup::RemoveFromRune(const std::shared_ptr<Game::RuneItem>&) -> void { NOT_BUILT("RemoveFromRune"); }

auto Game::CardGroup::RemoveAllRune() -> void { NOT_BUILT("RemoveAllRune"); }

auto Game::CardGroup::GetRuneItemNum() const -> int {
    NOT_BUILT("GetRuneItemNum");
    return {};
}

auto Game::CardGroup::Clear() -> void { NOT_BUILT("Clear"); }

// Returns null and not the group passed in, so assigning the result to the caller's only pointer
// to that group would release it.
auto Game::CardGroup::Copy(std::shared_ptr<Game::CardGroup>) const -> std::shared_ptr<Game::CardGroup> {
    NOT_BUILT("Copy");
    return {};
}

// False for any pair, a group compared with itself included.
auto Game::CardGroup::IsEqual(const Game::CardGroup&) const -> bool {
    NOT_BUILT("IsEqual");
    return {};
}

auto Game::CardGroup::Contain(unsigned int) const -> bool {
    NOT_BUILT("Contain");
    return {};
}

// Not const, unlike GetMainCard, so it can't be called through a const CardGroup.
auto Game::CardGroup::GetWeapon(bool) -> std::shared_ptr<Game::WeaponItem> {
    NOT_BUILT("GetWeapon");
    return {};
}

auto Game::CardGroup::GetMainCard() const -> std::shared_ptr<Game::CharacterCard> {
    NOT_BUILT("GetMainCard");
    return {};
}

// Despite the name, the result is a whole CardGroup and not a card.
auto Game::CardGroup::GetInitCard() -> std::shared_ptr<Game::CardGroup> {
    NOT_BUILT("GetInitCard");
    return {};
}

// The dictionary is returned by value, so entries added to it by the caller don't reach the group.
auto Game::CardGroup::GetSubsidiarySkills() const -> SimpleDictionary<int, int> {
    NOT_BUILT("GetSubsidiarySkills");
    return {};
}
