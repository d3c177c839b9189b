/*
 * Writes text to the program's two outputs and shows folders on the desktop. All text passes
 * through WriteTo, which normally blocks like any write. After OutliveReaders it first asks
 * HasReader before each piece, and gives up the rest of the text when nobody takes it.
 */
#include "engine/io/Console.h"
#include "engine/Error.h"
#include "engine/io/Worker.h"
#include <atomic>
#include <climits>
#include <csignal>
#include <cstring>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace Engine::App {
namespace {
constexpr int MaxReaderDelay = 250; // milliseconds
// Goes back to the start of the line and erases it.
constexpr std::string_view EmptyLine = "\r\033[K";

std::atomic<bool> outlivesReaders = false;
bool hasProgress = false;

// Returns false if a write of PIPE_BUF bytes could block. Only the first one waits for a reader who has stopped.
bool HasReader(int file) {
    static std::atomic<bool> isStuck = false;
    pollfd output{.fd = file, .events = POLLOUT, .revents = 0};
    // The old state picks the waiting time before the new one is stored. A stopped reader thus
    // costs 250 ms once and then nothing, until there is room again. A closed pipe isn't stuck:
    // the write itself reports it.
    isStuck = poll(&output, 1, isStuck ? 0 : MaxReaderDelay) == 0;
    return !isStuck;
}

void WriteTo(int file, std::string_view text) {
    while (!text.empty() && (!outlivesReaders || HasReader(file))) {
        // When poll reports room in a pipe, PIPE_BUF bytes fit without blocking; a longer write
        // could still hang.
        const ssize_t written = write(file, text.data(), std::min<std::size_t>(text.size(), PIPE_BUF));
        if (written < 0 && errno != EINTR) return;
        // An interrupted write returns -1, which counts as nothing written, and the loop tries
        // again.
        text.remove_prefix(std::max<ssize_t>(written, 0));
    }
}
} // namespace

void Write(std::string_view text) { WriteTo(STDOUT_FILENO, text); }

void WriteError(std::string_view text) { WriteTo(STDERR_FILENO, text); }

void WriteLine(std::string_view text) {
    // A progress line has no line end, so the next full line has to erase it first.
    const std::string_view start = std::exchange(hasProgress, false) ? EmptyLine : "";
    Write(std::string(start).append(text) + "\n");
}

void WriteProgress(std::string_view text) {
    if (!isatty(STDOUT_FILENO)) return;
    Write(std::string(EmptyLine).append(text));
    hasProgress = true;
}

void LogToOutput() { dup2(STDOUT_FILENO, STDERR_FILENO); }

void OutliveReaders() {
    // With a handler a write to a closed pipe fails instead of ending the program, and WriteTo
    // then returns.
    std::signal(SIGPIPE, [](int) {}); // programs that this one starts don't inherit a handler
    outlivesReaders = true;
}

void ShowFolder(const std::string& path) {
    // A relative folder called "-x" is passed as "./-x".
    std::string program = "xdg-open", folder = path.starts_with('/') ? path : "./" + path; // never an option
    char* arguments[] = {program.data(), folder.data(), nullptr};
    pid_t browser = 0;
    if (const int error = posix_spawnp(&browser, program.c_str(), nullptr, nullptr, arguments, environ))
        throw Error("can't show folder \"" + path + "\": " + std::strerror(error));
    // Someone has to wait for the child, or it would stay behind as a zombie process.
    Worker::Run([browser] { waitpid(browser, nullptr, 0); });
}
} // namespace Engine::App
