#pragma once
#include <string>
#include <vector>

namespace Game::SoundCheck {
// Compares the banks' events with the recordings that they play, and logs what a player would hear go wrong: one that
// is missing or cut off, and music that jumps back in the middle.
void Run(const std::string& content, const std::vector<std::string>& fileNames);
} // namespace Game::SoundCheck
