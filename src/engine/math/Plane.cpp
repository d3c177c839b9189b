/*
 * Makes planes with normals of length 1, from a point or from a camera matrix.
 */
#include "engine/math/Plane.h"
#include "engine/math/Matrix.h"
#include "engine/reflect/Register.h"

namespace Engine {
Plane Plane::Through(Vec3 point, Vec3 normal) {
    normal = normal.Normalized();
    return {normal, -Dot(normal, point)};
}

ViewVolume ViewVolumeOf(const Matrix& m) {
    ViewVolume sides;
    for (int i = 0; i < 6; ++i) {
        // A point is inside while -w <= x <= w, and likewise for y and z. This gives left, right,
        // bottom, top, near and far.
        Vec4 side = m.Row(3) + m.Row(i / 2) * (i % 2 ? -1.0f : 1.0f);
        float length = side.XYZ().Length();
        sides[static_cast<std::size_t>(i)] = {side.XYZ() / length, side.w / length};
    }
    return sides;
}

REGISTER(Ray, Plane)
} // namespace Engine
