#pragma once
#include "engine/ui/Controls.h"
#include "engine/ui/TextCursor.h"

namespace Engine {
class Image;

// A line of text that can be edited. A longer one than its label shows the part around the cursor.
class InputField : public Control {
  public:
    const std::string& Text() const { return text; }

    void SetText(const std::string& value); // the cursor goes to its end
    void Type(std::string_view characters); // as from a keyboard, with its EditKeys; the enter key ends the editing
    Ref<UiText> label;                      // no marks are read in it
    Ref<UiPart> placeholder;                // enabled while there is no text
    int maxCharacters = 0;                  // 0 is any number
    Event<void(std::string)> onValueChanged, onEndEdit;

    void OnPointerDown(const std::shared_ptr<PointerData>& data) override; // puts the cursor there
    void OnSelect(const std::shared_ptr<UiEventData>&) override;
    void OnDeselect(const std::shared_ptr<UiEventData>&) override;

    void Enabled() override;

  private:
    void Show();
    void ShowCursor();
    void ScrollToCursor();
    float Start() const;
    float WidthOf(std::size_t begin, std::size_t end) const;
    std::string text;
    TextCursor cursor;
    std::size_t shownBegin = 0; // the part of the text that the label shows, in bytes
    std::size_t shownEnd = 0;
    bool isSelected = false;
    Ref<Image> mark; // the cursor, or what lies over a selected text

    DESCRIBE_CLASS(InputField, (Control)) {
        DESCRIBE_SETTING(InputField, Text, text)
        d.Member("onValueChanged", &InputField::onValueChanged, NotSaved);
        d.Member("onEndEdit", &InputField::onEndEdit, NotSaved);
        MEMBERS(InputField, Type, label, placeholder, maxCharacters)
    }
};
} // namespace Engine
