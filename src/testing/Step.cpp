#include "testing/Step.h"
#include "engine/scene/App.h"
#include <chrono>
#include <cmath>
#include <thread>

namespace Testing {
void StepFrames(int count, double frameSeconds) {
    for (int frame = 0; frame < count; ++frame) Engine::App::Step(frameSeconds);
}

void StepSeconds(double seconds, double frameSeconds) {
    StepFrames(static_cast<int>(std::lround(seconds / frameSeconds)), frameSeconds);
}

bool StepUntil(const std::function<bool()>& condition, double maxSeconds) {
    for (double elapsed = 0; !condition(); elapsed += FrameSeconds) {
        if (elapsed >= maxSeconds) return false;
        StepFrames();
    }
    return true;
}

bool WaitUntil(const std::function<bool()>& condition, double frameSeconds) {
    using namespace std::chrono_literals;
    const auto deadline = std::chrono::steady_clock::now() + 60s;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline) return false;
        Engine::App::Step(frameSeconds);
        std::this_thread::sleep_for(200us);
    }
    return true;
}
} // namespace Testing
