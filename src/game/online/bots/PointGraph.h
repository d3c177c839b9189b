#pragma once
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include "engine/math/Rotation.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace Engine {
class SceneObject;
}

// The bots' coarse map of the battle royale: its path points, and which of them lie in sight of each other.
namespace Game {
struct LocationPoint {
    static inline std::uint32_t ID = 0; // of the next one

    // Lets the ids start at 0 again.
    static void Init() { ID = 0; }

    LocationPoint() = default;

    explicit LocationPoint(Engine::Vec3 position) : location(position) {}

    std::uint32_t id = ID++;
    Engine::Vec3 location;
    std::uint32_t regionID = 0; // of the last region that contains it

    DESCRIBE(LocationPoint, (), id, location, regionID)
};

// A rectangle on the ground. No path depends on regions, and nothing gives them corners.
struct PointRegion {
    static inline std::uint32_t ID = 0; // of the next one

    // Lets the ids start at 0 again.
    static void Init() { ID = 0; }

    // Its edges count as inside.
    bool ContainPoint(const LocationPoint& point) const;
    // These add an id only once.
    void AddNeighbor(std::uint32_t regionId);
    void AddPoint(std::uint32_t pointId);

    std::uint32_t id = ID++;
    Engine::Vec3 Left;  // the corner with the lowest x and z
    Engine::Vec3 Right; // … and with the highest
    std::vector<std::uint32_t> Neighbors;
    std::vector<std::uint32_t> Points;

    DESCRIBE(PointRegion, (), id, Left, Right, Neighbors, Points, ContainPoint, AddNeighbor, AddPoint)
};

// A saved pose.
struct PointPosData {
    Engine::Vec3 position;
    Engine::Rotation rotation;

    DESCRIBE(PointPosData, (), position, rotation)
};

// Builds the graph.
class PointsHandler {
  public:
    using Points = Engine::OrderedMap<std::uint32_t, LocationPoint>;
    using Regions = Engine::OrderedMap<std::uint32_t, PointRegion>;
    using Edges = Engine::OrderedMap<std::uint32_t, std::vector<std::uint32_t>>; // from each id to others

    // Returns a node for each path point of the map, numbered from 0.
    static Points GetAllPoints();
    // Joins each node to those within SensorDistance that it can see. Every call with the same ids refills and returns
    // the same table. Returns null without nodes.
    static std::shared_ptr<const Edges> CalcReachable(const Points& points);
    // Return true if nothing solid lies on the straight way.
    static bool IsReachable(Engine::Vec3 from, Engine::Vec3 to);
    static bool IsReachable(const LocationPoint& from, const LocationPoint& to);
    // Returns the squared distance.
    static float CalcDistance(const LocationPoint& a, const LocationPoint& b);

    // Returns a region for the object and for each one below it.
    static Regions GetAllRegions(const Engine::Ref<Engine::SceneObject>& root);
    // Tells each region its neighbours and its nodes, and each node its region.
    static void CalcRelations(Regions& regions, Points& points);
    static Edges GetNeighbors(const Regions& regions);
    // Returns true if the regions meet at a whole side or at a corner, other than the north-east one of `a`.
    static bool IsNeer(const PointRegion& a, const PointRegion& b);

    static inline float SensorDistance = 20; // metres

    DESCRIBE(PointsHandler, (), SensorDistance)

  private:
    static std::shared_ptr<Edges> maps;
};
} // namespace Game
