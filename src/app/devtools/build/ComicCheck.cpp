#include "app/devtools/build/ComicCheck.h"
#include "app/devtools/build/NameCheck.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Nearest.h"
#include "engine/text/Text.h"
#include "features/story/script/CartoonFunc.h"
#include "features/story/script/Reader.h"

namespace Game::ComicCheck {
using namespace Engine;
using Cartoon::CartoonFunc, Cartoon::CartoonRegister, Cartoon::Command, Cartoon::CommandKind, Cartoon::Reader;
using Cartoon::Words;

namespace {
constexpr std::string_view Folder = "Setting/Cartoon/";
constexpr std::string_view Tables[] = {"config.txt", "CartoonMode.txt", "functions.txt"};
constexpr std::string_view Blanks = " \t";

OrderedSet<std::string> CommandNames() {
    OrderedSet<std::string> names{"section"};
    for (const CommandKind* kind : CartoonRegister::All()) names.Add(std::string(kind->name));
    return names;
}

// Checks the words of one script that can be told before it is read.
class LineCheck {
  public:
    LineCheck(std::string fileName, bool isOfFunctions) : file(std::move(fileName)), hasParameters(isOfFunctions) {}

    void Check(std::string_view line, int number) {
        const Words words = Text::SplitAtAny(line, Blanks);
        if (words[0] == "function" && std::exchange(isInFunction, true))
            Logger::Error("{0}:{1}: the function before this one has no \"end\"", file, number);
        if (words[0] == "end") isInFunction = false;
        isScript |= Text::Distance(words[0], "section") <= 1;
        if (words[0] == "section" || words[0] == "function" || words[0] == "end") return;
        try {
            CheckCommand(words);
            isScript = true;
        } catch (const std::exception& mistake) {
            mistakes.push_back(Text::Format("{0}:{1}: {2}", file, number, mistake.what()));
        }
    }

    // Logs the mistakes, and returns true if the script can be read. Notes may lie among the scripts: they have neither
    // a section nor a command.
    bool Tell() const {
        if (!isScript) return false;
        for (const std::string& mistake : mistakes) Log::Error(mistake);
        return mistakes.empty();
    }

  private:
    void CheckCommand(const Words& words) const {
        std::size_t index = 0;
        const std::string name = Reader::CommandName(words, index);
        Command command{.kind = CartoonRegister::Find(name)};
        if (!command.kind) {
            static const OrderedSet<std::string> all = CommandNames();
            throw Error(Text::Format("there is no command \"{0}\"{1}", name, NameCheck::Suggest(all, name)));
        }
        if (hasParameters) return; // a function's words are known only where it is called

        command.ReadArguments(words, index);
        if (index < words.size()) command.ReadAttached(words, index);
        if (name == "call" && !command.words.empty()) CheckCall(command.words);
    }

    static void CheckCall(const Words& words) {
        const auto functions = CartoonFunc::ParameterCounts();
        const std::size_t* wanted = functions.Find(words[0]);
        if (!wanted) {
            OrderedSet<std::string> all;
            for (const auto& [name, count] : functions) all.Add(name);
            throw Error(Text::Format("there is no function \"{0}\"{1}", words[0], NameCheck::Suggest(all, words[0])));
        }
        if (*wanted != words.size() - 1)
            throw Error(Text::Format("the function \"{0}\" takes {1} words", words[0], *wanted));
    }

    const std::string file;
    const bool hasParameters;
    bool isInFunction = false;
    bool isScript = hasParameters;
    std::vector<std::string> mistakes;
};

// Checks what the commands of a whole script name.
class ScriptCheck {
  public:
    ScriptCheck(NameCheck& nameCheck, std::string fileName, const Cartoon::Cartoon& document)
        : names(nameCheck), file(std::move(fileName)), cartoon(document) {
        for (const auto& [name, section] : cartoon.sections) {
            sections.Add(name);
            for (const Command& command : section->commands)
                if (!command.name.empty()) made.Add(command.name);
        }
    }

    void Run() {
        for (const auto& [name, section] : cartoon.sections)
            for (const Command& command : section->commands) {
                place = Text::Format("{0}:{1}", file, command.RealLine);
                CheckWords(*command.kind, command.words);
                CheckProperties(command);
            }
    }

  private:
    void CheckWords(const CommandKind& kind, std::span<const std::string> words) {
        std::string_view letters = kind.arguments;
        if (kind.TakesAnyWords()) letters.remove_prefix(1);
        for (const std::string& word : words) {
            if (letters.starts_with('?')) letters.remove_prefix(1);
            if (letters.empty()) return;
            if (!word.empty()) CheckWord(letters[0], word);
            if (letters.size() > 1 || !kind.TakesAnyWords()) letters.remove_prefix(1);
        }
    }

    void CheckWord(char letter, const std::string& word) {
        switch (letter) {
        case 'o':
            return CheckAmong(made, "named", word);
        case 'n':
            return CheckAmong(sections, "section", word);
        case 't':
            return names.Check(Names::Text(), word, place);
        case 'p':
            // Without an ending it is a PNG file.
            if (word != "null") names.Check(Names::Sprite, word.find('.') == word.npos ? word + ".png" : word, place);
            return;
        case 'e':
            return names.Check(Names::Prefab, word, place);
        case 'm':
            if (!names.Exists(Names::State("Resources/Live2D/*.controller"), word))
                names.Check(Names::Row("Live2D/motions.txt", "Name"), word, place);
            return;
        case 'v':
            if (word != "0") names.Check(Names::Voice, word, place);
            return;
        case 'u':
            if (word != "0") names.Check(Text::Try<int>(word) ? Names::Sound : Names::SoundEvent, word, place);
            return;
        case 'g':
            girl = Text::Try<int>(word).value_or(0);
            return names.Check(Names::Girl, word, place);
        case 'd':
            return CheckSuit(Text::Try<int>(word).value_or(0));
        case 'w':
            return CheckGirlAndSuit(word);
        case 'k':
            if (Text::Try<int>(word).value_or(0) > 0)
                names.Check(Names::Girl, word, place);
            else if (word != "-1" && word != "playername")
                names.Check(Names::Text(), word, place);
            return;
        case 'x':
            return names.Check(Names::File("Raw/{0}"), word, place);
        default:
            return;
        }
    }

    // "3", or "3_2" for her second suit.
    void CheckGirlAndSuit(const std::string& word) {
        const std::size_t dash = std::min(word.find('_'), word.size());
        CheckWord('g', word.substr(0, dash));
        if (dash < word.size()) CheckWord('d', word.substr(dash + 1));
    }

    void CheckSuit(int suit) {
        const std::string drawn = Text::Format("Live2D/girl{0:D2}/l2d{1:D2}/girl{0:D2}_l2d{1:D2}_model", girl, suit);
        const std::string flat = Text::Format("2D Animation/girl{0:D2}_2da{1:D2}/girl{0:D2}_2da{1:D2}", girl, suit);
        constexpr Names Model = Names::File("Resources/{0}");
        if (!names.Exists(Model, flat)) names.Check(Model, drawn, place);
    }

    void CheckAmong(const OrderedSet<std::string>& known, std::string_view what, const std::string& word) {
        if (!known.contains(word))
            Logger::Error("{0}: nothing is {1} \"{2}\"{3}", place, what, word, NameCheck::Suggest(known, word));
    }

    // The words after a name are commands on it: "position 0.5 0.5 order 3".
    void CheckProperties(const Command& command) {
        std::size_t at = 0;
        Words words = command.properties;
        while (at < words.size()) {
            const std::string word = words[at++];
            Command property{.kind = CartoonRegister::FindProperty(word)};
            if (!property.kind) {
                if (!word.empty()) Logger::Error("{0}: there is no property \"{1}\"", place, word);
                return;
            }
            words.insert(words.begin() + std::ptrdiff_t(at), command.name);
            try {
                property.ReadArguments(words, at);
            } catch (const std::exception& mistake) {
                Logger::Error("{0}, {1}: {2}", place, word, mistake.what());
                return;
            }
            CheckWords(*property.kind, property.words);
        }
    }

    NameCheck& names;
    const std::string file;
    const Cartoon::Cartoon& cartoon;
    OrderedSet<std::string> made;
    OrderedSet<std::string> sections;
    std::string place;
    int girl = 0; // whose suit comes next
};
} // namespace

void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files) {
    constexpr std::string_view tableFolder = "Setting/";
    CartoonFunc::Init(/*force=*/true);
    for (const std::string& file : files) {
        if (!file.starts_with(Folder) || !file.ends_with(".txt")) continue;
        const std::string_view name = std::string_view(file).substr(Folder.size());
        const bool isOfFunctions = name == "functions.txt";
        if (!isOfFunctions && std::ranges::find(Tables, name) != std::end(Tables)) continue;

        const std::string shown = file.substr(tableFolder.size());
        LineCheck lines(shown, isOfFunctions);
        Reader::ForEachLine(File::ReadText(content + "/" + file),
                            [&](std::string_view line, int number) { lines.Check(line, number); });
        if (!lines.Tell() || isOfFunctions) continue;
        if (const auto document = Reader::Read(shown)) ScriptCheck(names, shown, *document).Run();
    }
}
} // namespace Game::ComicCheck
