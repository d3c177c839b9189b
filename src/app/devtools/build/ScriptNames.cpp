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
            if (!IsSet(tokens, at)) script.parameters.Add(tokens[at].text);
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
        const bool isGlobal = !isMember || (at >= 2 && tokens[at - 2].Is("_G"));
        (isGlobal ? script.globals : script.members).Add(tokens[at].text);
    }

    Script& script;
    const Tokens tokens;
};

// Returns the keys of these tables of the script host whose values pass the test.
Words KeysOf(const std::string& tables, const std::string& test = "true") {
    const std::string forEachKey = "for _, keys in pairs {" + tables + "} do for name, value in pairs(keys) do ";
    const std::string add = "if " + test + " then names[#names + 1] = tostring(name) end ";
    const auto names = Game::Lua::lua->RunFor<std::string>(
        "local names = {} " + forEachKey + add + "end end return table.concat(names, '\\n')", "check");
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

// A member has a "." in front.
std::string KeyOf(Tokens tokens, std::size_t at) {
    return (IsMember(tokens, at) ? "." : "") + std::string(tokens[at].text);
}

// Returns the names under which a value may be switched on: ".isOn" and "Debug.isOn" for a member.
std::vector<std::string> SwitchNames(Tokens tokens, std::size_t at) {
    const std::string name(tokens[at].text);
    const int brace = tokens[at].table;
    const bool isMember = IsMember(tokens, at) && !tokens[at - 2].Is("_G");
    if (!isMember && brace < 0) return {name};

    std::vector<std::string> names{"." + name};
    if (isMember)
        names.push_back(std::string(tokens[at - 2].text) + "." + name);
    else if (brace >= 2 && tokens[std::size_t(brace) - 1].Is("="))
        names.push_back(std::string(tokens[std::size_t(brace) - 2].text) + "." + name);
    return names;
}
} // namespace

void Script::Read() {
    tokens = ReadTokens(text);
    DeclarationReader(*this).Read();
    for (const Token& token : tokens)
        if (token.kind == Token::String && std::ranges::all_of(token.text, IsLetter)) quoted.Add(token.text);
}

ScriptNames::ScriptNames(std::span<Script> scripts) {
    AddProgram();
    for (const Script& script : scripts) AddScript(script);
    for (const Script& script : scripts) {
        AddTests(script);
        AddSwitches(script);
        FindMadeGlobals(script);
    }
    AddAll(members, globals);

    // What is called from a function that is called in turn, is found one round later.
    for (std::size_t before = called.size() + 1; before != called.size();) {
        before = called.size();
        for (Script& script : scripts) {
            MarkOptional(
                script.tokens, [&](std::size_t at) { return IsOff(script, at); },
                [&](std::size_t at) { return IsUncalled(script, at); });
            AddCalled(script);
        }
    }
}

bool ScriptNames::IsOff(const Script& script, std::size_t at) const {
    const std::string word(script.tokens[at].text);
    const bool isKnown =
        IsMember(script.tokens, at) ? members.contains(word) : globals.contains(word) || script.locals.contains(word);
    return !isKnown || std::ranges::any_of(SwitchNames(script.tokens, at), [&](const std::string& name) {
        return switches.contains(name) && !turnedOn.contains(name);
    });
}

// The program calls global functions, too, and those in global tables.
bool ScriptNames::IsUncalled(const Script& script, std::size_t at) const {
    const std::size_t owner = IsMember(script.tokens, at) ? at - 2 : at;
    return script.locals.contains(script.tokens[owner].text) && !called.contains(script.tokens[at].text);
}

void ScriptNames::AddCalled(const Script& script) {
    const Tokens tokens = script.tokens;
    for (std::size_t i = 0; i < tokens.size(); ++i)
        if (!tokens[i].isOptional && !IsSet(tokens, i) && !IsFunctionName(tokens, i)) called.Add(tokens[i].text);
}

void ScriptNames::AddProgram() {
    globals = KeysOf("_G, {self = 1, _ENV = 1}");
    switches = KeysOf("_G", "not value");
    modules = KeysOf("package.loaded, package.preload");
    windows = KeysOf("UI and UI.scripts");
    // Those of the language's own tables, such as "format", and of lists and maps.
    members = KeysOf("string, table, math, os, io, debug, coroutine, utf8, package, {ForEach = 1}");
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
    AddAll(declared, script.members);
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string word(tokens[i].text);
        const bool isFunction = IsFunctionName(tokens, i);
        if (!IsSet(tokens, i) && !isFunction) read.Add(word);
        const bool isFunctionSet = i + 4 < tokens.size() && IsSet(tokens, i) && tokens[i + 2].Is("function");
        if ((isFunction && tokens[i - 1].Is(":")) || (isFunctionSet && tokens[i + 4].Is("self"))) methods.Add(word);
        if (tokens[i].kind != Token::String) continue;

        if (!IsArgumentToCheck(tokens, i)) ForEachWord(word, [&](std::string part) { members.Add(std::move(part)); });
        const int call = tokens[i].call;
        if (call >= 0 && tokens[std::size_t(call)].Is("load")) // load('gold = 5')
            ForEachWord(word, [&](std::string part) { globals.Add(std::move(part)); });
        // package.preload['json'] = …
        const bool isKey = i >= 2 && tokens[i - 1].Is("[");
        if (isKey && (tokens[i - 2].Is("preload") || tokens[i - 2].Is("loaded"))) modules.Add(word);
    }
}

void ScriptNames::AddTests(const Script& script) {
    const Tokens tokens = script.tokens;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        if (!IsName(tokens[i])) continue;

        const std::string word(tokens[i].text);
        const bool isMember = IsMember(tokens, i);
        const bool isLocal = !isMember && script.locals.contains(word);
        if (!isLocal && !IsSet(tokens, i) && !FailsOnNil(tokens, i)) tested.Add(KeyOf(tokens, i));
    }
}

void ScriptNames::FindMadeGlobals(const Script& script) {
    const Tokens tokens = script.tokens;
    for (std::size_t i = 2; i + 3 < tokens.size(); ++i) {
        if (!tokens[i].Is("_G")) continue;
        const bool isGiven = tokens[i - 1].Is("(");
        const bool isRenamed = tokens[i - 1].Is("=") && tokens[i].table < 0;
        const bool isIndexed = tokens[i + 1].Is("[") && tokens[i + 2].kind != Token::String;
        const bool isJoined = tokens[i + 3].Is("..") && !tokens[i + 1].Is("."); // _G['Stage' .. number] = …
        copiesMembers |= isRenamed || isIndexed || (isGiven && tokens[i - 2].Is("rawset"));
        makesGlobals |= isJoined || (isGiven && tokens[i - 2].Is("setmetatable"));
    }
}

void ScriptNames::AddSwitches(const Script& script) {
    const Tokens tokens = script.tokens;
    AddAll(turnedOn, script.parameters);
    for (std::size_t i = 0; i + 2 < tokens.size(); ++i) {
        if (!IsName(tokens[i]) || !IsSet(tokens, i)) continue;
        const bool isOneOfSeveral = i > 0 && tokens[i - 1].Is(",") && tokens[i].table < 0; // "a, b = false, true"
        const bool isOff = !isOneOfSeveral && (tokens[i + 2].Is("false") || tokens[i + 2].Is("nil"));
        for (std::string& name : SwitchNames(tokens, i)) (isOff ? switches : turnedOn).Add(std::move(name));
    }
}

bool ScriptNames::StopsAt(const Script& script, std::size_t token) const {
    const std::string word(script.tokens[token].text);
    const bool isMember = IsMember(script.tokens, token);
    if (script.tokens[token].isOptional || !FailsOnNil(script.tokens, token)) return false;
    if (tested.contains(KeyOf(script.tokens, token)) || script.quoted.contains(word)) return false;
    if (isMember) return true;

    const bool hasOwnGlobals = script.locals.contains("_ENV") || script.globals.contains("_ENV");
    return !hasOwnGlobals && !makesGlobals && !(copiesMembers && members.contains(word));
}
} // namespace Game::ScriptCheck
