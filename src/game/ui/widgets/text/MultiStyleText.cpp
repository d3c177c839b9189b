/*
 * Lays out a text whose segments, split at "|", each name a style and carry their own words. A
 * segment is cut into pieces that fit the width, each a copy of the style's text object. `x` is
 * where the next piece goes in the last of `lines`, and both start over at each layout. A line's
 * height is known only when its pieces exist, so the vertical placing comes last.
 */
#include "game/ui/widgets/text/MultiStyleText.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"

REGISTER(Game::MultiStyleText)

using namespace Engine;

namespace Game {
constexpr float GapBetweenStyles = 2;

void MultiStyleText::SetText(const std::string& value) {
    // An equal text is not laid out again, so a change of width or styles needs a call to
    // RefreshLayout.
    if (Content == value) return;
    Content = value;
    RefreshLayout();
}

void MultiStyleText::RefreshLayout() {
    for (const auto& line : lines)
        for (const TextPtr& piece : line)
            if (piece) Scene::Destroy(piece->Object());
    lines.assign(1, {});
    x = 0;

    TextPtr lastStyle;
    for (const std::string_view segment : Engine::Text::Pieces(Content, "|")) {
        const TextPtr style = StyleOf(segment);
        if (!style) continue;
        // The first style differs from the initial null too, so the first line begins at 2.
        if (std::exchange(lastStyle, style) != style) x += GapBetweenStyles;
        HandleString(segment.substr(segment.find(':') + 1), style);
    }
    AlignLines();
}

// Returns null for a segment that names none of the styles.
Ref<UiText> MultiStyleText::StyleOf(std::string_view segment) const {
    const std::size_t colon = segment.find(':');
    if (colon == std::string_view::npos || colon == 0) return nullptr;

    std::string_view head = segment.substr(0, colon);
    // The character before the number is dropped, whatever it is: "a2:Hi" gives Styles[1], while
    // "a:Hi" has no number and counts as 0, which is no style.
    Engine::Text::TakeCharacter(head);
    const int number = Engine::Text::Try<int>(head).value_or(0);
    return number >= 1 && number <= std::ssize(Styles) ? Styles[number - 1] : nullptr;
}

void MultiStyleText::HandleString(std::string_view txt, const TextPtr& style) {
    while (!txt.empty()) {
        const std::size_t length = FittingLength(txt, *style);
        if (length > 0) AddPiece(std::string(txt.substr(0, length)), style);
        txt.remove_prefix(length);
        if (txt.empty()) return;

        // On the new, empty line FittingLength returns at least one character, so the loop ends.
        lines.emplace_back();
        x = 0;
    }
}

// In bytes. An empty line takes a character however narrow it is.
std::size_t MultiStyleText::FittingLength(std::string_view txt, const UiText& style) const {
    const float room = Rect().Width() - x;
    if (style.WantedWidth(std::string(txt)) <= room) return txt.size();

    std::size_t fitting = 0;
    for (std::string_view rest = txt; !rest.empty();) {
        Engine::Text::TakeCharacter(rest);
        const std::size_t length = txt.size() - rest.size();
        const bool isForced = fitting == 0 && lines.back().empty();
        if (!isForced && style.WantedWidth(std::string(txt.substr(0, length))) > room) break;
        fitting = length;
    }
    return fitting;
}

void MultiStyleText::AddPiece(const std::string& txt, const TextPtr& style) {
    const TextPtr piece = Scene::Copy(style, {.parent = Object()});
    piece->SetText(txt);
    piece->Rect().SetWidth(piece->WantedWidth());
    piece->Rect().SetHeight(piece->WantedHeight());
    piece->Object()->SetActive(true);
    piece->Rect().SetAnchoredPosition({x, 0});

    lines.back().push_back(piece);
    x += piece->Rect().Width();
}

// The pieces of a line share their lower edge.
void MultiStyleText::AlignLines() const {
    float y = 0;
    for (const auto& line : lines) {
        float height = 0;
        for (const TextPtr& piece : line) height = std::max(height, piece->Rect().Height());

        for (const TextPtr& piece : line) {
            UiRect& rect = piece->Rect();
            // With heights 20 and 30 in the first line, the smaller piece goes to -10 and the
            // taller to 0; the next line starts at -30.
            rect.SetAnchoredPosition({rect.AnchoredPosition().x, y - (height - rect.Height())});
        }
        y -= height;
    }
}
} // namespace Game
