#pragma once
#include "online/commands/Command.h"

// The developers' commands. Their handlers act only while FightConfig::IsOpenGM is set.
namespace Online {
struct MessageKillAllEnemy {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Slows the game almost to a halt, or lets it run again.
struct MessagePauseGame {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
    // What the handler does.
    static void Toggle();
};

struct MessageForbidEnemy {
    static void SendToServer();
};

struct MessageKillBot {
    static void SendToServer(std::uint8_t senderIndex, int count);
};
} // namespace Online
