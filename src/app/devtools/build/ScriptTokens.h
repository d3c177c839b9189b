#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

// A script, taken apart for the checks.
namespace Game::ScriptCheck {
struct Token {
    enum Kind : std::uint8_t { Word, String, Sign } kind; // numbers are signs

    std::string_view text; // a string's lacks its quotes
    int line;
    int table = -1;          // the place of the brace between which and the next it stands as a member, or -1
    int call = -1;           // the place of the function's name among whose arguments it stands, or -1
    bool isOptional = false; // the script may pass it by, or catch its errors

    bool Is(std::string_view other) const { return kind != String && text == other; }
};

using Tokens = std::span<const Token>;

// Leaves comments out. The tokens refer to the text.
std::vector<Token> ReadTokens(std::string_view script);

// Tells something of the name at this place.
using NameTest = std::function<bool(std::size_t at)>;

// Marks what stands within "pcall", below a condition that never holds, as "if DEBUG then", or in a function that
// nobody calls. `isOff` tells whether a name always is false or nil, and `isUncalled` looks at that of a function.
void MarkOptional(std::span<Token> tokens, const NameTest& isOff, const NameTest& isUncalled);

bool IsName(const Token& token); // no keyword

// Returns true for "Gold" in "self.Gold" and "self:Gold()".
bool IsMember(Tokens tokens, std::size_t at);

// Returns true for a name that is given a value: "gold = 5".
bool IsSet(Tokens tokens, std::size_t at);

// Returns true if the script stops when this name has no value: it is called, indexed or calculated with.
bool FailsOnNil(Tokens tokens, std::size_t at);
} // namespace Game::ScriptCheck
