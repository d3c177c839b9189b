#pragma once
#include <string_view>

namespace Game {
// Plays comics.
class CartoonMgr {
  public:
    static bool IsPlaying();
    static int GetCartoonTempConfig(std::string_view key); // of the comic being played; 0 when it has no such setting
};
} // namespace Game
