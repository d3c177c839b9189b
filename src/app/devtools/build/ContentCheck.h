#pragma once
#include <string>

// Finds the mistakes that show only when the content is used: compiles every script, parses every JSON file, starts the
// game's systems from the folder, which reads the tables and runs the scripts as a player's start does, and looks
// whether what tables and scripts name is there.
namespace Game::ContentCheck {
// Logs each mistake with its file and place. Leaves the systems running, so it is for the packer's own process. `data`
// is a folder for what the game writes meanwhile.
void Run(const std::string& content, const std::string& data);
} // namespace Game::ContentCheck
