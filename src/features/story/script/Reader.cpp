/*
 * Turns the text of a script into a Cartoon whose sections hold ready commands. Read loads the
 * text and ReadAll passes it line by line to AddCommand, which looks up the command's kind, takes
 * its words apart and stores it in the section begun last. A kind that generates lines goes
 * through Expand, which hands them back to AddCommand, so the two can nest. The position is noted
 * before a command is taken apart, since Read reports it when something throws.
 */
#include "features/story/script/Reader.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include "features/story/commands/StoryLine.h"
#include "features/story/script/CartoonFunc.h"
#include "game/assets/Assets.h"

namespace Game::Cartoon {
namespace {
constexpr std::string_view Separators = " \t";
constexpr std::string_view DoubleCommand[] = {"load", "set", "play", "wait", "effect", "hide", "if", "goto", "do"};
constexpr int MaxExpansions = 20; // nested

// The pair goes first: otherwise "\r\n" would become two line breaks and the line numbers in
// messages would be too high.
std::string WithUnixLines(const std::string& text) {
    return Engine::Text::Replace(Engine::Text::Replace(text, "\r\n", "\n"), "\r", "\n");
}
} // namespace

void Reader::ForEachLine(const std::string& text, const std::function<void(std::string_view, int)>& visit) {
    int number = 0;
    const std::string lines = WithUnixLines(text);
    for (const std::string_view line : Engine::Text::Pieces(lines, "\n")) {
        ++number;
        std::string_view content = Engine::Text::TrimmedPart(line);
        content = content.substr(0, content.find("--")); // not trimmed again: a blank before the comment is a word
        if (!content.empty()) visit(content, number);
    }
}

// Needs at least one word. "play fade bg" gives "playfade" and index 2, "playfade bg" gives the
// same name and index 1, so both spellings find the same command.
std::string Reader::CommandName(const Words& line, std::size_t& index) {
    index = 1;
    if (std::ranges::find(DoubleCommand, line[0]) == std::end(DoubleCommand)) return line[0];

    if (line.size() < 2) throw Engine::Error("the command's second word is missing");
    return line[0] + line[index++];
}

Reader::Document Reader::Read(const std::string& path) {
    StoryLine::ForgetGirls();
    const auto cartoon = std::make_shared<Cartoon>();
    Reader reader(path);
    try {
        const std::string text = Assets::LoadText(path);
        if (text.empty()) {
            Logger::Error("Can NOT load cartoon file at {0}", path);
            return {};
        }
        reader.ReadAll(cartoon, text);
        return cartoon;
    } catch (const std::exception&) {
        Logger::Error("解析: {0} 失败，目测是第{1}行有语法错误: {2}", reader.lastPath, reader.curLine, reader.lastLine);
        return {};
    }
}

void Reader::ReadAll(const Document& cartoon, const std::string& text) {
    // A copy, since AddCommand sets lastPath to the functions' file while it reads the lines of a
    // call. The script's next line must be reported under its own path again.
    const std::string path = lastPath;
    std::shared_ptr<Section> section;
    ForEachLine(text, [&](std::string_view line, int number) {
        const Words words = Engine::Text::SplitAtAny(line, Separators);
        if (words[0] != "section") {
            AddCommand(*cartoon, section, number, line, path, number);
            return;
        }
        if (words.size() < 2) {
            curLine = number;
            lastLine = line;
            throw Engine::Error("the section has no name");
        }
        section = std::make_shared<Section>(words[1], cartoon);
        cartoon->AddSection(section);
        if (cartoon->firstSectionName.empty()) cartoon->firstSectionName = section->Id;
    });
}

void Reader::AddCommand(Cartoon& cartoon, const std::shared_ptr<Section>& section, int line, std::string_view text,
                        const std::string& path, int realLine) {
    curLine = line;
    lastLine = text;
    lastPath = path;

    const Words words = Engine::Text::SplitAtAny(text, Separators);
    std::size_t index = 0;
    const std::string name = CommandName(words, index);
    Command command{.kind = CartoonRegister::Find(name), .RealLine = realLine, .szCmd = std::string(text)};
    // An unknown command costs only its own line, while anything thrown further down makes Read
    // give up the whole script.
    if (!command.kind) {
        Logger::Error("文件{0}中第{1}行指令类没有注册Cmd_{2}，可能需要执行Cartoon/Register", path, line, name);
        return;
    }
    command.ReadArguments(words, index);
    // Decided while reading: one such command anywhere, even in a section that is not played,
    // marks the whole comic.
    if (!command.kind->isSkippable) cartoon.skippable = false;
    if (index < words.size()) command.ReadAttached(words, index);
    if (command.kind->whenRead) command.kind->whenRead(command, cartoon);
    if (command.kind->expand) {
        Expand(command, cartoon, section, line, path);
        return;
    }
    // Checked only here because a command that expands is not stored itself. Its generated lines
    // come through this method and meet the check one by one.
    if (!section) throw Engine::Error("a command stands before the first section");
    section->commands.push_back(std::move(command));
}

void Reader::Expand(const Command& command, Cartoon& cartoon, const std::shared_ptr<Section>& section, int line,
                    const std::string& path) {
    // Counts depth, not calls in total: 20 levels pass and the 21st throws. A throw leaves the
    // count raised, which does no harm as Read drops this reader with it.
    if (++expansions > MaxExpansions) throw Engine::Error("the functions call each other without end");
    const bool isFunction = command.kind->name == "call";
    for (const GeneratedLine& made : command.kind->expand(command, cartoon))
        AddCommand(cartoon, section, isFunction ? made.line : line, made.text,
                   isFunction ? std::string(CartoonFunc::Path) : path, command.RealLine);
    --expansions;
}

bool Reader::IsUseCartoonMode(const std::string& path) {
    // Loaded at the first call and kept, so later changes to the list are not seen. A "\r\n"
    // becomes two breaks here, and the empty entry between them is dropped.
    static const Words files =
        Engine::Text::Split(Engine::Text::Replace(Assets::LoadText("Cartoon/CartoonMode.txt"), "\r", "\n"), "\n",
                            Engine::Text::Empty::Drop);
    return std::ranges::find(files, path.ends_with(".txt") ? path : path + ".txt") != files.end();
}
} // namespace Game::Cartoon
