/*
 * Caches players' houses by role id, sends requests to change them and works the server's answers
 * into the cache. Requests that carry furniture, themes or rooms are filled into messages shared
 * by the whole file, which the GetProto methods also hand out. An answer handler first checks the
 * code, then changes the cache and, last, tells the scripts, so that listeners find the new state
 * when they read it. New furniture also goes to the task of the shown room if it belongs to the
 * player.
 */
#include "features/cafe/room/house/HouseManager.h"
#include "core/events/GameEvent.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Register.h"
#include "features/cafe/net/HouseSaves.h"
#include "features/cafe/net/NCafeNetController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "game/account/Player.h"
#include "game/account/ServerError.h"
#include "game/net/Net.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"

REGISTER(Game::HouseManager)

namespace Game {
namespace {
using HousePtr = std::shared_ptr<gsproto::HouseCache>;

Engine::OrderedMap<std::uint64_t, HousePtr> houses;
// These live as long as the program and keep their content between requests, so each field has to
// be cleared or overwritten before the next use.
const auto addFurniture = std::make_shared<gsproto::AddFornituresReq>();
const auto addTheme = std::make_shared<gsproto::AddDecorationThemeReq>();
const auto updateHouse = std::make_shared<gsproto::UpdateHouseReq>();

void Tell(int change) { GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyHouseDataChange, {change}); }

// Any code but 0 shows the server's error text. The handlers then return before they touch the
// cache or tell the scripts.
bool WasRefused(std::uint16_t code) {
    if (code != 0) MessageBox::Simple(ServerErrorText(code));
    return code != 0;
}

// Creates an empty house if none is cached, so that an answer can be stored even before the whole
// house was received.
gsproto::HouseCache& CacheOf(std::uint64_t roleId) {
    HousePtr& house = houses[roleId];
    if (!house) house = std::make_shared<gsproto::HouseCache>();
    return *house;
}

// While another house is shown, new furniture is only cached: it comes with the next look at the own one. What the
// player has moved, and not saved yet, stays where she sees it.
void TakeIn(std::uint64_t roleId, const HouseManager::Furnitures& records) {
    const auto& task = GirlsRooms().diyTask;
    // A task whose RoleId is 0 takes the records as well. If the player is 7, records for 7 pass
    // while the task has 0 or is her own, and stop here while it shows house 9.
    if (!Player::me || roleId != Player::me->id || (task->RoleId != 0 && !task->IsMe())) return;
    for (const auto& record : records) {
        const auto known = record ? task->GetObjInfo(record->objId()) : nullptr;
        if (known && known->IsChanged())
            known->Confirm(*record);
        else if (record)
            task->UpdateObjInfo(*record);
    }
    // Once after the loop, when all records are in.
    task->UpdateObjList();
}

// Puts a record in the place of each with its id. Returns false, and appends it, if there was none.
template <class Record>
bool Replace(std::vector<std::shared_ptr<Record>>& list, const std::shared_ptr<Record>& record, auto idOf) {
    bool isKnown = false;
    for (auto& old : list) {
        // Empty entries are passed over, as idOf needs a record. The loop doesn't stop at the
        // first match, so entries with the same id all end up as the new record.
        if (!old || idOf(*old) != idOf(*record)) continue;
        old = record;
        isKnown = true;
    }
    if (!isKnown) list.push_back(record);
    return isKnown;
}

// Reads six numbers in the order template, parent template, place, x, y and rotation:
// "12|3|1|4|5|90" puts template 12 under parent 3 at (4, 5), turned by 90. Returns null if there
// are more or fewer parts or one isn't a number that fits.
std::shared_ptr<gsproto::objPose> ReadPose(const std::string& text) {
    const auto parts = Engine::Text::Pieces(text, "|");
    if (parts.size() != 6) return nullptr;
    std::array<std::uint32_t, 6> numbers;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const auto number = Engine::Text::Try<std::uint32_t>(parts[i]);
        if (!number) return nullptr;
        numbers[i] = *number;
    }
    const auto pose = std::make_shared<gsproto::objPose>();
    pose->set_templateId(numbers[0]);
    pose->set_parentTemplateId(numbers[1]);
    pose->set_place(numbers[2]);
    pose->set_posX(numbers[3]);
    pose->set_posY(numbers[4]);
    pose->set_rotate(numbers[5]);
    return pose;
}
} // namespace

HouseManager& HouseManager::Instance() {
    static HouseManager instance;
    return instance;
}

// Drops only the cache's hold: a house that a caller still has stays alive, but later answers no
// longer change it.
void HouseManager::Forget() { houses.clear(); }

// Hands out the cached house itself, so changes made to it show up in the cache. Unlike CacheOf,
// it creates nothing for an unknown role.
HousePtr HouseManager::GetHouseInfo(std::uint64_t roleid) { return houses.Get(roleid); }

// The list is a copy, but its records are the cached ones. An unknown house looks the same as one
// without furniture.
HouseManager::Furnitures HouseManager::GetAllFurnitureInfo(std::uint64_t roleid) {
    const HousePtr house = GetHouseInfo(roleid);
    return house ? house->furnitureList() : Furnitures();
}

HouseManager::Rooms HouseManager::GetAllroomInfo(std::uint64_t roleid) {
    const HousePtr house = GetHouseInfo(roleid);
    return house ? house->roomList() : Rooms();
}

HouseManager::Themes HouseManager::GetAllThemeInfo(std::uint64_t roleid) {
    const HousePtr house = GetHouseInfo(roleid);
    return house ? house->themeList() : Themes();
}

std::shared_ptr<gsproto::AddFornituresReq> HouseManager::GetProto_AddFornituresReq() { return addFurniture; }

std::shared_ptr<gsproto::AddDecorationThemeReq> HouseManager::GetProto_AddThemeReq() { return addTheme; }

std::shared_ptr<gsproto::UpdateHouseReq> HouseManager::GetProto_UpdateHouseReq() { return updateHouse; }

void HouseManager::ClickGetHouseInfoReq(std::uint64_t roleId) { NCafeNetController::ReqHouseInfo(roleId); }

void HouseManager::ClickAddFornituresReq(std::uint64_t roleId, const Ids& templateIds) {
    addFurniture->set_roleid(roleId);
    // The message is used again and again; without this, the ids of the last request would be sent
    // once more.
    addFurniture->clear_templateIds();
    for (const std::uint32_t id : templateIds) addFurniture->add_templateIds(id);
    UNet::Net::Send(gsproto::CMD_ADD_FORNIATURES_REQ, *addFurniture);
}

void HouseManager::ClickBuyThemeReq(std::uint64_t roleId, std::uint32_t templateThemeId, const std::string& name,
                                    const std::vector<std::string>& poses, const Ids& furnitureIds) {
    if (name.empty()) return;
    const auto theme = std::make_shared<gsproto::decorationTheme>();
    theme->set_templateThemeId(templateThemeId);
    theme->set_name(name);
    // Marks the theme as new in the request; OnAddDecorationThemeRsp clears the mark on the copy
    // that it caches.
    theme->set_newGenerate(true);
    for (const std::string& text : poses)
        if (const auto pose = ReadPose(text)) theme->add_poses(pose);
    addTheme->set_roleid(roleId);
    addTheme->set_theme(theme);
    addTheme->clear_templateIds();
    for (const std::uint32_t id : furnitureIds) addTheme->add_templateIds(id);
    UNet::Net::Send(gsproto::CMD_ADD_THEME_REQ, *addTheme);
}

// The shared message is emptied first, so that rooms and furniture of an earlier save don't go
// along with the theme.
void HouseManager::AddThemeReq(const ThemePtr& theme) {
    *updateHouse = {};
    updateHouse->add_themes(theme);
    ClickUpdateHouseReq(GirlsRooms().RoleId());
}

void HouseManager::ClickUpdateHouseReq(std::uint64_t roleId) {
    updateHouse->set_roleid(roleId);
    const auto onStored = [](const gsproto::UpdateHouseReq& saved) { GirlsRooms().diyTask->Confirm(saved); };
    // Sends a copy, because the shared message may be filled for the next save while this one is
    // still under way. The callback gets what was saved and confirms just that to the task.
    HouseSaves::Send(std::make_shared<gsproto::UpdateHouseReq>(*updateHouse), onStored);
}

// Saves one room with its furniture, always to the house that is shown. The message is emptied
// first, so no theme from an earlier save is sent along.
void HouseManager::ClickUpdateHouseReq(const RoomPtr& room, const Furnitures& furnitures) {
    *updateHouse = {};
    updateHouse->add_rooms(room);
    updateHouse->furnitures() = furnitures;
    ClickUpdateHouseReq(GirlsRooms().RoleId());
}

void HouseManager::ClickDelThemeReq(std::uint64_t roleId, std::uint32_t themeId) {
    NCafeNetController::ReqDelTheme(roleId, themeId);
}

void HouseManager::OnGetHouseInfoRsp(std::uint16_t code, const gsproto::GetHouseInfoRsp& message) {
    if (WasRefused(code) || !message.houseInfo()) return;
    // Replaces the whole cached house, including one that CacheOf began. An answer without a house
    // leaves the old one and tells nobody.
    houses[message.roleid()] = message.houseInfo();
    TakeIn(message.roleid(), message.houseInfo()->furnitureList());
    Tell(HouseReceived);
}

void HouseManager::OnAddFornituresRsp(std::uint16_t code, const gsproto::AddFornituresRsp& message) {
    if (WasRefused(code)) return;
    auto& known = CacheOf(message.roleid()).furnitureList();
    // The cache comes first, as TakeIn does nothing while another player's house is shown; the
    // pieces are then at least kept here.
    std::ranges::copy(message.newFurnitures(), std::back_inserter(known));
    TakeIn(message.roleid(), message.newFurnitures());
    Tell(FurnitureAdded);
}

void HouseManager::OnAddDecorationThemeRsp(std::uint16_t code, const gsproto::AddDecorationThemeRsp& message) {
    if (WasRefused(code) || !message.newTheme()) return;
    gsproto::HouseCache& house = CacheOf(message.roleid());
    std::ranges::copy(message.newFurnitures(), std::back_inserter(house.furnitureList()));
    TakeIn(message.roleid(), message.newFurnitures());
    // The flag is changed on a copy, since the theme in the message may be shared with others.
    const auto theme = std::make_shared<gsproto::decorationTheme>(*message.newTheme());
    theme->set_newGenerate(false);
    house.add_themeList(theme);
    Tell(ThemeAdded);
}

void HouseManager::OnDelDecorationThemeRsp(std::uint16_t code, const gsproto::DelDecorationThemeRsp& message) {
    if (WasRefused(code)) return;
    // Looks the house up without creating one: there is nothing to delete from a house that isn't
    // cached. The scripts are told in either case.
    if (const HousePtr house = GetHouseInfo(message.roleid())) {
        auto& themes = house->themeList();
        const auto found = std::ranges::find_if(
            themes, [&](const ThemePtr& theme) { return theme && theme->themeId() == message.themeId(); });
        if (found != themes.end()) themes.erase(found);
    }
    Tell(ThemeDeleted);
}

void HouseManager::OnUpdateHouseRsp(std::uint16_t code, const gsproto::UpdateHouseRsp& message) {
    if (WasRefused(code)) return;
    gsproto::HouseCache& house = CacheOf(message.roleid());
    for (const auto& room : message.newRooms())
        if (room) Replace(house.roomList(), room, [](const auto& r) { return r.roomId(); });
    for (const auto& record : message.newFurnitures())
        if (record) Replace(house.furnitureList(), record, [](const auto& r) { return r.objId(); });

    RoomDiyManager& rooms = GirlsRooms();
    for (const ThemePtr& theme : message.newThemes()) {
        // An empty entry counts as known, which keeps it from being read below. With themes 1 and
        // 2 cached, a new record for 2 only replaces the old one, while 3 is appended and, if this
        // is the shown house, applied to the room at once.
        const bool isKnown = !theme || Replace(house.themeList(), theme, [](const auto& r) { return r.themeId(); });
        if (!isKnown && message.roleid() == rooms.RoleId()) rooms.ApplyTheme(static_cast<int>(theme->themeId()));
    }
    Tell(HouseSaved);
}

template <class Reader>
void HouseManager::DescribeMembers(Reader& d) {
    d.Property("Instance", &HouseManager::Instance);
    MEMBERS(HouseManager, GetHouseInfo, GetProto_AddFornituresReq, GetProto_AddThemeReq, GetProto_UpdateHouseReq,
            ClickGetHouseInfoReq, ClickAddFornituresReq, ClickBuyThemeReq, AddThemeReq, ChangeThemeReq,
            ClickDelThemeReq, OnGetHouseInfoRsp, OnAddFornituresRsp, OnAddDecorationThemeRsp, OnDelDecorationThemeRsp,
            OnUpdateHouseRsp)
    // The scripts give the list to fill.
    d.Member(
        "GetAllFurnitureInfo", +[](std::uint64_t role, Furnitures& list) { list = GetAllFurnitureInfo(role); });
    d.Member(
        "GetAllroomInfo", +[](std::uint64_t role, Rooms& list) { list = GetAllroomInfo(role); });
    d.Member(
        "GetAllThemeInfo", +[](std::uint64_t role, Themes& list) { list = GetAllThemeInfo(role); });
    // Both overloads go by one name in the scripts; the signature is spelled out because the bare
    // method name would be ambiguous.
    d.Member("ClickUpdateHouseReq", Engine::Overload<void(std::uint64_t)>(&HouseManager::ClickUpdateHouseReq));
    d.Member("ClickUpdateHouseReq",
             Engine::Overload<void(const RoomPtr&, const Furnitures&)>(&HouseManager::ClickUpdateHouseReq));
}
} // namespace Game
