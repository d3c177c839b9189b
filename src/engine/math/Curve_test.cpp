/*
 * Compares curves with their closed formulas and tries the awkward key lists: none, one, unsorted
 * and coinciding. Gradients are checked at and between their ends.
 */
#include "engine/math/Curve.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {
TEST(Curve, IsCubicBetweenItsKeys) {
    // Both slopes are 0 here, which reduces the cubic to 1 - 3tt + 2ttt.
    Curve fall{{{0, 1}, {1, 0}}};
    for (float t : {0.f, 0.1f, 0.5f, 0.9f, 1.f}) {
        EXPECT_NEAR(fall.At(t), 1 - 3 * t * t + 2 * t * t * t, 1e-6f);
        EXPECT_NEAR(Curve::Straight().At(t), t, 1e-6f);
        EXPECT_NEAR(Curve::Smooth({{2, 10}, {4, 20}}).At(2 + 2 * t), 10 + 10 * t, 1e-5f);
    }
    EXPECT_EQ(fall.At(-3), 1);
    EXPECT_EQ(fall.At(3), 0);
    // Given out of order; LastTime can be 3 and At(2) can be 5 because Smooth sorts.
    Curve smooth = Curve::Smooth({{2, 5}, {0, 1}, {3, -2}});
    EXPECT_EQ(smooth.At(2), 5);
    EXPECT_EQ(smooth.LastTime(), 3);
}

TEST(Curve, FewOrCoincidingKeys) {
    EXPECT_EQ(Curve{}.At(1), 0);
    EXPECT_EQ(Curve::Smooth({}).At(1), 0);
    EXPECT_EQ((Curve{{{5, 7}}}.At(0)), 7);
    // The two keys at time 1 count as slope 0 between them, so the curve stays flat up to the
    // jump.
    Curve jump = Curve::Smooth({{0, 1}, {1, 1}, {1, 4}, {2, 4}});
    EXPECT_EQ(jump.At(1), 4);
    EXPECT_LT(jump.At(0.9f), 2);
}

TEST(Gradient, BlendsColours) {
    Gradient gradient{{{0.2f, Color::Red}, {0.6f, Color::Blue}}};
    EXPECT_EQ(gradient.At(0), Color::Red);
    EXPECT_NEAR(gradient.At(0.4f).b, 0.5f, 1e-6f);
    EXPECT_EQ(gradient.At(1), Color::Blue);
}
} // namespace
} // namespace Engine
