#pragma once
#include "engine/scene/SceneObject.h"
#include <array>
#include <map>
#include <optional>
#include <vector>

namespace Game {
// The marker points of a battle-royale map. Each field names a group, whose descendants are the points.
// The static methods work on the instance of the current scene, and return nothing if it lacks the group.
class BigWorldPoints : public Engine::Component {
  public:
    using Point = Engine::Ref<Engine::SceneObject>;
    using Points = std::vector<Point>;

    DEFINE_NESTED_ENUM(PointType, int, waitPoint, birthPoint, circleCenter, pathFind, FixedWeapon, RandomWeapon,
                       FixedSkill, RandomSkill, FixedBullet, RandomBullet, PlayerDrop, MapFourPoint, count)

    static inline Engine::Ref<BigWorldPoints> ins;

    // Draws a position: birth points without repeats, all others with them.
    static std::optional<Engine::Vec3> GetPoint(PointType type);
    // These draw from the room's random numbers, so that all peers get the same point. The first hands out every point
    // once before it repeats one.
    static Point GetPoint_NoRe(PointType type);
    static Point GetPointTrans(PointType type);
    // Returns the next point of a cycle that each peer shuffles once for itself.
    static Point GetOneRandomWaitPoint(bool isFromFirst);

    // Returns the group itself.
    static Point GetPointTypeTransform(PointType type);
    static Points GetAllPathPoints();
    static Points GetAllCircleCenter();
    // Writes the map's corners: its origin, the one along x, the one along z, the opposite one. If the map has fewer,
    // `points` stays as it is.
    static void GetFourMapPoint(std::array<Engine::Vec3, 4>& points);

    void Created() override;
    void Destroyed() override;

    // Set in the scene.
    Point WaitPoints;
    Point BirthPoints;
    Point CircleCenterPints;
    Point PathFindPoints;
    Point fixedWeaponPoints;
    Point randomWeaponPoints;
    Point fixedSkillPoints;
    Point randomSkillPoints;
    Point fixedBulletPoints;
    Point randomBulletPoints;
    Point MapFourPoints;

    DESCRIBE(BigWorldPoints, (Engine::Component), WaitPoints, BirthPoints, CircleCenterPints, PathFindPoints,
             fixedWeaponPoints, randomWeaponPoints, fixedSkillPoints, randomSkillPoints, fixedBulletPoints,
             randomBulletPoints, MapFourPoints, GetPoint, GetPoint_NoRe, GetPointTrans, GetOneRandomWaitPoint,
             GetPointTypeTransform, GetAllPathPoints, GetAllCircleCenter)

  private:
    struct Group {
        Point root;
        Points points;   // found on first use
        int undrawn = 0; // so many points at the front have not been drawn in this pass
    };

    static Group* FindGroup(PointType type);
    static Group* GroupToDrawFrom(PointType type);

    std::map<PointType, Group> groups;
    int usedWaitPointIndex = -1;
};
} // namespace Game
