/*
 * Builds the club's ball of cells and keeps it in step with the progress in ClubMgr. Build fills
 * GridParents over several frames; RefreshGrid later swaps the objects inside those entries, which
 * the selection and the labels rely on. Choosing a cell or going back only records the poses and
 * resets lerpTime, and Frame then advances the flight. Labels are placed last in each frame, from
 * where the cells and the camera then are.
 */
#include "features/world/club/ClubWorld.h"
#include "core/Lua.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/Loading.h"
#include <charconv>

namespace Game {
using namespace Engine;
using ObjectPtr = ClubWorld::ObjectPtr;

template <class Reader>
void ClubWorld::DescribeMembers(Reader& d) {
    using Self = ClubWorld;
    MEMBERS(Self, ballRaduis, root, ball, startCameraPos, minCameraPos, maxCameraPos, centerCameraPos, infoScaleCurve,
            moveToCenterCurve, moveBackCurve, selectEffPath, ballBoundaryRender, ballBoundaryColor, moveSpeedx,
            moveSpeedy, maxAngleX, minAngleX, maxAngleY, minAngleY, ZoomSpeed, startMoveTime, moveToCenterTime,
            startLerpPoint, gridMoveHight, effectScaleY, isHideBlood, bTest, eachWayPointShowTime, lineIntervalTime,
            maxWayPoint)
    d.Member("GridParents", &Self::GridParents, ReadOnly, NotSaved);
    d.Member("infoLinks", &Self::infoLinks, ReadOnly, NotSaved);
    // Writing goes through the setter, so that curGrid changes together with the number.
    d.Property("CurSelectGrid", &Self::CurSelectGrid, &Self::SetCurSelectGrid);
    MEMBERS(Self, OnEnter, RefreshGrid, OnClickGrid, InitScreenCenterPos, LuaCallMoveBack, SetLevelInfo, InitInfo,
            InitLines, RefreshWay, SetMaxEidtWayCount, ResetWayPoint, ClearEditWayPoint, GetEditWayPoint,
            OnSelectWayPoint)
    d.Member("PreviewEditWay", &Self::PreviewEditWay, Defaults(Way()));
    d.Member("SetEditWay", &Self::SetEditWay, Defaults(Way()));
}

REGISTER(ClubWorld)
REGISTER_AS(ClubGridInfo, "Game.ClubWorld.GridInfo")
REGISTER_AS(ClubMappingLink, "Game.ClubWorld.MappingLink")

namespace {
constexpr int MaxCellId = 1353;
constexpr int CellsPerFrame = 300;
constexpr float BuildProgress = 0.9f;
// Divides by more than MaxCellId, so the bar stays below 1 until Build is done: cell 301 gives
// about 0.92, and even cell 1353 would give only 0.997. Keep the divisor above MaxCellId.
constexpr float ProgressPerCell = 0.1f / 1400;
constexpr float TouchReach = 100;

// Returns 0 if the name is no number.
int CellNumber(const std::string& name) {
    // The whole name has to be the number: "12" gives 12, while "12a" and an empty name give 0.
    int number = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    return error == std::errc() && end == name.data() + name.size() ? number : 0;
}

std::string PivotName(int id) {
    const std::string digits = std::to_string(id);
    // Pads to three digits: 7 becomes "jichu007" and 1353 "jichu1353". The sizes are unsigned, so
    // 3 - 4 would wrap to a huge count without the test.
    return "jichu" + std::string(digits.size() < 3 ? 3 - digits.size() : 0, '0') + digits;
}
} // namespace

// Its life

void ClubWorld::Created() {
    const auto camera = Camera::Main();
    cameraTrans = camera ? camera->Object() : nullptr;
    // Needs cameraTrans from the line above.
    PlaceCamera(PoseOf(startCameraPos));
    startLerpPoint = Clamp01(startLerpPoint);
    isAutoMoving = true; // until the cells stand and the opening flight is over
    lineTime = eachWayPointShowTime;
    const auto effect = selectEffPath.empty() ? nullptr : Assets::Load<SceneObject>(selectEffPath, Assets::Way::Temp10);
    if (effect) {
        objSelectEff = Scene::Copy(effect);
        objSelectEff->SetActive(false);
    }
    FadeRing(0);
}

void ClubWorld::Frame() {
    // Editing the route takes over the touches and holds any flight where it is. A preview only
    // stops the sweep and the repeated opening; cells can still be tapped.
    if (bEditWay) {
        HandleTouches();
        EditTap();
    } else {
        if (!bPreviewEditWay) {
            SweepLine();
            if (std::exchange(bTest, false)) PlayOpening();
        }
        if (!isAutoMoving) {
            HandleTouches();
            Tap();
        }
        // lerpTime from 0 up means that a flight is on, and isMoveToCenter tells its direction.
        if (lerpTime >= 0 && isMoveToCenter)
            MoveToCenter();
        else if (lerpTime >= 0)
            MoveBack();
    }
    // Comes after all motion, or the labels would trail the ball and the camera by a frame.
    FollowCells();
}

void ClubWorld::Destroyed() {
    GridParents.clear();
    infoLinks.clear();
}

// Building the cells

void ClubWorld::OnEnter(const Action& callback) {
    // Two builds at once would both add cells, so a new one ends the old, whose callback is then
    // not reached.
    building.Stop();
    building = Start(Build(callback));
}

// The callback is taken by value because the routine goes on after OnEnter has returned, when a
// reference could dangle.
Routine ClubWorld::Build(Action callback) {
    Loading::SetProgress(BuildProgress);
    co_await NextFrame();
    // Also clears what an interrupted build has left behind.
    RemoveCells();
    int handled = 0;
    for (int id = 1; id <= MaxCellId; ++id) {
        // Counts all numbers, even those that give no cell, so the 1353 numbers are spread over
        // five frames.
        if (handled == CellsPerFrame) {
            Loading::SetProgress(BuildProgress + static_cast<float>(id) * ProgressPerCell);
            co_await NextFrame();
            handled = 0;
        }
        AddCell(id);
        ++handled;
    }
    InitLines();
    PlayOpening();
    Loading::SetProgress(1);
    // Comes last because scripts call InitInfo from here, which finds only cells that are already
    // in GridParents.
    callback();
}

void ClubWorld::AddCell(int id) {
    const ClubMgr& map = *ClubMgr::Instance();
    const auto row = map.GetBossMap(id);
    const auto kind = row ? map.GetBossGird(row->GridTypeId) : nullptr;
    const ObjectPtr pivot = kind && root ? root->Child(PivotName(id)) : nullptr;
    if (!pivot) return;

    const auto data = map.GetClubBossGridData(id);
    const std::string& path = ClubMgr::PathOf(*kind, data);
    const ObjectPtr cell = NewCell(path, pivot, id);
    if (!cell) return;
    // Cells without a level stay out of GridParents, so they can't become curGrid, and RefreshGrid
    // passes them by.
    if (row->LevelId <= 0) {
        decoration.push_back(cell);
        return;
    }
    const auto info = std::make_shared<ClubGridInfo>(ClubGridInfo{pivot, cell, cell->Get<ClubGrid>(), path});
    GridParents[id] = info;
    if (data) ShowProgressOf(*info, data);
}

void ClubWorld::RemoveCells() {
    for (const auto& [id, info] : GridParents)
        if (info->grid) Scene::Destroy(info->grid);
    for (const ObjectPtr& cell : decoration)
        if (cell) Scene::Destroy(cell);
    GridParents.clear();
    decoration.clear();
    infoLinks.clear();
    lastGrid = nullptr;
    // Ends a flight under way, whose cells are gone.
    lerpTime = -1;
    // Has to follow the clearing of GridParents, so that curGrid becomes null and doesn't hold on
    // to a removed cell.
    SetCurSelectGrid(0);
    ShowSelection(false);
}

ObjectPtr ClubWorld::NewCell(const std::string& path, const ObjectPtr& pivot, int id) const {
    const auto prefab = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    // The check lets the callers use gridScript without testing it for null.
    if (!prefab || !prefab->Get<ClubGrid>()) return nullptr;
    const ObjectPtr cell = Scene::Copy(prefab, {.parent = pivot});
    cell->SetLocalPosition({});
    // CellAt reads the cell's number back from this name.
    cell->SetName(std::to_string(id));
    return cell;
}

void ClubWorld::ShowProgressOf(ClubGridInfo& info, const ClubMgr::Data& data) {
    SetRaised(info, data->IsRaised());
    info.gridScript->SetOutlineLayer(data->IsFinished());
    // IsBegun means 0 < curScore < MaxScore, so the division below can't be by zero: 40 of 100
    // fills 0.4 of the bar.
    if (isHideBlood || !data->IsBegun()) return;
    info.gridScript->ShowOrHideBlood(curSelectGrid == 0);
    info.gridScript->SetMask(static_cast<float>(data->curScore) / static_cast<float>(data->MaxScore));
}

void ClubWorld::SetRaised(ClubGridInfo& info, bool isRaised) const {
    info.isPosUp = isRaised;
    if (info.grid) info.grid->SetPosition({0, isRaised ? gridMoveHight : 0, 0});
}

void ClubWorld::RefreshGrid() {
    const ClubMgr& map = *ClubMgr::Instance();
    // Visits only cells with a progress entry; the others keep their looks.
    for (const auto& [id, data] : map.GetClubBossGridData()) {
        const GridInfo info = GridParents.Get(id);
        const auto row = map.GetBossMap(id);
        const auto kind = row ? map.GetBossGird(row->GridTypeId) : nullptr;
        if (!info || !kind) continue;

        if (const std::string& path = ClubMgr::PathOf(*kind, data); path != info->gridPath) {
            const ObjectPtr cell = NewCell(path, info->parent, id);
            // The old object goes only once the new one stands. If loading fails, gridPath stays
            // as it was, so the next refresh tries again.
            if (!cell) continue;
            Scene::Destroy(info->grid);
            info->grid = cell;
            info->gridScript = cell->Get<ClubGrid>();
            info->gridPath = path;
            // The labels hold the object itself and would otherwise follow the destroyed one.
            for (ClubMappingLink& link : infoLinks)
                if (link.gridId == id) link.worldTrans = cell;
            // A new object starts unraised, and while a route is edited or previewed the step
            // below doesn't run to raise it.
            SetRaised(*info, info->isPosUp);
        }
        if (!bEditWay && !bPreviewEditWay) ShowProgressOf(*info, data);
    }
}

// Choosing a cell

void ClubWorld::SetCurSelectGrid(int gridId) {
    curSelectGrid = gridId;
    // Null for 0 and for a cell that wasn't built, so users of curGrid must test it even when
    // curSelectGrid is set.
    curGrid = GridParents.Get(gridId);
}

void ClubWorld::OnClickGrid(int gridId) {
    const auto row = ClubMgr::Instance()->GetBossMap(gridId);
    if (!row || row->LevelId < 1 || gridId == curSelectGrid || !ball) return;

    startSequence.Kill();
    // The ball's rotation is kept only when no cell was chosen; going from cell to cell leaves the
    // one from before the first choice.
    if (curSelectGrid == 0)
        orgBallRot = ball->Rotation();
    else
        lastGrid = curGrid;
    cameraFrom = PoseOf(cameraTrans);
    SetCurSelectGrid(gridId);
    isMoveToCenter = true;
    lerpTime = 0;
    curBallRot = ball->Rotation();
    // Without a known centre the ball keeps its rotation and only the camera flies.
    centerBallRot = curBallRot;
    if (curGrid && curGrid->parent && centerInitialRot)
        centerBallRot = *centerInitialRot * curGrid->parent->LocalRotation().Inverse();
    // The 0 says that the flight has only begun. Lua counts 0 as true, so a script has to compare
    // the number.
    Lua::Call("ClubCommon.OnClickGrid", gridId, 0);
}

void ClubWorld::LuaCallMoveBack() {
    if (curSelectGrid == 0) return;
    cameraFrom = ZoomPose();
    // Must be read before the selection is cleared, which drops curGrid.
    lastGrid = curGrid;
    SetCurSelectGrid(0);
    lerpTime = 0;
    isMoveToCenter = false;
}

void ClubWorld::InitScreenCenterPos(Vec2 point) {
    const auto camera = Camera::Main();
    if (centerInitialRot || !camera || !cameraTrans) return;

    const Pose before = PoseOf(cameraTrans);
    // The ray has to start from where the camera will stand before a chosen cell. The camera is
    // put back before this call returns.
    PlaceCamera(PoseOf(centerCameraPos));
    const auto ray = camera->ScreenToRay(point);
    const Hit hit = Physics::Ray(ray.origin, ray.direction, TouchReach, Layers::Mask({"background"}));
    // The ball's centre is the origin, so the point that was hit is also its direction. If nothing
    // is hit, the value stays empty and a later call can still set it.
    if (hit) centerInitialRot = Rotation::Between(Vec3::Up, hit.point);
    PlaceCamera(before);
}

int ClubWorld::CellAt(Vec2 screenPoint) {
    const auto camera = Camera::Main();
    if (!camera) return 0;
    const auto ray = camera->ScreenToRay(screenPoint);
    const auto cells = Layers::Mask({"BossColliderLayer", "DiyWall"});
    const Hit hit = Physics::Ray(ray.origin, ray.direction, TouchReach, cells);
    return hit ? CellNumber(hit.collider->Object()->Name()) : 0;
}

// What follows the cells on the screen

void ClubWorld::SetLevelInfo(const ObjectPtr& node) {
    if (node) rectLevelInfo = node->Get<UiRect>();
}

void ClubWorld::InitInfo(const ObjectPtr& node) {
    if (!node) return;
    for (const ObjectPtr& label : node->Children()) {
        const int id = CellNumber(label->Name());
        // Labels without a number or a built cell are left out. Links are only appended, and
        // RemoveCells clears them, so call this once for each node after a build.
        if (const GridInfo info = GridParents.Get(id))
            infoLinks.push_back({id, CanvasCamera::Camera(), node->Get<UiRect>(), label->Get<UiRect>(), info->grid});
    }
}

Vec3 ClubWorld::SurfacePoint(const ObjectPtr& cell, bool isRaised) const {
    // Takes only the direction from the cell, whose turn places it on the ball: with the default
    // sizes the point is 53.9 from the centre, or 54.2 if raised.
    return cell->Up() * (ballRaduis + (isRaised ? gridMoveHight : 0));
}

bool ClubWorld::PlaceOnScreen(const Ref<UiRect>& element, const Ref<UiRect>& parent, const Ref<Camera>& uiCamera,
                              Vec3 point) const {
    const auto camera = Camera::Main();
    const Vec3 seen = camera ? camera->WorldToScreen(point) : Vec3();
    Vec2 local;
    // Points behind the camera have no positive depth and would land mirrored on the screen. An
    // element that isn't seen keeps its last place.
    const bool isSeen = seen.z > 0 && parent && parent->ScreenToLocal(seen.XY(), uiCamera, local);
    if (isSeen) element->SetAnchoredPosition(local);
    return isSeen;
}

void ClubWorld::FollowCells() {
    for (const ClubMappingLink& link : infoLinks) {
        if (!link.parent || !link.uiRect || !link.worldTrans || !link.uiRect->Object()->IsActive()) continue;
        const auto info = GridParents.find(link.gridId);
        const Vec3 point = SurfacePoint(link.worldTrans, info != GridParents.end() && info->second->isPosUp);
        // With an empty curve the labels keep the scale they have.
        if (cameraTrans && !infoScaleCurve.keys.empty()) {
            const float scale = infoScaleCurve.At(Distance(point, cameraTrans->Position()));
            link.uiRect->Object()->SetLocalScale(Vec3::One * scale);
        }
        PlaceOnScreen(link.uiRect, link.parent, link.uiCamera, point);
    }

    // The level's panel follows the chosen cell and stays where it is once none is chosen.
    if (!rectLevelInfo || !rectLevelInfo->Object()->IsActive() || !curGrid || !curGrid->grid) return;
    const ObjectPtr parent = rectLevelInfo->Object()->Parent();
    PlaceOnScreen(rectLevelInfo, parent ? parent->Get<UiRect>() : nullptr, CanvasCamera::Camera(),
                  SurfacePoint(curGrid->grid, curGrid->isPosUp));
}
} // namespace Game
