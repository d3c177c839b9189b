#pragma once
#include "online/commands/Command.h"

namespace Online {
// Tells a client which of its girls reloads after how many seconds.
struct MessageNotifyReload {
    static void SendToClient(RoomPlayer& player, float NextReloadTime, int any);
};

// Asks for the paid revive of the sender's squad.
struct MessageNotifyTeamRevive {
    static void SendToServer();
};

struct MessageDebugDeathAndRevive {
    static void SendToServer(int id, int type);
};
} // namespace Online
