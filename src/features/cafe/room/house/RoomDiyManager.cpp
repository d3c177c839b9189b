/*
 * Turns a role's cached house into one displayed room at a time and hands the scripts' editing
 * calls to the parts that carry them out. House records go into the task object as pieces and
 * rooms; ChangeRoom then has the room controller build the objects of one room. Edits run through
 * the room controller, after which walkable cells are recomputed. Room number, girls, theme and
 * mode are kept here, but the role and the pieces belong to the task and the selection to the room
 * controller. Saving runs the other way, from pieces back to records that HouseManager sends.
 */
#include "features/cafe/room/house/RoomDiyManager.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/editor/DiyRoomEditor.h"
#include "features/cafe/room/editor/RoomDiyAnimations.h"
#include "features/cafe/room/editor/RoomDiyCameraController.h"
#include "features/cafe/room/editor/RoomDiyGrids.h"
#include "features/cafe/room/editor/RoomDiyInput.h"
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "features/cafe/room/girls/RoomDiyPathController.h"
#include "features/cafe/room/house/HouseManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/house/RoomThemeData.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "features/cafe/room/pieces/RoomDiySubScene.h"
#include "game/account/Player.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::RoomDiyStatus, Game::RoomDiyCameraStatus, Game::RoomDiyManager)

namespace Game {
namespace {
// Each side is made whole before the product is taken, so a size of 2 by 3 gives 6.
int CellsOf(Engine::Vec2 size) { return Engine::Cut(size.x) * Engine::Cut(size.y); }
} // namespace

// Stays null until the first Instance() call; ForgetRole tests it so that logging out doesn't
// create a manager.
static std::unique_ptr<RoomDiyManager> instance;

// The tables are loaded in a second step, after the pointer is stored. If the constructor loaded
// them, the nested Instance() calls would still find null and construct again without end.
RoomDiyManager& RoomDiyManager::Instance() {
    if (!instance) {
        instance.reset(new RoomDiyManager);
        instance->LoadTables(); // makes pieces, which ask for the instance
    }
    return *instance;
}

// No part may call Instance() from its own constructor, because the pointer is stored only after
// this one returns. Anything that needs the scene waits for SetUpScene.
RoomDiyManager::RoomDiyManager()
    : diyTask(std::make_shared<RoomDiyTask>()), roomEditor(std::make_shared<DiyRoomEditor>()),
      diyPool(std::make_shared<RoomDiyPool>()), cameraController(std::make_shared<RoomDiyCameraController>()),
      roomController(std::make_shared<DiyRoomController>()), girlController(std::make_shared<RoomDiyGirlController>()),
      gridController(std::make_shared<RoomDiyGridController>()),
      hintGridController(std::make_shared<RoomDiyHintGridController>()),
      pathController(std::make_shared<RoomDiyPathController>()), subScene(std::make_shared<RoomDiySubScene>()) {}

RoomDiyManager::~RoomDiyManager() = default;

void RoomDiyManager::ForgetRole() {
    HouseManager::Forget();
    if (instance) instance->diyTask->ForgetAll();
}

// Rows 1 to MaxDefaultObjId become pieces whose object id equals their table index, in room 0.
// With a maximum of 3, rows 1, 2 and 3 give pieces 1, 2 and 3, while row 4 remains a mere
// template.
void RoomDiyManager::LoadTables() {
    tables.Load();
    diyCfg = tables.config;
    for (const auto& [index, row] : tables.objects) {
        const auto id = static_cast<Id>(index);
        // Index 0 is left out because 0 stands for "no piece" in selections and parents.
        if (index > 0 && id <= diyCfg->MaxDefaultObjId)
            diyTask->UpdateObjInfo(id, static_cast<Id>(row->ParentId), index, /*roomId=*/0);
    }
    diyTask->UpdateObjList();
}

// Runs once per scene: the flag blocks repeated calls until OnDestroy clears it. It is set before
// the parts start, so a part that asks IsValid() meanwhile already gets true.
void RoomDiyManager::SetUpScene() {
    if (_isInitRoom) return;
    _isInitRoom = true;
    _isValid = true;
    subScene->Init();
    diyPool->Init();
    roomController->Init();
    hintGridController->Init();
    cameraController->Init();
    pathController->Init();
}

// There are three outcomes. If the role is already loaded and `force` is off, nothing is reloaded
// and `done` runs at once. If its house is cached, it replaces the present one first. If it isn't,
// the shown room is cleared and `done` is not called.
void RoomDiyManager::Init(std::uint64_t roleId, bool force, bool initScene, const Done& done) {
    if (initScene) SetUpScene();
    const bool isHere = !force && roleId == RoleId();
    // Null has two meanings here, "already loaded" and "not cached", so the next test needs isHere
    // as well.
    const auto house = isHere ? nullptr : HouseManager::GetHouseInfo(roleId);
    if (!isHere && !house) {
        ClearRoomData();
        diyTask->RecordMyData();
        return;
    }
    if (house) TakeHouse(roleId, *house);
    // Usually enters a room, so the house must be in place by now. The mode is set only with a
    // scene, since that reaches into parts that SetUpScene initialises.
    done();
    if (_isInitRoom) SetRoomStatus(RoomDiyStatus::NormalMode);
}

// The shown objects are removed first, while _roomId and the pieces still describe the old house.
// Only then is the task emptied and filled from the new records.
void RoomDiyManager::TakeHouse(std::uint64_t roleId, const gsproto::HouseCache& house) {
    roomController->OnRemoveRoomObject(_roomId);
    diyTask->Clear(/*bRemove=*/true);
    diyTask->RoleId = roleId;
    for (const auto& record : house.furnitureList())
        if (record) diyTask->UpdateObjInfo(*record);
    diyTask->UpdateObjList();
    diyTask->UpdateRoomList(house.roomList());
    // Without this, going from room 1 of one house to room 1 of the next would look like no
    // change, and ChangeRoom would build nothing.
    _roomId = -1;
    _girlId.clear();
}

// Looks at the player's own cached house, whichever role Init took in last. "First" is the order
// of the list, not the lowest number. The result is also false if that room is already shown, but
// then `done` does run; without a house or rooms it doesn't.
bool RoomDiyManager::EnterMyFirstRoom(const Done& done) {
    const auto house = Player::me ? HouseManager::GetHouseInfo(Player::me->id) : nullptr;
    if (!house || house->roomList().empty()) return false;
    return ChangeRoom(static_cast<int>(house->roomList().front()->roomId()), done);
}

// `done` is called on every path: at once if the room is already shown or the number is below 1,
// otherwise when the room controller reports its objects ready. True therefore means that the
// change has begun, not that the room is complete.
bool RoomDiyManager::ChangeRoom(int roomId, const Done& done) {
    if (roomId == _roomId) {
        done();
        return false;
    }
    // Needs the old number, so it comes before _roomId is overwritten.
    roomController->OnRemoveRoomObject(_roomId);
    _roomId = roomId;
    _girlId = GetGirlIdByRoomId(roomId);
    // Without an argument this reads _roomId, which must already hold the new room.
    _themeId = GetThemeId();
    if (roomId < 1) {
        done();
        return true;
    }

    for (const Id girl : _girlId) girlController->Init(static_cast<int>(girl));
    // The grid and the girls are brought up to date before `done`, so the caller finds a finished
    // room. Normal mode comes last and clears whatever selection `done` may have made.
    roomController->InitRoomObjects(roomId, [this, done] {
        UpdateRoomData();
        done();
        SetRoomStatus(RoomDiyStatus::NormalMode);
    });
    return true;
}

// If the number is already -1, ChangeRoom returns early, but the girls are still hidden.
void RoomDiyManager::ClearRoomData() {
    ChangeRoom(-1, Done([] {}));
    girlController->HideAll();
}

// The girls start their actions last, after the walkable cells and the room's pieces have been
// refreshed.
void RoomDiyManager::UpdateRoomData() {
    pathController->UpdateGridWalkable();
    diyTask->UpdateRoomObjs();
    girlController->InitAction();
    RoomDiyTools::Print("Update Room Data");
}

// diyCfg and the tables keep what LoadTables read, so code that reads them doesn't notice the
// reload.
void RoomDiyManager::ReloadDiyCfg() { cameraController->SetConfig(RoomDiyTables::LoadConfig()); }

void RoomDiyManager::NotifySubSceneLoadSuccess(const std::string& name) { subScene->OnSceneLoadComplete(name); }

// The modes are reset directly, not through SetRoomStatus, which would send an event and call
// parts that are about to end. The task is not cleared, so a later Init for the same role without
// `force` goes on with the pieces it still holds.
void RoomDiyManager::OnDestroy() {
    _roomId = -1;
    _girlId.clear();
    _PreRoomStatus = _RoomStatus = RoomDiyStatus::NormalMode;
    _isValid = false;
    _isInitRoom = false;
    roomController->OnDestroy();
    girlController->OnDestroy();
    gridController->OnDestroy();
    hintGridController->OnDestroy();
    diyPool->OnDestroy();
    pathController->OnDestroy();
    cameraController->OnDestroy();
    roomEditor->OnDestroy();
    RoomDiyAnimation::OnDestroy();
    subScene->OnDestroy();
}

// The fallback is the girl's own id, used as a room number. Without a room list girl 9 gives 9;
// with one she gives 7, as ids from CompetitionRoom upwards share that room. Girl 3 gives the room
// that lists her, or else 3.
int RoomDiyManager::GetRoomIdByGirlId(int girlId) const {
    if (!diyTask->rooms) return girlId;
    if (girlId >= CompetitionRoom) return CompetitionRoom;
    for (const auto& room : *diyTask->rooms)
        if (room && std::ranges::count(room->girlIds(), static_cast<Id>(girlId)))
            return static_cast<int>(room->roomId());
    return girlId;
}

std::vector<RoomDiyManager::Id> RoomDiyManager::GetGirlIdByRoomId(int) const { return {6, 9, 11}; }

// Reads the task's room list, not _themeId. The two can differ: after ResetThemeId, _themeId is 0
// while this still gives the theme in the room's record.
int RoomDiyManager::GetThemeId(int roomId) const {
    if (!diyTask->rooms) return 0;
    const int wanted = roomId == -1 ? _roomId : roomId;
    for (const auto& room : *diyTask->rooms)
        if (room && static_cast<int>(room->roomId()) == wanted) return static_cast<int>(room->themeId());
    return 0;
}

bool RoomDiyManager::IsMe() const { return diyTask->IsMe(); }

std::uint64_t RoomDiyManager::RoleId() const { return diyTask->RoleId; }

std::vector<std::shared_ptr<DiyObjCfg>> RoomDiyManager::GetObjTemplates() const {
    std::vector<std::shared_ptr<DiyObjCfg>> all;
    for (const auto& [index, row] : tables.objects) all.push_back(row);
    return all;
}

std::vector<int> RoomDiyManager::GetObjIdsByType(int type) const {
    std::vector<int> found;
    for (const auto& [index, row] : tables.objects)
        if (row->Type == type) found.push_back(index);
    return found;
}

DiyObjData::Ptr RoomDiyManager::GetObjInfo(Id objId) const { return diyTask->GetObjInfo(objId); }

// Takes a template index, not a piece id; one piece of that kind is enough.
bool RoomDiyManager::HasGotObj(int objIndex) const { return diyTask->GetObjInfoByTemplateID(objIndex) != nullptr; }

// Counts the inner size, so a piece that offers 4 by 3 gives 12. An unknown piece gives 1, not 0.
int RoomDiyManager::GetObjSize(Id objId) const {
    const auto piece = GetObjInfo(objId);
    const auto row = piece ? piece->GetTemplate() : nullptr;
    return row ? CellsOf(row->InnerSize) : 1;
}

// Adds up the outer sizes of the direct children; what stands on those children isn't counted.
// Children of 2 by 1 and 2 by 2 take 2 + 4 = 6 cells. A piece without a live node gives 0.
int RoomDiyManager::GetObjUsedSize(Id objId) const {
    const auto piece = GetObjInfo(objId);
    const DiyNode::Ptr node = piece ? piece->Node.lock() : nullptr;
    if (!node) return 0;
    int cells = 0;
    for (const DiyNode::Ptr& child : node->Children)
        if (const auto row = child->Data() ? child->Data()->GetTemplate() : nullptr) cells += CellsOf(row->Size);
    return cells;
}

Engine::Vec2 RoomDiyManager::GetFloorSize() const {
    const auto floor = GetObjInfo(diyCfg->FloorId);
    const auto row = floor ? floor->GetTemplate() : nullptr;
    return row ? row->InnerSize : Engine::Vec2();
}

bool RoomDiyManager::IsWall(int type) const { return std::ranges::count(diyCfg->WallList, type) > 0; }

bool RoomDiyManager::IsInWall(Id objId) const {
    const auto piece = GetObjInfo(objId);
    if (!piece) return false;
    if (const DiyNode::Ptr node = piece->Node.lock()) {
        const auto carrier = node->GetRootData();
        return carrier && IsWall(carrier->ObjIndex);
    }
    const auto surface = GetObjInfo(piece->ParentId);
    return surface && IsWall(surface->Type());
}

// Setting the same mode again keeps the earlier previous mode: Normal, Editor, Editor leaves
// Normal as the previous one. The event is sent even then.
bool RoomDiyManager::SetRoomStatus(RoomDiyStatus status) {
    RoomDiyTools::Print("SetRoomStatus:", Engine::Text::Of(status), Engine::Text::Of(_RoomStatus));
    if (status != _RoomStatus) _PreRoomStatus = _RoomStatus;
    _RoomStatus = status;
    // Normal mode ends editing, so the selection and both grids are dropped before listeners hear
    // of it.
    if (status == RoomDiyStatus::NormalMode) {
        OnDiyObjSelected(0);
        ShowObjGridList(0);
        SetHintGrid(0);
    }
    roomController->SetObjectesMeshColliderEnabled(status != RoomDiyStatus::NormalMode);
    GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyRoomStatusChanged, {status, _PreRoomStatus});
    return true;
}

bool RoomDiyManager::OnDiyObjSelected(Id objId) { return roomController->OnSelectObject(objId); }

RoomDiyManager::Id RoomDiyManager::GetSelectedObjId() const { return roomController->nCurrentObjectId(); }

DiyObjData::Ptr RoomDiyManager::GetSelectedObjInfo() const { return GetObjInfo(GetSelectedObjId()); }

// The test for 0 matters: with nothing added and nothing selected both ids are 0 and would count
// as equal.
bool RoomDiyManager::IsAddObj() const {
    return roomController->nAddObjectId != 0 && roomController->nAddObjectId == GetSelectedObjId();
}

bool RoomDiyManager::IsSelectedObjPosValid() const { return hintGridController->CheckValid(GetSelectedObjId()); }

void RoomDiyManager::ShowObjGridList(Id objId) {
    RoomDiyTools::Print("ShowObjGridList: ", objId);
    gridController->OnObjectSelected(objId);
    hintGridController->UpdateHintGridShow();
}

void RoomDiyManager::SetHintGrid(Id objId) { hintGridController->SetHintGrid(objId); }

// False leaves the hint as it is and doesn't hide it. The flag is set before the refresh so that
// the refresh can take it into account.
void RoomDiyManager::AfterEdit(bool showsHint) {
    pathController->UpdateGridWalkable();
    if (showsHint) hintGridController->SetHintShow(true);
    hintGridController->UpdateHintGridShow();
}

// With parent 0 the call ends here and `done` never runs. Otherwise `done` also hears of a
// failure, and on success it runs before the colliders and walkable cells are updated.
bool RoomDiyManager::AddDiyObj(Id objId, Id parentId, int x, int y, const Engine::Callback<void(bool)>& done) {
    if (parentId == 0) {
        Engine::Log::Error("parentId必须大于0");
        return false;
    }
    return roomController->OnAddObject(objId, parentId, x, y, [this, objId, done](bool isAdded) {
        RoomDiyTools::Print("AddDiyObj", objId, isAdded);
        done(isAdded);
        if (!isAdded) return;
        roomController->SetObjectesMeshColliderEnabled(false);
        roomController->SetChildsMeshColliderEnabled(objId, false);
        AfterEdit(/*showsHint=*/false);
    });
}

bool RoomDiyManager::RotateDiyObj(Id, int delta) {
    roomController->OnRotateObj(delta);
    AfterEdit(/*showsHint=*/false);
    return true;
}

bool RoomDiyManager::RemoveDiyObj(Id objId) {
    roomController->OnRemoveObject(objId);
    pathController->UpdateGridWalkable();
    return true;
}

// The wanted cell is first replaced by the one the room controller allows for this piece. The
// grids are recomputed only if the piece really moved.
void RoomDiyManager::OnMoveObj(Id objId, Id gridId, int gridX, int gridY) {
    const SVector2 start = roomController->GetObjValidGirdPos(objId, gridId, gridX, gridY);
    if (roomController->OnUpdateObjPosition(objId, gridId, start)) AfterEdit(/*showsHint=*/true);
}

void RoomDiyManager::OnDiyGridSelected(Id gridId, Engine::Vec3 position, bool isAdd) {
    if (gridId == 0) return;
    const SVector2 cell(gridController->GetGridIndex(gridId, position));
    // Remembered so that a drag which begins in this cell doesn't count as a move until it reaches
    // another one.
    gridController->SetLastTouchGridInfo(gridId, cell.x, cell.y);
    RoomDiyTools::Print("OnDiyGridSelected", gridId, cell.x, cell.y);
    GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyGridSelected, {gridId, cell.x, cell.y, isAdd});
}

// False means that the touch isn't used for editing, because of the mode or because nothing is
// selected; true means it was taken, even if nothing moved.
bool RoomDiyManager::OnDiyGridTouchMove(Id gridId, Engine::Vec3 position) {
    const Id selected = GetSelectedObjId();
    if (_RoomStatus != RoomDiyStatus::EditorMode || selected == 0) return false;
    const SVector2 cell(gridController->GetGridIndex(gridId, position));
    // Touch positions arrive far more often than cells change. From (2, 3) to (2, 3) nothing
    // happens; (2, 4) causes one move. The cell is stored before the move, so a refused cell isn't
    // tried again until the touch has left it.
    if (gridController->CheckIsLastTouchGrid(gridId, cell.x, cell.y)) return true;
    gridController->SetLastTouchGridInfo(gridId, cell.x, cell.y);
    OnMoveObj(selected, gridId, cell.x, cell.y);
    return true;
}

// The result is true even if the piece stayed; the controller's answer only decides whether the
// grids are refreshed.
bool RoomDiyManager::OnDiyObjTouchMove(float deltaX, float deltaY) {
    if (roomController->OnObjDeltaMove(GetSelectedObjId(), deltaX, deltaY)) AfterEdit(/*showsHint=*/true);
    return true;
}

void RoomDiyManager::DOPunchObj(Id objId) {
    const auto piece = GetObjInfo(objId);
    if (piece && piece->Object()) RoomDiyTools::DOPunchScale(piece->Object());
}

// The flag is set before the event, so a listener that calls GetIsDraging gets the new value.
void RoomDiyManager::SetIsDraging(bool isDraging) {
    if (RoomDiyInput::Instance) RoomDiyInput::Instance->SetIsTouching(isDraging);
    _isDraging = isDraging;
    RoomDiyTools::Print("SetIsDraging", isDraging, GetSelectedObjId());
    GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyObjDragStatus, {isDraging});
}

void RoomDiyManager::SetPathGridShow() {
    if (RoomDiyInput::Instance) RoomDiyInput::Instance->ShowPath = !RoomDiyInput::Instance->ShowPath;
}

void RoomDiyManager::ChangeCameraStatus(RoomDiyCameraStatus status, const Done& done) {
    cameraController->SwitchToMode(status, done);
}

// Two fields named templateId hold different things. For piece 5001 of kind 12, the record's
// templateId is 12 and its objId 5001, while the pose's templateId is 5001.
static std::shared_ptr<gsproto::furniture> RecordOf(const DiyObjData& piece) {
    const auto pose = RoomThemeData::PoseOf(piece);
    pose->set_templateId(piece.ObjId); // the piece's own id, unlike in a theme
    const auto record = std::make_shared<gsproto::furniture>();
    record->set_templateId(static_cast<std::uint32_t>(piece.ObjIndex));
    record->set_objId(piece.ObjId);
    record->set_parentId(piece.ParentId);
    record->set_roomId(piece.RoomId);
    record->set_pose(pose);
    return record;
}

// True means that the request was handed to HouseManager, not that the server accepted it; the
// answer arrives in OnUpdateHouseRsp.
bool RoomDiyManager::RequestSaveRoomChange() {
    const auto ids = diyTask->SaveTask();
    if (ids.empty() || !IsMe()) return false;

    const auto room = std::make_shared<gsproto::roomData>();
    // With no room shown _roomId is -1, which would turn into 4294967295 as an unsigned id; it is
    // sent as 0.
    room->set_roomId(static_cast<Id>(std::max(_roomId, 0)));
    // A theme is named only while the room still matches it. Room furniture changed since theme 4
    // was applied is saved with theme 0.
    room->set_themeId(_themeId >= 1 && !IsThemeDirty() ? static_cast<Id>(_themeId) : 0);
    std::vector<std::shared_ptr<gsproto::furniture>> records;
    // Each id goes into both lists, in full as a record and as a bare number in the room, so the
    // two stay in the same order.
    for (const Id id : ids) {
        records.push_back(RecordOf(*GetObjInfo(id)));
        room->add_furnitureIds(id);
    }
    HouseManager::ClickUpdateHouseReq(room, records);
    return true;
}

template <class Reader>
void RoomDiyManager::DescribeMembers(Reader& d) {
    using M = RoomDiyManager;
    d.Property("Instance", &M::Instance);
    // GetThemeId is described apart from these lists because a method pointer carries no default
    // argument. The -1 given there has to agree with the one in the header.
    MEMBERS(RoomDiyManager, Init, EnterMyFirstRoom, ChangeRoom, ClearRoomData, UpdateRoomData, ReloadDiyCfg,
            NotifySubSceneLoadSuccess, GetRoomIdByGirlId, GetGirlIdByRoomId, IsCompetitionRoom, IsMe, GetObjCfg,
            GetObjTemplates, GetObjIdsByType, GetObjInfo, HasGotObj, GetObjSize)
    MEMBERS(RoomDiyManager, GetObjUsedSize, GetFloorSize, IsInWall, SetRoomStatus, OnDiyObjSelected, GetSelectedObjId,
            GetSelectedObjInfo, IsAddObj, IsSelectedObjPosValid, ShowObjGridList, SetHintGrid, AddDiyObj, RotateDiyObj,
            RemoveDiyObj, OnMoveObj, DOPunchObj, SetIsDraging)
    MEMBERS(RoomDiyManager, GetIsDraging, SetPathGridShow, ChangeCameraStatus, GetAllThemes, GetThemeData,
            GetThemeTemplateID, HasTheme, IsThemeUsed, IsThemeDirty, ApplyTheme, RevertThemeId, ResetThemeId,
            RequestChangeTheme, RequestAddTheme, RequestDeleteTheme, RequestSaveRoomChange, diyTask, roomEditor)
    d.Member("GetThemeId", &M::GetThemeId, Engine::Defaults(-1));
    // Kept for the scripts that call them; these have never done anything.
    d.Member(
        "DoCameraAnimation", +[](M&, const std::string&, const Done&) {});
    d.Member(
        "ResetCameraStatus", +[](M&, const Done&) {});
    d.Member(
        "SwitchCamera", +[](M&) {});
    // Scripts can reach this under two names, as the field itself and as the property IsValid.
    d.Member("_isValid", &M::_isValid);
    d.Property("GirlId", &M::GirlId);
    d.Property("RoomId", &M::RoomId);
    d.Property("bCompetitionRoom", &M::bCompetitionRoom);
    d.Property("ThemeID", &M::ThemeID);
    d.Property("IsValid", &M::IsValid);
    d.Property("RoomStatus", &M::RoomStatus);
    d.Property("RoleId", &M::RoleId);
}
} // namespace Game
