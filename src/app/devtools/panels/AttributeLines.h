#pragma once
#include "engine/text/Text.h"
#include <span>
#include <string>

class SchoolBaseController;

namespace Engine {
class UiText;
}

namespace Game {
// Writes the lines of the attribute panel one after the other, and empties the others. What lies beyond the last line
// is dropped.
class AttributeLines {
  public:
    explicit AttributeLines(std::span<const Engine::Ref<Engine::UiText>> lines) : texts(lines) {}

    // Goes on at this line, which may lie before the last one.
    void GoTo(int line);

    void Finish() { GoTo(static_cast<int>(texts.size())); }

    template <class... T>
    void Add(std::string_view pattern, const T&... values) {
        Write(Engine::Text::Format(pattern, values...));
    }

    // Adds a figure behind its label, which is a text below "gm.".
    template <class T>
    void AddFigure(const char* label, const T& value) {
        Add("{0}：{1}", Label(label), value);
    }

    // Adds a title above the next lines.
    void AddTitle(const char* label) { Add("========{0}========", Label(label)); }

    // Adds what lasts on a unit: its buffs, and its special states.
    void AddStates(const SchoolBaseController& unit);

    static std::string Label(const char* key);

  private:
    void Write(const std::string& text);

    std::span<const Engine::Ref<Engine::UiText>> texts;
    std::size_t next = 0;
};
} // namespace Game
