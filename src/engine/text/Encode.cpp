/*
 * Turns bytes into hexadecimal, Base64 or percent-encoded text, and the first two back into bytes.
 * Both directions use the same letter tables, where a letter's position is its value. The readers
 * throw an Error on text they can't read instead of returning a part of it.
 */
#include "engine/Error.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <array>

// Bytes as text: hexadecimal, Base64 and percent-encoding.
namespace Engine::Text {
namespace {
constexpr std::string_view Upper16 = "0123456789ABCDEF", Lower16 = "0123456789abcdef";
constexpr std::string_view Letters64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string HexWith(std::string_view letters, BytesView bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const std::uint8_t byte : bytes) text += {letters[byte >> 4], letters[byte & 15]};
    return text;
}

std::uint8_t HexDigit(char c) {
    // A failed find gives npos, the largest value, so the smaller result is the one that was
    // found. 'b' gives npos and 11.
    const std::size_t value = std::min(Upper16.find(c), Lower16.find(c));
    if (value == Upper16.npos) throw Error("not hexadecimal: '" + std::string(1, c) + "'");
    return static_cast<std::uint8_t>(value);
}
} // namespace

std::string Hex(BytesView bytes) { return HexWith(Upper16, bytes); }

std::string HexLower(BytesView bytes) { return HexWith(Lower16, bytes); }

Bytes FromHex(std::string_view text) {
    if (text.size() % 2) throw Error("hexadecimal text of odd length");
    Bytes bytes;
    bytes.reserve(text.size() / 2);
    for (std::size_t i = 0; i < text.size(); i += 2)
        bytes.push_back(static_cast<std::uint8_t>(HexDigit(text[i]) << 4 | HexDigit(text[i + 1])));
    return bytes;
}

std::string Base64(BytesView bytes) {
    std::string text;
    // Each started group of three bytes takes four letters: 4 bytes give 8.
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t left = bytes.size() - i;
        // The single byte 0x4D becomes 0x4D0000, whose upper six-bit parts are 19 and 16, hence
        // "TQ==".
        const unsigned group = bytes[i] << 16 | (left > 1 ? bytes[i + 1] << 8 : 0) | (left > 2 ? bytes[i + 2] : 0);
        text += {Letters64[group >> 18], Letters64[group >> 12 & 63], left > 1 ? Letters64[group >> 6 & 63] : '=',
                 left > 2 ? Letters64[group & 63] : '='};
    }
    return text;
}

Bytes FromBase64(std::string_view text) {
    // Built on the first call. -1 marks characters outside the alphabet.
    static const auto values = [] {
        std::array<std::int8_t, 256> table;
        table.fill(-1);
        for (std::size_t i = 0; i < 64; ++i)
            table[static_cast<unsigned char>(Letters64[i])] = static_cast<std::int8_t>(i);
        return table;
    }();
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    unsigned group = 0;
    std::size_t digits = 0, padding = 0;
    for (const char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        const std::int8_t value = values[static_cast<unsigned char>(c)];
        // After the first '=' only a second one or white space may follow.
        if (c == '=' ? ++padding > 2 : value < 0 || padding) throw Error("not Base64: '" + std::string(1, c) + "'");
        // The mask is all ones for a letter and zero for '=', so padding shifts in six zero bits.
        group = group << 6 | (value & 63 & -(c != '='));
        if (++digits % 4) continue;
        // The group isn't cleared between rounds: older bits lie above bit 23, and the cast drops
        // them. Each '=' means one byte less.
        for (std::size_t i = 0; i < 3 - padding; ++i) bytes.push_back(static_cast<std::uint8_t>(group >> (16 - 8 * i)));
    }
    // Padding counts as digits, so text that left it out ends here.
    if (digits % 4) throw Error("Base64 text of odd length");
    return bytes;
}

std::string EscapeAddress(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const auto byte = static_cast<std::uint8_t>(c);
        // Clearing bit 0x20 folds lower case into upper. '%' isn't in the list, so text that is
        // already escaped gets escaped again: "%20" becomes "%2520".
        if ((c >= '0' && c <= '9') || ((c & ~0x20) >= 'A' && (c & ~0x20) <= 'Z' && byte < 0x80) ||
            std::string_view("-_.~!*'();:@&=+$,/?#[]").find(c) != std::string_view::npos)
            escaped += c;
        else
            escaped += {'%', Upper16[byte >> 4], Upper16[byte & 15]};
    }
    return escaped;
}
} // namespace Engine::Text
