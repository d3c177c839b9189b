/*
 * Turns sizes, times and numbers into text and back, and cuts chat messages and bit fields apart.
 * Server times are shifted by ServerStatus::Zone() hours on the way to a local date, and back
 * again in ParseTime. Where positions or lengths in a text matter, it is first split into UTF-16
 * units and joined again afterwards. Input that cannot be read gives -1, an empty optional or
 * false, depending on the function.
 */
#include "core/ConverUtils.h"
#include "engine/Error.h"
#include "engine/time/Date.h"
#include "game/config/settings/Localization.h"
#include "game/net/ServerStatus.h"
#include "game/utils/Utils.h"
#include <cmath>

namespace Text = Engine::Text;
using Engine::Date;

namespace Game {
static std::string Size(std::int64_t bytes, std::string_view plain) {
    // Both limits are exclusive: 1024 bytes are still shown plainly, and 0x100000 bytes are still
    // shown in KB. 1536 bytes give "1.50KB".
    if (bytes > 0x100000) return Text::Format("{0:N3}M", static_cast<float>(bytes) * 0x1p-20f);
    if (bytes > 1024) return Text::Format("{0:N2}KB", static_cast<float>(bytes) * 0x1p-10f);
    return Text::Format(plain, bytes);
}

std::string Utils::GetByteDesc(int bytes) { return Size(bytes, "{0}"); }

std::string Utils::GetByteDesc2(std::int64_t bytes) { return Size(bytes, "{0}B"); }

std::string Utils::DateTime(std::string_view format) {
    return Text::FormatDate(Date::FromUnix(static_cast<double>(ServerStatus::LocalTime())), format);
}

std::string Utils::DateTime(std::string_view format, std::uint32_t timestamp) {
    // The zone is in hours, so zone 8 adds 28800 seconds. The overload above adds nothing, as
    // LocalTime() is used as it comes.
    return Text::FormatDate(Date::FromUnix(timestamp + ServerStatus::Zone() * 3600.0), format);
}

std::int64_t Utils::ParseTime(std::string_view date) {
    const std::string digits = Text::Replace(date, ";", "");
    // Year, month and day take eight digits, the least that is accepted. The number test covers
    // the whole text, so the parts cut out below are digits.
    if (digits.size() < 8 || !Text::Try<std::int64_t>(digits)) return -1;

    // What the text is too short for is 0.
    const auto part = [&](std::size_t start, std::size_t count) {
        return digits.size() < start + count ? 0 : Text::To<int>(digits.substr(start, count));
    };
    try {
        // "20240105;0930" becomes 2024-01-05 09:30:00, with the missing seconds as 0.
        const Date local(part(0, 4), part(4, 2), part(6, 2), part(8, 2), part(10, 2), part(12, 2));
        // Takes the zone off again, the reverse of what DateTime does with a timestamp.
        return static_cast<std::int64_t>(local.ToUnix()) - ServerStatus::Zone() * 3600;
    } catch (const Engine::Error&) {
        return -1; // there is no such date
    }
}

// Replaces the letters d, h, m and s in the format with at least two digits each; a negative time
// counts as 0. For 5400 seconds, "h:m:s" gives "01:30:00" and "m:s" gives "90:00".
std::string Utils::Timespan(float time, std::string format) {
    const float seconds = std::max(time, 0.0f);
    const float minutes = seconds / 60;
    const float hours = minutes / 60;

    const struct {
        std::string_view letter;
        float value; // the whole time in this unit
        // The rows must run from the largest unit to the smallest, because each looks at the one
        // before it.
        float whole; // how many make the next larger unit
    } units[] = {{"d", hours / 24, 0}, {"h", hours, 24}, {"m", minutes, 60}, {"s", seconds, 60}};

    std::string filled = format;
    bool larger = false; // the next larger unit has taken its share
    for (auto& [letter, value, whole] : units) {
        const bool present = format.find(letter) != format.npos;
        if (present) {
            // Without the next larger unit in the format, this one shows the whole time, so
            // nothing is lost: "h:s" gives "01:5400" for 5400 seconds.
            const int share = Engine::Cut(larger ? std::fmod(value, whole) : value);
            filled = Text::Replace(filled, letter, Text::Format("{0:D2}", share));
        }
        larger = present;
    }
    return filled;
}

std::vector<int> Utils::TimePassFormat(std::uint32_t timestamp, bool bOneResult) {
    // Widened to 64 signed bits, so that a time already past comes out negative instead of
    // wrapping around.
    const auto left = timestamp - static_cast<std::int64_t>(ServerStatus::Timestamp());
    const auto span = left > 0 ? left : -left;
    // Holds the direction, days, hours, minutes and seconds: 90061 seconds ahead give 1, 1, 1, 1,
    // 1.
    std::vector<int> result{left > 0 ? 1 : -1, static_cast<int>(span / 86400), static_cast<int>(span / 3600 % 24),
                            static_cast<int>(span / 60 % 60), static_cast<int>(span % 60)};
    if (!bOneResult) return result;

    if (left <= 0) {
        // 5 marks a time that is reached or past, one beyond the units 1 to 4.
        result[0] = 5;
        result[1] = 0;
        return result;
    }

    // Always finds a part, since at least one second is left here. The first two values become the
    // unit's index and its amount: 7200 seconds give 2 and 2, for two hours. The other places keep
    // their old values.
    const auto largest = std::find_if(result.begin() + 1, result.end(), [](int part) { return part > 0; });
    result[0] = static_cast<int>(largest - result.begin());
    result[1] = *largest;
    return result;
}

bool Utils::IsCurrTimeInRange(std::string_view startTime, std::string_view endTime) {
    // Fixed widths from month to minute make text order the same as time order, so both limits
    // must use this form too.
    const std::string now = Text::FormatDate(Date::Local(), "MM-dd-HH-mm");
    // An end before the start means a range across the new year, such as "12-20-00-00" to
    // "01-10-00-00". Both limits belong to the range.
    return endTime < startTime ? now >= startTime || now <= endTime : now >= startTime && now <= endTime;
}

// Goes digit by digit, so "10" becomes "一零"; other characters are copied as they are.
std::string Utils::NumberToChinese(std::string_view numberStr) {
    static constexpr std::string_view digits[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    std::string text;
    for (const char c : numberStr) {
        if (c >= '0' && c <= '9')
            text += digits[c - '0'];
        else
            text += c;
    }
    return text;
}

std::string Utils::FormatString(std::string value) {
    if (Localization::GetLang() != LangType::en_US) return value;
    std::u16string units = Text::Units(value);
    // Becomes 1 if there is a minus and 0 if not, which keeps a comma from following the sign
    // directly.
    const std::size_t start = units.find(u'-') != units.npos; // behind the sign
    const std::size_t point = std::min(units.find(u'.', start), units.size());
    // Works leftwards from the point, so an insertion does not move the places still to come.
    // "-1234567.5" becomes "-1,234,567.5", and "-123" stays as it is.
    for (std::size_t at = point; at > start + 3;) units.insert(at -= 3, 1, u',');
    return Text::FromUnits(units);
}

std::optional<float> Utils::String2Float(std::string_view str) { return Text::Try<float>(str); }

// The caller sizes results and sets the type of each entry, which decides how its piece is read.
// Surplus pieces are dropped, and surplus entries keep their values.
void Utils::String2Params(std::string_view str, std::vector<ParamNode>& results) {
    const auto parts = Text::Pieces(str, ",");
    for (std::size_t i = 0; i < std::min(parts.size(), results.size()); ++i)
        results[i].value = ConverUtils::As(*results[i].type, parts[i]);
}

// Positions count within a word, whatever a script asks for.
static std::uint32_t Mask(int begin, int end) {
    // Both ends are included: 4 to 7 gives 256 - 16 = 0xF0. The 64-bit steps leave room for end
    // 31, where the first term is 2 to the power of 32.
    return static_cast<std::uint32_t>((std::uint64_t{2} << (end & 31)) - (std::uint64_t{1} << (begin & 31)));
}

std::uint32_t Utils::LoadBits(std::uint32_t src, int begin, int end) {
    // Bits 4 to 7 of 0xAB come out as 0xA.
    return (src & Mask(begin, end)) >> (begin & 31);
}

std::uint32_t Utils::SetBits(std::uint32_t src, int begin, int end, std::uint32_t val) {
    const std::uint32_t mask = Mask(begin, end);
    // Bits of val that do not fit are cut off, so the neighbours stay intact: writing 3 to bits 4
    // to 7 of 0xFF gives 0x3F.
    return (src & ~mask) | (val << (begin & 31) & mask);
}

int Utils::GetStringLength(std::string_view str) {
    int length = 0;
    // ASCII counts as 1 and any other unit as 2, so "a一" has length 3.
    for (char16_t unit : Text::Units(str)) length += unit < 128 ? 1 : 2;
    return length;
}

int Utils::GetStrLen(std::string_view str) { return static_cast<int>(Text::Length(str)); }

std::string Utils::ReverseString(std::string_view str) {
    std::u16string units = Text::Units(str);
    std::ranges::reverse(units);
    return Text::FromUnits(units);
}

// Looks for three digits, then the key, where the number is the length from the start of the key.
// With the key "KEY", "hi009KEYabcdefyo" splits into "hi", "009KEYabcdef" and "yo".
bool Utils::GetByteArrayFromChatMsg(std::string_view strMsg, std::string_view strKey, std::string& strHead,
                                    std::string& strMiddel, std::string& strEnd) {
    // Cleared before anything is read, so they are empty after a failure. The message and the key
    // must therefore not be views of these strings.
    strHead = strMiddel = strEnd = "";
    constexpr std::size_t lengthDigits = 3;

    const std::u16string message = Text::Units(strMsg);
    const std::u16string key = Text::Units(strKey);
    const std::size_t at = message.find(key);
    // Only the first place where the key occurs is tried. It needs room for the digits before it,
    // or the subtraction below would wrap around.
    if (at == message.npos || at < lengthDigits) return false;

    const std::size_t start = at - lengthDigits;
    const auto length = Text::Try<std::uint32_t>(Text::FromUnits(message.substr(start, lengthDigits)));
    // The length must cover at least the key and must not reach past the end of the message.
    if (!length || *length < key.size() || at + *length > message.size()) return false;

    strHead = Text::FromUnits(message.substr(0, start));
    strMiddel = Text::FromUnits(message.substr(start, lengthDigits + *length));
    strEnd = Text::FromUnits(message.substr(at + *length));
    return true;
}
} // namespace Game
