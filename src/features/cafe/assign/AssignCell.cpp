/*
 * Reads and changes one place of the assignment screen through the children of its scene object.
 * The texts, images and switches of those children are the only record of who is assigned, so
 * nothing has to be kept in step with them. Missing children, or no cell at all, give empty
 * results and make changes do nothing. The selected place is remembered in the settings store by
 * its object's name.
 */
#include "features/cafe/assign/AssignCell.h"
#include "engine/io/Settings.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"

using namespace Engine;

namespace {
constexpr const char* SelectedKey = "Key_Select"; // of the settings store: the name of the place's object
constexpr const char* NamePath = "name/Text";
constexpr const char* SelectedNamePath = "Select/Text";
constexpr const char* BadgeTextPath = "status/Text";
} // namespace

AssignCell AssignCell::Selected() {
    const std::string name = Settings::GetText(SelectedKey);
    return AssignCell(name.empty() ? Node() : Scene::Find(name));
}

// Clears the stored name only; the marker on the cell stays until ShowSelection turns it off.
void AssignCell::ForgetSelected() { Settings::SetText(SelectedKey, ""); }

std::string AssignCell::TextAt(const char* path) const {
    const Node child = cell ? cell->Child(path) : Node();
    const auto text = child ? child->Get<UiText>() : Ref<UiText>();
    return text ? text->Text() : "";
}

void AssignCell::SetTextAt(const char* path, const std::string& value) const {
    const Node child = cell ? cell->Child(path) : Node();
    if (const auto text = child ? child->Get<UiText>() : Ref<UiText>()) text->SetText(value);
}

void AssignCell::ShowAt(const char* path, bool isShown) const {
    if (const Node child = cell ? cell->Child(path) : Node()) child->SetActive(isShown);
}

std::string AssignCell::Area() const {
    Node room = cell; // ROOM/Scroll/grid/CELL
    // Three steps lead from the cell to its room. If the parents end sooner, the name is empty.
    for (int i = 0; i < 3 && room; ++i) room = room->Parent();
    return room ? room->Name() : "";
}

std::string AssignCell::Girl() const { return TextAt(NamePath); }

bool AssignCell::IsLocked() const {
    const Node lock = cell ? cell->Child("LOCK") : Node();
    return lock && lock->IsSwitchedOn();
}

// True if exactly one place of this grid has a girl, whichever place it is. The check of the area
// also proves that the cell and its parent exist, so the parent can be used without a test.
bool AssignCell::IsLastOfCafe() const {
    if (Area() != "caferoom") return false;
    int taken = 0;
    ForEach(cell->Parent(), [&](const AssignCell& place) { taken += !place.Girl().empty(); });
    return taken == 1;
}

Ref<Sprite> AssignCell::Icon() const {
    const Node child = cell ? cell->Child("Image") : Node();
    const auto image = child ? child->Get<Image>() : Ref<Image>();
    return image ? image->Sprite() : Ref<Sprite>();
}

void AssignCell::PutGirl(const std::string& name, const Ref<Sprite>& icon) const {
    const Node child = cell ? cell->Child("Image") : Node();
    if (const auto image = child ? child->Get<Image>() : Ref<Image>()) image->SetSprite(icon);
    ShowAt("Image", true);
    SetTextAt(NamePath, name);
    // The marker has its own copy of the name, and ShowSelection shows one or the other, so both
    // must change together.
    SetTextAt(SelectedNamePath, name);
}

void AssignCell::Select() const {
    Settings::SetText(SelectedKey, cell ? cell->Name() : "");
    ShowSelection(true);
}

void AssignCell::ShowSelection(bool isSelected) const {
    ShowAt("Select", isSelected);
    ShowAt(NamePath, !isSelected); // the marker has the name, too
}

std::string AssignCell::Empty() const {
    const std::string girl = Girl();
    PutGirl("", {});
    // PutGirl has just switched the image on, so hiding it has to come after. The name was read
    // before it was wiped.
    ShowAt("Image", false);
    return girl;
}

std::string AssignCell::Badge() const { return TextAt(BadgeTextPath); }

void AssignCell::SetBadge(const std::string& text, const Ref<Sprite>& sprite) const {
    const Node child = cell ? cell->Child("status") : Node();
    // Without a sprite the badge keeps its old picture, whereas an empty text hides the badge as a
    // whole.
    if (const auto image = child ? child->Get<Image>() : Ref<Image>(); image && sprite) image->SetSprite(sprite);
    SetTextAt(BadgeTextPath, text);
    ShowAt("status", !text.empty());
}
