/*
 * Small behaviours that are put on texts, each driven by a frame or by the text's change event.
 * Two of them rewrite the text they watch, so each has a test that stops it from reacting to its
 * own result. The others pass the text's alpha on to its material, and slide a wide text to and
 * fro in its box.
 */
#include "game/ui/widgets/text/TextHelpers.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"

REGISTER(TextAlphaSync, Game::ColorText, Game::TextNonBreakingSpaceComponent, Game::TextScoll)

using namespace Engine;

// Gives every tag <color=#rrggbb> the alpha digits, in place of those that it has. Colour names stay as they are.
static std::string WithAlpha(std::string text, float alpha) {
    constexpr std::string_view opening = "<color";
    constexpr std::size_t colorLength = std::size("#rrggbb") - 1;
    // The fraction is cut off: an alpha of 0.5 gives 127, so the digits are 7f.
    const auto byte = static_cast<std::uint8_t>(Clamp01(alpha) * 255);
    const std::string digits = Text::HexLower({&byte, 1});

    for (std::size_t tag = text.find(opening); tag != std::string::npos; tag = text.find(opening, tag + 1)) {
        const std::size_t start = tag + opening.size();
        const std::size_t end = text.find('>', start);
        if (end == std::string::npos) break;

        std::string value = text.substr(start, end - start);
        std::erase_if(value, [](unsigned char c) { return std::isspace(c); });
        // The value needs at least the eight characters of =#rrggbb, so a short form such as =#f00
        // is left alone. Digits after the eighth are dropped before the new alpha is added.
        if (value.starts_with("=#") && value.size() > colorLength)
            text.replace(start, end - start, value.substr(0, 1 + colorLength) + digits);
    }
    return text;
}

void TextAlphaSync::Frame() {
    if (!target || (target->Color() == lastColor && target->Text() == lastText)) return;
    lastColor = target->Color();
    // Keeps the rewritten text, not the one that was read, so the next frame sees no change and
    // does nothing.
    lastText = WithAlpha(target->Text(), lastColor.a);
    target->SetText(lastText);
}

namespace Game {
void ColorText::Created() {
    UiText::Created();
    const auto shared = Assets::Load<Engine::Material>(
        "Assets/_Game/AssetBundle/Materials/Cartoon/MatTextAphlaShader.mat", Cache::Unload::Temp10);
    // The alpha is written into the material, so the text uses a copy; in the shared one it would
    // reach other users.
    if (shared) SetMaterial(ownMaterial.CopyOf(shared));

    onVerticesDirty.Add(this, &ColorText::ShowAlpha);
    ShowAlpha();
}

void ColorText::ShowAlpha() const {
    if (Material()) Material()->SetFloat("_Aphla", Color().a);
}

void TextNonBreakingSpaceComponent::Created() {
    text = Object()->Get<UiText>();
    if (!text) return;
    text->onVerticesDirty.Add(this, &TextNonBreakingSpaceComponent::OnTextChange);
    OnTextChange();
}

void TextNonBreakingSpaceComponent::OnTextChange() {
    // SetText can raise the event again; by then no plain space is left, so the second call ends
    // here.
    if (text && text->Text().find(' ') != std::string::npos)
        text->SetText(Text::Replace(text->Text(), " ", no_breaking_space));
}

void TextScoll::SetUp() {
    size = Rect().LaidOutSize();
    back = false;
    Rect().SetAnchoredPosition({size.x / 2, 0});
}

void TextScoll::Frame() {
    if (Rect().LaidOutSize() != size) SetUp();
    if (!bScoll || size.x < boxWidth || Time::Now() < nextTime) return;

    const float startPos = size.x / 2;
    // A text 300 wide in a box of 200 starts at x = 150 and is at its far end at x = 50, where 150
    // - 50 reaches 300 - 200.
    const auto isAtEnd = [&](float x) { return back ? x >= startPos : startPos - x >= size.x - boxWidth; };
    float x = Rect().AnchoredPosition().x;
    // Without a pause the direction never turns, so this holds the text at the far end.
    if (isAtEnd(x)) return;

    x += back ? speed : -speed;
    Rect().SetAnchoredPosition({x, 0});
    if (!pause || !isAtEnd(x)) return;
    back = !back;
    nextTime = Time::Now() + pauseTime;
}
} // namespace Game
