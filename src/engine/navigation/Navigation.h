#pragma once
#include "engine/math/Rotation.h"
#include "engine/navigation/NavigationMesh.h"
#include <optional>

namespace Engine {
DEFINE_ENUM(PathState, int, Complete, Partial, None)

struct NavigationPath {
    PathState state = PathState::None;
    std::vector<Vec3> corners; // both ends included

    void Clear() { state = PathState::None, corners.clear(); }
    DESCRIBE(NavigationPath, (), state, corners, Clear)
};

struct NavigationPoint {
    Vec3 point;
    std::uint32_t area = 0; // its bit; 0 when there is no such point

    explicit operator bool() const { return area != 0; }
    DESCRIBE(NavigationPoint, (), point, area)
};

struct StraightWay {
    bool blocked = false;
    Vec3 end; // where it is blocked, else the mesh point at the target
    DESCRIBE(StraightWay, (), blocked, end)
};

struct NavigationTriangles {
    std::vector<Vec3> corners;
    std::vector<int> indices; // three for each triangle
    std::vector<int> areas;   // one for each triangle
    DESCRIBE(NavigationTriangles, (), corners, indices, areas)
};

// A mesh that was added. The handle may be copied and outlives the mesh.
class PlacedMesh {
  public:
    explicit operator bool() const { return IsValid(); }

    bool IsValid() const;
    void SetOwner(const Ref<Object>& owner); // the mesh ends with it
    Ref<Object> Owner() const;
    void Remove();

  private:
    friend class Navigation;
    int id = 0;
    DESCRIBE(PlacedMesh, (), IsValid, SetOwner, Owner, Remove)
};

// The ground that agents walk on, and what can be asked of it. Areas go from 0 to 31, masks have the bit 1 << area.
// Obstacles and links count from the frame after their change, meshes at once.
class Navigation {
  public:
    static constexpr std::uint32_t AllAreas = ~0u;

    static PlacedMesh AddMesh(const Ref<NavigationMesh>& mesh, Vec3 position = {},
                              Rotation rotation = Rotation::Identity);
    static int AreaOf(std::string_view name); // -1 for an unknown one
    static NavigationTriangles Triangles();

    static NavigationPoint Nearest(Vec3 point, float radius, std::uint32_t mask = AllAreas);
    static NavigationPoint NearestEdge(Vec3 point, std::uint32_t mask = AllAreas);

    // Their end points may lie half a metre beside the mesh, and two above or below it.
    static StraightWay Straight(Vec3 from, Vec3 to, std::uint32_t mask = AllAreas);
    // A partial path leads as near as it can.
    static PathState FindPath(Vec3 from, Vec3 to, std::uint32_t mask, NavigationPath& path);

    DESCRIBE_CLASS(Navigation, ()) {
        MEMBERS(Navigation, AreaOf, Triangles, FindPath)
        d.Member("AddMesh", &Navigation::AddMesh, Defaults(Vec3(), Rotation::Identity));
        d.Member("Nearest", &Navigation::Nearest, Defaults(AllAreas));
        d.Member("NearestEdge", &Navigation::NearestEdge, Defaults(AllAreas));
        d.Member("Straight", &Navigation::Straight, Defaults(AllAreas));
    }
};
} // namespace Engine
