#pragma once
#include <string_view>

namespace Game {
// Plays comics.
class CartoonMgr {
  public:
    static inline bool IgnoreGlobalMusic = false; // comics leave the music alone

    // Forgets the comics that were parsed.
    static void CleanData();
    static bool IsPlaying();
    static int GetCartoonTempConfig(std::string_view key); // of the comic being played; 0 when it has no such setting
};
} // namespace Game
