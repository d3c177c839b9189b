#pragma once
#include "game/online/commands/Command.h"

namespace AIData {
struct FSpawnEnemyParam;
}

// The developers' commands that change the fight. Their handlers act only while FightConfig::IsOpenGM is set.
namespace Online {
struct MessageKillAllEnemy {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Spawns a monster at the sender's squad. Its template, level, kind and skills are sent.
struct MessageCallMonster {
    static void SendToServer(const AIData::FSpawnEnemyParam& monster);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Makes the clients spawn that monster too, each at its own squad.
struct MessageCallMonsterRsp {
    static void SendToAllPlayer(const AIData::FSpawnEnemyParam& monster, int unitIndex);
    static void SendToClient(RoomPlayer& player, const AIData::FSpawnEnemyParam& monster, int unitIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Kills all enemies, and ends the level a moment later.
struct MessagePassGame {
    static void SendToServer(bool isSuccess);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Slows the game almost to a halt, or lets it run again.
struct MessagePauseGame {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
    // What the handler does.
    static void Toggle();
};

// Stops the level's waves and gives it an hour.
struct MessageForbidEnemy {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Kills the first `count` living robots, in the name of the sender's leader.
struct MessageKillBot {
    static void SendToServer(std::uint8_t senderIndex, int count);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageSetGameTime {
    static void SendToServer(int seconds);
    static bool Process(RoomPlayer& player, MemReader& reader);

    DESCRIBE(MessageSetGameTime, (), SendToServer)
};

// Sets the number of kills that wins a team fight.
struct MessageSetTeamBattleKillCount {
    static void SendToServer(int count);
    static bool Process(RoomPlayer& player, MemReader& reader);

    DESCRIBE(MessageSetTeamBattleKillCount, (), SendToServer)
};

// Toggles the short cool-downs.
struct MessageShortCD {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageNotifyShortCD {
    static void SendToAllPlayer(bool isShort);
    static void SendToClient(RoomPlayer& player, bool isShort);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
