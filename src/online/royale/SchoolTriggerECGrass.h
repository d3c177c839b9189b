#pragma once

class SchoolPlayerController;

namespace Online {
// A patch of grass in which a girl hides from those outside.
class SchoolTriggerECGrass {
  public:
    // Shows or hides a living girl for the local player.
    static void ChangePlayerRender(SchoolPlayerController& unit, bool canSee);
};
} // namespace Online
