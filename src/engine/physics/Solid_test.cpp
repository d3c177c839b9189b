/*
 * Throws random solids at each other and lets Measure judge the results of Sweep. A hit must leave
 * a gap near 0, an overlap must open when pushed along the normal, and a miss must stay clear all
 * the way.
 */
#include "engine/physics/Solid.h"
#include "engine/random/Random.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace Engine;

static Vec3 Anywhere(float reach) {
    return {Random::Float(-reach, reach), Random::Float(-reach, reach), Random::Float(-reach, reach)};
}

static Solid Any(int core, Vec3 center) {
    auto size = [] { return Random::Float(0.05f, 1.5f); };
    Rotation turn = Rotation::FromAngles(Anywhere(180));
    if (core == Solid::Point) return Solid::Sphere(center, size());
    if (core == Solid::Line) return {Solid::Line, center, turn, {0, size(), 0}, size()};
    if (core == Solid::Block) return {Solid::Block, center, turn, {size(), size(), size()}};
    return Solid::OneTriangle(center, center + Anywhere(2), center + Anywhere(2));
}

// Sweeps and the way out of an overlap, checked against the gap that they leave.
TEST(Solids, SweepUntilTheyTouchAndPartWhenPushedOut) {
    // A fixed seed repeats the same run, and the trace names the round that failed.
    Random::Seed(5);
    int hits = 0, overlaps = 0;
    for (int i = 0; i < 3000; ++i) {
        SCOPED_TRACE(i);
        Vec3 place = i % 2 ? Vec3{} : Vec3{300, 20, -400};
        // Even rounds, with spheres and blocks as targets, lie far from the origin, where floats
        // are coarser. Triangles are only ever targets.
        Solid target = Any(i % 4, place), moving = Any(i / 4 % 3, place + Anywhere(5));
        Vec3 way = Unit(target.center + Anywhere(1.5f) - moving.center);
        Impact impact;
        bool hit = Sweep(moving, way, 12, target, impact);
        Solid moved = moving;
        if (hit && impact.inside) {
            Gap gap = Measure(moving, target, true);
            // The distance is negative here: at -0.5 the push is 0.51, which should leave 0.01.
            moved.center += gap.normal * (0.01f - gap.distance);
            EXPECT_NEAR(Measure(moved, target, true).distance, 0.01f, 0.005f);
            ++overlaps;
        } else if (hit) {
            moved.center += way * impact.distance;
            EXPECT_NEAR(Measure(moved, target, true).distance, 0, 0.003f);
            EXPECT_LE(Dot(impact.normal, way), 0);
            EXPECT_NEAR(Measure(Solid::Sphere(impact.point, 0), moved, true).distance, 0, 0.01f);
            ++hits;
        } else
            for (float distance = 0; distance < 12; distance += 0.2f) {
                moved.center = moving.center + way * distance;
                EXPECT_GT(Measure(moved, target, true).distance, -0.003f);
            }
    }
    // Without enough hits and overlaps the checks above would prove little.
    EXPECT_GT(hits, 1000);
    EXPECT_GT(overlaps, 100);
}
