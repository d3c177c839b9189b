#pragma once
#include <string>
#include <vector>

namespace Game {
class NameCheck;

// Hints at what scripts name and nobody has: a variable that nothing sets, a missing file, a member that nothing
// declares and that resembles one, as in "self:Updaet()". Nobody knows whether a script ever gets there, so it is no
// mistake.
namespace ScriptCheck {
// Needs the game's script host.
void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files);
} // namespace ScriptCheck
} // namespace Game
