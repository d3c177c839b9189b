#pragma once
#include "engine/math/Rotation.h"

// Directions on the ground, as monsters and automatic girls think of them.
namespace Headings {
// Returns the vector without its height.
constexpr Engine::Vec3 Flat(Engine::Vec3 vector) { return {vector.x, 0, vector.z}; }

// Returns the vector turned about the vertical, clockwise seen from above.
inline Engine::Vec3 Turned(Engine::Vec3 vector, float degrees) {
    return Engine::Rotation::About(Engine::Vec3::Up, degrees) * vector;
}

// Returns the level rotation that looks from one point to another; the identity if one is above the other.
inline Engine::Rotation Facing(Engine::Vec3 from, Engine::Vec3 to) { return Engine::Rotation::Along(Flat(to - from)); }

// Returns an angle or a radius moved towards `goal` by `step`, but not past it.
constexpr float Towards(float value, float goal, float step) { return Engine::Clamp(goal, value - step, value + step); }
} // namespace Headings
