#pragma once
#include <string>
#include <vector>

namespace Game {
class NameCheck;

// Logs each mistake in a comic's script with file and line: an unknown command, function or property, a missing word,
// and every word that names something which isn't there.
namespace ComicCheck {
// `files` are all files of the content, which the game's systems read.
void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files);
} // namespace ComicCheck
} // namespace Game
