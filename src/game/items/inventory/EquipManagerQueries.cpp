/*
 * Finds, counts and lists what the player owns. Each kind of item has its own map by guid, and a
 * lookup searches just the map of its kind. The lists are made by running a map through a test,
 * with Fill replacing the list's content and Append adding to it; they hold the inventory's own
 * items, not copies. Only the listings of cards and weapons switch to the girl test's offer, while
 * lookups, counts and the Foreach methods stay with the inventory.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/EquipManagerLocal.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using ItemList = EquipManager::ItemList;

namespace {
// Any other value of `bUnUsed` lists fitted runes too.
constexpr int OnlyFreeRunes = 1;

// The default weapons are the templates 2-TYPE-2-2 of the first five weapon types.
constexpr int DefaultWeaponTypes = static_cast<int>(emWeaponType::TSL);
constexpr std::uint32_t DefaultParticular = 2;
constexpr std::uint32_t DefaultLevel = 2;

constexpr auto All = [](const BaseItem&) { return true; };

void Append(ItemList& list, const auto& items, auto test) {
    for (const auto& [key, item] : items)
        if (test(*item)) list.push_back(item);
}

// Replaces the list's content by the items that pass the test.
void Fill(ItemList& list, const auto& items, auto test) {
    list.clear();
    Append(list, items, test);
}

// Puts the expiry check in front of another test. The test is captured by value because the
// returned function outlives this call; what the test itself refers to need only last until Fill
// returns.
auto Unexpired(auto test) {
    return [test](const BaseItem& item) { return !item.IsLimit() && test(item); };
}

bool IsOfTemplate(const BaseItem& item, std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l) {
    return item.G() == g && item.D() == d && item.P() == p && item.L() == l;
}

bool IsListed(const RuneItem& rune, int bUnUsed) { return bUnUsed != OnlyFreeRunes || rune.weaponGuid == 0; }

// Also guards the array in GetDefaultWeapon, which is indexed by the type minus 1.
bool HasDefault(int weaponType) { return weaponType >= 1 && weaponType <= DefaultWeaponTypes; }

// A handler may change the inventory.
template <class Item>
void WalkCopy(const Engine::OrderedMap<std::uint32_t, std::shared_ptr<Item>> items, const auto& handler) {
    // The map was passed by value, so the walk goes over the items as they were at its start: one
    // that a handler removes is still visited, and one that it adds is not.
    for (const auto& [guid, item] : items) handler(item);
}
} // namespace

std::shared_ptr<BaseItem> EquipManager::GetItem(Guid guid) { return Instance()._items.Get(guid); }

std::shared_ptr<CharacterCard> EquipManager::GetCharacterCard(Guid guid) {
    return Instance()._characterCards.Get(guid);
}

std::shared_ptr<WeaponItem> EquipManager::GetWeapon(Guid guid) { return Instance()._weapons.Get(guid); }

std::shared_ptr<OriginalItem> EquipManager::GetOriginal(Guid guid) { return Instance()._originals.Get(guid); }

// Guid 0 stands for an empty rune slot and is never looked up.
std::shared_ptr<RuneItem> EquipManager::GetRune(Guid guid) const { return guid == 0 ? nullptr : _runes.Get(guid); }

std::shared_ptr<BaseItem> EquipManager::GetItemByGDPL(Part g, Part d, Part p, Part l) {
    for (const auto& [guid, item] : Instance()._items)
        if (IsOfTemplate(*item, g, d, p, l) && !item->IsLimit()) return item;
    return nullptr;
}

int EquipManager::GetCardCount() { return static_cast<int>(Instance()._characterCards.size()); }

int EquipManager::GetWeaponCount() { return static_cast<int>(Instance()._weapons.size()); }

int EquipManager::GetRuneCount() { return static_cast<int>(Instance()._runes.size()); }

// Cards and weapons count as one for each guid, other items by the size of their stack: two
// records of a card give 2, stacks of 30 and 5 give 35. Unlike the lists of plain items, the sum
// includes expired ones.
std::uint32_t EquipManager::GetItemCount(Part g, Part d, Part p, Part l) {
    const bool stacks = g != ItemGenre::Card && g != ItemGenre::Weapon;
    const auto sumOf = [&](const auto& items) {
        std::uint32_t sum = 0;
        for (const auto& [guid, item] : items)
            if (IsOfTemplate(*item, g, d, p, l)) sum += stacks ? item->Count() : 1;
        return sum;
    };

    switch (g) {
    case ItemGenre::Card:
        return sumOf(Instance()._characterCards);
    case ItemGenre::Weapon:
        return sumOf(Instance()._weapons);
    case ItemGenre::Rune:
        return sumOf(Instance()._runes);
    // Any other genre is sought among the plain items.
    default:
        return sumOf(Instance()._items);
    }
}

int EquipManager::GetAllUniqueCardCount() { return static_cast<int>(Instance()._characterUniqueCount.size()); }

int EquipManager::GetUniqueCardCount(std::uint64_t templateId) {
    return Instance()._characterUniqueCount.Get(templateId);
}

int EquipManager::GetUniqueCardCount(Part g, Part d, Part p, Part l) {
    return GetUniqueCardCount(ItemMgr::GetTemplateId(g, d, p, l));
}

void EquipManager::GetAllCard(ItemList& list) {
    // The offer has the same map type as the inventory, but its keys are places in the table's
    // cell and not guids. A level without an offer empties the list.
    if (EquipManagerLocal::Is_GirlTest())
        Fill(list, EquipManagerLocal::Instance().GetAllCardByLevel().value_or(Items<CharacterCard>()), All);
    else
        Fill(list, Instance()._characterCards, All);
}

void EquipManager::GetAllEquip(ItemList& list) {
    if (EquipManagerLocal::Is_GirlTest())
        Fill(list, EquipManagerLocal::Instance().GetAllWeaponByLevel().value_or(Items<WeaponItem>()), All);
    else
        Fill(list, Instance()._weapons, All);
}

void EquipManager::GetAllEquipByType(ItemList& list, int weaponType) {
    GetAllEquip(list);
    // The second part of a weapon's template id is its type. std::cmp_not_equal compares signed
    // with unsigned by value, so a type of -1 matches no weapon instead of turning into a huge
    // number.
    std::erase_if(list, [&](const auto& weapon) { return std::cmp_not_equal(weapon->D(), weaponType); });
}

void EquipManager::GetAllRunes(ItemList& list, int bUnUsed) {
    Fill(list, Instance()._runes, [&](const RuneItem& rune) { return IsListed(rune, bUnUsed); });
}

void EquipManager::GetRuneListByDetail(ItemList& list, int equipType, int bUnUsed) {
    Fill(list, Instance()._runes, [&](const RuneItem& rune) {
        // A rune's second template part is compared with `equipType`, by value as above, so a
        // negative type finds nothing.
        return (equipType == 0 || std::cmp_equal(rune.D(), equipType)) && IsListed(rune, bUnUsed);
    });
}

void EquipManager::GetAllItems(ItemList& list) { Fill(list, Instance()._items, Unexpired(All)); }

void EquipManager::GetItemListByGenre(ItemList& list, Part genre) {
    Fill(list, Instance()._items, Unexpired([&](const BaseItem& item) { return item.G() == genre; }));
}

void EquipManager::GetItemListByGenreDetail(ItemList& list, Part genre, Part detail) {
    GetItemListByGenreAndDetails(list, genre, {detail});
}

void EquipManager::GetItemListByGenreAndDetails(ItemList& list, Part genre, const std::vector<Part>& details) {
    const auto matches = [&](const BaseItem& item) {
        // An empty `details` matches nothing; it doesn't stand for all.
        return item.G() == genre && std::ranges::count(details, item.D());
    };
    Fill(list, Instance()._items, Unexpired(matches));
}

void EquipManager::GetAllItemByShowType(ItemList& list, int showType) { GetAllITemByShowTypes(list, {showType}); }

void EquipManager::GetAllITemByShowTypes(ItemList& list, const std::vector<int>& showTypes) {
    const auto matches = [&](const BaseItem& item) {
        return std::ranges::count(showTypes, item.TemplateInfo()->ShowType);
    };
    Fill(list, Instance()._items, Unexpired(matches));
}

void EquipManager::GetAllItemHasPrice(ItemList& list) {
    // A template with a price of 0 is not for sale and is left out.
    const auto hasPrice = [](const BaseItem& item) { return item.TemplateInfo()->SellingPrice > 0; };
    Fill(list, Instance()._items, Unexpired(hasPrice));
}

// The list isn't emptied first, unlike in the methods above. Calls can thus be joined in one list,
// but calling twice with the same list adds the parts twice.
void EquipManager::GetAllOriginal(ItemList& list) { Append(list, Instance()._originals, All); }

void EquipManager::GetOriginalByType(ItemList& list, int type) {
    Append(list, Instance()._originals, [&](const BaseItem& part) { return std::cmp_equal(part.D(), type); });
}

void EquipManager::GetOtherOriginal(ItemList& list, Guid guid) {
    const auto own = GetOriginal(guid);
    // For an unknown guid the list stays as it is.
    if (!own) return;
    Append(list, Instance()._originals,
           [&](const BaseItem& part) { return part.D() == own->D() && part.Guid != guid; });
}

void EquipManager::ForeachCard(const Engine::Callback<void(std::shared_ptr<CharacterCard>)>& handler) {
    WalkCopy(Instance()._characterCards, handler);
}

void EquipManager::ForeachEquip(const Engine::Callback<void(std::shared_ptr<WeaponItem>)>& handler) {
    WalkCopy(Instance()._weapons, handler);
}

std::shared_ptr<WeaponItem> EquipManager::GetDefaultWeapon(int weaponType) {
    // Kept between calls, one weapon for each type: type 1 is at index 0, type 5 at index 4.
    static std::array<std::shared_ptr<WeaponItem>, DefaultWeaponTypes> defaults;
    if (!HasDefault(weaponType)) return nullptr;

    auto& weapon = defaults[weaponType - 1];
    // A weapon is created on the first request for its type. If the template doesn't exist, the
    // entry stays null and the next call tries again.
    if (!weapon && ItemMgr::IsItemExist(ItemGenre::Weapon, weaponType, DefaultParticular, DefaultLevel))
        weapon = ItemMgr::CreateItemAs<WeaponItem>(ItemGenre::Weapon, weaponType, DefaultParticular, DefaultLevel);
    if (!weapon) return nullptr;

    const auto info = weapon->TemplateInfo();
    // Done on each call and not just at creation, because a caller may have raised the shared
    // weapon's levels or changed its skills.
    weapon->EnhanceLevel = 1;
    weapon->SetLevel(1);
    weapon->PassiveSkill.at(0) = info->PassiveSkill1;
    weapon->PassiveSkillLevel.at(0) = 1;
    // If the template has no second skill, that slot isn't reset. The skill arrays must have room
    // for the slots used, as `at` throws otherwise.
    if (info->PassiveSkill2 > 0) {
        weapon->PassiveSkill.at(1) = info->PassiveSkill2;
        weapon->PassiveSkillLevel.at(1) = 1;
    }
    return weapon;
}

// Goes by the template and not by the object, so a weapon of the player's own with the template
// 2-3-2-2 counts as well, while 2-3-2-1 doesn't.
bool EquipManager::IsDefaultWeapon(const std::shared_ptr<WeaponItem>& weapon) {
    return weapon && HasDefault(static_cast<int>(weapon->WeaponType())) &&
           IsOfTemplate(*weapon, ItemGenre::Weapon, weapon->D(), DefaultParticular, DefaultLevel);
}
} // namespace Game
