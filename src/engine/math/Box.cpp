/*
 * Overlap and union compare the lowest and highest corners of two boxes, while the view test
 * measures one chosen corner against each plane.
 */
#include "engine/math/Box.h"
#include "engine/reflect/Register.h"
#include <algorithm>

namespace Engine {
bool Box::Overlaps(const Box& other) const {
    Vec3 min = Min(), max = Max(), otherMin = other.Min(), otherMax = other.Max();
    return min.x <= otherMax.x && max.x >= otherMin.x && min.y <= otherMax.y && max.y >= otherMin.y &&
           min.z <= otherMax.z && max.z >= otherMin.z;
}

bool Box::IsIn(const ViewVolume& view) const {
    return std::ranges::all_of(view, [this](const Plane& side) {
        Vec3 n = side.normal;
        // This is the corner farthest along the inward normal: if even it lies behind a side, the
        // whole box does. For normal (-1, 0, 0) it has the smallest x.
        Vec3 innermost{n.x < 0 ? -size.x : size.x, n.y < 0 ? -size.y : size.y, n.z < 0 ? -size.z : size.z};
        return side.DistanceTo(center + innermost * 0.5f) >= 0;
    });
}

Box Box::Including(const Box& other) const {
    Vec3 a = Min(), b = other.Min(), c = Max(), d = other.Max();
    return Between({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)},
                   {std::max(c.x, d.x), std::max(c.y, d.y), std::max(c.z, d.z)});
}

REGISTER(Box)
} // namespace Engine
