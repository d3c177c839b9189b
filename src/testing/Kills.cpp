/*
 * Checks that a patch survives being killed. It times one undisturbed run, kills later runs at
 * random moments within that time, and checks the data folder after each kill and after a last run
 * that may finish. Every run is a forked child, so only files carry over from one to the next.
 */
#include "testing/Kills.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include <csignal>
#include <gtest/gtest.h>
#include <random>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Testing {
using Clock = std::chrono::steady_clock;

constexpr int MaxKillsInARow = 3;

// Patches in a child process, and kills that after `lifetime`. Returns true if it had ended by then.
static bool PatchInChild(const KillTrial& trial, std::optional<Clock::duration> lifetime) {
    // The child has only the thread that calls fork. A lock that another thread held at that
    // moment would stay locked in it for good.
    const pid_t child = fork();
    if (child < 0) throw std::runtime_error("can't start a child process");
    if (child == 0) {
        bool isDone = false;
        EXPECT_NO_THROW(isDone = trial.patch());
        // Log entries and failed expectations stay in the child's memory, so the errors go to
        // stderr and the exit code carries the result.
        const std::vector<std::string> errors = TakeErrors();
        for (const std::string& error : errors) std::fprintf(stderr, "%s\n", error.c_str());
        _exit(isDone && errors.empty() ? 0 : 1);
    }

    if (lifetime) {
        std::this_thread::sleep_for(*lifetime);
        // A child that has already ended keeps its process id until waitpid, so the signal can't
        // hit another process.
        kill(child, SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // Death by another signal, such as a crash, fails the test; only our own kill is accepted.
    EXPECT_TRUE(WIFEXITED(status) ? WEXITSTATUS(status) == 0 : WTERMSIG(status) == SIGKILL);
    return WIFEXITED(status);
}

void KillAtRandom(const KillTrial& trial) {
    const char* wanted = std::getenv("PATCH_KILLS");
    const int killsWanted = wanted ? Engine::Text::To<int>(wanted) : MaxKillsInARow;

    trial.reinstall();
    const auto start = Clock::now();
    ASSERT_TRUE(PatchInChild(trial, std::nullopt));
    std::uniform_int_distribution<Clock::rep> moments(0, (Clock::now() - start).count());
    std::mt19937 chance(std::random_device{}());

    for (int kills = 0; kills < killsWanted && !testing::Test::HasFailure();) {
        trial.reinstall();
        for (int inARow = 0; inARow < MaxKillsInARow; ++inARow, ++kills) {
            // An early end skips the count: after two kills and one run that finished, `kills` is
            // 2 and another round follows. The run below then patches a folder that is already
            // patched, and must succeed there too.
            if (PatchInChild(trial, Clock::duration(moments(chance)))) break;
            trial.expectWhole();
        }
        ASSERT_TRUE(PatchInChild(trial, std::nullopt));
        trial.expectDone();
    }
}
} // namespace Testing
