/*
 * Makes an edit of a room undoable by keeping copies of its pieces. The copies are taken when the
 * edit begins; comparing them with the live pieces tells what has changed, and writing them back
 * and building the room anew undoes it. A second, single copy serves to undo one piece. The copies
 * must be taken before a reset or a comparison makes sense, and the end of the edit drops them.
 */
#include "features/cafe/room/editor/DiyRoomEditor.h"
#include "engine/reflect/Register.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/editor/RoomDiyGrids.h"
#include "features/cafe/room/editor/RoomDiyInput.h"
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/pieces/RoomDiySubScene.h"

REGISTER(Game::DiyRoomEditor)

namespace Game {
namespace {
// Returns the first view outside among some pieces, or null.
DiyObjData::Ptr FindOutdoor(const std::vector<DiyObjData::Ptr>& pieces) {
    for (const DiyObjData::Ptr& piece : pieces)
        if (piece->Type() == GirlsRooms().diyCfg->OutdoorType) return piece;
    return nullptr;
}
} // namespace

void DiyRoomEditor::OnBeginEditorMode() {
    OnCloneRoomObjs();
    GirlsRooms().girlController->HideAll();
}

void DiyRoomEditor::OnEndEditorMode() {
    // From here on `IsRoomDirty` compares with an empty list, so a furnished room would count as
    // changed until the next edit begins.
    Clear();
    GirlsRooms().OnDiyObjSelected(0);
    GirlsRooms().UpdateRoomData();
}

void DiyRoomEditor::Clear() {
    listClone.clear();
    objClone.reset();
}

void DiyRoomEditor::OnCloneRoomObjs() {
    listClone.clear();
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetRoomObjs()) listClone.push_back(piece->Clone());
}

void DiyRoomEditor::OnCloneObj(Id objId) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    // There is one such copy at a time: a new one replaces the last, and an unknown id leaves
    // none.
    objClone = piece ? piece->Clone() : nullptr;
}

bool DiyRoomEditor::OnResetCloneObj(Id objId) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    if (!piece || !objClone || objClone->ObjId != objId) return false;
    piece->Reset(*objClone);
    // The copy serves once; a second reset of the same piece needs a new `OnCloneObj`.
    objClone.reset();
    GirlsRooms().hintGridController->UpdateHintGridShow();
    return true;
}

void DiyRoomEditor::OnResetRoomObjs(const Engine::Callback<void()>& onComplete) {
    const auto& scenes = GirlsRooms().subScene;
    // Has to be asked before the room is cleared: with no view left in the room, `IsOutdoorDirty`
    // would say true each time.
    scenes->SetCacheSceneEnabled(!IsOutdoorDirty());
    OnClearRoomObjs();
    // Each piece gets its old data back before `InitRoomObjects` reads it to build the tree. The
    // copies stay, so the room can be reset again later.
    for (const DiyObjData::Ptr& clone : listClone)
        if (const auto piece = GirlsRooms().GetObjInfo(clone->ObjId)) piece->Reset(*clone);
    GirlsRooms().roomController->InitRoomObjects(GirlsRooms().RoomId(), [scenes, onComplete] {
        scenes->SetCacheSceneEnabled(false);
        onComplete();
    });
}

void DiyRoomEditor::OnClearRoomObjs() {
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetRoomObjs())
        GirlsRooms().roomController->OnRemoveObject(piece->ObjId);
    GirlsRooms().RevertThemeId();
}

bool DiyRoomEditor::IsOutdoorDirty() const {
    const auto now = FindOutdoor(GirlsRooms().diyTask->GetRoomObjs()), before = FindOutdoor(listClone);
    // Compares kinds, not ids, so swapping the view for another piece of the same kind is no
    // change. A missing view on either side counts as one, even if both lack it.
    return !now || !before || now->ObjIndex != before->ObjIndex;
}

bool DiyRoomEditor::IsRoomDirty() const {
    const int savedTheme = GirlsRooms().diyTask->GetRoomOriginalThemeID(GirlsRooms().RoomId());
    if (savedTheme >= 1 && savedTheme != GirlsRooms().ThemeID()) return true;
    // Goes pair by pair, so the same pieces in another order count as a change as well. A saved
    // theme below 1 isn't compared.
    return !std::ranges::equal(GirlsRooms().diyTask->GetRoomObjs(), listClone,
                               [](const auto& a, const auto& b) { return a->IsEqual(*b); });
}

int DiyRoomEditor::GetRoomObjCount() const { return static_cast<int>(GirlsRooms().diyTask->GetRoomObjs().size()); }

bool DiyRoomEditor::CheckPosValided(Id objId) const { return GirlsRooms().hintGridController->CheckValid(objId); }

DiyRoomEditor::Id DiyRoomEditor::CheckRoomObjPosValid(bool punch) const {
    Id count = 0;
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetRoomObjs()) {
        const bool isShown = piece->Object() != nullptr; // else nobody could move it
        if (!isShown || piece->IsFixedObj() || CheckPosValided(piece->ObjId)) continue;
        ++count;
        if (punch) GirlsRooms().DOPunchObj(piece->ObjId);
    }
    return count;
}

void DiyRoomEditor::OnPointerUI() {
    if (!RoomDiyInput::Instance) return;
    RoomDiyInput::Instance->SetPointerDownObjId(0);
    RoomDiyInput::Instance->onPointerUI = true;
}
} // namespace Game
