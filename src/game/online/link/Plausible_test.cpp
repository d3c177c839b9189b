/*
 * Checks that ordinary values come back exactly equal and that extreme or undefined ones end at a
 * limit, at zero or at the identity.
 */
#include "game/online/link/Plausible.h"
#include <gtest/gtest.h>
#include <limits>

namespace {
using namespace Engine;
using namespace Online;

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

TEST(PlausibleTest, KeepsEveryBitOfHonestValues) {
    EXPECT_EQ(Plausible(-1), -1);
    EXPECT_EQ(Plausible(3600.05f), 3600.05f);
    EXPECT_EQ(Plausible(Vec3(-812.3f, 0.001f, 9999)), Vec3(-812.3f, 0.001f, 9999));
    EXPECT_EQ(Plausible(Rotation::FromAngles(10, 200, 30)), Rotation::FromAngles(10, 200, 30));
    EXPECT_EQ(Plausible(Rotation()), Rotation()) << "all zeros stand for no rotation in a cast";
}

TEST(PlausibleTest, LimitsForgedValues) {
    EXPECT_EQ(Plausible(std::numeric_limits<int>::min()), -100'000'000);
    EXPECT_EQ(Plausible(NotANumber), 0);
    // Each component is limited by itself, so a bad one leaves its neighbours alone.
    EXPECT_EQ(Plausible(Vec3(Infinity, NotANumber, -3e38f)), Vec3(100'000, 0, -100'000));
    EXPECT_EQ(Plausible(Rotation{NotANumber, 0, 0, 1}), Rotation::Identity);
    // The square of 3e38 overflows to infinity, which still counts as too long.
    EXPECT_EQ(Plausible(Rotation{3e38f, 0, 0, 1}), Rotation::Identity);
}
} // namespace
