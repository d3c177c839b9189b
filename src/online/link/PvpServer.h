#pragma once
#include "engine/routine/Callback.h"

namespace Online {
class RoomPlayer;

// The room server's link to the manager server.
class PvpServer {
  public:
    Engine::Callback<void()> endCall; // run when the manager has sent the room's data

    void Destroy();
    static void Ping();
    static void NotifyPvpResult(RoomPlayer& player);
    static void NotifyFightResultAndCreateRoom(bool isSuccess);
    static void NotifyPvpGameEnd();
};
} // namespace Online
