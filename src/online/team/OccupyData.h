#pragma once

namespace Online {
class RoomPlayer;

// Who holds the point of a team fight.
class OccupyData {
  public:
    // Takes a fallen player off the point.
    static void OnPlayerDeath(RoomPlayer& player);
    // Decides the winner when the time is up.
    static void UpdateSuccess();
};
} // namespace Online
