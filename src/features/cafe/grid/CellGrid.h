#pragma once
#include "core/SVector2.h"
#include "engine/math/Rect.h"
#include "engine/render/MeshRenderer.h"
#include <span>
#include <vector>

namespace Game {
// The cells of a surface on which furniture stands: a floor, a wall, a table top. They lie in the space of the object
// that shows them. Horizontal cells count along x and z, vertical ones along x and y. Nothing here clamps: a point
// beside the surface gives a cell beyond its edge.
class CellGrid {
  public:
    Engine::Ref<Engine::MeshHolder> Mesh; // on the object that shows the cells
    Engine::Vec3 Start;                   // the lower corner of cell (0, 0), without the height
    Engine::Vec2 Size;                    // number of cells; fractions don't count
    Engine::Vec2 Cell;                    // size of one, in metres
    float Height = 0;                     // of the cells' plane along the third axis
    bool isVertical = false;

    // The centre of a cell, in the object's space and in the world. Of the object's rotation only the turn about the
    // upright axis counts.
    Engine::Vec3 GridLocalPos(int x, int y) const;
    Engine::Vec3 GetGridPos(int x, int y) const;
    Engine::Vec3 GridWorldPos() const; // of the object itself

    // Returns the cell that holds a point of the world.
    Engine::Vec2 GetGridIndex(Engine::Vec3 position) const;

    // Returns the corner between cells that is nearest to a point of the world, for a horizontal grid.
    Engine::Vec2 GetNearestGridIndex(Engine::Vec3 position) const;

    // Returns true if a range of cells isn't wholly on the surface.
    bool CheckOutOfRange(const Engine::Rect& cells) const;

    // Returns the point halfway between the centres of the first and the last cell, in the object's space.
    Engine::Vec3 CenterOf(const Engine::Rect& cells) const;

    // Shows or hides the cells. Does nothing if their object no longer exists.
    void SetActive(bool isShown) const;

  private:
    float Yaw() const;
    Engine::Vec2 OnGround(Engine::Vec3 position) const; // in the object's space
};

// Draws cells into the mesh of a surface, each with the whole picture of its material.
class CellMesh {
  public:
    using Block = std::vector<int>; // xMin, yMin, xMax, yMax: a range of cells that are left out
    using Holder = Engine::Ref<Engine::MeshHolder>;

    struct Layout {
        Engine::Vec2 center;
        Engine::Vec2 size; // number of cells
        Engine::Vec2 cell; // in metres
        float height = 0;
        bool isVertical = false;
    };

    // Returns the grid that it has drawn.
    static CellGrid Draw(const Holder& holder, const Layout& layout, std::span<const Block> blocks = {});

    // Draws a horizontal cell around each point.
    static void Draw(const Holder& holder, std::span<const Engine::Vec3> centers, Engine::Vec2 cell);

    // Returns copies of the materials at some paths, to be drawn so many places later than these. Missing ones are left
    // out.
    static std::vector<Engine::Ref<Engine::Material>> LoadMaterials(const std::vector<std::string>& paths,
                                                                    int later = 0);

  private:
    static void AddCell(Engine::Vec3 center, Engine::Vec2 cell, bool isVertical);
    static void FillMesh(const Holder& holder);
};

// Returns the cells that a piece covers if it begins at a cell, or as near as a surface of that size allows. `extent`
// is its length less one on both axes. It may end one cell beyond the edge; one that is larger than the surface begins
// before its first cell.
Engine::Rect CoveredCells(Engine::Vec2 surface, SVector2 extent, int x, int y);

// Returns a piece's rotation, from 0 up to 359, after another turn.
std::uint32_t TurnedBy(std::uint32_t rotation, int delta);

// Where a piece stands once it is turned in place, in cells. A quarter turn of a piece whose sides differ by an odd
// number ends on half cells; the caller decides to which side it goes.
struct TurnedFootprint {
    Engine::Vec2 low, high;

    // `size` is that of the piece as it was made, `rotation` how it is turned at `start`.
    TurnedFootprint(Engine::Vec2 start, Engine::Vec2 size, float rotation, float delta);

    SVector2 Extent() const { return {high.x - 1 - low.x, high.y - 1 - low.y}; } // its length less one on both axes
};
} // namespace Game
