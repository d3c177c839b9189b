/*
 * Runs the decoration of the shown area and the preview of themes, each as a pair of start and end
 * calls that switch walkable grids, characters and the manager's state. Decoration starts with a
 * snapshot of the player's pieces and of the area's theme; the reset methods write it back, and
 * IsRoomDirty compares against it. Ending drops the snapshot and keeps the changes, so a reset has
 * to come before the end. UpdateSeat stands apart from this and brings the customers' seats into
 * line with the furniture.
 */
#include "features/cafe/editor/NCafeEditorController.h"
#include "core/Logger.h"
#include "engine/containers/OrderedSet.h"
#include "engine/reflect/Register.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeHitGridController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include <algorithm>
#include <limits>

namespace Game {
REGISTER(NCafeEditorController)

using enum NCafeAreaType;
using Manager = NCafeManager;

namespace {
// Returns true if the room has got back what a theme had borrowed for another one.
bool LacksPieces(NCafeAreaType room) {
    // A piece that the data lists for the room but that has no object in the scene counts as
    // missing; one is enough.
    return std::ranges::any_of(Manager::Data->GetAreaItems(room), [](const NCafeItemPtr& item) {
        return Manager::Utils->IsCustomItem(item) && !(item->Pool && item->Pool->Obj);
    });
}
} // namespace

void NCafeEditorController::OnLeave() {
    Clear();
    if (Manager::Inited()) Manager::Ins->SetState(NCafeState::Normal);
}

void NCafeEditorController::StartEditorMode() {
    constexpr std::uint32_t DefaultTheme = 1;
    const NCafeAreaType shown = Manager::Scene->Area();
    // The snapshot comes first, so that the clones show the pieces as they stood before the player
    // touches them.
    OnCloneItems();
    // Every area other than the cafe itself is edited on the grid of the rest room.
    Manager::Path->UpdateWalkable(shown == Cafe ? CafeEditor : RestEditor);
    const auto area = Manager::Data->GetArea(shown);
    themeId = area ? area->ThemeGuid : DefaultTheme;
    Manager::Camera->OnEnterEditor(shown);
    Manager::Ins->SetState(NCafeState::Editor);
    Manager::Character->ShowAreaCharacters(shown, /*bShow=*/false); // which depends on the state
    Manager::Character->ToggleEffect(false);
}

void NCafeEditorController::EndEditorMode() {
    const NCafeAreaType shown = Manager::Scene->Area();
    Manager::Character->ToggleEffect(true);
    Manager::Camera->OnExitEditor(shown);
    // Has to precede ShowAreaCharacters, which depends on the state.
    Manager::Ins->SetState(NCafeState::Normal);
    Manager::Path->UpdateWalkable(shown);
    Manager::Ai->OnDiyEditFinish();
    Manager::Character->ShowAreaCharacters(shown, /*bShow=*/true);
    Clear();
    Manager::Utils->UpdateNavMeshObstacle(shown);
    Manager::Utils->UpdateBossPosition();
    Manager::Scene->HideGridAndHitGrid();
}

void NCafeEditorController::StartThemeYulanMode() {
    // The preview covers both rooms, whichever is shown, so its start and end loop over the two,
    // while decoration handles only the shown area.
    for (const NCafeAreaType area : {Cafe, Rest}) Manager::Character->ShowAreaCharacters(area, /*bShow=*/false);
    for (const NCafeAreaType area : {CafeEditor, RestEditor}) Manager::Path->UpdateWalkable(area);
}

void NCafeEditorController::EndThemeYulanMode() {
    Manager::Ins->SetState(NCafeState::Normal);
    for (const NCafeAreaType area : {Cafe, Rest}) Manager::Path->UpdateWalkable(area);
    Manager::Ai->OnDiyEditFinish();
    for (const NCafeAreaType area : {Cafe, Rest}) Manager::Character->ShowAreaCharacters(area, /*bShow=*/true);
    Clear();
    for (const NCafeAreaType area : {Cafe, Rest}) Manager::Utils->UpdateNavMeshObstacle(area);
}

void NCafeEditorController::OnCloneItems() {
    clones.clear();
    // Takes the pieces of all rooms, not just of the shown one, because a theme can borrow from
    // another room and a reset must be able to give those back.
    for (const auto& [guid, item] : Manager::Data->Items())
        if (Manager::Utils->IsCustomItem(item)) clones.push_back(item->Clone());
}

void NCafeEditorController::OnCloneItem(std::uint32_t guid) {
    const Item item = Manager::Data->GetItem(guid);
    itemClone = item ? item->Clone() : nullptr;
}

void NCafeEditorController::RestoreTheme() const {
    if (const auto area = Manager::Data->GetArea(Manager::Scene->Area())) area->ThemeGuid = themeId;
}

bool NCafeEditorController::OnResetClone(std::uint32_t guid) {
    const Item item = Manager::Data->GetItem(guid);
    // Nothing has been changed yet when this fails, be it for another guid, a missing piece or a
    // snapshot already used.
    if (!itemClone || itemClone->Guid != guid || !item) return false;

    RestoreTheme();
    // The exchange empties `itemClone`, so a snapshot serves for one reset and a second call
    // returns false.
    item->Copy(*std::exchange(itemClone, nullptr));
    item->OnRotate(0);
    // Copying changes the piece's data; its object in the scene, if it has one, is moved to match
    // here.
    if (item->Pool && item->Pool->Obj) item->Pool->Obj->SetLocalPosition(item->CalcLocalPosition());
    Manager::Path->UpdateWalkable(Manager::Scene->Area());
    Manager::HitGrid->UpdateHitGrid(/*immediate=*/false);
    return true;
}

void NCafeEditorController::OnReset() { OnResetRoomObjs({}); }

void NCafeEditorController::OnResetRoomObjs(const Engine::Callback<void()>& onComplete) {
    const NCafeAreaType shown = Manager::Scene->Area();
    RestoreTheme();
    // The order counts: the shown area is emptied, the data goes back to the clones, and only then
    // is the scene filled again, from the restored data.
    Manager::Scene->RemoveAreaItems(shown);
    Manager::Data->ResetAreaItems(shown, clones);
    Manager::Scene->ResetAreaItems(shown, onComplete);
    // Pieces that return to other rooms have no object there yet, so just those rooms are filled
    // again. `onComplete` belongs to the shown area and doesn't wait for them.
    for (const NCafeAreaType room : {Cafe, Rest, Dorm, Outdoor})
        if (room != shown && LacksPieces(room)) Manager::Scene->ResetAreaItems(room, nullptr);
    Manager::Camera->UpdateRoomWall(/*refresh=*/true);
}

void NCafeEditorController::OnClearRoomObjs() {
    // The clones are left alone, so OnReset can still bring the pieces back.
    Manager::Scene->RemoveAreaItems(Manager::Scene->Area());
    Manager::Camera->UpdateRoomWall(/*refresh=*/true);
}

bool NCafeEditorController::IsRoomDirty() const {
    // Looks at the pieces of all rooms in the snapshot. Pieces acquired since then have no clone
    // and don't count, and without a snapshot the answer is false.
    return std::ranges::any_of(clones,
                               [](const Item& clone) { return !clone->IsEqual(Manager::Data->GetItem(clone->Guid)); });
}

NCafeEditorController::Item NCafeEditorController::GetClonedItem(std::uint32_t guid) const {
    const auto clone = std::ranges::find(clones, guid, [](const Item& one) { return one->Guid; });
    return clone == clones.end() ? nullptr : *clone;
}

void NCafeEditorController::Clear() {
    clones.clear();
    itemClone = nullptr;
}

std::uint32_t NCafeEditorController::GetUnvalidItemCount(NCafeAreaType type, bool isPunch) const {
    std::uint32_t count = 0;
    for (const Item& item : Manager::Data->GetAreaItems(type)) {
        if (Manager::Utils->IsDefaultItem(item) || Manager::Utils->IsSystemItem(item)) continue;
        if (Manager::HitGrid->CheckItemPosValid(item->Guid)) continue;
        // A piece without an object in the scene is counted too; it just can't jump.
        ++count;
        if (isPunch && item->Pool && item->Pool->Obj) RoomDiyTools::DOPunchScale(item->Pool->Obj);
    }
    return count;
}

void NCafeEditorController::UpdateSeat() {
    const auto& utils = Manager::Utils;
    constexpr std::uint32_t SeatsPerItem = 10;
    Engine::OrderedSet<std::uint32_t> reachable;
    // Asked once for the whole cafe: if the way from the door is blocked, no place is reachable
    // and all seats go.
    const bool isDoorOpen = utils->IsDoor2BaitaiReachable();

    for (const Item& item : Manager::Data->GetAreaItems(Cafe)) {
        if (!utils->IsCustomItem(item) || utils->IsDefaultItem(item)) continue;
        const auto places = utils->GetItemPoints(item->Guid, "biz_");
        if (places.empty() || !isDoorOpen || !utils->IsGirl2TableReachable(item)) continue;
        // Keeps the seat numbers within 32 bits. The highest guid let through is 429496728, whose
        // last seat is 4294967289.
        if (item->Guid > std::numeric_limits<std::uint32_t>::max() / SeatsPerItem - 1) {
            Logger::Error("NCafe: item {0} cannot have seats, its guid is too high.", item->Guid);
            continue;
        }
        // At most ten places, or the numbers would run into the next piece: guid 12 owns the seats
        // 120 to 129, and 130 is the first of guid 13.
        for (std::uint32_t index = 0; index < std::min<std::size_t>(places.size(), SeatsPerItem); ++index)
            if (utils->IsGuest2SeatReachable(item, places[index])) reachable.Add(item->Guid * SeatsPerItem + index);
    }

    // Loops over a copy, because DeleteSeat changes the list.
    for (const auto& seat : std::vector(Manager::Data->Seats())) {
        if (reachable.contains(seat->Guid)) continue;
        // The customer's actor goes first, while the seat still tells his guid.
        if (seat->guest) Manager::Ai->DestroyAiObject(seat->guest->Guid);
        Manager::Data->DeleteSeat(seat->Guid);
    }
    // Only missing seats are made, as empty ones; a seat that is there already keeps its customer.
    for (const std::uint32_t guid : reachable)
        if (!Manager::Data->GetGuestSeat(guid)) Manager::Data->UpdateSeatGuest(guid, /*customer=*/0, 0, 0, 0, 0);
}
} // namespace Game
