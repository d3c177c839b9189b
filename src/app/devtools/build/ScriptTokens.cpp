#include "app/devtools/build/ScriptTokens.h"
#include <algorithm>
#include <cctype>
#include <string>
#include <utility>

namespace Game::ScriptCheck {
namespace {
constexpr std::string_view Keywords[] = {"and",      "break",  "do",   "else", "elseif", "end",  "false", "for",
                                         "function", "goto",   "if",   "in",   "local",  "nil",  "not",   "or",
                                         "repeat",   "return", "then", "true", "until",  "while"};

template <std::size_t Count>
bool IsAny(const Token& token, const std::string_view (&words)[Count]) {
    return token.kind != Token::String && std::ranges::find(words, token.text) != std::end(words);
}

class Lexer {
  public:
    explicit Lexer(std::string_view script) : text(script) {}

    std::vector<Token> Read() {
        while (at < text.size()) ReadOne();
        tokens.push_back({Token::Sign, "", line}); // each one of the script has a next one
        return std::move(tokens);
    }

  private:
    static bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

    void ReadOne() {
        const char c = text[at];
        if (c == '\n') ++line;
        if (std::isspace(static_cast<unsigned char>(c))) {
            ++at;
        } else if (text.substr(at).starts_with("--")) {
            at += 2;
            if (const std::size_t length = BracketLength(); length > 0)
                Skip(length);
            else
                at = std::min(text.find('\n', at), text.size());
        } else if (const std::size_t length = BracketLength(); length > 0) {
            Add(Token::String, length);
        } else if (c == '\'' || c == '"') {
            std::size_t end = at + 1;
            while (end < text.size() && text[end] != c) end += text[end] == '\\' ? 2 : 1;
            ++at;
            Add(Token::String, std::min(end, text.size()) - at);
            ++at;
        } else if (IsLetter(c)) {
            std::size_t end = at;
            while (end < text.size() && IsLetter(text[end])) ++end;
            Add(std::isdigit(static_cast<unsigned char>(c)) ? Token::Sign : Token::Word, end - at);
        } else {
            constexpr std::string_view Long[] = {"...", "..", "==", "~=", "<=", ">=", "::"};
            const auto sign = std::ranges::find_if(Long, [&](auto one) { return text.substr(at).starts_with(one); });
            Add(Token::Sign, sign == std::end(Long) ? 1 : sign->size());
        }
    }

    // Returns the length of a "[[…]]" or "[=[…]=]" that begins here, or 0.
    std::size_t BracketLength() const {
        if (at >= text.size() || text[at] != '[') return 0;
        const std::size_t second = text.find_first_not_of('=', at + 1);
        if (second == text.npos || text[second] != '[') return 0;
        const std::string close = "]" + std::string(second - at - 1, '=') + "]";
        const std::size_t end = text.find(close, second);
        return (end == text.npos ? text.size() : end + close.size()) - at;
    }

    void Add(Token::Kind kind, std::size_t length) {
        tokens.push_back({kind, text.substr(at, length), line});
        Skip(length);
    }

    void Skip(std::size_t length) {
        const std::string_view passed = text.substr(at, length);
        line += static_cast<int>(std::ranges::count(passed, '\n'));
        at += length;
    }

    const std::string_view text;
    std::size_t at = 0;
    int line = 1;
    std::vector<Token> tokens;
};

constexpr std::string_view Opening[] = {"(", "[", "{", "function", "if", "do", "repeat"};
constexpr std::string_view Closing[] = {")", "]", "}", "end", "until"};

// Tells each token in which table and call it stands.
void MarkPlaces(std::span<Token> tokens) {
    struct Place {
        int table = -1;
        int call = -1;
    };

    std::vector<Place> open{{}};
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        Token& token = tokens[i];
        if (IsAny(token, Closing) && open.size() > 1) open.pop_back();
        const bool isCalled = i > 0 && IsName(tokens[i - 1]);
        const int call = isCalled ? static_cast<int>(i) - 1 : open.back().call;
        token.table = open.back().table;
        token.call = token.kind == Token::String ? call : open.back().call;

        if (!IsAny(token, Opening)) continue;
        if (token.Is("("))
            open.push_back({.call = call});
        else if (token.Is("{"))
            open.push_back({.table = static_cast<int>(i), .call = call});
        else
            open.push_back({});
    }
}

// Returns where a value such as "self.isOpen" begins.
std::size_t StartOf(Tokens tokens, std::size_t at) {
    while (at >= 2 && IsMember(tokens, at)) at -= 2;
    return at;
}

// Returns true if a whole value ends here that always is false or nil: "DEBUG", but not "x == nil".
bool EndsOff(Tokens tokens, std::size_t at, const NameTest& isOff) {
    constexpr std::string_view Before[] = {"=",   "(",  ",",  "{",      "[",     "return",
                                           "and", "or", "if", "elseif", "while", "until"};
    const std::size_t start = StartOf(tokens, at);
    const bool isWhole = start == 0 || IsAny(tokens[start - 1], Before);
    return isWhole && (tokens[at].Is("false") || tokens[at].Is("nil") || (IsName(tokens[at]) && isOff(at)));
}

// Returns the place of "Buy" in "function Shop.Buy()", or that of the keyword if the function has no name.
std::size_t FunctionName(Tokens tokens, std::size_t at) {
    while (at + 1 < tokens.size() && !tokens[at + 1].Is("(")) ++at;
    return at;
}

enum class Outcome { Unknown, Holds, Fails };

// Returns what always becomes of the condition between "if" and "then": "not DEBUG", "DEBUG and self.isOpen".
Outcome Judge(Tokens tokens, std::size_t first, std::size_t end, const NameTest& isOff) {
    Outcome outcome = Outcome::Unknown;
    int depth = 0;
    for (std::size_t i = first; i < end; ++i) {
        if (IsAny(tokens[i], Opening)) ++depth;
        if (IsAny(tokens[i], Closing)) --depth;
        if (depth > 0) continue;
        if (tokens[i].Is("or")) return Outcome::Unknown;
        if (tokens[i].Is("_VERSION")) return Outcome::Fails; // most likely, what follows is for another one
        if ((i + 1 == end || tokens[i + 1].Is("and")) && EndsOff(tokens, i, isOff)) outcome = Outcome::Fails;
    }
    const bool isNegated = tokens[first].Is("not") && StartOf(tokens, end - 1) == first + 1;
    return isNegated && IsName(tokens[end - 1]) && isOff(end - 1) ? Outcome::Holds : outcome;
}
} // namespace

std::vector<Token> ReadTokens(std::string_view script) {
    std::vector<Token> tokens = Lexer(script).Read();
    MarkPlaces(tokens);
    return tokens;
}

void MarkOptional(std::span<Token> tokens, const NameTest& isOff, const NameTest& isUncalled) {
    struct Block {
        bool isOptional = false;
        bool isEntered = false; // always: its condition holds, or it has none
        int skippedLine = 0;    // on which "DEBUG and" stands, up to an "or"
        std::size_t condition = 0;
    };

    std::vector<Block> open{{}};
    bool isLoop = false; // the next "do" begins one
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        Token& token = tokens[i];
        if (IsAny(token, Closing) && open.size() > 1) open.pop_back();
        if (token.Is("else") || token.Is("elseif")) open.back() = {open.size() > 1 && open[open.size() - 2].isOptional};
        // What follows "if not DEBUG then return end" or "do return end" is never reached.
        if (token.Is("return") && open.back().isEntered) open[open.size() - 2].isOptional = true;
        if (token.Is("and") && i > 0 && EndsOff(tokens, i - 1, isOff)) open.back().skippedLine = token.line;
        if (token.Is("or") || token.Is(",")) open.back().skippedLine = 0;
        token.isOptional = open.back().isOptional || open.back().skippedLine == token.line;

        const bool isCaught = token.Is("(") && i > 0 && (tokens[i - 1].Is("pcall") || tokens[i - 1].Is("xpcall"));
        const std::size_t name = token.Is("function") ? FunctionName(tokens, i) : i;
        if (IsAny(token, Opening)) open.push_back({token.isOptional || isCaught || (name > i && isUncalled(name))});
        if (token.Is("for") || token.Is("while")) isLoop = true;
        if (token.Is("do")) open.back().isEntered = !std::exchange(isLoop, false);
        if (token.Is("if") || token.Is("elseif")) open.back().condition = i + 1;
        if (token.Is("then")) {
            const Outcome outcome = Judge(tokens, open.back().condition, i, isOff);
            open.back().isOptional |= outcome == Outcome::Fails;
            open.back().isEntered = outcome == Outcome::Holds;
        }
    }
}

bool IsName(const Token& token) { return token.kind == Token::Word && !IsAny(token, Keywords); }

bool IsMember(Tokens tokens, std::size_t at) { return at > 0 && (tokens[at - 1].Is(".") || tokens[at - 1].Is(":")); }

bool IsSet(Tokens tokens, std::size_t at) { return at + 1 < tokens.size() && tokens[at + 1].Is("="); }

bool FailsOnNil(Tokens tokens, std::size_t at) {
    constexpr std::string_view Uses[] = {"(", "{", "[", ".", ":"};
    constexpr std::string_view Sums[] = {"+", "-", "*", "/", "%", "^", "..", "<", ">", "<=", ">="};
    if (at + 1 < tokens.size()) {
        const Token& next = tokens[at + 1];
        if (next.kind == Token::String || IsAny(next, Uses) || IsAny(next, Sums)) return true;
    }
    return !IsMember(tokens, at) && at > 0 && (IsAny(tokens[at - 1], Sums) || tokens[at - 1].Is("#"));
}
} // namespace Game::ScriptCheck
