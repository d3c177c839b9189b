/*
 * Lists the marker points under each group root of the map and hands them out singly or as whole
 * lists. Created registers the roots and publishes the instance, through which the static methods
 * find their group. A group's list is filled on first use and then kept, while circle centres and
 * map corners are gathered afresh at each call. Draws advance the room's generator, so peers agree
 * only while they make the same draws, over equally long lists, in the same order.
 */
#include "game/online/bigmap/BigWorldPoints.h"
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/fight/level/Fight.h"
#include "game/online/room/BaseRoom.h"

namespace Game {
using Point = BigWorldPoints::Point;
using Points = BigWorldPoints::Points;
using enum BigWorldPoints::PointType;
REGISTER(BigWorldPoints)
SCRIPT_LIMITS(BigWorldPoints).NilIfEmpty({"GetAllPathPoints", "GetAllCircleCenter"});

namespace {
Points ActivePointsOf(const Point& group) {
    Points points = group->Descendants();
    std::erase_if(points, [](const Point& point) { return !point->IsActive(); });
    return points;
}

int SharedDraw(int count) { return Fight::Ins->room->random.Range(0, count); }

// Walks from the back and swaps each place with one at or before it. It bypasses SharedDraw, so
// the shuffle doesn't advance the room's generator.
void Shuffle(Points& points) {
    for (int i = static_cast<int>(points.size()) - 1; i >= 0; --i)
        std::swap(points[i], points[Engine::Random::Int(0, i + 1)]);
}
} // namespace

void BigWorldPoints::Created() {
    const std::pair<PointType, Point> roots[] = {{waitPoint, WaitPoints},           {birthPoint, BirthPoints},
                                                 {circleCenter, CircleCenterPints}, {pathFind, PathFindPoints},
                                                 {FixedWeapon, fixedWeaponPoints},  {RandomWeapon, randomWeaponPoints},
                                                 {FixedSkill, fixedSkillPoints},    {RandomSkill, randomSkillPoints},
                                                 {FixedBullet, fixedBulletPoints},  {RandomBullet, randomBulletPoints},
                                                 {MapFourPoint, MapFourPoints}};
    // A root left unset in the scene gets no entry, nor does PlayerDrop, so FindGroup returns null
    // for them.
    for (const auto& [type, root] : roots)
        if (root) groups[type].root = root;

    ins = this;
}

void BigWorldPoints::Destroyed() {
    // If another instance has taken over meanwhile, it stays in place.
    if (ins == this) ins = nullptr;
}

BigWorldPoints::Group* BigWorldPoints::FindGroup(PointType type) {
    if (!ins) return nullptr;

    const auto found = ins->groups.find(type);
    return found == ins->groups.end() ? nullptr : &found->second;
}

// Returns the group with its points listed, or null.
BigWorldPoints::Group* BigWorldPoints::GroupToDrawFrom(PointType type) {
    if (!ins) Logger::Error("not find SpecialPoints instence");

    Group* group = FindGroup(type);
    // An empty list is searched again at each call, so points that are switched on later are still
    // found.
    if (group && group->points.empty()) group->points = ActivePointsOf(group->root);
    return group;
}

std::optional<Engine::Vec3> BigWorldPoints::GetPoint(PointType type) {
    const Point point = type == birthPoint ? GetPoint_NoRe(type) : GetPointTrans(type);
    if (!point) return {};
    return point->Position();
}

Point BigWorldPoints::GetPointTrans(PointType type) {
    const Group* group = GroupToDrawFrom(type);
    if (!group) return nullptr;
    if (group->points.empty()) {
        Logger::Error("not find {0} points", type);
        return nullptr;
    }

    return group->points[SharedDraw(static_cast<int>(group->points.size()))];
}

Point BigWorldPoints::GetPoint_NoRe(PointType type) {
    Group* group = GroupToDrawFrom(type);
    if (!group || group->points.empty()) return nullptr;

    // A new pass starts once all points are drawn. With A, B, C and a draw of 0, A changes places
    // with C and undrawn falls to 2, so the next draw picks from C and B only.
    if (group->undrawn < 1) group->undrawn = static_cast<int>(group->points.size());
    const int drawn = SharedDraw(group->undrawn--);
    std::swap(group->points[drawn], group->points[group->undrawn]);
    return group->points[group->undrawn];
}

Point BigWorldPoints::GetOneRandomWaitPoint(bool isFromFirst) {
    Group* group = FindGroup(waitPoint);
    if (!group) return nullptr;

    if (group->points.empty()) {
        group->points = group->root->Descendants();
        Shuffle(group->points);
    }
    if (group->points.empty()) return nullptr;

    // The index starts at -1, so the first call gives place 0 either way; three points then come
    // as 0, 1, 2, 0.
    int& cursor = ins->usedWaitPointIndex;
    cursor = isFromFirst ? 0 : (cursor + 1) % static_cast<int>(group->points.size());
    return group->points[cursor];
}

Point BigWorldPoints::GetPointTypeTransform(PointType type) {
    const Group* group = FindGroup(type);
    return group ? group->root : nullptr;
}

Points BigWorldPoints::GetAllPathPoints() {
    const Group* group = GroupToDrawFrom(pathFind);
    return group ? group->points : Points();
}

Points BigWorldPoints::GetAllCircleCenter() {
    const Point root = GetPointTypeTransform(circleCenter);
    return root ? ActivePointsOf(root) : Points();
}

void BigWorldPoints::GetFourMapPoint(std::array<Engine::Vec3, 4>& points) {
    const Point root = GetPointTypeTransform(MapFourPoint);
    const Points corners = root ? ActivePointsOf(root) : Points();
    // Points beyond the fourth are ignored.
    if (corners.size() < points.size()) return;

    for (std::size_t i = 0; i < points.size(); ++i) points[i] = corners[i]->Position();
}
} // namespace Game
