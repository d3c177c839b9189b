/*
 * Keeps the data of two houses, the player's own and the one being visited, and answers queries
 * about their furniture, themes and areas. HouseInfo chooses between them by whose cafe is open,
 * while HouseOf chooses by a role id. A house is emptied and refilled rather than replaced; the
 * built-in pieces come from the settings and have to be put back after clearing. Most furniture
 * queries are a condition handed to Select, which scans all pieces of Items. A piece's Room says
 * where it stands, and each area also keeps its own list of guids, which Place2Area and
 * ResetAreaItems maintain.
 */
#include "features/cafe/data/NCafeDataController.h"
#include "engine/reflect/Register.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafeTheme.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/account/Player.h"
#include "game/maps/Map.h"
#include "protocol/gsproto/House.h"
#include <algorithm>

using namespace Engine;

namespace Game {
template <class Reader>
void NCafeDataController::DescribeMembers(Reader& d) {
    using CafeData = NCafeDataController;
    d.Constant("startGUID", startGUID);
    MEMBERS(NCafeDataController, ReqCustomerTime, VisitType, Hot, cafeRoleId)
    d.Property("RoleId", &CafeData::RoleId);
    // The properties with a second function can be written as well; the containers further down
    // have a getter alone.
    d.Property("CafeRoleId", &CafeData::CafeRoleId, &CafeData::SetCafeRoleId);
    d.Property("CafeLevel", &CafeData::CafeLevel, &CafeData::SetCafeLevel);
    d.Property("EntrustTime", &CafeData::EntrustTime, &CafeData::SetEntrustTime);
    d.Property("HouseInfo", &CafeData::HouseInfo);
    d.Property("Items", &CafeData::Items);
    d.Property("Themes", &CafeData::Themes);
    d.Property("Areas", &CafeData::Areas);
    d.Property("CoffeeItems", &CafeData::CoffeeItems);
    d.Property("CustomerQueue", &CafeData::CustomerQueue);
    d.Property("Seats", &CafeData::Seats);
    d.Property("GuestWeight", &CafeData::GuestWeight);

    MEMBERS(NCafeDataController, IsInSelfCafe, ClearPlayerHouseInfo, ClearOtherHouseInfo, InitFixedData,
            InitDefaultData, GetItem, AddItem, RemoveItem, GetTheme, RemoveTheme, TotalThemeCount, GetThemes,
            EmptyTheme, GetArea, AreaItemCount, GetAreaItems, Place2Area, ResetAreaItems, GetItems, GetPlacedItems,
            GetPlacedItemsJustCustom, GetItemsJustCustom, GetAllItems, GetAllItemsWithRestCheck, GetItemByTemplate,
            IsHaveNewItem, GetCustomItemCount, GetTopxItemsByType, GetTopxItemsByTypes, GetOutDoorItem, GetAreaScore,
            GetScore)
    d.Member("AllocGUID", Overload<Guid()>(&CafeData::AllocGUID));
    // Both versions share one name and differ in their argument, a list of types or a single type.
    // Overload spells out the signature, as the bare member pointer would be ambiguous.
    d.Member("GetItemsByType", Overload<ItemList(const Types&)>(&CafeData::GetItemsByType));
    d.Member("GetItemsByType", Overload<ItemList(int)>(&CafeData::GetItemsByType));
    // The described name differs from the method's: this one lets default pieces through too,
    // unlike GetItemsJustCustom above.
    d.Member("_GetItemsJustCustom", &CafeData::GetItemsCustomOrDefault);

    MEMBERS(NCafeDataController, ClearGuestQueue, AddGuest2Queue, GuestQueueCount, ForeachGuestQueue, GetGuestSeat,
            UpdateSeatGuest, DeleteSeat, ForeachSeat, GetSeatCount, GetEmptySeatCount, CalcAreaSeatCount,
            ClearGuestWight, AddGuestWight, ForeachGuestWeight, GetGuestWeight, ClearCoffeeItems, AddCoffeeItems,
            GetAllCoffeeItems, GetCoffeeCount, GetCoffee, ForeachCoffeeItem)

    MEMBERS(NCafeDataController, IsRestOpen, IsDormOpen, IsShopOpen, IsGirlMissionOpen, IsRandomMissionOpen,
            SetCafeComfort, GetCafeComfort, GetEntrustNum, GetEntrustLogs, GetEntrustTask, AddEntrustTask,
            CompleteEntrustTask, GetVisitedInfos, GetVisitedInfoList, GetVisitedInfo, AddRandomList, GetRandomList,
            GetCafeRoleName, OnUpdatePet, OnUpdatePetInfo, ClearAreaGirl, UpdateAreaGirl, IsGirlInArea, AreaGirlCount,
            ForeachAreaGirl, GetGirlinWhichArea)

    MEMBERS(NCafeDataController, UpdatePlayerHouseInfo, UpdateOtherHouseInfo, OnUpdateItem, OnUpdateRoom, OnUpdateTheme,
            ReqSaveArea, ReqSaveItems, ReqAddTheme, ReqDelTheme)
}

REGISTER(NCafeDataController)

namespace {
bool IsIn(const auto& list, const auto& value) { return std::ranges::find(list, value) != std::ranges::end(list); }

// Rooms and areas share their numbers, so the enum's value can be compared with Room directly.
bool StandsIn(const NCafeItem& item, NCafeAreaType area) { return item.Room == static_cast<std::uint32_t>(area); }

// Returns true if the furniture list of an area offers the piece: it is stored, stands there, or is of a kind that may
// be taken from other rooms.
bool IsOffered(const std::shared_ptr<NCafeItem>& item, const std::vector<int>& types, NCafeAreaType area) {
    if (!IsIn(types, item->Type()) || !NCafeManager::Utils->CanPlaceInArea(item, area)) return false;
    return item->Room == 0 || StandsIn(*item, area) || IsIn(NCafeManager::Settings->ItemBothSide(), item->Type());
}
} // namespace

// Both houses exist from the start and are only cleared later, so HouseInfo can dereference them
// and AllocGUID can tell them apart by address.
NCafeDataController::NCafeDataController()
    : playerHouseInfo(std::make_shared<NCafePlayerHouseInfo>()),
      otherHouseInfo(std::make_shared<NCafeOtherHouseInfo>()) {}

void NCafeDataController::OnInit() {
    MyGUID = startGUID;
    OtherGUID = startGUID;
    // Only the own house gets its built-in pieces here. The default ones come second, and as
    // AddBuiltIn replaces by guid, an id in both lists ends up as the default piece.
    InitFixedData(/*isSelf=*/true);
    InitDefaultData(/*isSelf=*/true);
}

void NCafeDataController::OnDestroy() {
    ClearPlayerHouseInfo();
    ClearOtherHouseInfo();
}

void NCafeDataController::OnLeave() {
    // Clearing now would empty the visited house and turn the role back to the player while the
    // next cafe is still loading.
    if (Map::loadingId() == NCafeManager::CafeMapId) return; // a visit leads from one cafe to another

    ClearOtherHouseInfo();
    SetCafeRoleId(RoleId());
}

// Everything tied to the role goes first, and OnInit comes last, because it puts the built-in
// pieces into the emptied house.
void NCafeDataController::ForgetRole() {
    ClearPlayerHouseInfo();
    playerHouseInfo->ClearSocial();
    playerHouseInfo->EntrustTime = 0;
    ClearOtherHouseInfo();
    NCafeManager::Pet->PetInfoDic.clear();
    // With 0, CafeRoleId takes the id of whoever is logged in when it is next called.
    cafeRoleId = 0;
    OnInit();
}

// Gives 0 while nobody is logged in.
std::uint64_t NCafeDataController::RoleId() { return Player::me ? Player::me->id : 0; }

std::uint64_t NCafeDataController::CafeRoleId() {
    // Filled in on first use. Before the login RoleId is 0 as well, so the next call simply tries
    // again.
    if (cafeRoleId == 0) cafeRoleId = RoleId();
    return cafeRoleId;
}

NCafeHouseInfo& NCafeDataController::HouseInfo() {
    if (IsInSelfCafe()) return *playerHouseInfo;
    return *otherHouseInfo;
}

// The own role is checked first, because CafeRoleId equals it while the own cafe is open. If the
// player is 5 and visits 77, then 5 gives the own house, 77 the other one, and 9 gives null, which
// callers have to expect.
NCafeHouseInfo* NCafeDataController::HouseOf(std::uint64_t roleId) {
    if (roleId == RoleId()) return playerHouseInfo.get();
    return roleId == CafeRoleId() ? otherHouseInfo.get() : nullptr;
}

NCafeDataController::Guid NCafeDataController::AllocGUID() { return AllocGUID(HouseInfo()); }

NCafeDataController::Guid NCafeDataController::AllocGUID(const House& house) {
    // Counts downwards from startGUID, which is itself the first guid handed out; the next is one
    // less. Each house has its own counter, and whatever isn't the player's house uses the other
    // one.
    return &house == playerHouseInfo.get() ? MyGUID-- : OtherGUID--;
}

void NCafeDataController::ClearPlayerHouseInfo() {
    playerHouseInfo->Clear();
    // Counting may start again only because the house was just emptied; otherwise guids still in
    // use would be handed out twice.
    MyGUID = startGUID;
}

void NCafeDataController::ClearOtherHouseInfo() {
    otherHouseInfo->Clear();
    OtherGUID = startGUID;
}

void NCafeDataController::InitFixedData(bool isSelf) {
    // The two houses are of different types, so one branch is cast to their common base to give
    // the conditional a single type.
    House& house = isSelf ? static_cast<House&>(*playerHouseInfo) : *otherHouseInfo;
    const auto& withoutRoom = NCafeManager::Settings->NoRoomItems();
    // Pieces listed as having no room are added all the same, but AddBuiltIn sets no room for
    // them.
    for (const std::uint32_t id : NCafeManager::Settings->SystemItems()) AddBuiltIn(house, id, !IsIn(withoutRoom, id));
}

void NCafeDataController::InitDefaultData(bool isSelf) {
    House& house = isSelf ? static_cast<House&>(*playerHouseInfo) : *otherHouseInfo;
    for (const std::uint32_t id : NCafeManager::Settings->DefaultItems()) AddBuiltIn(house, id, /*isInRoom=*/true);
}

void NCafeDataController::AddBuiltIn(House& house, std::uint32_t id, bool isInRoom) {
    const auto data = NCafeManager::Settings->ItemTemplate(id); // which logs a missing one
    if (!data) return;

    auto item = std::make_shared<NCafeItem>();
    // A built-in piece uses its template's id as its guid, so the one with id 58 is found by
    // GetItem(58). Adding it again replaces the earlier piece instead of doubling it.
    item->Guid = id;
    item->Template = data;
    item->Parent = data->Parent;
    // If the template allows several rooms, the first one listed counts.
    if (isInRoom && !data->DicPlace.empty()) item->Room = data->DicPlace.front();
    house.dicItems.insert_or_assign(id, item);
}

NCafeDataController::Item NCafeDataController::GetItem(Guid guid) { return Items().Get(guid); }

void NCafeDataController::AddItem(const Item& item) {
    // Null is ignored, and a piece with the same guid is replaced. The areas' lists aren't
    // touched; that is up to Place2Area.
    if (item) Items().insert_or_assign(item->Guid, item);
}

void NCafeDataController::RemoveItem(Guid guid) { Items().erase(guid); }

NCafeDataController::Theme NCafeDataController::GetTheme(Guid guid) { return Themes().Get(guid); }

void NCafeDataController::RemoveTheme(Guid guid) { Themes().erase(guid); }

int NCafeDataController::TotalThemeCount() { return static_cast<int>(Themes().size()); }

std::vector<NCafeDataController::Theme> NCafeDataController::GetThemes(NCafeAreaType area) {
    std::vector<Theme> fitting;
    for (const auto& [guid, theme] : Themes())
        if (IsIn(theme->CanPlaceArea, area)) fitting.push_back(theme);
    return fitting;
}

// A new theme on each call, which isn't entered into Themes.
NCafeDataController::Theme NCafeDataController::EmptyTheme() { return std::make_shared<NCafeTheme>(); }

// Null if the house has no such area, so callers check it.
NCafeDataController::Area NCafeDataController::GetArea(NCafeAreaType type) {
    return Areas().Get(static_cast<std::uint32_t>(type));
}

int NCafeDataController::AreaItemCount(NCafeAreaType type) {
    const Area area = GetArea(type);
    // Counts the area's own list of guids, whereas GetAreaItems goes by the Room of each piece.
    return area ? static_cast<int>(area->Items.size()) : 0;
}

// A parent of 0 puts the piece into storage, with Room 0. In that case areaType has to be the area
// that it leaves, since only that area's list is searched for its guid.
void NCafeDataController::Place2Area(const Item& item, Guid parent, NCafeAreaType areaType) {
    if (!item) return;
    const bool isPlaced = parent != 0;
    item->Parent = parent;
    item->Room = 0;
    if (isPlaced) {
        // A piece that fits a single room gets that room whatever was asked for: with DicPlace
        // holding just 2, an areaType of 1 still gives Room 2.
        const bool hasOnePlace = item->Template && item->Template->DicPlace.size() == 1;
        item->Room = hasOnePlace ? item->Template->DicPlace.front() : static_cast<int>(areaType);
    }

    const Area area = GetArea(areaType);
    // By now the piece itself is already updated; without the area only the list is left out.
    if (!area) return;
    if (isPlaced)
        area->Items.push_back(item->Guid);
    else if (const auto at = std::ranges::find(area->Items, item->Guid); at != area->Items.end())
        area->Items.erase(at);
}

// Writes saved copies back into the living pieces, matched by guid, so that pointers held
// elsewhere stay valid. Null copies and pieces that no longer exist are skipped.
void NCafeDataController::ResetAreaItems(NCafeAreaType type, const ItemList& items) {
    const Area area = GetArea(type);
    if (!area) return;

    std::vector<Guid> own; // the copies may be those of the whole house
    for (const Item& copy : items) {
        const Item item = copy ? GetItem(copy->Guid) : nullptr;
        if (!item) continue;
        // Kept across the copy, so that the reset neither revives nor loses the mark of a new
        // piece.
        const bool isNew = item->IsNew;
        item->Copy(*copy);
        item->IsNew = isNew;
        // Tested after copying, so the restored Room decides and not the one before the reset.
        if (StandsIn(*item, type)) own.push_back(item->Guid);
    }
    area->Items = std::move(own);
}

// Runs through all pieces in the order of Items and returns pointers to the living ones, so a
// change made through the result changes the house.
template <class Test>
NCafeDataController::ItemList NCafeDataController::Select(Test test) {
    ItemList selected;
    for (const auto& [guid, item] : Items())
        if (test(item)) selected.push_back(item);
    return selected;
}

NCafeDataController::ItemList NCafeDataController::GetAreaItems(NCafeAreaType type) {
    return Select([&](const Item& item) { return StandsIn(*item, type); });
}

// Asks whether a piece may be placed in the area, not whether it stands there; GetPlacedItems asks
// the latter.
NCafeDataController::ItemList NCafeDataController::GetItems(const Types& types, NCafeAreaType area) {
    return Select(
        [&](const Item& item) { return IsIn(types, item->Type()) && NCafeManager::Utils->CanPlaceInArea(item, area); });
}

NCafeDataController::ItemList NCafeDataController::GetItemsByType(const Types& types) {
    return Select([&](const Item& item) { return IsIn(types, item->Type()); });
}

NCafeDataController::ItemList NCafeDataController::GetItemsByType(int type) {
    return Select([&](const Item& item) { return item->Type() == type; });
}

NCafeDataController::ItemList NCafeDataController::GetPlacedItems(const Types& types, NCafeAreaType area) {
    return Select([&](const Item& item) { return IsIn(types, item->Type()) && StandsIn(*item, area); });
}

NCafeDataController::ItemList NCafeDataController::GetPlacedItemsJustCustom(const Types& types, NCafeAreaType area) {
    return Select([&](const Item& item) {
        return IsIn(types, item->Type()) && StandsIn(*item, area) && NCafeManager::Utils->IsCustomItem(item);
    });
}

NCafeDataController::ItemList NCafeDataController::GetItemsJustCustom(const Types& types, NCafeAreaType area) {
    return Select(
        [&](const Item& item) { return NCafeManager::Utils->IsCustomItem(item) && IsOffered(item, types, area); });
}

NCafeDataController::ItemList NCafeDataController::GetItemsCustomOrDefault(const Types& types, NCafeAreaType area) {
    const auto& utils = NCafeManager::Utils;
    return Select([&](const Item& item) {
        return (utils->IsCustomItem(item) || utils->IsDefaultItem(item)) && IsOffered(item, types, area);
    });
}

void NCafeDataController::GetAllItems(ItemList& ret) {
    // Replaces whatever ret held. Room 0 means stored, so only placed pieces are returned.
    ret = Select([](const Item& item) { return item->Room != 0 && NCafeManager::Utils->IsCustomItem(item); });
}

void NCafeDataController::GetAllItemsWithRestCheck(ItemList& ret) {
    GetAllItems(ret);
    if (IsRestOpen()) return;
    // While the rest area is closed, the pieces standing in it are left out.
    std::erase_if(ret, [](const Item& item) { return StandsIn(*item, NCafeAreaType::Rest); });
}

NCafeDataController::ItemList NCafeDataController::GetItemByTemplate(std::uint32_t templateid, bool onlyOne) {
    ItemList found;
    for (const auto& [guid, item] : Items()) {
        if (item->Id() != templateid) continue;
        found.push_back(item);
        // Ends at the first match, so which of several equal pieces is returned depends on the
        // order of Items.
        if (onlyOne) break;
    }
    return found;
}

bool NCafeDataController::IsHaveNewItem(const Types& types, NCafeAreaType area) {
    // Looks only at what GetItemsJustCustom would offer, so a new piece standing in a room it
    // can't be taken from doesn't count.
    return std::ranges::any_of(GetItemsJustCustom(types, area), [](const Item& item) { return item->IsNew; });
}

int NCafeDataController::GetCustomItemCount() {
    return static_cast<int>(Select([](const Item& item) { return NCafeManager::Utils->IsCustomItem(item); }).size());
}

NCafeDataController::ItemList NCafeDataController::Best(ItemList items, int x) {
    // Higher scores come first, then higher ids; the stable sort keeps full ties in the order
    // found. Ids 1, 4 and 2 with scores 5, 8 and 8 give 4 and 2 for an x of 2. Each piece needs a
    // template here, as it is read without a check.
    std::ranges::stable_sort(items, [](const Item& a, const Item& b) {
        if (a->Template->AddScore != b->Template->AddScore) return a->Template->AddScore > b->Template->AddScore;
        return a->Id() > b->Id();
    });
    if (static_cast<int>(items.size()) > x) items.resize(x);
    return items;
}

NCafeDataController::ItemList NCafeDataController::GetTopxItemsByType(int type, int x) {
    return GetTopxItemsByTypes({type}, x);
}

NCafeDataController::ItemList NCafeDataController::GetTopxItemsByTypes(const Types& types, int x) {
    // Also protects Best, where a negative x would turn into a huge size in resize.
    if (x <= 0) return {};
    ItemList all;
    for (const int type : types) { // a type that is listed twice counts twice
        for (const Item& item : GetItemsByType(type))
            if (NCafeManager::Utils->IsCustomItem(item)) all.push_back(item);
    }
    return Best(std::move(all), x);
}

// The first outdoor piece that is active in the scene wins. If none is, the piece with the fixed
// guid is returned, which is null if the house lacks it.
NCafeDataController::Item NCafeDataController::GetOutDoorItem() {
    constexpr Guid DefaultOutDoorGuid = 72;
    for (const Item& item : GetItemsByType(NCafeManager::Settings->OutDoorScene()))
        if (NCafeManager::Utils->IsInSceneAndActive(item)) return item;
    return GetItem(DefaultOutDoorGuid);
}

int NCafeDataController::GetAreaScore(NCafeAreaType type) {
    int score = 0;
    for (const Item& item : GetAreaItems(type))
        if (item->Template) score += item->Template->AddScore;
    return score;
}

int NCafeDataController::GetScore() {
    // The rest area counts only once it is open: with 100 in the cafe and 40 there, the score is
    // 100 before and 140 after. The dorm isn't included.
    return GetAreaScore(NCafeAreaType::Cafe) + (IsRestOpen() ? GetAreaScore(NCafeAreaType::Rest) : 0);
}
} // namespace Game
