#pragma once
#include <string>

namespace Game {
// What the updaters remember from one run to the next.
class UpdaterDB {
  public:
    // Returns the version of the installed bundles.
    static std::string GetBuildVersion();
};
} // namespace Game
