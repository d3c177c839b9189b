/*
 * Shows the comic's title, speaker and answers, and records what was said. The panels belong to
 * CartoonMgr::Ins, and whatever touches them does nothing while there is none; the lookups of
 * names and texts work without it. ShowChoice is called once for each answer: it takes a free
 * button, then sizes and places the whole panel anew through ArrangeChoices and KeepOffName.
 * HideChoice frees the buttons for the next question.
 */
#include "engine/text/Text.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"
#include "features/story/CartoonMgr.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/account/Player.h"
#include "game/config/Girl.h"
#include "game/config/settings/Localization.h"
#include "game/ui/widgets/layout/RebuildLayout.h"

using namespace Engine;

// What speakers say, and what the player answers.
namespace Game::Cartoon {
namespace {
// Serves both as a speaker of its own and as the placeholder for the player's name within texts.
constexpr std::string_view PlayerWord = "playername";
constexpr std::string_view Narrator = "-1";
constexpr Color PlayerColor{0.5294118f, 0.9254902f, 1, 1};
constexpr Color SpeakerColor{1, 0.84705883f, 0.5137255f, 1};
constexpr float ChoiceMargin = 150; // canvas units

// Every child of the choice panel must have a "Text" child with a UiText; neither is checked.
UiText& ChoiceText(const ObjectPtr& button) { return *button->Child("Text")->Get<UiText>(); }
} // namespace

void CartoonObjects::SetTitle(const std::string& title) {
    if (!CartoonMgr::Ins) return;
    const ObjectPtr plate = CartoonMgr::Ins->pnlTitle->Child("ImgBG");
    SetText(plate->Child("Text"), title);
    plate->SetActive(!title.empty());
}

std::string CartoonObjects::PlayerName(std::string_view otherwise) {
    return Player::me ? UiText::Quoted(Player::me->name) : std::string(otherwise);
}

// The name is put in after the lookup, so each translation decides where it stands.
std::string CartoonObjects::GetMsg(const std::string& key) {
    return Text::Replace(Localization::Get(key), PlayerWord, PlayerName("玩家名"));
}

// The order matters: "-1" is also a number and has to be caught before the girls. "3" gives the
// nickname of girl 3, while "0" or a word is looked up as a localization key. An empty result
// means that no name is shown.
std::string CartoonObjects::GetName(const std::string& speaker) {
    if (speaker.empty() || speaker == Narrator) return {};
    if (speaker == PlayerWord) return PlayerName(PlayerWord);
    if (const int girl = Text::Try<int>(speaker).value_or(0); girl > 0) return Girl::GetNickName(girl);
    return Localization::Get(speaker);
}

void CartoonObjects::SetSpeaker(const std::string& speaker) {
    if (!CartoonMgr::Ins) return;
    const ObjectPtr plate = CartoonMgr::Ins->pnlMessage->Child("ImgSpeaker");
    const std::string name = GetName(speaker);
    plate->SetActive(!name.empty());
    // The plate is already shown or hidden by now. The narrator doesn't reset SpeakerName, so a
    // speaker who goes on after a narrated line gets no new entrance.
    if (name.empty() || name == CartoonMgr::SpeakerName) return;

    if (const auto entrance = plate->Get<TweenAnimation>()) entrance->Restart();
    CartoonMgr::SpeakerName = name;
    const auto text = plate->Child("Text")->Get<UiText>();
    text->SetText(name);
    text->SetColor(speaker == PlayerWord ? PlayerColor : SpeakerColor);
}

// Moves answers that would cover the speaker's name to the right of it, or above it if they are too wide for that.
static void KeepOffName(const ObjectPtr& panel, float width) {
    constexpr float margin = 20; // canvas units
    constexpr std::size_t topRight = 2;
    const auto rect = panel->Get<UiRect>();
    const Vec2 place = CartoonMgr::Ins->orgChoicePlace;
    // Starts from the original place each time. This runs again for every answer added, and the
    // shifts would otherwise add up; the corners below are also measured from here.
    rect->SetAnchoredPosition(place);
    const ObjectPtr name = CartoonMgr::Ins->pnlMessage->Child("ImgSpeaker");
    if (!name->IsActive()) return;

    const auto cornerOf = [&](const ObjectPtr& part) {
        return panel->ToLocal(part->Get<UiRect>()->WorldCorners()[topRight]);
    };
    const Vec3 nameCorner = cornerOf(name);
    // The answers reach width / 2 to each side of the panel's origin. With the name's corner at x
    // -300 and a width of 700, the overlap is -300 + 20 + 350 = 70, so they move right by 70. With
    // a width of 400 it is -80 and they stay.
    const float overlap = nameCorner.x + margin + width / 2;
    if (overlap <= 0) return;

    // The right edge after the move, with its margin, must stay within the parent: 350 + 70 + 20 =
    // 440 in the example above. If it doesn't, the panel goes up past the name's top instead.
    const bool hasRoom = width / 2 + overlap + margin <= cornerOf(panel->Parent()).x;
    rect->SetAnchoredPosition(place + (hasRoom ? Vec2{overlap, 0} : Vec2{0, nameCorner.y + margin}));
}

// More than three answers stand in two columns, if there is room, since one would reach up to the girls' faces.
static void ArrangeChoices(const ObjectPtr& panel, std::ptrdiff_t count, float widestText) {
    constexpr std::ptrdiff_t mostInColumn = 3;
    constexpr float margin = 60; // canvas units
    const auto grid = panel->Get<GridLayout>();
    if (!grid) return;

    // What one of two columns may take. A parent 1300 wide with a spacing of 20 leaves 640, so
    // four answers whose widest text is 500 need 560 and are split.
    const float room = (panel->Parent()->Get<UiRect>()->Width() - grid->Spacing().x) / 2;
    const bool isSplit = count > mostInColumn && widestText + margin <= room;
    const float splitWidth = std::max(CartoonMgr::Ins->orgChoiceSize.x, widestText + margin);
    const float width = isSplit ? splitWidth : panel->Get<UiRect>()->Width();
    grid->SetColumns(isSplit ? 2 : 1);
    grid->SetCellSize({width, grid->CellSize().y});
    KeepOffName(panel, isSplit ? 2 * width + grid->Spacing().x : width);
}

void CartoonObjects::ShowChoice(const std::string& message, const std::string& targetSection) {
    if (!CartoonMgr::Ins) return;
    const ObjectPtr panel = CartoonMgr::Ins->pnlChoices;
    const auto rect = panel->Get<UiRect>();
    panel->SetActive(true);
    // Back to the original size first, since the width is worked out anew from all the answers
    // shown.
    rect->SetSize(CartoonMgr::Ins->orgChoiceSize);

    const auto buttons = panel->Children();
    // A button that is switched off counts as free, so answers fill the panel in the order of its
    // children. If none is free, the answer is neither shown nor passed to SetChoice.
    const auto free = std::ranges::find(buttons, false, [](const ObjectPtr& button) { return button->IsSwitchedOn(); });
    if (free != buttons.end()) {
        ChoiceText(*free).SetText(message);
        (*free)->SetActive(true);
        CartoonMgr::Ins->SetChoice(static_cast<int>(free - buttons.begin()), message, targetSection);
    }

    RebuildLayout::Begin(panel);
    float widest = 0;
    for (const ObjectPtr& button : buttons)
        if (button->IsSwitchedOn()) widest = std::max(widest, ChoiceText(button).Rect().Width());
    // A widest text of 500 asks for a panel of at least 650. This has to come before
    // ArrangeChoices, which takes a single column's width from the panel.
    if (rect->Width() < widest + ChoiceMargin) rect->SetWidth(widest + ChoiceMargin);
    ArrangeChoices(panel, std::ranges::count_if(buttons, &SceneObject::IsSwitchedOn), widest);
}

void CartoonObjects::HideChoice() {
    if (!CartoonMgr::Ins) return;
    const ObjectPtr panel = CartoonMgr::Ins->pnlChoices;
    for (const ObjectPtr& button : panel->Children()) button->SetActive(false);
    CartoonMgr::Ins->ClearChoice();
    panel->SetActive(false);
}

void CartoonObjects::SetHistory(const std::string& key, const std::string& girlId, const std::string& voice) {
    if (!CartoonMgr::Ins) return;
    // GetName returns nothing for the narrator, which suits the plate, but the history needs a
    // label.
    const std::string name = girlId == Narrator ? Localization::Get("ui.speaker.aside") : GetName(girlId);
    CartoonMgr::Ins->AddHistory({.msg = GetMsg(key), .name = name, .girlId = girlId, .voice = voice});
}

void CartoonObjects::SetSkipBtnShow(bool show) {
    if (CartoonMgr::Ins) CartoonMgr::Ins->pnlSkip->SetActive(show);
}
} // namespace Game::Cartoon
