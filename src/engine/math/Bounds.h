#pragma once
#include "engine/math/Box.h"
#include "engine/math/Matrix.h"

namespace Engine {
// Returns the box around another one as it lies in another space.
inline Box BoundsIn(const Box& box, const Matrix& space) {
    const auto reach = [&](int row) {
        return __builtin_fabsf(space(row, 0)) * box.size.x + __builtin_fabsf(space(row, 1)) * box.size.y +
               __builtin_fabsf(space(row, 2)) * box.size.z;
    };
    return {space.Point(box.center), {reach(0), reach(1), reach(2)}};
}
} // namespace Engine
