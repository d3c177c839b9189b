#pragma once
#include "online/commands/Command.h"

namespace AIData {
struct FSpawnEnemyParam;
}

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

// Ends the level.
struct MessagePassGame {
    static void SendToServer(bool isSuccess);
};

// Spawns a monster. The server must limit its template, level and skills.
struct MessageCallMonster {
    static void SendToServer(const AIData::FSpawnEnemyParam& monster);
};

struct MessageKillBot {
    static void SendToServer(std::uint8_t senderIndex, int count);
};
} // namespace Online
