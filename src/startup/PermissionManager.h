#pragma once
#include <string>
#include <vector>

namespace Game {
// What the phone lets the app do.
class PermissionManager {
  public:
    static bool CanOpenURL(const std::string& url); // whether an app for it is installed
    static bool isNotifyEnabled();                  // whether notices may be shown
    // Looks again at the permissions when the app comes back.
    static void OnApplicationFocus(bool hasFocus, const std::vector<std::string>& permissions);
};
} // namespace Game
