/*
 * Draws a route over the ball as a ribbon mesh and lets the player look at a route or edit it by
 * tapping cells. BuildLine makes the mesh, and SweepLine animates it through a shader offset.
 * BeginMode hides the ribbon and marks the cells of the given route, and EndModes undoes both and
 * shows the cells' progress again. currWayPoins keeps the route as it was handed in, while
 * wayPoints holds the one being edited.
 */
#include "core/Lua.h"
#include "engine/time/Time.h"
#include "features/world/Ribbon.h"
#include "features/world/club/ClubWorld.h"
#include "game/config/settings/Localization.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/MessageBox.h"
#include <algorithm>

namespace Game {
using namespace Engine;

namespace {
constexpr float HalfRibbonWidth = 0.05f;
// The offset runs from 1 down to 1 - 1.5 = -0.5 in one sweep.
constexpr float SweepStart = 1;
constexpr float SweepLength = 1.5f;
} // namespace

// The ribbon

void ClubWorld::InitLines() {
    Way way;
    for (const auto& row : ClubMgr::Instance()->clubGridLine) way.push_back(row->GridId);
    BuildLine(way);
}

void ClubWorld::RefreshWay(const Way& way) {
    BuildLine(way);
    lineTime = 0;
}

void ClubWorld::BuildLine(const Way& way) {
    if (!objLine) objLine = Object()->Child("ball/line");
    // An empty route keeps the previous mesh. It also has to stop here because size() - 1 below
    // would wrap around.
    if (way.empty() || !objLine) return;
    realWayPointTime = eachWayPointShowTime * static_cast<float>(way.size());

    // Five cells make four quads; a single cell makes none and leaves an empty ribbon.
    const std::size_t count = way.size() - 1;
    Ribbon ribbon(count);
    for (std::size_t i = 0; i < count; ++i) {
        const GridInfo from = GridParents.Get(way[i]);
        const GridInfo to = GridParents.Get(way[i + 1]);
        if (!from || !to || !from->grid || !to->grid) continue; // a gap

        // Both ends lie at ballRaduis from the world's origin, along the up direction of their
        // cells.
        const Vec3 start = objLine->ToLocal(from->grid->Up() * ballRaduis);
        const Vec3 end = objLine->ToLocal(to->grid->Up() * ballRaduis);
        const Vec3 up = objLine->DirectionToLocal(from->grid->Up());
        // Perpendicular to the segment and to the cell's up direction, so the ribbon lies flat on
        // the ball.
        const Vec3 side = Cross(end - start, up).Normalized() * HalfRibbonWidth;
        // U follows the position in the route, so a gap doesn't shift the others: of four quads,
        // the second runs from 0.25 to 0.5.
        const float startU = static_cast<float>(i) / static_cast<float>(count);
        const float endU = static_cast<float>(i + 1) / static_cast<float>(count);
        ribbon.SetQuad(i, start, end, side, startU, endU);
    }

    if (!line) line = new Mesh("Route");
    ribbon.MoveInto(*line);
    objLine->GetOrAdd<MeshHolder>()->SetSharedMesh(line);
    if (!lineRender) lineRender = objLine->GetOrAdd<MeshRenderer>();
}

void ClubWorld::SweepLine() {
    // A hidden ribbon restarts its sweep from the beginning when it is shown again.
    if (!lineRender || !lineRender->IsActive()) {
        lineTime = 0;
        return;
    }
    lineTime += Time::Delta();
    // With a sweep of 2 seconds, the offset after 1 second is 1 - 1.5 * 1 / 2 = 0.25. Afterwards
    // the last offset stays for lineIntervalTime.
    if (lineTime <= realWayPointTime) {
        sweep.SetFloat("_U_offset", SweepStart - SweepLength * lineTime / realWayPointTime);
        lineRender->SetOverrides(sweep, 0);
    } else if (lineTime > realWayPointTime + lineIntervalTime) {
        lineTime = 0;
    }
}

// Looking at a route and editing it

void ClubWorld::PreviewEditWay(bool bEdit, const Way& way) {
    if (!bEdit) {
        EndModes();
        return;
    }
    BeginMode(way);
    bPreviewEditWay = true;
}

void ClubWorld::SetEditWay(bool bEdit, const Way& way) {
    if (!bEdit) {
        EndModes();
        return;
    }
    BeginMode(way);
    lineTime = 0;
    bEditWay = true;
}

void ClubWorld::BeginMode(const Way& way) {
    currWayPoins = Way(way); // it may be the very list that is emptied below
    // Cells raised by their progress are lowered too, so that only the route stands out.
    for (const auto& [id, info] : GridParents) MarkWayPoint(id, /*isMarked=*/false);
    ResetWayPoint();
    if (objLine) objLine->SetActive(false);
}

void ClubWorld::EndModes() {
    bPreviewEditWay = false;
    bEditWay = false;
    // The marks go first: removing them lowers cells, which would undo the progress shown by the
    // loop below.
    ClearEditWayPoint();
    for (const auto& [id, data] : ClubMgr::Instance()->GetClubBossGridData())
        if (const GridInfo info = GridParents.Get(id)) ShowProgressOf(*info, data);
    lineTime = 0;
    if (objLine) objLine->SetActive(true);
}

void ClubWorld::ResetWayPoint() {
    // Unmarks cells added since the mode began, before the route is put back as it was handed in.
    ClearEditWayPoint();
    wayPoints.cells = currWayPoins;
    for (const int cell : wayPoints.cells) MarkWayPoint(cell, /*isMarked=*/true);
}

void ClubWorld::ClearEditWayPoint() {
    for (const int cell : wayPoints.cells) MarkWayPoint(cell, /*isMarked=*/false);
    wayPoints.cells.clear();
}

void ClubWorld::MarkWayPoint(int cell, bool isMarked) {
    const GridInfo info = GridParents.Get(cell);
    if (!info) return;
    SetRaised(*info, isMarked);
    if (info->gridScript) info->gridScript->SetOutlineLayer(isMarked);
}

void ClubWorld::EditTap() {
    const auto& touches = Input::Touches();
    // Unlike Tap, a cancelled touch doesn't count here.
    const bool isTap = touches.size() == 1 && touches.front().phase == TouchPhase::Ended && !isMove;
    if (isTap && !CanvasCamera::IsPointerOverUI()) OnSelectWayPoint(touches.front().position);
}

void ClubWorld::OnSelectWayPoint(Vec2 point) {
    const int cell = CellAt(point);
    if (cell == 0) return;

    // Taken before the edit, since comparing sizes is how an added cell is told from a removed
    // one.
    const int count = static_cast<int>(wayPoints.cells.size());
    // Edit answers with the text key of its refusal, or with an empty one when the route has
    // changed.
    if (const auto refusal = wayPoints.Edit(cell, maxWayPoint); !refusal.empty()) {
        MessageBox::Simple(Localization::Get(std::string(refusal)));
        return;
    }
    const bool isAdded = std::ssize(wayPoints.cells) > count;
    // On removal Lua gets the old length, which is the removed cell's place counted from 1: taking
    // 13 off {14, 13} sends 2.
    MarkWayPoint(cell, isAdded);
    if (isAdded)
        Lua::Call("ClubCommon.OnEditWayAdd", cell);
    else
        Lua::Call("ClubCommon.OnEditWayRemove", count);
}
} // namespace Game
