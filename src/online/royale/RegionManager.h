#pragma once

namespace Online {
// Divides the battle royale's world into regions, so that each player hears only of what is near.
class RegionManager {
  public:
    void init();
    void Update();
};
} // namespace Online
