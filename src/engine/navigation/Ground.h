#pragma once
#include "engine/navigation/Field.h"
#include "engine/navigation/Navigation.h"
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

namespace Engine {
// A mesh where it was placed, as Detour's polygons. Spots are in the mesh's own space, all else is in the world.
class Ground {
  public:
    Ground(std::shared_ptr<NavigationField> field, Vec3 position, Rotation turn);
    Ground(const Ground&) = delete;

    struct Spot {
        dtPolyRef poly = 0;
        Vec3 point;

        explicit operator bool() const { return poly != 0; }
    };

    // How far an end point may lie off the mesh.
    struct Reach {
        float aside, up;
    };

    Vec3 ToWorld(Vec3 local) const { return position + turn * local; }

    Vec3 ToLocal(Vec3 world) const { return back * (world - position); }

    Vec3 DirectionToWorld(Vec3 local) const { return turn * local; }

    Vec3 DirectionToLocal(Vec3 world) const { return back * world; }

    Spot Nearest(Vec3 point, Reach reach, std::uint32_t mask) const;
    int AreaOf(dtPolyRef poly) const;
    PathState FindPath(const Spot& from, const Spot& to, std::uint32_t mask, std::vector<dtPolyRef>& polygons,
                       Vec3& end) const; // the polygons on the way, and the local point where it ends
    void Corners(Vec3 from, Vec3 to, std::span<const dtPolyRef> polygons, std::vector<Vec3>& corners) const;
    StraightWay Straight(const Spot& from, Vec3 to, std::uint32_t mask) const;
    std::optional<Vec3> NearestEdge(const Spot& from, std::uint32_t mask) const;
    void AddTriangles(NavigationTriangles& all) const;

    // What stands in it and crosses it, in the world. Only tiles where that changes are made anew.
    void Change(std::span<const NavigationSource::Block> blocks, std::span<const Crossing> crossings);

    std::uint32_t Version() const { return version; } // grows with every change

    // Detour lets a query pass what has a flag in common with its filter. There are 16 flags, so each stands for a
    // whole mask of areas, and the masks that were used last have one.
    const dtQueryFilter& Filter(std::uint32_t mask) const;

    dtNavMeshQuery& Query() const { return query; }

    bool placed = true; // until it is removed; agents may hold it a little longer

  private:
    struct Tile {
        std::vector<Footprint> cuts;
        std::vector<Crossing> crossings;
        bool made = false;
    };

    struct Mask {
        std::uint32_t areas = 0, lastUse = 0;
    };

    void Build(int tile);
    bool ReachesNextTile(int tile, Vec3 end) const;
    NavigationField::Flags FlagsOfAreas() const;
    template <class Visit>
    void ForEachPolygon(Visit visit) const;

    std::shared_ptr<NavigationField> field;
    Vec3 position;
    Rotation turn, back;
    mutable dtNavMesh mesh;
    mutable dtNavMeshQuery query;
    std::vector<Tile> tiles;
    std::uint32_t version = 0;
    mutable std::array<Mask, 16> masks;
    mutable std::array<dtQueryFilter, 16> filters;
    mutable std::uint32_t uses = 0;
};
} // namespace Engine
