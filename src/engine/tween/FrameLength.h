#pragma once
#include "engine/time/Time.h"

namespace Engine {
// The length of the present frame, for a stage that runs once in each. Differences of the precise clocks add up
// exactly, while Time::Delta() has lost its last digits.
struct FrameLength {
    double scaled = 0, real = 0;

    void Next() {
        const double now = Time::PreciseNow(), realNow = Time::PreciseReal();
        scaled = known ? now - before : Time::Delta();
        real = known ? realNow - realBefore : Time::RealDelta();
        before = now, realBefore = realNow, known = true;
    }

  private:
    double before = 0, realBefore = 0;
    bool known = false;
};
} // namespace Engine
