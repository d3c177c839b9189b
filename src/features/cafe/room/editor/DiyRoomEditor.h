#pragma once
#include "engine/routine/Callback.h"
#include "features/cafe/room/pieces/DiyObjData.h"

namespace Game {
// One edit of the shown room: remembers how its furniture stood, so that the scripts can undo what was done to one
// piece or to all, and tells what has changed.
class DiyRoomEditor {
  public:
    using Id = std::uint32_t;

    void OnBeginEditorMode();
    void OnEndEditorMode();

    void OnDestroy() { Clear(); }

    void OnCloneObj(Id objId);
    bool OnResetCloneObj(Id objId); // false if another piece was remembered, or none
    void OnCloneRoomObjs();
    void OnResetRoomObjs(const Engine::Callback<void()>& onComplete);
    void OnClearRoomObjs(); // puts all of the room's furniture into the store

    bool IsOutdoorDirty() const; // the view outside is another one than at the beginning
    bool IsRoomDirty() const;
    int GetRoomObjCount() const;
    bool CheckPosValided(Id objId) const;
    // Returns how many pieces may not stand where they are, and with `punch` lets them swell for a moment.
    Id CheckRoomObjPosValid(bool punch) const;
    void OnPointerUI(); // the running touch is the user interface's
    void Clear();

  private:
    DiyObjData::Ptr objClone;
    std::vector<DiyObjData::Ptr> listClone;

    DESCRIBE_CLASS(DiyRoomEditor, ()) {
        MEMBERS(DiyRoomEditor, OnBeginEditorMode, OnEndEditorMode, OnCloneObj, OnResetCloneObj, OnCloneRoomObjs,
                OnResetRoomObjs, OnClearRoomObjs, IsOutdoorDirty, IsRoomDirty, GetRoomObjCount, CheckPosValided,
                CheckRoomObjPosValid, OnPointerUI, Clear)
    }
};
} // namespace Game
