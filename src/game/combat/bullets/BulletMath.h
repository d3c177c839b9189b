#pragma once
#include "engine/math/Rotation.h"

// Bullets, patterns and vehicles mostly move and turn in the ground plane.
namespace BulletMath {
// Returns the vector without its height.
constexpr Engine::Vec3 Horizontal(Engine::Vec3 v) { return {v.x, 0, v.z}; }

constexpr Engine::Vec3 AtHeight(Engine::Vec3 point, float y) { return {point.x, y, point.z}; }

// Returns a turn about the world's up axis, clockwise when seen from above.
inline Engine::Rotation Yaw(float degrees) { return Engine::Rotation::About(Engine::Vec3::Up, degrees); }

// Returns `amount` per second of `seconds`; 0 if there is no time for it.
constexpr float Rate(float amount, float seconds) { return seconds > 0 ? amount / seconds : 0; }
} // namespace BulletMath
