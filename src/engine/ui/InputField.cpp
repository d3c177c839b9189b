/*
 * Lets the user edit one line of text inside a label that may be too narrow for it. The whole text
 * and the cursor are kept here, while the label gets only the part from shownBegin to shownEnd.
 * Each edit or press moves the cursor and then calls Show, which picks that part, sets the label
 * and places the mark.
 */
#include "engine/ui/InputField.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"

namespace Engine {
REGISTER(InputField)

void InputField::Enabled() {
    Control::Enabled();
    // Typed characters must appear as they are and not act as marks.
    if (label) label->SetTakesMarks(false);
    Show();
}

void InputField::SetText(const std::string& value) {
    // Zero or less means no limit. Cutting comes before the comparison, so a longer value that is
    // cut to the present text reports no change.
    std::string cut = maxCharacters > 0 ? Engine::Text::Cut(value, 0, static_cast<std::size_t>(maxCharacters)) : value;
    if (cut == text) return;
    text = std::move(cut);
    // The cursor must be moved before Show, which scrolls to it.
    cursor.MoveTo(text, text.size());
    Show();
    onValueChanged(text);
}

void InputField::Type(std::string_view characters) {
    if (!Works()) return;
    const std::string before = text;
    const bool isOver = cursor.Type(text, characters, maxCharacters);
    Show();
    if (text != before) onValueChanged(text);
    if (!isOver) return;

    // Deselecting leads to OnDeselect, which reports the end itself. Only a field that is not
    // selected has to report it here.
    if (auto system = EventSystem::Current(); system && system->Selected() == Object())
        system->Select({});
    else
        onEndEdit(text);
}

void InputField::OnPointerDown(const std::shared_ptr<PointerData>& data) {
    Control::OnPointerDown(data);
    Vec2 point;
    if (!Works() || !data || !label || !label->Rect().ScreenToLocal(data->position, data->hit.camera, point)) return;

    const float x = point.x - label->Rect().Area().xMin - Start();
    // PlaceAt sees only the shown part, so its start is added: place 3 in a part that begins at 5
    // is place 8 of the text.
    cursor.MoveTo(text, shownBegin +
                            PlaceAt(x, label->Text(), [&](const std::string& part) { return label->AdvanceOf(part); }));
    Show();
}

void InputField::OnSelect(const std::shared_ptr<UiEventData>&) {
    isSelected = true;
    ShowCursor();
}

void InputField::OnDeselect(const std::shared_ptr<UiEventData>&) {
    isSelected = false;
    ShowCursor();
    onEndEdit(text);
}

void InputField::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty());
    if (!label) return;
    ScrollToCursor();
    label->SetText(text.substr(shownBegin, shownEnd - shownBegin));
    ShowCursor();
}

float InputField::WidthOf(std::size_t begin, std::size_t end) const {
    return static_cast<float>(label->AdvanceOf(text.substr(begin, end - begin)));
}

// Returns how far from the label's left edge its text begins.
float InputField::Start() const {
    // A label 100 wide with 60 of text leaves 40; a share of 0.5 puts the start at 20.
    const float room = label->Rect().LaidOutSize().x - WidthOf(shownBegin, shownEnd);
    return room * AlignmentShare(label->Alignment()).x;
}

// Chooses a part that fits the label and has the cursor in it. It moves no further than it must.
void InputField::ScrollToCursor() {
    float room = label->Rect().LaidOutSize().x;
    const auto take = [&](std::size_t begin, std::size_t end) {
        const float width = WidthOf(begin, end);
        if (begin == end || width > room) return false;
        room -= width;
        return true;
    };

    // Say letters are 10 wide, the label 50, and the text has 8. With the old begin at 2 and the
    // cursor at 8, five letters fit and 3 to 8 is shown. If the cursor then goes to 1, the part
    // becomes 1 to 6.
    const std::size_t wanted = std::min(shownBegin, cursor.Place());
    shownBegin = shownEnd = cursor.Place();
    const auto takeBefore = [&] {
        const std::size_t before = PlaceBefore(text, shownBegin);
        if (!take(before, shownBegin)) return false;
        shownBegin = before;
        return true;
    };
    while (shownBegin > wanted && takeBefore()) {
    }
    for (std::size_t after; take(shownEnd, after = PlaceAfter(text, shownEnd)); shownEnd = after) {
    }
    // After deleting at the end there may be room left, which earlier letters fill.
    while (shownEnd == text.size() && takeBefore()) {
    }
}

void InputField::ShowCursor() {
    constexpr float BarWidth = 2;
    constexpr float SelectionAlpha = 0.35f;

    // The mark is made at the first selection; until then there is nothing to hide.
    if (!label || (!isSelected && !mark)) return;
    if (!mark) {
        mark = Scene::New("Cursor", label->Object())->Add<Image>();
        // Otherwise the mark would catch presses meant for the field.
        mark->takesHits = false;
    }
    mark->SetEnabled(isSelected);

    const bool isAll = cursor.IsAllSelected();
    const auto height = static_cast<float>(label->Font()->LineHeight(label->FontSize()));
    const Vec2 anchor{0, 1 - AlignmentShare(label->Alignment()).y};
    UiRect& place = mark->Rect();
    place.SetAnchorMin(anchor);
    place.SetAnchorMax(anchor);
    place.SetPivot(anchor);
    // The width is never taken backwards, because ScrollToCursor keeps the cursor at or after
    // shownBegin.
    place.SetAnchoredPosition({Start() + (isAll ? 0 : WidthOf(shownBegin, cursor.Place())), 0});
    place.SetSize({isAll ? WidthOf(shownBegin, shownEnd) : BarWidth, height});
    mark->SetColor(label->Color().WithAlpha(label->Color().a * (isAll ? SelectionAlpha : 1)));
}
} // namespace Engine
