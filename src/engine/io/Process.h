#pragma once
#include <chrono>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
// Another program, running as a child of this one. It never outlives this object, nor the thread that started it.
//
//     Process server({Process::OwnProgram(), "--server"}, "server.log");
//     if (server.Wait(10s) != 0) …
class Process {
  public:
    // Starts the program `command[0]`, which is looked up in PATH, without a shell. What it prints replaces the file
    // `outputFile`; without one it goes where ours goes. Throws if the program can't be started.
    explicit Process(const std::vector<std::string>& command, const std::string& outputFile = "");
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;
    // Asks a program that still runs to end, and kills it if it takes more than a few seconds.
    ~Process();

    // Returns the exit code, 128 + N after the signal N, or null if the program still runs.
    std::optional<int> ExitCode();
    // The same, after waiting at most so long for the end.
    std::optional<int> Wait(std::chrono::milliseconds time);

    // Asks the program to end (SIGTERM), without waiting.
    void Terminate();
    // Ends the program wherever it stands (SIGKILL), and waits for that.
    void Kill();

    // Returns the path of the running program.
    static std::string OwnProgram();

  private:
    int id = 0;
    std::optional<int> exitCode;
};
} // namespace Engine
