/*
 * Offers a comic's answers to the player and carries out the one picked. SetChoice records what an
 * answer says and where it leads, and chooses its picture; Choice looks that record up, remembers
 * the pick and lets the document go on.
 */
#include "engine/ui/Image.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/scripting/LuaUtils.h"

using namespace Engine;

namespace Game {
void CartoonMgr::SetChoice(int idx, const std::string& msg, const std::string& section) {
    choices[idx] = {.msg = msg, .section = section};
    const auto image = btnChoice.at(static_cast<std::size_t>(idx))->Get<Image>();
    const bool isKnown = cartoonChoose.HasChoose(idx);
    image->SetSprite(
        LuaUtils::LoadSprite(isKnown ? "UI/UI_Cartoon/story_talk_choice4" : "UI/UI_Cartoon/story_talk_choice3"));
}

void CartoonMgr::Choice(int idx) {
    const ChoiceInfo* offered = choices.Find(idx);
    const Document playing = cartoon;
    if (!playing || !offered) return;
    // A copy, because SetChoice may write new answers over the record that the pointer leads to
    // before this method is done.
    const ChoiceInfo choice = *offered;

    cartoonChoose.AddChoise(idx);
    if (!lstHistory.empty()) lstHistory.back().choice = choice.msg;
    Cartoon::CartoonObjects::HideChoice(); // first, since the comic may offer the next ones at once
    if (choice.section.empty())
        playing->SetWaitChoice(false);
    else
        playing->GotoSection(choice.section);
}
} // namespace Game
