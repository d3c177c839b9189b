/*
 * Sends the cafe's requests to the game server and applies the answers to the data that
 * NCafeManager holds. Except for the random list, a handler first drops a refused answer, then
 * updates the data and raises the change event last, so that scripts find the new state. Saves of
 * rooms, furniture and the player's own themes go through Send, which remembers the latest one and
 * has it confirmed on success. The two handlers that load a house may also pause the cafe, because
 * the scene on screen then no longer fits the data.
 */
#include "features/cafe/net/NCafeNetController.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/net/HouseSaves.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "game/account/Player.h"
#include "game/account/ServerError.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include "game/net/Net.h"
#include "game/net/ServerStatus.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"

using UNet::Net;

namespace Game {
template <class Reader>
void NCafeNetController::DescribeMembers(Reader& d) {
    using Id = std::uint64_t;
    using Room = std::shared_ptr<gsproto::roomData>;
    d.Property("LastReqRandomListTime", &NCafeNetController::LastReqRandomListTime);
    MEMBERS(NCafeNetController, ReqHouseInfo, ReqOtherHouseInfo, ReqAddFornitures, ReqBuyTheme, ReqDelTheme,
            ReqUpdateItems, ReqAddTheme, ReqChangeTheme, ReqHouseRandomList)
    d.Member("ReqUpdateHouse", Engine::Overload<void(Id)>(&NCafeNetController::ReqUpdateHouse));
    // Both overloads get the same name, so the parameter types must be spelled out to pick each
    // one.
    d.Member("ReqUpdateHouse",
             Engine::Overload<void(const Room&, const Furnitures&)>(&NCafeNetController::ReqUpdateHouse));
    MEMBERS(NCafeNetController, RsqHouseInfos, OnOtherHouseInfoRsp, RspOnAddFornitures, RspOnAddDecorationTheme,
            RspOnDelDecorationTheme, RspOnUpdateHouse, OnHouseRandomListRsp)
}

REGISTER(NCafeNetController)

namespace {
void Notify(int change) { GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyHouseDataChange, {change}); }

// Tells the player why the server has refused a request.
bool IsRefused(std::uint16_t code) {
    // Code 0 means success. The box opens as a side effect, so a handler should ask only once per
    // answer.
    if (code != 0) MessageBox::Simple(ServerErrorText(code));
    return code != 0;
}

// Returns true while another map is being loaded.
bool IsLeavingMap() { return Map::loadingId() != Map::id(); }

// The house that an answer is about; null, with a note in the log, if it is neither the own nor the visited one.
NCafeHouseInfo* HouseOf(std::uint64_t roleId) {
    NCafeHouseInfo* house = NCafeManager::Data->HouseOf(roleId);
    if (!house) Logger::Warn("NCafe: an answer is about the house of {0}, which is not known.", roleId);
    return house;
}
} // namespace

void NCafeNetController::OnLogin(std::uint64_t roleId) {
    // Stores the new role and compares the old one in a single step. With lastRole at 0, a login
    // of role 7 forgets what was kept; a second login of 7 keeps it. This must come before the
    // requests below, or their answers would meet data of the earlier role.
    if (std::exchange(lastRole, roleId) != roleId) {
        if (NCafeManager::Data) NCafeManager::Data->ForgetRole();
        RoomDiyManager::ForgetRole();
    }

    // The map and its info may both be null, which counts as not being in the cafe.
    const bool isInCafe = Map::current && Map::current->info && Map::current->info->isNCafe();
    if (isInCafe || !NCafeManager::Data) return;
    ReqHouseInfo(roleId);
    ReqHouseRandomList();
}

void NCafeNetController::ReqHouseInfo(std::uint64_t roleId) {
    gsproto::GetHouseInfoReq request;
    request.set_roleid(roleId);
    Net::Send(gsproto::CMD_GET_HOUSEINFO_REQ, request);
}

void NCafeNetController::ReqOtherHouseInfo(std::uint64_t roleId) {
    // OnOtherHouseInfoRsp compares this with the map at the time of the answer, to see whether the
    // player has moved on.
    visitAskedOn = Map::id();
    gsproto::OtherHouseInfoReq request;
    request.set_roleid(roleId);
    Net::Send(gsproto::CMD_HOUSE_OHTER_REQ, request);
}

void NCafeNetController::ReqAddFornitures(std::uint64_t roleId, const std::vector<std::uint32_t>& templateIds) {
    gsproto::AddFornituresReq request;
    request.set_roleid(roleId);
    for (const std::uint32_t id : templateIds) request.add_templateIds(id);
    Net::Send(gsproto::CMD_ADD_FORNIATURES_REQ, request);
}

void NCafeNetController::ReqBuyTheme(std::uint64_t roleId, std::uint32_t templateId, const std::string& name,
                                     const std::vector<std::string>&, const std::vector<std::uint32_t>&) {
    if (name.empty()) return;
    auto theme = std::make_shared<gsproto::decorationTheme>();
    theme->set_templateThemeId(templateId);
    theme->set_name(name);
    // RspOnAddDecorationTheme clears this mark again on the theme that the server returns.
    theme->set_newGenerate(true);

    gsproto::AddDecorationThemeReq request;
    request.set_roleid(roleId);
    request.set_theme(theme);
    Net::Send(gsproto::CMD_ADD_THEME_REQ, request);
}

void NCafeNetController::ReqDelTheme(std::uint64_t roleId, std::uint32_t themeId) {
    gsproto::DelDecorationThemeReq request;
    request.set_roleid(roleId);
    request.set_themeId(themeId);
    Net::Send(gsproto::CMD_DEL_THEME_REQ, request);
}

void NCafeNetController::ReqUpdateHouse(std::uint64_t roleId) {
    // Works on a copy, since the last save is const and a callback may still hold it for its
    // answer. Before the first save, the request carries nothing but the role.
    auto save = std::make_shared<gsproto::UpdateHouseReq>(lastSave ? *lastSave : gsproto::UpdateHouseReq());
    save->set_roleid(roleId);
    Send(save);
}

void NCafeNetController::ReqUpdateHouse(const std::shared_ptr<gsproto::roomData>& room, const Furnitures& furnitures) {
    auto save = std::make_shared<gsproto::UpdateHouseReq>();
    save->set_roleid(NCafeManager::Data->RoleId());
    // The room may be null: ReqUpdateItems saves furniture alone that way.
    if (room) save->add_rooms(room);
    for (const auto& furniture : furnitures) save->add_furnitures(furniture);
    Send(save);
}

void NCafeNetController::ReqUpdateItems(const Furnitures& furnitures) { ReqUpdateHouse(nullptr, furnitures); }

void NCafeNetController::ReqAddTheme(const std::shared_ptr<gsproto::decorationTheme>& newTheme) {
    if (!newTheme) return;
    auto save = std::make_shared<gsproto::UpdateHouseReq>();
    save->set_roleid(NCafeManager::Data->RoleId());
    save->add_themes(newTheme);
    Send(save);
}

void NCafeNetController::ReqChangeTheme(const std::shared_ptr<gsproto::decorationTheme>& theme) { ReqAddTheme(theme); }

void NCafeNetController::Send(const Save& save) {
    // Remembered before the answer is known, so ReqUpdateHouse(roleId) can also repeat a save that
    // was refused.
    lastSave = save;
    // The callback gets the save it was sent with, not lastSave, which a later call may have
    // replaced by then.
    HouseSaves::Send(save, [](const gsproto::UpdateHouseReq& stored) { NCafeManager::Data->ConfirmSave(stored); });
}

void NCafeNetController::ReqHouseRandomList() {
    Net::Send(gsproto::CMD_HOUSE_RANDOM_REQ, gsproto::HouseRandomListReq());
    // Counts from the sending, whether or not an answer comes.
    lastReqRandomListTime = ServerStatus::Timestamp();
}

void NCafeNetController::RsqHouseInfos(std::uint16_t code, const gsproto::GetHouseInfoRsp& message) {
    const auto& data = NCafeManager::Data;
    if (IsRefused(code) || message.roleid() != data->RoleId()) return;

    // Read before the data is updated, so that it can be put back below if the player stays in the
    // visited cafe.
    const std::uint64_t shownRole = data->CafeRoleId();
    // With own role 5 and the cafe of role 9 on screen this is true; with the own cafe on screen,
    // or outside the cafe, it is false.
    const bool isVisiting = NCafeManager::Ins->IsEntered() && shownRole != message.roleid();
    if (isVisiting) NCafeManager::Ins->SetPaused(true); // the visited cafe stands until the next map is loaded
    data->UpdatePlayerHouseInfo(message);
    Notify(HouseLoaded);
    if (NCafeManager::Ins->IsEntered() && !IsLeavingMap()) Lua::Call("CafeLogic.BackToHome");

    // Checked only after the script call, which can start the loading of a map. Role and pause are
    // then both set back, so that the visited cafe runs on.
    if (isVisiting && Map::loadingId() < 0) { // the way home was refused
        data->SetCafeRoleId(shownRole);
        NCafeManager::Ins->SetPaused(false);
    }
}

// The house changes only if its scene will follow. An answer that comes late would end a fight or a decoration.
void NCafeNetController::OnOtherHouseInfoRsp(std::uint16_t code, const gsproto::OtherHouseInfoRsp& message) {
    const auto& data = NCafeManager::Data;
    if (IsRefused(code) || message.roleid() == data->RoleId()) return;
    // A visit asked for on map 3 is dropped if the answer arrives on map 4. If no visit was asked
    // for, only a running load counts.
    const bool hasMovedOn = IsLeavingMap() || (visitAskedOn && *visitAskedOn != Map::id());
    if (hasMovedOn || NCafeManager::Ins->State() == NCafeState::Editor) return;
    if (!Map::Load(NCafeManager::CafeMapId)) return;

    NCafeManager::Ins->SetPaused(true); // the old scene stands until then
    data->UpdateOtherHouseInfo(message);
    Notify(HouseLoaded);

    // A house without music leaves the current music and the flag below as they are.
    const auto& music = message.musicinfo();
    if (!music) return;
    Lua::Call("Zare.PlayZareMusicByInfo", music->id(), music->nG(), music->nD(), music->nP(), music->nL());
    Map::PlayOtherZareBGM = true;
}

void NCafeNetController::RspOnAddFornitures(std::uint16_t code, const gsproto::AddFornituresRsp& message) {
    if (IsRefused(code)) return;
    const auto& data = NCafeManager::Data;
    // An answer about another role changes no data here, but the event is still raised.
    if (message.roleid() == data->RoleId()) data->UpdateItems(*data->HouseOf(data->RoleId()), message.newFurnitures());
    Notify(FurnitureAdded);
}

void NCafeNetController::RspOnAddDecorationTheme(std::uint16_t code, const gsproto::AddDecorationThemeRsp& message) {
    if (IsRefused(code)) return;
    const auto& data = NCafeManager::Data;
    // This may be the visited house; new furniture is taken over only for the own one, a theme for
    // both.
    NCafeHouseInfo* house = HouseOf(message.roleid());
    if (!house) return;

    if (message.roleid() == data->RoleId()) data->UpdateItems(*house, message.newFurnitures());
    if (const auto& theme = message.newTheme()) {
        // Cleared before UpdateTheme takes the theme over.
        theme->set_newGenerate(false);
        data->UpdateTheme(*house, theme);
    }
    Notify(ThemeAdded);
}

void NCafeNetController::RspOnDelDecorationTheme(std::uint16_t code, const gsproto::DelDecorationThemeRsp& message) {
    if (IsRefused(code)) return;
    const auto& data = NCafeManager::Data;
    if (message.roleid() == data->RoleId()) data->HouseOf(data->RoleId())->dicThemes.erase(message.themeId());
    Notify(ThemeDeleted);
}

void NCafeNetController::RspOnUpdateHouse(std::uint16_t code, const gsproto::UpdateHouseRsp& message) {
    if (IsRefused(code)) return;
    NCafeHouseInfo* house = HouseOf(message.roleid());
    if (!house) return;

    // Adds themes but replaces none: if the house has theme 4 and the answer brings 4 and 9, only
    // 9 is taken over.
    for (const auto& theme : message.newThemes())
        if (theme && !house->dicThemes.contains(theme->themeId())) NCafeManager::Data->UpdateTheme(*house, theme);
    // Depends on the answer's list, not on what was added, so known themes raise it too. Scripts
    // get ThemesSaved before HouseSaved.
    if (!message.newThemes().empty()) Notify(ThemesSaved);
    Notify(HouseSaved);
}

// Raises no event and opens no message box, unlike the other handlers; the listed roles go
// straight to the data.
void NCafeNetController::OnHouseRandomListRsp(std::uint16_t, const gsproto::HouseRandomListRsp& message) {
    NCafeManager::Data->AddRandomList({message.rolelist().begin(), message.rolelist().end()});
}
} // namespace Game
