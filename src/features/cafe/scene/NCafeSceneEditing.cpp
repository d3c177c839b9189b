/*
 * Selects, moves, rotates, adds and removes furniture while a room is edited. The selection is
 * kept in nCurrGuid and decides which colliders are on. A touch on a grid becomes a cell, is
 * checked against blocked areas, fitted to the surface and handed to OnUpdateObjPosition, which
 * changes the scene tree, the item data and the object together. Adding moves an object that
 * exists already or loads one from the pool. Removing also takes out what stands on the piece,
 * after which default pieces can be put back. The walkable cells follow from the placement, so
 * they are updated after it.
 */
#include "core/Logger.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeAiItem.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/grid/NCafeGridController.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeHitGridController.h"
#include "features/cafe/scene/NCafeInput.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"

// What the player does with furniture.
namespace Game {
using Engine::Cut, Engine::Rect, Engine::Vec2;

namespace {
// Null covers three cases: no item, an item without a pool entry, and an entry without an object.
// Callers use it to ask whether a piece has something in the scene.
Engine::Ref<Engine::SceneObject> ObjectOf(const NCafeItemPtr& item) {
    return item && item->Pool ? item->Pool->Obj : nullptr;
}

void RefreshHitGrid() {
    NCafeManager::HitGrid->SetHitShow(true);
    NCafeManager::HitGrid->UpdateHitGrid(/*immediate=*/false);
}
} // namespace

// Returns true if a piece is selected afterwards. A guid that can't be selected is turned into 0,
// so tapping such an item clears the selection just as an explicit 0 does.
bool NCafeSceneController::OnDiyObjSelected(Guid guid) {
    const auto& utils = NCafeManager::Utils;
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    const bool isSelectable = utils->IsInSceneAndActive(item) && utils->IsNormalItem(item);
    if (!isSelectable) guid = 0;
    if (isSelectable) {
        // The tween is kept per object, so tapping a piece again while it still bounces doesn't
        // start a second bounce on top of the first.
        Engine::Tween& punch = objPunch[item->Pool->Obj->InstanceId()];
        if (!punch.IsPlaying()) punch = RoomDiyTools::DOPunchScale(item->Pool->Obj);
    }

    // Lua and the hit grid hear of a change of selection, not of a repeated tap. The last touched
    // cell belongs to the former piece's drag and is forgotten, or the new piece's first move onto
    // that cell would be ignored.
    if (guid != nCurrGuid) {
        nCurrGuid = guid;
        NCafeManager::Grid->ForgetLastTouchGrid();
        GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyObjSelected, {guid});
        NCafeManager::HitGrid->SetHitObject(guid);
        NCafeManager::HitGrid->UpdateHitGrid(/*immediate=*/true);
    }
    if (guid == 0) {
        nAddGuid = 0;
        SetAllItemsColliderEnabled(true);
        return false;
    }
    // The colliders are set even if the selection is the same, since AddDiyObj may have switched
    // them off in between.
    UpdateSelectedItemCollider(guid);
    // The piece's own collider went off with the others and has to come back on, after the call
    // above and not before it.
    if (const auto collider = RoomDiyTools::GetCollider(item->Pool->Obj)) collider->SetEnabled(true);
    return true;
}

// All normal items go off first, then the surfaces this piece may stand on come back on. In the
// reverse order the surfaces that are normal items would end up off.
void NCafeSceneController::UpdateSelectedItemCollider(Guid guid) {
    SetAllItemsColliderEnabled(false);
    SetItemAreaColliderEnabled(guid, true);
}

void NCafeSceneController::SetAllItemsColliderEnabled(bool enabled) {
    const auto& utils = NCafeManager::Utils;
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (utils->IsNormalItem(item) && utils->IsInSceneAndActive(item))
            if (const auto collider = utils->GetItemObjectShow(item)) collider->SetEabled(enabled);
}

// Works on items whose type is listed in the selected template's DicArea. Unlike the method above,
// it doesn't ask for normal items, so other kinds of surface are switched as well.
void NCafeSceneController::SetItemAreaColliderEnabled(Guid guid, bool enabled) {
    const NCafeItemPtr selected = NCafeManager::Data->GetItem(guid);
    if (!selected || !selected->Template) return;
    const auto& utils = NCafeManager::Utils;
    for (const auto& [other, item] : NCafeManager::Data->Items())
        if (std::ranges::count(selected->Template->DicArea, item->Type()) && utils->IsInSceneAndActive(item))
            if (const auto collider = utils->GetItemObjectShow(item)) collider->SetEabled(enabled);
}

void NCafeSceneController::HideGridAndHitGrid() {
    ShowObjGridList(0);
    for (const char* path : {"Cafe/Floor/grid_2", "Rest/Floor/grid_10"})
        if (const ObjectPtr grid = sceneRoot ? sceneRoot->Child(path) : nullptr) grid->SetActive(false);
    NCafeManager::HitGrid->Hide_AllHitGrid();
    // Dropping the selection also turns the colliders of the normal items back on, which a
    // selected piece keeps off.
    OnDiyObjSelected(0);
}

void NCafeSceneController::ShowObjGridList(Guid guid) { NCafeManager::Grid->OnObjectSelected(guid); }

// Here guid is the surface that was touched, not the piece. The cell is stored so that
// OnDiyGridTouchMove does nothing until the finger reaches another one.
void NCafeSceneController::OnDiyGridSelected(Guid guid, Vec3 pos, bool isAdd) {
    if (guid == 0) return;
    const SVector2 cell(NCafeManager::Grid->GetGridIndex(guid, pos));
    NCafeManager::Grid->SetLastTouchGridInfo(guid, cell.x, cell.y);
    GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyGridSelected, {guid, cell.x, cell.y, isAdd});
}

// Here guid is the surface under the finger, and the piece that moves is nCurrGuid. True means
// that the touch was handled as a drag, even if the cell is the same as before or is blocked and
// the piece stays where it is.
bool NCafeSceneController::OnDiyGridTouchMove(Guid guid, Vec3 pos) {
    if (!NCafeManager::Utils->IsEditorMode() || nCurrGuid == 0) return false;
    if (const auto room = NCafeManager::Data->GetArea(area)) room->ThemeGuid = 0;
    const SVector2 cell(NCafeManager::Grid->GetGridIndex(guid, pos));
    if (!NCafeManager::Grid->CheckIsLastTouchGrid(guid, cell.x, cell.y) &&
        GetObjIsValidGirdPos(nCurrGuid, guid, cell.x, cell.y)) {
        // A blocked cell isn't stored, so it is checked again on the next touch, while an accepted
        // one is skipped until the finger leaves it.
        NCafeManager::Grid->SetLastTouchGridInfo(guid, cell.x, cell.y);
        MoveItem(nCurrGuid, guid, cell.x, cell.y);
    }
    return true;
}

// The cell x, y is the middle of the piece. A missing item counts as an invalid position, and a
// surface without blocks accepts every cell. Edges of the surface are not looked at here;
// GetObjValidGirdPos deals with them.
bool NCafeSceneController::GetObjIsValidGirdPos(Guid guid, Guid parentGuid, int x, int y) const {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!item) return false;
    const auto rect = [](int xMin, int yMin, int width, int height) {
        return Rect{static_cast<float>(xMin), static_cast<float>(yMin), static_cast<float>(width),
                    static_cast<float>(height)};
    };
    const SVector2 size = item->RegionSize;
    const Rect cells = rect(x - size.x / 2, y - size.y / 2, size.x, size.y);
    return std::ranges::none_of(NCafeManager::Settings->GetBlocks(parentGuid), [&](const std::vector<int>& b) {
        // A block holds two corners, and its left edge is moved by one cell. {5, 2, 8, 4} becomes
        // x 4, y 2, width 3, height 2. A 2x2 piece at cell (5, 3) covers x 4 to 6 and y 2 to 4, so
        // it is refused. Entries with fewer than four numbers are skipped.
        return b.size() >= 4 && cells.Overlaps(rect(b[0] - 1, b[1], b[2] - b[0], b[3] - b[1]));
    });
}

// Turns the cell in the middle of a piece into its start corner, pushed back so that the piece
// fits on the surface. The result goes to OnUpdateObjPosition, which expects a corner. Without an
// item, or a surface with a loaded grid, the corner is (0, 0).
Vec2 NCafeSceneController::GetObjValidGirdPos(Guid guid, Guid parentGuid, int x, int y) const {
    if (guid == parentGuid) {
        Logger::Error("[GetObjValidGirdPos]: objid == parentId!!!");
        return {};
    }
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid), surface = NCafeManager::Data->GetItem(parentGuid);
    if (!item || !surface || !surface->Pool || !surface->Pool->Grid) return {};
    const Vec2 grid = surface->Pool->Grid->Size;
    const SVector2 size = item->RegionSize;
    // On a grid 20 cells wide, a piece 4 wide at x = 10 starts at 10 - 2 = 8. At x = 1 the start
    // would be -1 and becomes 0; at x = 19 it would be 17 and is held at 20 - 4 - 1 = 15.
    const int startX = std::min(std::max(0, x - size.x / 2), Cut(grid.x - size.x) - 1);
    const int startY = std::min(std::max(0, y - size.y / 2), Cut(grid.y - size.y) - 1);
    return {static_cast<float>(startX), static_cast<float>(startY)};
}

// Takes the cell in the middle, as the touch gives it. If the piece can't be put there, neither
// the walkable cells nor the hit grid is touched.
void NCafeSceneController::MoveItem(Guid guid, Guid gridGuid, int x, int y) {
    if (!OnUpdateObjPosition(guid, gridGuid, GetObjValidGirdPos(guid, gridGuid, x, y))) return;
    NCafeManager::Path->UpdateWalkable(area);
    RefreshHitGrid();
}

// The one place where a piece changes its surface: tree node, Parent and the object's parent have
// to agree. startPos is the corner, already fitted by the caller. Both items need an object and a
// tree node.
bool NCafeSceneController::OnUpdateObjPosition(Guid guid, Guid parentGuid, Vec2 startPos) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid), surface = NCafeManager::Data->GetItem(parentGuid);
    const ObjectPtr object = ObjectOf(item), carrier = ObjectOf(surface);
    if (guid == parentGuid || !object || !carrier) return false;

    const NCafeTreeNode::Ptr node = item->Node.lock(), below = surface->Node.lock();
    // A piece can't stand on what stands on it.
    if (!node || !below || !below->AddChild(node)) return false;
    // AddChild was the last step that can refuse, so from here on nothing fails and a refused move
    // leaves the item as it was.
    item->Parent = parentGuid;
    if (object->Parent() != carrier) object->SetParent(carrier);

    // Default items have no cell of their own; PlaceObject puts them at the origin of what carries
    // them. For the others, the cell must be stored before PlaceObject works out the position from
    // the item.
    if (!NCafeManager::Utils->IsDefaultItem(item)) {
        item->OnRotate(0);
        item->SetPos(Cut(startPos.x), Cut(startPos.y));
    }
    PlaceObject(*item);
    item->ResetDeltaMove();
    return true;
}

void NCafeSceneController::TouchMoveItem(float x, float y) {
    if (OnObjDeltaMove(nCurrGuid, x, y)) RefreshHitGrid();
}

// Shifts a piece by a fine offset kept in the item, without changing its cell or surface. System
// items don't move, and AddDeltaMove can turn the offset down, in which case the object stays put.
bool NCafeSceneController::OnObjDeltaMove(Guid guid, float deltaX, float deltaY) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!ObjectOf(item) || NCafeManager::Utils->IsSystemItem(item) || !item->AddDeltaMove(deltaX, deltaY)) return false;
    item->Pool->Obj->SetLocalPosition(item->CalcLocalPosition());
    return true;
}

bool NCafeSceneController::RotateSelectedItem(int delta) { return nCurrGuid != 0 && RotateItem(nCurrGuid, delta); }

// The item data turn first, since the object's position is calculated from them. An item without
// an object is still turned, and the walkable cells are updated for it too.
bool NCafeSceneController::RotateItem(Guid guid, int delta) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!item) return false;
    item->OnRotate(delta);
    if (const ObjectPtr object = ObjectOf(item)) object->SetLocalPosition(item->CalcLocalPosition());
    if (NCafeInput::Ins) NCafeInput::Ins->UpdateBoundSize();
    NCafeManager::Path->UpdateWalkable(area);
    // A turn can change the size of the piece, so the hit grid is made anew before it is updated;
    // after a move, an update is enough.
    NCafeManager::HitGrid->CreateHitGrid();
    NCafeManager::HitGrid->UpdateHitGrid(/*immediate=*/false);
    return true;
}

bool NCafeSceneController::AddDiyObj(Guid guid, Guid parentGuid, int x, int y, const Added& pOnAddComplete) {
    if (parentGuid == 0) {
        Logger::Error("NCafe: 放置物件parentGuid必须大于0");
        return false;
    }
    // Walkable cells and hit grid are brought up to date before the caller's own callback, which
    // can therefore rely on them. The lambda borrows this call's arguments, so it is valid only
    // while the call runs.
    return OnAddDiyObj(guid, parentGuid, x, y, [&](bool isAdded) {
        if (isAdded) {
            SetAllItemsColliderEnabled(false);
            SetItemAreaColliderEnabled(guid, false);
            NCafeManager::Path->UpdateWalkable(area);
            NCafeManager::HitGrid->UpdateHitGrid(/*immediate=*/false);
        }
        pOnAddComplete(isAdded);
    });
}

// Puts a piece on a surface in one of two ways: an existing object is moved, otherwise one is
// loaded and goes through OnObjectLoad. x, y is the middle cell in both. The surface must already
// be in the scene tree.
bool NCafeSceneController::OnAddDiyObj(Guid guid, Guid parentGuid, int x, int y, const Added& onComplete) {
    if (parentGuid == 0) {
        Logger::Error("NCafe: 内部错误,添加物件时parentGuid必须大于0");
        return false;
    }
    if (parentGuid == guid) {
        Logger::Error("NCafe: 内部错误");
        return false;
    }
    const NCafeItemPtr surface = NCafeManager::Data->GetItem(parentGuid);
    const NCafeTreeNode::Ptr carrier = surface ? surface->Node.lock() : nullptr;
    if (!carrier) {
        Logger::Error("场景树中找不到父节点");
        onComplete(false);
        return false;
    }
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!item) {
        Logger::Error("找不到家具数据，guid={0}", guid);
        return false;
    }

    nAddGuid = guid;
    if (ObjectOf(item)) {
        const Guid room = item->Room;
        if (!OnUpdateObjPosition(guid, parentGuid, GetObjValidGirdPos(guid, parentGuid, x, y))) return false;
        // A piece that has an object but room 0 isn't registered in a room yet. One that has a
        // room keeps it and has merely moved.
        if (room == 0) NCafeManager::Data->Place2Area(item, parentGuid, area);
    } else {
        NCafeManager::Pool->LoadItem(item->Id(), guid, nullptr, [&](const ObjectPtr& object) {
            if (!object) {
                nAddGuid = 0;
                onComplete(false);
                return;
            }
            NCafeManager::Data->Place2Area(item, parentGuid, area);
            // The node has to exist before OnUpdateObjPosition, which gives up on an item without
            // one.
            carrier->AddChild(NCafeTreeNode::New(item, -1));
            item->OnRotate(0); // for its size, on which the next line depends
            OnUpdateObjPosition(guid, parentGuid, GetObjValidGirdPos(guid, parentGuid, x, y));
            // The position was set in the line above, so OnObjectLoad is told not to set it again.
            OnObjectLoad(item, /*initPos=*/false);
            onComplete(true);
        });
    }

    // Looked up again, because the load above may have just created it. If there is still none,
    // the piece wasn't added and the result is false.
    const ObjectPtr object = ObjectOf(item);
    if (!object) return false;
    if (NCafeInput::Ins) NCafeInput::Ins->SetClickObj(object);
    return true;
}

// Parent 0 means that the piece isn't placed, so there is nothing to do. Without a tree node, just
// the item data are cleared.
void NCafeSceneController::OnRemoveObject(Guid guid) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!item || item->Parent == 0) return;
    const NCafeTreeNode::Ptr node = item->Node.lock();
    if (!node) {
        item->Clear();
        return;
    }
    // What stands on the piece goes before the piece itself, while its object is still there to
    // carry them.
    for (const NCafeTreeNode::Ptr& below : node->GetAllChild()) TakeOut(below->Data());
    TakeOut(item);
    NCafeManager::Path->UpdateWalkable(area);
}

// Takes out one piece, without the tree below it. The order matters: the steps up to the last need
// the object or the item's data, and UnloadItem gives the object back to the pool.
void NCafeSceneController::TakeOut(const NCafeItemPtr& item) {
    const ObjectPtr object = ObjectOf(item);
    if (!object) return;
    // The selection is dropped while the piece is still in place, so nCurrGuid doesn't go on
    // naming something that has left the room.
    if (item->Guid == nCurrGuid) OnDiyObjSelected(0);

    // Who uses the piece stays where she is; the piece itself leaves the list of actors.
    for (const auto& actor : object->AllBelow<NCafeAiChar>(Engine::Include::Inactive))
        if (actor->Object() != object) actor->Object()->SetParent(NCafeManager::Pool->Root());
    if (object->Get<NCafeAiItem>()) NCafeManager::Ai->DestroyAiObject(item->Guid);

    if (item->Template) {
        for (const int id : item->Template->AddObjs) {
            const auto companions = NCafeManager::Data->GetItemByTemplate(static_cast<std::uint32_t>(id), false);
            // With one item of the template, it must be the companion. With two or more, nothing
            // here tells which of them came with this piece, so they all stay.
            if (companions.size() == 1) OnRemoveObject(companions.front()->Guid);
        }
        const Guid pet = item->Template->PetType > 0 ? NCafeManager::Character->FindItemPet(item->Guid) : 0;
        if (pet != 0) NCafeManager::Ai->DestroyAiObject(pet);
    }

    NCafeManager::Data->Place2Area(item, 0, static_cast<NCafeAreaType>(item->Room));
    item->Clear();
    if (const NCafeTreeNode::Ptr node = item->Node.lock()) node->Destroy();
    // The entry is keyed by the object's instance id and would otherwise outlive the object's stay
    // in the scene.
    objPunch.erase(object->InstanceId());
    NCafeManager::Pool->UnloadItem(item->Id(), item->Guid);
}

void NCafeSceneController::RemoveAreaItems(NCafeAreaType room) {
    for (const NCafeItemPtr& item : NCafeManager::Data->GetAreaItems(room)) {
        if (!NCafeManager::Utils->IsCustomItem(item)) continue;
        OnRemoveObject(item->Guid);
        // Comes after the removal, because the method finds departed companions by their room
        // being 0.
        HandelDefaultShow(item);
    }
}

// Puts back what a removed piece had replaced. DefaultShow is the guid of an item, whereas AddObjs
// holds template ids, which is why the two are looked up in different ways. A DefaultShow of 0
// means that nothing was replaced.
void NCafeSceneController::HandelDefaultShow(const NCafeItemPtr& item) {
    if (!item || !item->Template || item->Template->DefaultShow == 0) return;
    const auto bringBack = [this](const NCafeItemTemplate& replacement) {
        if (replacement.DefaultShow != 0)
            OnAddDiyObj(replacement.DefaultShow, static_cast<Guid>(replacement.Parent), 0, 0, nullptr);
    };
    const auto companionsOf = [](const NCafeItemTemplate& row) {
        std::vector<NCafeItemPtr> companions;
        for (const int id : row.AddObjs)
            std::ranges::copy(NCafeManager::Data->GetItemByTemplate(static_cast<std::uint32_t>(id), /*onlyOne=*/true),
                              std::back_inserter(companions));
        return companions;
    };
    bringBack(*item->Template);

    // What has come and gone with the piece had replaced something, too.
    for (const auto& companion : companionsOf(*item->Template))
        if (companion->Room == 0) bringBack(*companion->Template);

    // The default piece has companions of its own, and those may name further default pieces, so
    // their templates are gone through as well.
    const NCafeItemPtr defaultItem = NCafeManager::Data->GetItem(item->Template->DefaultShow);
    if (!defaultItem || !defaultItem->Template) return;
    for (const auto& companion : companionsOf(*defaultItem->Template)) bringBack(*companion->Template);
}

void NCafeSceneController::UpdateDefaultObjShow() {
    const auto& utils = NCafeManager::Utils;
    for (const Guid guid : NCafeManager::Settings->DefaultItems()) {
        const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
        if (utils->IsInScene(item)) utils->SetActive(item->Pool->Obj, utils->GetRoomDefaultObjId(guid) == 0);
    }
}

// Keeps the outline on one item at a time. The last one is reset first; if it is the same item,
// the second call then has the final say.
void NCafeSceneController::ShowItemOutLine(Guid guid, bool IsShow) {
    NCafeManager::Camera->EnableMainCameraOutLine(IsShow);
    if (lastid != 0) SetOutLine(lastid, false);
    SetOutLine(guid, IsShow);
    lastid = guid;
}

void NCafeSceneController::SetOutLine(Guid guid, bool IsShow) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    // -1 leaves the choice to UpdateLayer. An item with ForYuLan set goes back to the preview's
    // layer instead of the ordinary floor layer when its outline ends.
    if (const ObjectPtr object = ObjectOf(item))
        UpdateLayer(object, IsShow, !IsShow && item->ForYuLan ? preview.Layer() : -1);
}

void NCafeSceneController::UpdateLayer(const ObjectPtr& tran, bool IsShow, int layer) {
    if (!tran) return;
    // The outline is a matter of layers: a negative number picks the outline layer or the floor
    // layer, depending on IsShow, and any other number is used as it is.
    if (layer < 0) layer = IsShow ? Engine::Layers::Number("BossColliderLayer") : Engine::Layers::DiyFloor;
    for (const auto& renderer : tran->AllBelow<Engine::Renderer>()) {
        const ObjectPtr& object = renderer->Object();
        // The search is by part of the name and minds capitals: "Chair_Red01" keeps its layer,
        // while "chair_red" is changed.
        const auto isNamed = [&](std::string_view part) { return object->Name().find(part) != std::string::npos; };
        const bool isMesh = renderer.As<Engine::MeshRenderer>() || renderer.As<Engine::SkinnedMeshRenderer>();
        if (isMesh && !isNamed("function") && !isNamed("Green") && !isNamed("Red")) object->SetLayer(layer);
    }
}
} // namespace Game
