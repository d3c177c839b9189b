#include "app/devtools/build/ScriptTokens.h"
#include <algorithm>
#include <cctype>
#include <string>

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
constexpr std::string_view Catching[] = {"pcall", "xpcall"};

// Tells each token where it stands.
void MarkPlaces(std::span<Token> tokens) {
    struct Place {
        int table = -1;
        int call = -1;
        bool isCaught = false;
    };

    std::vector<Place> open{{}};
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        Token& token = tokens[i];
        if (IsAny(token, Closing) && open.size() > 1) open.pop_back();
        const bool isCalled = i > 0 && IsName(tokens[i - 1]);
        const int call = isCalled ? static_cast<int>(i) - 1 : open.back().call;
        token.table = open.back().table;
        token.call = token.kind == Token::String ? call : open.back().call;
        token.isCaught = open.back().isCaught;

        if (!IsAny(token, Opening)) continue;
        Place place{.isCaught = token.isCaught || (isCalled && IsAny(tokens[i - 1], Catching))};
        if (token.Is("(") || token.Is("{")) place.call = call;
        if (token.Is("{")) place.table = static_cast<int>(i);
        open.push_back(place);
    }
}
} // namespace

std::vector<Token> ReadTokens(std::string_view script) {
    std::vector<Token> tokens = Lexer(script).Read();
    MarkPlaces(tokens);
    return tokens;
}

bool IsName(const Token& token) { return token.kind == Token::Word && !IsAny(token, Keywords); }

bool IsMember(Tokens tokens, std::size_t at) { return at > 0 && (tokens[at - 1].Is(".") || tokens[at - 1].Is(":")); }

bool IsSet(Tokens tokens, std::size_t at) { return at + 1 < tokens.size() && tokens[at + 1].Is("="); }
} // namespace Game::ScriptCheck
