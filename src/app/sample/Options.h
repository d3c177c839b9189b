#pragma once
#include "game/package/PackageInfo.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Sample {
// What the command line chooses.
struct Options {
    std::string package; // the folder with the packed game
    std::string content; // a folder to read as it stands, in place of the package
    std::string data;    // the folder for what the game writes

    std::string patchServer; // its address; empty starts one that serves the package's folder "server"
    std::string gameServer;  // "HOST:PORT"; empty starts one
    std::string account;     // empty stands for that of the last time
    Game::LangType language = Game::LangType::None; // None is that of the last time

    bool isTcp = false;   // online fights use TCP, whatever "config.txt" says
    bool isShort = false; // online matches end sooner, since nobody plays them
    int joinLevel = 0;    // the online level in which to ask for a match, in place of playing alone

    bool isByHand = false;  // a person plays, in real time, until the program is closed
    int level = 0;          // 0 leaves a person in the menu, and lets the automatic control play the first
    std::string screen;     // the screen to open after the login: a person's, or one whose tour is played
    int test = 0;           // the automatic test to perform in place of all that
    std::uint32_t seed = 1; // the same seed plays the same fight
    std::string picture;    // the PNG file for the fight's busiest frame or the screen's picture, if any

    // Returns what starts another process that reads the same content.
    std::vector<std::string> Program() const;

    bool IsTour() const { return !screen.empty() && !isByHand && joinLevel == 0 && test == 0; }
};
} // namespace Sample
