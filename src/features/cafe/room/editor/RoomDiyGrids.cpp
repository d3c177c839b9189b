#include "features/cafe/room/editor/RoomDiyGrids.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"

namespace Game {
namespace {
const RoomDiyGridInfo* GridOf(std::uint32_t objId) {
    const auto piece = GirlsRooms().GetObjInfo(objId);
    const RoomDiyGridInfo* grid = piece ? piece->Grid() : nullptr;
    return grid && grid->Mesh ? grid : nullptr;
}
} // namespace

void RoomDiyGridController::OnObjectSelected(Id objId) {
    HideAllGrid();
    const auto selected = GirlsRooms().GetObjInfo(objId);
    if (!selected) return;
    for (const DiyObjData::Ptr& surface : GirlsRooms().diyTask->GetAreaObjs(objId)) {
        if (!surface->Pool) {
            RoomDiyTools::Error("OnObjectSelected Failed.", surface->ObjId);
            continue;
        }
        if (!surface->Grid()) continue;

        surface->Grid()->SetActive(true);
        surface->Grid()->UpdatePosition(selected, surface);
    }
    _isShow = true;
}

void RoomDiyGridController::HideAllGrid() {
    if (!_isShow) return;
    for (const DiyObjData::Ptr& piece : GirlsRooms().diyTask->GetAllObjs())
        if (piece->Grid()) piece->Grid()->SetActive(false);
    _isShow = false;
}

void RoomDiyGridController::SetLastTouchGridInfo(Id gridId, int x, int y) {
    nLastGridId = gridId;
    nLastGridX = x;
    nLastGridY = y;
}

bool RoomDiyGridController::CheckIsLastTouchGrid(Id gridId, int x, int y) const {
    return gridId == nLastGridId && x == nLastGridX && y == nLastGridY;
}

Engine::Vec2 RoomDiyGridController::GetGridIndex(Id gridId, Engine::Vec3 position) const {
    const auto* grid = GridOf(gridId);
    return grid ? grid->GetGridIndex(position) : Engine::Vec2();
}

Engine::Vec3 RoomDiyGridController::GetGridPosByIndex(Id gridId, int x, int y) const {
    const auto* grid = GridOf(gridId);
    return grid ? grid->GetGridPos(x, y) : Engine::Vec3();
}

void RoomDiyHintGridController::Init() {
    constexpr int AboveGrids = 20; // in the drawing order
    transParent = Engine::Scene::Find("Program", Engine::Include::Inactive);
    hintRed = transParent ? transParent->Child("HintRedGrid") : nullptr;
    hintGreen = transParent ? transParent->Child("HintGreenGrid") : nullptr;
    _hasCreateHintObj = false;
    hintShow = true;
    HideAll();

    const RoomDiyGridMat style = GirlsRooms().diyCfg->GridMat("normal");
    const auto paint = [](const ObjectPtr& hint, const std::vector<std::string>& paths) {
        const auto renderer = hint ? hint->Get<Engine::MeshRenderer>() : nullptr;
        const auto materials = CellMesh::LoadMaterials(paths, AboveGrids);
        if (renderer && !materials.empty()) renderer->SetSharedMaterials(materials);
    };
    paint(hintGreen, style.GreenPath);
    paint(hintRed, style.RedPath);
}

void RoomDiyHintGridController::OnDestroy() {
    currentHintId = 0;
    _hasCreateHintObj = false;
    hintRed = hintGreen = transParent = nullptr;
}

void RoomDiyHintGridController::HideAll() {
    for (const ObjectPtr& hint : {hintRed, hintGreen})
        if (hint) hint->SetActive(false);
}

void RoomDiyHintGridController::Park() {
    HideAll();
    for (const ObjectPtr& hint : {hintRed, hintGreen})
        if (hint) hint->SetParent(transParent);
    _hasCreateHintObj = false;
}

void RoomDiyHintGridController::SetHintGrid(Id objId) {
    if (objId != currentHintId) _hasCreateHintObj = false;
    currentHintId = objId;
    if (objId == 0) Park();
}

void RoomDiyHintGridController::SetHintShow(bool isShown) {
    hintShow = isShown;
    if (!isShown) HideAll();
}

void RoomDiyHintGridController::UpdateHintGridShow() {
    if (currentHintId == 0) return;
    HideAll();
    if (!hintShow || (!_hasCreateHintObj && !CreateHintGrid())) return;
    const ObjectPtr& hint = CheckValid(0) ? hintGreen : hintRed;
    if (hint) hint->SetActive(true);
}

bool RoomDiyHintGridController::CreateHintGrid() {
    const auto piece = GirlsRooms().GetObjInfo(currentHintId);
    const auto surface = piece ? GirlsRooms().GetObjInfo(piece->ParentId) : nullptr;
    if (!piece || !piece->Object() || !surface || !surface->Grid()) return false;

    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    const bool isOnWall = GirlsRooms().IsWall(surface->Type());
    const bool isOnFloor =
        surface->Type() == static_cast<int>(settings.FloorId) && piece->Type() != settings.CarpetType;
    const CellMesh::Layout layout{.size = piece->GetTemplate()->Size,
                                  .cell = surface->Grid()->Cell,
                                  .height = isOnWall    ? 0
                                            : isOnFloor ? settings.GridOffsetFloorY
                                                        : settings.GridOffsetY,
                                  .isVertical = isOnWall};
    DrawHint(hintRed, *piece, layout);
    DrawHint(hintGreen, *piece, layout);
    RoomDiyTools::Print("CreateHintGrid", currentHintId, layout.size.x, layout.size.y);
    _hasCreateHintObj = true;
    return true;
}

void RoomDiyHintGridController::DrawHint(const ObjectPtr& hint, const DiyObjData& piece,
                                         const CellMesh::Layout& layout) {
    if (!hint) return;
    CellMesh::Draw(hint->GetOrAdd<Engine::MeshHolder>(), layout);
    hint->SetActive(false);
    hint->SetParent(piece.Object());
    hint->SetLocalRotation(Engine::Rotation::Identity);
    hint->SetLocalPosition({0, -0.02f, 0});
}

bool RoomDiyHintGridController::CheckValid(Id checkId) const {
    const auto piece = GirlsRooms().GetObjInfo(checkId == 0 ? currentHintId : checkId);
    const auto surface = piece ? GirlsRooms().GetObjInfo(piece->ParentId) : nullptr;
    if (!surface || !surface->Grid()) return false;
    const Engine::Rect& cells = piece->Region();
    if (surface->Grid()->CheckOutOfRange(cells)) return false;

    const int carpet = GirlsRooms().diyCfg->CarpetType; // carpets lie below everything else
    for (const DiyNode::Ptr& node : GirlsRooms().roomController->GetChildNodes(surface->ObjId)) {
        const auto other = node->Data();
        if (!other || other == piece || other->IsFixedObj()) continue;
        const bool isInSameLayer = (other->Type() == carpet) == (piece->Type() == carpet);
        if (isInSameLayer && RoomDiyTools::RectOverlaps(cells, other->Region())) return false;
    }
    return std::ranges::none_of(GirlsRooms().diyCfg->GetBlockList(surface->ObjId), [&](const std::vector<int>& b) {
        return b.size() >= 4 && RoomDiyTools::RectOverlaps(cells, b[0], b[1], b[2], b[3]);
    });
}
} // namespace Game
