#pragma once
#include "features/story/script/Cartoon.h"
#include <functional>

namespace Game::Cartoon {
// Reads a comic script, "Cartoon/NAME.txt":
//
//     section start                          -- a comment
//     load image bg/school as bg fullscreen  -- command, arguments, name, properties
//     story 3,1, , , 3 voice01  hello
//     wait input
//     goto section end
//
// Words are separated by single blanks or tabs: two in a row have an empty word between them. The first two words of a
// line name the command if the first is one of load, set, play, wait, effect, hide, if, goto and do.
class Reader {
  public:
    using Document = std::shared_ptr<Cartoon>;

    // Returns null if the script is missing or has a mistake, and logs it.
    static Document Read(const std::string& path);

    // Whether "Cartoon/CartoonMode.txt" lists the script; the ending ".txt" may be left out.
    static bool IsUseCartoonMode(const std::string& path);

    // Calls back for each line that is neither empty nor a comment, trimmed and without its comment.
    static void ForEachLine(const std::string& text, const std::function<void(std::string_view, int)>& visit);

    // Returns the name of a line's command, such as "playfade", and sets `index` to the word behind it.
    static std::string CommandName(const Words& line, std::size_t& index);

  private:
    explicit Reader(std::string path) : lastPath(std::move(path)) {}

    void ReadAll(const Document& cartoon, const std::string& text);
    void AddCommand(Cartoon& cartoon, const std::shared_ptr<Section>& section, int line, std::string_view text,
                    const std::string& path, int realLine);
    void Expand(const Command& command, Cartoon& cartoon, const std::shared_ptr<Section>& section, int line,
                const std::string& path);

    // Where it is, for the message about a mistake.
    std::string lastPath;
    std::string lastLine;
    int curLine = 0;

    int expansions = 0; // of calls within calls
};
} // namespace Game::Cartoon
