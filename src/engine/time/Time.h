#pragma once
#include "engine/reflect/Describe.h"

namespace Engine {
// The engine's clocks, in seconds. Game time and frame length stay the same for the whole frame; inside a physics step
// they are the step's own.
class Time {
  public:
    static float Now(); // scaled game time, never 0
    static float Delta();
    static float Real(); // untouched by scale and pause; runs on inside a frame; any thread may ask
    static float RealDelta();
    static float Scale();
    static void SetScale(float scale); // reads back at once, counts from the next frame on
    static float StepLength();
    static float StepNow();
    static int Frame();
    static float SinceLevelLoad();

    // For timers of the engine's own: after ten days, a float counts in sixteenths of a second.
    static double PreciseNow();
    static double PreciseReal();

    // For the frame loop, in which a frame advances game time by 10 seconds at most:
    //     Time::BeginFrame();                        // or BeginFrame(seconds)
    //     while (Time::NextStep()) RunPhysicsStep();
    //     ...                                        // hooks, animation, late hooks
    // Without seconds, the frame took as long as the machine's clock says. With seconds, the game is advanced from
    // outside: real time and the device's date then move by these seconds only.
    static void BeginFrame();
    static void BeginFrame(double seconds);
    static bool NextStep(); // begins the next step that is due, or ends the last one
    static void LevelLoaded();

    // Sets all clocks back to the program's start, so that a run in the same process repeats bit for bit. For an empty
    // scene only: whatever still waits for a moment of the old clocks waits longer.
    static void Rewind();

    // The device's clock in nanoseconds since 1970 UTC. Setting it makes a run repeat that is advanced from outside.
    static long long DeviceClock();
    static void SetDeviceClock(long long nanoseconds);

    DESCRIBE(Time, (), Now, Delta, Real, RealDelta, Scale, SetScale, StepLength, StepNow, Frame, SinceLevelLoad)
};
} // namespace Engine
