#pragma once
#include "engine/io/Log.h"
#include "engine/math/Vec.h"
#include "game/online/commands/Command.h"

// The commands with which developers look into the room server. Switching a report on takes FightConfig::IsOpenGM.
namespace Online {
struct MessagePing {
    static void SendToServer(int frameIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessagePingRsp {
    static void SendToClient(RoomPlayer& player, int frameIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Toggles whether the sender receives the room server's errors.
struct MessageOpenServerErr {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);

    DESCRIBE(MessageOpenServerErr, (), SendToServer)
};

// One entry of the room server's log.
struct MessageServerError {
    // Returns true while any player has asked for the errors.
    static bool openServerError();
    // Queues an entry for the players who have asked. Any thread may call it.
    static void SendToAllPlayer(std::string_view content, std::string_view trace, Engine::Log::Kind type);
    // Sends the queued entries. The room server calls it in each step.
    static void Flush();
    // Forgets who has asked, and what is queued.
    static void Reset();

    static void SendToClient(RoomPlayer& player, std::string_view content, std::string_view trace,
                             Engine::Log::Kind type);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

// Toggles whether the sender is told where the room server has the units.
struct MessageGetOnlinePos {
    static void SendToServer();
    static bool Process(RoomPlayer& player, MemReader& reader);

    DESCRIBE(MessageGetOnlinePos, (), SendToServer)
};

// Where a unit stands on the room server.
struct MessageNotifyDebugPosition {
    // Reports every living unit but the destructibles, if the player has asked for it.
    static void SendAllUnits(RoomPlayer& player);
    static void SendToClient(RoomPlayer& player, int unitIndex, Engine::Vec3 position, Engine::Vec3 forward);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
