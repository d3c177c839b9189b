#pragma once
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// A script, taken apart for the checks.
namespace Game::ScriptCheck {
struct Token {
    enum Kind : std::uint8_t { Word, String, Sign } kind; // numbers are signs

    std::string_view text; // a string's lacks its quotes
    int line;
    int table = -1;        // the place of the brace between which and the next it stands as a member, or -1
    int call = -1;         // the place of the function's name among whose arguments it stands, or -1
    bool isCaught = false; // stands within "pcall", which expects errors

    bool Is(std::string_view other) const { return kind != String && text == other; }
};

using Tokens = std::span<const Token>;

// Leaves comments out. The tokens refer to the text.
std::vector<Token> ReadTokens(std::string_view script);

bool IsName(const Token& token); // no keyword

// Returns true for "Gold" in "self.Gold" and "self:Gold()".
bool IsMember(Tokens tokens, std::size_t at);

// Returns true for a name that is given a value: "gold = 5".
bool IsSet(Tokens tokens, std::size_t at);
} // namespace Game::ScriptCheck
