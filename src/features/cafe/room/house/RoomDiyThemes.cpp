// Themes of the girls' rooms.
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/editor/DiyRoomEditor.h"
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "features/cafe/room/house/HouseManager.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/house/RoomThemeData.h"
#include "game/account/Player.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::RoomThemeData, Game::RoomThemeData::ObjPose)

namespace Game {
namespace {
using ThemePtr = std::shared_ptr<gsproto::decorationTheme>;
using PosePtr = std::shared_ptr<gsproto::objPose>;

// Null entries are dropped, so callers may dereference each theme. Only pointers are copied: a
// theme changed through one of them changes in the house's list too. Without a house the result is
// empty.
std::vector<ThemePtr> ThemesOf(std::uint64_t roleId) {
    const auto house = HouseManager::GetHouseInfo(roleId);
    std::vector<ThemePtr> themes;
    if (house)
        std::ranges::copy_if(house->themeList(), std::back_inserter(themes),
                             [](const auto& t) { return t != nullptr; });
    return themes;
}

ThemePtr FindTheme(std::uint64_t roleId, int themeId) {
    for (const ThemePtr& theme : ThemesOf(roleId))
        if (static_cast<int>(theme->themeId()) == themeId) return theme;
    return nullptr;
}

bool IsSame(const gsproto::objPose& a, const gsproto::objPose& b) {
    const auto all = [](const gsproto::objPose& p) {
        return std::tuple(p.templateId(), p.parentTemplateId(), p.place(), p.posX(), p.posY(), p.rotate());
    };
    return all(a) == all(b);
}

// Takes the furniture of the current room; built-in pieces get no pose.
std::vector<PosePtr> PresentPoses(const RoomDiyTask& task) {
    std::vector<PosePtr> poses;
    for (const auto& piece : task.GetRoomObjs()) poses.push_back(RoomThemeData::PoseOf(*piece));
    return poses;
}
} // namespace

RoomThemeData::RoomThemeData(const gsproto::decorationTheme& theme)
    : themeId(static_cast<int>(theme.themeId())), templateThemeId(static_cast<int>(theme.templateThemeId())),
      name(theme.name()), icon("Room/icon_furniture_27.png"), newGenerate(theme.newGenerate()) {
    for (const auto& p : theme.poses()) {
        if (!p) continue;
        const auto number = [](std::uint32_t value) { return static_cast<int>(value); };
        poses.push_back(std::make_shared<ObjPose>(ObjPose{number(p->templateId()), number(p->parentTemplateId()),
                                                          number(p->place()), number(p->posX()), number(p->posY()),
                                                          number(p->rotate())}));
    }
    // The icon comes from the first pose that isn't null; without poses, or with an unknown
    // template, the one set above stays.
    const auto row = poses.empty() ? nullptr : GirlsRooms().GetObjCfg(poses.front()->templateId);
    if (row) icon = row->Icon;
}

PosePtr RoomThemeData::PoseOf(const DiyObjData& piece) {
    const auto pose = std::make_shared<gsproto::objPose>();
    pose->set_templateId(static_cast<std::uint32_t>(piece.ObjIndex));
    // This is the id of the piece below, not its template. ApplyPose copies it back to ParentId as
    // it is, so the two must agree.
    pose->set_parentTemplateId(piece.ParentId);
    pose->set_place(static_cast<std::uint32_t>(piece.Type()));
    pose->set_posX(piece.StartX);
    pose->set_posY(piece.StartY);
    pose->set_rotate(piece.Rotate);
    return pose;
}

std::vector<std::shared_ptr<RoomThemeData>> RoomDiyManager::GetAllThemes() const {
    std::vector<std::shared_ptr<RoomThemeData>> all;
    for (const ThemePtr& theme : ThemesOf(RoleId())) all.push_back(std::make_shared<RoomThemeData>(*theme));
    return all;
}

// An unknown id gives an empty theme with themeId 0 instead of null. The caller gets a copy either
// way, so changing it leaves the house alone.
std::shared_ptr<RoomThemeData> RoomDiyManager::GetThemeData(Id themeId) const {
    const ThemePtr theme = FindTheme(RoleId(), static_cast<int>(themeId));
    return theme ? std::make_shared<RoomThemeData>(*theme) : std::make_shared<RoomThemeData>();
}

int RoomDiyManager::GetThemeTemplateID(Id themeId) const {
    const ThemePtr theme = FindTheme(RoleId(), static_cast<int>(themeId));
    return theme ? static_cast<int>(theme->templateThemeId()) : 0;
}

bool RoomDiyManager::HasTheme(int templateThemeId) const {
    return std::ranges::any_of(ThemesOf(RoleId()), [&](const ThemePtr& theme) {
        return static_cast<int>(theme->templateThemeId()) == templateThemeId;
    });
}

bool RoomDiyManager::IsThemeUsed(int themeId) const {
    // Looks in the player's own house even while another is shown. 0 is kept out of the loop
    // because rooms without a theme have it. The last line counts the theme now applied as used,
    // even before it is saved.
    const auto own = Player::me ? HouseManager::GetHouseInfo(Player::me->id) : nullptr;
    if (own && themeId != 0)
        for (const auto& room : own->roomList())
            if (room && static_cast<int>(room->themeId()) == themeId) return true;
    return themeId == _themeId;
}

bool RoomDiyManager::IsThemeDirty() const {
    const ThemePtr theme = _themeId > 0 ? FindTheme(RoleId(), _themeId) : nullptr;
    if (!theme) return false;
    const std::vector<PosePtr> present = PresentPoses(*diyTask);
    // The search below goes one way, from the room to the theme, so a piece taken away shows only
    // in the size: with A in the room and A and B in the theme, each present pose has its match,
    // but 1 is not 2. Order doesn't matter.
    if (present.size() != theme->poses().size()) return true;
    return !std::ranges::all_of(present, [&](const PosePtr& pose) {
        return std::ranges::any_of(theme->poses(),
                                   [&](const PosePtr& other) { return other && IsSame(*pose, *other); });
    });
}

// Sets the data only; region, node and scene object are not touched here. A rotation of 450
// becomes 90, and a negative room becomes 0, since the cast would turn -1 into a huge id.
static void ApplyPose(DiyObjData& piece, const gsproto::objPose& pose, int roomId) {
    piece.ParentId = pose.parentTemplateId();
    piece.StartX = pose.posX();
    piece.StartY = pose.posY();
    piece.Rotate = pose.rotate() % 360;
    piece.RoomId = static_cast<std::uint32_t>(std::max(roomId, 0));
}

// Each pose gets one piece of its kind: one of this room if there is any left, else one from the store.
void RoomDiyManager::ApplyTheme(int themeId) {
    if (themeId == _themeId) return;
    const ThemePtr theme = FindTheme(RoleId(), themeId);
    if (!theme) return;

    OnDiyObjSelected(0);
    // Taken before the room is cleared, and put first, so that find_if below prefers a piece that
    // was here already.
    RoomDiyTask::Pieces pieces = diyTask->GetRoomObjs();
    roomEditor->OnClearRoomObjs();
    // Clearing may already have moved the room's pieces to the store. Listed twice, one piece
    // could be given to two poses, and the second would overwrite the first.
    std::ranges::copy_if(diyTask->GetAllNonEquipObjs(), std::back_inserter(pieces),
                         [&](const DiyObjData::Ptr& piece) { return std::ranges::count(pieces, piece) == 0; });

    _themeId = themeId;
    for (const PosePtr& pose : theme->poses()) {
        const auto found = std::ranges::find_if(pieces, [&](const DiyObjData::Ptr& piece) {
            return pose && piece->ObjIndex == static_cast<int>(pose->templateId());
        });
        // A null pose ends here too, as it matches nothing. A pose whose kind has run out is left
        // unfilled: with three chairs in the theme and two at hand, the third is skipped.
        if (found == pieces.end()) continue;

        ApplyPose(**found, *pose, _roomId);
        pieces.erase(found);
    }

    // UpdateRoomData and HideAll are left to the callback, so they run when InitRoomObjects calls
    // it; the event below goes out as soon as the call returns.
    roomController->InitRoomObjects(_roomId, [this] {
        UpdateRoomData();
        girlController->HideAll();
    });
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyHouseDataChange, {HouseManager::HouseReceived});
}

void RoomDiyManager::RevertThemeId() { _themeId = diyTask->GetRoomOriginalThemeID(_roomId); }

bool RoomDiyManager::RequestChangeTheme() {
    const ThemePtr theme = FindTheme(RoleId(), _themeId);
    if (!theme || !IsMe()) return true;
    // This is the theme in the house's list, not a copy, so its poses change before the request is
    // sent.
    theme->set_newGenerate(false);
    theme->poses() = PresentPoses(*diyTask);
    HouseManager::ChangeThemeReq(theme);
    return true;
}

bool RoomDiyManager::RequestAddTheme(const std::string& name) {
    if (!IsMe()) return true;
    const auto theme = std::make_shared<gsproto::decorationTheme>();
    theme->set_templateThemeId(0);
    theme->set_name(name);
    theme->set_newGenerate(true);
    theme->poses() = PresentPoses(*diyTask);
    HouseManager::AddThemeReq(theme);
    return true;
}

// Returns true even if nothing is sent, as in another role's house; so do the two requests above.
bool RoomDiyManager::RequestDeleteTheme(int themeId) {
    if (IsMe()) HouseManager::ClickDelThemeReq(RoleId(), static_cast<Id>(themeId));
    return true;
}
} // namespace Game
