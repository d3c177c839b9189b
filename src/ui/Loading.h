#pragma once
#include <string>

namespace Game {
// The loading screen.
class Loading {
  public:
    // Of the background picture that it loaded last.
    static inline std::string lastBundleName, lastBgPath;

    static void Hide();
    static void SetProgress(float value);
    static void ReloadBg(); // a change of scenes has unloaded it
};
} // namespace Game
