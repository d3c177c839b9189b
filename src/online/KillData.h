#pragma once
#include <cstdint>
#include <memory>

namespace gsproto {
struct TeamFightRepoUpdateNtf;
} // namespace gsproto

namespace Online {
class RoomPlayer;

// Who defeated whom in a team fight.
class KillData {
  public:
    // Notes when a player was last hit.
    static void OnTakeDamage(RoomPlayer& player);
    // Returns that game time for a room player, who counts from 1; 0 if he was never hit.
    static float LastHitTime(int player);
    // Counts a kill on the room server; the killer may be null.
    static void OnServerKill(const std::shared_ptr<RoomPlayer>& killer, const std::shared_ptr<RoomPlayer>& victim);
    // Returns true once a team has reached its kill target.
    static bool IsGameOver();
    // Decides the winner when the time is up.
    static void UpdateSuccess();

    // Handlers of messages.
    static void OnChickenHisUpdate(std::uint16_t code, const gsproto::TeamFightRepoUpdateNtf& message);
};
} // namespace Online
