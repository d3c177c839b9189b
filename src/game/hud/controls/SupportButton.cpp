/*
 * Prepares the button from the level's assist data, begins the assist on the first accepted press,
 * and then uses the mask both as a gauge and as a lock. Init must run before the other methods,
 * because it finds the mask and the icon that they use unchecked.
 */
#include "game/hud/controls/SupportButton.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/fight/level/AssistData.h"
#include "game/hud/screen/HudTools.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(SupportButton)

constexpr Color32 AttColor[Hud::GirlAttributeCount] = {
    {246, 75, 131}, {67, 155, 254}, {74, 201, 135}, {244, 193, 95}, {203, 136, 255}};

void SupportButton::Init() {
    mask = Part<Image>(Object(), "Bg/Mask");
    icon = Part<Image>(Object(), "Bg/Icon");
    const auto card = AssistData::HasData() ? AssistData::GetData()->GetMainCard() : nullptr;
    Object()->SetActive(card != nullptr);
    if (!card) return;

    const auto background = Part<Image>(Object(), "Bg/ReadyBg");
    Hud::Show(background, true);
    // The check guards the index into AttColor; a card that fails it keeps the background's
    // present colour.
    if (Hud::IsGirlAttribute(card->AttributeType()))
        background->SetColor(AttColor[static_cast<int>(card->AttributeType())]);
    Hud::SetPicture(icon, Text::Format("UI/UI_FightNpc/icon_girl_{0:D2}.png", card->D()));
    Part<UiText>(Object(), "Bg/Bg/Text")->SetText(AssistData::GetName());
    Object()->GetOrAdd<Button>()->OnClick().Add(this, &SupportButton::OnClick);

    // A screen that opens again must not offer her a second time.
    Hud::Show(mask, AssistData::isAssist);
    // Used, but no longer under way: a reopened screen goes straight to the full mask and the grey
    // icon.
    if (AssistData::isAssist && !AssistData::IsAssisting()) SetSpent();
}

void SupportButton::OnClick() {
    // The shown mask marks her as used, so a second press ends here.
    if (mask->Object()->IsSwitchedOn()) return;

    AssistData::Begin();
    Hud::Show(mask, true);
    SetMask(0);
}

void SupportButton::SetMask(float rate) { mask->SetFillShare(rate); }

void SupportButton::SetSpent() {
    SetMask(1);
    icon->SetMaterial(Hud::GreyMaterial());
}
} // namespace Game
