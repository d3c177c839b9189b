#pragma once
#include "app/sample/Options.h"
#include <functional>

namespace Sample {
// Starts the game, logs in, lets the automatic control or a person play, and tells on the console what happens. Returns
// true if no error was logged and, with the automatic control, the level came to its end.
bool Play(const Options& options);

// Loads a level, counted from 1, and returns when its fight has begun; false if it doesn't, with the reason in the log.
// The game must have started.
bool EnterLevel(int level, std::uint32_t seed);

// Runs the entered level until its result has been shown, calling `eachFrame` before every frame and `say` with each
// line of the commentary. Returns false, and logs where it stands, if the level outlasts its time limit.
bool RunLevel(const std::function<void()>& eachFrame, const std::function<void(const std::string& line)>& say);
} // namespace Sample
