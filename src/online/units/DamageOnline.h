#pragma once

namespace Online {
// On an online client, moves a unit towards the pose that the room server has sent.
class DamageOnline {
  public:
    // Runs once a frame.
    void OnUpdate();
};
} // namespace Online
