#pragma once
#include "core/SimpleDictionary.h"
#include <cstdint>
#include <string>

namespace Game {
// The forbidden words of Language/ignore/textfilter.txt, one a line, ready for a quick search. Characters are 16-bit
// units.
class DoTextFilterTb {
  public:
    // By first character: bit n - 1 is set when a word of n characters begins with it.
    using Lengths = SimpleDictionary<char16_t, std::uint32_t>;
    // By length and first character.
    using Words = SimpleDictionary<int, SimpleDictionary<char16_t, std::vector<std::u16string>>>;

    static void ToObject(Lengths& indexes, Words& words);                        // adds to both
    static std::vector<std::u16string> subStrOver32(const std::u16string& text); // pieces of at most 32
};
} // namespace Game
