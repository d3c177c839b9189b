#include "app/devtools/build/ScriptNames.h"
#include "core/Lua.h"
#include "engine/reflect/Type.h"
#include "engine/script/Lua.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <cctype>

namespace Game::ScriptCheck {
using namespace Engine;

namespace {
bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Calls the function with each word of a text.
template <class Function>
void ForEachWord(std::string_view text, Function&& function) {
    for (std::size_t at = 0; at < text.size();) {
        std::size_t end = at;
        while (end < text.size() && IsLetter(text[end])) ++end;
        if (end > at) function(std::string(text.substr(at, end - at)));
        at = end + 1;
    }
}

// Returns true for the table of all global variables.
bool IsGlobals(const Token& token) { return token.Is("_G") || token.Is("_ENV"); }

// Collects the names that a script declares.
class DeclarationReader {
  public:
    explicit DeclarationReader(Script& read) : script(read), tokens(read.tokens) {}

    void Read() {
        for (std::size_t i = 0; i < tokens.size(); ++i) {
            if (tokens[i].Is("local") || tokens[i].Is("for")) AddLocals(i + 1);
            if (tokens[i].Is("function")) {
                const bool isLocal = i > 0 && tokens[i - 1].Is("local");
                while (i + 1 < tokens.size() && !tokens[i + 1].Is("(")) ++i;
                if (IsName(tokens[i]) && !isLocal) Add(i);
                ++i;
                AddLocals(i + 1);
            }
            if (tokens[i].Is("=")) AddAssigned(i);
        }
    }

  private:
    // Adds "a, b <const>, c" from here on.
    void AddLocals(std::size_t at) {
        constexpr std::size_t AttributeTokens = 3; // "<", "const", ">"
        if (at < tokens.size() && tokens[at].Is("function")) ++at;
        while (at < tokens.size() && IsName(tokens[at])) {
            if (const std::string name(tokens[at].text); !script.locals.Add(name)) script.reused.Add(name);
            ++at;
            if (at < tokens.size() && tokens[at].Is("<")) at += AttributeTokens;
            if (at >= tokens.size() || !tokens[at].Is(",")) return;
            ++at;
        }
    }

    // Goes backwards through "a.b, c" to where two names meet without a sign in between.
    void AddAssigned(std::size_t at) {
        std::size_t first = at;
        while (first > 0 && IsName(tokens[first - 1])) {
            --first;
            if (first < 2 || !(tokens[first - 1].Is(",") || IsMember(tokens, first))) break;
            --first;
        }
        if (first > 0 && (tokens[first - 1].Is("local") || tokens[first - 1].Is("for"))) return;
        for (; first < at; ++first)
            if (IsName(tokens[first]) && (tokens[first + 1].Is(",") || tokens[first + 1].Is("="))) Add(first);
    }

    // What stands between the braces of a table is a member of it.
    void Add(std::size_t at) {
        const bool isMember = tokens[at].table >= 0 || IsMember(tokens, at);
        const bool isGlobal = !isMember || (at >= 2 && IsGlobals(tokens[at - 2]));
        (isGlobal ? script.globals : script.members).Add(tokens[at].text);
    }

    Script& script;
    const Tokens tokens;
};

// Returns the keys of these tables of the script host.
Words KeysOf(const std::string& tables) {
    const auto names = Game::Lua::lua->RunFor<std::string>(
        "local names = {} for _, keys in pairs {" + tables + "} do " +
            "for name in pairs(keys) do names[#names + 1] = tostring(name) end end return table.concat(names, '\\n')",
        "check");
    Words words;
    for (std::string& name : Text::Split(names, "\n")) words.Add(std::move(name));
    return words;
}

// Returns true for "Buy" in "function Shop.Buy()" and "function Buy()".
bool IsFunctionName(Tokens tokens, std::size_t at) {
    const bool isMethod = at >= 3 && tokens[at - 3].Is("function") && IsMember(tokens, at);
    return isMethod || (at > 0 && tokens[at - 1].Is("function"));
}

void AddAll(Words& words, const Words& others) {
    for (const std::string& word : others) words.Add(word);
}

// The parts of windows, keys and the like, which are checked themselves.
bool IsArgumentToCheck(Tokens tokens, std::size_t at) {
    constexpr std::string_view functions[] = {"Child", "Tap", "OnClick", "SetText", "SetTextByKey", "SetSprite", "Key"};
    return at >= 2 && tokens[at - 1].Is("(") &&
           std::ranges::find(functions, tokens[at - 2].text) != std::end(functions);
}
} // namespace

void Script::Read() {
    tokens = ReadTokens(text);
    DeclarationReader(*this).Read();
    for (const Token& token : tokens)
        if (token.kind == Token::String && std::ranges::all_of(token.text, IsLetter)) quoted.Add(token.text);
}

ScriptNames::ScriptNames(std::span<const Script> scripts) {
    AddProgram();
    for (const Script& script : scripts) AddScript(script);
    AddAll(members, globals);
}

void ScriptNames::AddProgram() {
    globals = KeysOf("_G, {self = 1, _ENV = 1}");
    modules = KeysOf("package.loaded, package.preload");
    // Those of the language's own tables, such as "format", and of lists and maps.
    members = KeysOf("string, table, math, os, io, debug, coroutine, utf8, package, {ForEach = 1}, os.date('*t'), "
                     "debug.getinfo(1)");
    for (const Type* type : Type::All()) {
        const std::vector<std::string> parts = Text::SplitAtAny(type->FullName(), ".+");
        globals.Add(parts[0]);
        for (const std::string& part : parts) members.Add(part);
        const auto add = [&](const auto& some) {
            for (const auto& member : some) members.Add(member.name);
        };
        add(type->fields);
        add(type->properties);
        add(type->methods);
        add(type->constants);
        add(type->enumerators);
    }
}

void ScriptNames::AddScript(const Script& script) {
    const Tokens tokens = script.tokens;
    AddAll(globals, script.globals);
    AddAll(members, script.members);
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string word(tokens[i].text);
        if (!IsSet(tokens, i) && !IsFunctionName(tokens, i)) read.Add(word);
        if (tokens[i].kind != Token::String) continue;

        if (!IsArgumentToCheck(tokens, i)) ForEachWord(word, [&](std::string part) { members.Add(std::move(part)); });
        const int call = tokens[i].call;
        if (call >= 0 && tokens[std::size_t(call)].Is("load")) // load('gold = 5')
            ForEachWord(word, [&](std::string part) { globals.Add(std::move(part)); });
        const bool isKey = i >= 2 && tokens[i - 1].Is("[");
        // package.preload['json'] = …
        if (isKey && (tokens[i - 2].Is("preload") || tokens[i - 2].Is("loaded"))) modules.Add(word);
        if (isKey && IsGlobals(tokens[i - 2])) globals.Add(word); // _G['Shop'] = …
    }
}
} // namespace Game::ScriptCheck
