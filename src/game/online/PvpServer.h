#pragma once
#include "engine/routine/Callback.h"
#include <memory>

namespace pvpproto {
struct VantroApplyCreateRoom;
}

namespace Online {
class RoomPlayer;

// The room server's link to the PvP manager, over the one message connection. It asks for the room's players, keeps
// the link alive, and reports the results. OnlineProto handles the answers.
class PvpServer {
  public:
    static inline std::shared_ptr<PvpServer> Ins; // null in a room without a manager

    // Makes the process's link and starts connecting. If a few attempts fail, the process ends.
    static std::shared_ptr<PvpServer> Create();
    // Returns true if the manager has closed the link.
    static bool IsLinkLost();
    // Announces the room to the manager.
    static void ConnectToPvp();
    static void Ping();

    // Reports one player's result; robots have none (PvpServerResults.cpp).
    static void NotifyPvpResult(RoomPlayer& player);
    // Reports the fight's outcome, and asks for a new room for those who stayed.
    static void NotifyFightResultAndCreateRoom(bool success);
    // Returns that request; it is empty after a team fight.
    static std::shared_ptr<pvpproto::VantroApplyCreateRoom> ApplyCreateRoomOnGameSuccess();

    // Tells the manager that the room is finished; its answer ends the process. Without a manager, or if that stays
    // silent, the process ends by itself.
    static void NotifyPvpGameEnd();

    // Returns true once the manager has answered that, or if there is none.
    static bool IsDismissed() { return !Ins || Ins->hasFarewell; }

    bool isConnect = false;
    bool hasFarewell = false;          // the manager has let the room go
    Engine::Callback<void()> pEndCall; // creates the room, once the manager has sent its data

  private:
    void Connect();
    void OnConnected(bool hasSucceeded);

    int attempts = 0;
    bool isEnding = false; // the end has been reported
};
} // namespace Online
