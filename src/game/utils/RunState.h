#pragma once
#include <string>

namespace Game {
// What this run of the program is and does. Code reads its flags here when it lies below their owners, who show them to
// scripts under names of their own.
struct RunState {
    // The room server runs in this process.
    static bool IsServer();
    // The same, or the map is that of a room server.
    static bool IsServerStart();

    static inline bool isInited = false; // the first scene has started
    static inline bool useBundle = true; // false while the content is read from its folder
    static inline bool isShowLog = true; // failed loads are logged
    static inline bool isInCafe = false; // its scene is loaded
    static inline std::string serverKey; // in Japan, HTTPS servers must have this public key; empty for any

    // Automated runs of the developers.
    static inline bool isAutoTest = false;     // scripts play the game by themselves
    static inline bool isAutoGirlTest = false; // all girls and weapons are tried
    static inline bool isPvpTest = false;
};
} // namespace Game
