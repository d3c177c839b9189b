/*
 * Chooses a way for the current girl, walks her along it and shows it. A tap or GoToItem leads to
 * CheckCanAndMoveTo, which stores the way in movePath and tells the script; the walk begins when
 * DoBeginMove is called. UpdateMove then steers her through MoveDir, and on arrival the callback
 * updates the team's cell and reports an item. movePath runs from the end back to the start, so
 * nowMoveId counts down to 0. While IsInMove is set, CheckHasPath refuses to replace the path.
 */
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "features/world/Ribbon.h"
#include "features/world/boards/GridSceneMgr.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/Localization.h"
#include "game/ui/dialogs/MessageBox.h"
#include <algorithm>
#include <limits>

namespace Game {
using namespace Engine;
using SceneCell = GridSceneMgr::Cell;

namespace {
constexpr int MaxReachableItem = 990;
constexpr float PointReach = 0.2f;
constexpr float MinProgress = 0.01f;
constexpr float MaxStuckSeconds = 1;
constexpr float TargetHeight = 0.7f;
constexpr float HalfLineWidth = 0.25f;
constexpr float LineHeight = 0.3f;
} // namespace

// Choosing a cell

void GridSceneMgr::GetPlayerInput() {
    const auto camera = Input::PointerDown() ? Camera::Main() : nullptr;
    if (!camera || CheckHasUI()) return;

    const auto ray = camera->ScreenToRay(Input::Pointer());
    Physics::RayAll(ray.origin, ray.direction, Physics::Endless, hits, Layers::Everything);
    const int road = Layers::Number("road");
    const auto hit = std::ranges::find_if(hits, [=](const Hit& h) { return h.collider->Object()->Layer() == road; });
    if (hit != hits.end()) ClickPos(hit->point);
}

void GridSceneMgr::ClickPos(Vec3 position) {
    if (IsInMove || GridX <= 0 || GridY <= 0 || Lua::Call<bool>("RemakeActivity.IsInAuto")) return;
    const Int2 cell = CellBelow(position);
    if (!CheckCanAndMoveTo(cell.x, cell.y)) MessageBox::Simple(Localization::Get("ui.Remake.checkerboard003"));
}

// Returns true once the script has been told, which doesn't mean that she moves. A refused cell
// leaves movePath as it was.
bool GridSceneMgr::CheckCanAndMoveTo(int x, int y) {
    const Int2 end{x, y};
    const Cell cell = CellAt(end);
    if (!cell || cell->itemId > MaxReachableItem || end == Team1Pos || end == Team2Pos) return false;
    if (!CheckHasPath(TeamPos(), end)) return false;
    ChangeGirlPos(x, y);
    return true;
}

void GridSceneMgr::GoToItem(int x, int y) {
    if (Ins) Ins->CheckCanAndMoveTo(x - 1, y - 1);
}

// Asks CellAt for each place as well, because GridCount may name more cells than GridArr holds.
// The condition looks only at IsCanMove, so the other girl's cell doesn't count as blocked.
PathFindGrid::Ptr GridSceneMgr::Search(Int2 begin, Int2 end) {
    if (!CellAt(begin) || !CellAt(end)) return nullptr;
    return Find(begin, end, GridCount, [this](Int2 place) {
        const Cell cell = CellAt(place);
        return cell && cell->IsCanMove;
    });
}

// Writes the centres from end to begin, both included: (0, 0) to (2, 3) gives 6 points on a free
// board. If no way is found, movePath keeps its old content.
bool GridSceneMgr::CheckHasPath(Int2 begin, Int2 end) {
    PathFindGrid::Ptr node = IsInMove ? nullptr : Search(begin, end);
    if (!node) return false;
    movePath.clear();
    for (; node; node = node->father) movePath.push_back(CellAt(node->pos)->pos);
    return true;
}

bool GridSceneMgr::CheckPath(int id, Int2 end) {
    return Ins && Ins->Search(id == 1 ? Ins->Team1Pos : Ins->Team2Pos, end);
}

void GridSceneMgr::TouchItem(int x, int y) { Lua::Call("RemakeActivity.TeamTouchItem", x + 1, y + 1); }

void GridSceneMgr::ChangeGirlPos(int x, int y) { Lua::Call("RemakeActivity.ChangeGirlPos", CurrTeamId, x + 1, y + 1); }

bool GridSceneMgr::CheckHasUI() { return Lua::Call<bool>("RemakeActivity.CheckHasUI"); }

// Moves

void GridSceneMgr::DoBeginMove(int x, int y) {
    const Cell cell = Ins ? Ins->CellAt({x, y}) : nullptr;
    if (!cell || Ins->IsInMove || Ins->movePath.empty() || !Ins->CurrPlayerController) return;

    // Another cell or team may have been chosen before the move was granted.
    const Cell start = Ins->CellAt(Ins->TeamPos());
    // With (3, 3) chosen after (0, 2), a grant for (0, 2) finds another front and searches again.
    const bool isItsPath = start && Ins->movePath.front() == cell->pos && Ins->movePath.back() == start->pos;
    if (!isItsPath && !Ins->CheckHasPath(Ins->TeamPos(), cell->coordinate)) return;

    Ins->BeginMove();
    const Ref<GridSceneMgr> self = Ins;
    // The team is still the one that set out, as SetCurrTeam does nothing during a move. The item
    // is read on arrival, so one placed or taken during the walk counts.
    Ins->moveEndCall = [self, cell] {
        self->TeamPos() = cell->coordinate;
        if (cell->itemId != 0) self->TouchItem(cell->coordinate.x, cell->coordinate.y);
    };
}

void GridSceneMgr::BeginMove() {
    if (IsInMove || movePath.empty()) return;
    IsInMove = true;
    // The last point is her own cell, so she heads for the one before it: index 4 of 6 points. A
    // path of one point gives 0.
    nowMoveId = std::max(static_cast<int>(movePath.size()) - 2, 0);
    HeadFor(movePath[nowMoveId]);
}

void GridSceneMgr::HeadFor(Vec3 point) {
    nowTarget = point;
    nearestDistance = std::numeric_limits<float>::infinity();
    stuckSeconds = 0;
}

// The board may not know what stands in her way.
bool GridSceneMgr::IsStuck(float distance) {
    // Compares with the nearest distance so far, so walking to and fro isn't progress, while small
    // steps add up: three of 0.004 make 0.012, which exceeds MinProgress.
    if (distance < nearestDistance - MinProgress) {
        nearestDistance = distance;
        stuckSeconds = 0;
    } else {
        stuckSeconds += Time::Delta();
    }
    return stuckSeconds > MaxStuckSeconds;
}

void GridSceneMgr::UpdateMove() {
    if (!IsInMove || !CurrPlayerController) return;

    const int count = static_cast<int>(movePath.size());
    const ObjectPtr girl = CurrPlayerController->Object();
    // Puts her on the point, so the reach test below succeeds in the same frame and the move goes
    // on even if she can't walk.
    if (IsStuck(Distance(girl->Position(), nowTarget))) girl->SetPosition(nowTarget);
    const Vec3 position = girl->Position();
    const Vec3 way = position - nowTarget;
    const bool hasBefore = nowMoveId >= 0 && nowMoveId + 1 < count;
    // She may overshoot in a long frame. Walking from x = 0 to 2 and now at 2.3, she is beyond
    // PointReach, but the product 2 × 0.3 is positive, so the point counts as passed.
    const bool isPast = hasBefore && Dot(nowTarget - movePath[nowMoveId + 1], way) > 0;
    if (isPast || way.Length() < PointReach) --nowMoveId;

    if (nowMoveId >= 0 && nowMoveId < count) {
        const Vec3 next = movePath[nowMoveId];
        if (next != nowTarget) HeadFor(next);
        MoveDir() = (nowTarget - position).Normalized();
        return;
    }
    IsInMove = false;
    nowMoveId = 0;
    MoveDir() = {};
    movePath.clear();
    // The move's state is cleared before the call, because the callback can reach the script,
    // which may then choose and begin the next move.
    const Action call = std::exchange(moveEndCall, {});
    call();
}

bool GridSceneMgr::CheckIsInMove() { return Ins && Ins->IsInMove; }

void GridSceneMgr::Clear() {
    if (Ins) Ins->moveEndCall = {};
}

// What shows the way

void GridSceneMgr::UpdateMarks() {
    if (CurrPlayerController && SelectedEff) SelectedEff->SetPosition(CurrPlayerController->Object()->Position());
    if (TargetEff) {
        TargetEff->SetActive(!movePath.empty());
        if (!movePath.empty()) TargetEff->SetPosition(movePath.front() + Vec3::Up * TargetHeight);
    }
    if (PathLine && IsInMove && !movePath.empty()) {
        CreateLineMesh(PathLine, movePath, nowMoveId);
    } else if (PathLine && HasLine) {
        PathLine->SetActive(false);
        HasLine = false;
    }
}

// Quad 0 leads from the girl to path[index], a higher one from path[quad] to path[quad - 1]. With
// 3 points and index 1, quad 1 joins path[1] to path[0] and quad 2 stays empty.
void GridSceneMgr::CreateLineMesh(const ObjectPtr& object, const Path& path, int index) {
    if (!object || path.empty()) return;
    HasLine = true;
    object->SetActive(true);

    // One quad for each cell of the path. Those that are behind the girl stay empty.
    const std::size_t count = path.size();
    Ribbon ribbon(count);
    const auto addQuad = [&](std::size_t quad, Vec3 from, Vec3 to) {
        const bool isAlongX = std::abs(from.x - to.x) > std::abs(from.z - to.z);
        const Vec3 side = (isAlongX ? Vec3::Forward : -Vec3::Right) * HalfLineWidth;
        const Vec3 lift = Vec3::Up * LineHeight;
        const float startU = static_cast<float>(quad + 1) / static_cast<float>(count);
        const float endU = static_cast<float>(quad) / static_cast<float>(count);
        ribbon.SetQuad(quad, from + lift, to + lift, side, startU, endU);
    };
    const auto last = static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(count) - 1));
    if (CurrPlayerController && index >= 0 && index < static_cast<int>(count))
        addQuad(0, CurrPlayerController->Object()->Position(), path[last]);
    for (std::size_t quad = last; quad > 0; --quad) addQuad(quad, path[quad], path[quad - 1]);

    // One mesh is kept and refilled, as UpdateMarks calls this in each frame of a move.
    if (!line) line = new Mesh("Path");
    ribbon.MoveInto(*line);
    object->GetOrAdd<MeshHolder>()->SetSharedMesh(line);
    if (!lineRender && PathLine) lineRender = PathLine->GetOrAdd<MeshRenderer>();
}
} // namespace Game
