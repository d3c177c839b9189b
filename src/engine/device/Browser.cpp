/*
 * Starts xdg-open as a process of its own and returns without waiting for the browser.
 */
#include "engine/device/Browser.h"
#include "engine/Error.h"
#include "engine/io/Worker.h"
#include <cstring>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Engine {
void OpenInBrowser(const std::string& address) {
    std::string program = "xdg-open", copy = address;
    char* arguments[] = {program.data(), copy.data(), nullptr};
    pid_t browser = 0;
    if (const int error = posix_spawnp(&browser, program.c_str(), nullptr, nullptr, arguments, environ))
        throw Error("can't open \"" + address + "\": " + std::strerror(error));
    // The child must be waited for, or it stays behind as a zombie; a worker does so without
    // holding up the caller.
    Worker::Run([browser] { waitpid(browser, nullptr, 0); });
}
} // namespace Engine
