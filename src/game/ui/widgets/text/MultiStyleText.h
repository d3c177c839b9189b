#pragma once
#include "engine/ui/UiText.h"

namespace Game {
// A text of pieces in several styles, which wraps at the width of its rectangle. Its content is segments between "|",
// each of a marker character, the number of a style, ":" and the words: "s1:You got |s2:5 coins".
class MultiStyleText : public Engine::UiPart {
  public:
    std::vector<Engine::Ref<Engine::UiText>> Styles; // inactive templates, numbered from 1

    const std::string& Text() const { return Content; }

    void SetText(const std::string& value);
    void RefreshLayout();

    void Created() override { RefreshLayout(); }

  private:
    using TextPtr = Engine::Ref<Engine::UiText>;

    TextPtr StyleOf(std::string_view segment) const;
    // Places a piece, and what doesn't fit on the next lines.
    void HandleString(std::string_view txt, const TextPtr& style);
    std::size_t FittingLength(std::string_view txt, const Engine::UiText& style) const;
    void AddPiece(const std::string& txt, const TextPtr& style);
    void AlignLines() const;

    std::string Content;
    std::vector<std::vector<TextPtr>> lines;
    float x = 0; // where the next piece goes in the last line

    DESCRIBE_CLASS(MultiStyleText, (Engine::UiPart)) {
        MEMBERS(MultiStyleText, Content, Styles, RefreshLayout)
        d.Property("text", &MultiStyleText::Text, &MultiStyleText::SetText);
    }
};
} // namespace Game
