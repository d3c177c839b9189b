/*
 * Edits UTF-8 text in place at a byte offset that stays on the border of a character. Type cuts
 * its input into runs of characters, which go to Insert, and single keys, which go to Press. Both
 * change the text through Erase and MoveTo, and every MoveTo ends the selection of all. The text
 * is handed in with each call, so Type first checks that the place still suits it.
 */
#include "engine/ui/TextCursor.h"
#include "engine/device/Device.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
// Returns true between two characters and at the ends.
static bool IsBetweenCharacters(std::string_view text, std::size_t place) {
    // In UTF-8 the bytes 10xxxxxx continue a character: of C3 A9, place 1 lies inside it. The size
    // is tested first, so the end is never read.
    return place >= text.size() || (text[place] & 0xC0) != 0x80;
}

std::size_t PlaceBefore(std::string_view text, std::size_t place) {
    if (place > 0) --place;
    while (place > 0 && !IsBetweenCharacters(text, place)) --place;
    return place;
}

std::size_t PlaceAfter(std::string_view text, std::size_t place) {
    if (place < text.size()) ++place;
    while (!IsBetweenCharacters(text, place)) ++place;
    return place;
}

// A click on a character's left half means the place before it. With two letters 10 wide, x = 14
// passes the first middle (5) but not the second (15), so the place is 1.
std::size_t PlaceAt(float x, std::string_view line, const std::function<int(const std::string&)>& widthOf) {
    std::size_t place = 0;
    for (float left = 0; place < line.size();) {
        const std::size_t next = PlaceAfter(line, place);
        const auto width = static_cast<float>(widthOf(std::string(line.substr(place, next - place))));
        if (x < left + width / 2) break;
        left += width;
        place = next;
    }
    return place;
}

void TextCursor::MoveTo(const std::string& text, std::size_t newPlace) {
    place = std::min(newPlace, text.size());
    if (!IsBetweenCharacters(text, place)) place = PlaceBefore(text, place);
    isAllSelected = false;
}

bool TextCursor::Type(std::string& text, std::string_view typed, int maxCharacters) {
    using namespace EditKey;
    static constexpr char Keys[] = {SelectAll, Copy, Backspace, Enter, Left, Right, Home, End, Delete};

    if (place > text.size() || !IsBetweenCharacters(text, place)) MoveTo(text, place);
    while (!typed.empty()) {
        // The size is passed since Keys has no closing zero. "ab\bc" typed into an empty text
        // inserts "ab", erases the b and inserts "c", which leaves "ac".
        const std::size_t characters = std::min(typed.find_first_of({Keys, sizeof Keys}), typed.size());
        if (characters > 0) {
            Insert(text, typed.substr(0, characters), maxCharacters);
            typed.remove_prefix(characters);
            continue;
        }
        if (typed.front() == Enter) return true;
        Press(typed.front(), text);
        typed.remove_prefix(1);
    }
    return false;
}

void TextCursor::Press(char key, std::string& text) {
    switch (key) {
    case EditKey::SelectAll:
        MoveTo(text, text.size());
        // This must follow MoveTo, which clears the flag.
        isAllSelected = !text.empty();
        break;
    case EditKey::Copy:
        Device::SetClipboard(text);
        break;
    case EditKey::Backspace:
        Erase(text, PlaceBefore(text, place), place);
        break;
    case EditKey::Delete:
        Erase(text, place, PlaceAfter(text, place));
        break;
    case EditKey::Left:
        MoveTo(text, isAllSelected ? 0 : PlaceBefore(text, place));
        break;
    case EditKey::Right:
        MoveTo(text, PlaceAfter(text, place));
        break;
    case EditKey::Home:
        MoveTo(text, 0);
        break;
    case EditKey::End:
        MoveTo(text, text.size());
        break;
    }
}

void TextCursor::Insert(std::string& text, std::string_view characters, int maxCharacters) {
    // Erasing first frees room under the limit.
    if (isAllSelected) Erase(text, 0, text.size());

    std::string added = Text::FromBytes(characters);
    if (maxCharacters > 0) {
        // The subtraction is unsigned, so the length is capped: a limit of 5 and a length of 7
        // leave 0.
        const std::size_t room = static_cast<std::size_t>(maxCharacters) -
                                 std::min(Text::Length(text), static_cast<std::size_t>(maxCharacters));
        added = Text::Cut(added, 0, room);
    }
    text.insert(place, added);
    place += added.size();
}

void TextCursor::Erase(std::string& text, std::size_t begin, std::size_t end) {
    if (isAllSelected) {
        begin = 0;
        end = text.size();
    }
    text.erase(begin, end - begin);
    MoveTo(text, begin);
}
} // namespace Engine
