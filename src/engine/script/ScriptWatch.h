#pragma once

// Ends scripts that never return to the program, such as an endless loop: the running line gets an error.
namespace Engine::ScriptWatch {
// How long one call from the program may run, in seconds of processor time.
inline double maxSeconds = 20;
} // namespace Engine::ScriptWatch
