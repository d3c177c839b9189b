#pragma once
#include "engine/math/Color.h"
#include "engine/ui/Layout.h"
#include <string>
#include <vector>

namespace Engine {
class Font;

DEFINE_ENUM(TextStyle, int, Normal, Bold, Italic, BoldItalic)

struct TextSettings {
    Font* font = nullptr;
    int size = 14;
    TextStyle style = TextStyle::Normal;
    Engine::Alignment alignment = Engine::Alignment::TopLeft;
    float lineSpacing = 1; // times the font's own line height
    bool takesMarks = true;
    bool breaksLines = true;  // else they run on beyond the right edge
    bool cutsAtBottom = true; // lines that don't fit whole are left out
};

struct TextLink {
    std::string name, className;
    DESCRIBE(TextLink, (), name, className)
};

// A string as it stands in a box: formatted, broken into lines, aligned. Marks in it are
//     <color=red> <color=#ff8800> <color=#ff880080>   <size=20>   <b>   <i>   each up to </color>, </size> …
//     <a href=NAME class=CLASS>…</a>                   a link; either part may be missing
//     <img class=CLASS size=20>                        an inline image; <quad …> is the same
// Anything else in angle brackets is text.
struct TextLayout {
    struct Letter {
        char32_t code = 0; // 0 for an image
        int size = 0;
        std::optional<Color> color; // instead of the text's own
        bool isBold = false, isItalic = false;
        int link = -1, image = -1;       // index in the lists below
        std::size_t end = 0;             // the place after it in the source, in characters (16-bit units)
        float advance = 0, x = 0, y = 0; // the start on the base line, from the box's upper left corner; y is negative
        bool isShown = false;
    };

    std::vector<Letter> letters;
    std::vector<TextLink> links;
    std::vector<std::string> images; // class names
    Vec2 size;                       // of all lines, whether they fit or not
    int lines = 0;
    int shown = 0; // how many characters of the source, marks included, until the first one that doesn't fit

    // A width or height of infinity is legal.
    TextLayout(const TextSettings& settings, std::string_view text, Vec2 box);
};
} // namespace Engine
