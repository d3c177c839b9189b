/*
 * Starts a child program with fork and exec, and follows it by its process id. A pipe tells the
 * constructor how the start went: it closes by itself when exec succeeds, and otherwise carries
 * the child's errno. ExitCode collects the end of the child once and keeps it in `exitCode`; the
 * waits are built on it, and no signal is sent after that.
 */
#include "engine/io/Process.h"
#include "engine/Error.h"
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Engine {
using namespace std::chrono_literals;

namespace {
constexpr auto MaxEndingTime = 5s;
constexpr auto PollPeriod = 1ms;
constexpr int SignalExitBase = 128;

bool RedirectOutput(const char* file) {
    const int output = open(file, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    return output >= 0 && dup2(output, STDOUT_FILENO) >= 0 && dup2(output, STDERR_FILENO) >= 0;
}

// Runs in the child of a program with threads, and therefore allocates nothing. A failure's code goes to `report`.
[[noreturn]] void BecomeProgram(char* const* arguments, const char* outputFile, pid_t parent, int report) {
    // The signal comes when the parent's thread ends. A parent that ended before this call would
    // send none, which is why its id is compared below.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // Takes in `report` as well: that it closes on exec is what tells the parent of success.
    close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_CLOEXEC);
    if (getppid() == parent && (!*outputFile || RedirectOutput(outputFile))) execvp(arguments[0], arguments);

    const int error = errno;
    _exit(write(report, &error, sizeof error) < 0 ? 126 : 127);
}

// Returns 0 if the pipe closes without a word, as it does when the program has started.
int ReadFailure(int report) {
    int error = 0;
    while (read(report, &error, sizeof error) < 0 && errno == EINTR) {
    }
    return error;
}
} // namespace

Process::Process(const std::vector<std::string>& command, const std::string& outputFile) {
    const auto failure = [&](int error) {
        return Error("Can't start " + command.at(0) + ": " + std::system_category().message(error));
    };

    std::vector<char*> arguments;
    for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    // execvp finds the end of the arguments by this null. The list is built before the fork, since
    // the child may not allocate.
    arguments.push_back(nullptr);

    int report[2];
    if (pipe2(report, O_CLOEXEC) != 0) throw failure(errno);

    const pid_t parent = getpid();
    id = fork();
    if (id == 0) BecomeProgram(arguments.data(), outputFile.c_str(), parent, report[1]);

    int error = id < 0 ? errno : 0;
    // While the parent held its own writing end, the read would never see the pipe close.
    close(report[1]);
    if (!error) error = ReadFailure(report[0]);
    close(report[0]);
    if (!error) return;

    // The child exists but couldn't become the program, so it is collected here; no destructor
    // runs after a constructor that throws.
    if (id > 0) Kill();
    throw failure(error);
}

Process::~Process() {
    Terminate();
    if (!Wait(MaxEndingTime)) Kill();
}

std::optional<int> Process::ExitCode() {
    int status = 0;
    // The system hands out the status only once, so it is kept. An end by SIGTERM, which is 15,
    // gives 128 + 15 = 143.
    if (!exitCode && waitpid(id, &status, WNOHANG) == id)
        exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : SignalExitBase + WTERMSIG(status);
    return exitCode;
}

std::optional<int> Process::Wait(std::chrono::milliseconds time) {
    const auto end = std::chrono::steady_clock::now() + time;
    while (!ExitCode() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(PollPeriod);
    return exitCode;
}

void Process::Terminate() {
    // Once the child is collected, the system may give its id to another process.
    if (!exitCode) kill(id, SIGTERM);
}

void Process::Kill() {
    if (!exitCode) kill(id, SIGKILL);
    Wait(MaxEndingTime);
}

std::string Process::OwnProgram() { return std::filesystem::read_symlink("/proc/self/exe"); }
} // namespace Engine
