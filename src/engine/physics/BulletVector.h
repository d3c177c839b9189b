/*
 * Converts vectors between the engine's type and Bullet's, component by component.
 */
#pragma once
#include "engine/math/Vec.h"
#include <LinearMath/btVector3.h>

namespace Engine {
inline btVector3 Bt(Vec3 v) { return {v.x, v.y, v.z}; }

inline Vec3 From(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
} // namespace Engine
