#pragma once
#include <string>
#include <vector>

namespace Game {
class NameCheck;

// Logs each word of the scripts that nothing declares and that comes near to one that something does: "self:Updaet()".
// Reading it would give nil. Words that resemble nothing may come from a server, and are let through.
namespace ScriptCheck {
void Run(NameCheck& names, const std::string& content, const std::vector<std::string>& files);
} // namespace ScriptCheck
} // namespace Game
