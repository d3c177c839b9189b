/*
 * Keeps a date as one count of 100 ns ticks from the start of year 1, and works out calendar parts
 * from it when asked. The constructor checks fields and FromTicks checks counts, so a date stays
 * from 0 up to but not including End. Shifts by seconds, minutes, hours or days all pass through
 * operator+, which has its own check before it adds. Current times come from Time::DeviceClock, so
 * they follow a device clock that was set by hand.
 */
#include "engine/time/Date.h"
#include "engine/Error.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include <chrono>
#include <ctime>

namespace Engine {
namespace {
constexpr std::int64_t TicksASecond = 10'000'000, TicksADay = 86400 * TicksASecond;
constexpr std::int64_t DaysTo1970 = 719162, End = 3652059 * TicksADay; // the year 10000

// Whole days since year 1, moved to the 1970 base of chrono. Ticks of 0 give day -719162, which is
// 1 January of year 1.
std::chrono::year_month_day Calendar(std::int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / TicksADay - DaysTo1970));
}

[[noreturn]] void ThrowImpossible() { throw Error("There is no such date."); }
} // namespace

Date::Date(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    auto within = [](int value, int low, int high) { return value >= low && value <= high; };
    // Must come before the chrono types, which hold month and day in small unsigned numbers where
    // a negative or large value would not survive.
    if (!within(year, 1, 9999) || !within(month, 1, 12) || !within(day, 1, 31) || !within(hour, 0, 23) ||
        !within(minute, 0, 59) || !within(second, 0, 59) || !within(millisecond, 0, 999))
        ThrowImpossible();
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                     std::chrono::day(static_cast<unsigned>(day))};
    // Catches days that a month lacks, such as 30 April or 29 February 2023.
    if (!date.ok()) ThrowImpossible();
    std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + DaysTo1970;
    ticks =
        days * TicksADay + (hour * 3600 + minute * 60 + second) * TicksASecond + millisecond * (TicksASecond / 1000);
}

Date Date::FromTicks(std::int64_t ticks) {
    if (ticks < 0 || ticks >= End) ThrowImpossible();
    Date date;
    date.ticks = ticks;
    return date;
}

Date Date::Utc() { return FromTicks(DaysTo1970 * TicksADay + Time::DeviceClock() / 100); }

Date Date::Local() { return Utc() + OffsetFromUtc(); }

Duration Date::OffsetFromUtc() {
    // Whole seconds of the same clock that Utc reads, so the offset includes any daylight saving
    // in force at that moment.
    std::time_t now = Time::DeviceClock() / 1'000'000'000;
    std::tm local{};
    localtime_r(&now, &local);
    return {local.tm_gmtoff * TicksASecond};
}

double Date::UnixNow() { return static_cast<double>(Time::DeviceClock()) / 1e9; }

Date Date::FromUnix(double seconds) { return Date(1970, 1, 1).AddSeconds(seconds); }

// Subtracts as integers first, since a double can't hold every tick count of a present-day date
// exactly.
double Date::ToUnix() const { return static_cast<double>(ticks - DaysTo1970 * TicksADay) / TicksASecond; }

int Date::Year() const { return static_cast<int>(Calendar(ticks).year()); }

int Date::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).month())); }

int Date::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).day())); }

Date Date::Midnight() const { return FromTicks(ticks - ticks % TicksADay); }

Date Date::At(int hour, int minute) const { return Date(Year(), Month(), Day(), hour, minute); }

Date Date::AddSeconds(double seconds) const {
    // NaN is the one value unequal to itself, and it has no integer to round to.
    if (seconds != seconds) ThrowImpossible();
    return *this + Duration{Round<std::int64_t>(seconds * TicksASecond)};
}

Date Date::operator+(Duration duration) const {
    // Compares with the room left on either side instead of adding first, so that a huge duration
    // can't overflow the sum.
    if (duration.ticks < -ticks || duration.ticks >= End - ticks) ThrowImpossible();
    return FromTicks(ticks + duration.ticks);
}

REGISTER(Duration, Date)
} // namespace Engine
