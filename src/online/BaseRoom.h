#pragma once
#include "core/Random.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace Game {
class PlayerFightingData;
}

namespace Online {
class RoomPlayer {
  public:
    std::vector<std::shared_ptr<Game::PlayerFightingData>> fightData; // entries may be none
    void SetAutoSkill(std::uint32_t mask); // a bit for each member who casts skills by itself
};

// What every fight runs in, online or not.
class BaseRoom {
  public:
    std::vector<std::shared_ptr<RoomPlayer>> players;
    Random random; // the fight's draws, the same on every peer
};
} // namespace Online
