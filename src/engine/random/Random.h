#pragma once
#include "engine/math/Vec.h"
#include <cstdint>
#include <string>

namespace Engine {
// The process's one generator, for draws on which the peers of a fight need not agree. Seeded from the clock at the
// start. Any thread may draw.
class Random {
  public:
    static void Seed(std::uint64_t seed); // for a run that must repeat
    static int Int(int low, int high);    // `high` is excluded; `low` when it isn't above it
    static float Float(float a, float b); // both ends are possible
    static Vec2 InDisc();                 // evenly inside radius 1
    static Vec3 InSphere();
    static std::string Guid(bool dashes = true); // 8-4-4-4-12 digits in lower case, or 32

    DESCRIBE(Random, (), Seed, Int, Float, InDisc, InSphere, Guid)
};
} // namespace Engine
