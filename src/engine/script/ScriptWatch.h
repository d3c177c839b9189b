#pragma once
#include <string>

// Ends scripts that never return to the program, such as an endless loop: the running line gets an error.
namespace Engine::ScriptWatch {
// How long one call from the program may run, in seconds of processor time.
inline double maxSeconds = 20;

// Returns the line of the script that is calling the program, such as "Lobby.lua:18", or nothing if none is.
std::string CallingLine();
} // namespace Engine::ScriptWatch
