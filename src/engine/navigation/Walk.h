#pragma once
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/World.h"
#include <recastnavigation/DetourLocalBoundary.h>
#include <recastnavigation/DetourPathCorridor.h>

namespace Engine {
// An agent's way along one mesh.
struct NavigationAgent::Walk {
    std::shared_ptr<Ground> ground;
    std::unique_ptr<dtPathCorridor> corridor; // the polygons ahead, from the agent's to the last one
    int room = 0;                             // for so many polygons
    std::uint32_t version = 0;                // of the ground
    dtLocalBoundary walls;                    // near the agent
    Vec3 offMesh;                             // from the corridor's place to the agent's; shrinks while it walks
    Vec3 written;                             // where the object stood after our last move
    float pace = 0;                           // metres a second
    std::optional<Vec3> swerve;               // the velocity with which it leaves its way because of others
    bool arrived = false;

    bool onLink = false; // the corridor is on the far side already
    Vec3 linkStart, linkEnd;

    Vec3 Point() const { // in the ground's space
        const float* at = corridor->getPos();
        return {at[0], at[1], at[2]};
    }

    Vec3 Target() const {
        const float* at = corridor->getTarget();
        return {at[0], at[1], at[2]};
    }

    std::span<const dtPolyRef> Polygons() const {
        return {corridor->getPath(), static_cast<std::size_t>(corridor->getPathCount())};
    }

    static NavigationWorld::Place
    Start(const NavigationAgent& agent); // where its paths begin; the link's far end on one
    void Set(const NavigationWorld::Place& from, const NavigationWorld::Way& way);
};
} // namespace Engine
