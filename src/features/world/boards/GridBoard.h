#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

namespace Game {
// A board of square cells, laid over the ground between four corners. Cells count from (0, 0): x from LeftDown to
// RightDown, y from RightDown to RightUp.
class GridBoard : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;
    using Int2 = Engine::Int2;

    Vec3 LeftDown;
    Vec3 LeftUp;
    Vec3 RightUp;
    Vec3 RightDown;
    Int2 GridCount;

    // Returns the distance from the endless line through two points, without a sign.
    static float distancePoint2Line(Vec3 point, Vec3 linePoint1, Vec3 linePoint2);

  protected:
    Engine::Vec2 CellSize() const;
    Vec3 CellCentre(Int2 cell) const;
    // Returns the cell below a position. It may lie off the board.
    Int2 CellBelow(Vec3 position) const;

    DESCRIBE(GridBoard, (Engine::Component), LeftDown, LeftUp, RightUp, RightDown, GridCount, distancePoint2Line)
};
} // namespace Game
