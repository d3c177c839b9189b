#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>

namespace Game {
// The game server's clock: the device's own, corrected by what the server said last. Seconds since 1970 UTC.
class ServerStatus {
  public:
    static std::uint64_t Timestamp() { return static_cast<std::uint64_t>(TimestampDouble()); }
    static double TimestampDouble();
    static std::uint64_t LocalTime();  // the server's wall clock, counted as if it were UTC
    static int Zone() { return zone; } // hours east of UTC
    static std::uint64_t StartTime() { return startTime; }

    static void SetTime(int zone, std::uint64_t timestamp, std::uint64_t startTime);
    static void UpdateServerTime(int zone, std::uint64_t timestamp);

    DESCRIBE(ServerStatus, (), Timestamp, TimestampDouble, LocalTime, Zone, StartTime, SetTime, UpdateServerTime)

  private:
    static double offset;
    static int zone;
    static std::uint64_t startTime;
};
} // namespace Game
