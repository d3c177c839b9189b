/*
 * Holds the pieces of the shown house by id in DicObjs and answers questions about them. Records
 * come in through UpdateObjInfo, which changes a known piece in place, so whoever holds its
 * pointer sees the change. An id up to MaxDefaultObjId marks a built-in piece, which survives
 * Clear; a higher one marks furniture. The counting and searching methods read ListObjs or
 * RoomObjs, so these must be rebuilt after DicObjs has changed. RecordMyData and ResetMyData swap
 * the player's own house out and in, and SaveTask and Confirm frame a save.
 */
#include "features/cafe/room/house/RoomDiyTask.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/house/DiyCommon.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "game/account/Player.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::RoomDiyTask, Game::DiyCommon, Game::DiyCommon::DiyData, Game::DiyCommon::DiyRoom,
         Game::DiyCommon::DiyObjComposite, Game::DiyCommon::DiyMaterial, Game::DiyCommon::DiyList,
         Game::DiyCommon::NoticeDiyList, Game::DiyCommon::PlayerDiyData)

namespace Game {
namespace {
bool IsFurniture(const DiyObjData& piece) { return piece.ObjId > GirlsRooms().diyCfg->MaxDefaultObjId; }

auto Filter(const auto& pieces, auto isWanted) {
    RoomDiyTask::Pieces found;
    for (const DiyObjData::Ptr& piece : pieces)
        if (isWanted(*piece)) found.push_back(piece);
    return found;
}
} // namespace

// For a known id objIndex is ignored: the piece keeps its template, and only its parent and room
// change.
void RoomDiyTask::UpdateObjInfo(Id objId, Id parentId, int objIndex, Id roomId) {
    if (const auto known = GetObjInfo(objId))
        known->UpdateObjInfo(parentId, roomId);
    else
        DicObjs[objId] = std::make_shared<DiyObjData>(objId, parentId, objIndex, roomId);
}

void RoomDiyTask::UpdateObjInfo(const gsproto::furniture& record) {
    if (!GirlsRooms().GetObjCfg(static_cast<int>(record.templateId()))) {
        RoomDiyTools::Error("不存在的物件: index:", record.templateId());
        return;
    }
    if (record.objId() <= GirlsRooms().diyCfg->MaxDefaultObjId) return; // a built-in piece is nobody's furniture
    if (const auto known = GetObjInfo(record.objId()))
        known->UpdateObjInfo(record);
    else
        DicObjs[record.objId()] = std::make_shared<DiyObjData>(record);
}

bool RoomDiyTask::RemoveObj(Id objId) {
    if (!DicObjs.contains(objId)) return false;
    // The controller is told while DicObjs still has the piece, so a lookup by id works during the
    // call. ListObjs and RoomObjs keep their pointers until they are rebuilt.
    GirlsRooms().roomController->OnRemoveObject(objId);
    DicObjs.erase(objId);
    return true;
}

void RoomDiyTask::UpdateObjList() {
    ListObjs.clear();
    for (const auto& [id, piece] : DicObjs) ListObjs.push_back(piece);
}

void RoomDiyTask::UpdateRoomObjs() { RoomObjs = GetRoomObjs(); }

void RoomDiyTask::UpdateRoomList(const Rooms& list) { rooms = list; }

DiyObjData::Ptr RoomDiyTask::GetObjInfoByTemplateID(int objIndex) const {
    for (const auto& [id, piece] : DicObjs)
        if (piece->ObjIndex == objIndex) return piece;
    return nullptr;
}

// The reference is to ListObjs itself, which the next call empties and refills; copy it before
// doing anything that may call this again.
const RoomDiyTask::Pieces& RoomDiyTask::GetAllObjs() {
    UpdateObjList();
    return ListObjs;
}

RoomDiyTask::Pieces RoomDiyTask::GetRoomObjs(int roomId) const {
    // CurrentRoom (-1) is replaced by the room that is shown. Should that be negative too, the
    // result is empty: without the check below, -1 would be cast to 4294967295 and compared as a
    // room.
    const int wanted = roomId == CurrentRoom ? GirlsRooms().RoomId() : roomId;
    Pieces found;
    for (const auto& [id, piece] : DicObjs)
        if (IsFurniture(*piece) && wanted >= 0 && piece->RoomId == static_cast<Id>(wanted)) found.push_back(piece);
    return found;
}

RoomDiyTask::Pieces RoomDiyTask::GetFixedObjs() const {
    Pieces found;
    for (const auto& [id, piece] : DicObjs)
        if (!IsFurniture(*piece)) found.push_back(piece);
    return found;
}

RoomDiyTask::Pieces RoomDiyTask::GetRoomObjsByType(int type) const {
    return Filter(GetRoomObjs(), [&](const DiyObjData& piece) { return piece.Type() == type; });
}

RoomDiyTask::Pieces RoomDiyTask::GetAreaObjs(Id objId) const {
    const auto piece = GetObjInfo(objId);
    const auto row = piece ? piece->GetTemplate() : nullptr;
    if (!row) return {};
    Pieces all = GetRoomObjs();
    std::ranges::copy(GetFixedObjs(), std::back_inserter(all));
    return Filter(all, [&](const DiyObjData& o) { return std::ranges::count(row->DicArea, o.Type()) > 0; });
}

RoomDiyTask::Id RoomDiyTask::GetRoomDefaultObjId(int defaultId, const std::optional<Pieces>& among) const {
    // A list that is given but empty yields 0; only an absent one falls back to the current room.
    for (const DiyObjData::Ptr& piece : among ? *among : GetRoomObjs()) {
        const auto row = piece->GetTemplate();
        if (row && row->DefaultShow == defaultId) return piece->ObjId;
    }
    return 0;
}

bool RoomDiyTask::HasNewObj() const {
    return std::ranges::any_of(DicObjs, [](const auto& entry) { return entry.second->isNew; });
}

int RoomDiyTask::GetObjCount(int objIndex) const {
    return static_cast<int>(std::ranges::count(ListObjs, objIndex, [](const auto& piece) { return piece->ObjIndex; }));
}

int RoomDiyTask::GetRoomObjCount(int roomId, int objIndex) const {
    return static_cast<int>(std::ranges::count_if(ListObjs, [&](const DiyObjData::Ptr& piece) {
        return static_cast<int>(piece->RoomId) == roomId && piece->ObjIndex == objIndex;
    }));
}

bool RoomDiyTask::SearchObjInRoom(int objIndex) const {
    return std::ranges::any_of(RoomObjs, [&](const auto& piece) { return piece->ObjIndex == objIndex; });
}

DiyObjData::Ptr RoomDiyTask::GetRandomObjInRoom(int objIndex) const {
    const Pieces found = Filter(RoomObjs, [&](const DiyObjData& piece) { return piece.ObjIndex == objIndex; });
    return found.empty() ? nullptr : found[Engine::Random::Int(0, static_cast<int>(found.size()))];
}

int RoomDiyTask::GetRoomOriginalThemeID(int roomId) const {
    if (!rooms) return 0;
    for (const auto& room : *rooms)
        if (room && room->themeId() != 0 && static_cast<int>(room->roomId()) == roomId)
            return static_cast<int>(room->themeId());
    return 0;
}

std::string RoomDiyTask::GetObjLayers(Id objId) const {
    constexpr int OnFloor = 15; // a type
    const auto piece = GetObjInfo(objId);
    if (!piece) return GetObjLayerByIndex(0);
    if (piece->Type() == OnFloor) return "DiyFloor";
    // A piece with a node goes by the root data of that node; one without goes by its direct
    // parent, so ParentId 8 gives "Distortion" and 5 gives "DiyWall".
    const DiyNode::Ptr node = piece->Node.lock();
    const auto carrier = node ? node->GetRootData() : nullptr;
    return GetObjLayerByIndex(static_cast<int>(carrier ? carrier->ObjId : piece->ParentId));
}

std::string RoomDiyTask::GetObjLayerByIndex(int index) {
    constexpr int LastFloor = 2, Glass = 8;
    if (index <= LastFloor) return "DiyFloor";
    return index == Glass ? "Distortion" : "DiyWall";
}

void RoomDiyTask::Clear(bool bRemove) {
    RoleId = 0;
    // Loops over a copy, since RemoveObj calls into the room controller, and a call of GetAllObjs
    // from there would refill ListObjs under the loop. The copy also keeps the pieces alive until
    // the end.
    for (const DiyObjData::Ptr& piece : Pieces(GetAllObjs())) {
        if (!IsFurniture(*piece)) continue;
        if (bRemove) RemoveObj(piece->ObjId);
        // With bRemove this finds nothing, as RemoveObj has erased the id already; without it,
        // this is what drops the piece.
        DicObjs.erase(piece->ObjId);
    }
    UpdateObjList();
}

bool RoomDiyTask::IsMe() const { return Player::me && RoleId == Player::me->id; }

void RoomDiyTask::RecordMyData() {
    // Clear sets RoleId to 0, so a second call in a row stops here and can't overwrite the house
    // put aside with an emptied one.
    if (!IsMe() || !rooms) return;
    // Copies pointers, not pieces: these outlive the Clear below because myDicObjs still owns
    // them.
    myDicObjs = DicObjs;
    myRooms = *rooms;
    Clear(/*bRemove=*/false);
}

// Nothing may have been put aside; the built-in pieces are everybody's.
void RoomDiyTask::ResetMyData() {
    if (IsMe() || !Player::me) return;
    Clear(/*bRemove=*/false);
    for (const auto& [id, piece] : myDicObjs) DicObjs[id] = piece;
    // Has to follow Clear, which resets RoleId. The list is rebuilt at the end because Clear left
    // only built-in pieces in it.
    RoleId = Player::me->id;
    rooms = myRooms;
    RoomObjs.clear();
    UpdateObjList();
}

void RoomDiyTask::ForgetAll() {
    Clear(/*bRemove=*/true);
    rooms.reset();
    RoomObjs.clear();
    myDicObjs.clear();
    myRooms.clear();
}

std::vector<RoomDiyTask::Id> RoomDiyTask::SaveTask() {
    std::vector<Id> changed;
    for (const DiyObjData::Ptr& piece : GetAllObjs()) {
        // A changed piece of another room is passed over. One that the server has in room 3 and
        // that now has RoomId 0 is listed, which is how a return to the store gets saved.
        const bool isHere = piece->RoomId == 0 || static_cast<int>(piece->RoomId) == GirlsRooms().RoomId();
        if (IsFurniture(*piece) && isHere && piece->IsChanged()) changed.push_back(piece->ObjId);
    }
    return changed;
}

void RoomDiyTask::Confirm(const gsproto::UpdateHouseReq& saved) {
    // While another role's house is shown, the player's pieces are in myDicObjs, so the saved ids
    // are looked up there.
    const Dictionary& own = IsMe() ? DicObjs : myDicObjs;
    for (const auto& record : saved.furnitures())
        if (const auto piece = own.Get(record->objId())) piece->Confirm(*record);
}

template <class Reader>
void RoomDiyTask::DescribeMembers(Reader& d) {
    MEMBERS(RoomDiyTask, ResetMyData, RecordMyData, SaveTask, GetObjInfo, GetObjInfoByTemplateID, UpdateObjList,
            GetAllObjs, HasNewObj, GetAllNonEquipObjs, HaveGot, GetObjCount, GetRoomObjCount, GetFixedObjs, GetAreaObjs)
    MEMBERS(RoomDiyTask, GetRoomObjsByType, SearchObjInRoom, GetRandomObjInRoom, GetObjLayers, GetObjLayerByIndex,
            GetRoomOriginalThemeID, rooms)
    d.Member("GetRoomObjs", &RoomDiyTask::GetRoomObjs, Engine::Defaults(CurrentRoom));
    // A method pointer carries no default arguments, so they are given again here and must match
    // the header's.
    d.Member("GetRoomDefaultObjId", &RoomDiyTask::GetRoomDefaultObjId,
             Engine::Defaults(std::optional<RoomDiyTask::Pieces>()));
    d.Member("Clear", &RoomDiyTask::Clear, Engine::Defaults(true));
}
} // namespace Game
