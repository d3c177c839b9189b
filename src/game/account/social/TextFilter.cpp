/*
 * Looks for listed words in a text by trying each 16-bit unit of its lower-case form as a possible
 * start. The constructor fills a table of word lengths by first unit and a table of the words
 * themselves. FindWords reads both, and Filter and IsValid build on its matches. ToDBC stands
 * apart and needs no tables.
 */
#include "game/account/social/TextFilter.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"

namespace Game {
using namespace Engine;

template <class Reader>
void TextFilter::DescribeMembers(Reader& d) {
    MEMBERS(TextFilter, Filter, IsValid)
    d.Property("Instance", &TextFilter::Instance);
    d.Member(
        "ToDBC", +[](std::string_view input) { return Text::FromUnits(ToDBC(Text::Units(input))); });
}

REGISTER(TextFilter)

TextFilter::TextFilter() { DoTextFilterTb::ToObject(_indexes, _words); }

const TextFilter& TextFilter::Instance() {
    static const TextFilter instance;
    return instance;
}

std::vector<TextFilter::Match> TextFilter::FindWords(std::string_view input) const {
    const std::u16string lower = Text::Units(Text::Lower(input));
    std::vector<Match> matches;
    for (std::size_t start = 0; start < lower.size(); ++start) {
        const std::uint32_t* lengths = _indexes.Find(lower[start]);
        // Bit n stands for length n + 1, and each round clears the lowest set bit: 0b101 gives
        // lengths 1 and 3.
        for (std::uint32_t left = lengths ? *lengths : 0; left != 0; left &= left - 1) {
            const int length = std::countr_zero(left) + 1;
            const std::u16string_view piece = std::u16string_view(lower).substr(start, length);
            if (std::ranges::count(_words[length][lower[start]], piece) > 0) matches.push_back({start, piece.size()});
        }
    }
    return matches;
}

std::string TextFilter::Filter(std::string_view input) const {
    std::u16string text = Text::Units(input);
    // A match gives way to as many stars as it has units, so later positions still hold, even
    // where matches overlap.
    for (const Match& match : FindWords(input)) text.replace(match.start, match.length, match.length, u'*');
    return Text::FromUnits(text);
}

bool TextFilter::IsValid(std::string_view input) const { return FindWords(input).empty(); }

std::u16string TextFilter::ToDBC(std::u16string input) {
    constexpr char16_t FullWidthOffset = u'\uFF01' - u'!';
    for (char16_t& c : input) {
        if (c == u'\u3000') c = u' ';
        // The offset is 0xFEE0, so U+FF21 becomes U+0041, 'A'. The wide space lies outside this
        // range and is handled above.
        if (c >= u'\uFF01' && c <= u'\uFF5E') c -= FullWidthOffset;
    }
    return input;
}
} // namespace Game
