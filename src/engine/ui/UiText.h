#pragma once
#include "engine/render/Font.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/TextLayout.h"

namespace Engine {
class Sprite;

// A string on a canvas. The marks that it understands are in TextLayout.h.
class UiText : public Graphic {
  public:
    UI_SETTING(std::string, Text, text)
    UI_SETTING(int, FontSize, fontSize, 14)
    UI_SETTING(TextStyle, Style, style, TextStyle::Normal)
    UI_SETTING(Engine::Alignment, Alignment, alignment, Engine::Alignment::TopLeft)
    UI_SETTING(float, LineSpacing, lineSpacing, 1)
    UI_SETTING(bool, TakesMarks, takesMarks, true)
    UI_SETTING(bool, BreaksLines, breaksLines, true)
    UI_SETTING(bool, CutsAtBottom, cutsAtBottom, true)

  public:
    Ref<Engine::Font> Font() const { return font ? font : Engine::Font::Default(); }

    void SetFont(const Ref<Engine::Font>& value);

    // Measures, which hold right after a setting has changed. Also for any other text.
    float WantedWidth() const { return WantedWidth(text); }

    float WantedHeight() const { return WantedHeight(text); } // at the present width

    float WantedWidth(const std::string& other) const;
    float WantedHeight(const std::string& other) const;
    // How many characters (16-bit units, marks included) of a string show in a box, with this widget's settings.
    int ShownCharacters(const std::string& other, Vec2 box) const;
    int ShownCharacters(const std::string& other) const; // in its own rectangle

    // The advances of all letters in the font's size and whole pixels; marks count as letters.
    int AdvanceOf(const std::string& other) const { return Font()->Width(other, fontSize); }

    TextLayout LayOut(const std::string& other, Vec2 box) const;

    // The link at a point of the screen, or null.
    std::optional<TextLink> LinkAt(Vec2 screenPoint, const Ref<Camera>& camera) const;

    // Returns a string that may stand among marks, and whose own ones are shown as they were typed.
    static std::string Quoted(const std::string& other);

    // Inline images by class name, for all texts.
    static void SetInlineImage(const std::string& className, const Ref<Sprite>& sprite);

    std::optional<LayoutWish> Wish(int axis) const override;
    Ref<Texture> MainTexture() const override;
    void Paint(Painter& painter, Engine::Color tint) override;

  protected:
    void Fill(UiMesh& mesh) override;
    std::uint32_t Version() const override;

  private:
    Ref<Engine::Font> font; // null is the machine's own

    DESCRIBE_CLASS(UiText, (Graphic)) {
        DESCRIBE_SETTING(UiText, Text, text)
        DESCRIBE_SETTING(UiText, Font, font)
        DESCRIBE_SETTING(UiText, FontSize, fontSize)
        DESCRIBE_SETTING(UiText, Style, style)
        DESCRIBE_SETTING(UiText, Alignment, alignment)
        DESCRIBE_SETTING(UiText, LineSpacing, lineSpacing)
        DESCRIBE_SETTING(UiText, TakesMarks, takesMarks)
        DESCRIBE_SETTING(UiText, BreaksLines, breaksLines)
        DESCRIBE_SETTING(UiText, CutsAtBottom, cutsAtBottom)
        d.Property("wantedWidth", Overload<float() const>(&UiText::WantedWidth));
        d.Property("wantedHeight", Overload<float() const>(&UiText::WantedHeight));
        d.Member("ShownCharacters", Overload<int(const std::string&) const>(&UiText::ShownCharacters));
        MEMBERS(UiText, AdvanceOf, Quoted, SetInlineImage)
    }
};
} // namespace Engine
