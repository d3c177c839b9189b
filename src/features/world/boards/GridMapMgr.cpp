/*
 * Builds an activity's board from a map prefab, fills its cells from script calls and puts the
 * token on it. InitMap checks a map before handing it to Build, which gives back the old board,
 * measures the new road in Locate and makes the cells in CreateGridInfo. SetWalkable and then
 * InitEvent turn cells into road and events; InitPlayer comes last, as it needs a walkable
 * neighbour to face. The state is kept in curMapInfo, which the static methods reach through Ins.
 */
#include "features/world/boards/GridMapMgr.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompentList.h"
#include <algorithm>

namespace Game {
using namespace Engine;
using Cell = GridMapMgr::Cell;
using ObjectPtr = GridMapMgr::ObjectPtr;

template <class Reader>
void GridMapMgr::DescribeMembers(Reader& d) {
    using Self = GridMapMgr;
    MEMBERS(Self, Ins, ConsumeVal, moveSpeedx, moveSpeedy, isEditor, FloorTpl, AirShipHeight, FloorTplScale,
            BOUNDARY_MAX_X, BOUNDARY_MIN_X, BOUNDARY_MAX_Z, BOUNDARY_MIN_Z, resetCamera, resetPos, cameraMoveSpeed,
            ChooseArrow, ChooseRing, effpos, pathIDLst, NowTargetPos)
    MEMBERS(Self, InitMap, SetWalkable, InitEvent, InitPlayer, UpdateItemInfo, CreateOneGridInfo, Clear, CheckHasPath,
            CheckPath, UpdateConsume, ClearHinderAndMove, DoBeginMove, BeginMove, Passed, CheckIsInMove, Check,
            CheckCanAndMoveTo, CheckFight, GoToItem, TouchItem, GetHinderEventID, CheckIsRoundGrid, MoveCamera,
            ResetCamera, CameraFollow, CheckHasUI)
    d.Member("curMapInfo", &Self::curMapInfo, ReadOnly, NotSaved);
    d.Member("ChangePlayerPos", &Self::DoBeginMove);
    d.Member("BeginMove2Target", &Self::BeginMove2Target, Defaults(0, Action()));
    d.Member("GetGridInfo", static_cast<Cell (Self::*)(int, int) const>(&Self::GetGridInfo));
    d.Member("GetGridInfo", Overload<void(Vec3, int&, int&)>(&Self::GetGridInfo));
}

REGISTER(GridMapMgr, GridMapMgr::GridItemType)
REGISTER_AS(GridInfo, "Game.GridMapMgr.GridInfo")
REGISTER_AS(GridMapInfo, "Game.GridMapMgr.GridMapInfo")

namespace {
// Cells are 2 units wide, so a marker up to a quarter of a cell off the centre still counts.
constexpr float MarkerReach = 0.5f; // from the centre of its cell
constexpr float RoadMargin = 1;
constexpr float CellsPerUnit = 0.5f;
constexpr float TokenHeight = 0.5f;
constexpr std::string_view TokenModel = "Character/daoju/Anniversary/anniversary_wj_001/anniversary_wj_001_mesh.prefab";
constexpr std::string_view PassedRoad = "Assets/_Game/AssetBundle/Materials/UI/anniversary_wj_002_t02.mat";

ObjectPtr FindRoad(const Ref<AutoGrid>& autoGrid, Vec3 centre) {
    if (!autoGrid || !autoGrid->road) return nullptr;
    for (const ObjectPtr& marker : autoGrid->road->Children())
        if (Distance(marker->Position(), centre) <= MarkerReach) return marker;
    return nullptr;
}

void GiveBack(ObjectPtr& object) {
    if (object) AssetCache::Free(object);
    object = nullptr;
}

// Undoes SetRoadPassed too: the marker belongs to the map, and if the cache hands that map out
// again, it would still show the roads passed before. Cells that weren't repainted have no
// freshRoad.
void GiveBack(GridInfo& cell) {
    GiveBack(cell.obj);
    const auto marker = cell.freshRoad && cell.road ? cell.road->Get<MeshRenderer>() : nullptr;
    if (marker) marker->SetSharedMaterial(cell.freshRoad);
}

// With isOpenAlready the animator goes straight to the opened state; otherwise the "open" flag
// lets it play the opening. Objects without an animator are skipped.
void Open(const ObjectPtr& object, std::string_view openState, bool isOpenAlready) {
    const auto animator = object ? object->Get<Animator>() : nullptr;
    if (!animator) return;
    if (isOpenAlready)
        animator->Play(openState);
    else
        animator->SetBool("open", true);
}
} // namespace

// Its life

void GridMapMgr::Enabled() { Ins = this; }

// The fresh info has to be there before the script is called, since LoadCurMapInfo fills it
// through InitMap. InitMap also needs the Ins that Enabled sets.
void GridMapMgr::Started() {
    curMapInfo = std::make_shared<GridMapInfo>();
    if (isEditor)
        InitEditorMap();
    else
        Lua::Call("GridActLogic.LoadCurMapInfo");
}

void GridMapMgr::Frame() {
    ResetCamera();
    GetPlayerInput();
    UpdateMove();
    UpdateTargetEff();
    UpdateCameraMove();
}

void GridMapMgr::LateFrame() {
    if (Ins == this && curMapInfo->IsInMove) CameraFollow();
}

void GridMapMgr::Disabled() {
    DamageCompentList::Instance().Clear();
    if (Ins == this) Ins = nullptr;
}

// Building the board

bool GridMapMgr::InitMap(const Table& tab) {
    const auto path = tab ? tab->Get<std::string>("Prefab") : std::nullopt;
    if (!Ins || !path) return false;

    // The new map is loaded and checked before Build touches the old one, so a failure leaves the
    // current board whole.
    const ObjectPtr map = AssetCache::Alloc(*path, AssetType::Prefab);
    if (!map) return false;
    const auto autoGrid = map->Get<AutoGrid>();
    if (!autoGrid || !autoGrid->road) {
        Logger::Error("The board's map \"{0}\" has no road.", *path);
        AssetCache::Free(map);
        return false;
    }
    Ins->Build(map, autoGrid);
    return true;
}

// The order matters. Cells restore their markers while the old map is still held, and then the map
// goes. Clear drops the choice before UpdateTargetEff hides the marks, and Locate sets the size
// that CreateGridInfo reads. The token is kept, and TeamPos stays old until InitPlayer.
void GridMapMgr::Build(const ObjectPtr& map, const Ref<AutoGrid>& autoGrid) {
    for (const auto& column : curMapInfo->GridArr)
        for (const Cell& cell : column) GiveBack(*cell);
    GiveBack(curMapInfo->map);

    curMapInfo->map = map;
    curMapInfo->autoGrid = autoGrid;
    map->SetParent(Object());
    curMapInfo->movePath.clear();
    curMapInfo->IsInMove = false;
    Clear();
    UpdateTargetEff();
    Locate();
    CreateGridInfo();
}

// Measures a square from the outermost markers. With x from 0 to 10 and z from 0 to 6, the side is
// 10 + 2 = 12, which gives 12 * 0.5 = 6 cells along both axes. The shorter axis gets spare cells.
// A road without markers leaves the last size in place.
void GridMapMgr::Locate() {
    const auto markers = curMapInfo->autoGrid->road->Children();
    if (markers.empty()) return;

    const auto [left, right] = std::ranges::minmax(markers, {}, [](const ObjectPtr& m) { return m->Position().x; });
    const auto [near, far] = std::ranges::minmax(markers, {}, [](const ObjectPtr& m) { return m->Position().z; });
    BOUNDARY_MIN_X = left->Position().x;
    BOUNDARY_MAX_X = right->Position().x;
    BOUNDARY_MIN_Z = near->Position().z;
    BOUNDARY_MAX_Z = far->Position().z;

    const float side = std::max(BOUNDARY_MAX_X - BOUNDARY_MIN_X, BOUNDARY_MAX_Z - BOUNDARY_MIN_Z) + 2 * RoadMargin;
    const int count = Cut(side * CellsPerUnit);
    GridCount = {count, count};
    LeftDown = {BOUNDARY_MIN_X - RoadMargin, 0, BOUNDARY_MIN_Z - RoadMargin};
    LeftUp = LeftDown + Vec3{0, 0, side};
    RightDown = LeftDown + Vec3{side, 0, 0};
    RightUp = LeftDown + Vec3{side, 0, side};
}

// GridArr is indexed by x first, then y. A new cell is closed even where a marker stands, until
// SetWalkable opens it.
void GridMapMgr::CreateGridInfo() {
    const Vec2 size = CellSize();
    curMapInfo->GridX = size.x;
    curMapInfo->GridY = size.y;
    curMapInfo->GridArr.clear();
    for (int x = 0; x < GridCount.x; ++x) {
        auto& column = curMapInfo->GridArr.emplace_back();
        for (int y = 0; y < GridCount.y; ++y) {
            const Cell cell = CreateOneGridInfo();
            cell->coordinate = {x, y};
            cell->pos = CellCentre(cell->coordinate);
            cell->itemId = GridInfo::NoRoad;
            cell->IsCanMove = false;
            cell->road = FindRoad(curMapInfo->autoGrid, cell->pos);
            column.push_back(cell);
        }
    }
}

// 40 units over 20 cells keep the cells 2 units wide, so the first centre is at -20 + 1 = -19.
void GridMapMgr::InitEditorMap() {
    if (!FloorTpl) return;

    constexpr float HalfSide = 20;
    if (!FloorTpl->Get<Collider>()) FloorTpl->Add<BoxCollider>();
    GridCount = {20, 20};
    LeftDown = {-HalfSide, 0, -HalfSide};
    LeftUp = {-HalfSide, 0, HalfSide};
    RightUp = {HalfSide, 0, HalfSide};
    RightDown = {HalfSide, 0, -HalfSide};
    BOUNDARY_MIN_X = BOUNDARY_MIN_Z = -HalfSide;
    BOUNDARY_MAX_X = BOUNDARY_MAX_Z = HalfSide;
    CreateGridInfo();
    for (const auto& column : curMapInfo->GridArr) {
        for (const Cell& cell : column) {
            const ObjectPtr floor = Scene::Copy(FloorTpl, {.parent = Object()});
            floor->SetLocalScale(Vec3::One * FloorTplScale);
            floor->SetPosition(cell->pos);
        }
    }
}

Cell GridMapMgr::CreateOneGridInfo() { return std::make_shared<GridInfo>(); }

// Also withdraws a granted move that still waits for the camera, since IsMoveGranted reads
// moveEndCall. The cost is reported last, once it is zero.
void GridMapMgr::Clear() {
    if (!Ins) return;
    GridMapInfo& info = *Ins->curMapInfo;
    info.lastClickPoint.reset();
    info.lastClickPointConsume = 0;
    info.lastClickPointCanArrive = false;
    info.moveEndCall = {};
    info.resetCameraEndCall = {};
    Ins->resetCamera = true;
    Ins->resetPos.reset();
    Ins->UpdateConsume();
}

// Cells

Cell GridMapMgr::GetGridInfo(int x, int y) const {
    const auto& cells = curMapInfo->GridArr;
    const bool isThere =
        x >= 0 && x < static_cast<int>(cells.size()) && y >= 0 && y < static_cast<int>(cells[x].size());
    return isThere ? cells[x][y] : nullptr;
}

// Without an active board the result is (0, 0). Points beyond the board give indices outside it,
// such as -1.
void GridMapMgr::GetGridInfo(Vec3 pos, int& x, int& y) {
    const Int2 cell = Ins ? Ins->CellBelow(pos) : Int2();
    x = cell.x;
    y = cell.y;
}

Cell GridMapMgr::CellOfActive(int x, int y) { return Ins ? Ins->GetGridInfo(x, y) : nullptr; }

// Sets CanPass, so call it before InitEvent, which closes the cell again for blocking events.
// EventID has to be set before SetRoadPassed, which reports it to the script.
void GridMapMgr::SetWalkable(int x, int y, int nEvent, int id, bool passed) {
    const Cell cell = CellOfActive(x, y);
    if (!cell) return;
    cell->ID = id;
    cell->itemId = 0;
    cell->IsCanMove = true;
    cell->CanPass = true;
    cell->EventID = nEvent;
    cell->Passed = passed;
    if (passed) SetRoadPassed(cell);
}

void GridMapMgr::InitEvent(int x, int y, const Table& tab) {
    const Cell cell = CellOfActive(x, y);
    if (!cell) return;
    if (!tab) {
        cell->Passed = true;
        SetRoadPassed(cell);
        return;
    }

    cell->EventType = tab->Get<int>("EventType").value_or(0);
    cell->Path = tab->Get<std::string>("Prefab").value_or("");
    const LuaTable offset = tab->Get<LuaTable>("PrefabOffset").value_or(LuaTable());
    const auto part = [&](const char* axis) { return offset.Get<float>(axis).value_or(0); };
    cell->PrefabOffset = {part("x"), part("y"), part("z")};
    Ins->CreatePrefab(cell);
    if (cell->EventType >= GridInfo::FirstBlockingType) cell->CanPass = false;
}

// May run again for the same cell, so the former object goes back first. The offset's y is a
// height of its own, not added to the cell's: y = 1 puts the object at height 1. On a passed cell
// the object is shown opened at once.
void GridMapMgr::CreatePrefab(const Cell& cell) {
    GiveBack(cell->obj);
    if (!cell->Path.empty()) cell->obj = AssetCache::Alloc(cell->Path, AssetType::Prefab);
    if (cell->obj) {
        const Vec3 offset = cell->PrefabOffset;
        cell->obj->SetParent(Object());
        cell->obj->SetPosition({cell->pos.x + offset.x, offset.y, cell->pos.z + offset.z});
    }
    if (!cell->Passed) return;
    if (cell->EventType >= GridInfo::FirstBarrierType)
        SetPassHinder(cell, /*isOpenAlready=*/true);
    else
        SetOpenBox(cell, /*isOpenAlready=*/true);
}

void GridMapMgr::SetRoadPassed(const Cell& cell) {
    const auto marker = cell->road ? cell->road->Get<MeshRenderer>() : nullptr;
    if (!marker) return;
    // Kept from the first repaint alone: on a second call the marker already wears the passed
    // material, and saving that would lose the fresh one.
    if (!cell->freshRoad) cell->freshRoad = marker->SharedMaterial();
    marker->SetSharedMaterial(Assets::Load<Material>(PassedRoad, Assets::Way::Temp10));
    Lua::Call("GridActLogic.UpdateDiscoveryProcess", cell->EventID);
}

void GridMapMgr::SetPassHinder(const Cell& cell, bool isOpenAlready) {
    Open(cell->obj, "anniversary_zhangai_open", isOpenAlready);
}

void GridMapMgr::SetOpenBox(const Cell& cell, bool isOpenAlready) {
    Open(cell->obj, "anniversary_box_opened", isOpenAlready);
}

// Going from an item to 0 gives the object back and opens the cell. NoRoad is refused, so this
// call can't set it.
void GridMapMgr::UpdateItemInfo(int x, int y, int itemId) {
    const Cell cell = CellOfActive(x, y);
    if (!cell || itemId == GridInfo::NoRoad) return;
    if (cell->itemId != 0 && itemId == 0 && cell->obj) {
        GiveBack(cell->obj);
        cell->IsCanMove = true;
    }
    cell->itemId = itemId;
}

// The token

void GridMapMgr::InitPlayer(int startPointX, int startPointY) {
    if (!Ins) return;
    Ins->InitAirship();
    const Cell cell = Ins->GetGridInfo(startPointX, startPointY);
    const Cell face = Ins->GetFaceGrid(startPointX, startPointY);
    if (!cell || !face) return;

    const ObjectPtr& token = Ins->curMapInfo->airship;
    token->SetPosition({cell->pos.x, TokenHeight, cell->pos.z});
    token->SetForward(face->pos - cell->pos);
    Ins->curMapInfo->TeamPos = cell->coordinate;
    Ins->CameraFollow();
}

// Runs once and outlives a change of map. The token is an empty object that carries the model, so
// it can travel even if the model isn't found.
void GridMapMgr::InitAirship() {
    if (curMapInfo->airship) return;
    curMapInfo->airship = Scene::New("Airship");
    if (const ObjectPtr model = AssetCache::Alloc(TokenModel, AssetType::Prefab, Vec3{0, AirShipHeight, 0}))
        model->SetParent(curMapInfo->airship);
    if (ChooseArrow) curMapInfo->Arrow = Scene::Copy(ChooseArrow);
    if (ChooseRing) curMapInfo->Ring = Scene::Copy(ChooseRing);
}

// Tries the neighbours in the order listed. The first walkable one that isn't passed wins; failing
// that, the first walkable one. From (0, 0) in a row along x, (0, 1) is closed and (-1, 0) is
// null, so the token faces (1, 0).
Cell GridMapMgr::GetFaceGrid(int x, int y) const {
    Cell walkable;
    for (const Int2 beside : {Int2{x, y + 1}, Int2{x - 1, y}, Int2{x + 1, y}, Int2{x, y - 1}}) {
        const Cell cell = GetGridInfo(beside.x, beside.y);
        if (!cell || !cell->IsCanMove) continue;
        if (!cell->Passed) return cell;
        if (!walkable) walkable = cell;
    }
    return walkable;
}
} // namespace Game
