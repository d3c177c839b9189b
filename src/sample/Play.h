#pragma once
#include "startup/PackageInfo.h"

namespace Sample {
struct Options {
    std::string scene = "Arena";
    float seconds = 12;                             // of game time
    Game::LangType language = Game::LangType::None; // none is that of the last time
    std::string picture;                            // the PNG file for the last frame, if any
    std::string package;                            // the folder with the packed game
    std::string content;                            // a folder to read as it stands, in place of the package
    std::string data;                               // the folder for what the game writes
};

// Runs a scene without a display and tells what happens there. False when that fails; the log has said why.
bool Play(const Options& options);
} // namespace Sample
