#pragma once

namespace Game {
// The settings of the Live2D models.
class Live2DConfig {
  public:
    // Sets Live2DMgr::IsEncrypt from the content's mark. Content without the mark changes nothing.
    static void InitEncrypt();
};
} // namespace Game
