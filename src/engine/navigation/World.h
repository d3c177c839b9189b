#pragma once
#include "engine/navigation/Ground.h"

namespace Engine {
class Crowd;
class NavigationAgent;
class NavigationLink;
class NavigationObstacle;

// Everything that is placed and active.
class NavigationWorld {
  public:
    static NavigationWorld& Get();
    NavigationWorld();
    ~NavigationWorld();

    struct Placed {
        int id;
        std::shared_ptr<Ground> ground;
        Ref<NavigationMesh> mesh;
        Ref<Object> owner;
        bool owned;
    };

    std::vector<Placed> meshes;
    std::vector<NavigationAgent*> agents; // in order of enabling, as are the others
    std::vector<NavigationObstacle*> obstacles;
    std::vector<NavigationLink*> links;

    void Add(Placed placed);
    void Remove(int id);
    void Refresh(); // at the start of a frame: takes over obstacles and links
    void MoveAgents();

    struct Place {
        std::shared_ptr<Ground> ground;
        Ground::Spot spot;

        explicit operator bool() const { return ground != nullptr; }

        Vec3 Point() const { return ground->ToWorld(spot.point); }
    };

    Place Nearest(Vec3 point, Ground::Reach reach, std::uint32_t mask) const;

    struct Way {
        PathState state = PathState::None;
        Vec3 target; // the mesh point nearest to what was asked for
        Vec3 end;    // in the ground's space: where the way ends
        std::vector<dtPolyRef> polygons;
    };

    const Way& Find(const Place& from, Vec3 to, Ground::Reach reach, std::uint32_t mask); // until the next call

  private:
    std::vector<NavigationSource::Block> blocks;
    std::vector<Crossing> crossings;
    Way way;
    std::unique_ptr<Crowd> crowd;
};

// How far off the mesh the ends of a path may lie. More aside, and places behind a wall would count as reachable.
inline constexpr Ground::Reach PathEnds{0.5f, 2};
} // namespace Engine
