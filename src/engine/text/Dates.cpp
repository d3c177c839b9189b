/*
 * Writes dates as text from a pattern and reads them back. One walker splits the pattern, and both
 * directions hand it a function, so they agree on what a pattern means. Reading eats from the
 * front of a view, and what is left tells the caller whether more follows. The ISO pair adds a
 * fraction of a second and an offset from UTC, which the patterns can't express. The ToText
 * overloads at the end give dates and vectors their default text.
 */
#include "engine/Error.h"
#include "engine/math/Vec.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include <algorithm>
#include <array>

// Dates and points as text.
namespace Engine::Text {
namespace {
// The order is that of the value arrays in TakeDate and FormatDate, and the length of a part is
// its number of digits. Case tells "MM" from "mm".
constexpr std::string_view Parts[] = {"yyyy", "MM", "dd", "HH", "mm", "ss", "fff"};

// Calls the function for each part of the pattern with its number, or with -1 and a character that stands for itself.
template <class Function>
bool Walk(std::string_view pattern, Function&& function) {
    // "yyyy-M" gives part 0, then -1 with '-' and -1 with 'M', since a single M is no part.
    while (!pattern.empty()) {
        const auto part = std::ranges::find_if(Parts, [&](std::string_view p) { return pattern.starts_with(p); });
        const bool literal = part == std::end(Parts);
        if (!function(literal ? -1 : static_cast<int>(part - Parts), pattern[0])) return false;
        pattern.remove_prefix(literal ? 1 : part->size());
    }
    return true;
}

// Moves the text on only when all the digits are there, so a failed call leaves it as it was.
std::optional<int> TakeDigits(std::string_view& text, std::size_t count) {
    int value = 0;
    for (std::size_t i = 0; i < count; ++i) {
        if (i >= text.size() || text[i] < '0' || text[i] > '9') return std::nullopt;
        value = value * 10 + text[i] - '0';
    }
    text.remove_prefix(count);
    return value;
}

// Reads the pattern off the front of the text.
std::optional<Date> TakeDate(std::string_view& text, std::string_view pattern) {
    // Year, month and day start at 1 and the rest at 0, so a pattern without them still names a
    // real day.
    std::array<int, 7> values{1, 1, 1};
    const bool fits = Walk(pattern, [&](int part, char c) {
        if (part < 0) {
            if (!text.starts_with(c)) return false;
            text.remove_prefix(1);
            return true;
        }
        const auto value = TakeDigits(text, Parts[part].size());
        if (value) values[static_cast<std::size_t>(part)] = *value;
        return value.has_value();
    });
    if (!fits) return std::nullopt;
    try {
        const auto& v = values;
        return Date(v[0], v[1], v[2], v[3], v[4], v[5], v[6]);
    } catch (const Error&) { // the 30th of February
        return std::nullopt;
    }
}

constexpr std::string_view IsoPattern = "yyyy-MM-ddTHH:mm:ss";
constexpr std::int64_t TicksAMinute = 600'000'000;
} // namespace

std::string FormatDate(const Date& date, std::string_view pattern) {
    const int values[] = {date.Year(),   date.Month(),  date.Day(),        date.Hour(),
                          date.Minute(), date.Second(), date.Millisecond()};
    std::string text;
    Walk(pattern, [&](int part, char c) {
        if (part < 0)
            text += c;
        else
            text += PadLeft(Of(values[part]), Parts[part].size(), '0');
        return true;
    });
    return text;
}

std::optional<Date> TryReadDate(std::string_view text, std::string_view pattern) {
    text = TrimmedPart(text);
    // Must run before the test below, since it moves the text past what it read.
    const auto date = TakeDate(text, pattern);
    return text.empty() ? date : std::nullopt;
}

Date ReadDate(std::string_view text, std::string_view pattern) {
    if (const auto date = TryReadDate(text, pattern)) return *date;
    throw Error(Format("\"{0}\" is no date of the form {1}", text, pattern));
}

std::string IsoDate(const Date& date) {
    std::string text = FormatDate(date, IsoPattern);
    // A second has 10,000,000 ticks. A rest of 2,500,000 becomes ".2500000" and then ".25".
    if (const std::int64_t fraction = date.Ticks() % 10'000'000) {
        text += '.' + PadLeft(Of(fraction), 7, '0');
        text.erase(text.find_last_not_of('0') + 1);
    }
    if (!date.IsSet()) return text;
    // Sign and size are split so that -330 minutes become "-05:30".
    const std::int64_t minutes = Date::OffsetFromUtc().ticks / TicksAMinute, size = std::abs(minutes);
    return text + Format("{0}{1:D2}:{2:D2}", minutes < 0 ? "-" : "+", size / 60, size % 60);
}

std::optional<Date> TryReadIsoDate(std::string_view text) {
    auto date = TakeDate(text, IsoPattern);
    if (!date) return std::nullopt;
    Duration shift;
    if (text.starts_with('.')) {
        const std::size_t end = std::min(text.find_first_not_of("0123456789", 1), text.size());
        std::string digits(text.substr(1, end - 1));
        // Pads or cuts to seven places, which makes the digits ticks: "25" becomes 2,500,000.
        digits.resize(7, '0');
        shift.ticks = To<std::int64_t>(digits);
        text.remove_prefix(end);
    }
    if (!text.empty()) {
        const char sign = text[0];
        text.remove_prefix(1);
        std::int64_t minutes = 0;
        if (sign != 'Z') {
            const auto hour = TakeDigits(text, 2);
            // The colon may be absent, but the minutes may not: "+0530" is read, "+05" is not.
            if (text.starts_with(':')) text.remove_prefix(1);
            const auto minute = TakeDigits(text, 2);
            if ((sign != '+' && sign != '-') || !hour || !minute) return std::nullopt;
            minutes = (*hour * 60 + *minute) * (sign == '-' ? -1 : 1);
        }
        if (!text.empty()) return std::nullopt;
        // Moves the time to the local offset: 12:00+02:00 read at +01:00 is 12:00 + 60 - 120
        // minutes, or 11:00. Text without an offset stays as it is.
        shift.ticks += Date::OffsetFromUtc().ticks - minutes * TicksAMinute;
    }
    try {
        return *date + shift;
    } catch (const Error&) { // before the first year
        return std::nullopt;
    }
}
} // namespace Engine::Text

namespace Engine {
std::string ToText(const Date& date) { return Text::FormatDate(date); }

std::string ToText(const Vec2& p) { return Text::Format("({0:F1}, {1:F1})", p.x, p.y); }

std::string ToText(const Vec3& p) { return Text::Format("({0:F1}, {1:F1}, {2:F1})", p.x, p.y, p.z); }

std::string ToText(const Vec4& p) { return Text::Format("({0:F1}, {1:F1}, {2:F1}, {3:F1})", p.x, p.y, p.z, p.w); }
} // namespace Engine
