#pragma once
#include <memory>

namespace Online {
// Carries the votes for skipping a cut-scene, which is known by the id of its level state. Each client sends its vote;
// when all have, the room server skips the scene and tells them to.
class SyncMatinee {
  public:
    // Returns the fight's; null before the first fight.
    static std::shared_ptr<SyncMatinee> Get();

    // On a client, votes; anywhere else, tells all clients to skip.
    void OnSkip(int stateIdx);
    // A client's vote has reached the room server.
    void ServerSkip(int stateIdx);
    // The room server's order has reached a client.
    void ClientSkip(int stateIdx);
};
} // namespace Online
