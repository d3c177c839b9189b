/*
 * Checks the generator's ranges, evenness and repeatability with fixed seeds, so that the
 * statistical bounds give the same outcome in each run. The first test counts draws over small and
 * extreme ranges and then samples floats and points; the second seeds twice and compares
 * identifiers.
 */
#include "engine/random/Random.h"
#include <algorithm>
#include <array>
#include <climits>
#include <gtest/gtest.h>

namespace Engine {
namespace {
TEST(Random, DrawsEvenlyWithinItsLimits) {
    Random::Seed(1);
    std::array<int, 7> counts{};
    // Adding 3 maps -3..3 to 0..6; a draw outside that makes at() throw and fails the test.
    for (int i = 0; i < 70000; ++i) ++counts.at(static_cast<std::size_t>(Random::Int(-3, 4) + 3));
    // The standard deviation is about 93, so 400 leaves more than four of them.
    for (int count : counts) EXPECT_NEAR(count, 10000, 400);
    EXPECT_EQ(Random::Int(5, 5), 5);
    EXPECT_EQ(Random::Int(5, -5), 5);
    bool low = false, high = false;
    for (int i = 0; i < 100; ++i) {
        int any = Random::Int(INT_MIN, INT_MAX);
        low |= any < -1000000000;
        high |= any > 1000000000;
    }
    EXPECT_TRUE(low && high);

    Vec3 sum;
    int inner = 0;
    for (int i = 0; i < 20000; ++i) {
        float x = Random::Float(-2, 1);
        ASSERT_TRUE(x >= -2 && x <= 1);
        Vec2 flat = Random::InDisc();
        ASSERT_LE(flat.Length(), 1);
        inner += flat.Length() < 0.5f;
        Vec3 point = Random::InSphere();
        ASSERT_LE(point.Length(), 1);
        sum += point;
    }
    EXPECT_NEAR(inner, 5000, 300); // a quarter of the area
    // Evenly spread points cancel out, so their mean lies near the centre.
    EXPECT_LT(sum.Length() / 20000, 0.02f);
}

TEST(Random, RepeatsFromASeed) {
    Random::Seed(7);
    std::string guid = Random::Guid(), plain = Random::Guid(false);
    EXPECT_EQ(guid.size(), 36u);
    // The dashes precede digits 8, 12, 16 and 20, and each one shifts those after it by one.
    for (std::size_t dash : {8u, 13u, 18u, 23u}) EXPECT_EQ(guid[dash], '-');
    EXPECT_EQ(plain.size(), 32u);
    EXPECT_EQ(plain.find_first_not_of("0123456789abcdef"), std::string::npos);
    Random::Seed(7);
    EXPECT_EQ(Random::Guid(), guid);
    EXPECT_NE(Random::Guid(), guid);
}
} // namespace
} // namespace Engine
