#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/settings/TextFilterTb.h"
#include <string>

namespace Game {
// Finds forbidden words, in any case.
class TextFilter {
  public:
    // Loads the words on first use.
    static const TextFilter& Instance();

    // Returns the text with a '*' for each character of a forbidden word.
    std::string Filter(std::string_view input) const;
    // Returns false if the text holds a forbidden word.
    bool IsValid(std::string_view input) const;

    // Returns the text with full-width characters as their usual, half-width ones.
    static std::u16string ToDBC(std::u16string input);

    DESCRIBE_CLASS(TextFilter, ());

  private:
    struct Match {
        std::size_t start;
        std::size_t length;
    };

    TextFilter();
    // Returns all occurrences, in 16-bit units, by their start and then by their length.
    std::vector<Match> FindWords(std::string_view input) const;

    DoTextFilterTb::Lengths _indexes;
    DoTextFilterTb::Words _words;
};
} // namespace Game
