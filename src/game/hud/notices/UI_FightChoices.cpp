/*
 * Shows a script's question as a title with an optional icon and a row of buttons. ShowChoices
 * clears what an earlier question left, then fills one button per text through ShowOption. A click
 * runs the option's callback and then closes the screen through Lua.
 */
#include "game/hud/notices/UI_FightChoices.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/hud/screen/HudTools.h"
#include "game/scripting/LuaUtils.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(UI_FightChoices)

constexpr int AuthoredOptions = 3;

void UI_FightChoices::Created() {
    pnlTitle = Part(Object(), "PnlTitle");
    txtTitle = Part<UiText>(pnlTitle, "ImgBG/Text");
    iconObj = Part(pnlTitle, "ImgBG/Image");
    icon = Part<Image>(iconObj, "Girl");
    for (int i = 0; i < AuthoredOptions; ++i)
        btnChoice.push_back(Part<Button>(Object(), Text::Format("PnlChoices/BtnChoice{0}", i)));
    ins = this;
}

void UI_FightChoices::ShowChoices(const std::vector<std::string>& texts, const std::vector<Callback<void()>>& pCalls,
                                  const std::string& title, const std::string& iconPath) {
    if (!ins) return;

    // Two options after a question with three would otherwise leave the third button visible.
    ins->OnReset();
    if (!title.empty()) ins->ShowTitle(title, iconPath);
    // A text without a callback of its own gets an empty one.
    for (std::size_t i = 0; i < texts.size(); ++i)
        ins->ShowOption(i, texts[i], i < pCalls.size() ? pCalls[i] : Callback<void()>());
}

void UI_FightChoices::OnReset() {
    pnlTitle->SetActive(false);
    for (const auto& button : btnChoice) Hud::Show(button, false);
}

void UI_FightChoices::ShowTitle(const std::string& title, const std::string& iconPath) {
    pnlTitle->SetActive(true);
    txtTitle->SetText(Localization::Get(title));
    iconObj->SetActive(!iconPath.empty());
    if (!iconPath.empty()) icon->SetSprite(LuaUtils::LoadSprite(iconPath));
}

void UI_FightChoices::ShowOption(std::size_t index, const std::string& text, const Callback<void()>& call) {
    // ShowChoices counts up from 0, so the index is at most one past the end. A fourth option,
    // index 3 with three buttons, clones the last; the clone stays in the list for later
    // questions.
    if (index == btnChoice.size()) {
        const auto last = btnChoice.back()->Object();
        btnChoice.push_back(Utils::Clone(last, last->Parent(), /*active=*/false)->Get<Button>());
    }

    Button& button = *btnChoice[index];
    button.Object()->SetActive(true);
    Part<UiText>(button.Object(), "Text")->SetText(Localization::Get(text));
    // Buttons are reused, so the handler of the last question must go.
    button.OnClick().Clear();
    // The callback is captured by value, as the click comes long after the caller's list may be
    // gone.
    button.OnClick().Add([call] {
        call();
        Lua::Call("UI.Close", "UI_FightChoices");
    });
}
} // namespace Game
