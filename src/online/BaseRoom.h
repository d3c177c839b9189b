#pragma once
#include <memory>
#include <vector>

namespace Game {
class PlayerFightingData;
}

namespace Online {
class RoomPlayer {
  public:
    std::vector<std::shared_ptr<Game::PlayerFightingData>> fightData; // entries may be none
};
// What every fight runs in, online or not.
class BaseRoom {
  public:
    std::vector<std::shared_ptr<RoomPlayer>> players;
};
} // namespace Online
