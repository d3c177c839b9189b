#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>

namespace Game {
// The game server's clock: the device's own, corrected by what the server said last. Seconds since 1970 UTC.
class ServerStatus {
  public:
    static std::uint64_t Timestamp() { return static_cast<std::uint64_t>(TimestampDouble()); }

    static double TimestampDouble();
    static std::uint64_t LocalTime(); // the server's wall clock, counted as if it were UTC

    static int Zone() { return zone; } // hours east of UTC

    static bool IsTestServer();

    static std::uint64_t StartTime() { return startTime; }

    // The key of the login, which turns the connection's cipher on. A key of no use is an error.
    static const std::string& ClientKey() { return clientKey; }

    static void SetClientKey(const std::string& value);

    static void SetTime(int zone, std::uint64_t timestamp, std::uint64_t startTime);
    static void UpdateServerTime(int zone, std::uint64_t timestamp);

    // What the login knows of the chosen server.
    static inline int Aid = 0; // its zone
    static inline int Sid = 0;
    static inline std::string GS_IP;
    static inline int GS_Port = 0;
    static inline std::string BindChannels; // the platforms that the account is bound to

    DESCRIBE_CLASS(ServerStatus, ()) {
        MEMBERS(ServerStatus, Aid, Sid, GS_IP, GS_Port, BindChannels)
        MEMBERS(ServerStatus, Timestamp, TimestampDouble, LocalTime, Zone, StartTime, SetTime, UpdateServerTime)
        d.Property("ClientKey", &ServerStatus::ClientKey, &ServerStatus::SetClientKey);
    }

  private:
    static std::string clientKey;
    static double offset;
    static int zone;
    static std::uint64_t startTime;
};
} // namespace Game
