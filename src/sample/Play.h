#pragma once
#include "startup/PackageInfo.h"
#include <functional>

namespace Sample {
struct Options {
    int level = 1;
    bool isByHand = false;                          // a person plays, in real time, until the program is closed
    std::uint32_t seed = 1;                         // the same seed plays the same fight
    Game::LangType language = Game::LangType::None; // None is that of the last time
    std::string picture;                            // the PNG file for the fight's busiest frame, if any
    std::string package;                            // the folder with the packed game
    std::string content;                            // a folder to read as it stands, in place of the package
    std::string data;                               // the folder for what the game writes
};

// Starts the game, lets the automatic control or a person play a level, and tells on the console what happens. Returns
// true if no error was logged and, with the automatic control, the level came to its end.
bool Play(const Options& options);

// Loads a level, counted from 1, and returns when its fight has begun; false if it doesn't, with the reason in the log.
// The services must be running.
bool EnterLevel(int level, std::uint32_t seed);

// Runs the entered level until its result has been shown, calling `eachFrame` before every frame and `say` with each
// line of the commentary. Returns false, and logs where it stands, if the level outlasts its time limit.
bool RunLevel(const std::function<void()>& eachFrame, const std::function<void(const std::string& line)>& say);
} // namespace Sample
