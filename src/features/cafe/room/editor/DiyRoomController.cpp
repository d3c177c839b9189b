/*
 * Keeps three things in step for the shown room: the data of the pieces, which `diyTask` hands
 * out, the tree of nodes that says what stands on what, and the models, which come from `diyPool`.
 * Adding a piece checks it, makes room, hangs its node under the surface, loads the model and then
 * places it; removing undoes this for the piece and what stands on it. A whole room is built from
 * the tree, node by node, and can wait for scenes on the way. The count `buildings` lets a late
 * load see that its room is gone. `Init` has to run first, for without a tree no room is built.
 */
#include "features/cafe/room/editor/DiyRoomController.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "engine/scene/Scene.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/RoomDiyGrids.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"

namespace Game {
using Id = DiyRoomController::Id;

namespace {
constexpr int DefaultView = 16; // the built-in view outside, which shows behind a window's

// What can't be dragged is skipped whichever way `isOn` goes, so callers may pass whole lists, and
// a surface of the house keeps its collider as it was.
void SetTouchable(const DiyObjData& piece, bool isOn) {
    if (!piece.CanDrag()) return;
    if (const auto collider = RoomDiyTools::GetCollider(piece.Object())) collider->SetEnabled(isOn);
}

// The limit itself is still built in: with a `MaxDefaultObjId` of 100, piece 100 is the house's
// and 101 the player's.
bool IsBuiltIn(Id objId) { return objId <= GirlsRooms().diyCfg->MaxDefaultObjId; }
} // namespace

void DiyRoomController::Init() {
    TransObjectRoot = Engine::Scene::Find("Program/DiyObjs", Engine::Include::Inactive);
    tree = std::make_unique<RoomDiyTree>();
}

void DiyRoomController::OnDestroy() {
    // A scene that is still loading compares this count when it arrives, and then does nothing.
    ++buildings;
    // The data of the pieces isn't destroyed here, so its links to models and nodes have to be
    // cut, or it would look loaded when the next scene starts.
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetAllObjs()) {
        piece->Pool.reset();
        piece->Node.reset();
    }
    tree.reset();
    _nCurrentObjectId = 0;
    nAddObjectId = 0;
}

bool DiyRoomController::OnSelectObject(Id objId) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    // A piece without a model, or one that can't be dragged, counts as a touch on nothing: the
    // selection ends and all movable pieces can be hit again.
    if (!piece || !piece->Object() || !piece->CanDrag()) {
        Select(0);
        nAddObjectId = 0;
        SetObjectesMeshColliderEnabled(true);
        return false;
    }

    RoomDiyTools::DOPunchScale(piece->Object());
    Select(objId);
    UpdateSelectedObjMeshCollider(objId);
    return true;
}

void DiyRoomController::Select(Id objId) {
    if (objId == _nCurrentObjectId) return;

    GirlsRooms().gridController->ForgetLastTouchGrid();
    // The event goes out before the field changes, so a handler that runs within the dispatch
    // still reads the old id from `nCurrentObjectId`. Selecting the same piece twice sends no
    // second event.
    GlobalEvent::DispatchLuaEvent(eEventName::OnCafeDiyObjSelected, {objId});
    _nCurrentObjectId = objId;
}

void DiyRoomController::UpdateSelectedObjMeshCollider(Id objId) {
    // First everything goes off, then the possible surfaces go on; the other way round, the
    // surfaces would be switched off again.
    SetObjectesMeshColliderEnabled(false);
    SetPutableMeshColliderEnabled(objId, true);
}

void DiyRoomController::SetObjectesMeshColliderEnabled(bool isOn) {
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetAllObjs()) SetTouchable(*piece, isOn);
}

void DiyRoomController::SetPutableMeshColliderEnabled(Id objId, bool isOn) {
    for (const DiyObjData::Ptr& surface : GirlsRooms().diyTask->GetAreaObjs(objId)) SetTouchable(*surface, isOn);
}

void DiyRoomController::SetChildsMeshColliderEnabled(Id objId, bool isOn) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    if (!piece) return;

    SetTouchable(*piece, isOn);
    if (const DiyNode::Ptr node = piece->Node.lock())
        for (const DiyNode::Ptr& below : node->GetAllChild())
            if (below->Data()) SetTouchable(*below->Data(), isOn);
}

// Returns an empty text if nothing speaks against adding a piece.
std::string DiyRoomController::ReasonAgainst(const DiyObjData& piece, const DiyObjData::Ptr& surface) const {
    // Room 0 is the store, so any other value means that the piece already stands somewhere.
    if (piece.RoomId != 0) return Engine::Text::Format("该物件房间id={0}不为0", piece.RoomId);
    if (!surface || !surface->Node.lock()) return "场景树中找不到父节点";

    const int most = piece.GetTemplate()->MaxCount;
    const auto others = GirlsRooms().diyTask->GetRoomObjsByType(piece.Type());
    // Only movable pieces are refused at the limit: with a `MaxCount` of 2 and two of the type in
    // the room, a third is turned down. A fixed one passes, because `MakeRoomFor` then clears the
    // others away.
    if (most > 0 && piece.CanDrag() && static_cast<int>(others.size()) >= most) return "场景中物件数量达到上限";
    return {};
}

// What can't be moved takes the place of its likes.
void DiyRoomController::MakeRoomFor(const DiyObjData& piece) {
    const auto row = piece.GetTemplate();
    if (row->MaxCount <= 0) return;

    const auto others = GirlsRooms().diyTask->GetRoomObjsByType(row->Type);
    // All of the type go, not just one: at a `MaxCount` of 1, the old wallpaper leaves before the
    // new one comes. For a movable piece nothing happens here, since `ReasonAgainst` has already
    // made sure that the count is below the limit.
    if (static_cast<int>(others.size()) >= row->MaxCount)
        for (const DiyObjData::Ptr& other : others) GirlsRooms().RemoveDiyObj(other->ObjId);
    // Hides the built-in piece that is being replaced, but leaves the default view on. It has to
    // follow the removals, because `OnRemoveObject` shows the built-in piece again.
    ShowDefault(row->DefaultShow, row->DefaultShow == DefaultView);
}

void DiyRoomController::ShowDefault(int objId, bool isShown) {
    const auto piece = objId == 0 ? nullptr : GirlsRooms().GetObjInfo(static_cast<Id>(objId));
    if (piece && piece->Object()) piece->Object()->SetActive(isShown);
}

// A result of true means that the adding has begun, not that it has succeeded: the model may come
// later, and `onAdded` then tells whether the piece got its place.
bool DiyRoomController::OnAddObject(Id objId, Id parentId, int x, int y, const std::function<void(bool)>& onAdded) {
    if (objId == parentId) {
        Engine::Log::Error("add obj failed. objid == parentid!!");
        return false;
    }

    const auto piece = GirlsRooms().GetObjInfo(objId), surface = GirlsRooms().GetObjInfo(parentId);
    if (!piece || !piece->GetTemplate()) {
        Logger::Error("RoomDiy: piece {0} is unknown", objId);
        return false;
    }
    if (const std::string reason = ReasonAgainst(*piece, surface); !reason.empty()) {
        Engine::Log::Error(reason);
        onAdded(false);
        return false;
    }

    // The order matters: `RoomId` must be set before `PlaceAdded` can fail, since `OnRemoveObject`
    // ignores pieces of room 0, and the node must hang in the tree before `OnUpdateObjPosition`
    // looks for it. The surface's node was checked by `ReasonAgainst`.
    MakeRoomFor(*piece);
    nAddObjectId = objId;
    // The id is unsigned, so a negative room would turn into a huge number; it becomes 0 instead.
    piece->RoomId = static_cast<Id>(std::max(GirlsRooms().RoomId(), 0));
    surface->Node.lock()->AddChild(DiyNode::New(piece, 0));

    const SVector2 start = GetObjValidGirdPos(objId, parentId, x, y);
    const auto place = [this, piece, parentId, start, onAdded](const auto&) {
        onAdded(PlaceAdded(*piece, parentId, start));
    };
    // A piece that still has its pool entry is placed at once, so `onAdded` can run before this
    // method returns.
    if (piece->Pool)
        place(piece->Object());
    else
        GirlsRooms().diyPool->LoadObject(piece->ObjIndex, objId, TransObjectRoot, place);
    return true;
}

// Returns false, and puts the piece back into the store, if it has neither a model nor a scene.
bool DiyRoomController::PlaceAdded(DiyObjData& piece, Id parentId, SVector2 start) {
    // With the parent set beforehand and the node already hung there, `OnUpdateObjPosition` finds
    // nothing to move in the tree and only places the model.
    piece.ParentId = parentId;
    if (piece.Pool) OnUpdateObjPosition(piece.ObjId, parentId, start);

    // A piece whose prefab is a scene may have no object of its own; the name of the scene is
    // enough for it to count as there.
    const bool isThere = piece.Pool && (piece.Pool->obj || !piece.Pool->sceneName.empty());
    if (!isThere) OnRemoveObject(piece.ObjId);
    return isThere;
}

SVector2 DiyRoomController::GetObjValidGirdPos(Id objId, Id parentId, int x, int y) const {
    if (objId == parentId) {
        Engine::Log::Error("[GetObjValidGirdPos]: objid == parentId!!!");
        return {};
    }
    const auto piece = GirlsRooms().GetObjInfo(objId), surface = GirlsRooms().GetObjInfo(parentId);
    if (!piece || !surface || !surface->Grid()) return {};

    const SVector2 size = piece->RegionSize();
    const Engine::Vec2 cells = surface->Grid()->Size;
    // Half the length, rounded down, leads from the middle to the first cell. Before the limits
    // apply, a length of 3 at cell 5 starts at 4 and covers 4 to 6; a length of 4 starts at 3 and
    // covers 3 to 6.
    const auto fit = [](int at, int length, float count) {
        const int last = Engine::Cut(count - static_cast<float>(length)) - 1;
        return std::min(std::max(0, at - length / 2), last);
    };
    return {fit(x, size.x, cells.x), fit(y, size.y, cells.y)};
}

bool DiyRoomController::OnUpdateObjPosition(Id objId, Id parentId, SVector2 start) {
    const auto piece = GirlsRooms().GetObjInfo(objId), surface = GirlsRooms().GetObjInfo(parentId);
    if (objId == parentId || !piece || !piece->Pool || !surface) return false;

    // The tree is changed first, and `ParentId` only once `AddChild` has agreed, so that a refused
    // move leaves data and tree as they were.
    if (parentId != piece->ParentId || !piece->Node.lock()) {
        const DiyNode::Ptr node = piece->Node.lock(), above = surface->Node.lock();
        if (!node || !above || !above->AddChild(node)) return false; // it would stand on itself
        piece->ParentId = parentId;
    }

    const auto object = piece->Object();
    if (!object) return false;
    if (surface->Pool && object->Parent() != surface->Object()) object->SetParent(surface->Object());
    // The cell `start` counts for movable pieces only; a fixed one finds its own place and ignores
    // it.
    if (piece->CanDrag()) {
        piece->OnRotate(0);
        piece->SetStartPos(start.x, start.y);
        object->SetLocalPosition(piece->GetObjLocalPosition());
    } else {
        piece->PlaceObject();
    }
    piece->ResetDeltaMove();
    return true;
}

bool DiyRoomController::OnRotateObj(int delta) {
    const auto piece = GirlsRooms().GetSelectedObjInfo();
    if (!piece || !piece->Object()) return false;

    piece->OnRotate(delta);
    piece->Object()->SetLocalPosition(piece->GetObjLocalPosition());
    return true;
}

bool DiyRoomController::OnObjDeltaMove(Id objId, float dx, float dy) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    // Data comes first: if `AddDeltaMove` refuses the step, the model stays too. Without a model
    // the step still counts and the result is true.
    if (!piece || !piece->CanDrag() || !piece->AddDeltaMove(dx, dy)) return false;
    if (piece->Object()) piece->Object()->SetLocalPosition(piece->GetObjLocalPosition());
    return true;
}

void DiyRoomController::Release(DiyObjData& piece) {
    RoomDiyTools::Print("OnRemoveObject", piece.ObjId);
    if (piece.ObjId == _nCurrentObjectId) { // its footprint hangs on the model
        GirlsRooms().SetHintGrid(0);
        Select(0);
    }
    // `ObjIndex`, `ObjId` and `Node` are read after this, so `Clear` has to leave them alone.
    piece.Clear();
    if (const DiyNode::Ptr node = piece.Node.lock()) node->Destroy();
    GirlsRooms().diyPool->ReleaseObject(piece.ObjIndex, piece.ObjId);
}

void DiyRoomController::OnRemoveObject(Id objId) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    // A piece in the store is left as it is, so removing one twice does no harm.
    if (!piece || piece->RoomId == 0) return;
    const DiyNode::Ptr node = piece->Node.lock();
    if (!node) {
        piece->Clear();
        return;
    }

    // What stands on the piece goes first, while its node still knows its children; `Release`
    // destroys that node.
    for (const DiyNode::Ptr& below : node->GetAllChild())
        if (const auto carried = below->Data()) Release(*carried);

    const auto row = piece->GetTemplate();
    Release(*piece);
    if (row) ShowDefault(row->DefaultShow, true);
}

bool DiyRoomController::OnRemoveCurrentSelectObject() {
    if (_nCurrentObjectId == 0) return false;

    OnRemoveObject(_nCurrentObjectId);
    // `Release` has normally cleared the selection and sent the event by now. This covers the
    // cases in which `OnRemoveObject` returned early, and sends none.
    _nCurrentObjectId = 0;
    return true;
}

std::vector<DiyNode::Ptr> DiyRoomController::GetChildNodes(Id objId) const {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    const DiyNode::Ptr node = piece ? piece->Node.lock() : nullptr;
    if (node) return node->Children;
    RoomDiyTools::Print("GetChildObjs failed.", objId);
    return {};
}

void DiyRoomController::InitRoomObjects(int roomId, const std::function<void()>& onComplete) {
    if (!tree) return;

    // Must rise before `LoadNext` runs, because each load remembers the count as it is then.
    ++buildings;
    tree->InitRoomNodes(roomId);
    // The list and the callback are shared, as the loop may end here and go on from a callback
    // after this method has returned.
    const auto loading = std::make_shared<Loading::element_type>(tree->GetAllNodes(), onComplete);
    LoadNext(loading, 0);
}

// A scene that stands in for a piece comes later; all else loads at once.
void DiyRoomController::LoadNext(const Loading& loading, std::size_t index) {
    const auto& nodes = loading->first;
    for (; index < nodes.size(); ++index) {
        const auto piece = nodes[index]->Data();
        if (!piece || IsBuiltIn(piece->ObjId)) continue;
        const auto surface = GirlsRooms().GetObjInfo(piece->ParentId);
        // The surface's model has to be there already, so the list must name a surface before what
        // stands on it. Otherwise the piece is passed over.
        if (!surface || !surface->Object()) continue;
        RoomDiyTools::Print("InitRoomObjects", index, piece->ObjIndex, piece->Type(), piece->ObjId);

        const auto row = piece->GetTemplate();
        // A scene interrupts the loop, and its callback resumes it. With five nodes and a scene at
        // index 2, nodes 0 to 2 are requested, the loop returns, and the arrival of the scene goes
        // on with 3 and 4. Scenes of one room are thus loaded one by one.
        const bool isLater = row && !row->Prefab.ends_with(".prefab");
        const auto onLoaded = [this, piece, loading, index, isLater, building = buildings](const auto&) {
            if (building != buildings) return; // another room was begun meanwhile
            piece->UpdateObjPosition();
            if (isLater) LoadNext(loading, index + 1);
        };
        GirlsRooms().diyPool->LoadObject(piece->ObjIndex, piece->ObjId, TransObjectRoot, onLoaded);
        if (isLater) return;
    }

    // Reached once the last node is done. If another room is begun while a scene is awaited, the
    // callback of the old one isn't called.
    if (loading->second) loading->second();
    UpdateDefaultObjShow();
}

void DiyRoomController::UpdateDefaultObjShow() {
    for (const int id : GirlsRooms().diyCfg->DefaultObjList)
        ShowDefault(id, GirlsRooms().diyTask->GetRoomDefaultObjId(id) == 0);
}

void DiyRoomController::OnRemoveRoomObject(int roomId) {
    if (roomId < 1 || !tree) return;

    // Only models and nodes go: unlike `OnRemoveObject`, this doesn't clear the pieces, so they
    // still belong to their room. The count rises first, so that a scene on its way isn't placed
    // any more.
    ++buildings;
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetRoomObjs(roomId))
        GirlsRooms().diyPool->ReleaseObject(piece->ObjIndex, piece->ObjId);
    tree->DestroyRoomNodes();
}
} // namespace Game
