#pragma once
#include "engine/math/Rotation.h"
#include "engine/reflect/Describe.h"

namespace Game {
// Outlines volumes of the world with debug lines, which last for one physics step. Call it again in each.
class DrawColldier {
  public:
    using Vec3 = Engine::Vec3;

    static void DrawBox(Vec3 center, Vec3 halfSize, Engine::Rotation q);
    // Both lie level; the sphere has an upright circle, too.
    static void DrawCircle(Vec3 center, float radius);
    static void DrawSphere(Vec3 center, float radius);
    // `length` runs along its own y axis.
    static void DrawCylinder(Vec3 center, float length, float radius, Engine::Rotation q);

    DESCRIBE(DrawColldier, (), DrawBox, DrawCircle, DrawSphere, DrawCylinder)
};
} // namespace Game
