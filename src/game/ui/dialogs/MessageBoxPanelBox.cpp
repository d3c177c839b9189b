/*
 * Runs the single dialog panel that the message box uses again for its different kinds of dialog.
 * Open clears what the last dialog left, sets the title and two buttons and shows the panel; the
 * caller then adds blocks with the Show methods. These must follow Open, because its Reset hides
 * the blocks again. Created keeps the sprites and labels of the prefab, so that a dialog which
 * replaces them does not change the next one.
 */
#include "game/ui/dialogs/MessageBoxPanelBox.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/config/settings/Localization.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/dialogs/MessageBoxPanels.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/RebuildLayout.h"

REGISTER(Game::MessageBoxPanelBox)

using namespace Engine;

namespace Game {
namespace {
// The blocks, by their path below "ImgBG".
const std::string Viewport = "ScrContent/Viewport/";
// Constants like these are initialized from top to bottom within a file, so each must stand below
// the ones it is built from.
const std::string MainText = Viewport + "Text";
const std::string SecondText = Viewport + "Text2";
const std::string TipBubble = Viewport + "Girl";
const std::string CheckBox = Viewport + "Tip";
const std::string CheckLabel = CheckBox + "/Label";
const std::string Amount = Viewport + "Gem";
const std::string Costs = Viewport + "FreeDiamond";
const std::string Enough = Costs + "/Enough";
const std::string NotEnough = Costs + "/NotEnough";
const std::string CostDescription = Enough + "/CostDiamond/Text";
const std::string PaidCurrency = Viewport + "PayDiamond";
const std::string DrawNotice = Viewport + "Gacha";
const std::string DrawBackdrop = "Bg/Gacha";
const std::string ItemCell = "Gene";
const std::string FirstButton = "PnlOptions/BtnOpt1";
const std::string SecondButton = "PnlOptions/BtnOpt2";
const std::string PriceButton = "PnlOptions/BtnOpt3";

constexpr std::string_view Black = "#000000";
constexpr int EmojiCount = 20;
} // namespace

// Looks only below ImgBG. The "Bg" button that catches taps beside the box lies outside it and is
// reached through Object(); it is not the parent of DrawBackdrop.
Ref<SceneObject> MessageBoxPanelBox::Block(std::string_view path) const {
    return Panels::Part(Panels::Part(Object(), "ImgBG"), path);
}

void MessageBoxPanelBox::SetText(std::string_view path, Text text) const { Block(path)->Get<UiText>()->SetText(text); }

void MessageBoxPanelBox::Created() {
    // The order matters: first and second icons alternate, and ShowTwoCosts tells them apart by
    // odd and even index.
    for (const char* path : {"/Icon1", "/Icon2", "/CostDiamond/Icon1", "/CostDiamond/Icon2"}) {
        const Ref<Image> image = Block(Enough + path)->Get<Image>();
        costIcons.push_back({image, image->Sprite()});
    }
    authoredCostDescription = Block(CostDescription)->Get<UiText>()->Text();
    authoredCheckLabel = Block(CheckLabel)->Get<UiText>()->Text();
    Object()->SetActive(false);
}

void MessageBoxPanelBox::Reset() {
    // Enough and NotEnough are hidden along with their parent Costs. Otherwise the one shown last
    // would reappear when Costs is switched on for the other.
    for (const std::string& block : {MainText, SecondText, TipBubble, CheckBox, Amount, Costs, Enough, NotEnough,
                                     PaidCurrency, DrawNotice, DrawBackdrop, ItemCell})
        Block(block)->SetActive(false);
    for (const std::string& button : {FirstButton, SecondButton, PriceButton}) Wire(button, {});
    // Only the price dialog closes on a tap here; a handler left behind would let that tap close
    // other dialogs too.
    Panels::Part<Button>(Object(), "Bg")->OnClick().Clear();

    const Ref<Toggle> toggle = Block(CheckBox)->Get<Toggle>();
    // Cleared before the tick is taken away, so that the last dialog's callback does not hear of
    // the reset.
    toggle->onValueChanged.Clear();
    toggle->SetIsOn(false);

    for (const CostIcon& icon : costIcons) icon.image->SetSprite(icon.authored);
    SetText(CostDescription, authoredCostDescription);
}

void MessageBoxPanelBox::Wire(std::string_view buttonPath, const Option& option) {
    const Ref<Button> button = Block(buttonPath)->Get<Button>();
    button->Object()->SetActive(static_cast<bool>(option.onClick));
    Panels::Part<UiText>(button->Object(), "Text")->SetText(option.caption);
    button->OnClick().Clear();
    button->OnClick().Add(this, [this, onClick = option.onClick] {
        // Hides first, because an action may open the next dialog in this same panel; hiding
        // afterwards would close that one.
        Object()->SetActive(false);
        onClick();
    });
}

Ref<MessageBoxPanelBox> MessageBoxPanelBox::Open(Text title, const Option& first, const Option& second) {
    const auto box = MessagePanel<MessageBoxPanelBox>("PanelBox");
    if (!box) return nullptr;

    // Has to come before the buttons are wired, since it empties them.
    box->Reset();
    box->SetText("ImgTitleBG/Text", title);
    box->Wire(FirstButton, first);
    box->Wire(SecondButton, second);
    box->Object()->SetActive(true);
    return box;
}

void MessageBoxPanelBox::ClearDialog() {
    const auto box = MessagePanel<MessageBoxPanelBox>("PanelBox");
    if (!box) return;
    // Drops the actions and what they captured at once, where HideDialog keeps them until the next
    // Open.
    box->Reset();
    box->Object()->SetActive(false);
    MessageBoxCommunication::ShowOrHideReconnect(false);
}

// The main text is shown even when empty, the second only when it has content. A repeated call
// simply replaces both.
void MessageBoxPanelBox::ShowContent(Text content, Text content2) {
    SetText(MainText, content);
    Block(MainText)->SetActive(true);
    SetText(SecondText, content2);
    Block(SecondText)->SetActive(!content2.empty());
}

void MessageBoxPanelBox::ShowTip(Text tip) {
    SetText(TipBubble + "/Image/Text", tip);
    Block(TipBubble)->SetActive(!tip.empty());
}

void MessageBoxPanelBox::ShowToggle(Text label, const Callback<void(bool)>& onClickToggle) {
    if (!onClickToggle) return;
    SetText(CheckLabel, label.empty() ? authoredCheckLabel : label);

    const Ref<SceneObject> tick = Block(CheckBox + "/Background/Checkmark");
    // The handler added below is what moves the tick, and it has not run yet, so the tick is
    // matched by hand to the toggle that Reset turned off.
    tick->SetActive(false);
    Block(CheckBox)->Get<Toggle>()->onValueChanged.Add([tick, onClickToggle](bool isOn) {
        tick->SetActive(isOn);
        onClickToggle(isOn);
    });
    Block(CheckBox)->SetActive(true);
}

void MessageBoxPanelBox::ShowItem(Text text, Text icon, Text frame, Text count) {
    // Leaves the whole cell hidden, as Reset left it, even when there is a frame or a count.
    if (icon.empty()) return;
    SetText(ItemCell + "/Text", text);
    SetText(ItemCell + "/Item/TxtNum", count);
    Block(ItemCell + "/Item/Rank")->Get<Image>()->SetSprite(LuaUtils::LoadSprite(frame));
    Block(ItemCell + "/Item/Icon")->Get<Image>()->SetSprite(LuaUtils::LoadSprite(icon));
    Block(ItemCell)->SetActive(true);
}

void MessageBoxPanelBox::ShowCash(Text amount) {
    SetText(Amount + "/Text", FilterText(amount, Black));
    // Tests the raw amount, because the filtered text carries color tags and is never empty.
    Block(Amount)->SetActive(!amount.empty());
}

void MessageBoxPanelBox::ShowPriceButton(const Option& option, Text icon, Text price) {
    Wire(PriceButton, option);
    Block(PriceButton)->SetActive(true); // also without an action
    Panels::Part<Button>(Object(), "Bg")->OnClick().Add(this, [this] { Object()->SetActive(false); });

    const Ref<SceneObject> cost = Block(PriceButton)->Child("Cost");
    // Where the prefab lacks the cost image or its text, the button still works and only the price
    // is left out.
    if (!cost || !cost->Get<Image>() || !cost->Child("Text")) return;
    cost->Get<Image>()->SetSprite(LuaUtils::LoadSprite(icon));
    SetText(PriceButton + "/Cost/Text", price);
}

void MessageBoxPanelBox::ShowCosts(Text first, Text second) {
    SetText(Enough + "/CostDiamond/Text1", first);
    SetText(Enough + "/CostDiamond/Text2", second);
    Block(Costs)->SetActive(true);
    Block(Enough)->SetActive(true);
}

void MessageBoxPanelBox::ShowFreeDiamond(int needFreeDiamond) {
    // Without a player both balances count as 0, so any positive need ends in the notice below.
    const int free = Player::me ? Player::me->freeDiamond() : 0;
    const int paid = Player::me ? Player::me->payDiamond() : 0;
    // Free diamonds are spent first. With 30 free, 100 paid and a need of 50, it shows 30 and 20;
    // with 30 free and 10 paid, 40 is too few. The sum is taken in 64 bits, as two large balances
    // could overflow an int.
    if (std::int64_t{free} + paid >= needFreeDiamond) {
        const int spentFree = std::min(free, needFreeDiamond);
        ShowCosts(std::to_string(spentFree), std::to_string(needFreeDiamond - spentFree));
        return;
    }

    SetText(NotEnough + "/Text", FilterText(Localization::Get("ui.UI_MessageBox.nottip1"), Black));
    Block(Costs)->SetActive(true);
    Block(NotEnough)->SetActive(true);
}

void MessageBoxPanelBox::ShowTwoCosts(int cost1, int cost2, Text icon1, Text icon2, Text description) {
    ShowCosts(std::to_string(cost1) + "   ", std::to_string(cost2) + "   ");
    // An empty description keeps the prefab's text, which Reset has just put back.
    if (!description.empty()) SetText(CostDescription, description);

    const Ref<Sprite> sprites[] = {AssetCache::LoadObject<Sprite>(icon1, AssetCache::ObjectRef::Always),
                                   AssetCache::LoadObject<Sprite>(icon2, AssetCache::ObjectRef::Always)};
    // Entries 0 and 2 get icon1, entries 1 and 3 get icon2.
    for (std::size_t i = 0; i < costIcons.size(); ++i) costIcons[i].image->SetSprite(sprites[i % 2]);
}

void MessageBoxPanelBox::ShowPayDiamond() { Block(PaidCurrency)->SetActive(true); }

void MessageBoxPanelBox::ShowGacha(Text notice) {
    SetText(DrawNotice + "/Tip/Text", FilterText(notice, Black));
    Block(DrawBackdrop)->SetActive(true);
    Block(DrawNotice)->SetActive(true);
    // Comes after the text is set and the block is on, so that the layout is built from the new
    // content.
    RebuildLayout::Begin(Block(DrawNotice));
}

// Replaces emoji tokens with inline pictures and then wraps the text in a color, unless that is
// empty. For emoji 3, "[:mtype03]" becomes a quad of class mtype03 drawn from "Emoji/03.png".
// Numbers have two digits, so "[:mtype3]" stays as typed.
std::string MessageBoxPanelBox::FilterText(std::string text, std::string_view color) {
    for (int emoji = 1; emoji <= EmojiCount; ++emoji) {
        const std::string name = Engine::Text::Format("mtype{0:D2}", emoji);
        const std::string token = "[:" + name + "]";
        // Skips the sprite load for emojis that the text does not use.
        if (text.find(token) == text.npos) continue;

        const std::string picture = Engine::Text::Format("Emoji/{0:D2}.png", emoji);
        // The image is registered under the same name that the quad's class refers to; the two
        // must stay equal.
        UiText::SetInlineImage(
            name, AssetCache::LoadObject<Sprite>(picture, AssetCache::ObjectRef::Always, /*showError=*/false));
        text = Engine::Text::Replace(text, token, "<quad class=\"" + name + "\">");
    }
    return color.empty() ? text : Engine::Text::Format("<color={0}>{1}</color>", color, text);
}
} // namespace Game
