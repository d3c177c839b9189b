#pragma once
#include <string>
#include <vector>

namespace Game::SoundCheck {
// Compares the banks' events with the recordings that they play, and logs what a player would hear go wrong: one that
// is missing or cut off, music that jumps back in the middle, and a song's note that comes when its music is over.
void Run(const std::string& content, const std::vector<std::string>& fileNames);
} // namespace Game::SoundCheck
