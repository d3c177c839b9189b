#pragma once
#include "engine/io/Process.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Testing {
// Debian's nginx, serving a folder on a free loopback port for as long as this lives.
class Nginx {
  public:
    // Returns once the server takes connections; throws with its own words if it doesn't start.
    explicit Nginx(const std::string& folder);

    std::string Address() const; // "http://127.0.0.1:40000/"

    // Returns the paths that were asked for since the last call, in order and without their queries.
    std::vector<std::string> TakeRequests();

  private:
    bool TryStart(const std::string& folder);

    std::string home; // of its configuration and logs
    std::uint16_t port = 0;
    std::size_t takenLines = 0;
    std::optional<Engine::Process> process;
};
} // namespace Testing
