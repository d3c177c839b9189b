#pragma once
#include <cstdint>
#include <memory>

namespace Game {
struct MapInfo;

// What the room server does when maps come and go; a client's scripts do the same for it.
class ServerMap {
  public:
    using Info = std::shared_ptr<MapInfo>;

    // Loads the map of the room's level.
    static void Loading(std::uint32_t mapId);

    static void OnLoading(const Info& info);
    // Starts the server in its first map, and prepares the fight in a level's.
    static void OnEnter(const Info& info);
    static void OnReady(const Info& info);
};
} // namespace Game
