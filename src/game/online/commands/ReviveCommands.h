#pragma once
#include "engine/math/Vec.h"
#include "game/online/commands/Command.h"

struct OnTakeDamageInfo;

// The commands about girls who fall, are rescued and come back. Our own room server sends none of the notifications:
// it publishes all this in each girl's revive record.
namespace Online {
struct MessageNotifyDeath {
    // Of `killer`, the skill and the launcher are sent.
    static void SendToAllPlayer(const OnTakeDamageInfo& killer, int unitIndex);
    static void SendToClient(RoomPlayer& player, const OnTakeDamageInfo& killer, int unitIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A girl stands up again.
struct MessageNotifyRevive {
    static void SendToAllPlayer(int unitIndex);
    static void SendToClient(RoomPlayer& player, int unitIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A girl's rescue has lasted `time` seconds.
struct MessageNotifyIsInRevive {
    static void SendToAllPlayer(int unitIndex, float time, Engine::Vec3 position);
    static void SendToClient(RoomPlayer& player, int unitIndex, float time, Engine::Vec3 position);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A girl's rescue has stopped.
struct MessageNotifyEndRevive {
    static void SendToAllPlayer(int unitIndex);
    static void SendToClient(RoomPlayer& player, int unitIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// A whole squad is down, and can be rescued for `remainTime` more seconds.
struct MessageNotifyTeamDead {
    static void SendToAllPlayer(int playerIndex, float remainTime);
    static void SendToClient(RoomPlayer& player, int playerIndex, float remainTime);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// That time has run out.
struct MessageNotifyTeamAlreadyDead {
    static void SendToAllPlayer(int playerIndex);
    static void SendToClient(RoomPlayer& player, int playerIndex);
    // Returns false for an unknown player.
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Asks for the paid revive of the sender's squad. The room server passes the request on to its manager.
struct MessageNotifyTeamRevive {
    static void SendToServer();
    // Returns false if the level allows no paid revive.
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// For developers: kills or revives the sender's girls.
struct MessageDebugDeathAndRevive {
    // In place of a girl's index.
    static constexpr int AllMembers = -1;
    static constexpr int PreviewEffects = 10;

    // The actions.
    static constexpr int Kill = 0;
    static constexpr int Revive = 1;

    static void SendToServer(int memberIndex, int action);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
