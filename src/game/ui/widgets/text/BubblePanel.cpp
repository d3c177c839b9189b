/*
 * Shows a text in one of a bubble's three styles, chosen by its length: up to 10 characters, up to
 * 29, or longer. A long text scrolls within a mask: UpdateShow puts it at its first page, and
 * GotoNext moves it on by up to a page until it returns true.
 */
#include "game/ui/widgets/text/BubblePanel.h"
#include "engine/text/Text.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/widgets/Panels.h"

using namespace Engine;

namespace Game {
namespace {
using Panels::Part;

enum Style { Sentence = 1, Pages = 2, FewWords = 3 };

constexpr std::size_t MaxFewWordsLength = 10;
constexpr std::size_t MaxSentenceLength = 29;
constexpr float PageSeconds = 0.3f;
constexpr float LastPageMargin = 4;

std::string NameOf(Style style) { return "Style" + std::to_string(style); }
} // namespace

BubblePanel::BubblePanel(const Ref<SceneObject>& bubble)
    : root(bubble), parent(bubble->Parent()), rectGrids(Part<UiRect>(bubble, "Style2/Mask/Grids")),
      txtValue(Part<UiText>(bubble, "Style2/Mask/Grids/Text")),
      height(Part<UiRect>(bubble, "Style2/Mask")->Height() + 1), initHeight(rectGrids->AnchoredPosition().y) {}

int BubblePanel::UpdateShow(const std::string& value) {
    for (const Style style : {Sentence, Pages, FewWords}) Part(root, NameOf(style))->SetActive(false);

    const std::size_t length = Text::Length(value);
    const Style style = length <= MaxFewWordsLength ? FewWords : length <= MaxSentenceLength ? Sentence : Pages;
    if (style == Pages) {
        // A page turn still running would move the new text off its first page.
        paging.Kill();
        txtValue->SetText(value);
        rectGrids->SetAnchoredPosition({0, initHeight});
    } else {
        Part<UiText>(root, NameOf(style) + "/Text")->SetText(value);
    }
    Part(root, NameOf(style))->SetActive(true);
    return style;
}

bool BubblePanel::GotoNext() {
    const Vec2 place = rectGrids->AnchoredPosition();
    const float textHeight = txtValue->Rect().Height();
    if (textHeight - place.y < height) return true;

    const float next = place.y + height;
    // With pages of 100 and a text of 250, starting at 0, the targets are 100 and then 250 - 100 +
    // 4 = 154. The margin leaves 96 there, less than a page, so the next call returns true;
    // without it exactly 100 would be left and the end never reached.
    const float target = textHeight - next < height ? textHeight - height + LastPageMargin : next;
    paging.Kill();
    paging = UiTween::Move(rectGrids, {place.x, target}, PageSeconds);
    return false;
}
} // namespace Game
