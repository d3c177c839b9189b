/*
 * Drives the engine's clocks by frames of given length and compares game time, physics steps, real
 * time and dates with values worked out by hand. StepsOfFrame plays the part of the frame loop and
 * counts the steps. The clocks are static and several cases compare absolute readings, so those
 * cases need clocks that stand at the program's start. The date cases mostly do plain calendar
 * arithmetic; where they ask for the present, the device clock is set first.
 */
#include "engine/Error.h"
#include "engine/time/Date.h"
#include "engine/time/Time.h"
#include <gtest/gtest.h>
#include <thread>

namespace Engine {
namespace {
// The loop has to go on until NextStep returns false, because that last call ends the step and
// gives the clocks back to the frame.
int StepsOfFrame(double seconds) {
    Time::BeginFrame(seconds);
    int steps = 0;
    while (Time::NextStep()) ++steps;
    return steps;
}

TEST(Time, StepsFollowGameTime) {
    EXPECT_FLOAT_EQ(Time::Now(), 0.05f);
    EXPECT_EQ(StepsOfFrame(0.02), 0);
    // Game time starts at 0.05 and stood at 0.07 after the first frame. 0.03 more makes 0.10, a
    // full step of 0.05 past the start, so one step is due.
    EXPECT_EQ(StepsOfFrame(0.03), 1);
    EXPECT_EQ(StepsOfFrame(0.2), 4);
    for (int i = 0; i < 10000; ++i) ASSERT_EQ(StepsOfFrame(0.05), 1) << i;
    int steps = 0;
    // 6000 frames of 1/60 s make 100 s, which is 2000 steps of 0.05 s. Rounding in the single
    // frames must not add up to a step too many or too few.
    for (int i = 0; i < 6000; ++i) steps += StepsOfFrame(1 / 60.0);
    EXPECT_EQ(steps, 2000);
    EXPECT_EQ(Time::Frame(), 16003);

    Time::BeginFrame(0.12);
    float now = Time::Now();
    ASSERT_TRUE(Time::NextStep());
    EXPECT_FLOAT_EQ(Time::Now(), Time::StepNow());
    EXPECT_LT(Time::Now(), now);
    EXPECT_EQ(Time::Delta(), Time::StepLength());
    // Uses up the steps still due; after the false, Now and Delta must read as they did before the
    // first step.
    while (Time::NextStep()) {
    }
    EXPECT_EQ(Time::Now(), now);
    EXPECT_FLOAT_EQ(Time::Delta(), 0.12f);
}

TEST(Time, ScaleCountsFromTheNextFrame) {
    StepsOfFrame(0.1);
    Time::LevelLoaded();
    Time::SetScale(0);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FLOAT_EQ(Time::Delta(), 0.1f);
    EXPECT_EQ(StepsOfFrame(7), 0);
    EXPECT_EQ(Time::Delta(), 0);
    EXPECT_EQ(Time::RealDelta(), 7);
    EXPECT_FLOAT_EQ(Time::Real(), 7.1f);
    Time::SetScale(0.01f);
    int steps = 0;
    // 100 frames of 0.1 s at scale 0.01 give 0.1 s of game time, hence two steps, although no
    // single frame is long enough for one.
    for (int i = 0; i < 100; ++i) steps += StepsOfFrame(0.1);
    EXPECT_EQ(steps, 2);
    Time::SetScale(15);
    EXPECT_EQ(StepsOfFrame(0.1), 30);
    // The level was loaded before the scale changed, so the sum is 0 from the stopped frame, 0.1
    // from the slow ones and 0.1 * 15 = 1.5 from the last.
    EXPECT_FLOAT_EQ(Time::SinceLevelLoad(), 1.6f);
}

TEST(Time, RealTimeRunsOnOnlyInTheMainLoop) {
    auto pause = [] { std::this_thread::sleep_for(std::chrono::milliseconds(3)); };
    Time::SetDeviceClock(1'000'000'000'000'000'000);
    Time::BeginFrame(2);
    pause();
    EXPECT_EQ(Time::Real(), 2);
    EXPECT_EQ(Date::UnixNow(), 1e9 + 2);
    EXPECT_EQ(Date::Utc(), Date(2001, 9, 9, 1, 46, 42));

    Time::BeginFrame();
    // The first frame on the machine's clock has no earlier reading to measure from, so the pause
    // before it doesn't count.
    EXPECT_EQ(Time::RealDelta(), 0);
    pause();
    EXPECT_GE(Time::Real(), 2.003f);
    EXPECT_GT(Date::UnixNow(), 1.7e9);
    Time::BeginFrame();
    EXPECT_GE(Time::RealDelta(), 0.003f);

    Time::BeginFrame(1);
    float real = Time::Real();
    EXPECT_GE(real, 3.003f);
    // The date goes on from the machine's and doesn't fall back to the one set at the start.
    EXPECT_GT(Date::UnixNow(), 1.7e9);
    pause();
    EXPECT_EQ(Time::Real(), real);
}

TEST(Date, PartsAndSteps) {
    Date date(2999, 12, 31, 23, 59, 58, 250);
    EXPECT_EQ(date.AddSeconds(1.75), Date(3000, 1, 1));
    EXPECT_EQ(date.AddDays(-1.5), Date(2999, 12, 30, 11, 59, 58, 250));
    EXPECT_EQ(date.Midnight(), Date(2999, 12, 31));
    EXPECT_EQ(date.At(4, 30), Date(2999, 12, 31, 4, 30));
    EXPECT_EQ(date.Year() * 10000 + date.Month() * 100 + date.Day(), 29991231);
    EXPECT_EQ(date.Hour() * 10000 + date.Minute() * 100 + date.Second(), 235958);
    EXPECT_EQ(date.Millisecond(), 250);
    EXPECT_EQ(Date().Year(), 1);
    EXPECT_FALSE(Date().IsSet());
    EXPECT_EQ(Date(1, 1, 1), Date());

    Duration back = Date(2024, 2, 28, 12) - Date(2024, 3, 1, 13, 2, 3);
    // 2024 is a leap year, so noon on 28 February to 1 March 13:02:03 is two days and 3723
    // seconds. The difference is negative, and so is each of its parts.
    EXPECT_EQ(back.TotalMilliseconds(), -(2 * 86400 + 3723) * 1000.0);
    EXPECT_EQ(back.Days(), -2);
    EXPECT_EQ(back.Hours(), -1);
    EXPECT_EQ(back.Minutes(), -2);
    EXPECT_EQ(back.Seconds(), -3);

    EXPECT_EQ(Date::FromUnix(1e9 + 0.5), Date(2001, 9, 9, 1, 46, 40, 500));
    EXPECT_EQ(Date(1969, 12, 31, 23, 59, 59).ToUnix(), -1);
}

TEST(Date, ImpossibleOnesAreErrors) {
    EXPECT_THROW(Date(2023, 2, 29), Error);
    EXPECT_THROW(Date(2023, 13, 1), Error);
    EXPECT_THROW(Date(0, 1, 1), Error);
    EXPECT_THROW(Date(2023, 1, 1, 24), Error);
    EXPECT_THROW(Date(9999, 12, 31).AddDays(1), Error);
    for (double seconds : {1e300, -1e300, 0.0 / 0.0}) EXPECT_THROW(Date::FromUnix(seconds), Error);
}

TEST(Date, LocalTimeFollowsTheZone) {
    // In a TZ string the sign counts westwards, so -5:30 lies ahead of UTC: 1:46:40 becomes
    // 7:16:40. The C library takes up the new value with tzset.
    setenv("TZ", "XXX-5:30", 1);
    tzset();
    Time::SetDeviceClock(1'000'000'000'000'000'000);
    EXPECT_EQ(Date::OffsetFromUtc().TotalSeconds(), 5.5 * 3600);
    EXPECT_EQ(Date::Local(), Date(2001, 9, 9, 7, 16, 40));
}

TEST(Time, AFrameCatchesUpOnlySoFar) {
    Time::SetScale(1e30f);
    Time::BeginFrame(600);
    int steps = 0;
    while (steps < 1000 && Time::NextStep()) ++steps;
    // Game time advances by 10 s at most, and 10 / 0.05 = 200. The bound of 1000 in the loop keeps
    // a missing limit from hanging the test.
    EXPECT_EQ(steps, 200);
}
} // namespace
} // namespace Engine
