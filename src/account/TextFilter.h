#pragma once
#include <string>

namespace Game {
// Hides forbidden words.
class TextFilter {
  public:
    static std::u16string ToDBC(std::u16string input); // full-width characters as their usual, half-width ones
};
} // namespace Game
