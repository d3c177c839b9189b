/*
 * Each ItemMgr member defined here hands its own name to NOT_BUILT and reads none of its
 * arguments, which is why the parameters have no names. Where a value is due, the empty braces
 * then make the default of the return type: a null pointer, 0 or false. Lookups therefore give the
 * same answer for every key, and nothing passed in is stored or changed. getItemConfig is the
 * exception, since it ends in a throw.
 */
#include "config/records/Items.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/catalogue/ItemMgr.h"

auto Game::ItemMgr::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::ItemMgr::InitCsvFiles() -> void { NOT_BUILT("InitCsvFiles"); }

auto Game::ItemMgr::InitItems() -> void { NOT_BUILT("InitItems"); }

auto Game::ItemMgr::RuneSkillInfoInit() -> void { NOT_BUILT("RuneSkillInfoInit"); }

// The string view does not own its text and the list is only lent, so a body that keeps either
// past the call must copy it.
auto Game::ItemMgr::AddItemTemplates(const std::vector<std::shared_ptr<Game::ItemBaseInfo>>&,
                                     std::basic_string_view<char>) -> void {
    NOT_BUILT("AddItemTemplates");
}

// Takes the same argument types as AddItemTemplates, so a mix-up of the two compiles without a
// word.
auto Game::ItemMgr::RefreashItems(const std::vector<std::shared_ptr<Game::ItemBaseInfo>>&, std::basic_string_view<char>)
    -> void {
    NOT_BUILT("RefreashItems");
}

auto Game::ItemMgr::RemoveTemplate(unsigned int, unsigned int, unsigned int, unsigned int) -> void {
    NOT_BUILT("RemoveTemplate");
}

// The number of arguments picks the overload: GetItemInfo(5) converts the int to unsigned long and
// lands here. That type has 64 bits on 64-bit Linux but 32 on Windows, so a wider key would be cut
// there.
auto Game::ItemMgr::GetItemInfo(unsigned long) -> std::shared_ptr<Game::ItemBaseInfo> {
    NOT_BUILT("GetItemInfo");
    return {};
}

// All four parts are unsigned int, so the compiler can't catch swapped ones, and a -1 arrives as
// 4294967295.
auto Game::ItemMgr::GetItemInfo(unsigned int, unsigned int, unsigned int, unsigned int)
    -> std::shared_ptr<Game::ItemBaseInfo> {
    NOT_BUILT("GetItemInfo");
    return {};
}

// The braces give false for any four numbers, in step with the null that GetItemInfo returns for
// the same four.
auto Game::ItemMgr::IsItemExist(unsigned int, unsigned int, unsigned int, unsigned int) -> bool {
    NOT_BUILT("IsItemExist");
    return {};
}

auto Game::ItemMgr::GetEquipBaseInfo(unsigned int, unsigned int, unsigned int, unsigned int)
    -> std::shared_ptr<Game::EquipItemBaseInfo> {
    NOT_BUILT("GetEquipBaseInfo");
    return {};
}

// Returns a reference, and empty braces can't be bound to a non-const one, so the body has to end
// in a throw. A caller gets std::logic_error here and not an empty map.
auto Game::ItemMgr::getItemConfig() -> Engine::OrderedMap<unsigned long, std::shared_ptr<Game::ItemBaseInfo>>& {
    NOT_BUILT("getItemConfig");
    throw std::logic_error("Game::ItemMgr::getItemConfig is not built");
}

// The callback is never invoked, so a count or a flag that the caller sets inside it keeps its
// starting value.
auto Game::ItemMgr::ForeachGrilCardBaseInfo(
    int, const Engine::Callback<void(std::shared_ptr<Game::CharacterCardItemBaseInfo>)>&) -> void {
    NOT_BUILT("ForeachGrilCardBaseInfo");
}

// The result travels through the first argument. The list is neither cleared nor filled, so a
// reused vector still holds its old entries afterwards.
auto Game::ItemMgr::GetItemTmpListByGenre(std::vector<std::shared_ptr<Game::ItemBaseInfo>>&, unsigned int) -> void {
    NOT_BUILT("GetItemTmpListByGenre");
}

auto Game::ItemMgr::FindCharacterCardByGirlModel(int, int) -> std::shared_ptr<Game::CharacterCardItemBaseInfo> {
    NOT_BUILT("FindCharacterCardByGirlModel");
    return {};
}

auto Game::ItemMgr::FindCharacterCardByGDPL(int, int, int, int) -> std::shared_ptr<Game::CharacterCardItemBaseInfo> {
    NOT_BUILT("FindCharacterCardByGDPL");
    return {};
}

auto Game::ItemMgr::GetCharacterCardCollectCardCount() -> int {
    NOT_BUILT("GetCharacterCardCollectCardCount");
    return {};
}

auto Game::ItemMgr::GetItemBaseInfoByNCafeItemId(int) -> std::shared_ptr<Game::ItemBaseInfo> {
    NOT_BUILT("GetItemBaseInfoByNCafeItemId");
    return {};
}

auto Game::ItemMgr::GetExpInfo(int) -> std::shared_ptr<Game::ItemExpInfo> {
    NOT_BUILT("GetExpInfo");
    return {};
}

// 0 comes back for every pair of arguments, so test it before dividing by it.
auto Game::ItemMgr::GetItemExp(int, int) -> int {
    NOT_BUILT("GetItemExp");
    return {};
}

auto Game::ItemMgr::GetItemSumExp(int, int) -> int {
    NOT_BUILT("GetItemSumExp");
    return {};
}

// With 0 as the top level, a loop from 1 up to it runs no pass at all.
auto Game::ItemMgr::GetItemExpMaxLevel(int) -> int {
    NOT_BUILT("GetItemExpMaxLevel");
    return {};
}

auto Game::ItemMgr::GetItemRarityExpInfo(int) -> std::shared_ptr<Game::ItemRarityExpInfo> {
    NOT_BUILT("GetItemRarityExpInfo");
    return {};
}

auto Game::ItemMgr::GetItemRarityExp(int, int) -> int {
    NOT_BUILT("GetItemRarityExp");
    return {};
}

auto Game::ItemMgr::GetCardBreakEffect(int) -> std::shared_ptr<Game::CardBreakEffect> {
    NOT_BUILT("GetCardBreakEffect");
    return {};
}

auto Game::ItemMgr::GetCardBreakEffectByType(int, int, int) -> int {
    NOT_BUILT("GetCardBreakEffectByType");
    return {};
}

// Shares its record type with GetCardBreakEffect, so a change to CardBreakEffect reaches both
// cards and runes.
auto Game::ItemMgr::GetRuneBreakEffect(int) -> std::shared_ptr<Game::CardBreakEffect> {
    NOT_BUILT("GetRuneBreakEffect");
    return {};
}

auto Game::ItemMgr::GetRuneBreakEffectByType(int, int, int) -> int {
    NOT_BUILT("GetRuneBreakEffectByType");
    return {};
}

auto Game::ItemMgr::GetAffix(int) -> std::shared_ptr<Game::WeaponPartsAffix> {
    NOT_BUILT("GetAffix");
    return {};
}

auto Game::ItemMgr::GetRuneSuitInfo(int) -> std::shared_ptr<Game::RuneSuitInfo> {
    NOT_BUILT("GetRuneSuitInfo");
    return {};
}

auto Game::ItemMgr::GetRuneSkillInfo(int, int) -> std::shared_ptr<Game::RuneSkillInfo> {
    NOT_BUILT("GetRuneSkillInfo");
    return {};
}

auto Game::ItemMgr::GetCardRefitInfo(unsigned int, unsigned int, unsigned int, unsigned int)
    -> std::shared_ptr<Game::CardRefit> {
    NOT_BUILT("GetCardRefitInfo");
    return {};
}

auto Game::ItemMgr::AddItemEnchant(std::map<int, int>&, int, int) -> void { NOT_BUILT("AddItemEnchant"); }

auto Game::ItemMgr::AddEnchantKey(std::vector<int>&, int) -> void { NOT_BUILT("AddEnchantKey"); }

// The attributes come by pointer here but by reference in ModifyAttrib. The pointer is not read,
// so even null passes through unnoticed.
auto Game::ItemMgr::AddSkillEquipAttribute(Game::EquipAttribute*, int, int, const std::map<int, int>&) -> void {
    NOT_BUILT("AddSkillEquipAttribute");
}

auto Game::ItemMgr::ModifyAttrib(Game::EquipAttribute&, const Game::KMagicAttrib&) -> void {
    NOT_BUILT("ModifyAttrib");
}

// As with GetItemInfo, one argument selects this overload and four select the other. Both give
// null, so check the result before use.
auto Game::ItemMgr::CreateItem(unsigned long) -> std::shared_ptr<Game::BaseItem> {
    NOT_BUILT("CreateItem");
    return {};
}

auto Game::ItemMgr::CreateItem(unsigned int, unsigned int, unsigned int, unsigned int)
    -> std::shared_ptr<Game::BaseItem> {
    NOT_BUILT("CreateItem");
    return {};
}

// Returned by value, so the caller owns the result and can change it without touching the manager.
auto Game::ItemMgr::GetEquipAttribute(unsigned int, unsigned int, unsigned int, unsigned int,
                                      const Game::EquipLevelInfo&) -> Game::EquipAttribute {
    NOT_BUILT("GetEquipAttribute");
    return {};
}
