#pragma once
#include "engine/math/Rotation.h"
#include <cstdint>

namespace Online {
class RoomPlayer;

// Who holds the point of a team fight.
class OccupyData {
  public:
    // Takes a fallen player off the point.
    static void OnPlayerDeath(RoomPlayer& player);
    // Decides the winner when the time is up.
    static void UpdateSuccess();
    // On that player's client, hides her guide or points it at the current point.
    static void RefreshGuider(bool hide, std::uint8_t playerIndex);
    // Returns where the player is revived: around her side's place at the current point.
    static Engine::Vec3 GetBronPos(std::uint8_t playerIndex);
};
} // namespace Online
