#pragma once
#include "core/SVector2.h"
#include "engine/math/Rect.h"
#include "features/cafe/grid/CellDrag.h"
#include "features/cafe/items/TreeNode.h"
#include "features/cafe/room/config/RoomDiyConfig.h"

namespace gsproto {
struct furniture;
}

namespace Engine {
class SceneObject;
}

namespace Game {
class DiyNode;
class RoomDiyGridInfo;
struct RoomDiyPoolInfo;

// A piece of a girl's room: its floor, a wall, furniture. It stands on another piece, on a range of cells of that one's
// grid.
class DiyObjData : public std::enable_shared_from_this<DiyObjData> {
  public:
    using Ptr = std::shared_ptr<DiyObjData>;

    DiyObjData(std::uint32_t objId, std::uint32_t parentId, int objIndex, std::uint32_t roomId);
    explicit DiyObjData(const gsproto::furniture& record);

    void UpdateObjInfo(std::uint32_t parentId, std::uint32_t roomId);
    void UpdateObjInfo(const gsproto::furniture& record); // all but the id

    Ptr Clone() const { return std::make_shared<DiyObjData>(*this); }

    // Puts the piece into the store.
    void Clear();
    // Places the piece as a clone of it was placed. Its scene object follows, if it has one.
    void Reset(const DiyObjData& other);
    // Returns true if both are the same piece at the same place.
    bool IsEqual(const DiyObjData& other) const;

    // Returns true if the piece isn't where the server has it. That lasts until Confirm is called with what was saved.
    bool IsChanged() const;
    void Confirm(const gsproto::furniture& saved);

    std::shared_ptr<DiyObjCfg> GetTemplate() const;
    int Type() const; // of the template; 0 without one

    // Pieces of the room itself can't be moved.
    bool IsFixedObj() const;

    bool CanDrag() const { return !IsFixedObj(); }

    // Returns its scene object, or null while it is stored, or if a scene stands in for it.
    Engine::Ref<Engine::SceneObject> Object() const;
    // Returns the cells that it offers, or null while it has no scene object.
    const RoomDiyGridInfo* Grid() const;

    // Turns the piece in place, and computes the cells that it covers anew; 0 only does the latter. Nothing happens
    // while it has no scene object.
    void OnRotate(int delta);
    // Puts the first of its cells there, or as near as the surface allows. It may end one cell beyond the edge.
    void SetStartPos(int x, int y);

    // Collects a drag, in cells. Returns true if that has moved the piece, by one cell at most.
    bool AddDeltaMove(float dx, float dy);
    void ResetDeltaMove();

    // Hangs the scene object and the node below those of the surface, at its cells.
    void UpdateObjPosition();
    void PlaceObject();
    Engine::Vec3 GetObjLocalPosition() const; // on the surface
    Engine::Vec3 GetObjPosition() const;      // in the world
    Engine::Vec3 GetObjPositionByCustomStartPos(std::uint32_t parentId, Engine::Vec2 start) const;

    const Engine::Rect& Region() const { return region; } // the cells that it covers; the maxima are the last ones

    SVector2 RegionSize() const { return regionSize; } // their number on both axes, less one

    std::uint32_t ObjId = 0;
    std::uint32_t ParentId = 0; // what it stands on; 0 while it is stored
    bool IsCompetition = false;
    std::shared_ptr<gsproto::furniture> dbData; // as the server has it; null for built-in pieces
    int ObjIndex = 0;                           // its template
    std::uint32_t RoomId = 0;                   // 0 while it is stored
    std::uint32_t StartX = 0;                   // the first cell on the surface
    std::uint32_t StartY = 0;
    std::uint32_t Rotate = 0; // degrees, below 360
    bool isNew = false;

    std::shared_ptr<RoomDiyPoolInfo> Pool; // its scene object; null until that is loaded
    std::weak_ptr<DiyNode> Node;           // its place in the shown room's tree

  private:
    Ptr Surface() const; // what it stands on, or null

    Engine::Rect region;
    SVector2 regionSize;
    CellDrag drag;

    DESCRIBE_CLASS(DiyObjData, ()); // in the source
};

class DiyNode : public TreeNode<DiyNode, DiyObjData> {
  public:
    static Ptr New(const DiyObjData::Ptr& piece, int depth) { return Create(piece, depth); }
};

// The pieces of the shown room.
class RoomDiyTree : public PieceTree<DiyNode, DiyObjData> {
  public:
    RoomDiyTree(); // with the house, its floor and walls alone

    void InitRoomNodes(int roomId);

    void DestroyRoomNodes() { DestroyNodes(); }
};
} // namespace Game
