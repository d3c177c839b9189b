#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>

namespace gsproto {
struct KeepAlive;
}

namespace UNet {
// Watches the links to the game server and, in an online fight, to the room server. It offers to connect again, or does
// so by itself when the player has just come back to the app.
class ReConnection {
  public:
    static float waitTime;             // seconds without a connection after which the game server counts as lost
    static bool IsSettled;             // the finished fight's result has arrived
    static bool IsSendCalled;          // … and had been sent
    static float lastLoginSuccessTime; // game time
    static float LastActiveGameTime;   // game time at which the app came back to the foreground
    static bool IsOpenAutoReconnect;   // the room's link may connect again by itself
    static float LastRevTime;          // real time of the last message on the room's link
    static float LastSendTime;
    static bool roomClose; // the room is gone, and nothing is watched

    static void CheckReConnect(); // once a frame
    static void CheckTCP();
    static void CheckUDP();
    static void TryConnect();
    static bool CanReconnect();

    static bool IsOffline() { return isOffline; } // the link to the game server

    static void Reset();
    static void SyncLocalData();

    static void PingRsp(std::uint16_t code, const gsproto::KeepAlive& message) {}

    DESCRIBE_CLASS(ReConnection, ()) {
        MEMBERS(ReConnection, waitTime, IsSettled, IsSendCalled, lastLoginSuccessTime, LastActiveGameTime,
                IsOpenAutoReconnect, LastRevTime, LastSendTime, roomClose, CheckReConnect, TryConnect, CanReconnect,
                Reset, SyncLocalData)
        d.Property("IsOffline", &ReConnection::IsOffline);
    }

  private:
    static void CheckOnlineMap();
    static void SendResultAgain(bool isFight);

    static float offlineTime;
    static std::uint32_t reSendId; // the timer that sends the fight's result again
    static bool isOffline, isOnlineOffline;
};
} // namespace UNet
