#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>

namespace Game {
// What the login knows of the game server, and the server's clock: the device's own, corrected by what the server said
// last. Times are in seconds since 1970 UTC.
class ServerStatus {
  public:
    static inline int Aid = 0; // the chosen server's area
    static inline int Sid = 0;
    static inline std::string GS_IP;
    static inline int GS_Port = 0;
    static inline int GS_Id = 0;
    static inline std::string BindChannels; // the platforms that the account is bound to
    static inline Engine::Bytes LoginToken;
    static inline std::string IdToken;
    static inline std::uint64_t LastTime = 0; // what Timestamp returned last

    static std::uint32_t MaxPlayerLevel();
    // Returns true if the server has no address yet, or one of a private network.
    static bool IsTestServer();

    // The key of the login, which turns the connection's cipher on. A key of no use throws.
    static const std::string& ClientKey() { return clientKey; }

    static void SetClientKey(const std::string& value);

    // After a long pause between two calls, or if the clock went back, this also asks the server for its time.
    static std::uint64_t Timestamp();
    static double TimestampDouble();
    // Returns the server's wall clock, counted as if it were UTC.
    static std::uint64_t LocalTime();

    static int Zone() { return zone; } // hours east of UTC

    static std::uint64_t StartTime() { return startTime; }

    static void SetTime(int zone, std::uint64_t timestamp, std::uint64_t startTime);
    static void UpdateServerTime(int zone, std::uint64_t timestamp);

    // Scripts set the key, but read it as an empty string.
    DESCRIBE_CLASS(ServerStatus, ()) {
        MEMBERS(ServerStatus, Aid, Sid, GS_IP, GS_Port, GS_Id, BindChannels, LoginToken, IdToken, LastTime)
        MEMBERS(ServerStatus, MaxPlayerLevel, IsTestServer, Timestamp, TimestampDouble, LocalTime, Zone, StartTime,
                SetTime, UpdateServerTime)
        d.Property("ClientKey", &ServerStatus::HiddenKey, &ServerStatus::SetClientKey);
    }

  private:
    static std::string HiddenKey() { return {}; }

    static inline std::string clientKey;
    static inline double offset = 0; // the server's time less the device's
    static inline int zone = 8;
    static inline std::uint64_t startTime = 0;
};
} // namespace Game
