#pragma once
#include "engine/reflect/Describe.h"

namespace Online {
// What kind of battle this process runs, and for whom.
class FightConfig {
  public:
    static bool IsServer();      // this process is the room server
    static bool IsServerStart(); // … or its map is that of one
    static bool IsOnlineClient();
    static bool isEC();    // the battle-royale survival room
    static bool IsOpenGM;  // developer commands are allowed
    static bool IsShowLog; // log the fight in detail, failed loads included
    static bool IsServerBuild() { return false; }

    DESCRIBE(FightConfig, (), IsServer, IsServerStart, IsOnlineClient, isEC, IsOpenGM, IsShowLog, IsServerBuild)
};
} // namespace Online
