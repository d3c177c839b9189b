#pragma once
#include <string>

namespace Game {
// Notices that the phone shows while the game isn't running.
class PhoneNotificaiton {
  public:
    // Due after this time; it replaces an earlier one of the same id. Nothing while the player has them switched off.
    static void SetNotification(const std::string& NotificationId, const std::string& title, const std::string& content,
                                int seconds, int minutes, int hour, int day, const std::string& smallIcon,
                                const std::string& largeIcon);
};
} // namespace Game
