#include "engine/ui/TextLayout.h"
#include "engine/math/Color32.h"
#include "engine/reflect/Register.h"
#include "engine/render/Font.h"
#include "engine/text/Text.h"
#include <cmath>

namespace Engine {
REGISTER(TextLink)

namespace {
std::optional<Color> ReadColor(std::string_view name) {
    static constexpr std::pair<std::string_view, Color32> Names[] = {
        {"red", {255, 0, 0}},        {"green", {0, 128, 0}},         {"blue", {0, 0, 255}},
        {"white", {255, 255, 255}},  {"black", {0, 0, 0}},           {"yellow", {255, 255, 0}},
        {"cyan", {0, 255, 255}},     {"magenta", {255, 0, 255}},     {"grey", {128, 128, 128}},
        {"silver", {192, 192, 192}}, {"orange", {255, 165, 0}},      {"purple", {128, 0, 128}},
        {"brown", {165, 42, 42}},    {"lightblue", {173, 216, 230}}, {"lime", {0, 255, 0}},
        {"maroon", {128, 0, 0}},     {"navy", {0, 0, 128}},          {"olive", {128, 128, 0}},
        {"teal", {0, 128, 128}}};
    for (auto& [known, color] : Names)
        if (Text::EqualInAnyCase(known, name)) return color;
    if (!name.starts_with('#') || (name.size() != 7 && name.size() != 9)) return {};
    std::uint32_t number = 0;
    for (char c : name.substr(1)) {
        int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
        if (digit < 0) return {};
        number = number << 4 | static_cast<std::uint32_t>(digit);
    }
    if (name.size() == 7) number = number << 8 | 255;
    auto part = [&](int shift) { return static_cast<std::uint8_t>(number >> shift); };
    return Color32(part(24), part(16), part(8), part(0));
}

std::string_view Unquoted(std::string_view value) {
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
        return value.substr(1, value.size() - 2);
    return value;
}

// The value of one setting within a mark: "href=shop class=URL".
std::string SettingOf(std::string_view mark, std::string_view name) {
    for (std::string_view piece : Text::Pieces(mark, " ", Text::Empty::Drop))
        if (piece.size() > name.size() && piece.starts_with(name) && piece[name.size()] == '=')
            return std::string(Unquoted(piece.substr(name.size() + 1)));
    return {};
}

// The formats that are open at a place of the text.
struct Formats {
    std::vector<std::optional<Color>> colors;
    std::vector<int> sizes, links;
    int bold = 0, italic = 0;

    template <class T>
    static bool Close(std::vector<T>& open) {
        if (open.empty()) return false;
        open.pop_back();
        return true;
    }
};
} // namespace

TextLayout::TextLayout(const TextSettings& settings, std::string_view text, Vec2 box) {
    ReadMarks(settings, text);
    BreakLines(settings, box, Text::Length(text));
}

void TextLayout::ReadMarks(const TextSettings& settings, std::string_view text) {
    Formats open;
    std::size_t at = 0;
    bool isBold = settings.style == TextStyle::Bold || settings.style == TextStyle::BoldItalic;
    bool isItalic = settings.style == TextStyle::Italic || settings.style == TextStyle::BoldItalic;
    auto add = [&](char32_t code) -> Letter& {
        Letter letter{.code = code, .size = open.sizes.empty() ? settings.size : open.sizes.back()};
        if (!open.colors.empty()) letter.color = open.colors.back();
        letter.isBold = isBold || open.bold > 0;
        letter.isItalic = isItalic || open.italic > 0;
        letter.link = open.links.empty() ? -1 : open.links.back();
        return letters.emplace_back(letter);
    };
    // Returns whether it is a mark. One that closes nothing is text.
    auto take = [&](std::string_view mark) {
        if (mark == "b") return ++open.bold, true;
        if (mark == "i") return ++open.italic, true;
        if (mark == "/b") return open.bold > 0 && open.bold-- > 0;
        if (mark == "/i") return open.italic > 0 && open.italic-- > 0;
        if (mark == "/color") return Formats::Close(open.colors);
        if (mark == "/size") return Formats::Close(open.sizes);
        if (mark == "/a") return Formats::Close(open.links);
        if (mark.starts_with("color=")) {
            auto color = ReadColor(Unquoted(mark.substr(6)));
            if (color) open.colors.push_back(color);
            return color.has_value();
        }
        if (mark.starts_with("size=")) {
            auto size = Text::Try<int>(Unquoted(mark.substr(5)));
            if (size) open.sizes.push_back(Clamp(*size, 1, 500));
            return size.has_value();
        }
        if (mark == "a" || mark.starts_with("a ")) {
            open.links.push_back(static_cast<int>(links.size()));
            links.push_back({SettingOf(mark, "href"), SettingOf(mark, "class")});
            return true;
        }
        if (mark.starts_with("img ")) {
            Letter& letter = add(0);
            letter.image = static_cast<int>(images.size());
            images.push_back(SettingOf(mark, "class"));
            if (auto size = Text::Try<int>(SettingOf(mark, "size"))) letter.size = Clamp(*size, 1, 500);
            return true;
        }
        return false;
    };
    while (!text.empty()) {
        if (settings.takesMarks && text.front() == '<') {
            auto close = text.find('>');
            std::size_t before = letters.size();
            if (close != std::string_view::npos && take(text.substr(1, close - 1))) {
                at += Text::Length(text.substr(0, close + 1));
                text.remove_prefix(close + 1);
                if (letters.size() > before) letters.back().end = at;
                continue;
            }
        }
        char32_t code = Text::TakeCharacter(text);
        at += code > 0xFFFF ? 2 : 1;
        add(code).end = at;
    }
}

void TextLayout::BreakLines(const TextSettings& settings, Vec2 box, std::size_t length) {
    Font& font = *settings.font;
    auto heightOf = [&](int letterSize) { return static_cast<float>(font.LineHeight(letterSize)); };
    for (Letter& letter : letters)
        letter.advance = letter.image >= 0 ? static_cast<float>(letter.size)
                         : letter.code == '\n' || letter.code == '\r'
                             ? 0
                             : static_cast<float>(font.GlyphOf(letter.code, letter.size).advance);
    // A line may break after a blank and beside every letter of the scripts that have no blanks.
    auto mayBreakAfter = [&](std::size_t i) {
        char32_t code = letters[i].code, next = i + 1 < letters.size() ? letters[i + 1].code : U'\n';
        return code == ' ' || code == '-' || code == 0 || code >= 0x2E80 || next >= 0x2E80;
    };

    struct Line {
        std::size_t begin, end;
        float width, height;
        int ascentSize;
    };

    std::vector<Line> all;
    std::size_t begin = 0;
    for (bool hasMore = true; hasMore;) {
        std::size_t end = begin, next = 0; // `next` is after the last place where the line may break
        float width = 0;
        bool isOver = false;
        for (; end < letters.size() && !isOver; ++end) {
            if (letters[end].code == '\n') break;
            width += letters[end].advance;
            bool isBlank = letters[end].code == ' ';
            if (settings.breaksLines && !isBlank && width > box.x + 0.01f && end > begin) {
                isOver = true;
                break;
            }
            if (mayBreakAfter(end)) next = end + 1;
        }
        if (isOver && next > begin) end = next;
        Line line{begin, end, 0, heightOf(settings.size), settings.size};
        std::size_t visible = end; // blanks at the end of a line don't count
        if (isOver)
            while (visible > begin && letters[visible - 1].code == ' ') --visible;
        for (std::size_t i = begin; i < end; ++i) {
            if (i < visible) line.width += letters[i].advance;
            if (letters[i].size > line.ascentSize) line.ascentSize = letters[i].size;
        }
        line.height = heightOf(line.ascentSize) * settings.lineSpacing;
        all.push_back(line);
        bool hasBreak = end < letters.size() && letters[end].code == '\n'; // another line follows, be it an empty one
        begin = end + (hasBreak ? 1 : 0);
        hasMore = hasBreak || begin < letters.size();
    }

    lines = static_cast<int>(all.size());
    for (const Line& line : all) size = {std::max(size.x, line.width), size.y + line.height};
    std::size_t fitting = all.size();
    if (settings.cutsAtBottom) {
        float height = size.y;
        while (fitting > 0 && height > box.y + 0.01f) height -= all[--fitting].height;
    }
    float shownHeight = 0;
    for (std::size_t i = 0; i < fitting; ++i) shownHeight += all[i].height;
    Vec2 share = AlignmentShare(settings.alignment);
    float top = std::isfinite(box.y) ? -(box.y - shownHeight) * share.y : 0;
    for (std::size_t i = 0; i < fitting; ++i) {
        const Line& line = all[i];
        float x = std::isfinite(box.x) ? (box.x - line.width) * share.x : 0;
        float base = top - static_cast<float>(font.Ascent(line.ascentSize));
        for (std::size_t k = line.begin; k < line.end; ++k) {
            letters[k].x = x, letters[k].y = base, letters[k].isShown = true;
            x += letters[k].advance;
        }
        top -= line.height;
    }
    shown = static_cast<int>(length);
    if (fitting < all.size()) {
        std::size_t first = all[fitting].begin;
        shown = first == 0 ? 0 : static_cast<int>(letters[first - 1].end);
    }
}
} // namespace Engine
