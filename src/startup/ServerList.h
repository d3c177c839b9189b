#pragma once
#include <string>

namespace Game {
// The game servers that the player can choose from.
class ServerList {
  public:
    static inline std::string sPlatform; // goes with the requests for the list and the login
};
} // namespace Game
