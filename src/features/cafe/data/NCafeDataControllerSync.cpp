// Taking houses over from the server, and saving the own one.
#include "core/Logger.h"
#include "core/Lua.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafeTheme.h"
#include "features/cafe/net/NCafeNetController.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/config/records/Cafe.h"
#include "protocol/gsproto/House.h"

namespace Game {
using CafeData = NCafeDataController;

// Turns the server's messages into the house's pieces, rooms, themes and customers, and the
// player's changes into save requests. Both kinds of house pass their furniture through
// UpdateItems(), which also makes companion pieces and puts replaced default ones away. Several
// helpers write to whichever house is shown, so the role id has to be set before they run. Saving
// goes the other way: RecordOf() describes a piece, NCafeNetController sends it, and ConfirmSave()
// hands the stored records back to the pieces.
void CafeData::UpdatePlayerHouseInfo(const gsproto::GetHouseInfoRsp& rsp) {
    // The pieces of a scene that is shown stay, since its objects belong to them.
    const bool isShown = NCafeManager::Inited() && NCafeManager::Ins->IsEntered() && IsInSelfCafe();
    // Must follow the test above, which asks about the house shown until now, and precede the
    // calls below, which reach their lists through the shown house.
    SetCafeRoleId(rsp.roleid());
    if (!isShown) {
        Items().clear();
        OnInit();
    }

    const auto& house = rsp.houseInfo();
    // UpdateItems() adds and updates but removes nothing, so in a shown scene a piece that the
    // answer lacks stays.
    if (house) UpdateItems(*playerHouseInfo, isShown ? WithoutEdited(house->furnitureList()) : house->furnitureList());
    // Rooms, themes and pets are replaced as a whole, even in a shown scene; without a house in
    // the answer they stay empty.
    Areas().clear();
    Themes().clear();
    NCafeManager::Pet->PetInfoDic.clear();
    if (house) {
        for (const auto& room : house->roomList()) OnUpdateRoom(room);
        for (const auto& theme : house->themeList()) OnUpdateTheme(theme);
        for (const auto& pet : house->petList()) OnUpdatePet(pet);
    }
    if (rsp.visitinfo()) ApplyVisits(*rsp.visitinfo());
}

// What the player has moved, and not saved yet, stays where she sees it.
std::vector<std::shared_ptr<gsproto::furniture>>
CafeData::WithoutEdited(std::vector<std::shared_ptr<gsproto::furniture>> list) {
    // The test has an effect of its own: an edited piece gets the record through Confirm() and its
    // record leaves the list, so UpdateItem() does not touch that piece. Null records stay in, as
    // UpdateItems() skips them.
    std::erase_if(list, [this](const auto& record) {
        const Item item = record ? Items().Get(record->objId()) : nullptr;
        if (!item || !item->IsChanged()) return false;
        item->Confirm(*record);
        return true;
    });
    return list;
}

void CafeData::ApplyVisits(const gsproto::VisitedData& visits) {
    playerHouseInfo->AddVisitedInfos(visits.visitedlist());
    playerHouseInfo->AddEntrustTasks(visits.tasklist());
    playerHouseInfo->AddEntrustLogs(visits.entrustlog());
    playerHouseInfo->EntrustNum = visits.entrustnum();
    // Unlike the lines above, this writes to the shown house and so relies on the role id set by
    // UpdatePlayerHouseInfo().
    SetEntrustTime(visits.entrusttime());
}

void CafeData::UpdateOtherHouseInfo(const gsproto::OtherHouseInfoRsp& rsp) {
    otherHouseInfo->Clear();
    SetCafeRoleId(rsp.roleid());
    otherHouseInfo->EntrustTime = rsp.entrusttime();
    otherHouseInfo->CafeRoleName = rsp.rolename();
    // The built-in pieces come before the server's furniture, because UpdateItem() has to find
    // them by guid and RecoverDefaultItem() can put away only what is there.
    InitFixedData(/*isSelf=*/false);
    InitDefaultData(/*isSelf=*/false);

    if (const auto& house = rsp.houseinfo()) {
        for (const auto& room : house->roomList()) OnUpdateRoom(room);
        UpdateItems(*otherHouseInfo, house->furnitureList());
        for (const auto& theme : house->themeList()) OnUpdateTheme(theme);
    }
    // Comes last: a new seat needs its table among the pieces, and a girl can be put only into a
    // room that exists.
    if (rsp.cafeinfo()) ApplyCafe(*rsp.cafeinfo());
}

void CafeData::ApplyCafe(const gsproto::CafePb& cafe) {
    // A field that the message does not carry leaves the present value as it is.
    if (cafe.has_basetime()) ReqCustomerTime = cafe.basetime();
    if (cafe.has_level()) SetCafeLevel(static_cast<int>(cafe.level()));

    for (const auto& seat : cafe.seatlist()) {
        if (!seat) continue;
        const bool isTaken = seat->customeridx() != 0;
        // Free seats are handed over too, so that they exist and GetEmptySeatCount() can count
        // them.
        if (isTaken)
            UpdateSeatGuest(seat->position(), seat->customeridx(), seat->customertype(), seat->coffeetype(),
                            seat->starttime(), /*coffeeTime=*/0);
        else
            UpdateSeatGuest(seat->position(), /*customer=*/0, 0, 0, 0, 0);
    }

    // Cleared first because AddGuest2Queue() only appends; the coffee below is handled likewise.
    ClearGuestQueue();
    for (const auto& guest : cafe.customerqueue())
        if (guest) AddGuest2Queue(guest->customertype(), guest->customeridx(), guest->starttime());

    ClearCoffeeItems();
    for (const auto& coffee : cafe.coffeelist()) {
        if (!coffee) continue;
        const int seconds = Lua::Call<int>("CoffeeCommon.GetCoffeeTime", coffee->coffeetype());
        AddCoffeeItems(coffee->coffeetype(), coffee->count(), seconds);
    }

    constexpr NCafeAreaType Rooms[] = {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm};
    // The message names no rooms: its first entry is for the cafe, the second for the rest room,
    // the third for the dorm. Missing entries leave a room as it is, and surplus ones are ignored.
    for (std::size_t room = 0; room < std::min(std::size(Rooms), cafe.roomgirlslist().size()); ++room) {
        const auto& girls = cafe.roomgirlslist()[room];
        if (!girls) continue;
        for (int i = 0; i < girls->girls_size(); ++i) {
            // The models are a parallel list that may be shorter: with three girls and two models,
            // the third girl gets model 0.
            const std::uint32_t model = i < girls->modelid_size() ? girls->modelid(i) : 0;
            UpdateAreaGirl(Rooms[room], static_cast<int>(girls->girls(i)), model);
        }
    }

    if (cafe.has_hot()) Hot = static_cast<int>(cafe.hot());
    // Sends the event for changed house data, so it stands at the end, where scripts find the rest
    // applied.
    if (cafe.has_comfort()) SetCafeComfort(static_cast<int>(cafe.comfort()));
}

void CafeData::OnUpdateItem(const std::shared_ptr<gsproto::furniture>& data) { UpdateItems(HouseInfo(), {data}); }

void CafeData::UpdateItems(House& house, const std::vector<std::shared_ptr<gsproto::furniture>>& list) {
    TemplateIds held;
    for (const auto& [guid, item] : house.dicItems)
        if (!item->ForYuLan) held.insert(item->Id());
    // Collects the ids of the whole message before any piece is made. If piece 10 brings along 11
    // and the message lists 10 and then 11, handling 10 would otherwise create a second 11.
    for (const auto& data : list)
        if (data) held.insert(data->templateId());
    for (const auto& data : list)
        if (data) UpdateItem(house, *data, held);
}

void CafeData::UpdateItem(House& house, const gsproto::furniture& data, TemplateIds& held) {
    const std::uint32_t id = data.templateId();
    // Checked before an item is made, since AddCompanions() reads the template without a test.
    if (!NCafeManager::Settings->HasItemTemplate(id)) {
        Logger::Info("NCafe: cannot find item template, id {0} from net", id);
        return;
    }

    Item item = house.dicItems.Get(data.objId());
    const bool isBuiltIn = item && item->Guid == item->Id();
    // A built-in piece has its template id as its guid. A record with guid 500 but template 720
    // must not turn the built-in piece 500 into something else, so it is dropped.
    if (isBuiltIn && id != item->Id()) {
        Logger::Info("NCafe: item {0} from net has the guid of a built-in one", id);
        return;
    }

    if (item) {
        // Updated in place, so pointers to the piece stay valid. Companions are made only when a
        // piece is new.
        item->UpdateInfo(data);
    } else {
        item = std::make_shared<NCafeItem>(data);
        house.dicItems.insert_or_assign(item->Guid, item);
        AddCompanions(house, *item, held);
    }
    RecoverDefaultItem(house, *item);
}

// Makes the pieces that come along with a new one, unless the house has them.
void CafeData::AddCompanions(House& house, const NCafeItem& item, TemplateIds& held) {
    for (const int id : item.Template->AddObjs) {
        if (held.contains(id)) continue;
        const auto data = NCafeManager::Settings->ItemTemplate(id); // which logs a missing one
        if (!data) continue;

        auto companion = std::make_shared<NCafeItem>();
        companion->Guid = AllocGUID(house);
        companion->Template = data;
        house.dicItems.insert_or_assign(companion->Guid, companion);
        // Keeps a later piece of the same message from making this companion again.
        held.insert(id);
    }
}

// A placed piece replaces the default one of its kind, and those of its companions' kinds. A default piece has its kind
// as its guid.
void CafeData::RecoverDefaultItem(House& house, const NCafeItem& item) {
    // A piece without a parent lies in the store and replaces nothing.
    if (item.Parent == 0) return;
    const auto putAway = [&](int type) {
        const Item other = NCafeManager::Utils->IsCustomItemId(type) ? nullptr : house.dicItems.Get(type);
        // A placed default piece finds itself here and must not be put away.
        if (!other || other.get() == &item) return false;
        other->Parent = 0;
        other->Room = 0;
        return true;
    };

    // The companions' kinds follow only if a default piece of the item's own kind was found. A
    // placed piece of type 30 sends default piece 30 to the store, then those of its companions'
    // types.
    if (!putAway(item.Type())) return;
    for (const int id : item.Template->AddObjs)
        if (const auto companion = NCafeManager::Settings->ItemTemplate(id)) putAway(companion->Type);
}

void CafeData::OnUpdateRoom(const std::shared_ptr<gsproto::roomData>& data) {
    if (!data) return;
    // The reference puts a new room straight into the map. A known room keeps its object and its
    // girls, as only the id, theme and pieces are overwritten.
    Area& area = Areas()[data->roomId()];
    if (!area) area = std::make_shared<NCafeArea>();
    area->Id = data->roomId();
    area->ThemeGuid = data->themeId();
    area->Items.assign(data->furnitureIds().begin(), data->furnitureIds().end());
}

void CafeData::OnUpdateTheme(const std::shared_ptr<gsproto::decorationTheme>& data) { UpdateTheme(HouseInfo(), data); }

void CafeData::UpdateTheme(House& house, const std::shared_ptr<gsproto::decorationTheme>& data) {
    if (data) house.dicThemes.insert_or_assign(data->themeId(), std::make_shared<NCafeTheme>(*data));
}

std::shared_ptr<gsproto::furniture> CafeData::RecordOf(const NCafeItem& item) {
    // The pose repeats template and parent because ReqAddTheme() sends it without the record
    // around it.
    auto pose = std::make_shared<gsproto::objPose>();
    pose->set_templateId(item.Id());
    pose->set_parentTemplateId(item.Parent);
    pose->set_posX(item.X);
    pose->set_posY(item.Y);
    pose->set_rotate(item.Rotate);

    auto record = std::make_shared<gsproto::furniture>();
    record->set_templateId(item.Id());
    record->set_objId(item.Guid);
    record->set_parentId(item.Parent);
    record->set_roomId(item.Room);
    record->set_pose(pose);
    record->set_status(static_cast<std::uint32_t>(item.State));
    record->set_isNew(item.IsNew);
    return record;
}

void CafeData::ReqSaveArea(NCafeAreaType type) {
    if (!IsInSelfCafe()) return;
    const Area area = GetArea(type);
    if (!area) {
        Logger::Error("NCafe: cannot save area {0}, the house has none.", static_cast<int>(type));
        return;
    }

    auto room = std::make_shared<gsproto::roomData>();
    room->set_roomId(area->Id);
    room->set_themeId(area->ThemeGuid);
    std::vector<std::shared_ptr<gsproto::furniture>> changed;
    for (const auto& [guid, item] : Items()) {
        // Pieces that come along with others are not sent.
        if (!item->Template || item->Template->IsAddObj != 0 || !item->IsChanged()) continue;
        changed.push_back(RecordOf(*item));
        // Changed pieces of other rooms are sent as well, but only those standing in this room are
        // listed in its record.
        if (item->Room == area->Id) room->add_furnitureIds(guid);
    }
    if (!changed.empty()) NCafeNetController::ReqUpdateHouse(room, changed);
}

void CafeData::ReqSaveItems(const std::vector<Guid>& guids) {
    if (!IsInSelfCafe()) return;
    std::vector<std::shared_ptr<gsproto::furniture>> records;
    for (const Guid guid : guids)
        if (const Item item = GetItem(guid)) records.push_back(RecordOf(*item));
    if (!records.empty()) NCafeNetController::ReqUpdateItems(records);
}

void CafeData::ReqAddTheme(Guid guid, NCafeAreaType type, const std::string& name) {
    if (!IsInSelfCafe()) return;
    const auto& utils = NCafeManager::Utils;
    const Theme known = guid == 0 ? nullptr : GetTheme(guid);

    auto theme = std::make_shared<gsproto::decorationTheme>();
    theme->set_newGenerate(!known);
    theme->set_roomtype(static_cast<std::uint32_t>(type));
    // The name passed in counts only for a new theme; a known one keeps its own.
    theme->set_name(known ? known->Name : name);
    for (const Item& item : GetAreaItems(type)) {
        if (!utils->IsCustomItem(item) || item->Template->IsAddObj != 0 || !utils->IsInSceneAndActive(item)) continue;
        theme->add_poses(RecordOf(*item)->pose());
    }
    NCafeNetController::ReqAddTheme(theme);
}

void CafeData::ReqDelTheme(Guid guid) { NCafeNetController::ReqDelTheme(RoleId(), guid); }

void CafeData::ConfirmSave(const gsproto::UpdateHouseReq& saved) {
    // Looks in the player's house directly, because another one may be shown when the answer
    // arrives. Pieces that are gone by then are skipped.
    for (const auto& record : saved.furnitures())
        if (const Item item = playerHouseInfo->dicItems.Get(record->objId())) item->Confirm(*record);
}
} // namespace Game
