/*
 * Steps the timers through frames of chosen lengths and checks which callbacks ran. The callbacks
 * from Note add a letter to `calls`, so that one string shows both the number and the order of the
 * calls. Other tests read the speed of the game clock, or let callbacks throw, delete timers and
 * call themselves.
 */
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/Error.h"
#include "engine/scene/App.h"
#include "engine/time/Time.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using Engine::Time;
using Game::Timer;

class TimerTest : public testing::Test {
  protected:
    TimerTest() { Timer::Initialize(); }

    static void Frames(int count, double seconds = 0.25) { Testing::StepFrames(count, seconds); }

    auto Note(char name) {
        return [this, name] { calls += name; };
    }

    std::string calls;
};

TEST_F(TimerTest, FiresTheNewestFirst) {
    EXPECT_EQ(Timer::Add(0, Note('0')), 0u);
    EXPECT_EQ(calls, "0");
    // The call without a delay made no timer and used up no id, so this is 1.
    EXPECT_EQ(Timer::Add(1, Note('a')), 1u);
    EXPECT_EQ(Timer::Add(0.9f, Note('b')), 2u);
    Timer::Add(1, 0.5f, Note('c'));
    // The overload with a loop makes a timer even for a delay of 0, so 'd' waits for the first
    // frame.
    Timer::Add(0, 0.0f, Note('d'));
    // The fourth frame, at 1 s, finds a, b and c due. They run by id, although b was due earlier.
    Frames(5);
    EXPECT_EQ(calls, "0dcba");
    // Frames at 1.75, 2.25, 2.75 and 3.25 s meet calls due at 1.5, 2, 2.5 and 3 s, one in each
    // frame.
    Frames(4, 0.5);
    EXPECT_EQ(calls, "0dcbacccc");
}

TEST_F(TimerTest, CountedTimersEndThemselves) {
    const auto id = Timer::Add(1, Note('x'), 3);
    Frames(8, 1);
    EXPECT_EQ(calls, "xxx");
    // The timer deleted itself at its fourth turn, so there is nothing left to call.
    Timer::ForceEnd(id);
    EXPECT_EQ(calls, "xxx");
}

TEST_F(TimerTest, CallsMayEndAndAddTimers) {
    Testing::ExpectError("broken");
    const auto older = Timer::Add(1, Note('o'));
    Timer::Add(1, 0.0f, [&] {
        Timer::Delete(older);
        // So many new timers make the list grow while Frame is walking it; they must wait for the
        // next frame all the same.
        for (int i = 0; i < 100; ++i) Timer::Add(0, 0.0f, Note('n'));
    });
    Frames(1, 1.1);
    EXPECT_EQ(calls, "");
    Frames(1, 0.1);
    EXPECT_EQ(calls, std::string(100, 'n'));

    calls.clear();
    // The throwing timer is newer and runs first. This one still gets its turn and clears the list
    // before 'z' is due.
    Timer::Add(1, 1.0f, [&] { Timer::ClearAll(); });
    Timer::Add(1, [] { throw Engine::Error("broken"); });
    Timer::Add(5, Note('z'));
    Frames(10, 1);
    EXPECT_EQ(calls, "");
}

TEST_F(TimerTest, EndingEarlyAndWithTheMap) {
    Timer::ForceEnd(Timer::Add(9, Note('f')));
    Timer::ForceEnd(Timer::Add(9, Note('g')), false);
    Timer::Add(1, Note('m'));
    Timer::Add(1, Note('s'), false, true);
    Timer::OnDestroy();
    Frames(2, 1);
    EXPECT_EQ(calls, "fs");
}

TEST_F(TimerTest, ClocksAndTheReturnToNormalSpeed) {
    Timer::SetTimeScale(0);
    Timer::Add(1, Note('g'));
    Timer::Add(1, Note('r'), true);
    // At speed 0 the game clock stands still, so only the timer on the real clock comes due.
    Frames(3, 1);
    EXPECT_EQ(calls, "r");

    Timer::SetTimeScale(0.5f, 2);
    // The two seconds until recovery are game time: three frames at half speed make 1.5 s, and the
    // fourth reaches 2.
    Frames(3, 1);
    EXPECT_EQ(Time::Scale(), 0.5f);
    Frames(2, 1);
    EXPECT_EQ(Time::Scale(), 1);

    Timer::SetTimeScale(0.5f, 2);
    Timer::OnDestroy(); // takes the timer that would bring it back
    EXPECT_EQ(Time::Scale(), 1);

    Timer::SetTimeScale(0.5f, -1);
    Timer::SetTimeScale(2, -1); // only ends the slow-down
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(TimerTest, SlowMotionAlongACurve) {
    Timer::SetTimeScale(0.3f, 2.5f, true, 0.2f, true);
    Frames(2, 0.5);
    EXPECT_EQ(Time::Scale(), 1); // stands still until a script lets it go
    Timer::DontUpdateScale = false;
    float least = 1, seconds = 0;
    // The speed is still 1 at the start, so the first half second must not end the loop.
    for (; seconds < 0.5f || Time::Scale() != 1; seconds += 0.02f) {
        Frames(1, 0.02);
        least = std::min(least, Time::Scale());
        ASSERT_LT(seconds, 5);
    }
    EXPECT_NEAR(least, 0.25f, 0.06f); // a smooth curve reaches a little lower
    EXPECT_NEAR(seconds, 2.5f, 0.25f);
}

TEST_F(TimerTest, ACountedTimerEndsAlthoughItsCallbackThrows) {
    Game::Logger::SetLevel(static_cast<int>(Game::Logger::Level::Error)); // the error is logged all the same
    Testing::ExpectError("broken");
    const auto fail = [this] {
        calls += 'x';
        throw Engine::Error("broken");
    };
    Timer::Add(0.25f, fail, /*loopTime=*/2);
    Frames(8);
    EXPECT_EQ(calls, "xx");
}

TEST_F(TimerTest, ATimerThatForcesItsOwnEndRunsOnceMore) {
    std::uint32_t id = 0;
    // The forced call finds its timer already gone, so its own ForceEnd does nothing and the count
    // stops at two.
    id = Timer::Add(0.25f, 0.25f, [&] {
        calls += 'x';
        Timer::ForceEnd(id);
    });
    Frames(4);
    EXPECT_EQ(calls, "xx");
}

TEST_F(TimerTest, EndlessRecursionIsOneError) {
    Timer::Proc again;
    again = [&] {
        // With two calls at each level, the number of calls would double from level to level if
        // all branches ran down to the limit.
        Timer::Add(0, again);
        Timer::Add(0, again);
    };
    Timer::Add(0, again);
    EXPECT_EQ(Testing::TakeErrors().size(), 1u);
}
