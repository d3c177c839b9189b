#pragma once
#include <string>
#include <string_view>

// Where the texts of tables, "config.txt" and language files come from.
namespace Game::TableText {
// The text at "Skill/Bullet.txt" or, the same file, "Assets/_Game/Setting/Skill/Bullet.txt". Empty when there is none.
std::string Load(std::string_view path);

// The asset loader takes over once it runs. Without a source, the files below content/Setting are read.
using Source = std::string (*)(std::string_view path);
void SetSource(Source source);
} // namespace Game::TableText
