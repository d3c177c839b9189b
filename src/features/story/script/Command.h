#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Game::Cartoon {
class Cartoon;
class Execution;
class Section;
struct Command;

using ObjectPtr = Engine::Ref<Engine::SceneObject>;
using Objects = std::vector<ObjectPtr>;
using Words = std::vector<std::string>;

// A line that stands for others while a script is read.
struct GeneratedLine {
    int line = 0; // in the file that it comes from, for messages
    std::string text;
};

// One command of the script language: a row in the table of its family (commands/).
//
//     {"playfade", "*", &PlayFade},
//     {"setsize", "sff", [](Execution& run) { … }},
struct CommandKind {
    std::string_view name; // the line's first word or two, run together

    // The words that it takes, a letter for each: s string, i whole number, f number, b "true" or "false". They are
    // checked when the script is read. After a "?" they may be left out. A first "*" takes every word up to "as", "+"
    // every word of the line; these are converted when the command runs, and the last letter holds for all that follow.
    //
    // Other letters are strings that name something, which packing looks for: o what a line has named with "as", n a
    // section, t a text, p a picture, e a prefab, m a motion, v a voice, u a sound's id or event, x a film, g a girl's
    // number, d her suit, behind it, w both in one word ("3" or "3_2"), k who speaks.
    std::string_view arguments;

    bool TakesAnyWords() const { return arguments.starts_with('*') || arguments.starts_with('+'); }

    void (*run)(Execution& run) = nullptr;
    bool isSkippable = true;     // else skipping ends here
    bool mayLackItsName = false; // "as" may be the line's last word

    // Called once the line has been read; throws if something is missing.
    void (*whenRead)(Command& command, Cartoon& cartoon) = nullptr;
    // Returns the lines that take the place of this one.
    std::vector<GeneratedLine> (*expand)(const Command& command, Cartoon& cartoon) = nullptr;
};

// A line of a script. It runs each time its section is played.
struct Command {
    const CommandKind* kind = nullptr;
    Words words;      // its arguments
    std::string name; // the word after "as", or a generated one
    Words properties; // the words after that
    int RealLine = 0; // of the script, also for generated commands
    std::string szCmd;

    // Takes its words from `line`, starting at `index`, which moves past them.
    void ReadArguments(const Words& line, std::size_t& index);
    // Takes the name and the properties that follow the arguments.
    void ReadAttached(const Words& line, std::size_t& index);
};

// A running command: what its function sees. Words are converted on demand; one that is missing or doesn't fit throws,
// which ends the command.
class Execution {
  public:
    Execution(Command& runningCommand, Cartoon& document) : command(runningCommand), cartoon(document) {}

    Command& command;
    Cartoon& cartoon;

    int Count() const { return static_cast<int>(command.words.size()); }

    const std::string& Text(int index) const;
    std::string Text(int index, std::string_view otherwise) const;
    int Int(int index) const;
    int Int(int index, int otherwise) const;
    float Float(int index) const;
    float Float(int index, float otherwise) const;
    bool Bool(int index) const;

    // Returns the living objects that a word stands for, the members of groups included.
    Objects Named(int index) const;

    // Returns a new animation id, for which scripts can wait by the command's name.
    int NewId() const;
    // Makes the object known under the command's name, if it has one.
    void Register(const ObjectPtr& object) const;
    void RegisterSound(std::uint32_t playingId) const;
    // Runs the words after the name as commands on the object: "position 0.5 0.5 order 3".
    void ApplyProperties(const ObjectPtr& object) const;
    // Replaces the command's name by a new one.
    void GenerateName() const;
};

// Every command, by name.
class CartoonRegister {
  public:
    // Returns null for an unknown name.
    static const CommandKind* Find(std::string_view name);
    // Returns the command of a property word: "position" is "setposition".
    static const CommandKind* FindProperty(std::string_view word);
    static std::vector<const CommandKind*> All();
};

// The families.
std::span<const CommandKind> FlowCommands();
std::span<const CommandKind> LoadCommands();
std::span<const CommandKind> PlayCommands();
std::span<const CommandKind> SoundCommands();
std::span<const CommandKind> PropertyCommands();
std::span<const CommandKind> GirlCommands();
std::span<const CommandKind> SettingCommands();
std::span<const CommandKind> EffectCommands();
std::span<const CommandKind> StoryCommands();
} // namespace Game::Cartoon
