#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "engine/time/Date.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// A row of the table at ActivitySettingPath, which scripts load.
struct ActivityNotificationSetting {
    std::string ID;
    std::string BeginDate;
    int Duration = 0;
    int DoHour = -1;
    int DoMinutes = -1;
    std::string Title;
    std::string Contents;
    int IsWork = 0;

    DESCRIBE(ActivityNotificationSetting, (), ID, BeginDate, Duration, DoHour, DoMinutes, Title, Contents, IsWork)
};

// Notices that the phone is to show while the game isn't running. They are moved out of the player's quiet hours, and
// kept in a file until they are due, to be handed over again at the next start. No device takes them yet: the hand-over
// only writes to the log. Times are local.
class PhoneNotificaiton : public Engine::Component {
  public:
    using Text = const std::string&;

    // Returns the component, which is added to the asset manager's object on first use.
    static Engine::Ref<PhoneNotificaiton> Ins();
    static void SetIns(const Engine::Ref<PhoneNotificaiton>& value);

    // Reads the quiet hours and the file, unless the player has notices switched off.
    static void Init();
    // Replaces the kept notices by those of the file, and hands them over again.
    static void InitNotification();
    static void SaveNotification();

    // Schedules a notice after this time, in place of one with the same id, unless notices are switched off.
    static void SetNotification(Text NotificationId, Text title, Text content, int seconds, int minutes, int hour,
                                int day, Text smallIcon, Text largeIcon);
    // Hands one notice to the device.
    static void SetNotification(Text NotificationId, Text title, Text content, Engine::Date time, Text smallIcon,
                                Text largeIcon);
    static void RemoveNotification(Text NotificationId);
    // Forgets the notice that now has this id shortly before `doTime`.
    static void DelNotificationOnGame(Text NotificationId, Engine::Date doTime);

    // Returns the moment after this time, or the end of the quiet hours that it falls into.
    static Engine::Date CheckSilence(int seconds, int minute, int hour, int day);
    // Returns by how many hours the server's time zone is ahead of the device's.
    static int LocalZoneGep();

    static inline std::vector<std::shared_ptr<ActivityNotificationSetting>> ActivitySetting; // only scripts use it

    DESCRIBE_CLASS(PhoneNotificaiton, (Engine::Component));
};
} // namespace Game
