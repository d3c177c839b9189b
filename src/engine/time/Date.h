#pragma once
#include "engine/reflect/Describe.h"
#include <compare>
#include <cstdint>

namespace Engine {
// The time between two dates. Days, hours, minutes and seconds are its parts, all with the same sign.
struct Duration {
    std::int64_t ticks = 0; // of 100 ns

    double TotalSeconds() const { return static_cast<double>(ticks) / 1e7; }

    double TotalMilliseconds() const { return static_cast<double>(ticks) / 1e4; }

    int Days() const { return static_cast<int>(ticks / 864'000'000'000); }

    int Hours() const { return static_cast<int>(ticks / 36'000'000'000 % 24); }

    int Minutes() const { return static_cast<int>(ticks / 600'000'000 % 60); }

    int Seconds() const { return static_cast<int>(ticks / 10'000'000 % 60); }

    constexpr auto operator<=>(const Duration&) const = default;

    DESCRIBE(Duration, (), ticks, TotalSeconds, TotalMilliseconds, Days, Hours, Minutes, Seconds)
};

// A calendar date and time without a zone, from year 1 to 9999. A new one is the minimum and means "not set". What
// would be an impossible date throws an Engine::Error.
class Date {
  public:
    constexpr Date() = default;
    Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static Date FromTicks(std::int64_t ticks); // of 100 ns since the minimum

    // The device's clock.
    static Date Local();
    static Date Utc();
    static Duration OffsetFromUtc(); // local less UTC
    static double UnixNow();         // seconds since 1970 UTC
    // Seconds since 1970, without any conversion between zones.
    static Date FromUnix(double seconds);
    double ToUnix() const;

    int Year() const;
    int Month() const;
    int Day() const;

    int Hour() const { return static_cast<int>(ticks / 36'000'000'000 % 24); }

    int Minute() const { return static_cast<int>(ticks / 600'000'000 % 60); }

    int Second() const { return static_cast<int>(ticks / 10'000'000 % 60); }

    int Millisecond() const { return static_cast<int>(ticks / 10'000 % 1000); }

    std::int64_t Ticks() const { return ticks; }

    bool IsSet() const { return ticks != 0; }

    Date Midnight() const;               // the date alone
    Date At(int hour, int minute) const; // on the same day
    Date AddSeconds(double seconds) const;

    Date AddMinutes(double minutes) const { return AddSeconds(minutes * 60); }

    Date AddHours(double hours) const { return AddSeconds(hours * 3600); }

    Date AddDays(double days) const { return AddSeconds(days * 86400); }

    Date operator+(Duration duration) const;

    Date operator-(Duration duration) const { return *this + Duration{-duration.ticks}; }

    Duration operator-(Date other) const { return {ticks - other.ticks}; }

    constexpr auto operator<=>(const Date&) const = default;

  private:
    std::int64_t ticks = 0;

    DESCRIBE_CLASS(Date, ()) {
        d.Member("ticks", &Date::ticks, Hidden);
        MEMBERS(Date, Local, Utc, OffsetFromUtc, UnixNow, FromUnix, ToUnix, Year, Month, Day, Hour, Minute, Second,
                Millisecond, IsSet, Midnight, At, AddSeconds, AddMinutes, AddHours, AddDays)
        d.Constructor(Takes<int, int, int>{});
        d.Constructor(Takes<int, int, int, int, int, int>{});
    }
};
} // namespace Engine
