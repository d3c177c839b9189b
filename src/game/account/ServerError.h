#pragma once
#include <string>

namespace Game {
// Returns what the player reads of a return code of the game server. A code without a text of its own gets a common
// one.
std::string ServerErrorText(int code);
} // namespace Game
