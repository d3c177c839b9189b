#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Online {
// What kind of battle this process runs, and for whom.
class FightConfig {
  public:
    static bool IsServer();      // this process is the room server
    static bool IsServerStart(); // … or its map is that of one
    static bool IsOnlineClient();
    static bool isEC();                         // the battle-royale survival room
    static inline bool IsOnline = false;        // the fight runs on a room server
    static inline float BeginReconnectTime = 0; // real time from which the room's link is watched; 0 is never
    static bool IsOpenGM;                       // developer commands are allowed
    static bool IsShowLog;                      // log the fight in detail, failed loads included

    static bool IsServerBuild() { return false; }

    static std::string GetServerIP(); // of the room server
    static int GetServerPort();

    DESCRIBE(FightConfig, (), IsServer, IsServerStart, IsOnlineClient, isEC, IsOnline, BeginReconnectTime, IsOpenGM,
             IsShowLog, IsServerBuild)
};
} // namespace Online
