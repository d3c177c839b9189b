#pragma once

namespace Online {
// What keeps the peers of a fight in step.
class FightSync {
  public:
    // Registers the room's commands and prepares the battle tags.
    static void InitOnline();
    // Releases what the records and commands of an online fight share.
    static void EndOnline();
};
} // namespace Online
