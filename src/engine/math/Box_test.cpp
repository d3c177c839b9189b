/*
 * Checks planes, boxes and rectangles at their edges: rays parallel to a plane or leading away
 * from it, touching sides, and boxes just inside and outside a camera's view.
 */
#include "engine/math/Box.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {
TEST(Plane, MeetsTheWholeLine) {
    // The normal is shortened to (0, 1, 0), leaving the plane y = 1, two below the rays' origin.
    Plane floor = Plane::Through({5, 1, 5}, {0, 2, 0});
    float along = 9;
    EXPECT_TRUE(floor.Meets({{0, 3, 0}, {0, -1, 0}}, along));
    EXPECT_EQ(along, 2);
    EXPECT_TRUE(floor.Meets({{0, 3, 0}, {0, 1, 0}}, along));
    EXPECT_EQ(along, -2);
    EXPECT_FALSE(floor.Meets({{0, 3, 0}, {1, 0, 0}}, along));
    EXPECT_EQ(along, 0);
}

TEST(Box, OverlapsAndIsSeen) {
    Box unit{{}, {1, 1, 1}};
    EXPECT_TRUE(unit.Overlaps({{1, 0, 0}, {1, 1, 1}}));
    EXPECT_FALSE(unit.Overlaps({{1.01f, 0, 0}, {1, 1, 1}}));
    EXPECT_EQ(unit.Including({{2, 0, 0}, {}}), Box::Between({-0.5f, -0.5f, -0.5f}, {2, 0.5f, 0.5f}));

    // With 90 degrees and the camera 10 back, the view reaches 10 to each side at z = 0. A box at
    // 10.4 begins at 9.9 and is seen.
    Matrix camera = Matrix::Pose({0, 0, -10}, Rotation::Identity);
    ViewVolume view = ViewVolumeOf(Matrix::Perspective(90, 1, 1, 100) * camera.Inverse());

    struct {
        Vec3 center;
        bool seen;
    } cases[] = {{{0, 0, 0}, true},    {{10.4f, 0, 0}, true}, {{12, 0, 0}, false},
                 {{0, -12, 0}, false}, {{0, 0, -10}, false},  {{0, 0, 91}, false}};

    for (auto& c : cases) EXPECT_EQ(Box({c.center, {1, 1, 1}}).IsIn(view), c.seen) << c.center.x << " " << c.center.z;
}

TEST(Rect, EdgesAndEmptySizes) {
    Rect rect{1, 2, 3, 4};
    EXPECT_TRUE(rect.Contains({1, 2}));
    EXPECT_FALSE(rect.Contains({4, 2}));
    EXPECT_FALSE(rect.Overlaps({4, 2, 1, 1}));
    EXPECT_FALSE((Rect{1, 1, 0, 0}.Contains({1, 1})));
}
} // namespace
} // namespace Engine
