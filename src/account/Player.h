#pragma once
#include <cstdint>
#include <memory>

namespace Game {
// The local player's account.
class Player {
  public:
    static inline std::shared_ptr<Player> me; // none before the login

    std::uint64_t id = 0;
    bool isOffline = false; // plays without a server
};
} // namespace Game
