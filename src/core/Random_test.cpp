/*
 * Checks the shared table and its cursors: before seeding, across wraps and at the ends of ranges.
 * The table is static, so each test that needs real numbers seeds it first.
 */
#include "core/Random.h"
#include <algorithm>
#include <gtest/gtest.h>

using Online::Random;
using Online::RandomGlobal;

// Must run before any test that calls Init, while the table is still all zeros.
TEST(Random, DrawsNothingUsefulBeforeAFightStarts) {
    Random random;
    EXPECT_EQ(random.Rand(), 0);
    EXPECT_EQ(random.Range(2.5f, 4.0f), 2.5f);
    EXPECT_EQ(random.Range(3, 9), 3);
}

TEST(Random, PeersWithOneSeedDrawTheSameNumbers) {
    RandomGlobal::Ins.Init(12345);
    // 515 is 3 + 512, so both cursors point at the same place.
    Random first{3}, second{515};
    std::vector<float> drawn;
    for (int i = 0; i < 512; ++i) {
        drawn.push_back(first.Rand());
        EXPECT_EQ(drawn.back(), second.Rand());
    }
    EXPECT_EQ(first.Rand(), drawn[0]); // begins again
    const auto [least, most] = std::ranges::minmax(drawn);
    EXPECT_LT(least, 0.02f);
    EXPECT_GT(most, 0.98f);

    RandomGlobal::Ins.Init(12346);
    Random other{3};
    EXPECT_NE(other.Rand(), drawn[0]);
}

TEST(Random, WholeNumbersStayBelowTheUpperEnd) {
    RandomGlobal::Ins.Init(1);
    Random random;
    int seen = 0;
    for (int i = 0; i < 512; ++i) {
        EXPECT_EQ(random.Range(0, 1), 0);
        // Each round draws three times, and 3 shares no factor with 512, so this line meets every
        // place of the table once.
        const int n = random.Range(5, 10);
        ASSERT_TRUE(n >= 5 && n < 10);
        seen |= 1 << (n - 5);
        EXPECT_GE(random.Range(-2147483647, 2147483647), -2147483647);
    }
    EXPECT_EQ(seen, 0b11111);
    const int before = random.offset;
    EXPECT_EQ(random.Range(7, 7), 7);
    // Random raises the upper end to 9, which makes the range empty and leaves the cursor alone.
    EXPECT_EQ(random.Range(9, 4), 9);
    EXPECT_EQ(random.offset, before);
}

TEST(Random, PointsInTheCircle) {
    RandomGlobal::Ins.Init(1);
    // At two draws a point, the cursor turns negative within the 51st point.
    Random random{2147483647 - 100}; // runs over the end meanwhile
    for (int i = 0; i < 200; ++i) EXPECT_LE(random.InsideUnitCircle().Length(), 1.000001f);
}
