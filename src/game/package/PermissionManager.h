#pragma once
#include <string>
#include <vector>

namespace Engine {
class Routine;
}

namespace Game {
// Android's runtime permissions, and facts that only the app's Java classes know. No failure on the phone's side stops
// the game: it is logged, and the result is the harmless one.
class PermissionManager {
  public:
    static constexpr std::string_view StoragePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

    static bool HasUserAuthorizedPermission(const std::string& permission);
    // Ask the user for what is not granted yet; the second pauses after each permission.
    static void RequestPermission(const std::string& permission);
    static Engine::Routine RequestPermissions(std::vector<std::string> permissions);
    // Returns true if the system would ask again after a refusal. An empty name means the storage.
    static bool shouldShowRequestPermissionRationale(const std::string& permission);
    static void GotoSystemPermissionUI();

    // Returns the API level, or 0.
    static int GetAndroidVersion();
    static bool isNotifyEnabled();
    // Returns true if an app for the address is installed.
    static bool CanOpenURL(const std::string& url);
    static void RestartApp();

    // Restarts the app when it comes back to a map and one of these was withdrawn meanwhile.
    static void OnApplicationFocus(bool focus, const std::vector<std::string>& permissions);

  private:
    static inline bool hasPermissionWhenFocus = false; // all were granted when the app went to the background
};
} // namespace Game
