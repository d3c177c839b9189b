#pragma once
#include "engine/reflect/Describe.h"

class SchoolBaseController;

namespace Game {
class SchoolBulletBase;
}

namespace Online {
// The room server's guard against a fight that never starts, and markers for looking at its units and bullets.
class ServerDebug {
  public:
    static inline bool Open = false; // units and bullets get a marker; scripts switch it on

    static void NpcDebug(const SchoolBaseController& unit);
    static void BulletDebug(const Game::SchoolBulletBase& bullet);
    // Lets the fight begin after a while without the players who are still loading.
    static void StartGameEndTimer();

    DESCRIBE(ServerDebug, (), Open)
};
} // namespace Online
