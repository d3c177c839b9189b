#pragma once
#include "engine/navigation/Walk.h"
#include <recastnavigation/DetourObstacleAvoidance.h>
#include <recastnavigation/DetourProximityGrid.h>

namespace Engine {
// Moves all agents by one frame. First every one decides on its velocity, then all move, so their order doesn't matter.
class Crowd {
  public:
    Crowd();
    void Move(NavigationWorld& world);

  private:
    struct Corner {
        Vec3 point; // in the ground's space
        dtPolyRef polygon;
        bool beginsLink, isEnd;
    };

    struct Moving {
        NavigationAgent* agent;
        std::array<Corner, 4> corners;
        int count;
        float left; // metres to go, as far as the corners show
    };

    struct Blocking { // an obstacle that doesn't carve
        const SceneObject* object;
        Footprint shape;
        Vec2 center;
        float reach; // from there
    };

    void FindObstacles(const NavigationWorld& world);
    void FindNeighbours(const NavigationWorld& world);
    bool Prepare(NavigationAgent& agent);
    bool Steer(Moving& moving);
    // In the way at that height, so near to the agent.
    static bool Stands(const Blocking& block, const NavigationAgent& agent, Vec3 feet, float distance);
    void GoRound(Moving& moving);
    void AvoidInTurns(const NavigationWorld& world);
    // The velocity that leads round the agent's neighbours; none if its own does.
    std::optional<Vec3> FindSwerve(NavigationAgent& agent, const NavigationWorld& world);
    void AddWalls(NavigationAgent& agent, float range);
    void Step(Moving& moving);
    void BeginLink(NavigationAgent& agent, dtPolyRef polygon);
    void Cross(NavigationAgent& agent);
    Vec3 KeepOut(const NavigationAgent& agent, Vec3 from, Vec3 to) const;
    void Write(NavigationAgent& agent, Vec3 feet, Vec3 way);

    float time = 0; // seconds of this frame
    std::size_t frames = 0;
    std::vector<Moving> moving;
    std::vector<Blocking> blocking;
    std::vector<Vec3> places; // of all agents
    dtObstacleAvoidanceQuery avoidance;
    std::unique_ptr<dtProximityGrid> grid;
    std::size_t gridRoom = 0;
};
} // namespace Engine
