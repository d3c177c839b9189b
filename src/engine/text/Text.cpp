/*
 * Reads numbers, truth values and enum values from text, and measures, splits, trims and changes
 * UTF-8 text. The readers ignore blanks around the value and return nothing for what they can't
 * read; RaiseUnreadable words an error for that case. Functions that work by character rest on
 * TakeCharacter and AppendCharacter: the first turns broken bytes into U+FFFD, so that the second
 * writes valid UTF-8. Length, Cut and PadLeft count in UTF-16 units, not in bytes.
 */
#include "engine/text/Text.h"
#include "engine/Error.h"
#include "engine/text/Decimal.h"
#include <algorithm>
#include <charconv>
#include <clocale>
#include <cwctype>
#include <limits>

namespace Engine::Text {
namespace {
// Reads a number that must fill the whole text apart from blanks around it, so "12 kg" gives
// nothing.
template <class Number>
std::optional<Number> ReadNumber(std::string_view text) {
    text = TrimmedPart(text);
    // std::from_chars takes no plus sign, so it is removed first. In "+-5" it stays, and the text
    // is refused.
    if (text.starts_with('+') && !text.substr(1).starts_with('-')) text.remove_prefix(1);
    Number value = 0;
    const char* end = text.data() + text.size();
    const auto [after, error] = std::from_chars(text.data(), end, value);
    if (after != end || text.empty()) return std::nullopt;
    if (error == std::errc()) return value;
    // std::from_chars reports numbers too large and too small for the type by the same error, so
    // the place of the decimal point has to tell them apart.
    if constexpr (std::is_floating_point_v<Number>) // too small for the type is 0
        if (Decimal::From(text).point < 0) return Number{0};
    return std::nullopt;
}

// Returns "1,234.5" without its commas, or nothing if one doesn't part groups of three digits: that of "1,5" or "0,125"
// is meant as a point.
std::optional<std::string> WithoutGroups(std::string_view text) {
    constexpr int GroupDigits = 3;
    // Commas are looked for only in the whole part. One behind the point, as in "123.4,5", is
    // copied along and makes ReadNumber refuse the text.
    const std::size_t whole = std::min(text.find_first_of(".eE"), text.size());
    std::string plain;
    bool isInGroup = false;
    int digits = 0; // since the last comma
    for (const char c : text.substr(0, whole)) {
        if (c != ',') {
            plain += c;
            if (c >= '0' && c <= '9') ++digits;
            continue;
        }
        // A lone 0 before the comma can't begin a grouped number. In "10,125" there are 2 digits
        // before it, so that passes as 10125.
        const bool isZero = digits == 1 && plain.ends_with('0');
        if (digits == 0 || isZero || (isInGroup && digits != GroupDigits)) return std::nullopt;
        isInGroup = true;
        digits = 0;
    }
    // The last group has no comma behind it, so it is checked here: "1,234,56" ends with 2 digits
    // and gives nothing.
    if (digits != GroupDigits) return std::nullopt;
    return plain.append(text.substr(whole));
}

template <class Float>
std::optional<Float> ReadFraction(std::string_view text) {
    // No plain number has one of these letters, so a text with them is either one of the three
    // exact names or unreadable, as "inf" and "1.5f" are.
    if (text.find_first_of("fFnN") != text.npos) { // the C library knows more names
        const bool minus = TrimmedPart(text) == "-Infinity";
        if (minus || TrimmedPart(text) == "Infinity") return std::numeric_limits<Float>::infinity() * (minus ? -1 : 1);
        return TrimmedPart(text) == "NaN" ? std::optional(std::numeric_limits<Float>::quiet_NaN()) : std::nullopt;
    }
    if (text.find(',') == text.npos) return ReadNumber<Float>(text);
    const auto plain = WithoutGroups(text);
    return plain ? ReadNumber<Float>(*plain) : std::nullopt;
}

bool IsBlank(char32_t c) {
    return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// The C library's own table of all scripts, which is part of it and not of the machine's language.
const locale_t AllScripts = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);

// Changes one character into exactly one other, so the number of characters stays the same. ASCII
// letters don't need the table; if it couldn't be loaded, the rest stay as they are.
char32_t InCase(char32_t c, bool upper) {
    if (c < 0x80) return upper ? (c >= 'a' && c <= 'z' ? c - 32 : c) : (c >= 'A' && c <= 'Z' ? c + 32 : c);
    if (c > 0xFFFF || !AllScripts) return c;
    return static_cast<char32_t>(upper ? towupper_l(c, AllScripts) : towlower_l(c, AllScripts));
}

std::string AllInCase(std::string_view text, bool upper) {
    std::string changed;
    changed.reserve(text.size());
    while (!text.empty()) AppendCharacter(changed, InCase(TakeCharacter(text), upper));
    return changed;
}
} // namespace

std::optional<std::int64_t> ReadSigned(std::string_view text, int bits) {
    const auto value = ReadNumber<std::int64_t>(text);
    // For 8 bits the limit is 128, which allows -128 to 127. For 64 bits the limit itself would
    // overflow, so the next line doesn't use it then.
    const std::int64_t limit = std::int64_t{1} << (bits - 1 & 63);
    return value && (bits == 64 || (*value >= -limit && *value < limit)) ? value : std::nullopt;
}

std::optional<std::uint64_t> ReadUnsigned(std::string_view text, int bits) {
    const auto value = ReadNumber<std::uint64_t>(text);
    // The test for 64 comes first because shifting a 64-bit value by 64 is undefined. For 8 bits,
    // 255 >> 8 is 0 and passes, while 256 >> 8 is 1.
    return value && (bits == 64 || *value >> bits == 0) ? value : std::nullopt;
}

std::optional<float> ReadFloat(std::string_view text) { return ReadFraction<float>(text); }

std::optional<double> ReadDouble(std::string_view text) { return ReadFraction<double>(text); }

std::optional<bool> ReadBool(std::string_view text) {
    text = TrimmedPart(text);
    if (EqualInAnyCase(text, "true")) return true;
    if (EqualInAnyCase(text, "false")) return false;
    return std::nullopt;
}

// Names must match in case as well, and the first of two equal names wins. A whole number is taken
// too, even if no name has that value.
std::optional<std::int64_t> ReadEnum(std::string_view text, std::span<const Enumerator> names) {
    text = TrimmedPart(text);
    for (const Enumerator& name : names)
        if (name.name == text) return name.value;
    return ReadSigned(text, 64);
}

void RaiseUnreadable(std::string_view text, const std::type_info& type) {
    // In the C++ ABI of GCC and Clang, the common built-in types are named by one small letter,
    // such as "i" for int, while the name of an enum is longer.
    const char* wanted = type == typeid(bool)                              ? "true or false"
                         : type == typeid(float) || type == typeid(double) ? "a number"
                         : *type.name() > 'Z' && !type.name()[1]           ? "a whole number that fits"
                                                                           : "a known name";
    throw Error("\"" + std::string(text) + "\" is not " + wanted);
}

// Removes the first character from the text and returns it, or U+FFFD if its bytes are broken. The
// text must not be empty. At least one byte is taken each time, so loops that call this until the
// text is empty come to an end.
char32_t TakeCharacter(std::string_view& text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char lead = byte(0);
    if (lead < 0x80) {
        text.remove_prefix(1);
        return lead;
    }
    const std::size_t size = lead >= 0xC2 && lead < 0xE0   ? 2
                             : lead >= 0xE0 && lead < 0xF0 ? 3
                             : lead >= 0xF0 && lead < 0xF5 ? 4
                                                           : 1;
    // Longer forms than needed, surrogates and codes beyond the last are invalid from their second byte on.
    unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    // Keeps the bits of the first byte that belong to the character: 5, 4 or 3 of them for sizes
    // 2, 3 and 4.
    char32_t character = lead & (0x7F >> size);
    std::size_t i = 1;
    // The narrower bounds hold for the second byte only and are widened after it. The bytes E2 82
    // AC give 0x2, then 0x82, then 0x20AC, the euro sign.
    for (; i < size && i < text.size() && byte(i) >= low && byte(i) <= high; ++i, low = 0x80, high = 0xBF)
        character = character << 6 | (byte(i) & 0x3F);
    // Only the bytes that fitted are taken, so the one that broke the sequence is read anew: E2 82
    // 41 gives U+FFFD and then "A".
    text.remove_prefix(i);
    return i == size && size > 1 ? character : 0xFFFD;
}

// Doesn't check the character. A surrogate would become three bytes that TakeCharacter refuses, so
// FromUnits replaces lone ones before it calls this.
void AppendCharacter(std::string& text, char32_t c) {
    const auto rest = [&](int shift) { return static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80)
        text += static_cast<char>(c);
    else if (c < 0x800)
        text += {static_cast<char>(0xC0 | c >> 6), rest(0)};
    else if (c < 0x10000)
        text += {static_cast<char>(0xE0 | c >> 12), rest(6), rest(0)};
    else
        text += {static_cast<char>(0xF0 | c >> 18), rest(12), rest(6), rest(0)};
}

std::size_t Length(std::string_view text) {
    std::size_t units = 0;
    while (!text.empty()) units += TakeCharacter(text) > 0xFFFF ? 2 : 1;
    return units;
}

// Start and count are in UTF-16 units. A cut through the middle of a pair leaves half of it, which
// becomes U+FFFD. A start behind the end gives an empty text, where substr alone would throw.
std::string Cut(std::string_view text, std::size_t start, std::size_t count) {
    const std::u16string units = Units(text);
    return FromUnits(std::u16string_view(units).substr(std::min(start, units.size()), count));
}

std::u16string Units(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        const char32_t c = TakeCharacter(text);
        // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 >> 10 leaves. U+1F600 gives 0xD7C0 + 0x7D =
        // 0xD83D, and then 0xDC00 | 0x200 = 0xDE00.
        if (c > 0xFFFF) units += static_cast<char16_t>(0xD7C0 + (c >> 10));
        units += static_cast<char16_t>(c > 0xFFFF ? 0xDC00 | (c & 0x3FF) : c);
    }
    return units;
}

std::string FromUnits(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t c = units[i];
        if (c >= 0xD800 && c < 0xE000) {
            // Stays 0, and so makes no pair, when the unit is itself a second half or the last one
            // of the text.
            const char32_t second = c < 0xDC00 && i + 1 < units.size() ? units[i + 1] : 0;
            const bool pair = second >= 0xDC00 && second < 0xE000;
            // Undoes the split in Units: 0xD83D and 0xDE00 give (0x7D << 10) + 0x200 = 0x1F600.
            c = pair ? ((c - 0xD7C0) << 10) + (second & 0x3FF) : 0xFFFD;
            i += pair;
        }
        AppendCharacter(text, c);
    }
    return text;
}

std::string FromBytes(std::string_view bytes) {
    // These three bytes are the UTF-8 byte order mark, which isn't part of the text.
    if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
    std::string text;
    text.reserve(bytes.size());
    while (!bytes.empty()) AppendCharacter(text, TakeCharacter(bytes));
    return text;
}

std::string Lower(std::string_view text) { return AllInCase(text, false); }

std::string Upper(std::string_view text) { return AllInCase(text, true); }

bool EqualInAnyCase(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty())
        if (InCase(TakeCharacter(a), true) != InCase(TakeCharacter(b), true)) return false;
    // Without this, "ab" would equal "abc", since the loop ends with the shorter text.
    return a.empty() && b.empty();
}

// The pieces point into the text and are valid only as long as it is. An empty separator leaves
// the text whole. "a,,b" gives three pieces, or two if empty ones are dropped.
std::vector<std::string_view> Pieces(std::string_view text, std::string_view separator, Empty empty) {
    std::vector<std::string_view> pieces;
    for (std::size_t from = 0;;) {
        const std::size_t to = separator.empty() ? text.npos : text.find(separator, from);
        const std::string_view piece = text.substr(from, to - from);
        if (!piece.empty() || empty == Empty::Keep) pieces.push_back(piece);
        if (to == text.npos) return pieces;
        from = to + separator.size();
    }
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, Empty empty) {
    const auto pieces = Pieces(text, separator, empty);
    return {pieces.begin(), pieces.end()};
}

std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators, Empty empty) {
    std::vector<std::string> pieces(1);
    while (!text.empty()) {
        std::string_view rest = text;
        TakeCharacter(rest);
        const std::string_view character = text.substr(0, text.size() - rest.size());
        text = rest;
        // Compares whole characters, so a separator may take several bytes. When empty pieces are
        // dropped, a new piece begins only behind a filled one; ",a,," gives just "a".
        if (separators.find(character) == separators.npos)
            pieces.back() += character;
        else if (!pieces.back().empty() || empty == Empty::Keep)
            pieces.emplace_back();
    }
    // Only the last piece can be empty here, after a separator at the end or for an empty text.
    if (pieces.back().empty() && empty == Empty::Drop) pieces.pop_back();
    return pieces;
}

std::string_view TrimmedPart(std::string_view text) {
    while (!text.empty()) {
        std::string_view rest = text;
        if (!IsBlank(TakeCharacter(rest))) break;
        text = rest;
    }
    while (!text.empty()) {
        // Goes back from the end over at most three continuation bytes to where the last character
        // begins.
        std::size_t last = text.size() - 1;
        while (last > 0 && text.size() - last < 4 && (text[last] & 0xC0) == 0x80) --last;
        std::string_view tail = text.substr(last);
        // If something is left behind the character, the tail wasn't a single one but had broken
        // bytes, and trimming stops.
        if (!IsBlank(TakeCharacter(tail)) || !tail.empty()) break;
        text = text.substr(0, last);
    }
    return text;
}

std::string Trim(std::string_view text) { return std::string(TrimmedPart(text)); }

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    // An empty text is found at once at every place, so the loop below would never end.
    if (what.empty()) return std::string(text);
    std::string changed;
    for (;;) {
        const std::size_t at = text.find(what);
        changed += text.substr(0, at);
        if (at == text.npos) return changed;
        changed += with;
        // Goes on behind the replaced part and never looks at what was put in, so replacing "a"
        // with "aa" comes to an end.
        text.remove_prefix(at + what.size());
    }
}

std::string PadLeft(std::string_view text, std::size_t length, char with) {
    const std::size_t now = Length(text);
    // The sizes are unsigned, so a text longer than the wanted length has to be caught before
    // subtracting; it is returned uncut.
    return std::string(now < length ? length - now : 0, with).append(text);
}
} // namespace Engine::Text
