/*
 * Measures a string and turns it into quads, inline images and link hits. Measuring, drawing and
 * hit testing all go through LayOut, which builds a new TextLayout from the present settings, so
 * they agree with each other and none of them keeps a layout that could go stale. Letters become
 * quads in Fill, textured from the glyph sheet of the font; inline images have textures of their
 * own and are drawn by Paint after the letters.
 */
#include "engine/ui/UiText.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Sprite.h"
#include "engine/text/Text.h"
#include "engine/ui/GlyphSheet.h"

namespace Engine {
REGISTER(UiText)

static constexpr float Endless = std::numeric_limits<float>::infinity();

// The map is never deleted, so its sprites aren't released while static objects are destroyed at
// exit.
static std::unordered_map<std::string, Ref<Sprite>>& InlineImages() {
    static auto& images = *new std::unordered_map<std::string, Ref<Sprite>>;
    return images;
}

void UiText::SetInlineImage(const std::string& className, const Ref<Sprite>& sprite) {
    InlineImages()[className] = sprite;
}

// "<b>" turns into "<", the joiner and "b>", which no longer reads as a mark.
std::string UiText::Quoted(const std::string& other) {
    constexpr std::string_view wordJoiner = "\u2060"; // can't be seen, and no mark begins with it
    return Text::Replace(other, "<", "<" + std::string(wordJoiner));
}

void UiText::SetFont(const Ref<Engine::Font>& value) {
    if (font == value) return;
    font = value;
    Changed();
}

TextLayout UiText::LayOut(const std::string& other, Vec2 box) const {
    return TextLayout({.font = Font().Get(),
                       .size = fontSize,
                       .style = style,
                       .alignment = alignment,
                       .lineSpacing = lineSpacing,
                       .takesMarks = takesMarks,
                       .breaksLines = breaksLines,
                       .cutsAtBottom = cutsAtBottom},
                      other, box);
}

float UiText::WantedWidth(const std::string& other) const { return LayOut(other, {Endless, Endless}).size.x; }

float UiText::WantedHeight(const std::string& other) const {
    // The height is endless, so that cutting at the bottom can't shorten the result.
    return LayOut(other, {Rect().LaidOutSize().x, Endless}).size.y;
}

int UiText::ShownCharacters(const std::string& other, Vec2 box) const { return LayOut(other, box).shown; }

int UiText::ShownCharacters(const std::string& other) const { return ShownCharacters(other, Rect().LaidOutSize()); }

std::optional<LayoutWish> UiText::Wish(int axis) const {
    return LayoutWish{0, axis == 0 ? WantedWidth() : WantedHeight(), 0};
}

std::optional<TextLink> UiText::LinkAt(Vec2 screenPoint, const Ref<Camera>& camera) const {
    Vec2 point;
    if (!Rect().ScreenToLocal(screenPoint, camera, point)) return {};
    Engine::Rect area = Rect().Area();
    // Moves the origin from the pivot to the upper left corner, as letters are placed. With the
    // upper edge at 30, a point at y 20 becomes -10.
    point = {point.x - area.xMin, point.y - area.YMax()};
    TextLayout layout = LayOut(text, area.Size());
    for (const TextLayout::Letter& letter : layout.letters) {
        if (!letter.isShown || letter.link < 0) continue;
        auto ascent = static_cast<float>(Font()->Ascent(letter.size));
        // The box spans the whole line height, not just the glyph. With a baseline at -11, an
        // ascent of 11 and a line height of 14 it reaches from -14 up to 0.
        Engine::Rect place{letter.x, letter.y + ascent - static_cast<float>(Font()->LineHeight(letter.size)),
                           letter.advance, static_cast<float>(Font()->LineHeight(letter.size))};
        if (place.Contains(point)) return layout.links[static_cast<std::size_t>(letter.link)];
    }
    return {};
}

Ref<Texture> UiText::MainTexture() const { return GlyphSheet::Of(*Font()).Picture(); }

std::uint32_t UiText::Version() const { return GlyphSheet::Of(*Font()).Version(); }

void UiText::Fill(UiMesh& mesh) {
    Engine::Font& letters = *Font();
    GlyphSheet& sheet = GlyphSheet::Of(letters);
    Engine::Rect area = Rect().Area();
    for (const TextLayout::Letter& letter : LayOut(text, area.Size()).letters) {
        // Letters that stand for an image are left to Paint.
        if (!letter.isShown || letter.image >= 0) continue;
        const auto& glyph = letters.GlyphOf(letter.code, letter.size);
        if (!glyph.picture) continue;
        Engine::Rect uv = sheet.UvOf(letters, letter.code, letter.size);
        Engine::Rect place{area.xMin + letter.x + static_cast<float>(glyph.offset.x),
                           area.YMax() + letter.y + static_cast<float>(glyph.offset.y),
                           static_cast<float>(glyph.picture->Width()), static_cast<float>(glyph.picture->Height())};
        // A colour from a mark replaces the widget's own, but the alphas multiply: 0.5 in a widget
        // of 0.8 gives 0.4.
        Engine::Color color = letter.color ? letter.color->WithAlpha(letter.color->a * Color().a) : Color();
        float lean = letter.isItalic ? place.height * 0.2f : 0;
        mesh.AddQuad(place, uv, color, lean);
        if (!letter.isBold) continue;
        // Bold is the same glyph drawn twice, the second time shifted right by 1/24 of its size
        // but at least 0.5: size 48 shifts by 2, size 10 by 0.5.
        place.xMin += std::max(static_cast<float>(letter.size) / 24, 0.5f);
        mesh.AddQuad(place, uv, color, lean);
    }
}

void UiText::Paint(Painter& painter, Engine::Color tint) {
    Graphic::Paint(painter, tint);
    // A quick search that spares most texts a second layout. A false hit does no harm, as the loop
    // then finds no letter with an image.
    const bool mayHaveImages = text.find("<img ") != std::string::npos || text.find("<quad ") != std::string::npos;
    if (!takesMarks || !mayHaveImages) return;
    Engine::Rect area = Rect().Area();
    TextLayout layout = LayOut(text, area.Size());
    for (const TextLayout::Letter& letter : layout.letters) {
        if (!letter.isShown || letter.image < 0) continue;
        auto known = InlineImages().find(layout.images[static_cast<std::size_t>(letter.image)]);
        // A class name without a sprite, or with a null one, draws nothing.
        if (known == InlineImages().end() || !known->second) continue;
        const Sprite& sprite = *known->second;
        auto size = static_cast<float>(letter.size);
        // A square as large as the letter size, whose lower edge is 15% below the baseline: 3
        // units at size 20. It takes the widget's alpha but not its colour.
        painter.Rectangle({area.xMin + letter.x, area.YMax() + letter.y - size * 0.15f, size, size},
                          tint * Engine::Color{1, 1, 1, Color().a}, sprite.Texture(), sprite.Uv());
    }
}
} // namespace Engine
