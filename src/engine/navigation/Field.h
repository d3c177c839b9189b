#pragma once
#include "engine/navigation/NavigationMesh.h"
#include <algorithm>
#include <array>
#include <span>

struct rcCompactHeightfield;

namespace Engine {
// What a solid block covers, seen from above.
struct Footprint {
    std::array<Vec2, 8> hull; // x and z; against the clock when x points right and z up
    int count = 0;
    float bottom = 0, top = 0;

    static Footprint Of(Vec3 center, Vec3 size, Rotation turn);
    Box Bounds() const;
    Vec2 Outward(int side) const;             // of length 1
    Vec2 Corner(int i, float distance) const; // so far outside both of its sides
    // At which share of the way from a to b one comes nearer to it than that; 1 when one doesn't.
    float Meets(Vec2 a, Vec2 b, float distance) const;
    bool operator==(const Footprint&) const = default;
};

// A way between two points that aren't joined by ground.
struct Crossing {
    Vec3 from, to;
    int area = 0;
    bool bothWays = true;
    bool operator==(const Crossing&) const = default;
};

// All places of a mesh where its walkers have room, in square tiles. Its polygons are made from these, tile by tile.
class NavigationField {
  public:
    explicit NavigationField(const NavigationSource& source);
    ~NavigationField();

    const NavigationSettings settings;
    Vec3 origin;
    float tileSize = 0;
    int columns = 0, rows = 0;

    int TileCount() const { return columns * rows; }

    // Calls visit(tile) for each tile that a box touches or comes so near to.
    template <class Visit>
    void ForTiles(const Box& box, float distance, Visit visit) const {
        Vec3 min = box.Min() - origin, max = box.Max() - origin;
        auto first = [&](float low) { return std::max(0, Ceil((low - distance) / tileSize) - 1); };
        auto last = [&](float high, int count) { return std::min(count - 1, Floor((high + distance) / tileSize)); };
        for (int row = first(min.z); row <= last(max.z, rows); ++row)
            for (int column = first(min.x); column <= last(max.x, columns); ++column) visit(row * columns + column);
    }

    struct Polygons { // memory of Detour's, which the taker frees or hands on; null when nothing is walkable
        unsigned char* data = nullptr;
        int size = 0;
    };

    using Flags = std::array<std::uint16_t, 32>; // of the polygons of each area
    Polygons Build(int tile, std::span<const Footprint> cuts, std::span<const Crossing> crossings,
                   const Flags& flags) const;

  private:
    struct Free {
        void operator()(rcCompactHeightfield* field) const;
    };

    using Tile = std::unique_ptr<rcCompactHeightfield, Free>;
    Tile MakeTile(int tile, std::span<const NavigationSource::Triangle> triangles,
                  std::span<const NavigationSource::Block> blocks, float top) const;
    int Border() const;

    std::vector<Tile> tiles; // null where there is nothing
};
} // namespace Engine
