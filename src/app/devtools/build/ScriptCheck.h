#pragma once
#include <string>
#include <vector>

namespace Game {
class NameCheck;

// Logs each variable of the scripts that nothing sets, and each member that nothing declares and that resembles one:
// "self:Updaet()". Reading them would give nil. Members that resemble nothing may come from a server.
namespace ScriptCheck {
// Needs the game's script host.
void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files);
} // namespace ScriptCheck
} // namespace Game
