#pragma once
#include <string>
#include <string_view>
#include <vector>

// Where the texts of tables, "config.txt" and language files come from.
namespace Game::TableText {
// The text at "Skill/Bullet.txt" or, the same file, "Assets/_Game/Setting/Skill/Bullet.txt". Empty when there is none.
std::string Load(std::string_view path);

// Returns the sorted paths of the files directly in a folder ("Skill/Json/") that have this ending.
std::vector<std::string> List(std::string_view folder, std::string_view ending);

// Returns true for a file name that a table may give: one that stays in the folder to which it is appended.
inline bool IsPlainName(std::string_view name) {
    return name.find_first_of("/\\:") == name.npos && name.find("..") == name.npos;
}

// The asset loader takes over once it runs. Without a source, the files below content/Setting are read.
using Source = std::string (*)(std::string_view path);
using Lister = std::vector<std::string> (*)(std::string_view folder); // returns the names of the files in it
void SetSource(Source source, Lister lister = nullptr);
} // namespace Game::TableText
