#pragma once
#include <cstdint>

// The commands that take a client from its first contact to a running fight, and its heartbeat. Each is repeated until
// its effect is seen. `Process` is the receiver's handler.
namespace Online {
class MemReader;
class RoomPlayer;

// Makes a client that knows no index heard.
struct MessageApplyPlayerIndex {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Tells a player her own index.
struct MessageNotifyPlayerIndex {
    static void SendToClient(RoomPlayer& player, std::uint8_t index);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Tells `target` the index of another player.
struct MessageNotifyOtherPlayerIndex {
    static void SendToClient(const RoomPlayer& player, std::uint8_t index, RoomPlayer& target);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageReady {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Names the level to load, in a room without a manager.
struct MessageLoading {
    static void SendToClient(RoomPlayer& player, std::uint32_t mapId);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageLoadingEnd {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageLoadingEndRsp {
    static void SendToClient(RoomPlayer& player);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A client that returns to a running fight has loaded the level.
struct MessageReconnectLoadingEnd {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// The answer to that, with the whole seconds that the fight has left.
struct MessageNotifyReconnectFight {
    static void SendToClient(RoomPlayer& player);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// The heartbeat, which the server echoes.
struct MessageBreath {
    static void SendToServer();
    static void SendToClient(RoomPlayer& player);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
