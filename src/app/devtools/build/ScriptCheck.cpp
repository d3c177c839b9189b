#include "app/devtools/build/ScriptCheck.h"
#include "app/devtools/build/Hint.h"
#include "app/devtools/build/NameCheck.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/reflect/Type.h"
#include "engine/script/Lua.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <cctype>

namespace Game::ScriptCheck {
using namespace Engine;

namespace {
using Words = OrderedSet<std::string>;

constexpr std::string_view Keywords[] = {"and",      "break",  "do",   "else", "elseif", "end",  "false", "for",
                                         "function", "goto",   "if",   "in",   "local",  "nil",  "not",   "or",
                                         "repeat",   "return", "then", "true", "until",  "while"};

struct Token {
    enum Kind : std::uint8_t { Word, String, Sign } kind;

    std::string_view text; // a string's lacks its quotes
    int line;

    bool Is(std::string_view other) const { return kind != String && text == other; }
};

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Takes a script apart. Numbers count as signs, and comments are left out.
class Lexer {
  public:
    explicit Lexer(std::string_view script) : text(script) {}

    std::vector<Token> Read() {
        while (at < text.size()) ReadOne();
        return std::move(tokens);
    }

  private:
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

bool IsName(const Token& token) {
    return token.kind == Token::Word && std::ranges::find(Keywords, token.text) == std::end(Keywords);
}

bool IsMember(std::span<const Token> tokens, std::size_t at) {
    return at > 0 && (tokens[at - 1].Is(".") || tokens[at - 1].Is(":"));
}

// "goto next", "::next::" and "local limit <const>" have words that name no value.
bool IsLabel(std::span<const Token> tokens, std::size_t at) {
    const bool isAttribute = tokens[at].Is("const") || tokens[at].Is("close");
    return at > 0 && (tokens[at - 1].Is("goto") || tokens[at - 1].Is("::") || (isAttribute && tokens[at - 1].Is("<")));
}

bool IsSet(std::span<const Token> tokens, std::size_t at) { return at + 1 < tokens.size() && tokens[at + 1].Is("="); }

// Knows in which block of a script a token stands.
class Blocks {
  public:
    // Goes on to the next token.
    void Follow(const Token& token) {
        if (token.Is("{") || token.Is("function") || token.Is("if") || token.Is("do") || token.Is("repeat"))
            open.push_back({token.Is("{"), ++count});
        if (!open.empty() && (token.Is("}") || token.Is("end") || token.Is("until"))) open.pop_back();
    }

    // Returns the number of the table whose members stand here, or 0 outside of one.
    int Table() const { return !open.empty() && open.back().isTable ? open.back().number : 0; }

  private:
    struct Block {
        bool isTable;
        int number;
    };

    std::vector<Block> open;
    int count = 0;
};

// The names that a script gives to something.
struct Declared {
    Words locals; // variables and parameters
    Words reused; // those that several places declare
    Words globals;
    Words members;

    explicit Declared(std::span<const Token> script) : tokens(script) {
        for (std::size_t i = 0; i < tokens.size(); ++i) {
            blocks.Follow(tokens[i]);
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
            if (const std::string name(tokens[at].text); !locals.Add(name)) reused.Add(name);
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
        (blocks.Table() != 0 || IsMember(tokens, at) ? members : globals).Add(std::string(tokens[at].text));
    }

    Blocks blocks;
    const std::span<const Token> tokens;
};

// Adds the classes' names and members.
void AddClasses(Words& words) {
    for (const Type* type : Type::All()) {
        for (std::string& part : Text::SplitAtAny(type->FullName(), ".+")) words.Add(std::move(part));
        for (const Field& field : type->fields) words.Add(std::string(field.name));
        for (const Property& property : type->properties) words.Add(std::string(property.name));
        for (const Method& method : type->methods) words.Add(std::string(method.name));
        for (const Constant& constant : type->constants) words.Add(std::string(constant.name));
        for (const Enumerator& value : type->enumerators) words.Add(std::string(value.name));
    }
}

// Returns what the language and the engine give to every script.
Words Globals(Engine::Lua& host) {
    const auto names = host.RunFor<std::string>("local names = {'self', '_ENV'}"
                                                "for name in pairs(_G) do names[#names + 1] = tostring(name) end "
                                                "return table.concat(names, ' ')",
                                                "check");
    Words words;
    for (std::string& name : Text::Split(names, " ")) words.Add(std::move(name));
    for (const Type* type : Type::All()) words.Add(Text::SplitAtAny(type->FullName(), ".+")[0]);
    return words;
}

// Returns the members of the language's own tables, such as "format", and of lists and maps.
Words LibraryMembers(Engine::Lua& host) {
    const auto names =
        host.RunFor<std::string>("local names = {'ForEach'}"
                                 "for _, name in ipairs {'string', 'table', 'math', 'os', 'io', 'debug',"
                                 "                       'coroutine', 'utf8', 'package'} do"
                                 "    for member in pairs(_G[name] or {}) do names[#names + 1] = member end "
                                 "end "
                                 "return table.concat(names, ' ')",
                                 "check");
    Words words;
    for (std::string& name : Text::Split(names, " ")) words.Add(std::move(name));
    return words;
}

bool LooksForObject(std::string_view function) {
    constexpr std::string_view functions[] = {"Child", "Tap", "OnClick", "SetText", "SetTextByKey", "SetSprite"};
    return std::ranges::find(functions, function) != std::end(functions);
}

bool IsChecked(std::string_view function) { return LooksForObject(function) || function == "Key"; }

constexpr Names Screens = Names::File("Resources/Prefabs/UI/{0}");
constexpr std::string_view Comics = "UI_Cartoon"; // the screen; it is given a comic's name

// Scripts make objects, too, mostly a numbered one for each entry of a list.
void CheckObject(const std::string& name, const Words& known, NameCheck& names, const std::string& place) {
    constexpr Names Objects[] = {Names::Part("Resources/*.prefab"), Names::Part("Scenes/*.scene")};
    const std::string kind = name.substr(0, name.find_last_not_of("0123456789") + 1);
    for (const std::string& one : {name, kind})
        if (one.empty() || one == ".." || known.contains(one) || names.Exists(Screens, one) ||
            std::ranges::any_of(Objects, [&](const Names& objects) { return names.Exists(objects, one); }))
            return;
    if (!names.CheckSpelling(Screens, name, place)) names.CheckSpelling(Objects[0], name, place);
}

// Checks a prefab, or a picture of a folder that there is; a script may also write pictures. Before either it may put a
// folder: "Meeting.prefab".
void CheckFile(const std::string& name, std::span<const std::string> files, NameCheck& names,
               const std::string& place) {
    if (name.find('%') != name.npos || name.starts_with('.')) return; // the script completes it
    const auto isAny = [&](const auto& test) { return std::ranges::any_of(files, test); };
    const std::string folder = "Resources/Textures/" + name.substr(0, name.find('/') + 1);
    const bool isPrefab = name.ends_with(".prefab");
    const bool isPicture = name.ends_with(".png") && name.find('/') != name.npos &&
                           isAny([&](const std::string& file) { return file.starts_with(folder); });
    if ((isPrefab || isPicture) && !isAny([&](const std::string& file) { return file.ends_with("/" + name); }))
        names.Check(isPrefab ? Names::Prefab : Names::Sprite, name, place);
}

// Levels give {genre, detail, particular, level, count}. Coins are in no table of items.
void CheckRewards(const std::string& file, const std::string& script, NameCheck& names) {
    constexpr std::string_view Coins = "15,1,1,1";
    const Text::Regex reward(R"(\{(\d+, *\d+, *\d+, *\d+), *\d+\})");
    int line = 0;
    for (const std::string& text : Text::Split(script, "\n")) {
        ++line;
        for (const Text::Regex::Groups& found : reward.FindAll(text))
            if (const std::string item = Text::Replace(found[1], " ", ""); item != Coins)
                names.Check(Names::Item, item, Text::Format("{0}:{1}", file, line));
    }
}

// What a string names. The function, or the screen, is the one that it is given to, if any:
// "window:Child('Board/Title')".
void CheckArgument(std::string_view function, const std::string& text, bool isWhole, const Words& known,
                   NameCheck& names, const std::string& place) {
    if (LooksForObject(function)) {
        std::vector<std::string> steps = Text::Split(text, "/");
        if (!isWhole) steps.pop_back(); // the script completes it
        for (const std::string& step : steps) CheckObject(step, known, names, place);
    }
    if (!isWhole) return;

    if (text.starts_with("UI_") && text.find('/') == text.npos) names.Check(Screens, text, place);
    static const Text::Regex script(R"(^[\w/]+\.lua$)");
    if (!script.Find(text).empty()) names.Check(Names::File("Lua/{0}"), text, place);
    if (function == Comics || function == "PlayFromMenu") names.Check(Names::File("Setting/Cartoon/{0}"), text, place);
    if (function == "require") names.Check(Names::File("Lua/{0}"), text, place);
    if (function == "Key" && !known.contains(text))
        Logger::Error("{0}: there is no key \"{1}\"{2}", place, text, NameCheck::Suggest(known, text));
    static const Text::Regex className(R"(^(?:Engine|Game)(?:[.+]\w+)+$)");
    if (className.Occurs(text) && !text.ends_with(".lua") && !Type::Find(text))
        Logger::Error("{0}: there is no class \"{1}\"", place, text);
}

void CheckWords(const std::string& file, std::span<const Token> tokens, const Words& locals, const Words& globals,
                const Words& members, NameCheck& names) {
    constexpr Names Parts = Names::Part("Resources/*.prefab"); // which a LuaBind gives to its screen's script
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string word(tokens[i].text);
        const bool isMember = IsMember(tokens, i);
        if (!IsName(tokens[i]) || IsSet(tokens, i) || IsLabel(tokens, i)) continue;
        const bool isKnown = isMember ? members.contains(word) || names.Exists(Parts, word)
                                      : globals.contains(word) || locals.contains(word);
        if (isKnown) continue;
        if (isMember && !NameCheck::IsMisspelt(members, word)) continue; // a server may send it

        std::string suggestion = NameCheck::Suggest(isMember ? members : locals, word);
        if (suggestion.empty() && !isMember) suggestion = NameCheck::Suggest(globals, word);
        Logger::Error("{0}:{1}: nothing is called \"{2}\"{3}", file, tokens[i].line, word, suggestion);
    }
}

// Returns the classes that a script has given short names: "local Audio, Scene = Game.Audio, Engine.Scene".
OrderedMap<std::string, const Type*> ShortClasses(std::span<const Token> tokens) {
    constexpr std::size_t ClassTokens = 3; // "Game", ".", "Audio"
    OrderedMap<std::string, const Type*> classes;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        if (!tokens[i].Is("local")) continue;
        std::vector<std::string_view> shortNames;
        std::size_t at = i + 1;
        for (; at + 1 < tokens.size() && IsName(tokens[at]) && tokens[at + 1].Is(","); at += 2)
            shortNames.push_back(tokens[at].text);
        if (at + 1 >= tokens.size() || !IsName(tokens[at]) || !tokens[at + 1].Is("=")) continue;
        shortNames.push_back(tokens[at].text);

        at += 2;
        for (const std::string_view shortName : shortNames) {
            if (at + ClassTokens >= tokens.size() || !tokens[at + 1].Is(".")) break;
            const bool isWhole = tokens[at + ClassTokens].Is(",") || tokens[at + ClassTokens].line > tokens[at].line;
            if (!isWhole) break;
            const std::string name = Text::Format("{0}.{1}", tokens[at].text, tokens[at + 2].text);
            if (const Type* type = Type::FindExact(name)) classes[std::string(shortName)] = type;
            at += ClassTokens + 1;
        }
    }
    return classes;
}

// Returns the names that scripts can write behind a class: "Game.Localization.Get".
Words MembersOf(const Type& type) {
    Words words;
    const auto add = [&words](const auto& members) {
        for (const auto& member : members) words.Add(std::string(member.name));
    };
    add(type.fields);
    add(type.properties);
    add(type.methods);
    add(type.constants);
    add(type.enumerators);
    for (const Base& base : type.bases)
        for (const std::string& member : MembersOf(base.type())) words.Add(member);
    return words;
}

// A class has no members but its own, and those that a script gives it.
void CheckClasses(const std::string& file, std::span<const Token> tokens, const Words& reused, const Words& declared) {
    const auto classes = ShortClasses(tokens);
    const auto hasNested = [](const Type& type, const std::string& name) {
        return Type::FindExact(Text::Replace(type.FullName(), "+", ".") + "." + name) != nullptr;
    };
    for (std::size_t i = 0; i + 3 < tokens.size(); ++i) {
        const Type* const* type = classes.Find(tokens[i].text);
        const std::string member(tokens[i + 2].text);
        const bool isCall = tokens[i + 1].Is(".") && tokens[i + 3].Is("(");
        if (!type || IsMember(tokens, i) || !isCall || declared.contains(member)) continue;
        if (reused.contains(std::string(tokens[i].text))) continue; // elsewhere it's something else
        if (const Words known = MembersOf(**type); !known.contains(member) && !hasNested(**type, member))
            Logger::Error("{0}:{1}: {2} has no \"{3}\"{4}", file, tokens[i].line, (*type)->FullName(), member,
                          NameCheck::Suggest(known, member));
    }
}

// A variable that is set, but that no script reads, and that has nearly a local one's name, was meant to be that.
void CheckSet(const std::string& file, std::span<const Token> tokens, const Declared& declared, const Words& read) {
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string word(tokens[i].text);
        const bool isVariable = IsName(tokens[i]) && IsSet(tokens, i) && !IsMember(tokens, i) &&
                                declared.globals.contains(word) && !declared.locals.contains(word);
        if (!isVariable || read.contains(word)) continue;
        for (const std::string& local : declared.locals)
            if (Text::Distance(word, local) == 1)
                Logger::Error("{0}:{1}: nothing reads \"{2}\"; did you mean \"{3}\"?", file, tokens[i].line, word,
                              local);
    }
}

// What a script gives to one thing: the members between the braces of a table, or behind "screen.", with their lines.
using Members = OrderedMap<std::string, int>;

std::vector<Members> MembersIn(std::span<const Token> tokens) {
    OrderedMap<std::string, Members> things;
    Blocks blocks;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        blocks.Follow(tokens[i]);
        if (!IsName(tokens[i])) continue;
        const bool isMethod = i >= 3 && tokens[i - 3].Is("function");
        std::string thing;
        if (i >= 2 && IsMember(tokens, i) && IsName(tokens[i - 2]) && (IsSet(tokens, i) || isMethod))
            thing = tokens[i - 2].text;
        else if (IsSet(tokens, i) && blocks.Table() != 0)
            thing = std::to_string(blocks.Table());
        if (!thing.empty()) things[thing].try_emplace(std::string(tokens[i].text), tokens[i].line);
    }
    std::vector<Members> all;
    for (auto& [name, members] : things) all.push_back(std::move(members));
    return all;
}

// Returns true if two letters have changed places, or a long word lacks one or has one too many. Other words that
// differ in a letter both mean something: "lives" and "lines", "star" and "stars".
bool IsSlip(std::string word, std::string other) {
    constexpr std::size_t MinLetters = 5;
    if (Text::Distance(word, other) != 1) return false;
    if (word.size() != other.size())
        return std::min(word.size(), other.size()) >= MinLetters && word + "s" != other && other + "s" != word;
    std::ranges::sort(word);
    std::ranges::sort(other);
    return word == other;
}

bool ShareMember(const Members& one, const Members& other) {
    return std::ranges::any_of(one, [&](const auto& member) { return other.contains(member.first); });
}

// A member that only one thing has, and that no script reads, was meant to be a usual one if things that have that one
// resemble this: {order = 20, Oepn = …}.
void CheckRareMembers(const std::string& file, std::span<const Members> inFile, std::span<const Members> everywhere,
                      const Words& read) {
    constexpr int Usual = 5; // things
    OrderedMap<std::string, int> uses;
    for (const Members& members : everywhere)
        for (const auto& [name, line] : members) ++uses[name];

    for (const Members& members : inFile)
        for (const auto& [name, line] : members) {
            if (uses.Get(name) != 1 || read.contains(name)) continue;
            for (const auto& [other, count] : uses) {
                if (count < Usual || members.contains(other) || !IsSlip(name, other)) continue;
                if (std::ranges::any_of(everywhere, [&](const Members& others) {
                        return others.contains(other) && ShareMember(members, others);
                    }))
                    Hint("{0}:{1}: nothing reads \"{2}\"; did you mean \"{3}\"?", file, line, name, other);
            }
        }
}

// A local variable that nothing uses, and that has nearly the name of another variable, was meant to be that.
void CheckUnused(const std::string& file, std::span<const Token> tokens, const Declared& declared) {
    OrderedMap<std::string, int> uses;
    for (std::size_t i = 0; i < tokens.size(); ++i)
        if (IsName(tokens[i]) && !IsMember(tokens, i)) ++uses[std::string(tokens[i].text)];
    for (const std::string& local : declared.locals) {
        if (uses.Get(local) != 1) continue;
        for (const auto& [other, count] : uses)
            if (count > 1 && !declared.locals.contains(other) && Text::Distance(local, other) == 1 &&
                !Text::EqualInAnyCase(local, other)) // "map" beside "Map"
                Logger::Error("{0}: nothing uses \"{1}\"; did you mean \"{2}\"?", file, local, other);
    }
}

void CheckStrings(const std::string& file, std::span<const Token> tokens, const Words& known,
                  std::span<const std::string> files, NameCheck& names) {
    for (std::size_t i = 2; i + 1 < tokens.size(); ++i) {
        if (tokens[i].kind != Token::String) continue;
        const bool isComic = tokens[i - 1].Is(",") && tokens[i - 2].text == Comics;
        const bool isArgument = isComic || (tokens[i - 1].Is("(") && IsName(tokens[i - 2]));
        const bool isWhole = !tokens[i - 1].Is("..") && !tokens[i + 1].Is("..");
        const std::string text(tokens[i].text);
        const std::string place = Text::Format("{0}:{1}", file, tokens[i].line);
        CheckArgument(isArgument ? tokens[i - 2].text : "", text, isWhole, known, names, place);
        if (isWhole) CheckFile(text, files, names, place);
    }
}

// Adds the words in strings, but not those that are to be checked: what a column, a message or a new object is called.
void AddQuoted(Words& words, std::span<const Token> tokens) {
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string_view text = tokens[i].text;
        const bool isArgument = i >= 2 && tokens[i - 1].Is("(") && IsChecked(tokens[i - 2].text);
        if (tokens[i].kind != Token::String || isArgument) continue;

        for (std::size_t at = 0; at < text.size();) {
            std::size_t end = at;
            while (end < text.size() && IsLetter(text[end])) ++end;
            if (end > at) words.Add(std::string(text.substr(at, end - at)));
            at = end + 1;
        }
    }
}

// Each window's script is called like its prefab: "UI.scripts.UI_Shop".
void CheckWindows(const std::string& file, std::span<const Token> tokens, NameCheck& names) {
    for (std::size_t i = 2; i < tokens.size(); ++i)
        if (tokens[i - 2].text == "scripts" && tokens[i - 1].Is(".") && tokens[i].text.starts_with("UI_"))
            names.Check(Screens, std::string(tokens[i].text), Text::Format("{0}:{1}", file, tokens[i].line));
}
} // namespace

void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files) {
    struct Script {
        std::string name;
        std::string text;
        std::vector<Token> tokens;
    };

    std::vector<Script> scripts;
    for (const std::string& file : files)
        if (file.ends_with(".lua")) scripts.push_back({file, File::ReadText(content + "/" + file), {}});
    Engine::Lua& host = *Game::Lua::lua; // runs the game's start scripts, and knows what the program gives them
    Words globals = Globals(host);
    Words members = LibraryMembers(host);
    AddClasses(members);
    Words declaredMembers; // by scripts
    Words read;
    std::vector<Members> things;
    std::vector<Declared> declared;
    for (Script& script : scripts) {
        script.tokens = Lexer(script.text).Read();
        declared.emplace_back(script.tokens);
        for (const std::string& name : declared.back().globals) globals.Add(name);
        for (const std::string& name : declared.back().members) {
            members.Add(name);
            declaredMembers.Add(name);
        }
        for (std::size_t i = 0; i < script.tokens.size(); ++i) {
            const bool isMethod = i >= 3 && script.tokens[i - 3].Is("function") && IsMember(script.tokens, i);
            if (!IsSet(script.tokens, i) && !isMethod) read.Add(std::string(script.tokens[i].text));
        }
        for (Members& members : MembersIn(script.tokens)) things.push_back(std::move(members));
        AddQuoted(members, script.tokens);
    }
    for (const std::string& name : globals) members.Add(name);

    for (std::size_t i = 0; i < scripts.size(); ++i) {
        const Script& script = scripts[i];
        CheckWords(script.name, script.tokens, declared[i].locals, globals, members, names);
        CheckClasses(script.name, script.tokens, declared[i].reused, declaredMembers);
        CheckSet(script.name, script.tokens, declared[i], read);
        CheckRareMembers(script.name, MembersIn(script.tokens), things, read);
        CheckUnused(script.name, script.tokens, declared[i]);
        CheckStrings(script.name, script.tokens, members, files, names);
        if (script.name == "Lua/Levels.lua") CheckRewards(script.name, script.text, names);
        CheckWindows(script.name, script.tokens, names);
    }
}
} // namespace Game::ScriptCheck
