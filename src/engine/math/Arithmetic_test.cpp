/*
 * Holds the project's own arithmetic against the C library's double results and against worked
 * cases. Steps turns an error into a count of float gaps; up to 0.6 passes, slightly more than the
 * half gap that perfect rounding can leave. The remaining tests pin down 32-bit evaluation, the
 * limits of whole-number conversion, and wrapping and blending.
 */
#include "engine/math/Arithmetic.h"
#include <bit>
#include <cmath>
#include <cstdint>
#include <gtest/gtest.h>

namespace Engine {
namespace {
constexpr float Infinite = std::numeric_limits<float>::infinity();
constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

// How many floats lie between a result and the true value.
double Steps(float result, double truth) {
    // Where the truth is not-a-number, 1e9 is far over the 0.6 allowed below.
    if (std::isnan(truth)) return std::isnan(result) ? 0 : 1e9;
    auto nearest = static_cast<float>(truth);
    // Equal infinities must leave here, since their difference would be not-a-number.
    if (result == nearest) return 0;
    // The gap is taken away from zero. At 0 nextafter returns 0 itself, so SmallestFloat keeps the
    // divisor above zero.
    float step = std::max(std::fabs(std::nextafter(nearest, 2 * nearest) - nearest), SmallestFloat);
    return std::fabs(result - truth) / step;
}

TEST(Arithmetic, FunctionsAreRightToTheLastBit) {
    struct Case {
        const char* name;
        float (*ours)(float);
        double (*truth)(double);
    } cases[] = {{"Sin", Sin, std::sin},    {"Cos", Cos, std::cos},    {"Tan", Tan, std::tan},
                 {"Asin", Asin, std::asin}, {"Acos", Acos, std::acos}, {"Exp", Exp, std::exp}};

    for (const Case& c : cases) {
        double worst = 0;
        // Every exponent, both signs, infinities and not-a-numbers.
        for (std::uint64_t bits = 0; bits < 1ull << 32; bits += 40009) {
            // The counter has 64 bits because a 32-bit one would wrap before 1 << 32 and loop
            // forever. The stride tries about 107000 bit patterns.
            float x = std::bit_cast<float>(static_cast<std::uint32_t>(bits));
            worst = std::max(worst, Steps(c.ours(x), c.truth(x)));
        }
        // Bit patterns spread evenly over the exponents, so this pass looks closely at ordinary
        // arguments.
        for (float x = -8; x < 8; x += 0.0003f) worst = std::max(worst, Steps(c.ours(x), c.truth(x)));
        EXPECT_LE(worst, 0.6) << c.name;
    }
    for (float y : {-3.f, -1.f, -0.1f, 0.f, 1e-30f, 0.4f, 1.f, 7.f, Infinite})
        for (float x : {-Infinite, -2.f, -1.f, 0.f, 0.3f, 1.f, 1e30f, Infinite})
            EXPECT_LE(Steps(Atan2(y, x), std::atan2(double{y}, double{x})), 0.6) << y << " " << x;
    for (float base : {-2.f, 0.f, 0.3f, 1.f, 10.f, 1e-40f})
        for (float power : {-3.f, -0.5f, 0.f, 0.37f, 1.f, 2.f, 38.f})
            EXPECT_LE(Steps(Pow(base, power), std::pow(double{base}, double{power})), 0.6) << base << " " << power;
}

TEST(Arithmetic, EveryStepIsRoundedTo32Bits) {
    // Volatile makes the machine do the sums at run time instead of the compiler beforehand.
    volatile float thousandth = 0.001f, threeTenths = 0.3f, tiny = SmallestFloat;
    // The exact product is about 1.50000007. Rounded to a float it becomes 1.5000001; kept in
    // wider registers it would differ.
    EXPECT_EQ(1500 * thousandth, 1.5000001f);
    EXPECT_EQ(Cut(threeTenths * 333), 99);
    EXPECT_GT(tiny, 0);
    // Fails if the processor flushes numbers below the normal range to zero.
    EXPECT_EQ(tiny * 3 / 3, tiny);
}

TEST(Arithmetic, WholeNumbers) {
    struct Case {
        double value;
        int cut, floor, ceil, round;
    } cases[] = {{2.5, 2, 2, 3, 2},      {3.5, 3, 3, 4, 4},       {-2.5, -2, -3, -2, -2}, {-0.4, 0, -1, 0, 0},
                 {-1.5, -1, -2, -1, -2}, {0.5, 0, 0, 1, 0},       {7, 7, 7, 7, 7},        {-7, -7, -7, -7, -7},
                 {2.6, 2, 2, 3, 3},      {NotANumber, 0, 0, 0, 0}};

    for (const Case& c : cases) {
        EXPECT_EQ(Cut(c.value), c.cut) << c.value;
        EXPECT_EQ(Floor(c.value), c.floor) << c.value;
        EXPECT_EQ(Ceil(c.value), c.ceil) << c.value;
        EXPECT_EQ(Round(c.value), c.round) << c.value;
    }
    for (double large : {2147483647.0, 2147483647.5, 2147483648.0, 1e300, double{Infinite}}) {
        // At 2147483647.5 both Ceil and Round would step past the largest int without their guard.
        for (int whole : {Cut(large), Floor(large), Ceil(large), Round(large)}) EXPECT_EQ(whole, 2147483647);
        for (int whole : {Cut(-large - 1), Floor(-large - 1), Ceil(-large - 1), Round(-large - 1)})
            EXPECT_EQ(whole, -2147483647 - 1);
    }
    EXPECT_EQ(Cut<std::int64_t>(1e300), INT64_MAX);
    EXPECT_EQ(Round<std::int64_t>(-9e18), -9000000000000000000);
    // The cut is 0 and stays there: one less would wrap round to the largest unsigned number.
    EXPECT_EQ(Floor<std::uint32_t>(-0.5), 0u);
    EXPECT_EQ(Cut<std::uint64_t>(1e300), UINT64_MAX);
}

TEST(Arithmetic, WrapsAndBlends) {
    EXPECT_FLOAT_EQ(Wrap(370, 360), 10);
    EXPECT_FLOAT_EQ(Wrap(-10, 360), 350);
    // As a float, 360 - 1e-9 rounds to 360, which lies outside the range, so 0 is expected.
    EXPECT_EQ(Wrap(-1e-9f, 360), 0);
    EXPECT_EQ(Wrap(360, 360), 0);
    EXPECT_FLOAT_EQ(PingPong(0.25f), 0.25f);
    EXPECT_FLOAT_EQ(PingPong(1.75f), 0.25f);
    EXPECT_FLOAT_EQ(PingPong(-0.25f), 0.25f);
    EXPECT_EQ(Lerp(2, 4, 11 * 0.5f), 4);
    EXPECT_EQ(Lerp(2, 4, -1), 2);
    // From rest, the way left is 10 * (1 + k) * exp(-k); here k is 1, hence 20 / e.
    EXPECT_FLOAT_EQ(Approach(10, 0, 1, 0.5f), 20 * std::exp(-1.f));
    EXPECT_EQ(Approach(10, 4, 0, 0.1f), 4);
}
} // namespace
} // namespace Engine
