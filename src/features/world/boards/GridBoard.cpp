/*
 * Converts between positions in the world and cells of a board given by its corners, measuring
 * along the edges so that the board may be turned.
 */
#include "features/world/boards/GridBoard.h"
#include "engine/reflect/Register.h"
#include <algorithm>

namespace Game {
using namespace Engine;

REGISTER(GridBoard)

float GridBoard::distancePoint2Line(Vec3 point, Vec3 linePoint1, Vec3 linePoint2) {
    const Vec3 way = point - linePoint1;
    const float along = Dot(way, (linePoint1 - linePoint2).Normalized());
    // By Pythagoras: a way of length 5 with 3 along the line leaves 4. Rounding can push the
    // difference just below zero, hence the max.
    return Sqrt(std::max(way.SquaredLength() - along * along, 0.0f));
}

Vec2 GridBoard::CellSize() const {
    // A size of zero also tells CellBelow that there is no grid to divide by.
    if (GridCount.x <= 0 || GridCount.y <= 0) return {};
    return {Distance(RightDown, LeftDown) / static_cast<float>(GridCount.x),
            Distance(RightUp, RightDown) / static_cast<float>(GridCount.y)};
}

Vec3 GridBoard::CellCentre(Int2 cell) const {
    const Vec2 size = CellSize();
    const Vec3 stepX = (RightDown - LeftDown).Normalized() * size.x;
    const Vec3 stepY = (RightUp - RightDown).Normalized() * size.y;
    return LeftDown + stepX * (static_cast<float>(cell.x) + 0.5f) + stepY * (static_cast<float>(cell.y) + 0.5f);
}

Int2 GridBoard::CellBelow(Vec3 position) const {
    const Vec2 size = CellSize();
    if (size.x <= 0 || size.y <= 0) return {};
    const auto count = [&](Vec3 edgeEnd, Vec3 inwards, float cellLength) {
        const float distance = distancePoint2Line(position, LeftDown, edgeEnd);
        // The sign keeps positions outside from being mirrored onto the board: 2.5 cells before
        // the edge gives -3.
        return Floor((Dot(position - LeftDown, inwards - LeftDown) < 0 ? -distance : distance) / cellLength);
    };
    return {count(LeftUp, RightDown, size.x), count(RightDown, LeftUp, size.y)};
}
} // namespace Game
