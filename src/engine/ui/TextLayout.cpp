/*
 * Turns a string with marks into letters that have a format and a place in a box. The constructor
 * runs the passes in a fixed order: MarkReader makes the letters, AdvanceOf measures them,
 * LineBreaker groups them into lines, CountFitting drops lines from the bottom, and Place sets the
 * positions. All passes share the one list of letters, and a Line holds only indices into it, so
 * no letter may be added or removed once lines exist.
 */
#include "engine/ui/TextLayout.h"
#include "engine/math/Color32.h"
#include "engine/reflect/Register.h"
#include "engine/render/Font.h"
#include "engine/text/Text.h"
#include <charconv>
#include <cmath>
#include <limits>
#include <span>

namespace Engine {
REGISTER(TextLink)

namespace {
// Takes a known name in any case, or # with 6 or 8 hexadecimal digits. For anything else it
// returns nothing, and the mark then stays visible as text.
std::optional<Color> ReadColor(std::string_view name) {
    static constexpr std::pair<std::string_view, Color32> Names[] = {
        {"red", {255, 0, 0}},        {"green", {0, 128, 0}},         {"blue", {0, 0, 255}},
        {"white", {255, 255, 255}},  {"black", {0, 0, 0}},           {"yellow", {255, 255, 0}},
        {"cyan", {0, 255, 255}},     {"magenta", {255, 0, 255}},     {"grey", {128, 128, 128}},
        {"silver", {192, 192, 192}}, {"orange", {255, 165, 0}},      {"purple", {128, 0, 128}},
        {"brown", {165, 42, 42}},    {"lightblue", {173, 216, 230}}, {"lime", {0, 255, 0}},
        {"maroon", {128, 0, 0}},     {"navy", {0, 0, 128}},          {"olive", {128, 128, 0}},
        {"teal", {0, 128, 128}}};
    for (const auto& [known, color] : Names)
        if (Text::EqualInAnyCase(known, name)) return color;

    const bool hasAlpha = name.size() == 9;
    if (!name.starts_with('#') || (name.size() != 7 && !hasAlpha)) return {};
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(name.data() + 1, name.data() + name.size(), number, /*base=*/16);
    // The parser stops at the first bad character without an error, so "#ff88zz" is refused only
    // because its end isn't reached.
    if (error != std::errc() || end != name.data() + name.size()) return {};

    // Without alpha the number moves up a byte and becomes opaque: ff8800 turns into ff8800ff, so
    // the shifts below suit both forms.
    if (!hasAlpha) number = number << 8 | 255;
    const auto part = [&](int shift) { return static_cast<std::uint8_t>(number >> shift); };
    return Color32(part(24), part(16), part(8), part(0));
}

std::string_view Unquoted(std::string_view value) {
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
        return value.substr(1, value.size() - 2);
    return value;
}

// The value of one setting within a mark: "href=shop class=URL".
std::string SettingOf(std::string_view mark, std::string_view name) {
    // The equals sign must follow the name directly, so "class" doesn't match "classes=x". The
    // first match wins.
    for (std::string_view piece : Text::Pieces(mark, " ", Text::Empty::Drop))
        if (piece.size() > name.size() && piece.starts_with(name) && piece[name.size()] == '=')
            return std::string(Unquoted(piece.substr(name.size() + 1)));
    return {};
}

constexpr int MaxLetterSize = 500;

// Reads a text into letters. A mark changes what follows, up to the mark that closes it.
class MarkReader {
  public:
    MarkReader(const TextSettings& text, TextLayout& layout)
        : settings(text), result(layout), isBold(text.style == TextStyle::Bold || text.style == TextStyle::BoldItalic),
          isItalic(text.style == TextStyle::Italic || text.style == TextStyle::BoldItalic) {}

    // Walks the source once. In "<b>hi" the mark moves place to 3, so h ends at 4 and i at 5:
    // `end` counts marks although they make no letters.
    void Read(std::string_view text) {
        std::size_t place = 0; // in the source, in characters
        while (!text.empty()) {
            const std::size_t lettersBefore = result.letters.size();
            const std::string_view mark = settings.takesMarks ? MarkAtStart(text) : std::string_view();
            // Take reads the first character, so an empty mark must not reach it. If Take refuses,
            // only the "<" is consumed below, and reading goes on right behind it.
            if (!mark.empty() && Take(mark)) {
                const std::size_t bytes = mark.size() + 2; // with its brackets
                place += Text::Length(text.substr(0, bytes));
                text.remove_prefix(bytes);
                // An image is the one mark that adds a letter. Its end can be set only now that
                // the whole mark is counted.
                const bool isImage = result.letters.size() > lettersBefore;
                if (isImage) result.letters.back().end = place;
                continue;
            }

            const char32_t code = Text::TakeCharacter(text);
            // Places count 16-bit units, and a code above 0xFFFF takes two of them in UTF-16.
            place += code > 0xFFFF ? 2 : 1;
            Add(code).end = place;
        }
    }

  private:
    // Returns what the brackets hold; empty if the text doesn't begin with a pair of them.
    static std::string_view MarkAtStart(std::string_view text) {
        const std::size_t close = text.front() == '<' ? text.find('>') : text.npos;
        return close == text.npos ? std::string_view() : text.substr(1, close - 1);
    }

    // The innermost open mark of each kind decides. The returned reference holds only until the
    // next letter is added, since the list may then move.
    TextLayout::Letter& Add(char32_t code) {
        TextLayout::Letter letter{.code = code, .size = sizes.empty() ? settings.size : sizes.back()};
        if (!colors.empty()) letter.color = colors.back();
        letter.isBold = isBold || bold > 0;
        letter.isItalic = isItalic || italic > 0;
        letter.link = links.empty() ? -1 : links.back();
        return result.letters.emplace_back(letter);
    }

    // Returns false if it is no mark, or closes nothing, and therefore is text.
    bool Take(std::string_view mark) { return mark.front() == '/' ? Close(mark.substr(1)) : Open(mark); }

    // A color or size that can't be read returns false and opens nothing, so its closing mark
    // doesn't close it either.
    bool Open(std::string_view mark) {
        if (mark == "b")
            ++bold;
        else if (mark == "i")
            ++italic;
        else if (mark.starts_with("color="))
            return OpenWith(colors, ReadColor(Unquoted(mark.substr(6))));
        else if (mark.starts_with("size="))
            return OpenWith(sizes, ReadSize(Unquoted(mark.substr(5))));
        else if (mark == "a" || mark.starts_with("a "))
            OpenLink(mark);
        else if (mark.starts_with("img ") || mark.starts_with("quad "))
            AddImage(mark);
        else
            return false;
        return true;
    }

    // Each kind is closed on its own, so marks may overlap: in "<b><i>x</b>y</i>" the y is still
    // italic but no longer bold.
    bool Close(std::string_view name) {
        if (name == "b") return CloseOne(bold);
        if (name == "i") return CloseOne(italic);
        if (name == "color") return CloseOne(colors);
        if (name == "size") return CloseOne(sizes);
        return name == "a" && CloseOne(links);
    }

    template <class T>
    static bool OpenWith(std::vector<T>& open, const std::optional<T>& value) {
        if (value) open.push_back(*value);
        return value.has_value();
    }

    static bool CloseOne(int& open) {
        if (open == 0) return false;
        --open;
        return true;
    }

    template <class T>
    static bool CloseOne(std::vector<T>& open) {
        if (open.empty()) return false;
        open.pop_back();
        return true;
    }

    static std::optional<int> ReadSize(std::string_view text) {
        const auto size = Text::Try<int>(text);
        // A readable number is forced into the range: 0 becomes 1 and 900 becomes 500.
        return size ? std::optional(Clamp(*size, 1, MaxLetterSize)) : std::nullopt;
    }

    void OpenLink(std::string_view mark) {
        // The index is taken before the link is added, so it is the new link's own. The link stays
        // in the result after its mark closes; only the open list shrinks.
        links.push_back(static_cast<int>(result.links.size()));
        result.links.push_back({SettingOf(mark, "href"), SettingOf(mark, "class")});
    }

    void AddImage(std::string_view mark) {
        TextLayout::Letter& letter = Add(0);
        letter.image = static_cast<int>(result.images.size());
        result.images.push_back(SettingOf(mark, "class"));
        // Without a readable size of its own, the image keeps the one that Add took from the text
        // around it.
        letter.size = ReadSize(SettingOf(mark, "size")).value_or(letter.size);
    }

    const TextSettings& settings;
    TextLayout& result;
    const bool isBold;
    const bool isItalic;

    // The marks that are open.
    std::vector<Color> colors;
    std::vector<int> sizes;
    std::vector<int> links;
    // Counted, so that two nested <b> need two closing marks.
    int bold = 0;
    int italic = 0;
};

// Lets a line that fits exactly stay despite rounding in the sums.
constexpr float Tolerance = 0.01f; // of widths and heights

// A line of letters, up to but not including `end`.
struct Line {
    std::size_t begin;
    std::size_t end;
    float width;
    float height;
    int ascentSize; // the size of its largest letter
};

bool IsBlank(char32_t code) { return code == ' ' || code == '\t'; }

// Breaks letters into lines. Their advances are known.
class LineBreaker {
  public:
    // An infinite width is never exceeded, so without line breaking only line feeds end a line.
    LineBreaker(const TextSettings& text, const std::vector<TextLayout::Letter>& all, float boxWidth)
        : settings(text), letters(all),
          maxWidth(text.breaksLines ? boxWidth + Tolerance : std::numeric_limits<float>::infinity()) {}

    std::vector<Line> Lines() const {
        std::vector<Line> lines;
        std::size_t begin = 0;
        bool hasMore = true;
        while (hasMore) {
            const Line& line = lines.emplace_back(LineFrom(begin));
            // After a line feed comes another line, be it an empty one.
            const bool hasLineFeed = line.end < letters.size() && letters[line.end].code == '\n';
            begin = line.end + (hasLineFeed ? 1 : 0);
            hasMore = hasLineFeed || begin < letters.size();
        }
        return lines;
    }

  private:
    // A line may break after a blank, and beside every letter of the scripts that have no blanks.
    bool MayBreakAfter(std::size_t i) const {
        constexpr char32_t FirstWithoutBlanks = 0x2E80;
        const char32_t code = letters[i].code;
        // The end of the text counts as a line feed, so the last letter has a neighbor to look at.
        const char32_t next = i + 1 < letters.size() ? letters[i + 1].code : U'\n';
        return IsBlank(code) || code == '-' || code == 0 || code >= FirstWithoutBlanks || next >= FirstWithoutBlanks;
    }

    // With a width of 30 and letters 10 wide, "ab cd" overflows at c (40) and goes back to the
    // last break, behind the blank. "abcd" has no break and is cut before the d.
    Line LineFrom(std::size_t begin) const {
        float width = 0;
        std::size_t lastBreak = begin; // behind the last letter after which the line may break
        std::size_t i = begin;
        for (; i < letters.size() && letters[i].code != '\n'; ++i) {
            width += letters[i].advance;
            // Blanks may hang over the edge. A letter wider than the box still gets a line of its
            // own; without `i > begin` that line would be empty and Lines would never advance.
            const bool isFull = !IsBlank(letters[i].code) && width > maxWidth && i > begin;
            if (isFull) return Measured(begin, lastBreak > begin ? lastBreak : i, /*isFull=*/true);
            if (MayBreakAfter(i)) lastBreak = i + 1;
        }
        return Measured(begin, i, /*isFull=*/false);
    }

    // Blanks at the end of a full line have no width.
    Line Measured(std::size_t begin, std::size_t end, bool isFull) const {
        // Only the width leaves these blanks out. They stay within `end`, so the next line doesn't
        // start with them.
        std::size_t visibleEnd = end;
        while (isFull && visibleEnd > begin && IsBlank(letters[visibleEnd - 1].code)) --visibleEnd;

        // Starting from the text's own size gives an empty line its height and keeps small letters
        // from lowering a line.
        Line line{.begin = begin, .end = end, .ascentSize = settings.size};
        for (std::size_t i = begin; i < visibleEnd; ++i) line.width += letters[i].advance;
        for (std::size_t i = begin; i < end; ++i) line.ascentSize = std::max(line.ascentSize, letters[i].size);
        line.height = static_cast<float>(settings.font->LineHeight(line.ascentSize)) * settings.lineSpacing;
        return line;
    }

    const TextSettings& settings;
    const std::vector<TextLayout::Letter>& letters;
    const float maxWidth;
};

float AdvanceOf(const TextLayout::Letter& letter, Font& font) {
    // An image has no glyph and is as wide as its size.
    if (letter.image >= 0) return static_cast<float>(letter.size);
    if (letter.code == '\n' || letter.code == '\r') return 0;
    return static_cast<float>(font.GlyphOf(letter.code, letter.size).advance);
}

// Returns how many lines fit into the box, from the first one on.
std::size_t CountFitting(const std::vector<Line>& lines, float height, float boxHeight) {
    // Lines leave from the bottom. Three lines of 20 in a box of 45 go from 60 to 40, so two fit.
    // If even the first is too high, the result is 0.
    std::size_t count = lines.size();
    while (count > 0 && height > boxHeight + Tolerance) height -= lines[--count].height;
    return count;
}

// Gives the letters of lines their places in the box.
void Place(std::span<const Line> lines, const TextSettings& settings, Vec2 box,
           std::vector<TextLayout::Letter>& letters) {
    // Only the lines passed in count, so hidden ones don't shift the alignment.
    float height = 0;
    for (const Line& line : lines) height += line.height;

    const Vec2 share = AlignmentShare(settings.alignment);
    // The share is the part of the free space that goes before the text: 100 high with 40 of text
    // and a share of 0.5 starts at -30. An infinite box has no such space, and infinity times a
    // share of 0 would not be a number.
    float top = std::isfinite(box.y) ? -(box.y - height) * share.y : 0;
    for (const Line& line : lines) {
        float x = std::isfinite(box.x) ? (box.x - line.width) * share.x : 0;
        for (std::size_t i = line.begin; i < line.end; ++i) {
            letters[i].x = x;
            // All letters of a line stand on one base line, set by its largest size.
            letters[i].y = top - static_cast<float>(settings.font->Ascent(line.ascentSize));
            letters[i].isShown = true;
            x += letters[i].advance;
        }
        top -= line.height;
    }
}
} // namespace

TextLayout::TextLayout(const TextSettings& settings, std::string_view text, Vec2 box) {
    MarkReader(settings, *this).Read(text);
    // The font must not be null from here on. Advances must be set before LineBreaker adds them
    // up.
    for (Letter& letter : letters) letter.advance = AdvanceOf(letter, *settings.font);

    const std::vector<Line> all = LineBreaker(settings, letters, box.x).Lines();
    lines = static_cast<int>(all.size());
    for (const Line& line : all) size = {std::max(size.x, line.width), size.y + line.height};

    const std::size_t fitting = settings.cutsAtBottom ? CountFitting(all, size.y, box.y) : all.size();
    Place(std::span(all).first(fitting), settings, box, letters);

    // When lines are cut, the count ends behind the last letter before the first hidden line. For
    // "ab\n<b>cd" with one line shown it is 3, so the rest starts with its mark. If no line fits,
    // it stays 0.
    if (fitting == all.size())
        shown = static_cast<int>(Text::Length(text));
    else if (const std::size_t firstHidden = all[fitting].begin; firstHidden > 0)
        shown = static_cast<int>(letters[firstHidden - 1].end);
}
} // namespace Engine
