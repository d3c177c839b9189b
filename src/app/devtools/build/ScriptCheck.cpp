#include "app/devtools/build/ScriptCheck.h"
#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/ScriptNames.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Type.h"
#include "engine/script/Lua.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Game::ScriptCheck {
using namespace Engine;

namespace {
constexpr Names Screens = Names::File("Resources/Prefabs/UI/{0}");
constexpr Names Scripts = Names::File("Lua/{0}");

// Returns the classes that a script has given short names: "local Audio, Scene = Game.Audio, Engine.Scene".
OrderedMap<std::string, const Type*> ShortClasses(Tokens tokens) {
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
        for (const auto& member : members) words.Add(member.name);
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

// What a script gives to one thing: the members between the braces of a table, or behind "screen.", with their places.
using Members = OrderedMap<std::string, std::size_t>;

std::vector<Members> MembersIn(Tokens tokens) {
    OrderedMap<std::string, Members> things;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        if (!IsName(tokens[i])) continue;
        const bool isMethod = i >= 3 && tokens[i - 3].Is("function");
        std::string thing;
        if (i >= 2 && IsMember(tokens, i) && IsName(tokens[i - 2]) && (IsSet(tokens, i) || isMethod))
            thing = tokens[i - 2].text;
        else if (IsSet(tokens, i) && tokens[i].table >= 0)
            thing = std::to_string(tokens[i].table);
        if (!thing.empty()) things[thing].try_emplace(std::string(tokens[i].text), i);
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
    word = Text::Lower(word);
    other = Text::Lower(other);
    if (word.size() != other.size())
        return std::min(word.size(), other.size()) >= MinLetters && word + "s" != other && other + "s" != word;
    std::ranges::sort(word);
    std::ranges::sort(other);
    return word == other;
}

bool IsSlip(const std::string& word, const Words& others) {
    return std::ranges::any_of(others, [&](const std::string& other) { return IsSlip(word, other); });
}

bool ShareMember(const Members& one, const Members& other) {
    return std::ranges::any_of(one, [&](const auto& member) { return other.contains(member.first); });
}

// Looks at one script, beside what the others declare.
class Checker {
  public:
    Checker(const Script& oneScript, const ScriptNames& allNames, std::span<const Members> allThings,
            std::span<const std::string> contentFiles, NameCheck& nameCheck)
        : script(oneScript), tokens(oneScript.tokens), known(allNames), things(allThings), files(contentFiles),
          names(nameCheck) {}

    void Run() const {
        CheckWords();
        CheckSet();
        CheckRareMembers();
        CheckUnused();
        CheckStrings();
        CheckWindows();
    }

  private:
    template <class... T>
    void Tell(std::size_t at, std::string_view problem, const T&... arguments) const {
        constexpr std::size_t MaxLines = 3; // of one name, which may stand in many
        const std::string hint = Text::Format(problem, arguments...);
        OrderedSet<int>& lines = told[hint];
        if (lines.size() < MaxLines && lines.Add(tokens[at].line)) Log::Hint(PlaceOf(at) + ": " + hint);
    }

    // Hints at a word that means nothing. If it may be of another kind, such as the event "UI_CLICK", or the script
    // catches errors, it has to resemble one that means something.
    void Check(std::size_t at, const Names& kind, const std::string& word, bool isOfKind = true) const {
        if (isOfKind && !tokens[at].isCaught)
            names.CheckGuess(kind, word, PlaceOf(at));
        else
            names.CheckSpelling(kind, word, PlaceOf(at));
    }

    std::string PlaceOf(std::size_t at) const { return Text::Format("{0}:{1}", script.name, tokens[at].line); }

    void CheckWords() const {
        for (std::size_t i = 0; i < tokens.size(); ++i) {
            if (!IsName(tokens[i]) || IsSet(tokens, i) || IsLabel(i)) continue;
            if (const Type* type = ClassBefore(i))
                CheckClass(*type, i);
            else if (IsMember(tokens, i))
                CheckMember(i);
            else
                CheckVariable(i);
        }
    }

    void CheckVariable(std::size_t at) const {
        const std::string word(tokens[at].text);
        if (known.globals.contains(word) || script.locals.contains(word)) return;
        if (MayBeMissing(at) && !IsSlip(word, script.locals) && !IsSlip(word, known.globals)) return;
        std::string suggestion = NameCheck::Suggest(script.locals, word);
        if (suggestion.empty()) suggestion = NameCheck::Suggest(known.globals, word);
        Tell(at, "nothing is called \"{0}\"{1}", word, suggestion);
    }

    // Members that resemble nothing may come from a server.
    void CheckMember(std::size_t at) const {
        constexpr Names Parts = Names::Part("Resources/*.prefab"); // which a LuaBind gives to its screen's script
        const std::string word(tokens[at].text);
        if (known.members.contains(word) || !NameCheck::IsMisspelt(known.members, word)) return;
        if (names.Exists(Parts, word) || (MayBeMissing(at) && !IsSlip(word, known.members))) return;
        Tell(at, "nothing is called \"{0}\"{1}", word, NameCheck::Suggest(known.members, word));
    }

    // Returns true if the script catches errors, or looks elsewhere whether there is such a thing: "if Steam then".
    bool MayBeMissing(std::size_t at) const {
        const std::string word(tokens[at].text);
        return tokens[at].isCaught || tested.contains(word) || script.quoted.contains(word);
    }

    Words FindTested() const {
        constexpr std::string_view Before[] = {"not", "and", "or"};
        Words found;
        for (std::size_t i = 1; i < tokens.size(); ++i) {
            if (!IsName(tokens[i])) continue;
            std::size_t start = i;
            while (start > 2 && IsMember(tokens, start)) start -= 2;
            const bool isOperand = std::ranges::find(Before, tokens[start - 1].text) != std::end(Before);
            if (isOperand || IsCompared(i) || FunctionOf(i) == "type") found.Add(tokens[i].text);
        }
        return found;
    }

    // A class has no functions but its own. The script host also knows nested classes, such as "Game.Map.Info()".
    void CheckClass(const Type& type, std::size_t at) const {
        const std::string function(tokens[at].text);
        const Words own = MembersOf(type);
        const std::string path = Text::Format("{0}.{1}", Text::Replace(type.FullName(), "+", "."), function);
        if (own.contains(function) || (MayBeMissing(at) && !IsSlip(function, own))) return;
        if (Game::Lua::lua->RunFor<bool>("return " + path + " == nil", "check"))
            Tell(at, "{0} has no \"{1}\"{2}", type.FullName(), function, NameCheck::Suggest(own, function));
    }

    // Returns the class whose function is called here, as "Audio.Play()" or "Game.Audio.Play()", or null.
    const Type* ClassBefore(std::size_t at) const {
        const bool isCall = at + 1 < tokens.size() && tokens[at + 1].Is("(");
        if (!isCall || at < 2 || !tokens[at - 1].Is(".")) return nullptr;
        const std::string name(tokens[at - 2].text);
        const bool isOtherToo = script.reused.contains(name) || script.globals.contains(name); // "Audio = MyAudio"
        if (!IsMember(tokens, at - 2)) return isOtherToo ? nullptr : classes.Get(name);
        if (at < 4 || IsMember(tokens, at - 4) || script.locals.contains(tokens[at - 4].text)) return nullptr;
        return Type::FindExact(Text::Format("{0}.{1}", tokens[at - 4].text, name));
    }

    // "goto next", "::next::" and "local limit <const>" have words that name no value.
    bool IsLabel(std::size_t at) const {
        const bool isAttribute = tokens[at].Is("const") || tokens[at].Is("close");
        return at > 0 &&
               (tokens[at - 1].Is("goto") || tokens[at - 1].Is("::") || (isAttribute && tokens[at - 1].Is("<")));
    }

    // A variable that is set, but that no script reads, and that has nearly a local one's name, may be meant to be
    // that.
    void CheckSet() const {
        for (std::size_t i = 0; i < tokens.size(); ++i) {
            const std::string word(tokens[i].text);
            const bool isVariable = IsName(tokens[i]) && IsSet(tokens, i) && !IsMember(tokens, i) &&
                                    script.globals.contains(word) && !script.locals.contains(word);
            if (!isVariable || known.read.contains(word)) continue;
            for (const std::string& local : script.locals)
                if (Text::Distance(word, local) == 1)
                    Tell(i, "nothing reads \"{0}\"; did you mean \"{1}\"?", word, local);
        }
    }

    // A member that only one thing has, and that no script reads, may be meant to be a usual one if things that have
    // that one resemble this: {order = 20, Oepn = …}.
    void CheckRareMembers() const {
        constexpr int Usual = 5; // things
        OrderedMap<std::string, int> uses;
        for (const Members& members : things)
            for (const auto& [name, place] : members) ++uses[name];

        for (const Members& members : MembersIn(tokens))
            for (const auto& [name, place] : members) {
                if (uses.Get(name) != 1 || known.read.contains(name)) continue;
                for (const auto& [other, count] : uses) {
                    if (count < Usual || members.contains(other) || !IsSlip(name, other)) continue;
                    if (std::ranges::any_of(things, [&](const Members& others) {
                            return others.contains(other) && ShareMember(members, others);
                        }))
                        Tell(place, "nothing reads \"{0}\"; did you mean \"{1}\"?", name, other);
                }
            }
    }

    // A local variable that nothing uses, and that has nearly the name of another variable, may be meant to be that.
    void CheckUnused() const {
        OrderedMap<std::string, std::vector<std::size_t>> uses;
        for (std::size_t i = 0; i < tokens.size(); ++i)
            if (IsName(tokens[i]) && !IsMember(tokens, i)) uses[std::string(tokens[i].text)].push_back(i);
        for (const auto& [local, places] : uses) {
            const bool isUnneeded = local == "_"; // as the usual name says
            if (places.size() != 1 || !script.locals.contains(local) || isUnneeded) continue;
            for (const auto& [other, otherPlaces] : uses)
                if (otherPlaces.size() > 1 && !script.locals.contains(other) && Text::Distance(local, other) == 1 &&
                    !Text::EqualInAnyCase(local, other)) // "map" beside "Map"
                    Tell(places[0], "nothing uses \"{0}\"; did you mean \"{1}\"?", local, other);
        }
    }

    // Strings

    void CheckStrings() const {
        Words opened; // variables that hold a window's name
        for (std::size_t i = 0; i < tokens.size(); ++i)
            if (IsName(tokens[i]) && OpensWindow(i)) opened.Add(tokens[i].text);
        for (std::size_t i = 1; i + 1 < tokens.size(); ++i) {
            if (tokens[i].kind != Token::String) continue;
            const std::string text(tokens[i].text);
            const bool isWhole = !tokens[i - 1].Is("..") && !tokens[i + 1].Is("..");
            CheckObjects(i, text, isWhole);
            if (!isWhole) continue; // the script completes it

            if (text.starts_with("UI_") && text.find('/') == text.npos)
                Check(i, Screens, text, OpensWindow(i) || IsValueOf(opened, i));
            CheckFile(i, text);
            CheckScript(i, text);
            CheckComic(i, text);
            CheckClassName(i, text);
            if (IsFor(i, "Localization", "Get") && tokens[i + 1].Is(")")) CheckText(i, text);
            if (FunctionOf(i) == "Key" && text.size() > 1) CheckKey(i, text); // or a letter
        }
    }

    void CheckKey(std::size_t at, const std::string& key) const {
        const bool isOfTour = IsFor(at, "tour", "Key"); // others may take anything
        if (!known.members.contains(key) && (isOfTour || IsSlip(key, known.members)))
            Tell(at, "there is no key \"{0}\"{1}", key, NameCheck::Suggest(known.members, key));
    }

    // Returns the name of the function that has this token as its first argument, if any.
    std::string_view FunctionOf(std::size_t at) const {
        if (tokens[at].call < 0) return "";
        const auto call = static_cast<std::size_t>(tokens[at].call);
        const bool isFirst = call + 1 == at || (call + 2 == at && tokens[at - 1].Is("("));
        return isFirst ? tokens[call].text : "";
    }

    // Returns true if the function that has this token as its first argument belongs to that table: "tour.Key('a')".
    bool IsFor(std::size_t at, std::string_view table, std::string_view function) const {
        return FunctionOf(at) == function && tokens[at].call >= 2 &&
               tokens[static_cast<std::size_t>(tokens[at].call) - 2].Is(table);
    }

    // A script may have made a table "Localization" itself, or ask whether there is such a text.
    void CheckText(std::size_t at, const std::string& key) const {
        const bool isOfClass = ClassBefore(static_cast<std::size_t>(tokens[at].call)) != nullptr;
        Check(at, Names::Text(), key, isOfClass && !IsCompared(at + 1));
    }

    bool OpensWindow(std::size_t at) const { return IsFor(at, "UI", "Open") && !script.locals.contains("UI"); }

    // Returns true for a value of such a variable: "local List, Window = 'UI_Songs', 'UI_Song'".
    bool IsValueOf(const Words& variables, std::size_t at) const {
        bool isValue = false;
        for (; at >= 2 && (tokens[at - 1].Is(",") || tokens[at - 1].Is("=")); at -= 2) {
            isValue |= tokens[at - 1].Is("=");
            if (isValue && variables.contains(tokens[at - 2].text)) return true;
        }
        return false;
    }

    // Checks a path to an object: "window:Child('Board/Title')".
    void CheckObjects(std::size_t at, const std::string& text, bool isWhole) const {
        constexpr std::string_view Functions[] = {"Child", "Tap", "OnClick", "SetText", "SetTextByKey", "SetSprite"};
        if (std::ranges::find(Functions, FunctionOf(at)) == std::end(Functions)) return;
        std::vector<std::string> steps = Text::Split(text, "/");
        if (!isWhole) steps.pop_back(); // the script completes it
        for (const std::string& step : steps) CheckObject(step, PlaceOf(at));
    }

    // Scripts make objects, too, mostly a numbered one for each entry of a list.
    void CheckObject(const std::string& name, const std::string& place) const {
        constexpr Names Objects[] = {Names::Part("Resources/*.prefab"), Names::Part("Scenes/*.scene")};
        const std::string kind = name.substr(0, name.find_last_not_of("0123456789") + 1);
        for (const std::string& one : {name, kind})
            if (one.empty() || one == ".." || known.members.contains(one) || names.Exists(Screens, one) ||
                std::ranges::any_of(Objects, [&](const Names& objects) { return names.Exists(objects, one); }))
                return;
        if (!names.CheckSpelling(Screens, name, place)) names.CheckSpelling(Objects[0], name, place);
    }

    void CheckScript(std::size_t at, const std::string& text) const {
        static const Text::Regex scriptName(R"(^[\w/]+\.lua$)");
        const bool isRequired = FunctionOf(at) == "require";
        if (known.modules.contains(text) || !(isRequired || scriptName.Occurs(text))) return;
        const bool isScript = text.ends_with(".lua"); // or a library, such as "socket"
        if (isScript || !names.Exists(Scripts, text))
            Check(at, Scripts, text, isScript);
        else
            Tell(at, "there is no script \"{0}\"; did you mean \"{0}.lua\"?", text);
    }

    void CheckComic(std::size_t at, const std::string& text) const {
        constexpr std::string_view Window = "UI_Cartoon"; // is given a comic's name
        const bool isOpened = tokens[at - 1].Is(",") && tokens[at - 2].text == Window && OpensWindow(at - 2);
        if (isOpened || IsFor(at, "Comic", "PlayFromMenu")) Check(at, Names::File("Setting/Cartoon/{0}"), text);
    }

    // Checks "Engine.UiText". Some events have names such as "Game.Over".
    void CheckClassName(std::size_t at, const std::string& text) const {
        static const Text::Regex className(R"(^(?:Engine|Game)(?:[.+]\w+)+$)");
        if (!className.Occurs(text) || text.ends_with(".lua") || Type::Find(text)) return;
        const auto isNear = [&](const Type* type) {
            return Text::Distance(Text::Replace(type->FullName(), "+", "."), text) <= 1;
        };
        if (text.starts_with("Engine") || std::ranges::any_of(Type::All(), isNear))
            Tell(at, "there is no class \"{0}\"", text);
    }

    // Checks a prefab, or a picture of a folder that there is; a script may also write pictures. Before either it may
    // put a folder: "Meeting.prefab".
    void CheckFile(std::size_t at, const std::string& name) const {
        if (name.find('%') != name.npos || name.starts_with('.')) return; // the script completes it
        const auto isAny = [&](const auto& test) { return std::ranges::any_of(files, test); };
        const std::string folder = "Resources/Textures/" + name.substr(0, name.find('/') + 1);
        const bool isPrefab = name.ends_with(".prefab");
        const bool isPicture = name.ends_with(".png") && name.find('/') != name.npos &&
                               isAny([&](const std::string& file) { return file.starts_with(folder); });
        if ((isPrefab || isPicture) && !isAny([&](const std::string& file) { return file.ends_with("/" + name); }))
            Check(at, isPrefab ? Names::Prefab : Names::Sprite, name);
    }

    // Windows

    // Each window's script is called like its prefab: "UI.scripts.UI_Shop". Others are bases, for scripts to read.
    void CheckWindows() const {
        for (std::size_t i = 2; i + 1 < tokens.size(); ++i) {
            const std::string name(tokens[i].text);
            if (tokens[i - 2].text != "scripts" || !tokens[i - 1].Is(".") || !name.starts_with("UI_")) continue;
            const bool isSet = IsSet(tokens, i);
            if (isSet || !known.members.contains(name)) Check(i, Screens, name, !isSet && !tested.contains(name));
        }
    }

    // Returns true if the script looks whether the value that ends here is there.
    bool IsCompared(std::size_t at) const {
        constexpr std::string_view Tests[] = {"==", "~=", "and", "or", "then"};
        return at + 1 < tokens.size() && std::ranges::find(Tests, tokens[at + 1].text) != std::end(Tests);
    }

    const Script& script;
    const Tokens tokens;
    const OrderedMap<std::string, const Type*> classes = ShortClasses(tokens);
    const Words tested = FindTested(); // names of which the script looks whether there is such a thing
    const ScriptNames& known;
    const std::span<const Members> things; // of all scripts
    const std::span<const std::string> files;
    NameCheck& names;
    mutable OrderedMap<std::string, OrderedSet<int>> told; // the lines of each hint
};

// Looks for the items that the levels give: {genre, detail, particular, level, count}. Coins are in no table of items.
void CheckRewards(const std::string& file, const std::string& text, NameCheck& names) {
    constexpr std::string_view Coins = "15,1,1,1";
    const auto rewards = Game::Lua::lua->RunFor<std::string>(R"(
        local items = {}
        local function Each(list) return pairs(type(list) == 'table' and list or {}) end
        for _, level in Each(package.loaded['Levels.lua']) do
            for _, reward in Each(type(level) == 'table' and level.rewards) do
                if type(reward) == 'table' and #reward == 5 then
                    items[#items + 1] = string.format('%s,%s,%s,%s', table.unpack(reward))
                end
            end
        end
        return table.concat(items, ' '))",
                                                             "check");
    const std::vector<std::string> items = Text::Split(rewards, " ");
    const Text::Regex reward(R"(\{(\d+, *\d+, *\d+, *\d+), *\d+\})");
    int line = 0;
    for (const std::string& one : Text::Split(text, "\n")) {
        ++line;
        for (const Text::Regex::Groups& found : reward.FindAll(one))
            if (const std::string item = Text::Replace(found[1], " ", "");
                item != Coins && std::ranges::find(items, item) != items.end())
                names.Check(Names::Item, item, Text::Format("{0}:{1}", file, line));
    }
}

// Looks for the maps of the levels, without which the map of levels can't be shown.
void CheckLevels(const std::string& file, NameCheck& names) {
    const auto maps = Game::Lua::lua->RunFor<std::string>(R"(
        local levels, maps = package.loaded['Levels.lua'], {}
        for map in pairs(type(levels) == 'table' and levels or {}) do maps[#maps + 1] = tostring(map) end
        return table.concat(maps, ' '))",
                                                          "check");
    for (const std::string& map : Text::Split(maps, " ", Text::Empty::Drop))
        names.Check(Names::Row("Map/map.txt", "id"), map, file);
}
} // namespace

void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files) {
    std::vector<Script> scripts;
    for (const std::string& file : files)
        if (file.ends_with(".lua")) scripts.push_back({.name = file, .text = File::ReadText(content + "/" + file)});
    std::vector<Members> things;
    for (Script& script : scripts) {
        script.Read();
        for (Members& members : MembersIn(script.tokens)) things.push_back(std::move(members));
    }
    const ScriptNames known(scripts);
    for (const Script& script : scripts) {
        Checker(script, known, things, files, names).Run();
        if (script.name != "Lua/Levels.lua") continue;
        CheckRewards(script.name, script.text, names);
        CheckLevels(script.name, names);
    }
}
} // namespace Game::ScriptCheck
