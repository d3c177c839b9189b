#pragma once
#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {
// Keys that stand among typed characters (Input::Typed), since their order matters.
namespace EditKey {
constexpr char SelectAll = '\x01'; // Control and A
constexpr char Copy = '\x03';
constexpr char Backspace = '\b';
constexpr char Enter = '\n';
constexpr char Left = '\x1C';
constexpr char Right = '\x1D';
constexpr char Home = '\x1E';
constexpr char End = '\x1F';
constexpr char Delete = '\x7F';
} // namespace EditKey

// The place in a text at which a person types, or all of it. The text belongs to whoever shows it, and may change
// in between. Places are counted in bytes.
class TextCursor {
  public:
    std::size_t Place() const { return place; }

    bool IsAllSelected() const { return isAllSelected; }

    void MoveTo(const std::string& text, std::size_t newPlace);

    // Edits the text by typed characters and keys. Characters beyond `maxCharacters` are dropped; 0 is any number.
    // Returns true if the enter key was among them: what follows it is dropped.
    bool Type(std::string& text, std::string_view typed, int maxCharacters = 0);

  private:
    void Press(char key, std::string& text);
    void Insert(std::string& text, std::string_view characters, int maxCharacters);
    void Erase(std::string& text, std::size_t begin, std::size_t end);

    std::size_t place = 0;
    bool isAllSelected = false;
};

// Return the next place between two characters, or the text's end.
std::size_t PlaceBefore(std::string_view text, std::size_t place);
std::size_t PlaceAfter(std::string_view text, std::size_t place);

// Returns the place that a click means, so far right of where the line begins.
std::size_t PlaceAt(float x, std::string_view line, const std::function<int(const std::string&)>& widthOf);
} // namespace Engine
