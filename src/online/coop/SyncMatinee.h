#pragma once

namespace Online {
// Carries the votes for skipping a cut-scene.
class SyncMatinee {
  public:
    // On a client, votes for skipping the cut-scene of this level state; on the room server, tells all to skip it.
    static void OnSkip(int stateId);
};
} // namespace Online
