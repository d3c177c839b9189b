#pragma once
#include "engine/scene/SceneObject.h"
#include "features/cafe/room/pieces/DiyObjData.h"
#include <functional>

namespace Game {
// The pieces in the shown room: selects, adds, moves, turns and removes them, and builds a room anew.
class DiyRoomController {
  public:
    using Id = std::uint32_t;

    void Init();
    void OnDestroy();

    // Returns true if the piece can be moved now. 0 is for none.
    bool OnSelectObject(Id objId);

    // What a touch can hit. Pieces of the room itself always stay as they are.
    void UpdateSelectedObjMeshCollider(Id objId); // only what the piece can be put on
    void SetObjectesMeshColliderEnabled(bool isOn);
    void SetPutableMeshColliderEnabled(Id objId, bool isOn);
    void SetChildsMeshColliderEnabled(Id objId, bool isOn); // the piece and all that stands on it

    // Puts a stored piece onto another one, at the cell nearest to the given one. `onAdded` gets false if the room
    // can't take it. Returns false then, too.
    bool OnAddObject(Id objId, Id parentId, int x, int y, const std::function<void(bool)>& onAdded);
    // Returns the first cell of a piece whose middle is at a cell.
    SVector2 GetObjValidGirdPos(Id objId, Id parentId, int x, int y) const;
    bool OnUpdateObjPosition(Id objId, Id parentId, SVector2 start);
    bool OnRotateObj(int delta); // the selected piece
    bool OnObjDeltaMove(Id objId, float dx, float dy);

    // Puts a piece, and all that stands on it, into the store.
    void OnRemoveObject(Id objId);
    bool OnRemoveCurrentSelectObject();
    std::vector<DiyNode::Ptr> GetChildNodes(Id objId) const;

    // Loads the furniture of a room, one piece after the other.
    void InitRoomObjects(int roomId, const std::function<void()>& onComplete);
    void UpdateDefaultObjShow(); // built-in pieces show while nothing stands in for them
    void OnRemoveRoomObject(int roomId);

    Id nCurrentObjectId() const { return _nCurrentObjectId; } // the selected piece, 0 for none

    Id nAddObjectId = 0; // the one added last

  private:
    using Loading = std::shared_ptr<std::pair<std::vector<DiyNode::Ptr>, std::function<void()>>>;

    void LoadNext(const Loading& loading, std::size_t index);
    std::string ReasonAgainst(const DiyObjData& piece, const DiyObjData::Ptr& surface) const;
    void MakeRoomFor(const DiyObjData& piece);
    bool PlaceAdded(DiyObjData& piece, Id parentId, SVector2 start);
    void Release(DiyObjData& piece);
    void ShowDefault(int objId, bool isShown);
    void Select(Id objId);

    Engine::Ref<Engine::SceneObject> TransObjectRoot; // where pieces are before they are placed
    Id _nCurrentObjectId = 0;
    std::unique_ptr<RoomDiyTree> tree; // while the scene is there
    int buildings = 0;                 // counts the rooms that were begun
};
} // namespace Game
