/*
 * Keeps where one piece stands (parent, room, first cell, rotation) and moves its scene object to
 * match. A drag or a turn goes through SetStartPos, which writes region, StartX and StartY
 * together. UpdateObjPosition hangs node and object below those of the surface, then PlaceObject
 * derives the local position from region. The server's state is held apart in dbData, and
 * IsChanged compares the two. The tree at the end arranges the pieces of a room by what they stand
 * on.
 */
#include "features/cafe/room/pieces/DiyObjData.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::DiyObjData)

namespace Game {
using Engine::Vec2, Engine::Vec3;

namespace {
// A copy of its own, so that whoever keeps the record doesn't see it change.
std::shared_ptr<gsproto::furniture> CopyOf(const gsproto::furniture& record) {
    // A pose is made even if the record has none, because UpdateObjInfo and IsChanged read
    // dbData->pose() without a check.
    const auto pose = std::make_shared<gsproto::objPose>();
    if (record.pose()) *pose = *record.pose();
    const auto copy = std::make_shared<gsproto::furniture>();
    copy->set_templateId(record.templateId());
    copy->set_objId(record.objId());
    copy->set_parentId(record.parentId());
    copy->set_roomId(record.roomId());
    copy->set_status(record.status());
    copy->set_pose(pose);
    return copy;
}
} // namespace

DiyObjData::DiyObjData(std::uint32_t objId, std::uint32_t parentId, int objIndex, std::uint32_t roomId)
    : ObjId(objId), ParentId(parentId), ObjIndex(objIndex), RoomId(roomId) {}

DiyObjData::DiyObjData(const gsproto::furniture& record) : ObjId(record.objId()) { UpdateObjInfo(record); }

void DiyObjData::UpdateObjInfo(std::uint32_t parentId, std::uint32_t roomId) {
    ParentId = parentId;
    RoomId = roomId;
}

void DiyObjData::UpdateObjInfo(const gsproto::furniture& record) {
    dbData = CopyOf(record);
    ParentId = record.parentId();
    StartX = dbData->pose()->posX();
    StartY = dbData->pose()->posY();
    Rotate = dbData->pose()->rotate() % 360;
    RoomId = record.roomId();
    ObjIndex = static_cast<int>(record.templateId());
}

// dbData stays, so IsChanged reports a piece that the server still has in a room, and SaveTask can
// list it.
void DiyObjData::Clear() {
    ParentId = 0;
    StartX = 0;
    StartY = 0;
    Rotate = 0;
    RoomId = 0;
}

// The id, dbData, Pool and Node remain this piece's own. The fields have to be set first, as
// UpdateObjPosition finds the surface by ParentId.
void DiyObjData::Reset(const DiyObjData& other) {
    ParentId = other.ParentId;
    ObjIndex = other.ObjIndex;
    RoomId = other.RoomId;
    StartX = other.StartX;
    StartY = other.StartY;
    Rotate = other.Rotate;
    region = other.region;
    regionSize = other.regionSize;
    UpdateObjPosition();
}

bool DiyObjData::IsEqual(const DiyObjData& other) const {
    const auto place = [](const DiyObjData& o) {
        return std::tuple(o.ObjId, o.ParentId, o.RoomId, o.StartX, o.StartY, o.Rotate);
    };
    return place(*this) == place(other);
}

bool DiyObjData::IsChanged() const {
    if (!dbData) return false;
    const auto& pose = dbData->pose();
    // Rotate is held below 360, so the record's value is reduced as well; a 360 from the server
    // would otherwise differ from the 0 here for good.
    return std::tuple(dbData->roomId(), dbData->parentId(), pose->posX(), pose->posY(), pose->rotate() % 360) !=
           std::tuple(RoomId, ParentId, StartX, StartY, Rotate);
}

// Takes what was saved, not what the piece is now: if it has moved since, IsChanged stays true and
// the next save includes it.
void DiyObjData::Confirm(const gsproto::furniture& saved) { dbData = CopyOf(saved); }

std::shared_ptr<DiyObjCfg> DiyObjData::GetTemplate() const { return GirlsRooms().GetObjCfg(ObjIndex); }

int DiyObjData::Type() const {
    const auto row = GetTemplate();
    return row ? row->Type : 0;
}

// Decides by type, while RoomDiyTask tells furniture by id. A piece without a template has type 0
// and is compared as such.
bool DiyObjData::IsFixedObj() const { return Type() <= static_cast<std::int64_t>(GirlsRooms().diyCfg->MaxDefaultType); }

Engine::Ref<Engine::SceneObject> DiyObjData::Object() const { return Pool ? Pool->obj : nullptr; }

const RoomDiyGridInfo* DiyObjData::Grid() const { return Pool ? Pool->gridInfo.get() : nullptr; }

DiyObjData::Ptr DiyObjData::Surface() const { return GirlsRooms().GetObjInfo(ParentId); }

void DiyObjData::OnRotate(int delta) {
    const auto row = GetTemplate();
    if (!Pool || !row) return;

    // The turned footprint is computed from the old rotation, so it comes before Rotate is
    // changed. regionSize follows, before SetStartPos, which needs it to work out the region.
    const Vec2 start{static_cast<float>(StartX), static_cast<float>(StartY)};
    const TurnedFootprint turned(start, row->Size, static_cast<float>(Rotate % 360), static_cast<float>(delta));
    Rotate = TurnedBy(Rotate, delta);
    regionSize = turned.Extent();
    SetStartPos(SVector2::floatToInt(turned.low.x), SVector2::floatToInt(turned.low.y));

    const auto object = Object();
    if (!object) return;
    const Ptr surface = Surface();
    // On a wall the turn changes the cells and Rotate, but the object's local angles are set to 0.
    const bool isOnWall = surface && GirlsRooms().IsWall(surface->Type());
    object->SetLocalAngles({0, isOnWall ? 0 : static_cast<float>(Rotate), 0});
}

void DiyObjData::SetStartPos(int x, int y) {
    const Ptr surface = Surface();
    const auto row = surface ? surface->GetTemplate() : nullptr;
    if (!row) return;
    region = CoveredCells(row->InnerSize, regionSize, x, y);
    // A negative minimum must be raised to 0 first: converting a float of -1 or less to an
    // unsigned type is undefined.
    StartX = static_cast<std::uint32_t>(std::max(0.0f, region.xMin));
    StartY = static_cast<std::uint32_t>(std::max(0.0f, region.yMin));
}

void DiyObjData::ResetDeltaMove() { drag = {}; }

bool DiyObjData::AddDeltaMove(float dx, float dy) {
    const auto step = drag.Add(dx, dy);
    if (!step) return false;

    SetStartPos(static_cast<int>(StartX) + step->x, static_cast<int>(StartY) + step->y);
    return true;
}

void DiyObjData::UpdateObjPosition() {
    const Ptr surface = Surface();
    const DiyNode::Ptr node = Node.lock(), above = surface ? surface->Node.lock() : nullptr;
    // Both nodes and both objects have to be there, or nothing moves; the tree and the scene thus
    // change parents together.
    if (!node || !above || !Object() || !surface->Object()) return;

    node->RemoveFromParent();
    above->AddChild(node);
    Object()->SetParent(surface->Object());
    PlaceObject();
}

void DiyObjData::PlaceObject() {
    const auto object = Object();
    if (!object) return;

    if (IsFixedObj()) {
        object->SetPosition({});
        object->SetRotation(Engine::Rotation::Identity);
    } else {
        // Computes region anew, which GetObjLocalPosition reads, so it has to come first.
        OnRotate(0);
        object->SetLocalPosition(GetObjLocalPosition());
    }
}

Vec3 DiyObjData::GetObjLocalPosition() const {
    const Ptr surface = Surface();
    const auto row = surface ? surface->GetTemplate() : nullptr;
    if (!row || !surface->Grid()) return {};

    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    const Vec3 center = surface->Grid()->CenterOf(region);
    const bool isOnFloor = row->Type == static_cast<int>(settings.FloorId);
    // Things on the floor are raised by a fixed height, except carpets, which take the surface's
    // InnerOffset as on any other surface.
    if (isOnFloor && Type() != settings.CarpetType) return center + Vec3{0, settings.GridOffsetFloorY, 0};
    return center + row->InnerOffset;
}

Vec3 DiyObjData::GetObjPosition() const { return GetObjPositionByCustomStartPos(ParentId, {region.xMin, region.yMin}); }

Vec3 DiyObjData::GetObjPositionByCustomStartPos(std::uint32_t parentId, Vec2 start) const {
    const Ptr surface = GirlsRooms().GetObjInfo(parentId);
    const RoomDiyGridInfo* grid = surface ? surface->Grid() : nullptr;
    if (!grid) return {};

    const int x = Engine::Cut(start.x), y = Engine::Cut(start.y);
    // regionSize is the number of cells less one, so the second point is the last cell: from 4
    // with a size of 2 it is 6, and the middle falls on 5.
    return (grid->GetGridPos(x, y) + grid->GetGridPos(x + regionSize.x, y + regionSize.y)) / 2;
}

RoomDiyTree::RoomDiyTree() {
    constexpr int House = 1;
    root = DiyNode::New(GirlsRooms().GetObjInfo(House), 1);
    for (const int id : GirlsRooms().diyCfg->DiyTree) {
        // The house is the root already; listed again, it would get a second node below itself.
        // Ids without a piece are skipped, so the built-in pieces must be known before a tree is
        // made.
        const auto piece = id == House ? nullptr : GirlsRooms().GetObjInfo(static_cast<std::uint32_t>(id));
        if (piece) root->AddChild(DiyNode::New(piece, 2));
    }
}

void RoomDiyTree::InitRoomNodes(int roomId) {
    DestroyRoomNodes();
    Fill(GirlsRooms().diyTask->GetRoomObjs(roomId), &DiyObjData::ObjId, &DiyObjData::ParentId);
}

template <class Reader>
void DiyObjData::DescribeMembers(Reader& d) {
    MEMBERS(DiyObjData, Rotate, ObjId, ParentId, IsCompetition, dbData, ObjIndex, RoomId, StartX, StartY, isNew,
            UpdateObjPosition, GetTemplate, CanDrag)
    d.Property("Region", &DiyObjData::Region);
    d.Property("RegionSize", &DiyObjData::RegionSize);
}
} // namespace Game
