/*
 * Turns orders into a movement direction for one girl in each step. A route is a list of way
 * points, nodes, with curNodeIdx at the current one; destPoint is where she is heading, and
 * pathPoints are the corners on the way there. A change of destination sets dirty, WalkRoute then
 * rebuilds the corners, and CheckMove steers at the first one, drops it on arrival or looks for a
 * detour. Following comes before a single random point, and that comes before the route unless the
 * route is forced.
 */
#include "game/fight/auto/AutoMove.h"
#include "core/Logger.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/random/Random.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;
using Headings::Flat;

namespace {
// Lengths are in metres.
constexpr float WayPointHeight = 1;
constexpr float ProbeHeight = 0.65f;
constexpr float ProbeLength = 0.5f;
constexpr float GirlRadius = 0.35f; // also how near a point counts as reached
constexpr float OtherFloorHeight = 3;
constexpr float EnemyNearRadius = 10;
constexpr float SlowDownSquared = 2;

constexpr float AssistSearchSeconds = 0.75f;
constexpr float AssistMaxDistance = 2.5f;
constexpr float AssistMinDistance = 1.25f;

// Nine rings of twelve directions make up to 108 candidates for each search, and each may need
// several physics queries.
constexpr float DetourRadii[] = {0.75f, 1.5f, 2.25f, 3, 3.75f, 4.5f, 5.5f, 6.5f, 7.5f};
constexpr int DetourStepDegrees = 30;
} // namespace

AutoMove::AutoMove(const Ref<TeamMember>& member) : teamMember(member) {}

Ref<NavigationAgent> AutoMove::Agent() const {
    return teamMember && teamMember->playerController ? teamMember->playerController->navAgent : nullptr;
}

bool AutoMove::isLeader() const { return teamMember->IsLeader(); }

std::uint32_t AutoMove::mask() {
    return static_cast<std::uint32_t>(LayerMasks::Default | LayerMasks::Destructible | LayerMasks::DiyWall);
}

Vec3 AutoMove::Position() const { return teamMember->Object()->Position(); }

Vec3 AutoMove::ProbeStart() const { return Position() + Vec3::Up * ProbeHeight; }

// ---- The route

void AutoMove::MoveTo(const std::vector<ObjectRef>& lstTrans, bool forceGo, const Callback<void()>& pMoveEnd) {
    // Positions are copied now, so a point that moves later doesn't change the route. New points
    // go behind those still to be walked.
    for (const ObjectRef& point : lstTrans) nodes.push_back(point->Position() + Vec3::Up * WayPointHeight);
    this->forceGo = forceGo;
    // Force and callback apply to the whole route, including points from earlier calls, whose
    // callback is lost.
    pEnd = pMoveEnd;
    GotoNextNode();
}

void AutoMove::Seek(std::optional<Vec3> enemy) {
    constexpr float MovedAwayMetres = 1;
    // A seeking girl keeps her path until the enemy is over 1 m from the place she heads for. This
    // saves a new path search in each step.
    if (curNodeIdx < std::ssize(nodes)) return;

    if (!enemy) {
        // Only a destination that Seek itself has set is dropped.
        if (std::exchange(isSeeking, false)) destPoint.reset();
    } else if (!destPoint || Distance(*destPoint, *enemy) > MovedAwayMetres) {
        destPoint = enemy;
        isSeeking = dirty = true;
    }
}

// The end callback isn't called. The corners may stay, because WalkRoute ignores them without a
// destPoint.
void AutoMove::Clear() {
    nodes.clear();
    destPoint.reset();
    isSeeking = false;
    curNodeIdx = 0;
    forceGo = false;
}

void AutoMove::GotoNextNode() {
    if (curNodeIdx < std::ssize(nodes)) {
        GotoNode(CheckBetterNode());
        return;
    }

    // The walked way points stay in the list with curNodeIdx just behind them, so points appended
    // later are picked up from there. The destination is cleared before the callback learns of the
    // end.
    destPoint.reset();
    forceGo = false;
    pEnd();
}

void AutoMove::GotoNode(int index) {
    curNodeIdx = index;
    destPoint = nodes[index];
    isSeeking = false;
    dirty = true;
}

// Returns the last way point that the girl can see, or else the current one.
int AutoMove::CheckBetterNode() const {
    // Searching from the end finds the furthest visible point first. At point 0 of 0, 1 and 2, she
    // skips 1 if she can see 2.
    for (int index = static_cast<int>(nodes.size()) - 1; index > curNodeIdx; --index)
        if (!IsBlocked(ProbeStart(), nodes[index])) return index;
    return curNodeIdx;
}

void AutoMove::UpdatePathPoints() {
    pathPoints.clear();
    // Cleared even if the search fails below, so the error isn't logged again until something asks
    // for a new path. The empty path makes her stand.
    dirty = false;

    const Ref<NavigationAgent> agent = Agent();
    if (!agent || !agent->IsActive() || !agent->IsOnMesh()) {
        Logger::Error("寻路失败，可能是agent未激活或者没有在导航网格上。");
        return;
    }

    if (agent->FindPath(*destPoint, navPath) != PathState::None) pathPoints = navPath.corners;
    // The destination is added even if no path was found; she then tries the straight line.
    pathPoints.push_back(*destPoint);
}

void AutoMove::OnPathPointReached() {
    if (const int better = CheckBetterNode(); better > curNodeIdx) {
        GotoNode(better);
        return;
    }

    pathPoints.erase(pathPoints.begin());
    if (!pathPoints.empty()) return;
    // A sought enemy is not a way point, so reaching its place must not advance the route or
    // report its end.
    if (isSeeking) {
        Seek(std::nullopt);
        return;
    }
    ++curNodeIdx;
    GotoNextNode();
}

// ---- The steps

void AutoMove::UpdateLeaderMove(bool isDebug, bool isFollow) {
    // With the last update in frame 10, frame 11 keeps the path and frame 12 rebuilds it.
    if (lastUpdateFrame + 1 < GameMode::FrameCount()) dirty = true; // somebody else has moved her meanwhile
    lastUpdateFrame = GameMode::FrameCount();
    this->isDebug = isDebug;

    if (isFollow && followAim && Follow()) return;
    if (randomPoint && !forceGo)
        WalkToRandomPoint();
    else
        WalkRoute();
}

// Walks straight at the follow target. Returns false if she is close enough, or has an enemy to deal with.
bool AutoMove::Follow() {
    // The two distances keep her from starting and stopping all the time. With 1.25 m and 2.5 m,
    // at 2 m she walks on if she was walking, and stays if she had stopped.
    const Vec3 offset = Flat(followAim->Position() - Position());
    if (offset.Length() <= minDis)
        checkDis = true;
    else if (offset.Length() >= maxDis)
        checkDis = false;
    if (checkDis) return false;

    if (!followForce && teamMember->playerController->AutoFindTarget({}, EnemyNearRadius, 360, /*bAutoAmin=*/true))
        return false;
    SteerAlong(offset);
    return true;
}

void AutoMove::WalkRoute() {
    if (dirty && destPoint) UpdatePathPoints();

    // A false result from CheckMove means no direction was set, so the old one must be cleared or
    // she would keep walking.
    const bool isUnderWay = destPoint && !pathPoints.empty() && CheckMove(pathPoints.front(), Goal::PathPoint);
    if (!isUnderWay) teamMember->SetMoveDirection({});
}

void AutoMove::WalkToRandomPoint() {
    // The detour takes her off the path, so it has to be rebuilt before she resumes the route.
    dirty = true;
    CheckMove(*randomPoint, Goal::RandomPoint);
}

void AutoMove::UpdateNormalMove(const ObjectRef& target, bool isFollow) {
    if (randomPoint && !isFollow && !forceGo) {
        WalkToRandomPoint();
        return;
    }

    const Vec3 offset = target->Position() - Position();
    // She slows down within about 1.4 m of the leader: at 1 m the pace is 1 / 2 = 0.5, and it
    // falls to 0 at the leader's own position.
    const float pace = std::min(offset.SquaredLength() / SlowDownSquared, 1.0f);
    teamMember->SetMoveDirection(Flat(offset.Normalized()) * pace);
}

void AutoMove::UpdateAssistMove(bool isDebug, TeamFighting& team) {
    // Only the choice of member is held for 0.75 s. The member's position is read anew in each
    // step.
    if (Time::Now() - nearestTime >= AssistSearchSeconds) {
        nearestTime = Time::Now();
        nearestMember = team.FindNearestMember(Position());
    }

    followAim = nearestMember ? nearestMember->Object() : nullptr;
    maxDis = AssistMaxDistance;
    minDis = AssistMinDistance;
    UpdateLeaderMove(isDebug, /*isFollow=*/!randomPoint);
}

// ---- Steering

void AutoMove::SteerAlong(Vec3 offset) { teamMember->SetMoveDirection(Flat(offset).Normalized()); }

// Steers at a point. Returns false if the girl must stand still for this step.
bool AutoMove::CheckMove(Vec3 dest, Goal goal) {
    // dest is a copy, which matters because the calls below may erase the path point it came from.
    const Vec3 offset = dest + Vec3::Up * WayPointHeight - Position();
    // Height counts only from 3 m on. Otherwise she would reach a point on another floor by
    // standing beneath it.
    const bool hasArrived = (std::abs(offset.y) < OtherFloorHeight ? Flat(offset) : offset).Length() <= GirlRadius;
    const bool isBlocked = !hasArrived && BoxCast(ProbeStart(), offset.Normalized(), ProbeLength);
    if (isBlocked && isDebug) Logger::Info("前面有碰撞，尝试转向");

    if (!hasArrived && !isBlocked)
        SteerAlong(offset);
    else if (goal == Goal::RandomPoint)
        randomPoint.reset();
    else if (hasArrived)
        OnPathPointReached();
    else
        return Detour(dest);
    return true;
}

// Looks for a way round an obstacle: to this point, to any later point of the path, or to any way point of the route.
bool AutoMove::Detour(Vec3 dest) {
    const Vec3 start = ProbeStart();
    if (const std::optional<Vec3> middle = FindMiddlePoint(start, dest)) {
        // The point goes in front, so the blocked one is still visited after it.
        pathPoints.insert(pathPoints.begin(), *middle);
        SteerAlong(*middle - start);
        return true;
    }

    if (isDebug) Logger::Error("尝试了六个方向，没有找到合适的点，重新寻找最合适的点");
    for (std::ptrdiff_t index = std::ssize(pathPoints) - 1; index >= 0; --index) {
        if (const std::optional<Vec3> middle = FindMiddlePoint(start, pathPoints[index])) {
            // The corners before the reachable one are dropped. With A, B and C and a way to C,
            // the path becomes the middle point and C.
            pathPoints.erase(pathPoints.begin(), pathPoints.begin() + index);
            pathPoints.insert(pathPoints.begin(), *middle);
            // She stands for this step, and steers at the new first point in the next.
            return false;
        }
    }

    if (isDebug) Logger::Error("尝试了六个方向，没有找到合适的点，重新寻找最近的节点");
    return ReFindNearestNode();
}

// Returns true if a girl can't go that way.
bool AutoMove::BoxCast(Vec3 start, Vec3 dir, float distance) const {
    if (dir == Vec3{}) return false;

    // A thin ray goes first, then a sphere as wide as the girl; a hit by either blocks the way.
    if (const Hit hit = Physics::Ray(start, dir, distance, mask(), Triggers::Skip)) {
        if (isDebug) Logger::Info("line name: {0}", hit.collider->Object()->Name());
        return true;
    }

    const Hit hit = Physics::Sphere(start, GirlRadius, dir, distance, mask(), Triggers::Skip);
    if (hit && isDebug) Logger::Info("collider name: {0}", hit.collider->Object()->Name());
    return static_cast<bool>(hit);
}

bool AutoMove::IsBlocked(Vec3 from, Vec3 to) const {
    return BoxCast(from, (to - from).Normalized(), Distance(from, to));
}

// Searches growing rings round `start` for a point that the girl can walk to, and from which she sees `dest`.
std::optional<Vec3> AutoMove::FindMiddlePoint(Vec3 start, Vec3 dest) const {
    for (const float radius : DetourRadii) {
        // The random start varies the side on which she passes an obstacle. Starting at 50, the
        // directions run from 50 to 380 degrees, which is the full circle once.
        const int firstDegrees = Random::Int(0, 360);
        for (int degrees = firstDegrees; degrees < firstDegrees + 360; degrees += DetourStepDegrees) {
            const Vec3 direction = Headings::Turned(Vec3::Forward, static_cast<float>(degrees));
            const Vec3 point = start + direction * radius;
            // All three must hold: nothing solid on the way to the point, no edge of the
            // navigation mesh in between, and a clear line from there to the destination.
            if (!BoxCast(start, direction, radius) && !Agent()->Straight(point).blocked && !IsBlocked(point, dest))
                return point;
        }
    }
    return std::nullopt;
}

// Heads for the nearest way point that she can get to; returns false if there is none.
bool AutoMove::ReFindNearestNode() {
    // While seeking she has no way points left to fall back on.
    if (isSeeking) return false;
    const Vec3 start = ProbeStart();
    distanceList.clear();
    for (int index = 0; index < std::ssize(nodes); ++index)
        distanceList.push_back({index, (nodes[index] - start).SquaredLength()});
    std::ranges::sort(distanceList, {}, &DisInfo::distance);

    // Points she has already passed are candidates too, so she may turn back and walk part of the
    // route again.
    for (const DisInfo& near : distanceList) {
        // The middle point only proves that there is a way. It isn't kept, because GotoNode has
        // the path rebuilt.
        if (IsBlocked(start, nodes[near.nodeIdx]) && !FindMiddlePoint(start, nodes[near.nodeIdx])) continue;
        GotoNode(near.nodeIdx);
        return true;
    }

    if (isDebug) Logger::Error("找遍了所有节点，没有发现可以到达的");
    return false;
}
} // namespace Game
