#pragma once
#include <functional>

// Advances the whole game by frames of a fixed length, as fast as the machine can.
namespace Testing {
inline constexpr float FrameSeconds = 0.02f;

void StepFrames(int count = 1, double frameSeconds = FrameSeconds);

// Runs the whole number of frames that comes closest to this time.
void StepSeconds(double seconds, double frameSeconds = FrameSeconds);

// Runs frames until the condition holds. Returns false if it still doesn't after `maxSeconds` of frames.
[[nodiscard]] bool StepUntil(const std::function<bool()>& condition, double maxSeconds = 60);

// For conditions that wait for a thread, socket or process: runs frames of `frameSeconds` with a short sleep between
// them. Returns false if the condition still doesn't hold after a minute of the machine's clock.
[[nodiscard]] bool WaitUntil(const std::function<bool()>& condition, double frameSeconds = 0);
} // namespace Testing
