#pragma once
#include "features/cafe/room/pieces/DiyObjData.h"

namespace gsproto {
struct roomData;
struct UpdateHouseReq;
} // namespace gsproto

namespace Game {
// All pieces and rooms of the house that is shown: the built-in ones, and a role's furniture. While that is another
// role's, the player's own are kept aside.
class RoomDiyTask {
  public:
    using Id = std::uint32_t;
    using Pieces = std::vector<DiyObjData::Ptr>;
    using Rooms = std::vector<std::shared_ptr<gsproto::roomData>>;
    static constexpr int CurrentRoom = -1;

    // Adds a piece, or changes it. One of an unknown kind is logged and left out.
    void UpdateObjInfo(Id objId, Id parentId, int objIndex, Id roomId);
    void UpdateObjInfo(const gsproto::furniture& record);
    bool RemoveObj(Id objId); // also from the scene; false if there is none

    // ListObjs and RoomObjs are lists of a moment; these make them anew.
    void UpdateObjList();
    void UpdateRoomObjs();
    void UpdateRoomList(const Rooms& list);

    DiyObjData::Ptr GetObjInfo(Id objId) const { return DicObjs.Get(objId); }

    DiyObjData::Ptr GetObjInfoByTemplateID(int objIndex) const; // the first one, or null
    const Pieces& GetAllObjs();
    Pieces GetRoomObjs(int roomId = CurrentRoom) const; // furniture alone; that of room 0 is in the store

    Pieces GetAllNonEquipObjs() const { return GetRoomObjs(0); }

    Pieces GetFixedObjs() const; // the built-in ones
    Pieces GetRoomObjsByType(int type) const;
    Pieces GetAreaObjs(Id objId) const; // on which a piece can be put
    // Returns the first of some pieces, or of the current room's, that stands in for a built-in one; 0 for none.
    Id GetRoomDefaultObjId(int defaultId, const std::optional<Pieces>& among = std::nullopt) const;

    bool HasNewObj() const;
    int GetObjCount(int objIndex) const;

    bool HaveGot(int objIndex) const { return GetObjCount(objIndex) > 0; }

    int GetRoomObjCount(int roomId, int objIndex) const;
    bool SearchObjInRoom(int objIndex) const;
    DiyObjData::Ptr GetRandomObjInRoom(int objIndex) const; // or null
    int GetRoomOriginalThemeID(int roomId) const;           // as the server has it; 0 for none

    // Names of layers.
    std::string GetObjLayers(Id objId) const;
    static std::string GetObjLayerByIndex(int index); // by the part of the room that carries a piece

    // Drops the furniture, and with `bRemove` takes it out of the scene.
    void Clear(bool bRemove = true);
    void RecordMyData(); // puts the own house aside
    void ResetMyData();  // brings it back
    void ForgetAll();    // both houses; only the built-in pieces stay

    // Returns the ids of what a save must send: changed pieces of the current room, and those taken back to the store.
    std::vector<Id> SaveTask();
    void Confirm(const gsproto::UpdateHouseReq& saved); // the server has them now

    bool IsMe() const;

    std::optional<Rooms> rooms; // absent until a house is there
    std::uint64_t RoleId = 0;   // whose house it is; 0 for nobody's

  private:
    using Dictionary = Engine::OrderedMap<Id, DiyObjData::Ptr>;

    Dictionary DicObjs;
    Pieces ListObjs, RoomObjs;
    Dictionary myDicObjs;
    Rooms myRooms;

    DESCRIBE_CLASS(RoomDiyTask, ()); // in the source
};
} // namespace Game
