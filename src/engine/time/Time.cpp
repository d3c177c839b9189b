#include "engine/time/Time.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdint>

namespace Engine {
namespace {
constexpr double Step = 0.05;
constexpr double Tolerance = 1e-6; // so that sums of frame lengths don't delay a step by a frame

// Game time beyond this is dropped, so that a stall or a huge time scale can't queue physics steps without end.
constexpr double MaxFrameSeconds = 200 * Step;

struct Clocks {
    double now = Step, delta = 0, realDelta = 0, levelLoaded = Step;
    float scale = 1;
    std::int64_t steps = 1; // step time is a multiple, so it doesn't drift
    int frame = 0;
    bool inStep = false;
    std::int64_t frameBegan = 0; // real time in nanoseconds
} clocks;

template <class Clock>
std::int64_t Read() {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(Clock::now().time_since_epoch()).count();
}

// Real time in nanoseconds. Either it stands still between frames, or it runs with the machine's clock, from which the
// value is then an offset. One number holds both facts, since any thread may read it: the lowest bit says "runs".
std::atomic<std::int64_t> realTime{0};
// The device's clock less real time, for when real time stands still.
std::atomic<std::int64_t> dateOffset{Read<std::chrono::system_clock>()};

bool Runs(std::int64_t state) { return state & 1; }

std::int64_t RealNanoseconds() {
    std::int64_t state = realTime;
    return (state >> 1) + (Runs(state) ? Read<std::chrono::steady_clock>() : 0);
}

void Advance(double seconds) {
    clocks.inStep = false;
    ++clocks.frame;
    clocks.realDelta = seconds;
    clocks.delta = std::min(seconds * clocks.scale, MaxFrameSeconds);
    clocks.now += clocks.delta;
    clocks.frameBegan = RealNanoseconds();
}

double StepTime() { return static_cast<double>(clocks.steps) * Step; }
} // namespace

double Time::PreciseNow() { return clocks.inStep ? StepTime() : clocks.now; }

double Time::PreciseReal() { return static_cast<double>(RealNanoseconds()) * 1e-9; }

float Time::Now() { return static_cast<float>(PreciseNow()); }

float Time::Delta() { return static_cast<float>(clocks.inStep ? Step : clocks.delta); }

float Time::Real() { return static_cast<float>(PreciseReal()); }

float Time::RealDelta() { return static_cast<float>(clocks.realDelta); }

float Time::Scale() { return clocks.scale; }

void Time::SetScale(float scale) { clocks.scale = scale > 0 && std::isfinite(scale) ? scale : 0; }

float Time::StepLength() { return static_cast<float>(Step); }

float Time::StepNow() { return static_cast<float>(StepTime()); }

int Time::Frame() { return clocks.frame; }

float Time::SinceLevelLoad() { return static_cast<float>(PreciseNow() - clocks.levelLoaded); }

void Time::BeginFrame() {
    std::int64_t real = RealNanoseconds();
    if (!Runs(realTime)) realTime = (real - Read<std::chrono::steady_clock>()) * 2 + 1;
    Advance(static_cast<double>(real - clocks.frameBegan) * 1e-9);
}

void Time::BeginFrame(double seconds) {
    if (!(seconds > 0)) seconds = 0;
    std::int64_t real = RealNanoseconds();
    if (Runs(realTime)) dateOffset = DeviceClock() - real;
    realTime = (real + std::llround(seconds * 1e9)) * 2;
    Advance(seconds);
}

bool Time::NextStep() {
    clocks.inStep = StepTime() + Step <= clocks.now + Tolerance;
    if (clocks.inStep) ++clocks.steps;
    return clocks.inStep;
}

void Time::LevelLoaded() { clocks.levelLoaded = PreciseNow(); }

long long Time::DeviceClock() {
    return Runs(realTime) ? Read<std::chrono::system_clock>() : dateOffset + RealNanoseconds();
}

void Time::SetDeviceClock(long long nanoseconds) { dateOffset = nanoseconds - RealNanoseconds(); }

void Time::Rewind() {
    dateOffset = Time::DeviceClock();
    realTime = 0;
    clocks = {};
}

REGISTER(Time)
} // namespace Engine
