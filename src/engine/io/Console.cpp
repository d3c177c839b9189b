#include "engine/io/Console.h"
#include "engine/Error.h"
#include "engine/io/Worker.h"
#include <cstdio>
#include <cstring>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Engine::App {
void Write(std::string_view text) {
    std::fwrite(text.data(), 1, text.size(), stdout);
    std::fflush(stdout);
}

void WriteLine(std::string_view text) { Write(std::string(text) + "\n"); }

void LogToOutput() { dup2(STDOUT_FILENO, STDERR_FILENO); }

void ShowFolder(const std::string& path) {
    std::string program = "xdg-open", folder = path.starts_with('/') ? path : "./" + path; // never an option
    char* arguments[] = {program.data(), folder.data(), nullptr};
    pid_t browser = 0;
    if (const int error = posix_spawnp(&browser, program.c_str(), nullptr, nullptr, arguments, environ))
        throw Error("can't show folder \"" + path + "\": " + std::strerror(error));
    Worker::Run([browser] { waitpid(browser, nullptr, 0); });
}
} // namespace Engine::App
