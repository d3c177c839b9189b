/*
 * Runs small system programs as children and checks their arguments, output, exit codes and failed
 * starts.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include <csignal>
#include <gtest/gtest.h>

using namespace Engine;
using namespace std::chrono_literals;

TEST(Process, PassesArgumentsUntouchedAndKeepsOutputAndExitCode) {
    const std::string output = Path::DataFolder() + "/output.txt";
    // The shell takes the word after the script as `$0`. It would arrive changed if another shell
    // had read it on the way.
    Process shell({"sh", "-c", "echo \"$0\"; echo failed >&2; exit 3", "a $b; c"}, output);
    EXPECT_EQ(shell.Wait(60s), 3);
    EXPECT_EQ(File::ReadText(output), "a $b; c\nfailed\n");
}

TEST(Process, IsEndedBySignals) {
    Process asked({"sleep", "600"});
    Process killed({"sleep", "600"});
    EXPECT_EQ(asked.Wait(1ms), std::nullopt);

    asked.Terminate();
    killed.Kill();
    EXPECT_EQ(asked.Wait(60s), 128 + SIGTERM);
    EXPECT_EQ(killed.ExitCode(), 128 + SIGKILL);
}

TEST(Process, ThrowsIfItCannotStart) {
    EXPECT_THROW(Process({"no-such-program"}), Error);
    // The program exists here, so it is the output file that fails.
    EXPECT_THROW(Process({"true"}, "/no/such/folder/output.txt"), Error);
}
