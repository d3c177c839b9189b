#pragma once
#include <functional>

namespace Testing {
struct KillTrial {
    std::function<void()> reinstall;   // leaves the data folder as it is before the patch
    std::function<bool()> patch;       // runs in a child process; returns whether it came to a good end
    std::function<void()> expectWhole; // after each kill
    std::function<void()> expectDone;  // after the run that follows the kills
};

// Kills a patch at random moments, a few times in a row, and then lets it finish. The child must log no error. Call it
// before the test's process has started any thread or download. For a long run by hand:
//
//     PATCH_KILLS=1000 build/quick/test_startup_bundles --gtest_filter='*Kill*'
void KillAtRandom(const KillTrial& trial);
} // namespace Testing
