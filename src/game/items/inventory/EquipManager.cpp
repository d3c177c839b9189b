/*
 * Keeps the account's items and formations in step with the server's messages. Init empties the
 * inventory and sets the received formations aside, InitItem takes in the item list in portions,
 * and the two update handlers apply later changes. Apply sends a record by genre to an Add
 * function, where a count of 0 removes the item and any other count creates or updates it. Levels
 * and part values are also kept in small maps by guid, which the static getters at the end read.
 */
#include "game/items/inventory/EquipManager.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/EquipManagerLocal.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Player.h"

namespace Game {
using namespace Engine;
using gsproto::ItemInfo;
using Proto::NonNull;

namespace {
// Returns the item of the record's guid, made from its template if it is new; null if that gives no such item.
template <class Item>
std::shared_ptr<Item> FindOrCreate(OrderedMap<std::uint32_t, std::shared_ptr<Item>>& items, const ItemInfo& record) {
    // An item already owned is returned as the same object, so an update reaches everyone who
    // holds it. If no item can be made, nothing is stored under the guid.
    if (auto owned = items.Get(record.guid())) return owned;

    auto item = ItemMgr::CreateItemAs<Item>(record.genre(), record.detail(), record.particular(), record.level());
    if (item) items[record.guid()] = item;
    return item;
}
} // namespace

template <class Reader>
void EquipManager::DescribeMembers(Reader& d) {
    using Self = EquipManager;
    d.Property("Instance", &Self::Instance);
    MEMBERS(Self, Init, InitItem, OnUpdateItem, UpdateFormationNtf, DealLimitedItem, RefreshTemplates, GetLevel,
            GetBreakLevel, GetSyncRate, GetRefit, GetPartData)

    MEMBERS(Self, GetItem, GetCharacterCard, GetWeapon, GetOriginal, GetRune, GetItemByGDPL, GetCardCount,
            GetWeaponCount, GetRuneCount, GetItemCount, GetAllUniqueCardCount, NewItemList, GetAllCard, GetAllEquip,
            GetAllEquipByType, GetAllRunes, GetRuneListByDetail, GetAllItems, GetItemListByGenre,
            GetItemListByGenreDetail, GetItemListByGenreAndDetails, GetAllItemByShowType, GetAllITemByShowTypes,
            GetAllItemHasPrice, GetAllOriginal, GetOriginalByType, GetOtherOriginal, ForeachCard, ForeachEquip,
            GetDefaultWeapon, IsDefaultWeapon)
    d.Member("GetSomeTypeAllEquip", &Self::GetAllEquipByType);
    d.Member("GetUniqueCardCount", Overload<int(std::uint64_t)>(&Self::GetUniqueCardCount));
    d.Member("GetUniqueCardCount", Overload<int(Part, Part, Part, Part)>(&Self::GetUniqueCardCount));

    MEMBERS(Self, GetEquipSolution, CheckEquipSolutionExist, GetCardGroup, CheckInEquipSoulution, ClearEquipSoulution,
            IsEquipSolutionEqual, CopyEquipSolution, CopyEquipSolutionMercenary, GetSingleSolution, GetChickenSolution)

    MEMBERS(Self, GetByteArrayByGuid, GetByteArrayByGDPL, GetCharacterCardByByteArray, GetWeaponByByteArray, GetBytes)
    d.Member("GetProtoItemInfo", Overload<ItemInfo(const std::shared_ptr<WeaponItem>&)>(&Self::GetProtoItemInfo));
    d.Member("GetProtoItemInfo", Overload<ItemInfo(const std::shared_ptr<CharacterCard>&)>(&Self::GetProtoItemInfo));
}

REGISTER(EquipManager)

EquipManager& EquipManager::Instance() {
    static EquipManager instance;
    return instance;
}

// Assigning a fresh object resets the item counter as well; otherwise the count in InitItem would
// go on from the previous login.
void EquipManager::Init(const gsproto::PlayerNtf& player) {
    *this = {};
    // If an id occurs twice, try_emplace keeps the first formation.
    for (const auto& formation : NonNull(player.formationlist()))
        tmpFormationList.try_emplace(static_cast<int>(formation->id()), formation);

    EquipManagerLocal::Instance().FollowAccount();
}

void EquipManager::InitItem(const gsproto::ItemNtf& message) {
    // Counts the records received, including those that yield no item, because the sum is compared
    // with the announced total.
    InitItemNum += message.items_size();
    for (const auto& record : NonNull(message.items())) Apply(*record, /*notify=*/false);

    // The formations wait until the last portion is in: with a total of 250 and portions of 100,
    // 100 and 50, the sums are 100, 200 and 250, and the third message adds them. An account
    // without items passes at once with 0 on both sides.
    if (message.itemnum() == InitItemNum) {
        for (const auto& [id, formation] : tmpFormationList) AddEquipSolution(*formation);
        UpdateItemSolutionStatus();
    }
    // Runs after each portion, not just the last.
    DealLimitedItem();
}

void EquipManager::OnUpdateItem(std::uint16_t code, const gsproto::ItemUpdateNtf& message) {
    // A message with a code other than 0 is dropped whole.
    if (code != 0) return;

    // A screen that fails at one event must not cost the inventory the records behind it.
    for (const auto& record : NonNull(message.items()))
        Log::Guard("item update", [&] { Instance().Apply(*record, /*notify=*/true); });
}

void EquipManager::UpdateFormationNtf(std::uint16_t code, const gsproto::FormationInfoUpdateNtf& message) {
    // The info field is optional in the message, so it is checked before it is dereferenced.
    if (code != 0 || !message.info()) return;
    Instance().AddEquipSolution(*message.info());
    Instance().UpdateItemSolutionStatus();
}

void EquipManager::Apply(const ItemInfo& record, bool notify) {
    switch (record.genre()) {
    case ItemGenre::Card:
        AddCharacterCard(record, notify);
        break;
    case ItemGenre::Weapon:
        AddWeapon(record, notify);
        break;
    case ItemGenre::Part:
        AddOriginal(record, notify);
        break;
    default:
        // Runes arrive here along with the plain items; AddItem passes them on to AddRune.
        AddItem(record, notify);
    }
}

void EquipManager::AddCharacterCard(const ItemInfo& record, bool notify) {
    const Guid guid = record.guid();
    if (record.count() == 0) {
        // Comes before the erase, while the guid still leads to the card.
        ClearEquipSoulution(guid, ItemGenre::Card);
        _characterCards.erase(guid);
        RemoveKey(guid);
        RemoveSyncRefitKey(guid);
    } else {
        const auto card = FindOrCreate(_characterCards, record);
        // Leaves before the key maps and the event, so a record without a usable template has no
        // effect.
        if (!card) return;

        ++_characterUniqueCount[card->TemplateInfo()->TemplateId()];
        ItemRecords::ApplyToCard(record, *card);
        // The maps are filled from the card, so the record has to be applied to it first.
        SetKey(guid, card->Level(), card->BreakthroughLevel());
        SetSyncRefitKey(guid, card->SyncRate, card->RefitNum);
    }
    if (notify) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyCharacterCardChange);
}

void EquipManager::AddWeapon(const ItemInfo& record, bool notify) {
    if (record.count() == 0) {
        // As with cards, the formations let go of the weapon before it leaves the inventory.
        ClearEquipSoulution(record.guid(), ItemGenre::Weapon);
        _weapons.erase(record.guid());
        RemoveKey(record.guid());
    } else {
        const auto weapon = FindOrCreate(_weapons, record);
        if (!weapon) return;

        ItemRecords::ApplyToWeapon(record, *weapon);
        SetKey(record.guid(), weapon->Level(), weapon->BreakthroughLevel());
    }
    if (notify) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyEquipDataChange);
}

void EquipManager::AddOriginal(const ItemInfo& record, bool notify) {
    const Guid guid = record.guid();
    const auto known = _originals.Get(guid);
    // Remembered before the record is applied or the part erased, since the owner can't be read
    // afterwards. If a part moves from weapon 7 to weapon 9, line by line the code below refreshes
    // 9 as the new owner and then 7 as the former one.
    const Guid formerOwner = known ? known->OwnGuid : 0;

    if (record.count() == 0) {
        _originals.erase(guid);
        _part.erase(guid);
    } else {
        const auto part = FindOrCreate(_originals, record);
        // No refresh is missed by leaving here: a null part means the guid was unknown, so there
        // is no former owner.
        if (!part) return;

        ItemRecords::ApplyToPart(record, *part);
        // GetPartData hands out these four values by position, so their order is part of its
        // contract.
        _part[guid] = {part->Attack, part->CritRate, part->AttSpeed, part->Break};
        part->bSolution = OriginalItem::GetUsingState(guid);
        RefreshPartsOf(part->OwnGuid);
    }
    // Reached after a removal too, so the weapon drops its copy of the part.
    RefreshPartsOf(formerOwner);
    if (notify) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyOriginalDataChange);
}

// A weapon holds copies of its parts, whose records may come after its own.
void EquipManager::RefreshPartsOf(Guid weaponGuid) const {
    // An owner that is 0 or not in the inventory finds no weapon and is passed over.
    if (const auto weapon = _weapons.Get(weaponGuid)) weapon->RefreshParts();
}

void EquipManager::AddItem(const ItemInfo& record, bool notify) {
    if (record.genre() == ItemGenre::Rune) {
        AddRune(record, notify);
        return;
    }

    if (record.count() == 0) {
        // Plain items have no entry in the key maps and aren't cleared from formations, so erasing
        // them is enough.
        _items.erase(record.guid());
    } else {
        const auto item = FindOrCreate(_items, record);
        if (!item) return;

        ItemRecords::ApplyToPlainItem(record, *item);
    }
    if (notify) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyItemDataChange);
}

void EquipManager::AddRune(const ItemInfo& record, bool notify) {
    if (record.count() == 0) {
        ClearEquipSoulution(record.guid(), ItemGenre::Rune);
        _runes.erase(record.guid());
        RemoveKey(record.guid());
    } else {
        const auto rune = FindOrCreate(_runes, record);
        if (!rune) return;

        ItemRecords::ApplyToRune(record, *rune);
        // Runes share the key map with cards and weapons, and take their break level from a field
        // of their own.
        SetKey(record.guid(), rune->Level(), rune->breakLevel);
    }
    // Announced with the same event as a change to a plain item.
    if (notify) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyItemDataChange);
}

void EquipManager::DealLimitedItem() const {
    // Gathers the guids first and makes one script call after the loop, so a change to _items
    // during that call can't disturb the iteration. Nothing is erased here.
    std::vector<Guid> expired;
    for (const auto& [guid, item] : _items)
        if (item->IsLimit() && item->ExpiredDelete()) expired.push_back(guid);

    if (!expired.empty()) Game::Lua::Call("ItemLogic.DoUseLimitItem", expired);
}

void EquipManager::SetKey(Guid guid, int level, int breakLevel) { _key[guid] = {level, breakLevel}; }

void EquipManager::SetSyncRefitKey(Guid guid, int syncRate, int refits) { _syncRefitKey[guid] = {syncRate, refits}; }

void EquipManager::RemoveKey(Guid guid) { _key.erase(guid); }

void EquipManager::RemoveSyncRefitKey(Guid guid) { _syncRefitKey.erase(guid); }

// Reads the key map instead of the item, so one function serves cards, weapons and runes.
int EquipManager::GetLevel(Guid guid) { return Instance()._key.Get(guid).level; }

int EquipManager::GetBreakLevel(Guid guid) { return Instance()._key.Get(guid).breakLevel; }

// Entries in this map are made for cards alone.
int EquipManager::GetSyncRate(Guid guid) { return Instance()._syncRefitKey.Get(guid).syncRate; }

int EquipManager::GetRefit(Guid guid) { return Instance()._syncRefitKey.Get(guid).refits; }

std::optional<std::array<int, 4>> EquipManager::GetPartData(Guid guid) {
    // Find gives a pointer, which tells an unknown part from one whose values are all 0. The
    // values are returned as a copy and stay valid after the part is removed.
    const auto* values = Instance()._part.Find(guid);
    return values ? std::optional(*values) : std::nullopt;
}
} // namespace Game
