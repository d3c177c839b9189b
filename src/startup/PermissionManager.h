#pragma once
#include <string>

namespace Game {
// What the phone lets the app do.
class PermissionManager {
  public:
    static bool CanOpenURL(const std::string& url); // whether an app for it is installed
    static bool isNotifyEnabled();                  // whether notices may be shown
};
} // namespace Game
