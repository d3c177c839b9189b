#pragma once

namespace Game {
class DamageCompent;
}

namespace Online {
// On an online client, moves a unit towards the pose that the room server has sent.
class DamageOnline {
  public:
    explicit DamageOnline(Game::DamageCompent& compent);

    // Runs once a frame.
    void OnUpdate();
};
} // namespace Online
