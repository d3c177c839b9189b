/*
 * Lays the text out after a change and puts a line break one character ahead of closing
 * punctuation that would start a wrapped line. The result replaces the text itself, so the breaks
 * become part of it.
 */
#include "game/ui/widgets/text/TextLR.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"

using namespace Engine;

REGISTER(Game::TextLR)

namespace Game {
static bool IsClosing(char32_t letter) {
    constexpr std::u32string_view closing = U",.!?:;)]}%，。！？：；、）】》」』”’…～ー";
    return closing.find(letter) != std::u32string_view::npos;
}

void TextLR::Changed() {
    UiText::Changed();
    if (!processOpen || !BreaksLines() || isRuling || Object()->IsPrefab()) return;
    // SetText can lead back into Changed; the flag stops that inner call from ruling the text
    // again.
    isRuling = true;
    SetText(Ruled());
    isRuling = false;
}

std::string TextLR::Ruled() const {
    std::string text = Text();
    // Each break may move the next ones, so they are found one by one.
    for (std::size_t from = 0;;) {
        const auto letters = LayOut(text, Rect().PresentSize()).letters;
        const auto startsLine = [&](std::size_t i) {
            return letters[i].y != letters[i - 1].y && letters[i - 1].code != U'\n';
        };
        // Starts at 2 because the break goes after the letter two places back. If "abc," wraps
        // before the comma, found is 3 and the text becomes "ab\nc,"; the search goes on from 5,
        // past the comma.
        std::size_t found = std::max<std::size_t>(from, 2);
        while (found < letters.size() && !(startsLine(found) && IsClosing(letters[found].code))) ++found;
        if (found >= letters.size()) return text;
        const std::size_t at = letters[found - 2].end; // before the character that moves down, too
        text = Engine::Text::Cut(text, 0, at) + "\n" + Engine::Text::Cut(text, at);
        from = found + 2;
    }
}
} // namespace Game
