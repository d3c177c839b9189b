/*
 * Turns the words of a script line into a command, and gives the code that runs it typed access to
 * them. ReadArguments checks words against the pattern of the command's kind, then ReadAttached
 * takes the name after "as" and keeps the rest as properties; both move one shared index along the
 * line. When the command runs, ApplyProperties treats each property as a small command of its own
 * on the new object. Kinds are found by name in a table that is built once from all command
 * families.
 */
#include "features/story/script/Command.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include "features/story/script/Cartoon.h"
#include <unordered_map>

namespace Game::Cartoon {
namespace {
constexpr std::string_view NameWord = "as";

// The converted values are dropped; the conversions are made only to reject malformed words while
// the line is read. A word of another kind passes unchecked.
void CheckWord(std::string_view word, char kind) {
    if (kind == 'i' || kind == 'g' || kind == 'd') Engine::Text::To<int>(word);
    if (kind == 'f') Engine::Text::To<float>(word);
    if (kind == 'b') Engine::Text::To<bool>(word);
}

// Returns the words with their places, for messages.
std::string Described(const Words& words) {
    std::string all;
    for (std::size_t i = 0; i < words.size(); ++i) all += Engine::Text::Format(" 参数{0}:{1}", i, words[i]);
    return all;
}
} // namespace

// Leaves the index at the first word that it didn't take, where the name or the properties begin.
void Command::ReadArguments(const Words& line, std::size_t& index) {
    if (kind->TakesAnyWords()) {
        // A pattern that begins with '+' takes the whole rest of the line, even the word "as". The
        // others of this sort stop in front of it.
        while (index < line.size() && (kind->arguments[0] == '+' || line[index] != NameWord))
            words.push_back(line[index++]);
        return;
    }

    bool isOptional = false;
    for (const char wanted : kind->arguments) {
        if (wanted == '?') {
            // Stays set for the rest of the pattern, so all later words may be missing. With
            // "i?f", the line "3 as x" gives just 3, and "3 0.5" gives both.
            isOptional = true;
            continue;
        }
        // Only an optional argument gives way to "as"; a required one takes it like any other
        // word.
        if (isOptional && (index == line.size() || line[index] == NameWord)) return;
        if (index >= line.size()) throw Engine::Error("a word is missing");
        CheckWord(line[index], wanted);
        words.push_back(line[index++]);
    }
}

void Command::ReadAttached(const Words& line, std::size_t& index) {
    if (index < line.size() && line[index] == NameWord) {
        const bool hasName = index + 1 < line.size();
        if (!hasName && !kind->mayLackItsName) throw Engine::Error("the name is missing");
        if (hasName) name = line[index + 1];
        // An "as" at the very end has no word after it, so the index moves by one and not beyond
        // the line. For "as a p 1" the name is a and the properties are p, 1.
        index += hasName ? 2 : 1;
    }
    properties.assign(line.begin() + static_cast<std::ptrdiff_t>(index), line.end());
    index = line.size();
}

const std::string& Execution::Text(int index) const {
    if (index >= Count()) throw Engine::Error("a word is missing");
    return command.words[static_cast<std::size_t>(index)];
}

// In this and the other forms with a fallback, the fallback stands in only for a missing word. A
// word that is there but malformed still goes through the conversion.
std::string Execution::Text(int index, std::string_view otherwise) const {
    return index < Count() ? Text(index) : std::string(otherwise);
}

int Execution::Int(int index) const { return Engine::Text::To<int>(Text(index)); }

int Execution::Int(int index, int otherwise) const { return index < Count() ? Int(index) : otherwise; }

float Execution::Float(int index) const { return Engine::Text::To<float>(Text(index)); }

float Execution::Float(int index, float otherwise) const { return index < Count() ? Float(index) : otherwise; }

bool Execution::Bool(int index) const { return Engine::Text::To<bool>(Text(index)); }

Objects Execution::Named(int index) const { return cartoon.GetObject(Text(index)); }

int Execution::NewId() const { return cartoon.NewId(command.name); }

void Execution::Register(const ObjectPtr& object) const {
    if (!command.name.empty()) cartoon.AddGlobalObject(command.name, object);
}

void Execution::RegisterSound(std::uint32_t playingId) const {
    if (!command.name.empty()) cartoon.AddAudioKey(command.name, playingId);
}

// The number comes from the comic's id counter, so the name is unique within a play, for example
// "__default_as_name__7". The empty name passed along keeps the id from being registered as an
// animation.
void Execution::GenerateName() const { command.name = "__default_as_name__" + std::to_string(cartoon.NewId({})); }

void Execution::ApplyProperties(const ObjectPtr& object) const {
    if (command.properties.empty()) return;
    // Property commands get their object by name, so an unnamed one must be made known first. An
    // object whose command has a name must already be registered under it.
    if (command.name.empty()) {
        GenerateName();
        cartoon.AddGlobalObject(command.name, object);
    }

    // A copy, because names are inserted below and the command's own list must stay as it was
    // read.
    Words words = command.properties;
    std::size_t at = 0;
    while (at < words.size()) {
        const std::string word = words[at++];
        Command property{.kind = CartoonRegister::FindProperty(word), .RealLine = command.RealLine};
        if (!property.kind) {
            if (word.empty())
                Logger::Error("文件第{0}行有多个连续的空格，相关参数为:{1}", command.RealLine, Described(words));
            else
                Logger::Error("文件第{0}行有无效的属性:{1}，相关参数为:{2}", command.RealLine, word, Described(words));
            // Properties in front of the bad word have been applied by now; those after it are
            // skipped, since it is unclear where the next one would begin.
            return;
        }
        // Puts the object's name where the property expects its first argument. For an object a
        // and the words p 1 2, the list becomes p a 1 2, and reading goes on at a. ReadArguments
        // moves the place past the words it took, to the next property.
        words.insert(words.begin() + static_cast<std::ptrdiff_t>(at), command.name);
        property.ReadArguments(words, at);
        Execution run(property, cartoon);
        property.kind->run(run);
    }
}

// Built on first use and kept. It holds pointers into the families' tables, so these must stay in
// place for as long as commands are looked up. If two kinds share a name, the first family in the
// list wins.
static const std::unordered_map<std::string_view, const CommandKind*>& ByName() {
    static const auto known = [] {
        std::unordered_map<std::string_view, const CommandKind*> all;
        for (const auto& family : {FlowCommands(), LoadCommands(), PlayCommands(), SoundCommands(), PropertyCommands(),
                                   GirlCommands(), SettingCommands(), EffectCommands(), StoryCommands()})
            for (const CommandKind& kind : family) all.emplace(kind.name, &kind);
        return all;
    }();
    return known;
}

const CommandKind* CartoonRegister::Find(std::string_view name) {
    const auto found = ByName().find(name);
    return found == ByName().end() ? nullptr : found->second;
}

const CommandKind* CartoonRegister::FindProperty(std::string_view word) {
    // Existing scripts spell this one word differently on a line of its own.
    if (word == "config") return nullptr;
    // A property word is the command name without its "set", so x looks up setx.
    return Find("set" + (word == "Config" ? std::string("config") : std::string(word)));
}

std::vector<const CommandKind*> CartoonRegister::All() {
    std::vector<const CommandKind*> all;
    for (const auto& [name, kind] : ByName()) all.push_back(kind);
    // The table has no fixed order, so sorting by name gives callers the same list each time.
    std::ranges::sort(all, {}, &CommandKind::name);
    return all;
}
} // namespace Game::Cartoon
