#pragma once
#include "engine/navigation/Navigation.h"
#include "engine/routine/Callback.h"
#include <optional>
#include <vector>

namespace Engine {
class NavigationAgent;
class SceneObject;
} // namespace Engine

namespace Game {
class TeamFighting;
class TeamMember;

// The navigator of one automatically controlled girl. It turns a route, a follow target or a random destination into
// her move direction: it plans on the navigation mesh and steers round whatever the mesh does not know about.
class AutoMove {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    explicit AutoMove(const Engine::Ref<TeamMember>& member);

    // Appends way points to the route. With `forceGo` the route goes before any random destination.
    void MoveTo(const std::vector<ObjectRef>& lstTrans, bool forceGo, const Engine::Callback<void()>& pMoveEnd);
    // Drops the route.
    void Clear();

    // Sets or clears the random destination, which lasts until it is reached or found blocked.
    void RandomMove(std::optional<Engine::Vec3> point) { randomPoint = point; }

    // Plans a way to an enemy out of sight, or gives it up. A route goes first.
    void Seek(std::optional<Engine::Vec3> enemy);

    // One of these runs in each physics step.
    void UpdateLeaderMove(bool isDebug, bool isFollow);
    void UpdateNormalMove(const ObjectRef& target, bool isFollow);
    void UpdateAssistMove(bool isDebug, TeamFighting& team);

    Engine::Ref<Engine::NavigationAgent> Agent() const;
    bool isLeader() const;

    // Returns the layers that stand in a girl's way.
    static std::uint32_t mask();

    bool dirty = false; // the path must be planned again

    ObjectRef followAim;
    float maxDis = 0;         // metres; she starts following beyond it
    float minDis = 0;         // metres; she stops within it
    bool followForce = false; // she follows even with an enemy near

  private:
    struct DisInfo {
        int nodeIdx;
        float distance; // squared
    };

    enum class Goal : bool { PathPoint, RandomPoint };

    Engine::Vec3 Position() const;
    Engine::Vec3 ProbeStart() const;

    bool Follow();
    void WalkRoute();
    void WalkToRandomPoint();
    void GotoNextNode();
    void GotoNode(int index);
    int CheckBetterNode() const;
    void UpdatePathPoints();
    void OnPathPointReached();

    bool CheckMove(Engine::Vec3 dest, Goal goal);
    bool Detour(Engine::Vec3 dest);
    void SteerAlong(Engine::Vec3 offset);
    bool BoxCast(Engine::Vec3 start, Engine::Vec3 dir, float distance) const;
    bool IsBlocked(Engine::Vec3 from, Engine::Vec3 to) const;
    std::optional<Engine::Vec3> FindMiddlePoint(Engine::Vec3 start, Engine::Vec3 dest) const;
    bool ReFindNearestNode();

    Engine::Ref<TeamMember> teamMember;
    bool isDebug = false;
    int lastUpdateFrame = 0; // the level's step count at the last leader step

    std::vector<Engine::Vec3> nodes; // the route
    int curNodeIdx = 0;
    std::optional<Engine::Vec3> destPoint; // the way point being approached
    std::vector<Engine::Vec3> pathPoints;  // the corners on the way to it, then itself
    bool isSeeking = false;                // that is no way point, but an enemy
    bool forceGo = false;
    Engine::Callback<void()> pEnd;
    std::optional<Engine::Vec3> randomPoint;

    bool checkDis = false; // close enough to the follow target
    Engine::Ref<TeamMember> nearestMember;
    float nearestTime = 0; // game time of the last search for it

    // Reused between steps.
    Engine::NavigationPath navPath;
    std::vector<DisInfo> distanceList;
};
} // namespace Game
